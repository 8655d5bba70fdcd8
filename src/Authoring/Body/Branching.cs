using System.Globalization;

namespace Authoring.Body;

/// <summary>
/// Draws vessels and nerves for a look from near, where a tube that merely begins beside another looks stuck on. They stay text as in
/// tubes.tsv, so that an edit of how they branch makes no other shape anew.
/// </summary>
public sealed class Branching(BodyTables tables)
{
    private readonly Lazy<Tube[]> all = new(() => [.. tables.Parts.SelectMany(part => TubesOf(tables, part))]);

    /// <summary>The paths of a leaf that has a row of its own; null if it does not branch as vessels do.</summary>
    public string? PathsOf(BodyPart part)
    {
        Tube[] own = [.. TubesOf(tables, part)];
        if (part.MirrorOf != "" || own.Length == 0 || part.Tissue is not ("artery" or "vein" or "nerve" or "lymph"))
            return null;
        Knot[][] grown = new Offshoots(part.Tissue == "lymph" ? new HashSet<Vector3>() : JointsOf(own)).Join([.. own.Select(tube => tube.Knots)]);
        return string.Join(';', grown.Select(tube => "tube " + string.Join(' ', tube.Select(Text)))
            .Concat(Numbers.Parts(tables.PathsOf(part.Id), ';').Where(path => !IsTube(path))));
    }

    private static string Text(Knot knot) =>
        string.Create(CultureInfo.InvariantCulture, $"{knot.Place.X:0.###},{knot.Place.Y:0.###},{knot.Place.Z:0.###},{knot.HalfSize.X:0.###}");

    private static bool IsTube(string path) => path.StartsWith("tube ", StringComparison.Ordinal) || path.StartsWith("fine ", StringComparison.Ordinal);

    private static IEnumerable<Tube> TubesOf(BodyTables tables, BodyPart part) => Numbers.Parts(tables.PathsOf(part.OriginalId), ';').Where(IsTube)
        .Select(path => new Tube(part, [.. Numbers.Groups(Numbers.Parts(path, ' ')[1..], 4).Select(n =>
            new Knot(part.MirrorOf == "" ? n.VectorAt(0) : n.VectorAt(0) with { X = part.MirrorSum - n[0] }, new Vector2(n[3])))]));

    /// <summary>Where structures meet, none may change without the other. What links lymph nodes ends within one, and is free to.</summary>
    private HashSet<Vector3> JointsOf(Tube[] own)
    {
        var joints = new HashSet<Vector3>();
        foreach (Tube tube in own)
        {
            // At its thicker end it comes from something, if only from an organ.
            joints.Add(tube.Knots[tube.Knots[0].HalfSize.X < tube.Knots[^1].HalfSize.X ? ^1 : 0].Place);
            foreach (Tube other in all.Value.Where(other => other.Part != tube.Part && other.Extent.Overlaps(tube.Extent)))
            {
                joints.UnionWith(tube.Ends.Where(end => other.StretchAt(end) >= 0).Select(end => end.Place));
                foreach (int stretch in other.Ends.Select(tube.StretchAt).Where(stretch => stretch >= 0))
                    joints.UnionWith([tube.Knots[stretch].Place, tube.Knots[stretch + 1].Place]);
            }
        }
        return joints;
    }

    private sealed record Tube(BodyPart Part, Knot[] Knots)
    {
        public Knot[] Ends => [Knots[0], Knots[^1]];

        public Bounds Extent { get; } = Knots.Aggregate(Bounds.Empty, (box, knot) => box.Including(knot.Place)).Grown(Knots.Max(knot => knot.HalfSize.X));

        /// <summary>The first stretch between two points that touches the end of another tube; -1 if there is none.</summary>
        public int StretchAt(Knot end) => Enumerable.Range(0, Knots.Length - 1).Where(i =>
        {
            (Vector3 from, Vector3 course) = (Knots[i].Place, Knots[i + 1].Place - Knots[i].Place);
            float share = Math.Clamp(Vector3.Dot(end.Place - from, course) / MathF.Max(course.LengthSquared(), 1e-9f), 0, 1);
            return Vector3.Distance(end.Place, from + course * share) < end.HalfSize.X + Knots[i].HalfSize.X;
        }).DefaultIfEmpty(-1).First();
    }
}
