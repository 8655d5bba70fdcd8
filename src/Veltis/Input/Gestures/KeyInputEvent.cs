/*
 * Reports the state of one key, or of any of several, by asking Inputs afresh on each evaluation;
 * only Hold keeps state, through Report, which raises the start and end events.
 */
namespace Veltis.Input.Gestures;

public sealed class KeyInputEvent(InputState inputState, Key keyCode) : KeyboardInputEvent(inputState, [keyCode])
{
    public override bool ConflictsWith(InputEventBase other) => other is KeyInputEvent key && key.KeyCodes[0] == KeyCodes[0];

    public override string ToString() => KeyCodes[0].ToString();
}

/// <summary>Stands for any one of its keys.</summary>
public sealed class MultipleKeyInputEvent(InputState inputState, params Key[] keyCodes) : KeyboardInputEvent(inputState, keyCodes)
{
    /// <summary>
    /// The order of the keys doesn't matter but the state does, whereas single keys conflict
    /// whatever their states.
    /// </summary>
    public override bool ConflictsWith(InputEventBase other) =>
        other is MultipleKeyInputEvent keys && keys.InputState == InputState
        && keys.KeyCodes.Length == KeyCodes.Length && KeyCodes.All(keys.KeyCodes.Contains);
}

public abstract class KeyboardInputEvent(InputState inputState, Key[] keyCodes)
    : InputEventBase(inputState, inputState == InputState.DoublePress ? 1 : 0)
{
    public Key[] KeyCodes { get; } = keyCodes;

    /// <summary>
    /// Hold leaves out the frame of the press, so Down and Hold are never both true of the same
    /// key.
    /// </summary>
    public override bool Evaluate() => InputState switch
    {
        InputState.Up => Any(Inputs.WentUp),
        InputState.Down => Any(Inputs.WentDown),
        InputState.Hold => Report(Any(key => Inputs.IsHeld(key) && !Inputs.WentDown(key))),
        _ => Unhandled("Unhandled KeyInputEvent InputState: "),
    };

    /// <summary>
    /// An Up event is true in the frame of release, so it isn't free until the next.
    /// </summary>
    public override bool IsFree() => !Any(Inputs.IsHeld) && !(InputState == InputState.Up && Any(Inputs.WentUp));

    private bool Any(Predicate<Key> test) => Array.Exists(KeyCodes, test);
}
