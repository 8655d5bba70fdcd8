/*
 * Lays a container's tiles side by side in a scroll view. Drags and the arrows' tween both move
 * the X of the scrolled content, which Scrolled reads with its sign turned. FollowRow then sets
 * the arrows to match and, once the element has begun, calls RepeatPass. Build must come first, as
 * it makes the row, the tween and the arrows that the rest uses.
 */
namespace Veltis.Menu;

/// <summary>Shows a container as one row that scrolls sideways, by a drag or, for a mouse, by two arrows in the heading.</summary>
public sealed class SingleRowAssetContainerElement : AssetContainerElement
{
    private const float TurnSeconds = 0.4f;

    private ScrollView row = null!;
    private Tween turn = null!;
    private AnimatedButton back = null!, forward = null!;

    protected override UiRect TileParent => row.Content!;

    private float TileWidth => container.GetTileSize(drawWidth).X;

    /// <summary>How far the row can move.</summary>
    private float Range => Math.Max(0, container.contents.Count * TileWidth - drawWidth);

    private float Scrolled => -TileParent.X;

    public override void UpdateSize()
    {
        base.UpdateSize();
        TileParent.Wide(container.contents.Count * TileWidth);
        row.Horizontal = Range > 0;
        back.Object.SetActive(row.Horizontal);
        forward.Object.SetActive(row.Horizontal);
        FollowRow();
    }

    internal override void Refill(AssetContainer next)
    {
        base.Refill(next);
        // A turn still playing would go on writing X and pull the new contents away from their
        // start.
        turn.Stop();
        row.StopMovement();
        TileParent.X = 0;
    }

    protected override void Build()
    {
        base.Build();
        row = contentParent.AddScrollView("Row", horizontal: true).Stretch();
        row.ValueChanged.Add(this, _ => FollowRow());
        turn = new(this, () => Scrolled, x => TileParent.X = -x);
        back = AddArrow("chevron_left", -1);
        forward = AddArrow("chevron_right", 1);
    }

    /// <summary>
    /// The heights do not matter to a row. With tiles 100 wide, 350 in view and 220 scrolled this
    /// gives 1 and 7: tiles 2 to 5 show, with a spare one at either side.
    /// </summary>
    protected override (int First, int End) TilesBetween(float top, float bottom) =>
        ((int)(Scrolled / TileWidth) - 1, (int)((Scrolled + drawWidth) / TileWidth) + 2);

    protected override Vector2 CornerOf(int index) => new(index * TileWidth, 0);

    private static void Offer(AnimatedButton button, bool usable)
    {
        if (usable == button.IsActive()) return;
        if (usable) button.TurnOff(force: true);
        else button.Disable(force: true);
    }

    private AnimatedButton AddArrow(string icon, int pages)
    {
        var arrow = topArea.AddIconButton(icon, () => Turn(pages));
        arrow.Object.Add<SparesDrag>();
        return arrow;
    }

    private void FollowRow()
    {
        Offer(back, Scrolled > 1);
        Offer(forward, Scrolled < Range - 1);
        if (HasBegun) RepeatPass();
    }

    private void Turn(int pages)
    {
        row.StopMovement();
        // Rounding first makes a turn end at a tile's edge: from 220, with tiles 100 wide and 3 to
        // a page, it goes to 500, or to Range if that is less.
        float tile = MathF.Round(Scrolled / TileWidth) + pages * container.GetMaxPerRow(drawWidth);
        turn.To(Math.Clamp(tile * TileWidth, 0, Range), TurnSeconds);
    }
}
