namespace Veltis.Media;

/// <summary>The times of the media's controls, in seconds, and the sizes of their rectangles.</summary>
public static class AnimationHelper
{
    public const float moviePlayerAnimationDuration = 0.25f, moviePlayerMouseIdleDuration = 1, moviePlayerUIfadeDuration = 0.5f;

    /// <summary>After a touch or a key: a mouse keeps the controls awake on its way to them, a finger does not.</summary>
    public const float moviePlayerHandIdleDuration = 4;

    public const float moviePlayerPlayStateAnimationDuration = 0.5f, beatingHeartControlsAnimationDuration = 0.25f;

    public static Vector2 GetLocalSize(UiRect rect) => rect.Size;

    /// <summary>In pixels.</summary>
    public static float GetWidth(UiRect rect) => Pixels(rect, 0);

    public static float GetHeight(UiRect rect) => Pixels(rect, 1);

    public static float GetScaleFactor() => ScalingManager.ScaleFactor();

    private static float Pixels(UiRect rect, int axis) =>
        (rect.SizeDelta[axis] != 0 ? rect.SizeDelta : rect.Size)[axis] * GetScaleFactor() * rect.LocalScale[axis];
}
