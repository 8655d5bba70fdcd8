using System.Collections.Concurrent;

namespace Authoring.Models;

/// <summary>
/// Lets a vessel, nerve or bronchus pass into the one from which it comes as if both had one skin: its wall bends outward where it comes out,
/// until it lies flat on the other. That stays as it is, and so shows no scar while the branch is hidden.
/// </summary>
/// <param name="fineCast">The finer mesh of a leaf, or null.</param>
/// <param name="forks">Makes the roots that have no room for that.</param>
public sealed class Welds(BodyTables tables, IReadOnlyList<Shape> shapes, Func<BodyPart, Shape?> fineCast, Borders borders, Forks forks)
{
    /// <summary>In radii of the branch, and at most of its stem: how far from the edge between them the bend reaches on either.</summary>
    private const float Width = 0.6f;

    /// <summary>The same on a great trunk that is sculpted, where it would stand out like a brim.</summary>
    private const float WidthOnTrunk = 0.35f;

    /// <summary>Where there is no room for so wide a bend, a narrower one is tried.</summary>
    private static readonly float[] Narrower = [1, 0.5f, 0.2f];

    /// <summary>In millimetres: a thinner root is not worth the triangles.</summary>
    private const float Thinnest = 0.3f;

    /// <summary>In radii: how far from the wall of its stem a branch may begin, and how deep it is led under that.</summary>
    private const float Gap = 0.6f, Shallow = 0.5f, Depth = 1.2f;

    /// <summary>In radii: a branch that begins so near to where its stem goes on as another has two walls to lie on, of which neither is whole.</summary>
    private const float AtBorder = 0.3f;

    /// <summary>In radii of a trunk: as what is thicker and begins at the same place the trunk goes on, which is the same.</summary>
    private const float AsThick = 0.6f;

    /// <summary>In radii: how far from its end a branch may come out.</summary>
    private const float Farthest = 14;

    /// <summary>As a share of its largest radius: only such an end may begin on the wall. What is thinner there runs out.</summary>
    private const float LeastRoot = 0.7f;

    /// <summary>In millimetres, of a trunk. And how far from a face a ray begins that shall not meet it.</summary>
    private const float ThickestWall = 2, WidestLumen = 30, Skin = 0.05f;

    private readonly Lazy<ILookup<string, Body>> all = new(() => shapes.Where(shape => shape.Part.IsOfNetwork && !tables.Works.Has(shape.Part.OriginalId + NearMeshes.OfNear))
        .Select(shape => new Body(shape, [.. TubePath.Of(tables, shape.Part).Select(path => new DrawnTube(path))]))
        .Where(body => !body.IsTrunk || body.Shape.Part.Tissue != "nerve").ToLookup(body => body.Shape.Part.Tissue));

    private readonly ConcurrentDictionary<Body, Lazy<Hull>> walls = [];

    /// <summary>Changes whenever something does that one of the leaf's roots grows out of.</summary>
    public string KeyOf(BodyPart part) => string.Concat(RootsOf(part).Select(root => BuildCache.Hash(root.Course[0].Place + string.Concat(root.Stems
        .Select(stem => stem.Shape.Key + tables.PathsOf(stem.Shape.Part.OriginalId) + borders.KeyOf(stem.Shape.Part))))));

    public Surface Weld(BodyPart part, Surface mesh)
    {
        Joint[] joints = [.. RootsOf(part).Select(JointOf).OfType<Joint>()];
        if (joints.Length == 0)
            return mesh;
        List<Surface> pieces = mesh.Pieces();
        foreach (Joint joint in joints)
        {
            int branch = Enumerable.Range(0, pieces.Count).MinBy(i => joint.StrayOf(pieces[i]));
            pieces[branch] = Narrower.Select(share => new WeldedRoot(joint with { Width = share * joint.Width }).Of(pieces[branch])).FirstOrDefault(root => root is not null)
                ?? forks.RoundFrom(part, pieces[branch], joint.End);
        }
        return Surface.Join(pieces);
    }

