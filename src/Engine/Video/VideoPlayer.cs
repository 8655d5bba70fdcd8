namespace Engine.Video;

/// <summary>
/// Plays an MP4 file into a picture. Time follows the sound device, or the program's clock where there is none, and the picture
/// follows time: frames that come too late are dropped. Its signals are raised in its step.
/// </summary>
public sealed class VideoPlayer : Component
{
    private const int LeastLongSide = 1280;

    /// <summary>What is decoded ahead must last over a slow frame of the window, as far as memory allows.</summary>
    private const double SecondsAhead = 0.25, MostBytesAhead = 64e6, LeastFramesAhead = 4;

    /// <summary>Seconds. A decoder that lags for longer than our patience starts again ahead of the clock.</summary>
    private const double LongestLag = 0.08, Patience = 0.4, HeadStart = 0.5;

    /// <summary>Frames a second below which no more are left out.</summary>
    private const double LeastRate = 6;

    /// <summary>Seconds. A file whose frames end earlier than this before it says they do has been cut off.</summary>
    private const double EndTolerance = 0.5;

    private VideoClip? clip;
    private Task<VideoFormat>? probing;
    private VideoFormat? format;
    private Decoder? frames;
    private SoundTrack? sound;
    private long firstFrame, nextFrame;
    private double lagging, firstLag;

    /// <summary>Raised when the frame that is waited for has come; time stands still until then.</summary>
    private Signal? awaited;

    /// <summary>The first frame is in <see cref="Picture"/>.</summary>
    public Signal Prepared { get; } = new();

    public Signal SeekCompleted { get; } = new();
    public Signal Ended { get; } = new();

    /// <summary>Raised with the cause, after the player has stopped.</summary>
    public Signal<string> Failed { get; } = new();

    public MovingPicture? Picture { get; private set; }
    public bool IsPlaying { get; private set; }
    public bool Mute { get; set; }

    /// <summary>Seconds from the start.</summary>
    public double Time { get; private set; }

    /// <summary>The frame that <see cref="Picture"/> holds.</summary>
    public long Frame { get; private set; }

    /// <summary>One frame in so many is fetched: more than 1 once the machine has proved too slow for all, until the next seek.</summary>
    internal int Stride { get; private set; } = 1;

    public double Seconds => format?.Seconds ?? 0;
    public double FrameRate => format?.FrameRate ?? 0;

    /// <summary>Width by height; null until the file has been read.</summary>
    public float? AspectRatio => format?.Size.X / format?.Size.Y;

    public void Prepare(VideoClip video)
    {
        Stop();
        clip = video;
        probing = video.Format;
    }

    public void Play() => IsPlaying = format != null;

    public void Pause()
    {
        if (!IsPlaying) return;
        IsPlaying = false;

        // What the device has been given can't be held back, so the sound is made ready again from here.
        if (awaited == null) StartSound();
    }

    /// <summary>Returns at once. Of several seeks only the last completes.</summary>
    public void Seek(double seconds)
    {
        if (format == null) return;
        Time = Math.Clamp(seconds, 0, format.Seconds);
        awaited = awaited == Prepared ? Prepared : SeekCompleted;
        Stride = 1;
        StartFrames(Time);
        StartSound();
    }

    /// <summary>Lets go of the video and ends its decoders.</summary>
    public void Stop()
    {
        frames?.Dispose();
        sound?.Dispose();
        (clip, probing, format, frames, sound, awaited, Picture) = (null, null, null, null, null, null, null);
        (IsPlaying, Time, Frame) = (false, 0, 0);
    }

    protected internal override void Step()
    {
        if (probing != null) TakeFormat(probing);
        if (format == null) return;
        if (IsPlaying && awaited == null) Advance();
        ShowDueFrame();
        if ((sound?.Fault ?? FaultOfFrames()) is { } fault) Fail(fault);
        else if (awaited is { } signal && FramesAreReady())
        {
            awaited = null;
            signal.Raise();
        }
        else if (IsPlaying && awaited == null && Time >= format.Seconds)
        {
            IsPlaying = false;
            Ended.Raise();
        }
    }

