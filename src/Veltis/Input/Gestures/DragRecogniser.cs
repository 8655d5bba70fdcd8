/*
 * Recognises a drag once the middle of exactly the given number of fingers has travelled far
 * enough, and writes its movement into the shared data each frame. Update settles the finger count
 * first, then lets Travel add up the way until the threshold is passed. From then on IsActive
 * holds until the count no longer matches.
 */
namespace Veltis.Input.Gestures;

internal sealed class DragRecogniser(int fingers, InputEventData data) : TouchRecogniser
{
    private int stayingFingers;
    private Vector2 position;
    private float distanceTravelled;

    public override void Update()
    {
        int previousFingers = stayingFingers;
        stayingFingers = FingersDown;
        if (FingersDown != fingers)
        {
            IsActive = false;
            distanceTravelled = 0;
            position = Vector2.Zero;
            return;
        }

        Vector2 previousPosition = position;
        position = AveragePosition();
        stayingFingers -= Inputs.Touches.Count(touch => touch.Phase == TouchPhase.Ended);
        if (stayingFingers != previousFingers)
        {
            // The middle of the fingers jumps when one lands or lifts.
            previousPosition = position;
            distanceTravelled = 0;
        }

        if (!IsActive)
            Travel((position - previousPosition).InPoints().Length());

        // Two fingers that fall out of step keep the drag active but report no movement. The
        // position field has already advanced, so the skipped way isn't made up later.
        bool outOfStep = IsActive && fingers == 2 && !MoveTogether(TestFingerDirections());
        data.PreviousPosition = previousPosition;
        data.CurrentPosition = outOfStep ? previousPosition : position;
    }

    private void Travel(float distance)
    {
        float directions = fingers == 2 ? TestFingerDirections() : 1;
        if (MoveApart(directions))
            distanceTravelled = 0;
        else if (MoveTogether(directions))
            distanceTravelled += distance;
        IsActive = distanceTravelled > ControlValues.TouchDistanceTravelledBeforeDrag;
    }
}
