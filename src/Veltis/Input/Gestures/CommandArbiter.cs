namespace Veltis.Input.Gestures;

/// <summary>Decides between commands that want the same key, button or fingers, so that a drag is not also a click.</summary>
public sealed class CommandArbiter
{
    private readonly List<CommandEvent> m_activeCommands = [];
    private readonly List<CommandEvent> m_commandsToDeregister = [];
    private readonly List<ActionEvent> m_actionEventsToExecute = [];

    /// <summary>This frame's winners so far. A later action can still push an earlier one out.</summary>
    public IReadOnlyList<ActionEvent> Accepted => m_actionEventsToExecute;

    public void Watch(CommandEvent command)
    {
        command.OnStart += CommandStartHandler;
        command.OnEnd += m_commandsToDeregister.Add;
    }

    public void BeginFrame() => m_actionEventsToExecute.Clear();

    /// <summary>Accepts an action that evaluated true, unless its command loses against another.</summary>
    public void Offer(ActionEvent action)
    {
        if (action.ExecutedCommand is { } command && !HasConflict(command))
            m_actionEventsToExecute.Add(action);
    }

    /// <summary>Ended commands go only now, so a gesture still blocks its rivals in the frame in which it is let go.</summary>
    public void EndFrame()
    {
        m_activeCommands.RemoveAll(command => command.IsAllInputFree());
        foreach (CommandEvent command in m_commandsToDeregister)
            m_activeCommands.Remove(command);
        m_commandsToDeregister.Clear();
    }

    private static bool AreRivals(CommandEvent a, CommandEvent b) => a != b && a.HasConfilct(b) && !a.HasSameInputs(b);

    private static bool Beats(CommandEvent challenger, CommandEvent holder) =>
        (CommandEvent.IsSubset(holder, challenger) == challenger && !holder.Evaluate() && challenger.Evaluate())
        || CommandEvent.HigherPriority(holder, challenger) == challenger;

    private void CommandStartHandler(CommandEvent command)
    {
        if (!HasConflict(command) && !m_activeCommands.Contains(command))
            m_activeCommands.Add(command);
    }

    // Both lists are walked as copies: evaluating a rival can start it, which comes back here.
    private bool HasConflict(CommandEvent command)
    {
        foreach (CommandEvent active in m_activeCommands.ToArray())
        {
            if (!AreRivals(active, command))
                continue;
            if (CommandEvent.IsSubset(active, command) == active)
                m_activeCommands.Remove(active);
            else if (Beats(command, active))
                active.ForceEnd();
            else
                return true;
        }

        foreach (ActionEvent accepted in m_actionEventsToExecute.ToArray())
        {
            if (accepted.ExecutedCommand is not { } rival || !AreRivals(rival, command))
                continue;
            if (CommandEvent.IsSubset(rival, command) != rival && !Beats(command, rival))
                return true;
            m_actionEventsToExecute.Remove(accepted);
        }
        return false;
    }
}
