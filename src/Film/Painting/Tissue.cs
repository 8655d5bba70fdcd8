/*
 * Holds the colours and fine patterns that things are painted with, and works out how light falls
 * on them. Lighting turns a lean into amounts of light and Under turns those into a colour;
 * Shading joins the two for outlines, Ball for round stamps that are kept per tissue. Relief
 * builds its patterns once from lattice noise, as leans and heights that Shading adds to those of
 * the outline.
 */
using System.Collections.Concurrent;

namespace Film.Painting;

/// <summary>How something is painted: its colour in the light and in the shade, how wet it looks, and its fine relief.</summary>
internal sealed record Tissue(Vector3 Lit, Vector3 Shade, float Shine = 0.4f, Relief? Relief = null)
{
    public static readonly Tissue Bone = Of(0xF2E7CF, 0x9C8664, 0.22f, Relief.Grain);
    public static readonly Tissue Cartilage = Of(0xC6DAE2, 0x64829C, 0.5f, Relief.Mottle);
    public static readonly Tissue Tendon = Of(0xF3EDE0, 0x9C8C84, 0.4f);
    public static readonly Tissue Muscle = Of(0xC2564A, 0x6A2226, 0.3f, Relief.Grain);
    public static readonly Tissue Membrane = Of(0xF0DAC8, 0xA87868, 0.4f, Relief.Mottle);
    public static readonly Tissue Mucosa = Of(0xE8948E, 0x94424C, 0.5f, Relief.Mottle);
    public static readonly Tissue Inflamed = Of(0xE0504C, 0x861C2C, 0.6f, Relief.Mottle);
    public static readonly Tissue Gut = Of(0xEBA896, 0x9C564E, 0.5f, Relief.Mottle);
    public static readonly Tissue Lung = Of(0xEDB3B0, 0x9E5A6C, 0.35f, Relief.Lobules);
    public static readonly Tissue Airway = Of(0xE4ECEB, 0x848EA0, 0.45f);
    public static readonly Tissue Kidney = Of(0xB0524A, 0x5C2026, 0.45f, Relief.Grain);
    public static readonly Tissue Urinary = Of(0xF0C8A0, 0xA46E50, 0.45f, Relief.Mottle);
    public static readonly Tissue Fat = Of(0xF5D478, 0xB4802E, 0.45f, Relief.Lobules);
    public static readonly Tissue Skin = Of(0xEFC6AE, 0xAC7660, 0.12f);
    public static readonly Tissue Nerve = Of(0xF8D848, 0xB0801C, 0.4f);
    public static readonly Tissue Artery = Of(0xDC3630, 0x781420, 0.6f);
    public static readonly Tissue Vein = Of(0x4872D0, 0x202C78, 0.6f);
    public static readonly Tissue Nucleus = Of(0x9468B0, 0x48286C, 0.3f);
    public static readonly Tissue WhiteCell = Of(0xF2ECF8, 0x9484B8, 0.4f, Relief.Mottle);
    public static readonly Tissue Urine = Of(0xF8DC68, 0xC89420, 0.5f);

    /// <summary>Light comes from the upper left, as it does on the body.</summary>
    private static readonly Vector3 Light = Vector3.Normalize(new(-0.42f, -0.58f, 0.7f)),
        Halfway = Vector3.Normalize(Light + Vector3.UnitZ);

    /// <summary>
    /// Records compare by value, so a tissue mixed anew in each frame finds the picture of an equal
    /// one. Frames are drawn in parallel, hence the concurrent dictionary.
    /// </summary>
    private static readonly ConcurrentDictionary<Tissue, SKImage> balls = [];

    public Tissue Smooth => this with { Relief = null };

    public static Tissue Of(int lit, int shade, float shine = 0.4f, Relief? relief = null) => new(Rgb(lit), Rgb(shade), shine, relief);

    /// <summary>
    /// Red is not masked, so nothing may stand above it. 0x1464AC gives 20, 100 and 172, each over
    /// 255.
    /// </summary>
    public static Vector3 Rgb(int hex) => new Vector3(hex >> 16, (hex >> 8) & 255, hex & 255) / 255;

    /// <summary>
    /// For a surface that leans this way: how lit it is, how much it gleams, and how much light comes back on its far side.
    /// </summary>
    public static Vector3 Lighting(Vector2 lean)
    {
        // The third coordinate completes a unit sphere: a lean of 0.6 gives 0.8. The floor of 0.01
        // keeps the root real for leans longer than 1, such as (1, 1).
        Vector3 normal = Vector3.Normalize(new(lean, Sqrt(Max(0.01f, 1 - lean.LengthSquared()))));
        float lit = Vector3.Dot(normal, Light), gleam = Max(0, Vector3.Dot(normal, Halfway));
        // The direct light is about 0.9 on a level surface. The gleam is a sharp spot over a broad
        // one. The far side's light begins where lit falls below 0.2 and is full at -0.5.
        return new(Share(lit, -0.25f, 0.8f) * (0.72f + 0.28f * Sqrt(normal.Z)), 0.75f * Pow(gleam, 70) + 0.3f * Pow(gleam, 14),
            0.2f * Ease(lit, 0.2f, -0.5f));
    }

