namespace Authoring.Body;

/// <summary>Holds all structures to one measure of fineness, however they were made, by leaving out the triangles that add nothing to it.</summary>
public sealed class Thinning(IReadOnlyList<Shape> shapes, SculptTable works, BuildCache cache)
{
    public static readonly Type[] Makers = [.. Shading.Makers, typeof(Thinning)];

    /// <summary>The work within which every triangle that shows is kept. A model without it is not thinned.</summary>
    private const string Spared = "seen_from_near";

    /// <summary>In millimetres across. A structure smaller than this is seen greatly enlarged when it is shown alone.</summary>
    private const float Tiny = 15;

    /// <summary>In millimetres: how far the skin over a face and the bed under it are looked for.</summary>
    private const float Reach = 3;

    private readonly Bedding bedding = new(shapes, "bone", "cartilage", "muscle", "tendon");
    private readonly string skinKey = BuildCache.Hash(string.Concat(shapes.Where(shape => shape.IsOpen).Select(shape => shape.Key)));
    private readonly Lazy<RayTree> skins = new(() => new RayTree(Surface.Join(shapes.Where(shape => shape.IsOpen).Select(shape => shape.Surface))));

    public Shape Of(Shape shape)
    {
        if (shape.IsOpen || shape.Part.IsMeantToShow || shape.Extent.Size.Length() < Tiny || !works.Has(Spared))
            return shape;
        Leeway usual = LeewayOf(shape);
        bool isCover = shape.Part.Tissue is "ligament" or "muscle" or "tendon";
        (string bedKey, Func<Bed> makeBed) = isCover ? bedding.BedOf(shape, Reach) : ("", () => new Bed([]));
        return Shape.Cached(cache, shape.Part, $"{shape.Key} thinned by {usual} on {bedKey} under {skinKey} outside {works.TextOf(Spared)}", () =>
        {
            Bed bed = makeBed();
            return Thinner.Thin(Overlaps.Trim(shape.Surface), spot => works[Spared].Distance(spot.Position) < 0 ? default : LeewayAt(spot, usual, bed));
        });
    }

    /// <summary>The outline of a bone is studied, and thin ligaments lie on it; that of a muscle is soft anyway.</summary>
    private static Leeway LeewayOf(Shape shape)
    {
        (float outward, float inward) = shape.Part.Tissue switch
        {
            "bone" or "cartilage" => (0.3f, 0.4f),
            "ligament" => (0.7f, 0.55f),
            "muscle" => (1.1f, 1.5f),
            _ => (0.8f, 0.8f),
        };
        float most = shape.Extent.Size.Length() / 100;
        return new Leeway(MathF.Min(outward, most), MathF.Min(inward, most));
    }

    private Leeway LeewayAt(SurfacePoint spot, Leeway usual, Bed bed)
    {
        // A face in the shade of its neighbours is seldom seen, and may give way farther.
        float sinking = usual.In * float.Lerp(1, 3, Numbers.Ease(0.15f, 0.5f, spot.Shadow));

        // It must come through neither what it covers nor the skin. The bed may rise as well, so only a share of a gap is free.
        sinking = MathF.Min(sinking, 0.55f * bed.HeightOf(spot.Position, spot.Normal, Reach) + 0.03f);
        float room = skins.Value.Nearest(spot.Position, Reach) is { } skin ? MathF.Max(0, MathF.Abs(skin.Height) - 0.5f) / 2 : float.PositiveInfinity;
        return new Leeway(MathF.Min(usual.Out, room), MathF.Min(sinking, room));
    }
}
