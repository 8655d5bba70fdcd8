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

        bool isTiming = IsActive || waitForAdditionalTap;
        float timeAllowed = waitForAdditionalTap ? ControlValues.DoubleTapWait : ControlValues.TapDuration;
        bool isCanceled = IsActive && Inputs.Touches.Any(touch => touch.Phase == TouchPhase.Canceled);
        if (FingersDown > fingers || isCanceled || (isTiming && elapsedTime > timeAllowed))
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
        data.CurrentPosition = Vector2.Zero;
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
