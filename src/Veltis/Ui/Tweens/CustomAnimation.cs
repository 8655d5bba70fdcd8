namespace Veltis.Ui;

/// <summary>A tween that is a component: it can be restarted from where it stands, reversed, paused, or made instant.</summary>
public abstract class CustomAnimation : UiComponent
{
    /// <summary>From the share of the time to the share of the way.</summary>
    public Curve inCurve = new(0, 1, 1), outCurve = new(0, 1, 1);

    /// <summary>Raised with <see cref="IsAnimatingIn"/>.</summary>
    public Signal<bool> onAnimationStart { get; } = new();
    public Signal<bool> onAnimationComplete { get; } = new();

    public bool IsPlaying { get; set; }
    public bool IsPaused { get; set; }
    public bool IsAnimatingIn { get; set; }
    public float ElapsedTime { get; set; }
    public float Duration { get; set; }

    public Curve CurrentCurve => IsAnimatingIn ? inCurve : outCurve;

    public virtual void Play() => Start(animatingIn: true);

    public virtual void Show() => Start(animatingIn: true);

    public virtual void Hide() => Start(animatingIn: false);

    public abstract void PlayForward(float duration);

    public abstract void PlayReverse(float duration);

    public virtual void Pause() => IsPaused = true;

    public virtual void Resume() => IsPaused = false;

    /// <summary>Leaves the object where it is, and raises nothing.</summary>
    public virtual void Stop() => IsPlaying = false;

    /// <summary>Writes the value for a share of the way.</summary>
    protected abstract void ShowProgress(float progress);

    protected abstract void ShowEnd();

    protected void Start(bool animatingIn)
    {
        (IsAnimatingIn, IsPlaying, IsPaused) = (animatingIn, true, false);
        onAnimationStart.Raise(animatingIn);
    }

    protected virtual void DoAnimation()
    {
        if (ElapsedTime >= Duration)
        {
            IsPlaying = false;
            ShowEnd();
            onAnimationComplete.Raise(IsAnimatingIn);
            return;
        }
        ElapsedTime += Clock.Delta;
        ShowProgress(CurrentCurve.At(ElapsedTime / Duration));
    }

    protected override void Step()
    {
        if (IsPlaying && !IsPaused) DoAnimation();
    }
}
