/*
 * Turns taps, swipes, drags, the wheel and the arrow keys into page turns, zooming and full
 * screen. SlideshowContainer receives the pointer events, tells taps, pinches and swipes apart,
 * and passes them to the one Slideshow, which acts on taps and page turns only while input is
 * allowed. OnPointerDown must come first, as its two flags decide what the later events of the
 * same press mean.
 */
namespace Veltis.Media;

public sealed partial class Slideshow
{
    private TaskHandle? tapWait;

    /// <summary>In full screen a tap may be the first of two, which zoom, so it waits for the second.</summary>
    public void ClickHandler(Vector2 inputPos)
    {
        if (!SafeToHandleInput) return;
        if (IsFullscreen) tapWait = StartTask(WaitThenTap());
        else Tap();
    }

    public void DoubleClickHandler(Vector2 inputPos)
    {
        // Without this the first tap of the two would still leave full screen after the zoom.
        tapWait?.Stop();
        CurrentView?.DoubleClickHandler(inputPos);
    }

    public void SwipeHandler(SwipeDirection direction)
    {
        // A zoomed picture is dragged, not paged. A swipe to the left brings the next slide.
        if (direction is SwipeDirection.Left or SwipeDirection.Right && CurrentView is { IsZoomed: false })
            TurnPage(direction == SwipeDirection.Left ? 1 : -1, fromSwipe: true);
    }

    protected override void Step()
    {
        if (!IsActive || Inputs.TextFocus) return;
        if (Inputs.WentDown(Key.Right)) TurnPage(1, fromSwipe: false);
        if (Inputs.WentDown(Key.Left)) TurnPage(-1, fromSwipe: false);
    }

    private void TurnPage(int direction, bool fromSwipe)
    {
        if (SafeToHandleInput) AdvanceSlide(direction, fromSwipe);
    }

    private IEnumerator<Wait> WaitThenTap()
    {
        yield return Wait.Seconds(ControlValues.DoubleTapWait);
        Tap();
    }

    private void Tap()
    {
        // The state may have changed while the tap waited, so it is checked again here.
        if (SafeToHandleInput && !IsPaging && CurrentView is { IsZoomed: false }) ToggleFullscreen();
    }
}

/// <summary>The area of the slides. Only what begins on it is a tap, a swipe or a drag of the slideshow.</summary>
public sealed class SlideshowContainer : UiComponent, IPointerDown, IPointerClick, IDragHandler, IScrollHandler
{
    /// <summary>In UI units; and what a notch of the wheel adds to the zoom.</summary>
    private const float LeastSwipe = 80, WheelZoom = 0.2f;

    private bool isSecondPress, isPinch;

    private static Slideshow Viewer => Slideshow.Required;

    public void OnPointerDown(PointerEvent pointer)
    {
        (isSecondPress, isPinch) = (pointer.ClickCount == 2, Inputs.Touches.Count > 1);
        if (isSecondPress && !isPinch) Viewer.DoubleClickHandler(pointer.Position);
    }

    public void OnPointerClick(PointerEvent pointer)
    {
        if (!isSecondPress && !isPinch) Viewer.ClickHandler(pointer.Position);
    }

    public void OnBeginDrag(PointerEvent pointer) => pointer.MayClick = false;

    public void OnDrag(PointerEvent pointer)
    {
        // A second finger may join after the press. The flag then stays set until the next press,
        // so the end of a pinch is not taken for a swipe.
        isPinch |= Inputs.Touches.Count > 1;
        // With two fingers each movement counts half; a mouse, with no touches, divides by 1.
        Viewer.CurrentView?.DragHandler(pointer.Position, pointer.Delta / Math.Max(1, Inputs.Touches.Count));
    }

    public void OnEndDrag(PointerEvent pointer)
    {
        // From x = 300 to 120 at 2 pixels a unit gives -90, enough for a swipe to the left.
        float way = (pointer.Position.X - pointer.PressPosition.X) / PixelsPerUnit;
        if (!isPinch && pointer.RunsAlong(0) && MathF.Abs(way) >= LeastSwipe)
            Viewer.SwipeHandler(way < 0 ? SwipeDirection.Left : SwipeDirection.Right);
    }

    public void OnScroll(PointerEvent pointer) => Viewer.CurrentView?.PinchZoomHandler(pointer.Position, pointer.Scroll.Y * WheelZoom);
}
