/*
 * Ties keys, mouse and touch gestures to the control events when the component wakes. The Bind
 * methods hand commands to CreateActionEvent, which sorts actions by the input count of their
 * longest command and keeps the order of calls among equals. In each frame Step runs the callbacks
 * of the actions the arbiter accepts; the motion keys only add to shared vectors there, which
 * RaiseKeyboardMotion sends afterwards. ReportSpan and BindModifier hang on start and end events
 * instead.
 */
using static Veltis.Input.Gestures.InputState;

namespace Veltis.Input;

// The binding table. Its order matters: of two equal rivals the later one loses, and callbacks run in this order.
public sealed partial class Controls
{
    /// <summary>
    /// Set in BindMotionKeys and read by RestrictRotation: while X is held the X part of a rotation
    /// becomes 0, while Y is held the Y part.
    /// </summary>
    private ActionEvent KeyboardRotateOnX = null!;
    private ActionEvent KeyboardRotateOnY = null!;

    private void InitializeEvents()
    {
        BindHistoryKeys();
        BindMotionKeys();
        BindMouse();
        BindTouch();
        BindZoomAndVisibilityKeys();
        BindPersistentGestures();
        BindIllustrations();
        CreateActionEvent(_ => OnAndroidBackButton.Raise(), OnKey(Up, Key.Escape)).AlwaysExecute = true;
    }

    private void BindHistoryKeys()
    {
        CreateActionEvent(_ => OnUndo.Raise(), OnKey(Up, Key.Z));
        CreateActionEvent(_ => OnRedo.Raise(),
            new CommandEvent(new MultipleKeyInputEvent(Hold, Key.LeftShift, Key.RightShift), new KeyInputEvent(Down, Key.Z)));
        CreateActionEvent(_ => OnRefreshView.Raise(), OnKey(Up, Key.R));
        CreateActionEvent(_ => OnVisibilityCycle.Raise(), OnKey(Up, Key.Space));
    }

    private void BindMotionKeys()
    {
        // Only adds to the frame's sum, so that keys held together give one OnRotate. Up and Down
        // cancel to a zero vector, not to null, and the keyboard's rotation span goes on.
        Action<ActionEvent> Rotate(Vector2 direction) => _ => m_rotateVector = (m_rotateVector ?? default) + direction * GetRotateSpeed();
        Action<ActionEvent> Pan(Vector2 direction) => _ => m_panVector = (m_panVector ?? default) + direction * GetPanSpeed();

        CreateActionEvent(Rotate(Vector2.UnitY), OnKey(Hold, Key.Up));
        CreateActionEvent(Rotate(-Vector2.UnitY), OnKey(Hold, Key.Down));
        // Two commands of one action: Left and Q held together turn once, as Evaluate stops at the
        // first that matches.
        CreateActionEvent(Rotate(-Vector2.UnitX), OnKey(Hold, Key.Left), OnKey(Hold, Key.Q));
        CreateActionEvent(Rotate(Vector2.UnitX), OnKey(Hold, Key.Right), OnKey(Hold, Key.E));
        KeyboardRotateOnX = CreateActionEvent(null, OnKey(Hold, Key.X));
        KeyboardRotateOnY = CreateActionEvent(null, OnKey(Hold, Key.Y));
        CreateActionEvent(Pan(Vector2.UnitY), OnKey(Hold, Key.W));
        CreateActionEvent(Pan(-Vector2.UnitY), OnKey(Hold, Key.S));
        CreateActionEvent(Pan(-Vector2.UnitX), OnKey(Hold, Key.A));
        CreateActionEvent(Pan(Vector2.UnitX), OnKey(Hold, Key.D));
    }

