namespace Authoring.Body;

/// <summary>What the last twigs of a vessel or nerve end in: led on as their stem bends, some would come out again on the far side of a bone, a muscle or a bladder.</summary>
public sealed class Barriers(IEnumerable<Shape> shapes)
{
    private static readonly string[] Solid =
        ["bone", "cartilage", "tooth", "muscle", "tendon", "ligament", "heart", "gut", "gland", "genital", "urinary", "bile", "liver", "lung", "kidney", "spleen", "pancreas"];

    /// <summary>So many describe a twig that was stopped.</summary>
    private const int Knots = 5;

    private readonly (Shape Shape, Lazy<RayTree> Tree)[] solids = [.. shapes
        .Where(shape => !shape.IsOpen && Solid.Contains(shape.Part.Tissue))
        .Select(shape => (shape, new Lazy<RayTree>(() => new RayTree(shape.Surface))))];

    /// <summary>The twig as far as the middle of the first thing that it would run through.</summary>
    public Knot[] Stop(BodyPart part, Knot[] twig)
    {
        Knot[] steps = AxisLine.Of(twig).Steps;
        Bounds extent = steps.Aggregate(Bounds.Empty, (box, step) => box.Including(step.Place));
        int end = solids.Where(solid => solid.Shape.Extent.Overlaps(extent) && part.SharesABodyWith(solid.Shape.Part))
            .Select(solid => MiddleOf(solid.Tree.Value, steps)).DefaultIfEmpty(steps.Length).Min();
        return end == steps.Length ? twig : [.. Enumerable.Range(0, Knots).Select(i => steps[end * i / (Knots - 1)]).Distinct()];
    }

    /// <summary>The step halfway through a solid, or their number if none leaves it again.</summary>
    private static int MiddleOf(RayTree solid, Knot[] steps)
    {
        bool[] isIn = Array.ConvertAll(steps, step => solid.Holds(step.Place));
        int entry = isIn[0] ? -1 : Array.IndexOf(isIn, true), exit = entry < 0 ? -1 : Array.IndexOf(isIn, false, entry);
        return exit < 0 ? steps.Length : (entry + exit) / 2;
    }
}
