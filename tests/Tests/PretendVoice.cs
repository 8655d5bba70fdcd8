/*
 * Queues the samples a sound puts in, and lets Play turn seconds into a number of samples that
 * move from the queue to Heard, where a test can read them.
 */
using Engine.Audio;

namespace Tests;

/// <summary>A sound device whose time passes only when a test says so.</summary>
internal sealed class PretendVoice(Sound sound) : IVoice
{
    private readonly Queue<float> queue = [];
    private float rate = 1, owed;

    public List<float> Heard { get; } = [];
    public float Gain { get; private set; }
    public int Seeks { get; private set; }
    public int QueuedSamples => queue.Count;

    public void Set(float gain, float rate) => (Gain, this.rate) = (gain, rate);

    public void Put(ReadOnlySpan<float> samples, bool last) => Array.ForEach(samples.ToArray(), queue.Enqueue);

    public void Clear()
    {
        queue.Clear();
        Seeks++;
    }

    public void Dispose() => queue.Clear();

    public void Play(float seconds)
    {
        owed += seconds * rate * sound.SampleRate * sound.Channels;
        // Owing 2.4 samples moves two and carries 0.4 into the next call.
        for (; owed > 0.5f && queue.TryDequeue(out float sample); owed--) Heard.Add(sample);
        // Time that passes on an empty queue is not caught up later.
        if (queue.Count == 0) owed = 0;
    }
}
