namespace Veltis.Body;

/// <summary>Sits on the root of every extra scene, and owns the glass body that some of them stand in.</summary>
public sealed class SceneParent : Singleton<SceneParent>
{
    private const float GlassAlpha = 150f / 255, FadeSeconds = 1;

    private bool lastSetting;

    public SceneObject? maleSkin { get; init; }
    public SceneObject? femaleSkin { get; init; }

    /// <summary>Only the skin of the current sex ever shows.</summary>
    public void EnableGlassBody(bool val)
    {
        lastSetting = val;
        bool male = GenderController.Required.IsGenderMale();
        maleSkin?.SetActive(val && male);
        femaleSkin?.SetActive(val && !male);
    }

    public void UpdateGlassBody(string gender) => EnableGlassBody(lastSetting);

    /// <summary>Fades in after <paramref name="time"/> seconds. Either fade stops the other.</summary>
    public void StartAnimateGlassBodyIn(float time) => Play(FadeIn(time));

    public void StartAnimateGlassBodyOut() => Play(FadeOut());

    protected override void Wake() => SetAlpha(GlassAlpha);

    protected override void Begin()
    {
        EnableGlassBody(true);
        GenderController.Required.genderChangeEvent.Add(this, UpdateGlassBody);
    }

    private void Play(IEnumerator<Wait> fade)
    {
        StopAllTasks();
        StartTask(fade);
    }

    private IEnumerator<Wait> FadeIn(float delay)
    {
        if (delay > 0) yield return Wait.Seconds(delay);
        EnableGlassBody(true);
        yield return Wait.For(Fade(0, GlassAlpha));
    }

    private IEnumerator<Wait> FadeOut()
    {
        yield return Wait.For(Fade(GlassAlpha, 0));
        yield return Wait.NextFrame;
        EnableGlassBody(false);
    }

    private IEnumerator<Wait> Fade(float from, float to)
    {
        for (float time = 0; time < FadeSeconds; time += Clock.Delta)
        {
            SetAlpha(float.Lerp(from, to, time / FadeSeconds));
            yield return Wait.NextFrame;
        }
        SetAlpha(to);
    }

    // On both skins, so that a change of sex never meets one that a fade left half way.
    private void SetAlpha(float alpha)
    {
        foreach (var skin in (ReadOnlySpan<SceneObject?>)[maleSkin, femaleSkin])
        {
            if (skin?.Get<Renderer>() is { } renderer) renderer.Tint = renderer.Tint.WithAlpha(alpha);
        }
    }
}
