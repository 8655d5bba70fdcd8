namespace Veltis.Input;

/// <summary>
/// Turns keys, mouse and fingers into the program's control events. Every frame it lets each action of the
/// binding table recognise its gesture, settles which of them win, and runs their callbacks.
/// </summary>
[Order(StepOrder)]
public sealed partial class Controls : Component
{
    /// <summary>Before the components that react to the events, and before <see cref="UIDetection"/> moves the gates.</summary>
    public const int StepOrder = -20;

    private readonly CommandArbiter arbiter = new();
    private readonly GestureSpan keyboardRotation = new(StartRotateEvent, EndRotateEvent);
    private readonly GestureSpan keyboardPan = new(StartPanEvent, EndPanEvent);
    private readonly List<GestureSpan> pointerSpans = [];
    private readonly StrokeTracker stroke = new();
    private readonly List<ActionEvent> m_actionEvents = [];

    // Summed over the keys held in this frame; null while none is.
    private Vector2? m_rotateVector;
    private Vector2? m_panVector;

    /// <summary>A pen turns the body half as fast as a finger.</summary>
    public static float StylusSlowdown => Preferences.GetInt(Constants.UsingStylusPlayerPref) == 1 ? 0.5f : 1;

    /// <summary>The binding table, the longest chords first.</summary>
    public IReadOnlyList<ActionEvent> ActionEvents => m_actionEvents;

    public ActionEvent CreateActionEvent(Action<ActionEvent>? callback, params CommandEvent[] commandEvents)
    {
        var action = new ActionEvent(callback, commandEvents);
        Array.ForEach(commandEvents, arbiter.Watch);
        m_actionEvents.Insert(m_actionEvents.FindLastIndex(other => ChordOf(other) >= ChordOf(action)) + 1, action);
        return action;
    }

    public ActionEvent OverwriteActionEvent(ActionEvent old, Action<ActionEvent>? callback, params CommandEvent[] commandEvents)
    {
        m_actionEvents.Remove(old);
        return CreateActionEvent(callback, commandEvents);
    }

    protected override void Wake()
    {
        ResetSwitches();
        InitializeEvents();
    }

    protected override void Step()
    {
        m_rotateVector = m_panVector = null;
        arbiter.BeginFrame();
        foreach (ActionEvent action in m_actionEvents)
            action.Update();
        foreach (ActionEvent action in m_actionEvents)
        {
            if (CanExecuteActionEvent(action))
                arbiter.Offer(action);
        }
        stroke.Update(mayStart: !m_disabledDraw, mayGoOn: AreControlsEnabled());
        for (int i = 0; i < arbiter.Accepted.Count; i++)
            arbiter.Accepted[i].ExecuteCallback();

        // Actions that are not evaluated cannot end by themselves, and the highlight would stay pale behind a popup.
        if (!AreControlsEnabled())
            pointerSpans.ForEach(static span => span.Set(false));
        RaiseKeyboardMotion();
        DetectInputType();
    }

    protected override void LateStep() => arbiter.EndFrame();

    private static bool CanExecuteActionEvent(ActionEvent action) =>
        action.AlwaysExecute
            ? action.Evaluate()
            : AreControlsEnabled() && action.Evaluate() && action.ExecutedCommand is { } command && PassesDeviceGates(command);

    private static void DetectInputType()
    {
        InputType previous = m_currentInputType;
        if (IsTouchDown())
            m_currentInputType = InputType.Touch;
        else if (IsMouseMoving() || Inputs.WentDown(MouseButton.Left) || Inputs.WentDown(MouseButton.Right)
            || Inputs.WentDown(MouseButton.Middle))
            m_currentInputType = InputType.Mouse;

        if (m_currentInputType != previous)
            OnInputChanged.Raise(previous, m_currentInputType);
    }

    private void RaiseKeyboardMotion()
    {
        if (!IsKeyboardEnabled())
            m_rotateVector = m_panVector = null;
        if (m_rotateVector is { } rotation)
            OnRotate.Raise(Vector2.Zero, RestrictRotation(rotation));
        if (m_panVector is { } pan)
            OnPan.Raise(Vector2.Zero, pan);

        keyboardRotation.Set(m_rotateVector is not null);
        keyboardPan.Set(m_panVector is not null);
    }

    private Vector2 RestrictRotation(Vector2 rotateVector) =>
        new(KeyboardRotateOnX.Evaluate() ? 0 : rotateVector.X, KeyboardRotateOnY.Evaluate() ? 0 : rotateVector.Y);

    private static int ChordOf(ActionEvent action) => action.CommandEvents.Max(command => command.InputEvents.Length);
}
