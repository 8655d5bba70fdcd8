namespace Veltis.Media;

/// <summary>The time of a clip that the info box's transport steers, for a player that shows what the clip looks like at any moment.</summary>
/// <param name="show">Is given seconds from the clip's start.</param>
internal sealed class ClipClock(ITimelinePlayer player, Action<float> show)
{
    private bool movesScrubber, wasAnnotated;

    /// <summary>In seconds; 0 without a clip.</summary>
    public float Length { get; private set; }

    /// <summary>In seconds.</summary>
    public float Time { get; private set; }

    /// <summary>From 0 to 1.</summary>
    public float Progress => Length > 0 ? Time / Length : 0;

    public bool IsPlaying { get; private set; }

    /// <summary>It was playing when something other than its own controls stopped it.</summary>
    public bool WasPlaying { get; set; }

    public bool Loops { get => field && Length > 0; set; }

    /// <summary>It goes on by itself when the user has finished drawing.</summary>
    public bool ResumesAfterNotes { get; init; }

    /// <summary>Null while the transport serves another player.</summary>
    private TimelineControl? Transport => TimelineControl.Player == player ? TimelineControl.instance : null;

    public static float ShareOf(float time, float length)
    {
        if (length != 0) return time / length;
        Log.Message("Warning! Animation length is 0.");
        return 0;
    }

    /// <summary>Plays a clip from its start, round and round.</summary>
    public void Start(float length)
    {
        (Length, Loops) = (length, true);
        Reset();
        Play();
    }

    /// <summary>The clip is gone.</summary>
    public void End() => (Length, IsPlaying) = (0, false);

    public void Play()
    {
        if (Length == 0) return;
        (IsPlaying, WasPlaying) = (true, false);
        ShowPlayState(true);
    }

    public void Pause()
    {
        IsPlaying = false;
        ShowPlayState(false);
    }

    public void Toggle()
    {
        if (IsPlaying) Pause();
        else Play();
    }

    public void Resume()
    {
        if (WasPlaying) Play();
    }

    public void ShowPlayState(bool isPlaying) => Transport?.SetPlayPauseState(isPlaying);

    /// <param name="progress">From 0 to 1.</param>
    public void Seek(float progress)
    {
        if (!movesScrubber && Length > 0 && float.IsFinite(progress)) Show(Math.Clamp(progress, 0, 1) * Length);
    }

    public void Reset() => Show(0);

    /// <summary>To be called in each frame.</summary>
    public void Step()
    {
        if (!IsPlaying || Transport is { IsScrubbing: true }) return;
        float time = Time + Clock.Delta;
        IsPlaying = Loops || time < Length;
        Show(IsPlaying ? time % Length : 0);
        if (!IsPlaying) Transport?.AnimationIsDone();
    }

    /// <summary>To be called when the modes change: what the user draws on must hold still.</summary>
    public void FollowModes()
    {
        bool isAnnotated = ContentModes.Has(ModeTraits.Annotates);
        if (isAnnotated && !wasAnnotated)
        {
            bool wasPlaying = IsPlaying;
            if (wasPlaying) Pause();
            WasPlaying = wasPlaying;
        }
        else if (wasAnnotated && !isAnnotated && ResumesAfterNotes) Resume();
        wasAnnotated = isAnnotated;
    }

    private void Show(float seconds)
    {
        Time = seconds;
        show(seconds);

        // A scrubber that is already there does not answer, so the flag must not wait for it: it would swallow the user's next seek.
        movesScrubber = true;
        Transport?.UpdateSlider(Progress);
        movesScrubber = false;
    }
}
