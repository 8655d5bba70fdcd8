namespace Veltis.Media;

/// <summary>Plays the <see cref="Motion"/> of a close-up. It is a mode for as long as its scene is there.</summary>
public sealed partial class AnimatedSceneController : AnimationSceneController, IInfoBoxSource, ITimelinePlayer, IStagedMode
{
    private static AnimatedSceneController? current;

    private readonly Motion? loadedAnimation;
    private readonly ClipClock clip;

    public AnimatedSceneController(Motion? loadedAnimation)
    {
        this.loadedAnimation = loadedAnimation;
        clip = new(this, seconds => loadedAnimation?.Show(seconds));
    }

    public static AnimatedSceneController? instance => current.Alive() ? current : null;

    public override float animationLength => clip.Length;
    public override float currentTime => clip.Time;
    public override bool IsPlaying => clip.IsPlaying;

    /// <summary>It was playing when something other than its own controls stopped it.</summary>
    public bool WasPlaying => clip.WasPlaying;

    public bool IsOn => true;
    public ModeRank Rank => ModeRank.Scene;

    // It ends with its scene, in which other content may go on.
    public ModeTraits Traits => ModeTraits.Stays;
    public VisibilityButtons? Buttons => VisibilityButtons.Fade | VisibilityButtons.Hide;
    public InfoBoxTraits BoxTraits => InfoBoxTraits.HasControls;

    // What comes apart is wide: the strip beside the box, which a standing body fits in, would cut it off.
    public Vector2 Stage => StageData.Usual;

    public EventHit PlayPauseHit => new("Exploded Skull Controls", IsPlaying ? "Exploded Skull: Pause" : "Exploded Skull: Play");
    public EventHit ScrubHit => new("Animated Scene Controls", "Animated Scene: Scrubber");

    public InfoBoxState NewState() => new InfoBoxAnimatedSceneState();

    public void Leave(bool replay) { }

    public override void Initialize()
    {
        if (loadedAnimation != null) clip.Start(loadedAnimation.Length);
        ContentModes.Changed.Raise();
    }

    public override bool IsControlAllowed() => true;

    public override void Play() => clip.Play();

    public override void Pause() => clip.Pause();

    public override void TogglePlayState() => clip.Toggle();

    public override void SetPlayState(bool down) => clip.ShowPlayState(down);

    public override void SeekAnimation(float seekTime) => clip.Seek(seekTime);

    public override void ResetAnimation() => clip.Reset();

    public bool IsLoopModeOn() => clip.Loops;

    public void EnableLoopMode(bool setting) => clip.Loops = setting;

    public void ToggleLoopMode() => EnableLoopMode(!IsLoopModeOn());

    protected override void Wake()
    {
        current = this;
        ContentModes.Register(this);
        ContentModes.Changed.Add(this, clip.FollowModes);
    }

    protected override void Begin()
    {
        Log.Message("AnimatedSceneController - Start");
        base.Begin();
    }

    protected override void Step() => clip.Step();
}
