namespace Engine.Rendering;

/// <summary>How much care goes into a picture.</summary>
/// <param name="Scale">The scene is drawn this many times as wide and high, then scaled down.</param>
/// <param name="Samples">Samples per pixel; 0 is no multisampling.</param>
/// <param name="Effects">Whether obscurance and bloom are drawn.</param>
/// <param name="DetailLayers">How many ever finer layers a look's pattern may have.</param>
/// <param name="Rounds">The picture is the mean of this many, each shifted by a fraction of a pixel; one is drawn in each frame.</param>
public readonly record struct DrawQuality(int Scale, int Samples, bool Effects, int DetailLayers, int Rounds = 1)
{
    /// <summary>Above this the pixels are so small that a picture of twice the size would only cost memory.</summary>
    private const long MostPixelsToEnlarge = 1920 * 1200;

    /// <summary>What software GL can afford while the picture moves.</summary>
    public static readonly DrawQuality Draft = new(1, 0, false, 2);

    /// <summary>What a graphics card can afford while the picture moves.</summary>
    public static readonly DrawQuality Smooth = new(1, 4, true, 4);

    /// <summary>For a picture that stands still.</summary>
    public static readonly DrawQuality Fine = new(2, 0, true, 4, Rounds: 2);

    /// <summary>Drawn without effects, because every millisecond counts.</summary>
    internal bool IsHurried => !Effects;

    /// <summary>How many triangles the finer meshes of what is near may have together.</summary>
    internal int NearTriangles => IsHurried ? 120_000 : 1_000_000;

    internal static DrawQuality Moving(GlDevice device) => device.IsSoftware ? Draft : Smooth;

    internal static DrawQuality Still(GlDevice device, int width, int height) =>
        (long)width * height <= MostPixelsToEnlarge && Math.Max(width, height) * Fine.Scale <= device.LargestTexture
            ? Fine
            : Smooth with { Rounds = Fine.Rounds };
}