    private void BindMouse()
    {
        // Feeds both the drag and the click condition; with two different values one press could
        // count as both or as neither.
        const float threshold = ControlValues.MouseDistanceTravelledBeforeDrag;
        // Space makes three inputs, and the longest command places the whole action, so right and
        // middle drags are offered before the rotation too.
        var spaceDrag = new CommandEvent([new KeyInputEvent(Hold, Key.Space), .. MouseDrag(MouseButton.Left)]);
        var farDrag = new CommandEvent(MouseDrag(MouseButton.Left))
        {
            ConditionList = new(new MouseMovementCondition(MouseButton.Left, threshold)),
        };
        var nearRelease = new CommandEvent(new MouseInputEvent(Up, MouseButton.Left))
        {
            ConditionList = new(new ClickThresholdMovementCondition(MouseButton.Left, threshold)),
        };

        ReportSpan(CreateActionEvent(MousePanCallback, spaceDrag, new(MouseDrag(MouseButton.Right)), new(MouseDrag(MouseButton.Middle))),
            IsMouseEnabled, StartPanEvent, EndPanEvent);
        ReportSpan(CreateActionEvent(MouseRotateCallback, farDrag), IsMouseEnabled, StartRotateEvent, EndRotateEvent);
        CreateActionEvent(_ => OnClick.Raise(Inputs.MousePosition), nearRelease);
        CreateActionEvent(_ => OnDoubleClick.Raise(Inputs.MousePosition), OnMouse(DoublePress));
        BindModifier(new MultipleKeyInputEvent(Hold, Key.LeftShift, Key.RightShift, Key.LeftControl, Key.RightControl),
            held => OnMultiSelect.Raise(held));
        BindModifier(new KeyInputEvent(Hold, Key.T), held => OnTransparentSelect.Raise(held));
        BindModifier(new KeyInputEvent(Hold, Key.P), held => OnParentSelect.Raise(held));
        CreateActionEvent(_ => OnScrollZoom.Raise(Inputs.MousePosition, Inputs.Wheel.Y),
            new CommandEvent(new AxisInputEvent("Mouse ScrollWheel", () => Inputs.Wheel.Y)));
    }

    private void BindTouch()
    {
        CreateActionEvent(action => OnClick.Raise(DataOf(action).CurrentPosition), OnTouch(Tap, 1));
        CreateActionEvent(action => OnDoubleClick.Raise(DataOf(action).CurrentPosition), OnTouch(DoubleTap, 1));
        CreateActionEvent(_ => OnVisibilityCycle.Raise(), OnTouch(Tap, 2));
        ReportSpan(CreateActionEvent(TouchRotateCallback, OnTouch(Drag, 1)), IsTouchEnabled, StartRotateEvent, EndRotateEvent);
        // Going from two fingers to three swaps the command but does not end the action: the pan
        // span stays open as long as one of them matches in each frame.
        ReportSpan(CreateActionEvent(TouchPanCallback, OnTouch(Drag, 2), OnTouch(Drag, 3)), IsTouchEnabled, StartPanEvent, EndPanEvent);
        CreateActionEvent(action => RaisePinch(OnPinchZoom, action, ControlValues.PinchZoomModifier), OnTouch(Pinch, 2));
    }

    private void BindZoomAndVisibilityKeys()
    {
        CreateActionEvent(_ => OnZoom.Raise(ControlValues.ZoomSpeed * FramesPassed),
            new CommandEvent(new MultipleKeyInputEvent(Hold, Key.EqualsSign, Key.Plus, Key.KeypadPlus)));
        CreateActionEvent(_ => OnZoom.Raise(-ControlValues.ZoomSpeed * FramesPassed),
            new CommandEvent(new MultipleKeyInputEvent(Hold, Key.Minus, Key.KeypadMinus)));
        CreateActionEvent(_ => OnHideStructure.Raise(), OnKey(Up, Key.H));
        CreateActionEvent(_ => OnFadeStructure.Raise(), OnKey(Up, Key.V));
        CreateActionEvent(_ => OnHideOtherStructures.Raise(), OnKey(Up, Key.O));
    }

    private void BindPersistentGestures()
    {
        CreateActionEvent(action => OnSwipe.Raise(DataOf(action)), OnTouch(Swipe, 1), OnMouse(Swipe)).AlwaysExecute = true;
        CreateActionEvent(_ => OnClickPersistent.Raise(Inputs.MousePosition), OnMouse(Up)).AlwaysExecute = true;
        CreateActionEvent(action => OnClickPersistent.Raise(DataOf(action).CurrentPosition), OnTouch(Tap, 1)).AlwaysExecute = true;
        CreateActionEvent(_ => OnMouseMove.Raise(), OnMouse(Move), OnTouch(Drag, 1)).AlwaysExecute = true;
    }

