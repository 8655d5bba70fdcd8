/*
 * Closes and opens input on behalf of an owner component, and answers which input is let through
 * and which device was used last. CanExecuteActionEvent asks AreControlsEnabled first and
 * PassesDeviceGates after it, while pointer callbacks ask their own device again. The switches are
 * static, and ResetSwitches sets them back when the component wakes.
 */
namespace Veltis.Input;

// What gets through is decided by the InputGate; here are its short forms, and the switches of drawing and of the settings.
public sealed partial class Controls
{
    /// <summary>
    /// Step hands its opposite to the stroke tracker as the leave to start; whether a stroke may go
    /// on depends on AreControlsEnabled.
    /// </summary>
    private static bool m_disabledDraw = true;
    private static bool m_invertPan;
    private static bool m_invertRotation;
    /// <summary>
    /// Keeps the last device while nothing is touched or moved; None lasts until the first input.
    /// </summary>
    private static InputType m_currentInputType;

    /// <summary>Lets clicks, keys and illustration drags through a closed device gate.</summary>
    public static bool EventProcessOverUI { get; set; }

    private static float PanSign => m_invertPan ? -1 : 1;

    private static float RotateSign => m_invertRotation ? -1 : 1;

    /// <summary>
    /// The type name is the reason, and EnableControls must build the same one for the same owner.
    /// </summary>
    public static void DisableControls(Component owner) => InputGate.Close(owner, owner.GetType().Name);

    /// <summary>Takes back what this owner has disabled, and nobody else's reason.</summary>
    public static void EnableControls(Component owner) => InputGate.Open(owner, owner.GetType().Name);

    public static void DisableKeyboard(Component owner) => InputGate.Close(owner, "keyboard", InputKinds.Keyboard);

    public static void EnableKeyboard(Component owner) => InputGate.Open(owner, "keyboard");

    public static void DisableMouse(Component owner) => InputGate.Close(owner, "mouse", InputKinds.Mouse);

    public static void EnableMouse(Component owner) => InputGate.Open(owner, "mouse");

    public static void DisableTouch(Component owner) => InputGate.Close(owner, "touch", InputKinds.Touch);

    public static void EnableTouch(Component owner) => InputGate.Open(owner, "touch");

    public static void DisableDraw() => m_disabledDraw = true;

    public static void EnableDraw() => m_disabledDraw = false;

    public static bool AreControlsEnabled() => InputGate.Lets(InputKinds.Commands);

    public static bool IsKeyboardEnabled() => InputGate.Lets(InputKinds.Keyboard);

    public static bool IsMouseEnabled() => InputGate.Lets(InputKinds.Mouse);

    public static bool IsTouchEnabled() => InputGate.Lets(InputKinds.Touch);

    public static void InvertPan(bool invert) => m_invertPan = invert;

    public static void InvertRotation(bool invert) => m_invertRotation = invert;

    /// <summary>Where frames are slow, one stands for several, and what is held moves the body as far as elsewhere.</summary>
    private static float FramesPassed => Clock.Delta / Clock.FrameSeconds;

    /// <summary>
    /// A frame of a thirtieth of a second counts as two, giving 10, or -10 when inverted.
    /// </summary>
    public static float GetPanSpeed() => ControlValues.PanSpeed * PanSign * FramesPassed;

    public static float GetRotateSpeed() => ControlValues.RotateSpeed * RotateSign * FramesPassed;

    public static bool IsMouseDown() => Inputs.AnyButtonHeld;

    public static bool IsTouchDown() => Inputs.Touches.Count > 0;

    public static bool IsPointerDown() => IsMouseDown() || IsTouchDown();

    public static bool IsMouseMoving() => Inputs.MouseDelta != Vector2.Zero;

    public static InputType CurrentInputType() => m_currentInputType;

    public static bool IsInputTypeMouse() => m_currentInputType == InputType.Mouse;

    public static bool IsInputTypeTouch() => m_currentInputType == InputType.Touch;

    public static Vector2 CurrentInputPostion() => IsInputTypeTouch() ? TouchRecogniser.AveragePosition() : Inputs.MousePosition;

    /// <summary>
    /// Leaves the gates alone, but an InvertPan or EnableDraw made before Wake is lost.
    /// </summary>
    private static void ResetSwitches()
    {
        m_invertPan = m_invertRotation = EventProcessOverUI = false;
        m_disabledDraw = true;
        m_currentInputType = InputType.None;
    }

    private static bool PassesDeviceGates(CommandEvent command)
    {
        // One closed device is enough to hold back a mixed command: Space with a left drag needs
        // both keyboard and mouse.
        bool isGated = (!IsKeyboardEnabled() && command.HasInputOfType<KeyInputEvent>())
            || (!IsMouseEnabled() && command.HasInputOfType<MouseInputEvent>())
            || (!IsTouchEnabled() && command.HasInputOfType<TouchInputEvent>());
        // Overrides the device gates only; the commands gate has already been asked by the caller.
        return !isGated || EventProcessOverUI;
    }
}
