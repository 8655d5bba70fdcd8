namespace Veltis.Media;

/// <summary>The fade of the player's controls. It takes along pictures that lie outside their group.</summary>
public sealed class MoviePlayerFadeAnimation : FadeAnimation
{
    public List<Graphic> images { get; } = [];

    protected override void Step()
    {
        foreach (var image in images)
        {
            if (image.Color.A != Group.Alpha) image.Color = image.Color.WithAlpha(Group.Alpha);
        }
        base.Step();
    }
}
