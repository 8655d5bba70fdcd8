/*
 * Draws one body system as a tile and hands clicks to its current state object, which tells the
 * parent filter of the change and moves the tile to its on or off state. The pointer handlers
 * switch only between normal and pressed looks, and report the system under the pointer to the
 * filter. While filtering is off the tile stays in the unavailable state, and savedState holds
 * what it returns to.
 */
namespace Veltis.Search;

/// <summary>Narrows the hits to one body system. Which systems are chosen is known to the <see cref="AnatomyFilter"/> alone.</summary>
public class FilterSystemButton : SystemTile, IPointerDown, IPointerUp, IPointerEnter, IPointerExit
{
    public const float TileSize = 73;
    private const float IconSize = 52, DisabledStrength = 0.22f;

    private FilterSystemButtonState savedState;

    public FilterSystemButton(UiRect cell, string system) : base(system)
    {
        savedState = new FilterSystemButtonOffNormalState(this);
        overlayImage = cell.AddBox("Tile", Color.Clear).Sized(TileSize).Rounded(Metrics.Radius);
        mainImage = cell.AddIcon(null, null, IconSize);
        disabledImage = cell.AddIcon(null, null, IconSize).Set(icon => icon.Tint = Color.White.WithAlpha(DisabledStrength));
    }

    public Image disabledImage { get; }
    public AnatomyFilter? parentAnatomyFilter { get; private set; }

    private bool Listens => CurrentState is not (FilterSystemButtonUnavailableState or FilterSystemButtonDisabledState);

    public void RegisterAnatomyFilter(AnatomyFilter newParentFilter) => parentAnatomyFilter = newParentFilter;

    public bool IsAvailable() => CurrentState is not FilterSystemButtonUnavailableState;

    public bool IsFullyOn() => CurrentState is FilterSystemButtonOnNormalState;

    public void GoToOnState() => ChangeState(new FilterSystemButtonOnNormalState(this));

    public void GoToOffState() => ChangeState(new FilterSystemButtonOffNormalState(this));

    public override void ButtonPressed() => (CurrentState as FilterSystemButtonState)?.ButtonPressed();

    /// <summary>After a search: whether the system has hits. While filtering is off, that shows only once it is switched on.</summary>
    public void EnableFilterSystemButton(bool shouldEnable)
    {
        // Neither state is a chosen one, so a tile that was on loses its choice here, and the
        // filter is not told.
        FilterSystemButtonState state = shouldEnable ? new FilterSystemButtonOffNormalState(this) : new FilterSystemButtonDisabledState(this);
        if (IsAvailable()) ChangeState(state);
        else savedState = state;
    }

    public void MakeAvailableFilterSystemButton(bool shouldEnable)
    {
        // The check keeps a second switching off from saving the unavailable state over the real
        // one. A tile that was on is thus on again afterwards.
        if (!shouldEnable && IsAvailable()) savedState = (FilterSystemButtonState)CurrentState!;
        ChangeState(shouldEnable ? savedState : new FilterSystemButtonUnavailableState(this));
    }

    public void UpdateState() => UpdateState(GenderController.Required.getGender());

    public override void UpdateState(string gender)
    {
        base.UpdateState(gender);
        // Must follow the base call, so that the twin takes the icon that mainImage has by then.
        disabledImage.Sprite = mainImage.Sprite;
    }

    public void OnPointerDown(PointerEvent pointer)
    {
        // A press that begins on a tile that takes no clicks is not tracked, so sliding off and on
        // again changes nothing.
        fingerDown = Listens;
        ShowPress();
    }

    /// <summary>
    /// The pressed state stays; its ButtonPressed leads on to the normal one.
    /// </summary>
    public void OnPointerUp(PointerEvent pointer) => fingerDown = false;

    public void OnPointerEnter(PointerEvent pointer)
    {
        parentAnatomyFilter?.PointedAt = system;
        ShowPress();
    }

    public void OnPointerExit(PointerEvent pointer)
    {
        parentAnatomyFilter?.PointedAt = null;
        // Leaving with the finger down undoes the pressed look without touching the choice. As
        // fingerDown stays true, coming back shows the press again.
        if (!fingerDown || !Listens) return;
        if (CurrentState is FilterSystemButtonOnPressedState) GoToOnState();
        else GoToOffState();
    }

    protected override SystemTileState FirstState() => new FilterSystemButtonUnavailableState(this);

    private void ShowPress()
    {
        if (!fingerDown || !Listens) return;
        ChangeState(IsFullyOn() ? new FilterSystemButtonOnPressedState(this) : new FilterSystemButtonOffPressedState(this));
    }
}

public sealed class GenderedFilterSystemButton(UiRect cell, string system) : FilterSystemButton(cell, system)
{
    protected override bool FollowsSex => true;
}
