namespace Veltis.Media;

/// <summary>Plays the <see cref="Motion"/> of a close-up. It is a mode for as long as its scene is there.</summary>
public sealed partial class AnimatedSceneController(Motion? loadedAnimation) : AnimationSceneController, IInfoBoxSource, ITimelinePlayer
{
    private static AnimatedSceneController? current;

    private bool loops, wasAnnotated;

    public static AnimatedSceneController? instance => current.Alive() ? current : null;

    public bool IsOn => true;
    public ModeRank Rank => ModeRank.Scene;

    // It ends with its scene, in which other content may go on.
    public ModeTraits Traits => ModeTraits.Stays;
    public VisibilityButtons? Buttons => VisibilityButtons.Fade | VisibilityButtons.Hide;
    public InfoBoxTraits BoxTraits => InfoBoxTraits.HasControls;

    public EventHit PlayPauseHit => new("Exploded Skull Controls", IsPlaying ? "Exploded Skull: Pause" : "Exploded Skull: Play");
    public EventHit ScrubHit => new("Animated Scene Controls", "Animated Scene: Scrubber");

    /// <summary>Null while the transport serves another player.</summary>
    private TimelineControl? Transport => TimelineControl.Player == this ? TimelineControl.instance : null;

    private float Progress => animationLength > 0 ? currentTime / animationLength : 0;

    public InfoBoxState NewState() => new InfoBoxAnimatedSceneState();

    public void Leave(bool replay) { }

    public override void Initialize()
    {
        if (loadedAnimation != null)
        {
            (animationLength, loops) = (loadedAnimation.Length, true);
            ResetAnimation();
            Play();
        }
        ContentModes.Changed.Raise();
    }

    public override bool IsControlAllowed() => true;

    public override void Play()
    {
        if (loadedAnimation == null) return;
        (IsPlaying, WasPlaying) = (true, false);
        SetPlayState(true);
    }

    public override void Pause()
    {
        IsPlaying = false;
        SetPlayState(false);
    }

    public override void TogglePlayState()
    {
        if (IsPlaying) Pause();
        else Play();
    }

    public override void SetPlayState(bool down) => Transport?.SetPlayPauseState(down);

    public override void SeekAnimation(float seekTime)
    {
        if (!shouldNotSeek && float.IsFinite(seekTime)) Show(Math.Clamp(seekTime, 0, 1) * animationLength);
    }

    public override void ResetAnimation() => Show(0);

    public override float GetNormalizedCurrentTime()
    {
        if (animationLength == 0) Log.Message("Warning! Animation length is 0.");
        return Progress;
    }

    public bool IsLoopModeOn() => loops;

    public void EnableLoopMode(bool setting) => loops = setting && loadedAnimation != null;

    public void ToggleLoopMode() => EnableLoopMode(!IsLoopModeOn());

    protected override void Wake()
    {
        current = this;
        base.Wake();
        ContentModes.Register(this);
        ContentModes.Changed.Add(this, FollowModes);
    }

    protected override void Begin()
    {
        Log.Message("AnimatedSceneController - Start");
        base.Begin();
    }

    protected override void Step()
    {
        if (!IsPlaying || animationLength == 0 || Transport is { IsScrubbing: true }) return;
        float time = currentTime + Clock.Delta;
        if (loops || time < animationLength)
        {
            Show(time % animationLength);
            return;
        }
        ResetAnimation();
        IsPlaying = false;
        Transport?.AnimationIsDone();
    }

    private void Show(float seconds)
    {
        currentTime = seconds;
        loadedAnimation?.Show(seconds);

        // A scrubber that is already there does not answer, so the flag must not wait for it: it would swallow the user's next seek.
        shouldNotSeek = true;
        Transport?.UpdateSlider(Progress);
        shouldNotSeek = false;
    }

    // What the user draws on must hold still.
    private void FollowModes()
    {
        bool isAnnotated = ContentModes.Has(ModeTraits.Annotates);
        if (isAnnotated && !wasAnnotated && IsPlaying)
        {
            Pause();
            WasPlaying = true;
        }
        wasAnnotated = isAnnotated;
    }
}
