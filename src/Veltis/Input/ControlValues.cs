namespace Veltis.Input;

/// <summary>Tuning of the input: times in seconds, distances in points, speeds per frame of a sixtieth of a second.</summary>
public static class ControlValues
{
    public const float MouseDoubleClickWait = 0.25f;
    public const float MouseWheelScrollSpeed = 0.9f;
    public const float PanSpeed = 5;
    public const float RotateSpeed = 0.5f;
    public const float JoyStickPanModifier = 0.5f;
    public const float MouseDistanceTravelledBeforeDrag = 25;
    public const float MouseSwipeMagnitudeThreshold = 20;
    public const float MouseSwipeWait = 0.4f;
    public const float ZoomSpeed = 0.015f;
    public const float IllustrationDragSpeedModifier = 1.5f;
    public const float IllustrationPinchZoomModifier = 0.0025f;
    public const float DoubleTapWait = 0.25f;
    public const float TouchSwipeWait = 0.4f;
    public const float TouchSwipeMagnitudeThreshold = 15;
    public const float TapDuration = 0.5f;
    public const float TouchDistanceTravelledBeforeDrag = 15;
    public const float TouchDistanceTravelledBeforePinch = 10;
    public const float TouchDotProductLowerBound = 0.8f;
    public const float TouchDotProductUpperBound = 1.2f;

    /// <summary>The two factors on a pinch are meant for the fine pixels of a touch screen.</summary>
    public const float PixelsPerPointOfTouch = 2.5f;
    public const float PinchZoomModifier = 0.01f;
    public const float TouchRotationModifier = 0.1f;

    /// <summary>The same as for a finger, so that both turn the body alike.</summary>
    public const float MouseAxisPerPoint = TouchRotationModifier;

    /// <summary>
    /// A point is a pixel of a plain display, however many pixels it has here: the hand goes the same way on every screen.
    /// </summary>
    internal static Vector2 InPoints(this Vector2 pixels) => pixels / Screen.Density;
}
