using System.Runtime.InteropServices;
using Engine.Audio;

namespace Engine.Video;

/// <summary>
/// The sound of a video from some moment on, on its way to the device. How much of it has been heard is the video's clock.
/// </summary>
internal sealed class SoundTrack : IDisposable
{
    private const int Rate = 48000, Channels = 2, SamplesPerSecond = Rate * Channels, BlocksPerSecond = 50;

    // Enough to carry the device over a slow frame.
    private const int SamplesAhead = SamplesPerSecond;

    private readonly Decoder decoder;
    private readonly IVoice voice;
    private readonly double start;
    private long given;

    private SoundTrack(VideoClip clip, double from, IVoice voice)
    {
        (this.voice, start) = (voice, from);

        // The resampler fills gaps with silence, so that counting samples tells the time.
        string[] output = ["-map", "0:a:0", "-af", $"aresample={Rate}:async=1:first_pts=0", "-ac", $"{Channels}", "-f", "f32le"];
        decoder = new(clip, from, output, SamplesPerSecond / BlocksPerSecond * sizeof(float), BlocksPerSecond);
    }

    public double Time => start + (double)(given - voice.QueuedSamples) / SamplesPerSecond;

    /// <summary>The device may keep the last few samples for ever, waiting for more.</summary>
    public bool HasEnded => decoder.IsSpent && voice.QueuedSamples < SamplesPerSecond / BlocksPerSecond;

    public string? Fault => decoder.IsSpent ? decoder.Fault : null;

    /// <summary>Silent until it is fed. Null without a sound device.</summary>
    public static SoundTrack? Open(VideoClip clip, double from) =>
        SoundPlayer.OpenVoice?.Invoke(new Sound([], Rate, Channels)) is { } voice ? new(clip, from, voice) : null;

    public void Feed(bool mute)
    {
        voice.Set(mute ? 0 : 1, 1);
        while (voice.QueuedSamples < SamplesAhead && decoder.Take() is { } block)
        {
            voice.Put(MemoryMarshal.Cast<byte, float>(block), last: false);
            given += block.Length / sizeof(float);
            decoder.Recycle(block);
        }
    }

    public void Dispose()
    {
        decoder.Dispose();
        voice.Dispose();
    }
}
