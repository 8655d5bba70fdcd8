/*
 * Routes a drag by its direction when it begins. One that runs across the own view disables that
 * view and goes to the other until it ends; scrollOther remembers this between the calls.
 */
namespace Veltis.Ui;

/// <summary>
/// Sits beside a scroll view, and hands a drag across its direction to another one. A view that lies round it gets such drags without this.
/// </summary>
public sealed class SecondScrollRect : UiComponent, IDragHandler
{
    private bool scrollOther;

    public ScrollView? OtherScrollRect { get; init; }

    private ScrollView Own => Get<ScrollView>()!;

    public bool WantsDrag(PointerEvent pointer)
    {
        // In a vertical view, a move of (30, 10) since the press goes to the other view; a tie
        // such as (10, 10) does not.
        var way = Vector2.Abs(pointer.Position - pointer.PressPosition);
        return OtherScrollRect != null && (Own.Vertical ? way.X > way.Y : way.Y > way.X);
    }

    public void OnBeginDrag(PointerEvent pointer)
    {
        if (!WantsDrag(pointer)) return;
        (scrollOther, Own.Enabled) = (true, false);
        OtherScrollRect!.OnBeginDrag(pointer);
    }

    public void OnDrag(PointerEvent pointer)
    {
        if (scrollOther) OtherScrollRect!.OnDrag(pointer);
    }

    public void OnEndDrag(PointerEvent pointer)
    {
        // Without this, the end of a drag that was not handed over would enable a view disabled
        // elsewhere.
        if (!scrollOther) return;
        (scrollOther, Own.Enabled) = (false, true);
        OtherScrollRect!.OnEndDrag(pointer);
    }

    protected override void Wake()
    {
        if (Own is { Vertical: true, Horizontal: true })
            Log.Warning("You have added the SecondScrollRect to a scroll view that already has both directions selected");
        // With no other view set, neither pattern matches and nothing is logged.
        if (Own.Vertical ? OtherScrollRect is { Horizontal: false } : OtherScrollRect is { Vertical: false })
            Log.Warning($"The other scroll rect doesnt support scrolling {(Own.Vertical ? "horizontally" : "vertically")}");
    }
}
