namespace Veltis.Input;

/// <summary>
/// Keeps clicks and drags that are meant for the UI away from the body. Where a gesture begins decides
/// whom it belongs to until it is let go.
/// </summary>
[Order(Controls.StepOrder + 1)]
public sealed class UIDetection : Component
{
    private bool isTrackingTouch;
    private bool touchBeganOverUI;
    private bool focusRegained;

    public static bool InputOverUI => Controls.IsTouchDown() ? IsFingerOverUI() : !Controls.IsInputTypeTouch() && UiPointers.IsOverUi();

    public static bool SafeForScroll => !UiPointers.IsOverUi();

    public static bool CanUseMouse { get; private set; } = true;

    /// <summary>False until the first touch.</summary>
    public static bool CanUseTouch { get; private set; }

    /// <summary>No text field has the keyboard.</summary>
    public static bool CanUseKeyboard => !Inputs.TextFocus;

    protected override void Wake()
    {
        (CanUseMouse, CanUseTouch) = (true, false);
        InputGate.Close(this, "mouse over the interface", InputKinds.Mouse, when: () => !CanUseMouse);
        InputGate.Close(this, "finger on the interface", InputKinds.Touch, when: () => touchBeganOverUI);
        Host.FocusChanged.Add(this, hasFocus => focusRegained |= hasFocus);
    }

    protected override void Step()
    {
        if (isTrackingTouch != Controls.IsTouchDown())
        {
            isTrackingTouch = !isTrackingTouch;
            CanUseTouch = !IsFingerOverUI();
            touchBeganOverUI = !CanUseTouch;
        }

        bool isOverUI = UiPointers.IsOverUi();
        if (isOverUI == CanUseMouse && (!Controls.IsMouseDown() || (isOverUI && focusRegained)))
            CanUseMouse = !isOverUI;
        focusRegained = false;
    }

    private static bool IsFingerOverUI() => Inputs.Touches.Any(touch => UiPointers.IsOverUi(touch.Id));
}
