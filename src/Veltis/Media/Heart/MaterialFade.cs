namespace Veltis.Media;

/// <summary>Fades one mesh of the heart in and out, apart from what the user has selected, faded or hidden.</summary>
public sealed class MaterialFade : Component
{
    private readonly Tween fade;

    public MaterialFade() => fade = new(this, () => Renderer.Visibility, value => Renderer.Visibility = value);

    public float ShownVisbility { get; set; } = 1;
    public float HiddenVisibility { get; set; }

    /// <summary>It was last told to show.</summary>
    public bool IsEnabled { get; set; } = true;

    private Renderer Renderer => field ??= Get<Renderer>()!;

    public void Initialize() => Show(0);

    public void Show(float duration) => FadeTo(shown: true, duration);

    public void Hide(float duration) => FadeTo(shown: false, duration);

    private void FadeTo(bool shown, float duration)
    {
        IsEnabled = shown;
        float target = shown ? ShownVisbility : HiddenVisibility;
        if (duration > 0 && IsRunning) fade.To(target, duration);
        else fade.Jump(target);
    }
}

/// <summary>An arrow, and the frames in which it is hidden.</summary>
public sealed record MaterialFadeData(MaterialFade material, DisabledFrameData disabledFrameData);

/// <summary>From one frame to another, both included, in every beat. The end may lie in the next beat.</summary>
public readonly record struct DisabledFrameData(int startFrame, int endFrame)
{
    public bool Holds(int frame, int framesInBeat) =>
        ((frame - startFrame) % framesInBeat + framesInBeat) % framesInBeat <= endFrame - startFrame;
}
