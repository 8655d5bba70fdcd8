/*
 * Carries a gesture's measurements from its recogniser to the handlers of its event. Differences
 * are computed on each read, so a recogniser that sets both values of a pair equal reports no
 * change.
 */
namespace Veltis.Input.Gestures;

public enum SwipeDirection { None, Left, Right, Up, Down }

/// <summary>What a gesture measured, in screen pixels.</summary>
public sealed class InputEventData
{
    public Vector2 PreviousPosition { get; set; }

    public Vector2 CurrentPosition { get; set; }

    public float PreviousFingerDistance { get; set; }

    public float CurrentFingerDistance { get; set; }

    public SwipeDirection SwipeDirection { get; set; }

    public Vector2 Movement => CurrentPosition - PreviousPosition;

    public float FingerDistanceChange => CurrentFingerDistance - PreviousFingerDistance;
}
