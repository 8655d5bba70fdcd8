namespace Courses;

/// <summary>Something that a vessel, nerve or duct may run into.</summary>
public abstract class Obstacle(BodyPart part)
{
    public BodyPart Part { get; } = part;

    public Bounds Extent { get; protected set; }

    /// <summary>Tubes of one family branch from one another. Null for all that is no vessel, nerve or duct.</summary>
    public string? Family { get; } = FamilyOf(part);

    /// <summary>A lymph node, a ganglion or the spinal cord: the tubes of its family run through it.</summary>
    public bool IsKnotOf(Course course) => this is Solid && Family is "lymph" or "nerve" && Family == course.Family;

    /// <summary>How a point stands to the surface. The height is cut off at plus and minus <paramref name="reach"/>.</summary>
    public abstract Footing At(Vector3 point, float reach);

    public bool SharesABodyWith(Obstacle other) => Part.SharesABodyWith(other.Part);

    /// <summary>The great lymph ducts end in the veins, and the seminal ducts in the urethra.</summary>
    public bool IsKinOf(Obstacle other) => Family is not null && (Family == other.Family || ((Family, other.Family) is ("lymph", "vein") && IsLymphDuct));

    private bool IsLymphDuct => Part.PlainLabel.EndsWith(" duct", StringComparison.Ordinal) || Part.PlainLabel.EndsWith(" trunk", StringComparison.Ordinal);

    /// <summary>Nerves come from the brain; the heart's own tubes and the great veins end in its wall.</summary>
    public bool IsSourceOf(Course course) => (Part.Tissue, course.Family) is ("brain", "nerve")
        || (Part.Tissue == "heart" && (course.Part.Systems == "arteries|veins" || course.Girth > 3));

    public static string? FamilyOf(BodyPart part) => part switch
    {
        { PlainLabel: "Spinal cord" or "Conus medullaris" } => "nerve",
        { Tissue: "artery" or "vein" or "nerve" or "lymph" } => part.Tissue,
        { Tissue: "urinary" or "bile" } => "duct",
        { PlainLabel: "Round ligament of uterus" } => "duct", // it runs as the ductus deferens does
        _ => part.Label.Contains(" duct", StringComparison.Ordinal) || part.Label.StartsWith("Ductus", StringComparison.Ordinal) ? "duct" : null,
    };
}

/// <summary>One closed piece of a structure's surface.</summary>
public sealed class Solid : Obstacle
{
    /// <summary>In millimetres: no vessel lies deeper in anything than this.</summary>
    private const float Deepest = 60;

    /// <summary>In millimetres: the usual wall of a hollow organ.</summary>
    private const float Wall = 1.5f;

    private readonly Lazy<RayTree> tree;

    private Solid(BodyPart part, Surface surface) : base(part)
    {
        Extent = surface.Extent();
        tree = new(() => new RayTree(surface));
    }

    /// <summary>What is so thin that a tube can go through it and hardly lie in it.</summary>
    public bool IsSheet => Part.Tissue is "ligament" or "tendon" or "muscle";

    /// <summary>Pieces may overlap and are therefore asked one by one; only the wall of a cavity must stay with what surrounds it.</summary>
    public static IEnumerable<Solid> Of(BodyPart part, Surface surface)
    {
        List<Surface> pieces = Welded(surface).Pieces();
        return pieces.Exists(piece => piece.Volume() < -1) ? [new Solid(part, surface)] : pieces.Select(piece => new Solid(part, piece));
    }

    /// <summary>Points that are doubled along a crease would part one closed piece into open shells.</summary>
    private static Surface Welded(Surface surface)
    {
        int[] siteOf = surface.Sites();
        return surface.Subset(surface.Triangles.Select(triangle => new Triangle(siteOf[triangle.A], siteOf[triangle.B], siteOf[triangle.C])));
    }

