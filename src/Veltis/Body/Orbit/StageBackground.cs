namespace Veltis.Body;

/// <summary>Makes its camera clear to the theme's ground.</summary>
public sealed class StageBackground : Component, IThemed
{
    public void ApplyTheme() => Get<Camera>()!.Background = ColorManager.GetColor("stage");

    protected override void Wake() => ApplyTheme();
}