    /// <summary>
    /// Relief can push the sum outside 0 to 1 and Lerp does not clamp, so a colour may leave its
    /// range until it is packed.
    /// </summary>
    public Vector3 Under(Vector3 lighting) =>
        Vector3.Lerp(Vector3.Lerp(Shade, Lit, lighting.X + lighting.Z), Vector3.One, lighting.Y * Shine);

    public Tissue Toward(Tissue other, float share) =>
        this with { Lit = Vector3.Lerp(Lit, other.Lit, share), Shade = Vector3.Lerp(Shade, other.Shade, share) };

    /// <summary>
    /// Shade darkens as well, or the two would only draw together: a share of 0.4 multiplies it by
    /// 0.88.
    /// </summary>
    public Tissue Darker(float share) => this with { Lit = Vector3.Lerp(Lit, Shade, share), Shade = Shade * (1 - 0.3f * share) };

    public Tissue Paler(float share) =>
        this with { Lit = Vector3.Lerp(Lit, Vector3.One, share), Shade = Vector3.Lerp(Shade, Vector3.One, share) };

    /// <summary>
    /// The lean grows with the distance from the middle, as on a sphere, and alpha falls from 1 to
    /// 0 over the last 0.03 to soften the rim. Relief plays no part in the picture.
    /// </summary>
    public SKImage Ball() => balls.GetOrAdd(this, tissue => Shading.Stamp(96, point =>
        new(tissue.Under(Lighting(point * 1.02f)), Share(point.Length(), 1, 0.97f))));
}

/// <summary>A fine pattern of heights that tiles the plane: for each pixel the way it leans, and how high it lies.</summary>
internal sealed class Relief
{
    private const int Side = 256;

    public static readonly Relief Grain = new(point => 0.6f * Clouds(point, 64) + 0.4f * Clouds(point, 16), 0.3f, 0.05f);
    public static readonly Relief Mottle = new(point => 0.75f * Clouds(point, 12) + 0.25f * Clouds(point, 28), 0.9f, 0.05f);
    public static readonly Relief Lobules = new(point => Cobbles(point, 13), 0.75f, 0.06f);

    private readonly Vector3[] texels = new Vector3[Side * Side];

    /// <summary>
    /// Leans are left minus right and upper minus lower, the same signs as in Shading, so that the
    /// two can be added.
    /// </summary>
    private Relief(Func<Vector2, float> height, float steepness, float contrast)
    {
        float[] heights = [.. Enumerable.Range(0, Side * Side).Select(i => height(At(i % Side, i / Side) / Side))];
        float Height(int x, int y) => heights[Index(x, y)];
        for (int y = 0; y < Side; y++)
            for (int x = 0; x < Side; x++)
                texels[Index(x, y)] = new(
                    At(Height(x - 1, y) - Height(x + 1, y), Height(x, y - 1) - Height(x, y + 1)) * steepness / 2, Height(x, y) * contrast);
    }

    /// <summary>
    /// One texel covers one unit of the drawing, and the pattern repeats after 256.
    /// </summary>
    public Vector3 this[Vector2 point] => texels[Index((int)Floor(point.X), (int)Floor(point.Y))];

    /// <summary>
    /// The mask wraps negative places too, -1 to 255, and needs Side to be a power of two.
    /// </summary>
    private static int Index(int x, int y) => (y & (Side - 1)) * Side + (x & (Side - 1));

    /// <summary>
    /// Cells wrap around so that opposite borders of the tile meet. The callers go no lower than
    /// -1, which becomes the last cell.
    /// </summary>
    private static float Lattice(int x, int y, int cells, int trait) => Dice((x + cells) % cells + (y + cells) % cells * cells, trait, -1);

    /// <summary>Value noise.</summary>
    private static float Clouds(Vector2 point, int cells)
    {
        point *= cells;
        (int x, int y) = ((int)point.X, (int)point.Y);
        // The cell count is also the trait, so layers of different fineness draw different
        // numbers.
        float Row(int row) => Mix(Lattice(x, row, cells, cells), Lattice(x + 1, row, cells, cells), Ease(Wrap(point.X)));
        return Mix(Row(y), Row(y + 1), Ease(Wrap(point.Y)));
    }

    /// <summary>Worley noise.</summary>
    private static float Cobbles(Vector2 point, int cells)
    {
        point *= cells;
        float nearest = 9;
        for (int y = (int)point.Y - 1; y <= (int)point.Y + 1; y++)
            for (int x = (int)point.X - 1; x <= (int)point.X + 1; x++)
                nearest = Min(nearest, Vector2.DistanceSquared(point,
                    At(x + 0.5f, y + 0.5f) + 0.36f * At(Lattice(x, y, cells, 1), Lattice(x, y, cells, 2))));
        // Each centre carries a dome, 0.8 at its top and 0 at a distance of about 0.49 cells.
        return 0.8f - 3.4f * nearest;
    }
}
