namespace Engine.Rendering;

/// <summary>One camera's part of a picture, kept from frame to frame to tell whether it must be drawn again.</summary>
internal sealed class Shot
{
    private Settings settings;

    public Viewpoint Viewpoint => settings.Viewpoint;

    public PixelBox Pixels => settings.Pixels;

    public bool ClearsColor => settings.Clear == ClearMode.SolidColor;

    public Color Background => settings.Background;

    public bool Obscurance => settings.Obscurance;

    /// <summary>All of the camera's own state.</summary>
    public string State => settings.ToString();

    public Bloom Bloom { get; private set; } = new();

    public DrawList Items { get; } = new();

    /// <summary>Takes over the camera's present state. True if the picture would differ.</summary>
    public bool Follow(Camera camera)
    {
        var now = new Settings(camera.Viewpoint, camera.Pixels, camera.Clear, camera.Background, camera.AmbientObscurance);
        bool changed = Items.Gather(camera.CullingMask) | now != settings;
        settings = now;
        if (Bloom == camera.Bloom)
            return changed;
        Bloom = camera.Bloom with { };
        return true;
    }

    private readonly record struct Settings(Viewpoint Viewpoint, PixelBox Pixels, ClearMode Clear, Color Background, bool Obscurance);
}