    protected override void OnDisabled() => Stop();

    private void TakeFormat(Task<VideoFormat> probe)
    {
        if (!Clock.IsReal) Task.WaitAny(probe);
        if (!probe.IsCompleted) return;
        probing = null;
        if (probe.Exception is { } fault)
        {
            Fail(fault.GetBaseException().Message);
            return;
        }
        format = probe.Result;

        // Pixels beyond the window's would only be carried through the pipe to be thrown away.
        float longSide = Math.Max(LeastLongSide, Math.Max(Screen.Width, Screen.Height));
        Vector2 size = format.Size * Math.Min(1, longSide / Math.Max(format.Size.X, format.Size.Y));
        Picture = new(Math.Max(1, (int)MathF.Round(size.X)), Math.Max(1, (int)MathF.Round(size.Y)));
        awaited = Prepared;
        Seek(0);
    }

    /// <summary>Started on its first frame alone, the picture would stumble behind the sound while the decoder warms up.</summary>
    private bool FramesAreReady() => frames!.IsSpent || (nextFrame > firstFrame && (frames.IsAhead || !Clock.IsReal));

    private void StartFrames(double from)
    {
        frames?.Dispose();
        lagging = 0;
        firstFrame = nextFrame = Math.Max(0, Math.Min((long)(from * FrameRate), (long)(format!.PictureSeconds * FrameRate) - 1));
        string filter = FormattableString.Invariant($"fps={FrameRate / Stride:R}:start_time=0,scale={Picture!.Width}:{Picture.Height}");
        double ahead = Math.Max(LeastFramesAhead, Math.Min(SecondsAhead * FrameRate, MostBytesAhead / Picture.Pixels.Length));
        frames = new(clip!, firstFrame / FrameRate, ["-map", "0:V:0", "-vf", filter, "-pix_fmt", "rgba", "-f", "rawvideo"],
            Picture.Pixels.Length, (int)ahead);
    }

    private void StartSound()
    {
        sound?.Dispose();
        sound = format!.HasSound ? SoundTrack.Open(clip!, Time) : null;
    }

    private void Advance()
    {
        sound?.Feed(Mute);
        Time = Math.Min(Seconds, sound is { HasEnded: false } ? Math.Max(Time, sound.Time) : Time + Clock.Delta + Clock.Skipped);
    }

    private void ShowDueFrame()
    {
        // A virtual clock would leave any decoder behind, so there the decoder is waited for.
        while (nextFrame <= Time * FrameRate && frames!.Take(wait: !Clock.IsReal) is { } pixels)
        {
            frames.Recycle(Picture!.Exchange(pixels));
            Frame = nextFrame;
            nextFrame += Stride;
        }
        if (IsPlaying && nextFrame > firstFrame && !frames!.IsSpent) KeepUp(Time - nextFrame / FrameRate);
    }

    private void KeepUp(double lag)
    {
        if (lagging == 0) firstLag = lag;
        lagging = lag > LongestLag ? lagging + Clock.Delta : 0;
        if (lagging < Patience) return;
        lagging = 0;

        // A decoder that gains ground has only been held up, and is soon there. One that does not needs less to do.
        bool gains = lag < firstLag;
        double lead = Math.Max(HeadStart, 1.5 * frames!.StartSeconds);
        if ((gains && lag < lead) || Time + lead >= format!.PictureSeconds) return;
        if (!gains && FrameRate / (2 * Stride) >= LeastRate) Stride *= 2;
        StartFrames(Time + lead);
    }

    private string? FaultOfFrames() => !frames!.IsSpent ? null
        : frames.Fault ?? ((nextFrame + Stride) / FrameRate < format!.PictureSeconds - EndTolerance ? "The file is cut off." : null);

    private void Fail(string cause)
    {
        Stop();
        Failed.Raise(cause);
    }
}
