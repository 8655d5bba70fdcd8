namespace Veltis.Input.Gestures;

internal sealed class PinchRecogniser(InputEventData data) : TouchRecogniser
{
    private int previousFingers;
    private float distanceTravelled;

    public override void Update()
    {
        bool justLanded = FingersDown != previousFingers;
        previousFingers = FingersDown;
        if (FingersDown != 2)
        {
            Reset();
            return;
        }

        float directions = TestFingerDirections();
        float distance = Vector2.Distance(Inputs.Touches[0].Position, Inputs.Touches[1].Position);
        data.CurrentPosition = AveragePosition();
        data.PreviousFingerDistance = justLanded ? distance : data.CurrentFingerDistance;
        data.CurrentFingerDistance = directions == 0 ? data.PreviousFingerDistance : distance;

        if (MoveTogether(directions))
        {
            Reset();
        }
        else if (MoveApart(directions) && !IsActive)
        {
            IsActive = distanceTravelled >= ControlValues.TouchDistanceTravelledBeforePinch;
            distanceTravelled += MathF.Abs(data.FingerDistanceChange) / Screen.Density;
        }
    }

    private void Reset()
    {
        IsActive = false;
        distanceTravelled = 0;
    }
}
