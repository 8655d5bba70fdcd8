namespace Veltis.Input.Gestures;

/// <summary>
/// A tap, or a double tap. The clock of a double tap runs on from the first touch-down until the second,
/// so a slow first tap can never begin one.
/// </summary>
internal sealed class TapRecogniser(int fingers, InputEventData data, bool isDouble) : TouchRecogniser
{
    private bool waitForInputClear;
    private bool waitForAdditionalTap;
    private float elapsedTime;
    private int touchesEnded;

    // Of two fingers since they landed: the way of their middle, and that of one as seen from the other.
    private Vector2 wayAlong;
    private Vector2 wayApart;

    /// <summary>
    /// A drag or pinch of two fingers ends with the first that lifts, so it can't keep the second from completing a tap.
    /// One finger may move: its drag lasts until it lifts, and beats the tap.
    /// </summary>
    private bool HavePairMoved =>
        IsActive && fingers == 2 && (wayAlong.InPoints().Length() > ControlValues.TouchDistanceTravelledBeforeDrag
            || wayApart.InPoints().Length() > ControlValues.TouchDistanceTravelledBeforePinch);

    public override void Update()
    {
        // Completed in an earlier frame and not taken, because the controls were off: it must not strike when they come back.
        if (IsActive && touchesEnded >= fingers)
            IsActive = waitForAdditionalTap = false;

        waitForInputClear &= FingersDown > 0;
        if (waitForInputClear)
            return;
        if (!IsActive && FingersDown == fingers)
            BeginTap();
        if (IsActive)
            FollowFingers();

        bool isTiming = IsActive || waitForAdditionalTap;
        float timeAllowed = waitForAdditionalTap ? ControlValues.DoubleTapWait : ControlValues.TapDuration;
        bool isCanceled = IsActive && Inputs.Touches.Any(touch => touch.Phase == TouchPhase.Canceled);
        if (FingersDown > fingers || isCanceled || HavePairMoved || (isTiming && elapsedTime > timeAllowed))
        {
            IsActive = waitForAdditionalTap = false;
            waitForInputClear = true;
            return;
        }

        if (isTiming)
            elapsedTime += Clock.SmoothDelta;
        if (IsActive)
            CountLiftedFingers();
    }

    /// <summary>True once, in the frame in which the gesture is completed.</summary>
    public bool TakeTap()
    {
        if (!IsActive || (touchesEnded < fingers && FingersDown > 0))
            return false;

        IsActive = false;
        waitForAdditionalTap = isDouble && !waitForAdditionalTap;
        data.CurrentPosition /= fingers;
        return !waitForAdditionalTap;
    }

    private void BeginTap()
    {
        IsActive = true;
        elapsedTime = 0;
        touchesEnded = 0;
        data.CurrentPosition = wayAlong = wayApart = Vector2.Zero;
    }

    private void FollowFingers()
    {
        foreach (Touch finger in Inputs.Touches)
            wayAlong += finger.Delta / FingersDown;
        if (FingersDown == 2)
            wayApart += Inputs.Touches[1].Delta - Inputs.Touches[0].Delta;
    }

    private void CountLiftedFingers()
    {
        foreach (Touch lifted in Inputs.Touches.Where(touch => touch.Phase == TouchPhase.Ended))
        {
            data.CurrentPosition += lifted.Position;
            touchesEnded++;
        }
    }
}
