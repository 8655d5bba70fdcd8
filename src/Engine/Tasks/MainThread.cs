using System.Collections.Concurrent;

namespace Engine.Tasks;

/// <summary>
/// An <c>await</c> that is reached during a frame goes on during a later frame, on the main thread, just before the waiting tasks.
/// Unlike those it has no host: ask <c>Alive</c> after it, or yield <see cref="Wait.For(Task)"/> in a hosted task instead.
/// </summary>
internal sealed class MainThread : SynchronizationContext
{
    private readonly ConcurrentQueue<(SendOrPostCallback Call, object? State)> posted = [];

    // What the old world still waits for is posted to a queue that nobody reads.
    static MainThread() => World.OnReset(() => Context = new());

    public static MainThread Context { get; private set; } = new();

    public override void Post(SendOrPostCallback d, object? state) => posted.Enqueue((d, state));

    public override void Send(SendOrPostCallback d, object? state) => throw new NotSupportedException("Nothing may wait for a frame.");

    public override SynchronizationContext CreateCopy() => this;

    /// <summary>What is posted meanwhile waits for the next frame.</summary>
    public void RunPosted()
    {
        for (int due = posted.Count; due > 0; due--)
        {
            if (posted.TryDequeue(out var next)) World.Guard(next, static work => work.Call(work.State));
        }
    }
}