    /// <summary>The ends of a leaf that lie in others. Where it goes on as another both have a border already.</summary>
    private IEnumerable<Root> RootsOf(BodyPart part)
    {
        if (all.Value[part.Tissue].FirstOrDefault(body => body.Shape.Part == part) is not { } own)
            yield break;
        Body[] others = [.. all.Value[part.Tissue].Where(other => other != own && other.Shape.Part.SharesABodyWith(part) && other.Shape.Extent.Grown(2).Overlaps(own.Shape.Extent.Grown(2)))];
        foreach (DrawnTube tube in own.Tubes.Where(tube => !tube.IsRing))
        {
            foreach (Knot[] course in new[] { tube.Steps, [.. tube.Steps.Reverse()] })
            {
                float radius = course[0].HalfSize.X;
                if (radius < Thinnest || tube.Path.Seams.Any(seam => Vector3.Distance(seam.Place, course[0].Place) < 2 * seam.Radius))
                    continue;
                float gap = radius > LeastRoot * course.Max(step => step.HalfSize.X) ? Gap * radius : 0;
                Body[] stems = [.. others.Where(other => other.IsTrunk ? other.Shape.Extent.Grown(gap).Contains(course[0].Place)
                    : other.Tubes.Any(stem => stem.Extent.Grown(gap).Contains(course[0].Place) && stem.HeightOf(course[0].Place) < gap && !IsStemOf(part, course[0], other.Shape.Part, stem)))];
                if (stems.Length > 0 && !stems.SelectMany(stem => stem.Tubes).SelectMany(stem => stem.Path.Seams).Any(seam => Vector3.Distance(seam.Place, course[0].Place) < AtBorder * radius))
                    yield return new Root(course, stems, part.Tissue != "nerve");
            }
        }
    }

    /// <summary>Where either ends in the other, the thinner one is the branch.</summary>
    private static bool IsStemOf(BodyPart part, Knot end, BodyPart other, DrawnTube tube) => !tube.IsRing && new[] { tube.Steps[0], tube.Steps[^1] }
        .Any(root => Vector3.Distance(root.Place, end.Place) < end.HalfSize.X + root.HalfSize.X
            && (end.HalfSize.X, part.Id).CompareTo((root.HalfSize.X, other.Id)) > 0);

    private Joint? JointOf(Root root)
    {
        (Knot end, Vector3 way) = (root.Course[0], (root.Course[0].Place - root.Course[1].Place).Unit());
        float radius = end.HalfSize.X;
        Stem[] stems = [.. root.Stems.Select(stem => StemOf(stem, end)).Where(stem => !stem.IsTrunk || stem.At(end.Place).Height < Gap * radius).OrderByDescending(stem => stem.Radius)];
        if (stems.Length == 0 || Stem.At(stems, end.Place).Height > Gap * radius
            || stems.FirstOrDefault(stem => stem.IsTrunk) is { } trunk && Array.Exists(stems, stem => !stem.IsTrunk && stem.Radius > AsThick * trunk.Radius))
            return null;
        int exit = Array.FindIndex(root.Course, step => Stem.At(stems, step.Place).Height > 0);
        if (exit < 0 || Vector3.Distance(root.Course[exit].Place, end.Place) > Farthest * root.Course[exit].HalfSize.X)
            return null;

        // What begins thin within its stem is taken from where it is as wide as outside.
        Knot[] course = [.. root.Course[..exit].SkipWhile(step => step.HalfSize.X < LeastRoot * root.Course[exit].HalfSize.X), .. root.Course[exit..]];
        if (course[0] != end && course[0] != root.Course[exit])
            return JointOf(root with { Course = course });

        // As deep as the stem has room, if it merely begins on the wall.
        (float deeper, float height) = (0, Stem.At(stems, end.Place).Height);
        if (height < -Shallow * radius)
            height = float.MinValue;
        for (float next = 0.25f; next < 2 && height > -Depth * radius && Stem.At(stems, end.Place + way * (next * radius)).Height is var there && there < height; next += 0.25f)
            (deeper, height) = (next * radius, there);
        float width = MathF.Min(root.Course[exit].HalfSize.X, stems[0].Radius) * (stems[0].IsTrunk ? WidthOnTrunk : Width);
        return new Joint(root.Course, way, deeper, root.Course[exit], width, stems, root.IsHollow);
    }

