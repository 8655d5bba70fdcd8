namespace Veltis.Input.Gestures;

/// <summary>Follows the fingers from frame to frame. A finger that lifts still counts in the frame in which it lifts.</summary>
internal abstract class TouchRecogniser
{
    /// <summary>Of the way of the other finger: one that moves less only trembles.</summary>
    private const float TremblingShare = 0.25f;

    private Vector2 previousFirstFinger;
    private Vector2 previousSecondFinger;

    /// <summary>A tap is in progress, or a drag, pinch or swipe is recognised.</summary>
    public bool IsActive { get; protected set; }

    protected static int FingersDown => Inputs.Touches.Count;

    /// <summary>The middle of the fingers on the screen; zero when there are none.</summary>
    public static Vector2 AveragePosition()
    {
        Vector2 sum = Vector2.Zero;
        for (int i = 0; i < FingersDown; i++)
            sum += Inputs.Touches[i].Position;
        return sum / Math.Max(1, FingersDown);
    }

    public abstract void Update();

    protected static bool MoveTogether(float fingerDirections) =>
        fingerDirections is > ControlValues.TouchDotProductLowerBound and < ControlValues.TouchDotProductUpperBound;

    protected static bool MoveApart(float fingerDirections) => MoveTogether(-fingerDirections);

    /// <summary>How two fingers moved since the last test: 1 the same way, -1 opposite ways, 0 when one stood still.</summary>
    protected float TestFingerDirections()
    {
        Vector2 first = Inputs.Touches[0].Position, second = Inputs.Touches[1].Position;
        Vector2 firstWay = first - previousFirstFinger, secondWay = second - previousSecondFinger;
        (previousFirstFinger, previousSecondFinger) = (first, second);
        float longer = Math.Max(firstWay.Length(), secondWay.Length()), shorter = Math.Min(firstWay.Length(), secondWay.Length());
        return shorter <= TremblingShare * longer
            ? 0
            : Vector2.Dot(ControlHelperFunctions.Direction(firstWay), ControlHelperFunctions.Direction(secondWay));
    }
}
