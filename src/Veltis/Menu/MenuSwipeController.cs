namespace Veltis.Menu;

/// <summary>
/// Knows whether a finger's swipe is still running out, for controls that must not take the tap that stops it. Scroll views see to that
/// by themselves.
/// </summary>
[MainScenePart]
public sealed class MenuSwipeController : Singleton<MenuSwipeController>
{
    private const float swipingDeceleration = 650, swipingMaxInitialVelocity = 1300, RestSpeed = 10, LatestRelease = 0.075f;
    private const int FramesAfterStop = 10;

    private float swipingVelocity, dragSpeed;
    private int justFinishedSwiping;
    private bool dragging;
    private double lastDragMoveCall = double.NegativeInfinity;
    private Vector2 swipeStopPos;

    private bool swiping => swipingVelocity >= RestSpeed;

    public bool IsSwiping() => swiping || justFinishedSwiping > 0;

    public bool IsSwipingOrDragging() => IsSwiping() || dragging;

    public void stopSwipe() => swipingVelocity = 0;

    /// <summary>Where a finger stopped the last swipe, with y from the top.</summary>
    public Vector2 getSwipeStopPos() => swipeStopPos;

    protected override void Begin() => Controls.OnSwipe.Add(this, OnSwipe);

    protected override void Step()
    {
        justFinishedSwiping = Math.Max(0, justFinishedSwiping - 1);
        swipingVelocity = Math.Max(0, swipingVelocity - swipingDeceleration * Clock.Delta);
        if (Inputs.Touches.Count == 0) return;

        var touch = Inputs.Touches[0];
        if (touch.Phase == TouchPhase.Began && swiping)
        {
            (swipeStopPos, justFinishedSwiping) = (touch.Position with { Y = Screen.Height - touch.Position.Y }, FramesAfterStop);
            stopSwipe();
        }
        else if (touch.Phase == TouchPhase.Moved)
        {
            (dragging, lastDragMoveCall, dragSpeed) = (true, Clock.Time, touch.Delta.Length() / Clock.Delta);
        }
        else if (touch.IsLifted)
        {
            dragging = false;
            if (!swiping) swipeStopPos = default;
        }
    }

    /// <summary>A finger that rested before it lifted did not swipe. Only a swipe to the left may be slower than the others.</summary>
    private void OnSwipe(InputEventData swipe) => swipingVelocity = Clock.Time >= lastDragMoveCall + LatestRelease ? 0
        : swipe.SwipeDirection == SwipeDirection.Left ? dragSpeed : Math.Max(dragSpeed, swipingMaxInitialVelocity);
}

/// <summary>A bar three screens long, which rolls to the one of its three parts that is to be seen.</summary>
public sealed class SubBarControl : UiComponent
{
    private readonly Tween roll;
    private float screenSize;

    public SubBarControl() =>
        roll = new(this, () => Rect.AnchoredPosition[Along], at => Rect.AnchoredPosition = Rect.AnchoredPosition.WithElement(Along, at));

    public bool isPortraitOrientation { get; init; }

    private int Along => isPortraitOrientation ? 0 : 1;

    public void rollSubBarToHistory(float duration) => RollTo(0, duration);

    public void rollSubBarToNotes(float duration) => RollTo(1, duration);

    public void rollSubBarToMore(float duration) => RollTo(2, duration);

    protected override void Begin()
    {
        screenSize = ScalingManager.ScaledSmallDimension();
        Rect.SetSize(Along, 3 * screenSize);
    }

    private void RollTo(int part, float duration)
    {
        roll.Stop();
        if (duration > 0) roll.To((isPortraitOrientation ? -part : part + 1) * screenSize, duration);
    }
}
