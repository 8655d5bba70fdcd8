namespace Authoring.Body.Geometry;

/// <summary>
/// The border at which a tube ends and another goes on from it, as wide. Both arrive there as one and the same round pipe, so that it hardly
/// shows. Beyond it each dips under the other: two surfaces in one place would show as scraps of both.
/// </summary>
/// <param name="Way">Across the border, into the other tube.</param>
/// <param name="Heading">How the tube itself arrives: where the two make an angle, the border halves it.</param>
public readonly record struct Seam(Vector3 Place, float Radius, Vector3 Way, Vector3 Heading)
{
    /// <summary>As a share of its radius: how far out the corners of a tube stand, whose section has few sides.</summary>
    public const float Fullness = 1.02f;

    /// <summary>In radii: so far before the border a tube begins to turn into the common pipe.</summary>
    private const float Approach = 1.5f;

    /// <summary>In radii: a tube that is narrower or wider so near the border bends there, and keeps its shape.</summary>
    private const float LeastGirth = 0.6f, MostGirth = 1.5f;

    /// <summary>As shares of the radius: how far beyond the border a tube has dipped at once, and how deep.</summary>
    private const float Brink = 0.05f, FirstDip = 0.08f;

    /// <summary>In radii: the height of the dome in which it ends there, hidden in the other tube unless it is seen alone; and the share of it that the dip takes.</summary>
    private const float Dome = 0.5f, FootOfDome = 0.15f;

    /// <summary>In radii: the shortest side of a rim that is halved.</summary>
    private const float LeastSide = 0.2f;

    /// <summary>In radii: from so far off a tube is itself again. It may bend back over the border elsewhere.</summary>
    private const float Reach = 3;

    /// <summary>In radii: so near the border a tube may still be on its way out of the other.</summary>
    private const float EndOfTube = 1.6f;

    /// <summary>Two tubes whose radii differ by more cross at an angle. In line with each other, by this cosine, they may differ by more.</summary>
    private const float LeastLikeness = 0.85f, LeastInLine = 0.62f, InLine = 0.85f;

    /// <summary>In radii: how far from each other the ends may lie along their course, and beside it.</summary>
    private const float LongestOverlap = 2, WidestOffset = 0.4f;

    /// <summary>The cosine of the sharpest turn from one tube into the other.</summary>
    private const float SharpestTurn = -0.7f;

    /// <summary>Whether two ends are about as wide.</summary>
    public static bool AreAlike(Knot end, Knot other) =>
        MathF.Min(end.HalfSize.X, other.HalfSize.X) > LeastLikeness * MathF.Max(end.HalfSize.X, other.HalfSize.X);

    /// <summary>Between two ends, whose facing leads out of their tubes; null if neither goes on as the other.</summary>
    public static Seam? Between(Knot end, Knot other)
    {
        (float least, float most) = (MathF.Min(end.HalfSize.X, other.HalfSize.X), MathF.Max(end.HalfSize.X, other.HalfSize.X));
        Vector3 gap = other.Place - end.Place, way = (end.Facing - other.Facing).Unit();
        float straightness = -Vector3.Dot(end.Facing, other.Facing);
        bool goesOn = straightness > InLine ? least > LeastInLine * most : AreAlike(end, other) && straightness > SharpestTurn;
        return goesOn && MathF.Abs(Vector3.Dot(gap, way)) < LongestOverlap * most && gap.Across(way).Length() < WidestOffset * most
            ? new Seam((end.Place + other.Place) / 2, (least + most) / 2, way, end.Facing)
            : null;
    }

    /// <summary>Whether a tube that ends here goes straight away from the border, so that it is flattened nowhere but at its end.</summary>
    public bool IsLeftBy(Knot[] tube)
    {
        (Vector3 place, Vector3 way, float least, float most) = (Place, Way, EndOfTube * Radius, (Reach + 1) * Radius);
        return tube.All(knot => Vector3.Distance(knot.Place, place) is var away && (away < least || away > most || Vector3.Dot(place - knot.Place, way) > knot.HalfSize.X));
    }

    public static Seam Parse(string text) => Numbers.Group(text, 10) is var n ? new(n.VectorAt(0), n[3], n.VectorAt(4), n.VectorAt(7)) : default;

    public override string ToString() =>
        string.Create(System.Globalization.CultureInfo.InvariantCulture, $"{Place.X:0.###},{Place.Y:0.###},{Place.Z:0.###},{Radius:0.###},{Way.X:0.###},{Way.Y:0.###},{Way.Z:0.###},{Heading.X:0.###},{Heading.Y:0.###},{Heading.Z:0.###}");

    public Surface Dip(Surface tube)
    {
        HashSet<int> rim = SplitAt(tube, 0);
        while (HalveSides(tube, rim))
        {
        }
        Seam seam = this;
        if (rim.Count > 0 && tube.Points.All(point => seam.NearnessOf(point.Position) < 0.5f || seam.GirthAt(point.Position) is > LeastGirth and < MostGirth))
            foreach (ref SurfacePoint point in tube.PointSpan)
                point = Approaching(point);
        float own = rim.Count > 0 ? rim.Average(i => (tube.At(i) - seam.Place).Across(seam.Way).Length()) : Radius;
        SplitAt(tube, Brink * Radius);
        float deepest = MathF.Max(Radius, -tube.Points.Min(point => seam.LeadOf(point.Position)));
        foreach (ref SurfacePoint point in tube.PointSpan)
        {
            float lead = LeadOf(point.Position);
            if (lead >= -EdgeSplitter.OnBorder)
                continue;
            Vector3 arm = point.Position - Place, aside = arm.Across(Way), outward = aside.Length() > 1e-4f * Radius ? aside.Unit() : default;
            float rise = float.Lerp(FootOfDome, 1, -lead / deepest), width = (1 - FirstDip) * MathF.Sqrt(MathF.Max(0, 1 - rise * rise));
            Vector3 target = Place + outward * (width * own) + Way * (rise * Dome * Radius);
            point.Normal = (outward * (width * Dome) + Way * rise).Unit();
            point.Position = Vector3.Lerp(point.Position, target, Math.Clamp(Reach - arm.Length() / Radius, 0, 1));
        }
        return tube;
    }

    /// <summary>The nearer a point is to the border, the nearer it comes to the pipe that both tubes are there.</summary>
    private SurfacePoint Approaching(SurfacePoint point)
    {
        float near = NearnessOf(point.Position), share = near * near * (3 - 2 * near), girth = GirthAt(point.Position);
        if (near == 0 || girth < LeastGirth)
            return point;
        Vector3 aside = AsideOf(point.Position);
        return point with
        {
            Position = point.Position + aside * (share * (Fullness / girth - 1)),
            Normal = Vector3.Lerp(point.Normal, aside.Across(Way).Unit(), share).Unit(),
        };
    }

    /// <summary>1 at the border, and 0 beyond it and where the tube is itself.</summary>
    private float NearnessOf(Vector3 point) => Vector3.Dot(Place - point, Way) is var lead && lead >= -EdgeSplitter.OnBorder && Vector3.Distance(point, Place) < Reach * Radius
        ? Math.Clamp(1 - lead / (Approach * Radius), 0, 1)
        : 0;

    /// <summary>From the axis to a point, along the plane of the border.</summary>
    private Vector3 AsideOf(Vector3 point) => point - Place - Heading * (Vector3.Dot(point - Place, Way) / Vector3.Dot(Heading, Way));

    /// <summary>In radii: how far a point lies from the axis.</summary>
    private float GirthAt(Vector3 point) => AsideOf(point).Across(Heading).Length() / Radius;

    /// <summary>How far a point lies before the border.</summary>
    private float LeadOf(Vector3 point) => Vector3.Distance(point, Place) < Reach * Radius ? Vector3.Dot(Place - point, Way) : Radius;

    /// <summary>Gives the tube a row of points so far beyond the border, and returns it.</summary>
    private HashSet<int> SplitAt(Surface tube, float beyond)
    {
        Seam seam = this;
        float Lead(Vector3 point) => seam.LeadOf(point) + beyond;
        float[] leads = [.. tube.Points.Select(point => Lead(point.Position))];
        EdgeSplitter.SplitAlongBorder(tube, ref leads, Lead);
        return [.. Enumerable.Range(0, leads.Length).Where(i => MathF.Abs(leads[i]) <= EdgeSplitter.OnBorder)];
    }

    /// <summary>A rim of few sides would wind in and out of the other tube. Returns whether one was still too long.</summary>
    private bool HalveSides(Surface tube, HashSet<int> rim)
    {
        var splitter = new EdgeSplitter(tube);
        int before = tube.Points.Count;
        foreach (Triangle triangle in tube.Triangles)
        {
            for (int corner = 0; corner < 3; corner++)
            {
                (int from, int to) = (triangle[corner], triangle[(corner + 1) % 3]);
                if (rim.Contains(from) && rim.Contains(to) && Vector3.Distance(tube.At(from), tube.At(to)) > LeastSide * Radius)
                    splitter.Mark(from, to, 0.5f);
            }
        }
        splitter.Split();
        rim.UnionWith(Enumerable.Range(before, tube.Points.Count - before));
        return tube.Points.Count > before;
    }
}
