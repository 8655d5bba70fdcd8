namespace Veltis.Input.Gestures;

internal sealed class PinchRecogniser(InputEventData data) : TouchRecogniser
{
    private int previousFingers;

    /// <summary>Between the fingers when they landed, or last moved side by side.</summary>
    private float restingDistance;

    public override void Update()
    {
        bool justLanded = FingersDown != previousFingers;
        previousFingers = FingersDown;
        if (FingersDown != 2)
        {
            IsActive = false;
            return;
        }

        float directions = TestFingerDirections();
        float distance = Vector2.Distance(Inputs.Touches[0].Position, Inputs.Touches[1].Position);
        data.CurrentPosition = AveragePosition();
        data.PreviousFingerDistance = justLanded ? distance : data.CurrentFingerDistance;
        data.CurrentFingerDistance = distance;

        // Many pinch with the forefinger alone while the thumb rests.
        if (justLanded || MoveTogether(directions)) (IsActive, restingDistance) = (false, distance);
        else IsActive |= MathF.Abs(distance - restingDistance) / Screen.Density > ControlValues.TouchDistanceTravelledBeforePinch;
    }
}
