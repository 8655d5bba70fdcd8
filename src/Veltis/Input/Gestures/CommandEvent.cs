namespace Veltis.Input.Gestures;

/// <summary>A chord: inputs that must all be true at once. The last one decides its priority.</summary>
public sealed class CommandEvent(params InputEventBase[] inputEvents)
{
    private bool m_hasCommandStarted;

    public event Action<CommandEvent>? OnStart;

    public event Action<CommandEvent>? OnEnd;

    public InputEventBase[] InputEvents { get; } = inputEvents;

    /// <summary>Tested when the chord starts, and not again until it has ended.</summary>
    public ConditionList? ConditionList { get; init; }

    /// <summary>The shorter command when its inputs are the last inputs of the longer one.</summary>
    public static CommandEvent? IsSubset(CommandEvent commandEvent1, CommandEvent commandEvent2)
    {
        var (shorter, longer) = commandEvent1.InputEvents.Length > commandEvent2.InputEvents.Length
            ? (commandEvent2, commandEvent1)
            : (commandEvent1, commandEvent2);
        for (int fromEnd = 1; fromEnd <= shorter.InputEvents.Length; fromEnd++)
        {
            if (!shorter.InputEvents[^fromEnd].Equals(longer.InputEvents[^fromEnd]))
                return null;
        }
        return shorter;
    }

    /// <summary>The winner by the last input's priority, then by length; none for a tie or for different devices.</summary>
    public static CommandEvent? HigherPriority(CommandEvent commandEvent1, CommandEvent commandEvent2)
    {
        InputEventBase last1 = commandEvent1.InputEvents[^1], last2 = commandEvent2.InputEvents[^1];
        if (last1.GetInputType() != last2.GetInputType())
            return null;

        int order = (last1.Priority, commandEvent1.InputEvents.Length).CompareTo((last2.Priority, commandEvent2.InputEvents.Length));
        return order > 0 ? commandEvent1 : order < 0 ? commandEvent2 : null;
    }

    public void Update()
    {
        foreach (InputEventBase input in InputEvents)
            input.Update();
        if (!m_hasCommandStarted)
            ConditionList?.Update();
    }

    public bool Evaluate()
    {
        int correct = 0, free = 0;
        foreach (InputEventBase input in InputEvents)
        {
            if (input.Evaluate())
                correct++;
            else if (input.IsFree())
                free++;
        }

        if (free == InputEvents.Length && m_hasCommandStarted)
        {
            m_hasCommandStarted = false;
            OnEnd?.Invoke(this);
        }
        if (correct < InputEvents.Length)
            return false;
        if (m_hasCommandStarted)
            return true;
        if (ConditionList?.Evaluate() == false)
            return false;

        m_hasCommandStarted = true;
        OnStart?.Invoke(this);
        return true;
    }

    /// <summary>Forgets that the command has started, without telling anyone.</summary>
    public void ForceEnd() => m_hasCommandStarted = false;

    public bool IsAllInputFree() => Array.TrueForAll(InputEvents, input => input.IsFree());

    public bool HasInputOfType<T>() where T : InputEventBase => Array.Exists(InputEvents, input => input is T);

    /// <summary>Whether the two commands need the same key, button or number of fingers.</summary>
    public bool HasConfilct(CommandEvent other) => InputEvents.Any(input => other.InputEvents.Any(input.ConflictsWith));

    public bool HasSameInputs(CommandEvent? other) =>
        other?.InputEvents.Length == InputEvents.Length && InputEvents.All(input => other.InputEvents.Any(input.Equals));

    public override string ToString() => string.Join<InputEventBase>(" + ", InputEvents);
}
