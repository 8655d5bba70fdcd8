namespace Engine.Canvas;

/// <summary>
/// Lets an object be carried to an <see cref="IDropHandler"/>: it stays where it is while a see-through stand-in follows the
/// pointer.
/// </summary>
public sealed class GhostDrag : UiComponent, IDragHandler
{
    private UiRect? ghost;
    private Vector2 grip;

    /// <summary>Fills the stand-in, an empty rectangle of this object's size.</summary>
    public Action<UiRect>? BuildGhost { get; set; }

    public void OnBeginDrag(PointerEvent pointer)
    {
        RemoveGhost();
        ghost = Rect.Canvas?.Rect.AddChild("Ghost").Sized(Rect.Width, Rect.Height).InLayer(int.MaxValue).Faded(0.7f);
        if (ghost == null) return;
        ghost.Object.GetOrAdd<FadeGroup>().BlocksPointer = false;
        BuildGhost?.Invoke(ghost);
        grip = Rect.ScreenArea.Center - pointer.PressPosition;
    }

    public void OnDrag(PointerEvent pointer) => ghost?.ScreenPosition = pointer.Position + grip;

    public void OnEndDrag(PointerEvent pointer) => RemoveGhost();

    protected override void OnDisabled() => RemoveGhost();

    private void RemoveGhost()
    {
        if (ghost.Alive()) ghost.Object.Destroy();
        ghost = null;
    }
}