    private Stem StemOf(Body stem, Knot end)
    {
        Hull whole = walls.GetOrAdd(stem, _ => new(() => WallOf(stem))).Value;
        if (stem.IsTrunk)
            return new Stem(whole.Tree.GirthAt(end.Place), [whole]) { IsTrunk = true };
        float radius = stem.Tubes.Select(tube => tube.NearestTo(end.Place)).MinBy(step => Vector3.Distance(step.Place, end.Place) - step.HalfSize.X).HalfSize.X;
        Bounds near = new Bounds(end.Place, end.Place).Grown(2 * Farthest * end.HalfSize.X + 2 * radius);
        return new Stem(radius, [.. whole.Surface.Subset(whole.Surface.Triangles.Where(triangle => near.Contains(whole.Surface.At(triangle.A)))).Pieces().Select(piece => new Hull(piece, whole.Fault))]);
    }

    private Hull WallOf(Body stem)
    {
        Surface whole = (fineCast(stem.Shape.Part) ?? stem.Shape).Surface, drawn = Surface.Join([whole]);
        if (stem.IsTrunk)
        {
            var tree = new RayTree(whole);
            drawn = whole.Subset(whole.Triangles.Where(triangle => !IsOfLumen(triangle, tree)));
        }
        NearMeshes.TakeShadows(drawn, stem.Shape.Surface);
        return new Hull(borders.Meet(stem.Shape.Part, drawn), NearVessels.FaultOf(stem.Shape));

        // That of a trunk shows at its ends. It has the outer wall behind it, and itself across.
        bool IsOfLumen(Triangle triangle, RayTree tree)
        {
            (Vector3 place, Vector3 outward) = (whole.Centre(triangle), whole.AreaNormal(triangle).Unit());
            return tree.Cast(place - outward * Skin, -outward, ThickestWall) < ThickestWall && tree.Cast(place + outward * Skin, outward, WidestLumen) < WidestLumen;
        }
    }

    private sealed record Body(Shape Shape, DrawnTube[] Tubes)
    {
        /// <summary>Whether it is sculpted.</summary>
        public bool IsTrunk => Tubes.Length == 0;
    }

    private sealed record Root(Knot[] Course, Body[] Stems, bool IsHollow);

    /// <summary>Where a branch comes out of its stems.</summary>
    /// <param name="Course">Beginning within them, and facing that <paramref name="Way"/>.</param>
    /// <param name="Deeper">How much deeper it must begin.</param>
    /// <param name="Width">How far from the edge between the walls the branch is bent.</param>
    /// <param name="IsHollow">Whether it has a lumen.</param>
    public sealed record Joint(Knot[] Course, Vector3 Way, float Deeper, Knot Exit, float Width, Stem[] Stems, bool IsHollow = true)
    {
        public Vector3 End => Course[0].Place;

        public float Radius => Exit.HalfSize.X;

        /// <summary>How far half of a piece strays from the branch where that comes out, in radii.</summary>
        public float StrayOf(Surface piece)
        {
            Knot[] near = Array.FindAll(Course, step => Vector3.Distance(step.Place, Exit.Place) < 4 * Radius);
            float[] strays = [.. piece.Points.Where(point => Vector3.Distance(point.Position, Exit.Place) < 3 * Radius)
                .Select(point => near.Min(step => MathF.Abs(Vector3.Distance(step.Place, point.Position) / step.HalfSize.X - 1))).Order()];
            return strays.Length == 0 ? float.MaxValue : strays[strays.Length / 2];
        }
    }

    /// <summary>One of the structures out of which a branch comes.</summary>
    public sealed record Stem(float Radius, Hull[] Hulls)
    {
        /// <summary>Whether it is one of the great ones that are sculpted.</summary>
        public bool IsTrunk { get; init; }

