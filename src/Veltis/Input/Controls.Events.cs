namespace Veltis.Input;

public enum InputType { None, Mouse, Touch }

// Positions are screen pixels from the bottom left, amounts are per frame. The events are class-wide and
// outlive every scene, so a component that subscribes when it wakes unsubscribes when it is removed.
public sealed partial class Controls
{
    public static event Action? OnUndo;
    public static event Action? OnRedo;
    public static event Action? OnRefreshView;
    public static event Action? OnVisibilityCycle;
    public static event Action? OnHideStructure;
    public static event Action? OnFadeStructure;
    public static event Action? OnHideOtherStructures;

    /// <summary>Position and amount. The keyboard gives the position (0, 0).</summary>
    public static event Action<Vector2, Vector2>? OnRotate;
    public static event Action<Vector2, Vector2>? OnPan;
    public static event Action<Vector2, Vector2>? OnIllustrationDrag;

    /// <summary>Every start is followed by its end, also when a gate closes in between.</summary>
    public static event Action? OnRotateStart;
    public static event Action? OnRotateEnd;
    public static event Action? OnPanStart;
    public static event Action? OnPanEnd;

    public static event Action<Vector2>? OnClick;
    public static event Action<Vector2>? OnDoubleClick;

    /// <summary>True when the modifier key's hold begins, false when it ends.</summary>
    public static event Action<bool>? OnMultiSelect;
    public static event Action<bool>? OnTransparentSelect;
    public static event Action<bool>? OnParentSelect;

    public static event Action<Vector2>? OnDrawStart;
    public static event Action<Vector2>? OnDraw;
    public static event Action<Vector2>? OnDrawEnd;

    /// <summary>Position and amount; a positive amount comes closer.</summary>
    public static event Action<Vector2, float>? OnScrollZoom;
    public static event Action<Vector2, float>? OnPinchZoom;
    public static event Action<Vector2, float>? OnPinchZoomIllustration;
    public static event Action<float>? OnZoom;

    /// <summary>The previous and the current type.</summary>
    public static event Action<InputType, InputType>? OnInputChanged;

    // These four keep coming while the controls are disabled.
    public static event Action<Vector2>? OnClickPersistent;
    public static event Action<InputEventData>? OnSwipe;
    public static event Action? OnMouseMove;
    public static event Action? OnAndroidBackButton;

    public static void StartRotateEvent() => OnRotateStart?.Invoke();

    public static void EndRotateEvent() => OnRotateEnd?.Invoke();

    public static void StartPanEvent() => OnPanStart?.Invoke();

    public static void EndPanEvent() => OnPanEnd?.Invoke();
}
