/*
 * Joins a touch gesture to the commands: the state picks a recogniser at construction, Update
 * drives it, and Evaluate turns its progress into a result and events. The recogniser writes its
 * measurements into this event's own Data. Drags, pinches and swipes pass IsActive on as it is,
 * while a completed tap has to be taken, which succeeds only once.
 */
namespace Veltis.Input.Gestures;

/// <summary>One touch gesture for one number of fingers.</summary>
public sealed class TouchInputEvent : InputEventBase
{
    private readonly TouchRecogniser? recogniser;

    public TouchInputEvent(InputState inputState, int touchCount) : base(inputState, PriorityOf(inputState))
    {
        TouchCount = touchCount;
        recogniser = inputState switch
        {
            InputState.Tap => new TapRecogniser(touchCount, Data, isDouble: false),
            InputState.DoubleTap => new TapRecogniser(touchCount, Data, isDouble: true),
            InputState.Drag => new DragRecogniser(touchCount, Data),
            InputState.Pinch => new PinchRecogniser(Data),
            InputState.Swipe => new SwipeRecogniser(touchCount, Data),
            _ => null,
        };
    }

    public int TouchCount { get; }

    public override void Update() => recogniser?.Update();

    public override bool Evaluate()
    {
        if (recogniser is null)
            return Unhandled("Unhandled TouchInputEvent InputState : ");
        if (recogniser is not TapRecogniser tap)
            return Report(recogniser.IsActive);
        if (!tap.TakeTap())
            return false;

        // A tap has no duration, so both edges are raised within this one call, the end straight
        // after the start.
        Report(true);
        Report(false);
        return true;
    }

    /// <summary>
    /// For a tap, IsActive means in progress, so the event isn't free while the tap can still be
    /// completed.
    /// </summary>
    public override bool IsFree() => recogniser?.IsActive != true;

    public override bool ConflictsWith(InputEventBase other) => other is TouchInputEvent touch && touch.TouchCount == TouchCount;

    private static int PriorityOf(InputState state) => state switch
    {
        InputState.DoubleTap => 1,
        InputState.Drag => 2,
        InputState.Swipe => 3,
        InputState.Pinch => 4,
        _ => 0,
    };
}