    private void BindIllustrations()
    {
        // 10 times 0.0025 is 0.025, as much as RaisePinch gives when the finger distance changes
        // by 4 points: 4 times 2.5 times 0.0025.
        const float keyZoom = ControlValues.IllustrationPinchZoomModifier * 10;

        // Held H would otherwise beat released H everywhere, and the key could never hide a structure.
        static CommandEvent OverPicture(Key key) => new(new KeyInputEvent(Hold, key))
        {
            ConditionList = new(new BooleanCondition(() => ContentModes.Has(ModeTraits.ZoomsPicture))),
        };

        // The arbiter does not treat commands with the same inputs as rivals, so a one-finger drag
        // can raise this and OnRotate in the same frame.
        CreateActionEvent(action => OnIllustrationDrag.Raise(DataOf(action).CurrentPosition, DataOf(action).Movement * PanSign),
            new(MouseDrag(MouseButton.Left)), OnTouch(Drag, 1), OnTouch(Drag, 2));
        CreateActionEvent(action => RaisePinch(OnPinchZoomIllustration, action, ControlValues.IllustrationPinchZoomModifier),
            OnTouch(Pinch, 2));
        CreateActionEvent(_ => OnPinchZoomIllustration.Raise(Inputs.MousePosition, keyZoom), OverPicture(Key.G));
        CreateActionEvent(_ => OnPinchZoomIllustration.Raise(Inputs.MousePosition, -keyZoom), OverPicture(Key.H));
    }

    /// <summary>
    /// Reports from the key's own start and end, so it does not wait for the arbiter's verdict. The
    /// action without a callback keeps the key in the table, where it is updated.
    /// </summary>
    private void BindModifier(InputEventBase key, Action<bool> report)
    {
        key.OnStart += _ => report(true);
        key.OnEnd += _ => report(false);
        CreateActionEvent(null, new CommandEvent(key));
    }

    private static void MousePanCallback(ActionEvent action)
    {
        // Asked again because EventProcessOverUI lets commands through a closed mouse gate, and a
        // pan must not follow them.
        if (IsMouseEnabled())
            OnPan.Raise(Inputs.MousePosition, Inputs.MouseDelta * PanSign);
    }

    private void MouseRotateCallback(ActionEvent action)
    {
        if (IsMouseEnabled())
            OnRotate.Raise(Inputs.MousePosition, RestrictRotation(Inputs.MouseDelta.InPoints() * ControlValues.MouseAxisPerPoint * RotateSign));
    }

    private void TouchRotateCallback(ActionEvent action)
    {
        InputEventData drag = DataOf(action);
        if (IsTouchEnabled())
            OnRotate.Raise(drag.CurrentPosition, RestrictRotation(drag.Movement.InPoints() * RotateSign * ControlValues.TouchRotationModifier));
    }

    private static void TouchPanCallback(ActionEvent action)
    {
        if (IsTouchEnabled())
            OnPan.Raise(DataOf(action).CurrentPosition, DataOf(action).Movement * PanSign);
    }

    private static void RaisePinch(Signal<Vector2, float> zoom, ActionEvent action, float factor)
    {
        InputEventData pinch = DataOf(action);
        // Set before the signal, so that listeners read this frame's ratio: from 100 to 110 gives
        // 1.1. The floor of 1 prevents a division by zero when the fingers meet.
        PinchSpread = MathF.Max(pinch.CurrentFingerDistance, 1) / MathF.Max(pinch.PreviousFingerDistance, 1);
        // At density 2 a change of 20 pixels is 10 points; times 2.5 is 25, and a factor of 0.01
        // makes it 0.25.
        zoom.Raise(pinch.CurrentPosition, pinch.FingerDistanceChange / Screen.Density * ControlValues.PixelsPerPointOfTouch * factor);
    }

    private void ReportSpan(ActionEvent action, Func<bool> isGateOpen, Action start, Action end)
    {
        var span = new GestureSpan(start, end);
        pointerSpans.Add(span);
        // The gate is asked at the start alone. If it is closed then, the span does not begin, and
        // Set(false) at the end raises nothing, so no end comes without its start.
        action.OnStart += _ => span.Set(isGateOpen());
        action.OnEnd += _ => span.Set(false);
    }

    /// <summary>
    /// Callers run as callbacks of accepted actions, whose command is not null. The last input
    /// speaks for the command, so MouseDrag has to keep its move input last.
    /// </summary>
    private static InputEventData DataOf(ActionEvent action) => action.ExecutedCommand!.InputEvents[^1].Data;

    private static CommandEvent OnKey(InputState state, Key key) => new(new KeyInputEvent(state, key));

    private static CommandEvent OnMouse(InputState state) => new(new MouseInputEvent(state, MouseButton.Left));

    private static CommandEvent OnTouch(InputState state, int fingers) => new(new TouchInputEvent(state, fingers));

    private static InputEventBase[] MouseDrag(MouseButton button) => [new MouseInputEvent(Hold, button), new MouseInputEvent(Move, button)];
}