    public override Footing At(Vector3 point, float reach)
    {
        bool inBox = Extent.Contains(point);
        Footing? nearest = tree.Value.Nearest(point, reach);
        if (nearest is null && inBox && IsEnclosed(point))
            nearest = tree.Value.Nearest(point, Deepest);
        if (nearest is not { } footing)
            return new Footing(reach, default);
        if (footing.Height > 0 && inBox && Part.Tissue is "artery" or "vein" or "heart" or "airway" or "gut" && IsInLumen(point, footing.Outward))
            return new Footing(MathF.Max(-footing.Height - Wall, -reach), -footing.Outward);

        // Beside the sharp rim of a sheet the nearest face may tell the wrong side.
        return footing.Height < -0.3f && !(inBox && IsEnclosed(point))
            ? new Footing(MathF.Min(-footing.Height, reach), -footing.Outward)
            : footing with { Height = Math.Clamp(footing.Height, -reach, reach) };
    }

    /// <summary>Where a tube enters between two stations, if there is more of this on all sides of it: at its rim a tube may slip past.</summary>
    public Vector3? HoleOf(Station from, Station to)
    {
        const int Rays = 8;
        const float Rim = 1, Slant = 2;
        Vector3 way = to.Place - from.Place;
        float length = way.Length();
        if (!Extent.Overlaps(Bounds.Around((from.Place + to.Place) / 2, new Vector3(length))) || tree.Value.Cast(from.Place, way.Unit(), length) is var entry && entry >= length)
            return null;
        way = way.Unit();
        Vector3 hole = from.Place + way * entry, u = way.AnyPerpendicular(), v = Vector3.Cross(way, u);
        float reach = Slant * (from.Radius + Rim);
        return Enumerable.Range(0, Rays).Select(ray => MathF.SinCos(MathF.Tau * ray / Rays))
            .All(turn => tree.Value.Cast(hole + (u * turn.Cos + v * turn.Sin) * (from.Radius + Rim) - way * reach, way, 2 * reach) < 2 * reach) ? hole : null;
    }

    /// <summary>Whether it lies on the way out from a point to the skin.</summary>
    public bool Covers(Vector3 point, Vector3 outward, float depth) =>
        depth > 0 && Extent.Overlaps(Bounds.Around(point, new Vector3(2 * depth))) && Cast(point, outward, depth) < depth;

    /// <summary>The distance to its surface along a unit direction, or <paramref name="limit"/> when none is nearer.</summary>
    public float Cast(Vector3 from, Vector3 way, float limit) => tree.Value.Cast(from, way, limit);

    /// <summary>What runs along the inside of a hollow vessel or organ touches no wall, but has it on nearly all sides.</summary>
    private bool IsInLumen(Vector3 point, Vector3 fromWall)
    {
        const int Rays = 6;
        if (tree.Value.Cast(point, fromWall, Deepest) == Deepest)
            return false;
        Vector3 u = fromWall.AnyPerpendicular(), v = Vector3.Cross(fromWall, u);
        return Enumerable.Range(0, Rays).Select(ray => MathF.SinCos(MathF.Tau * ray / Rays))
            .Count(turn => tree.Value.Cast(point, (fromWall * 0.4f + u * turn.Cos + v * turn.Sin).Unit(), Deepest) == Deepest) <= 1;
    }

    private bool IsEnclosed(Vector3 point)
    {
        const float Far = 2000;
        foreach (Vector3 way in (ReadOnlySpan<Vector3>)[new(0.8f, 0.48f, 0.36f), new(-0.8f, 0.48f, -0.36f), new(0.36f, -0.8f, -0.48f), new(-0.36f, -0.48f, 0.8f)])
            if (tree.Value.Cast(point, way, Far) == Far)
                return false;
        return true;
    }
}

/// <summary>The air around a body, and the outermost layer of its skin.</summary>
public sealed class Outside : Obstacle
{
    private const float SkinThickness = 0.6f;

    /// <summary>In millimetres under that: a tube whose top lies higher is pressed down.</summary>
    public const float Room = TubeTucking.Depth - SkinThickness;

    private readonly Form skin;

    public Outside(BodyPart part, Form skin) : base(part)
    {
        this.skin = skin;
        Extent = new Bounds(new Vector3(-1e4f), new Vector3(1e4f));
    }

    public override Footing At(Vector3 point, float reach)
    {
        float height = -skin.Distance(point) - SkinThickness;
        return new Footing(Math.Clamp(height, -reach, reach), default);
    }

    public Vector3 Inward(Vector3 point) => -skin.Slope(point).Unit();
}
