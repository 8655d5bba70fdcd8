namespace Veltis.Input.Gestures;

/// <summary>Something the user can do, with the commands that do it in order of preference.</summary>
public sealed class ActionEvent(Action<ActionEvent>? callback, params CommandEvent[] commandEvents)
{
    public event Action<ActionEvent>? OnStart;

    public event Action<ActionEvent>? OnEnd;

    public CommandEvent[] CommandEvents { get; } = commandEvents;

    /// <summary>The command that made the last evaluation true.</summary>
    public CommandEvent? ExecutedCommand { get; private set; }

    /// <summary>Runs whatever the gates say.</summary>
    public bool AlwaysExecute { get; set; }

    public void Update()
    {
        foreach (CommandEvent command in CommandEvents)
            command.Update();
    }

    public bool Evaluate()
    {
        bool previousState = ExecutedCommand is not null;
        ExecutedCommand = Array.Find(CommandEvents, command => command.Evaluate());
        bool currentState = ExecutedCommand is not null;
        if (currentState != previousState)
            (currentState ? OnStart : OnEnd)?.Invoke(this);
        return currentState;
    }

    public void ExecuteCallback() => callback?.Invoke(this);
}
