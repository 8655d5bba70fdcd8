namespace Veltis.Input.Gestures;

public enum InputState { None, Up, Down, Hold, Move, DoublePress, Pinch, Tap, LongPress, Drag, DoubleTap, Swipe }

/// <summary>Watches one key, button, axis or number of fingers for one state.</summary>
public abstract class InputEventBase(InputState inputState, int priority)
{
    private bool currentState;

    /// <summary>Raised by the states that last: holds, drags, pinches, and for one frame taps and swipes.</summary>
    public event Action<InputEventBase>? OnStart;

    public event Action<InputEventBase>? OnEnd;

    public InputState InputState { get; } = inputState;

    public int Priority { get; } = priority;

    public InputEventData Data { get; } = new();

    /// <summary>Advances timers and positions; called once a frame, before any evaluation.</summary>
    public virtual void Update()
    {
    }

    /// <summary>Whether the input is in its state this frame.</summary>
    public abstract bool Evaluate();

    /// <summary>Whether the key, button or fingers have been let go.</summary>
    public abstract bool IsFree();

    /// <summary>Whether both watch the same key, button or number of fingers.</summary>
    public abstract bool ConflictsWith(InputEventBase other);

    public Type GetInputType() => GetType();

    public bool Equals(InputEventBase other) => InputState == other.InputState && ConflictsWith(other);

    /// <summary>Passes a lasting state through and reports its edges.</summary>
    protected bool Report(bool state)
    {
        if (state != currentState)
        {
            currentState = state;
            (state ? OnStart : OnEnd)?.Invoke(this);
        }
        return state;
    }

    protected bool Unhandled(string warning)
    {
        Log.Warning(warning + InputState);
        return false;
    }
}
