namespace Veltis.Body;

/// <summary>Suits the camera's glow to the background: strong on black, soft on the light ones.</summary>
public sealed class PostProcessController : Component, IThemed
{
    private Bloom Bloom => Get<Camera>()!.Bloom;

    public void ApplyTheme() =>
        (Bloom.Intensity, Bloom.Threshold, Bloom.Diffusion, Bloom.SoftKnee, Bloom.DirtIntensity) =
            Theme.IsDark ? (58f, 1.369f, 5.7f, 0.592f, 2.09f) : (23f, 1.2f, 4.8f, 0f, 0.05f);

    protected override void Begin()
    {
        ApplyTheme();
        Log.Message("bloomLayer intensity: " + ScriptNumber.Write(Bloom.Intensity));
    }
}
