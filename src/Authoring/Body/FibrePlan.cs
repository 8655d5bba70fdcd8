namespace Authoring.Body;

/// <summary>How the fibres of a muscle run and where it turns into tendon. Places are given for the left side.</summary>
public sealed record FibrePlan(string Course, string Tendon)
{
    public const string NoTendon = "none";

    /// <summary>Rings about an axis that run on from leaf to leaf, as in the walls of the heart.</summary>
    private const string Girdle = "girdle";

    /// <summary>In millimetres: at this distance from the centre of a girdle its streaks are as wide as in any other muscle.</summary>
    private const float GirdleRadius = 42;

    /// <summary>
    /// The place at which the pattern is read at a point with a normal, where the fibres run on from leaf to leaf. Without it each leaf
    /// lays out its own.
    /// </summary>
    public Func<Vector3, Vector3, Vector3>? Unrolled
    {
        get
        {
            if (!Course.StartsWith(Girdle, StringComparison.Ordinal))
                return null;
            Vector3[] places = Array.ConvertAll(Numbers.Parts(Course, ' ')[1..], Numbers.Triple);
            (Vector3 centre, Vector3 axis) = (places[0], places[1].Unit());
            return (point, normal) =>
            {
                Vector3 outward = point - centre, across = outward.Across(axis);
                float latitude = MathF.Atan2(across.Length(), Vector3.Dot(outward, axis));

                // A face that cuts through the fibres shows their ends, not streaks.
                float cut = Numbers.Ease(0.7f, 0.95f, MathF.Abs(Vector3.Dot(Vector3.Cross(axis, across).Unit(), normal)));
                return axis * (latitude * GirdleRadius) + across * float.Lerp(GrainChart.Squash, 1, cut);
            };
        }
    }

    /// <summary>The course that a muscle has unless its plan gives another: along its length, bending as its lumps do.</summary>
    public static void FollowLumps(Surface piece, Figure figure)
    {
        Vector3 length = MuscleProfile.LongAxis(piece);
        foreach (ref SurfacePoint point in piece.PointSpan)
            point.Fibre = figure.Grain(point.Position, length);
    }

    public void Apply(Surface muscle)
    {
        if (Tendon == "")
            MarkTendonsByGirth(muscle);
        else if (Tendon != NoTendon)
            MarkTendons(muscle, Numbers.Groups(Numbers.Parts(Tendon, ';'), 6));
        if (Course != "")
            SetCourse(muscle);

        // What is seen of a fibre runs in the surface. Where it points straight out, as at a blunt end, it has no course to show.
        foreach (ref SurfacePoint point in muscle.PointSpan)
        {
            Vector3 inSurface = point.Fibre.Across(point.Normal);
            point.Fibre = inSurface.Length() > 0.35f ? inSurface.Unit() : point.Fibre;
        }
    }

    private void SetCourse(Surface muscle)
    {
        Func<Vector3, Vector3> course = ParseCourse();
        Bounds extent = muscle.Extent();
        bool onRight = extent.Min.X + extent.Max.X < -extent.Size.X / 2;
        foreach (ref SurfacePoint point in muscle.PointSpan)
            point.Fibre = (onRight ? course(point.Position.Mirrored()).Mirrored() : course(point.Position)).Unit();
    }

    private Func<Vector3, Vector3> ParseCourse()
    {
        string[] words = Numbers.Parts(Course, ' ');
        Vector3[] places = Array.ConvertAll(words[1..], Numbers.Triple);
        return (words[0], places) switch
        {
            ("toward", [Vector3 insertion]) => point => insertion - point,
            ("between", [Vector3 origin, Vector3 end]) => point => (point - origin).Unit() + (end - point).Unit(),
            ("along", [Vector3 direction]) => _ => direction,
            ("around" or Girdle, [Vector3 centre, Vector3 axis]) => point => Vector3.Cross(axis, point - centre),
            _ => throw new FormatException($"\"{Course}\" is no course of fibres."),
        };
    }

    private static void MarkTendonsByGirth(Surface muscle)
    {
        List<Surface> pieces = muscle.Pieces();
        var profiles = pieces.ConvertAll(piece => new MuscleProfile(piece));
        float greatestGirth = profiles.Max(profile => profile.GreatestGirth);
        muscle.Points.Clear();
        muscle.Triangles.Clear();
        foreach ((Surface piece, MuscleProfile profile) in pieces.Zip(profiles))
        {
            Paint(piece, point => profile.Tendon(point, greatestGirth));
            muscle.Append(piece);
        }
    }

    private static void MarkTendons(Surface muscle, float[][] ellipsoids) => Paint(muscle, point =>
        ellipsoids.Max(n => Numbers.Ease(1.05f, 0.92f, ((point with { X = MathF.Abs(point.X) } - n.VectorAt(0)) / n.VectorAt(3)).Length())));

    /// <summary>Long edges are halved where flesh meets tendon; else the border would zigzag with the triangles.</summary>
    private static void Paint(Surface muscle, Func<Vector3, float> tendon)
    {
        for (int round = 0; round < 2; round++)
        {
            var splitter = new EdgeSplitter(muscle);
            foreach (Triangle triangle in muscle.Triangles)
            {
                for (int corner = 0; corner < 3; corner++)
                {
                    int from = triangle[corner], to = triangle[(corner + 1) % 3];
                    Vector3 a = muscle.At(from), b = muscle.At(to);
                    if (Vector3.Distance(a, b) > 12 && MathF.Abs(tendon((a + b) / 2) - (tendon(a) + tendon(b)) / 2) > 0.3f)
                        splitter.Mark(from, to, 0.5f);
                }
            }
            splitter.Split();
        }
        foreach (ref SurfacePoint point in muscle.PointSpan)
            point.Tendon = tendon(point.Position);
    }
}
