namespace Authoring.Body;

/// <summary>Holds all structures to one measure of fineness, however they were made, by leaving out the triangles that add nothing to it.</summary>
public sealed class Thinning(IReadOnlyList<Shape> shapes, SculptTable works, BuildCache cache)
{
    /// <summary>The work within which every triangle that shows is kept. A model without it is not thinned.</summary>
    private const string Spared = "seen_from_near";

    /// <summary>In millimetres across. A structure smaller than this is seen greatly enlarged when it is shown alone.</summary>
    private const float Tiny = 40;

    /// <summary>In millimetres: how far below a cover its bed is looked for.</summary>
    private const float BedReach = 3;

    private readonly Bedding bedding = new(shapes, "bone", "cartilage", "muscle", "tendon");

    public Shape Of(Shape shape)
    {
        float size = shape.Extent.Size.Length();
        if (shape.IsOpen || shape.Part.IsMeantToShow || size < Tiny || !works.Has(Spared))
            return shape;
        float tolerance = MathF.Min(Tune.R * size, ToleranceOf(shape.Part.Tissue));
        bool isCover = shape.Part.Tissue is "ligament" or "muscle" or "tendon";
        (string bedKey, Func<Bed> makeBed) = isCover ? bedding.BedOf(shape, BedReach) : ("", () => new Bed([]));
        return Shape.Cached(cache, shape.Part, $"{shape.Key} {Tune.Text} thinned by {tolerance} on {bedKey} outside {works.TextOf(Spared)}", () =>
        {
            Bed bed = makeBed();
            return Thinner.Thin(Overlaps.Trim(shape.Surface), spot =>
                works[Spared].Distance(spot.Position) < 0 ? default : new Leeway(tolerance, MathF.Min(Sinking(spot, tolerance), Cover(spot, bed))));
        });
    }

    /// <summary>In millimetres. The outline of a bone is studied; that of a muscle is soft anyway.</summary>
    private static float ToleranceOf(string tissue) => tissue switch
    {
        "bone" or "cartilage" => Tune.B,
        "muscle" => Tune.M,
        _ => Tune.D,
    };

    /// <summary>A face in the shade of its neighbours is seldom seen, and may give way farther.</summary>
    private static float Sinking(SurfacePoint spot, float tolerance) => tolerance * (1 + Tune.L * Numbers.Ease(0.15f, 0.5f, spot.Shadow));

    /// <summary>How far a face may sink before what it covers comes through. That may rise as well, so it gets only a share of the gap.</summary>
    private static float Cover(SurfacePoint spot, Bed bed) => Tune.G * bed.HeightOf(spot.Position, spot.Normal, BedReach) + 0.03f;
}
