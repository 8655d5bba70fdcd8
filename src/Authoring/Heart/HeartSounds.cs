using Engine.Audio;

namespace Authoring.Heart;

/// <summary>The two sounds of one beat, made of dying tones: each valve that shuts sets the blood and the walls ringing.</summary>
public static class HeartSounds
{
    public const string Folder = "universal_assets/audio/beating_heart";

    /// <summary>Near enough to one another that a rate between two changes the pitch but little.</summary>
    public static readonly int[] Rates = [16, 20, 25, 30, 35, 40, 50, 60, 70, 80, 90, 100, 120, 140, 160, 180, 200];

    private const int SampleRate = 8000;
    private const float Peak = 0.9f, AttackSeconds = 0.006f;

    /// <summary>The overtones are stronger than in a chest, or small loudspeakers would play nothing.</summary>
    private static readonly (float Pitch, float Level)[] Partials = [(1, 1), (1.52f, 0.7f), (2.3f, 0.45f), (3.4f, 0.22f)];

    /// <summary>Exactly one beat long. The left valve of each pair shuts a moment before the right one.</summary>
    public static Sound Of(Heartbeat beat, int rate)
    {
        var samples = new float[(int)MathF.Round(SampleRate * 60f / rate)];
        void Shut(int frame, float delay, float hertz, float fadeSeconds, float level)
        {
            int start = samples.Length * frame / Heartbeat.Frames + (int)(delay * SampleRate);
            for (int i = 0; start + i < samples.Length; i++)
            {
                float time = (float)i / SampleRate;
                float Tone((float Pitch, float Level) partial) => partial.Level * MathF.Sin(MathF.Tau * hertz * partial.Pitch * time)
                    * MathF.Exp(-time * MathF.Sqrt(partial.Pitch) / fadeSeconds);
                samples[start + i] += level * Numbers.Ease(0, AttackSeconds, time) * Partials.Sum(Tone);
            }
        }

        Shut(beat.InflowValves.Shuts, delay: 0, hertz: 52, fadeSeconds: 0.032f, level: 1);
        Shut(beat.InflowValves.Shuts, delay: 0.019f, hertz: 47, fadeSeconds: 0.028f, level: 0.5f);
        Shut(beat.OutflowValves.Shuts, delay: 0, hertz: 78, fadeSeconds: 0.02f, level: 0.85f);
        Shut(beat.OutflowValves.Shuts, delay: 0.014f, hertz: 70, fadeSeconds: 0.017f, level: 0.35f);
        float gain = Peak / samples.Max(MathF.Abs);
        return new Sound(Array.ConvertAll(samples, sample => sample * gain), SampleRate, 1);
    }
}
