namespace Veltis.Media;

/// <summary>How far the corners of a rectangle lie from its anchors.</summary>
public sealed class Offset
{
    public Vector2 min, max;

    private readonly UiRect? source;

    public Offset() { }

    public Offset(UiRect rect)
    {
        source = rect;
        Update();
    }

    public Offset(float left, float bottom, float right, float top) => (min, max) = (new(left, bottom), new(right, top));

    public void Update()
    {
        if (source != null) (min, max) = (source.OffsetMin, source.OffsetMax);
    }
}

/// <summary>Moves the edges of a panel from where they are beside the bars to where they are in full screen.</summary>
public sealed class SlideshowFullscreenAnimation : CustomAnimation
{
    public Offset start = new(), end = new();

    /// <summary>From 0, at <see cref="start"/>, to 1, at <see cref="end"/>.</summary>
    public float Share { get; private set; }

    public Offset StartValue => IsAnimatingIn ? start : end;

    public Offset EndValue => IsAnimatingIn ? end : start;

    public override void PlayForward(float duration) => Play(duration, forward: true);

    public override void PlayReverse(float duration) => Play(duration, forward: false);

    /// <summary>Stops, and stands at one of the two.</summary>
    public void Rest(bool atEnd)
    {
        Stop();
        IsAnimatingIn = atEnd;
        ShowEnd();
    }

    protected override void ShowProgress(float progress)
    {
        Share = IsAnimatingIn ? progress : 1 - progress;
        Rect.SetOffsets(Vector2.Lerp(start.min, end.min, Share), Vector2.Lerp(start.max, end.max, Share));
    }

    protected override void ShowEnd() => ShowProgress(1);

    private void Play(float duration, bool forward)
    {
        // One that is turned round half way goes back from where it is.
        (Duration, ElapsedTime) = (duration, IsPlaying && forward != IsAnimatingIn ? MathF.Max(0, duration - ElapsedTime) : 0);
        Start(forward);
    }
}
