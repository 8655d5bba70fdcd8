namespace Engine.Audio;

/// <summary>A queue of samples on its way to the sound device.</summary>
internal interface IVoice : IDisposable
{
    int QueuedSamples { get; }

    void Set(float gain, float rate);

    void Put(ReadOnlySpan<float> samples, bool last);

    void Clear();
}
