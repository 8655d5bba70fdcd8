namespace Veltis.Modes;

// The clip: the muscles work, hold, and let the joint go back.
public sealed partial class MuscleActionsControl
{
    /// <summary>In seconds.</summary>
    private const float RestUntil = 0.4f, WorkUntil = 2.6f, HoldUntil = 3.2f, ClipLength = 5;

    private bool loops, wasPlaying, wasAnnotated, shouldNotSeek;

    public bool IsPlaying { get; private set; }
    public string playState => IsPlaying ? "PLAY" : "PAUSE";
    public float animationLength => loadedAnimation == null ? 0 : ClipLength;
    public float currentTime { get; private set; }

    public EventHit PlayPauseHit => new("Actions Controls", IsPlaying ? "Actions: Pause" : "Actions: Play");
    public EventHit ScrubHit => new("Muscle Action Controls", "Muscle Action: Scrubber");

    /// <summary>Null while the transport serves another player.</summary>
    private TimelineControl? Transport => TimelineControl.Player == this ? TimelineControl.instance : null;

    public bool isPlaying() => IsPlaying;

    public void playOrPauseAnimation()
    {
        if (IsPlaying) pauseAnimation();
        else playAnimation();
    }

    public void playAnimation()
    {
        if (loadedAnimation == null) return;
        (IsPlaying, wasPlaying) = (true, false);
        togglePlayPauseButton(true);
    }

    public void pauseAnimation()
    {
        IsPlaying = false;
        togglePlayPauseButton(false);
    }

    public void togglePlayPauseButton(bool down) => Transport?.SetPlayPauseState(down);

    public void setWasPlaying(bool value) => wasPlaying = value;

    public void resumePlay()
    {
        if (wasPlaying) playAnimation();
    }

    /// <param name="time">From 0 to 1.</param>
    public void seekAnimation(float time)
    {
        if (!shouldNotSeek && loadedAnimation != null && float.IsFinite(time)) Show(Math.Clamp(time, 0, 1) * ClipLength);
    }

    public float GetNormalizedCurrentTime()
    {
        if (animationLength == 0) Log.Message("Warning! Animation length is 0.");
        return animationLength == 0 ? 0 : currentTime / animationLength;
    }

    public bool isLoopModeOn() => loops && loadedAnimation != null;

    public void enableLoopMode(bool setting) => loops = setting;

    public void ToggleLoopMode() => enableLoopMode(!loops);

    void ITimelinePlayer.TogglePlayState() => playOrPauseAnimation();

    void ITimelinePlayer.SeekAnimation(float seekTime) => seekAnimation(seekTime);

    protected override void Step()
    {
        if (!IsPlaying || Transport is { IsScrubbing: true }) return;
        float time = currentTime + Clock.Delta;
        IsPlaying = loops || time < ClipLength;
        Show(IsPlaying ? time % ClipLength : 0);
        if (!IsPlaying) Transport?.AnimationIsDone();
    }

    private static float Eased(float from, float to, float seconds) =>
        (1 - MathF.Cos(Math.Clamp((seconds - from) / (to - from), 0, 1) * MathF.PI)) / 2;

    private void StartClip()
    {
        loops = true;
        Show(0);
        playAnimation();
    }

    private void Show(float seconds)
    {
        currentTime = seconds;
        loadedAnimation?.Show(Eased(RestUntil, WorkUntil, seconds) - Eased(HoldUntil, ClipLength, seconds));
        shouldNotSeek = true;
        Transport?.UpdateSlider(seconds / ClipLength);
        shouldNotSeek = false;
    }

    // What the user draws on must hold still.
    private void FollowModes()
    {
        bool isAnnotated = ContentModes.Has(ModeTraits.Annotates);
        if (isAnnotated && !wasAnnotated)
        {
            setWasPlaying(IsPlaying);
            if (IsPlaying) pauseAnimation();
        }
        else if (wasAnnotated && !isAnnotated) resumePlay();
        wasAnnotated = isAnnotated;
    }
}
