namespace Veltis.Media;

/// <summary>Sits on the root of an extra scene that moves, and gives all such scenes one set of operations.</summary>
public abstract class AnimationSceneController : Component
{
    /// <summary>In seconds; 0 before <see cref="Initialize"/>.</summary>
    public float animationLength { get; protected set; }

    /// <summary>In seconds.</summary>
    public float currentTime { get; protected set; }

    public bool IsPlaying { get; protected set; }

    /// <summary>It was playing when something other than its own controls stopped it.</summary>
    public bool WasPlaying { get; protected set; }

    /// <summary>Set while the controller itself moves the scrubber, whose answer is then no seek.</summary>
    protected bool shouldNotSeek { get; set; }

    public abstract void Initialize();

    /// <summary>Whether the info box stays available for its controls.</summary>
    public abstract bool IsControlAllowed();

    public abstract void Play();

    public abstract void Pause();

    public abstract void TogglePlayState();

    /// <summary>Shows on the controls whether it plays.</summary>
    public abstract void SetPlayState(bool down);

    /// <param name="seekTime">From 0 to 1.</param>
    public abstract void SeekAnimation(float seekTime);

    public abstract void ResetAnimation();

    public abstract float GetNormalizedCurrentTime();

    protected override void Wake() => IsPlaying = WasPlaying = false;

    protected override void Begin() => Initialize();
}
