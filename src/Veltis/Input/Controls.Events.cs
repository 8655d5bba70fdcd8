namespace Veltis.Input;

public enum InputType { None, Mouse, Touch }

// Positions are screen pixels from the bottom left, amounts are per frame. The events are class-wide and
// outlive every scene, so a listener is added with its owner.
public sealed partial class Controls
{
    public static Signal OnUndo { get; } = new();
    public static Signal OnRedo { get; } = new();
    public static Signal OnRefreshView { get; } = new();
    public static Signal OnVisibilityCycle { get; } = new();
    public static Signal OnHideStructure { get; } = new();
    public static Signal OnFadeStructure { get; } = new();
    public static Signal OnHideOtherStructures { get; } = new();

    /// <summary>Position and amount. The keyboard gives the position (0, 0).</summary>
    public static Signal<Vector2, Vector2> OnRotate { get; } = new();
    public static Signal<Vector2, Vector2> OnPan { get; } = new();
    public static Signal<Vector2, Vector2> OnIllustrationDrag { get; } = new();

    /// <summary>Every start is followed by its end, also when a gate closes in between.</summary>
    public static Signal OnRotateStart { get; } = new();
    public static Signal OnRotateEnd { get; } = new();
    public static Signal OnPanStart { get; } = new();
    public static Signal OnPanEnd { get; } = new();

    public static Signal<Vector2> OnClick { get; } = new();
    public static Signal<Vector2> OnDoubleClick { get; } = new();

    /// <summary>True when the modifier key's hold begins, false when it ends.</summary>
    public static Signal<bool> OnMultiSelect { get; } = new();
    public static Signal<bool> OnTransparentSelect { get; } = new();
    public static Signal<bool> OnParentSelect { get; } = new();

    public static Signal<Vector2> OnDrawStart { get; } = new();
    public static Signal<Vector2> OnDraw { get; } = new();
    public static Signal<Vector2> OnDrawEnd { get; } = new();

    /// <summary>Position and amount; a positive amount comes closer.</summary>
    public static Signal<Vector2, float> OnScrollZoom { get; } = new();
    public static Signal<Vector2, float> OnPinchZoom { get; } = new();

    /// <summary>How many times as far from each other the fingers of <see cref="OnPinchZoom"/> are now as a frame before.</summary>
    public static float PinchSpread { get; private set; } = 1;

    public static Signal<Vector2, float> OnPinchZoomIllustration { get; } = new();
    public static Signal<float> OnZoom { get; } = new();

    /// <summary>The previous and the current type.</summary>
    public static Signal<InputType, InputType> OnInputChanged { get; } = new();

    // These four keep coming while the controls are disabled.
    public static Signal<Vector2> OnClickPersistent { get; } = new();
    public static Signal<InputEventData> OnSwipe { get; } = new();
    public static Signal OnMouseMove { get; } = new();
    public static Signal OnAndroidBackButton { get; } = new();

    public static void StartRotateEvent() => OnRotateStart.Raise();

    public static void EndRotateEvent() => OnRotateEnd.Raise();

    public static void StartPanEvent() => OnPanStart.Raise();

    public static void EndPanEvent() => OnPanEnd.Raise();
}
