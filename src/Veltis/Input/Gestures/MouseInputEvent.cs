/*
 * Turns one mouse button, together with the pointer's path, into presses, releases, holds, moves,
 * double presses and swipes. Update must run before Evaluate in each frame, since it ages the wait
 * for a second press and refreshes Data and swiped, on which Evaluate relies. Whether a movement
 * counts as a swipe is left to SwipeTracker.
 */
namespace Veltis.Input.Gestures;

public sealed class MouseInputEvent(InputState inputState, MouseButton mouseButton) : InputEventBase(inputState, PriorityOf(inputState))
{
    private readonly SwipeTracker swipe = new(ControlValues.MouseSwipeWait, stationaryFramesAllowed: 5);
    private bool swiped;
    private bool awaitsSecondPress;
    private float timeSincePress;

    public MouseButton MouseButton { get; } = mouseButton;

    public override void Update()
    {
        if (awaitsSecondPress)
        {
            awaitsSecondPress = timeSincePress < ControlValues.MouseDoubleClickWait;
            timeSincePress += Clock.SmoothDelta;
        }

        if (InputState == InputState.Move)
            FollowPointer();
        else if (InputState == InputState.Swipe)
            UpdateSwipe();
    }

    public override bool Evaluate() => InputState switch
    {
        InputState.Up => Inputs.WentUp(MouseButton),
        InputState.Down => Inputs.WentDown(MouseButton),
        InputState.Hold => Inputs.IsHeld(MouseButton),
        InputState.Move => DidMove(),
        InputState.DoublePress => DidDoublePress(),
        InputState.Swipe => Report(swiped),
        _ => Unhandled("Unhandled MouseInputEvent InputState : "),
    };

    public override bool IsFree() => !Inputs.IsHeld(MouseButton) && !(InputState == InputState.Up && Inputs.WentUp(MouseButton));

    public override bool ConflictsWith(InputEventBase other) => other is MouseInputEvent mouse && mouse.MouseButton == MouseButton;

    public override string ToString() => "Mouse " + (int)MouseButton;

    /// <summary>
    /// CommandEvent.HigherPriority compares these before length: a double press (4) beats a release
    /// (1), however many inputs the other chord has.
    /// </summary>
    private static int PriorityOf(InputState state) => state switch
    {
        InputState.Up => 1,
        InputState.Drag => 2,
        InputState.Swipe => 3,
        InputState.DoublePress => 4,
        _ => 0,
    };

    private bool DidMove() => Data.Movement != Vector2.Zero;

    /// <summary>
    /// Each press flips awaitsSecondPress, and Update clears it when the wait runs out. Four quick
    /// presses give false, true, false, true: the third begins a new pair. A second call in the
    /// same frame would count one press twice.
    /// </summary>
    private bool DidDoublePress()
    {
        if (!Inputs.WentDown(MouseButton))
            return false;

        timeSincePress = 0;
        awaitsSecondPress = !awaitsSecondPress;
        return !awaitsSecondPress;
    }

    private void FollowPointer() => (Data.PreviousPosition, Data.CurrentPosition) = (Data.CurrentPosition, Inputs.MousePosition);

    private void UpdateSwipe()
    {
        FollowPointer();
        // Release clears the tracker's potential, so it is called only when the button went up.
        // The result is set anew each frame and so lasts for one.
        swiped = Inputs.WentUp(MouseButton) && swipe.Release();
        if (Inputs.WentDown(MouseButton))
        {
            swipe.Reset();
        }
        else if (Inputs.IsHeld(MouseButton))
        {
            if (Data.Movement.InPoints().Length() > ControlValues.MouseSwipeMagnitudeThreshold)
                swipe.MovedFast(Data.PreviousPosition, Data.CurrentPosition);
            swipe.Age(isStationary: !DidMove());
        }
        // The direction outlives the release, because Release leaves it alone; the next press
        // clears it.
        Data.SwipeDirection = swipe.Direction;
    }
}
