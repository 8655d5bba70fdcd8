/*
 * Judges a swipe of the given number of fingers by the way of the first one alone. While the count
 * matches, Follow feeds the SwipeTracker; once no finger is left, Release tells whether the
 * movement still qualifies.
 */
namespace Veltis.Input.Gestures;

/// <summary>Recognised for one frame: the first in which the screen is empty again.</summary>
internal sealed class SwipeRecogniser(int fingers, InputEventData data) : TouchRecogniser
{
    private readonly SwipeTracker swipe = new(ControlValues.TouchSwipeWait, stationaryFramesAllowed: 3);
    private int previousFingers;

    public override void Update()
    {
        if (FingersDown == fingers)
            Follow(Inputs.Touches[0]);
        // Set only after Follow, which compares it with the present count to start over when
        // fingers have landed or lifted.
        previousFingers = FingersDown;
        IsActive = FingersDown == 0 && swipe.Release();
        data.SwipeDirection = swipe.Direction;
    }

    private void Follow(Touch finger)
    {
        (data.PreviousPosition, data.CurrentPosition) = (data.CurrentPosition, finger.Position);
        if (FingersDown != previousFingers)
            swipe.Reset();
        else if (finger.Delta.InPoints().Length() > ControlValues.TouchSwipeMagnitudeThreshold)
            swipe.MovedFast(data.PreviousPosition, data.CurrentPosition);

        if (finger.Phase != TouchPhase.Began)
            swipe.Age(isStationary: finger.Phase == TouchPhase.Stationary);
    }
}
