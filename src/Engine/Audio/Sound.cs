using NVorbis;

namespace Engine.Audio;

/// <summary>A decoded sound: samples from -1 to 1, the channels interleaved.</summary>
public sealed record Sound(float[] Samples, int SampleRate, int Channels)
{
    public double Seconds => (double)Samples.Length / Channels / SampleRate;

    public static Sound? Load(string path) => Resources.Load(path, Decode, ".wav", ".ogg");

    /// <summary>WAV or Ogg Vorbis; null when the data is damaged or holds no sound.</summary>
    public static Sound? Decode(byte[] bytes)
    {
        var sound = bytes.AsSpan().StartsWith("OggS"u8) ? DecodeVorbis(bytes) : Wave.Decode(bytes);
        return sound is { SampleRate: > 0, Channels: >= 1 and <= 8 } && sound.Samples.Length >= sound.Channels ? sound : null;
    }

    private static Sound? DecodeVorbis(byte[] bytes)
    {
        try
        {
            using var reader = new VorbisReader(new MemoryStream(bytes));
            var samples = new List<float>();
            float[] block = new float[4096 * reader.Channels];
            for (int read; (read = reader.ReadSamples(block, 0, block.Length)) > 0;) samples.AddRange(block.AsSpan(0, read));
            return new([.. samples], reader.SampleRate, reader.Channels);
        }
        catch (Exception fault) when (fault is not OutOfMemoryException)
        {
            // The decoder has no exception of its own for damaged data.
            return null;
        }
    }
}
