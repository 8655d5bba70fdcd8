/*
 * Runs one task as a stack of iterators, moving only the top one. ResumeIfDue checks whether the
 * last yielded wait is over, RunStretch moves on until a wait holds, and Stop disposes what is
 * left.
 */
namespace Engine.Tasks;

/// <summary>A started task.</summary>
public sealed class TaskHandle
{
    // Frame times are floats: thirty sixtieths must count as half a second.
    private const double Tolerance = 1e-5;

    private readonly Stack<IEnumerator<Wait>> stack = new();
    private Wait waiting;
    private long frameOfYield;
    private double timeOfYield;
    private bool inStretch;

    internal TaskHandle(Component host, IEnumerator<Wait> task)
    {
        Host = host;
        stack.Push(task);
    }

    public bool IsRunning { get; private set; } = true;

    internal Component Host { get; }

    /// <summary>A task that is stopped from inside itself still finishes its stretch.</summary>
    public void Stop()
    {
        IsRunning = false;
        // An iterator can't be disposed in the middle of its move; RunStretch calls Stop again
        // after the stretch.
        if (inStretch) return;
        while (stack.TryPop(out var iterator)) iterator.Dispose();
    }

    internal void ResumeIfDue(bool endOfFrame)
    {
        if (!IsRunning || inStretch || endOfFrame != (waiting.Kind == WaitKind.EndOfFrame)) return;
        // A task that yielded in frame 7 resumes in frame 8 at the earliest, unless it waits for
        // the end of the frame.
        if (!endOfFrame && Clock.Frame == frameOfYield) return;
        if (waiting.Kind == WaitKind.Seconds && Clock.Time + Tolerance < timeOfYield + waiting.Duration) return;
        RunStretch();
    }

    internal void RunStretch()
    {
        // Stays false if an iterator throws, so the finally block ends the task.
        bool goesOn = false;
        inStretch = true;
        try
        {
            goesOn = IsHeldByCondition() || Advance();
        }
        finally
        {
            inStretch = false;
            if (!goesOn || !IsRunning) Stop();
        }
    }

    private bool IsHeldByCondition() => waiting.Subject is Func<bool> condition && !condition();

    private bool Advance()
    {
        while (IsRunning && stack.TryPeek(out var iterator))
        {
            if (!iterator.MoveNext())
            {
                stack.Pop().Dispose();
                continue;
            }
            (waiting, frameOfYield, timeOfYield) = (iterator.Current, Clock.Frame, Clock.Time);
            // A nested task starts within this stretch, and a condition that already holds costs
            // no frame.
            if (waiting.Subject is IEnumerator<Wait> nested) stack.Push(nested);
            else if (waiting.Kind != WaitKind.Condition || IsHeldByCondition()) return true;
        }
        return false;
    }
}
