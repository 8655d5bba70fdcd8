namespace Authoring.Body;

/// <summary>The great vessels and airways that are sculpted: a branch that merely begins on their wall would look stuck on.</summary>
/// <param name="fineCast">The finer mesh of a leaf, or null.</param>
public sealed class Trunks(IEnumerable<Shape> shapes, Predicate<BodyPart> isSculpted, Func<BodyPart, Shape?> fineCast)
{
    /// <summary>In radii: how far from the wall the end of a branch may lie, and how deep it is led under it.</summary>
    private const float Reach = 1.2f, Depth = 1.3f;

    /// <summary>As a share of that depth: where a trunk has less room the end stays as it is.</summary>
    private const float LeastDepth = 0.5f;

    /// <summary>As a share of the trunk's radius: the root of what is thicker would lie around the trunk like a saddle.</summary>
    private const float Thickest = 0.22f;

    /// <summary>As a share of the trunk's radius: how far the root of a branch is widened at most.</summary>
    private const float WidestRoot = 0.35f;

    /// <summary>In radii: the length of the root that is drawn anew, and the distance of its knots.</summary>
    private const float Length = 7.3f, Stride = 0.7f;

    private readonly (Shape Shape, Lazy<(Surface Surface, RayTree Tree)> Cast)[] trunks = [.. shapes
        .Where(shape => shape.Part.Tissue is "artery" or "vein" or "airway" && isSculpted(shape.Part))
        .Select(shape => (shape, new Lazy<(Surface, RayTree)>(() => (fineCast(shape.Part) ?? shape).Surface is var surface ? (surface, new RayTree(surface)) : default)))];

    /// <summary>The trunk in which or on which a branch ends, unless that is a trunk itself.</summary>
    public TrunkWall? WallAround(BodyPart part, Knot end)
    {
        float reach = Reach * end.HalfSize.X;
        var around = new Bounds(end.Place, end.Place).Grown(reach);
        var near = trunks.Where(trunk => trunk.Shape.Part.Tissue == part.Tissue && trunk.Shape.Extent.Overlaps(around) && part.SharesABodyWith(trunk.Shape.Part))
            .Select(trunk => new TrunkWall(trunk.Shape.Key, trunk.Cast.Value.Surface, trunk.Cast.Value.Tree, 0))
            .Where(wall => wall.At(end.Place).Height < reach);
        return near.MinBy(wall => wall.At(end.Place).Height) is { } wall && wall.Tree.GirthAt(end.Place) is var girth && girth * Thickest > end.HalfSize.X
            ? wall with { Girth = girth } : null;
    }

    /// <summary>A tube with its first end in a trunk, if it begins on one.</summary>
    public Knot[] Root(BodyPart part, Knot[] tube)
    {
        Knot end = tube[0];
        float radius = end.HalfSize.X;
        if (WallAround(part, end) is not { } wall)
            return tube;
        Footing foot = wall.At(end.Place);
        Vector3 seat = end.Place - foot.Outward * MathF.Max(0, Depth * radius + foot.Height);
        if (wall.At(seat).Height > -LeastDepth * Depth * radius)
            return tube;

        Knot[] steps = AxisLine.Of([end with { Place = seat }, .. tube[1..]]).Steps;
        List<Knot> root = [steps[0]];
        float last = Length * radius;
        foreach (Knot step in steps.TakeWhile(step => Vector3.Distance(step.Place, seat) < last))
        {
            if (Vector3.Distance(step.Place, root[^1].Place) >= Stride * radius)
                root.Add(step.Widened(wall.At(step.Place).Height, WidestRoot * wall.Girth));
        }
        return [.. root, .. tube[1..].SkipWhile(knot => Vector3.Distance(knot.Place, seat) < last + Stride * radius)];
    }
}

/// <summary>The wall of a trunk.</summary>
/// <param name="Key">Changes whenever the trunk does.</param>
/// <param name="Girth">The trunk's radius at the place that was asked for.</param>
public sealed record TrunkWall(string Key, Surface Surface, RayTree Tree, float Girth)
{
    /// <summary>In millimetres: farther off nothing is asked.</summary>
    private const float Reach = 200;

    /// <summary>How a place stands to the wall, which is as round as it is shaded.</summary>
    public Footing At(Vector3 place) =>
        Tree.Nearest(place, Reach) is { } foot ? foot with { Outward = Surface.FaceAt(foot.Facet, place).Normal } : new Footing(Reach, Vector3.UnitZ);
}
