namespace Engine.Audio;

/// <summary>Plays one sound at a time. Without a sound device it plays silently, by the program's clock.</summary>
public sealed class SoundPlayer : Component
{
    public const float SlowestRate = 0.25f, FastestRate = 3;

    // Enough to carry the device over a slow frame.
    private const float SecondsAhead = 0.5f;

    private Sound? sound;
    private IVoice? voice;
    private double position;
    private int nextSample;

    /// <summary>Setting it stops what is playing.</summary>
    public Sound? Sound
    {
        get => sound;
        set
        {
            Stop();
            sound = value;
        }
    }

    public bool IsPlaying { get; private set; }

    /// <summary>It plays, but the machine has nothing to play it on.</summary>
    public bool LacksDevice => IsPlaying && OpenVoice != null && voice == null;

    public bool Loop { get; set; }
    public bool Mute { get; set; }
    public float Volume { get; set => field = Math.Clamp(value, 0, 1); } = 1;

    /// <summary>1 is the recorded speed; the pitch changes with it.</summary>
    public float Rate { get; set => field = Math.Clamp(value, SlowestRate, FastestRate); } = 1;

    /// <summary>Seconds from the start of the sound.</summary>
    public double Position
    {
        get => position;
        set
        {
            position = Math.Clamp(value, 0, sound?.Seconds ?? 0);
            nextSample = sound == null ? 0 : (int)(position * sound.SampleRate) * sound.Channels;
            voice?.Clear();
        }
    }

    internal static Func<Sound, IVoice?>? OpenVoice { get; set; }

    /// <summary>Goes on from <see cref="Position"/>; a sound that is playing does not start again.</summary>
    public void Play()
    {
        if (IsPlaying || sound == null || !IsRunning) return;
        IsPlaying = true;
        voice = OpenVoice?.Invoke(sound);
        Position = position;
        if (voice != null) Feed(voice, sound);
    }

    public void Pause()
    {
        IsPlaying = false;
        voice?.Dispose();
        voice = null;
    }

    public void Stop()
    {
        Pause();
        position = 0;
    }

    protected internal override void Step()
    {
        if (!IsPlaying || sound == null) return;
        if (voice == null) FollowClock(sound);
        else FollowDevice(voice, sound);
    }

    protected override void OnDisabled() => Stop();

    private void FollowClock(Sound playing)
    {
        position += Clock.Delta * Rate;
        if (Loop) position %= playing.Seconds;
        else if (position >= playing.Seconds) Stop();
    }

    private void FollowDevice(IVoice output, Sound playing)
    {
        Feed(output, playing);
        int queued = output.QueuedSamples, length = playing.Samples.Length;
        position = playing.Seconds * (((nextSample - queued) % length + length) % length) / length;
        if (queued == 0) Stop();
    }

    private void Feed(IVoice output, Sound playing)
    {
        output.Set(Mute ? 0 : Volume, Rate);
        int length = playing.Samples.Length;
        int wanted = (int)(SecondsAhead * Rate * playing.SampleRate) * playing.Channels - output.QueuedSamples;
        while (wanted > 0 && (Loop || nextSample < length))
        {
            nextSample %= length;
            int count = Math.Min(wanted, length - nextSample);
            output.Put(playing.Samples.AsSpan(nextSample, count), last: !Loop && nextSample + count == length);
            nextSample += count;
            wanted -= count;
        }
    }
}