        /// <summary>How a place stands to several of them. Where these come from one another, they too pass into each other in a bend.</summary>
        public static Side At(Stem[] stems, Vector3 place)
        {
            Side whole = stems[0].At(place);
            foreach (Stem stem in stems[1..])
                whole = whole.With(stem.At(place), Width * MathF.Min(stems[0].Radius, stem.Radius));
            return whole;
        }

        public Side At(Vector3 place) => Hulls.Length == 0 ? new Side(float.MaxValue, Vector3.UnitZ, 0) : Hulls.Select(hull => hull.At(place)).MinBy(side => side.Height);
    }

    /// <summary>A piece of a stem, as round as it is drawn.</summary>
    /// <param name="Fault">How far its faces may lie from their curve.</param>
    public sealed record Hull(Surface Surface, float Fault)
    {
        /// <summary>In millimetres: how far its wall is looked for.</summary>
        private const float Reach = 300;

        private readonly Lazy<RayTree> tree = new(() => new RayTree(Surface));

        public RayTree Tree => tree.Value;

        public Side At(Vector3 place)
        {
            if (Tree.Nearest(place, Reach) is not { } foot)
                return new Side(Reach, Vector3.UnitZ, 0);
            (Vector3 normal, float shadow) = Surface.FaceAt(foot.Facet, place);
            (SurfacePoint a, SurfacePoint b, SurfacePoint c) = (Surface.Points[foot.Facet.Corners.A], Surface.Points[foot.Facet.Corners.B], Surface.Points[foot.Facet.Corners.C]);
            if (MathF.Max(BulgeOf(a, b), MathF.Max(BulgeOf(b, c), BulgeOf(c, a))) < Fault)
                return new Side(foot.Height, normal, shadow);
            Vector2 shares = foot.Facet.SharesNearest(place);
            Vector3 on = foot.Facet.At(shares);
            Vector3 bulge = Toward(a) * (1 - shares.X - shares.Y) + Toward(b) * shares.X + Toward(c) * shares.Y;
            return new Side(foot.Height - Vector3.Dot(bulge, normal) / 2, normal, shadow);

            // From the flat face to the plane in which a corner is shaded.
            Vector3 Toward(SurfacePoint corner) => corner.Normal * Vector3.Dot(corner.Position - on, corner.Normal);
        }

        private static float BulgeOf(SurfacePoint one, SurfacePoint other) => SurfacePoint.BulgeAt(0.5f, one, other).Length();
    }

    /// <summary>How a place stands to a stem.</summary>
    public readonly record struct Side(float Height, Vector3 Outward, float Shadow)
    {
        /// <summary>The sine of the least angle between two walls. Those that lie more nearly in line need no bend.</summary>
        private const float Flattest = 0.12f;

        /// <summary>What is left of a bend in a sharp corner between two branches.</summary>
        private const float Sharpest = 0.25f;

        /// <summary>How far from the edge a bend between this wall and another reaches along both, and how high it begins over either.</summary>
        public (float Reach, float Height) BendTo(Vector3 other, float width)
        {
            float reach = width * Math.Clamp(1 + Vector3.Dot(Outward, other), Sharpest, 1);
            return (reach, reach * MathF.Max(Flattest, Vector3.Cross(Outward, other).Length()));
        }

        /// <summary>The smooth union of two (a quadratic minimum): its surface is the same parabola on which a branch is bent.</summary>
        public Side With(Side other, float width)
        {
            (Side near, Side far) = Height < other.Height ? (this, other) : (other, this);

            // None where one goes on as the other.
            float reach = BendTo(other.Outward, width).Reach * Vector3.Cross(Outward, other.Outward).Length(), share = (1 - (far.Height - near.Height) / MathF.Max(reach, 1e-5f)) / 2;
            return share <= 0 ? near : new Side(
                near.Height - share * share * reach,
                Vector3.Lerp(near.Outward, far.Outward, share).Unit(),
                float.Lerp(near.Shadow, far.Shadow, share));
        }
    }
}
