/*
 * LateStep turns the view's position into handle anchors, while OnPointerDown and OnDrag turn the
 * pointer into a position for the view. A drag moves the handle only by way of the view.
 * HandleShare serves both directions.
 */
namespace Engine.Canvas;

/// <summary>Shows and sets the position of a scroll view along one axis. It vanishes while there is nothing to scroll.</summary>
public sealed class ScrollBar : Selectable, IDragHandler
{
    private const float ShortestHandle = 64;

    private float grip;

    public ScrollView? View { get; set; }
    public UiRect? Handle { get; set; }
    public bool Vertical { get; set; } = true;

    public bool UsesDragThreshold => false;

    private int Axis => Vertical ? 1 : 0;

    /// <summary>
    /// On a bar of 200, a view of 300 with range 900 gives 0.25, raised to 64 / 200 = 0.32.
    /// </summary>
    private float HandleShare(ScrollView view)
    {
        float shown = Math.Max(1, view.Rect.Size[Axis]);
        return Math.Min(1, Math.Max(shown / (shown + view.Range[Axis]), ShortestHandle / Math.Max(1, Rect.Size[Axis])));
    }

    public override void OnPointerDown(PointerEvent pointer)
    {
        base.OnPointerDown(pointer);
        if (View == null || Handle == null) return;
        float along = ShareAt(pointer) - Handle.AnchorMin[Axis], share = HandleShare(View);
        // A press off the handle grips its middle, so OnDrag centres it there, ends permitting.
        grip = along >= 0 && along <= share ? along : share / 2;
        OnDrag(pointer);
    }

    public void OnDrag(PointerEvent pointer)
    {
        // A share of 1 leaves no travel and would divide by zero below.
        if (View == null || !AcceptsInput || HandleShare(View) >= 1) return;
        View.ScrollTo(Axis, Math.Clamp((ShareAt(pointer) - grip) / (1 - HandleShare(View)), 0, 1));
    }

    protected internal override void LateStep()
    {
        if (View == null || Handle == null) return;
        bool needed = View.Range[Axis] > 0.5f;
        var group = Object.GetOrAdd<FadeGroup>();
        (group.Alpha, group.BlocksPointer) = (needed ? 1 : 0, needed);
        // Normalized leaves 0 to 1 while an elastic view is pulled past its end.
        float share = HandleShare(View), start = Math.Clamp(View.Normalized[Axis], 0, 1) * (1 - share);
        Handle.Span(Axis, start, start + share);
    }

    private float ShareAt(PointerEvent pointer) => Rect.ScreenToLocal(pointer.Position)[Axis] / Math.Max(1, Rect.Size[Axis]);
}
