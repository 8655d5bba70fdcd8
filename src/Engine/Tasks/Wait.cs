namespace Engine.Tasks;

/// <summary>What a task (an <c>IEnumerator&lt;Wait&gt;</c>) yields.</summary>
public readonly struct Wait
{
    private Wait(WaitKind kind, object? subject = null, float seconds = 0) => (Kind, Subject, Duration) = (kind, subject, seconds);

    public static Wait NextFrame => default;

    /// <summary>After drawing: pixels can be read and sizes are final.</summary>
    public static Wait EndOfFrame => new(WaitKind.EndOfFrame);

    internal WaitKind Kind { get; }
    internal object? Subject { get; }
    internal float Duration { get; }

    public static Wait Seconds(float seconds) => new(WaitKind.Seconds, seconds: seconds);

    /// <summary>Asks at once, then once a frame.</summary>
    public static Wait Until(Func<bool> condition) => new(WaitKind.Condition, condition);

    /// <summary>Runs another task as part of this one, and goes on the moment it ends.</summary>
    public static Wait For(IEnumerator<Wait> task) => new(WaitKind.Nested, task);

    /// <summary>Waits until a task that runs by itself has ended or was stopped.</summary>
    public static Wait For(TaskHandle task) => Until(() => !task.IsRunning);

    /// <summary>Waits until a task of .NET has ended, in whatever way; its result or its fault is then read from it.</summary>
    public static Wait For(Task task) => Until(() => task.IsCompleted);

    public static Wait For(Clip clip) => Until(() => !clip.IsPlaying);
}

internal enum WaitKind { NextFrame, EndOfFrame, Seconds, Condition, Nested }
