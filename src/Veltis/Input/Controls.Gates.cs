namespace Veltis.Input;

// Whoever closes a gate opens it again. UIDetection keeps the mouse and touch gates.
public sealed partial class Controls
{
    private static bool m_disabledControls;
    private static bool m_disabledKeyboard;
    private static bool m_disabledMouse;
    private static bool m_disabledTouch;
    private static bool m_disabledDraw = true;
    private static bool m_invertPan;
    private static bool m_invertRotation;
    private static InputType m_currentInputType;

    /// <summary>Lets clicks, keys and illustration drags through a closed device gate.</summary>
    public static bool EventProcessOverUI { get; set; }

    private static float PanSign => m_invertPan ? -1 : 1;

    private static float RotateSign => m_invertRotation ? -1 : 1;

    public static void DisableControls() => m_disabledControls = true;

    public static void EnableControls() => m_disabledControls = false;

    public static void DisableKeyboard() => m_disabledKeyboard = true;

    public static void EnableKeyboard() => m_disabledKeyboard = false;

    public static void DisableMouse() => m_disabledMouse = true;

    public static void EnableMouse() => m_disabledMouse = false;

    public static void DisableTouch() => m_disabledTouch = true;

    public static void EnableTouch() => m_disabledTouch = false;

    public static void DisableDraw() => m_disabledDraw = true;

    public static void EnableDraw() => m_disabledDraw = false;

    /// <summary>Never under a popup, whoever may have opened the gate meanwhile.</summary>
    public static bool AreControlsEnabled() => !m_disabledControls && Modals.Front == null;

    public static bool IsKeyboardEnabled() => !m_disabledKeyboard;

    public static bool IsMouseEnabled() => !m_disabledMouse;

    public static bool IsTouchEnabled() => !m_disabledTouch;

    public static void InvertPan(bool invert) => m_invertPan = invert;

    public static void InvertRotation(bool invert) => m_invertRotation = invert;

    public static float GetPanSpeed() => ControlValues.PanSpeed * PanSign;

    public static float GetRotateSpeed() => ControlValues.RotateSpeed * RotateSign;

    public static bool IsMouseDown() => Inputs.AnyButtonHeld;

    public static bool IsTouchDown() => Inputs.Touches.Count > 0;

    public static bool IsPointerDown() => IsMouseDown() || IsTouchDown();

    public static bool IsMouseMoving() => Inputs.MouseDelta != Vector2.Zero;

    public static InputType CurrentInputType() => m_currentInputType;

    public static bool IsInputTypeMouse() => m_currentInputType == InputType.Mouse;

    public static bool IsInputTypeTouch() => m_currentInputType == InputType.Touch;

    public static Vector2 CurrentInputPostion() => IsInputTypeTouch() ? TouchRecogniser.AveragePosition() : Inputs.MousePosition;

    private static void ResetGates()
    {
        m_disabledControls = m_disabledKeyboard = m_disabledMouse = m_disabledTouch = false;
        m_invertPan = m_invertRotation = EventProcessOverUI = false;
        m_disabledDraw = true;
        m_currentInputType = InputType.None;
    }

    private static bool PassesDeviceGates(CommandEvent command)
    {
        bool isGated = (m_disabledKeyboard && command.HasInputOfType<KeyInputEvent>())
            || (m_disabledMouse && command.HasInputOfType<MouseInputEvent>())
            || (m_disabledTouch && command.HasInputOfType<TouchInputEvent>());
        return !isGated || EventProcessOverUI;
    }
}
