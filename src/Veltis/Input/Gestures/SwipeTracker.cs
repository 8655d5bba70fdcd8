namespace Veltis.Input.Gestures;

/// <summary>Follows a movement that becomes a swipe if it is let go soon, without resting or turning.</summary>
internal sealed class SwipeTracker(float wait, int stationaryFramesAllowed)
{
    private SwipeDirection previousDirection;
    private int stationaryFrames;
    private float elapsedTime;

    public bool IsPotential { get; private set; }

    public SwipeDirection Direction { get; private set; }

    public void MovedFast(Vector2 from, Vector2 to)
    {
        previousDirection = Direction;
        Direction = ControlHelperFunctions.DetermineSwipeDirection(to, from);
        stationaryFrames = 0;
        IsPotential = true;
    }

    public void Age(bool isStationary)
    {
        if (!IsPotential)
            return;
        if (isStationary)
            stationaryFrames++;

        bool turned = previousDirection != SwipeDirection.None && Direction != SwipeDirection.None && previousDirection != Direction;
        if (turned || stationaryFrames > stationaryFramesAllowed)
            Reset();
        elapsedTime += Clock.SmoothDelta;
        if (elapsedTime >= wait)
            Reset();
    }

    /// <summary>The pointer was let go; true when that completes a swipe.</summary>
    public bool Release()
    {
        bool swiped = IsPotential;
        IsPotential = false;
        return swiped;
    }

    public void Reset()
    {
        previousDirection = Direction = SwipeDirection.None;
        stationaryFrames = 0;
        elapsedTime = 0;
        IsPotential = false;
    }
}
