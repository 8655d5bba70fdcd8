namespace Veltis.Media;

/// <summary>Sits on the root of an extra scene that moves, and gives all such scenes one set of operations.</summary>
public abstract class AnimationSceneController : Component
{
    /// <summary>In seconds; 0 before <see cref="Initialize"/>.</summary>
    public virtual float animationLength { get; protected set; }

    /// <summary>In seconds.</summary>
    public virtual float currentTime { get; protected set; }

    public virtual bool IsPlaying { get; protected set; }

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

    public float GetNormalizedCurrentTime() => ClipClock.ShareOf(currentTime, animationLength);

    protected override void Begin() => Initialize();
}
