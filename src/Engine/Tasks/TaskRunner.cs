/*
 * Keeps started tasks in one list and resumes them by stage. Start runs the first stretch at once,
 * StopAll ends a host's tasks, and Resume drops ended ones before its loop.
 */
namespace Engine.Tasks;

/// <summary>All waiting tasks, in start order.</summary>
internal static class TaskRunner
{
    private static readonly List<TaskHandle> tasks = [];

    public static TaskHandle Start(Component host, IEnumerator<Wait> task)
    {
        var handle = new TaskHandle(host, task);
        if (host.IsDestroyed || !host.Object.ActiveInHierarchy)
        {
            // The task ends here before its first line has run.
            handle.Stop();
            return handle;
        }
        host.HasHostedTasks = true;
        tasks.Add(handle);
        World.Guard(handle, static h => h.RunStretch());
        return handle;
    }

    public static void StopAll(Component host)
    {
        if (!host.HasHostedTasks) return;
        // Nothing is removed here, so a Resume loop that led to this call keeps its indexes.
        for (int i = 0, count = tasks.Count; i < count; i++)
        {
            if (tasks[i].Host == host) tasks[i].Stop();
        }
    }

    public static void Resume(bool endOfFrame)
    {
        tasks.RemoveAll(static task => !task.IsRunning);

        // Tasks that start meanwhile have had their stretch for this stage.
        for (int i = 0, count = tasks.Count; i < count; i++)
            World.Guard((Task: tasks[i], endOfFrame), static due => due.Task.ResumeIfDue(due.endOfFrame));
    }
}
