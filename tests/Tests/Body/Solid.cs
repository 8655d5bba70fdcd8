using Authoring.Body;
using Authoring.Body.Geometry;

namespace Tests.Body;

/// <summary>A structure that can be asked what lies in it.</summary>
internal sealed class Solid(Shape shape)
{
    private const float Far = 2000, Thick = 3, Sliver = 1e-3f;

    private static readonly Vector3[] Ways = [new(0.8f, 0.48f, 0.36f), new(-0.8f, 0.48f, -0.36f), new(0.36f, -0.8f, -0.48f), new(-0.36f, -0.48f, 0.8f)];

    /// <summary>Slivers that shut a seam have no width, face any way, and must not vote on which side is out.</summary>
    private readonly Lazy<RayTree> tree = new(() => new RayTree(
        shape.Surface.Subset(shape.Surface.Triangles.Where(triangle => shape.Surface.AreaNormal(triangle).Length() > Sliver))));

    public Shape Shape { get; } = shape;
    public BodyPart Part => Shape.Part;

    public bool IsOf(string sex) => Part.Sex == sex || Part.Sex == BodyPart.BothSexes;

    public bool SharesABodyWith(Solid other) => Part.SharesABodyWith(other.Part);

    /// <summary>How a point that lies in it stands to its surface, else null.</summary>
    public Footing? Inside(Vector3 point)
    {
        if (!Shape.Extent.Contains(point))
            return null;
        float reach = Far;
        foreach (Vector3 way in Ways)
        {
            float wall = tree.Value.Cast(point, way, Far);
            if (wall == Far)
                return null;
            reach = MathF.Min(reach, wall);
        }
        if (tree.Value.Nearest(point, reach + 0.01f) is not { } footing)
            return null;

        // In the middle of a thing the walls on either side are as near, and may outvote each other on which side is out.
        if (footing.Height > Thick && Array.TrueForAll(Ways, way => WallsBefore(point, way) % 2 == 1))
            footing = new Footing(-footing.Height, -footing.Outward);
        return footing.Height < 0 ? footing : null;
    }

    /// <summary>The closed pieces that it is made of.</summary>
    public IEnumerable<Solid> Pieces() => Welded(Shape.Surface, _ => true).Pieces().Select(piece => new Solid(new Shape(Part, piece, Shape.Key)));

    /// <summary>From its surface, wherever the point lies; at most so far.</summary>
    public float Distance(Vector3 point, float reach) => MathF.Abs(tree.Value.Nearest(point, reach)?.Height ?? reach);

    /// <summary>
    /// The pieces into which others cut this one, without the largest of each: how large, in square millimetres, and where.
    /// A cut must be so many millimetres deep all the way round, but through a ligament, which is thin, it need only pass.
    /// </summary>
    public IEnumerable<(float Area, Vector3 Middle)> IslandsLeftBy(float depth, params Solid[] others)
    {
        Surface surface = Shape.Surface;
        bool[] isCovered = [.. surface.Triangles.Select(triangle => others.Any(other => other.Part.Tissue == "ligament"
            ? Enumerable.Range(0, 3).Any(corner => other.IsBetween(surface.At(triangle[corner]), surface.At(triangle[(corner + 1) % 3])))
            : Samples(surface, triangle).Any(place => other.Inside(place)?.Height < -depth)))];
        if (!isCovered.Contains(true))
            return [];
        Dictionary<Vector3, int> pieceAt = Welded(surface, _ => true).Pieces().Index()
            .SelectMany(piece => piece.Item.Points, (piece, point) => (point.Position, piece.Index)).ToDictionary(entry => entry.Position, entry => entry.Index);
        return Welded(surface, i => !isCovered[i]).Pieces()
            .GroupBy(island => pieceAt[island.At(0)], island => (island.Triangles.Sum(triangle => island.AreaNormal(triangle).Length()), island.Extent().Center))
            .SelectMany(piece => piece.OrderByDescending(island => island.Item1).Skip(1));
    }

    /// <summary>The share of its surface that faces out of one of these and yet lies so deep in it: there nothing of it shows.</summary>
    public float ShareDrownedIn(IReadOnlyCollection<Solid> others, float depth)
    {
        Surface surface = Shape.Surface;
        float whole = 0, drowned = 0;
        foreach (Triangle triangle in surface.Triangles)
        {
            Vector3 normal = surface.AreaNormal(triangle);
            whole += normal.Length();
            if (others.Any(other => other.Inside(surface.Centre(triangle)) is { } footing && footing.Height < -depth && Vector3.Dot(normal.Unit(), footing.Outward) > 0.2f))
                drowned += normal.Length();
        }
        return drowned / whole;
    }

    /// <summary>Some of its triangles. Points that are doubled along a crease become one, or they would part what hangs together.</summary>
    private static Surface Welded(Surface surface, Func<int, bool> isChosen)
    {
        int[] sites = surface.Sites();
        return surface.Subset(surface.Triangles.Where((_, i) => isChosen(i))
            .Select(triangle => new Triangle(sites[triangle.A], sites[triangle.B], sites[triangle.C])));
    }

    private bool IsBetween(Vector3 from, Vector3 to)
    {
        float length = Vector3.Distance(from, to);
        return length > 0 && Shape.Extent.Overlaps(Bounds.Empty.Including(from).Including(to)) && tree.Value.Cast(from, (to - from) / length, length) < length;
    }

    private int WallsBefore(Vector3 point, Vector3 way)
    {
        int walls = 0;
        for (float wall; (wall = tree.Value.Cast(point, way, Far)) < Far; walls++)
            point += way * (wall + 0.001f);
        return walls;
    }

    private static Vector3[] Samples(Surface surface, Triangle triangle)
    {
        (Vector3 a, Vector3 b, Vector3 c) = (surface.At(triangle.A), surface.At(triangle.B), surface.At(triangle.C));
        return [a, b, c, (a + b) / 2, (b + c) / 2, (c + a) / 2, (a + b + c) / 3];
    }
}
