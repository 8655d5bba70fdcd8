using System.Globalization;

namespace Authoring.Body;

/// <summary>
/// Leads vessels and nerves under the skins before they are swept. Pressed as a finished mesh, a tube would be flattened into a ribbon.
/// </summary>
public sealed class TubeTucking(Cover cover)
{
    /// <summary>In millimetres under the skin: the top of a tube.</summary>
    public const float Depth = 0.9f;

    /// <summary>In millimetres: by how much it may miss that depth between two knots.</summary>
    private const float Leeway = 0.15f;

    /// <summary>In millimetres: so closely a course is looked over, and no span that is shorter is parted.</summary>
    private const float Step = 2.5f, ShortestSpan = 5;

    private const int Rounds = 8;

    public static bool IsFor(BodyPart part) => part.Tissue is "artery" or "vein" or "nerve" or "lymph";

    /// <summary>The paths as in tubes.tsv, of which only the tubes are led elsewhere.</summary>
    public string Tuck(string paths) => string.Join("; ", Numbers.Parts(paths, ';').Select(path => Numbers.Parts(path, ' ') switch
    {
        [("tube" or "fine") and string kind, .. string[] points] when Led(points) is { } knots => $"{kind} {string.Join(' ', knots.Select(TextOf))}",
        _ => path,
    }));

    /// <summary>Null where it lies deep enough.</summary>
    private List<Knot>? Led(string[] points)
    {
        Knot[] drawn = [.. Numbers.Groups(points, 4).Select(n => new Knot(n.VectorAt(0), new Vector2(n[3])))];
        List<Knot> knots = [.. drawn.Select(Sunk)];
        int round = 0;
        while (round < Rounds && PartSpans(knots))
            round++;
        return knots.SequenceEqual(drawn) ? null : knots;
    }

    private float Excess(Knot knot) => cover.Height(knot.Place) + knot.HalfSize.X + Depth;

    private Knot Sunk(Knot knot) => Excess(knot) > Leeway / 2 ? knot with { Place = cover.Sunk(knot.Place, -Depth - knot.HalfSize.X) } : knot;

    /// <summary>Where the curve between two knots comes too near to the skin, it gets another.</summary>
    private bool PartSpans(List<Knot> knots)
    {
        Vector3[] line = [.. knots.Select(knot => knot.Place)];
        for (int span = line.Length - 2; span >= 0; span--)
        {
            float length = Vector3.Distance(line[span], line[span + 1]);
            if (length < ShortestSpan)
                continue;
            int steps = (int)MathF.Ceiling(length / Step);
            Knot highest = Enumerable.Range(1, steps - 1).Select(step => (float)step / steps)
                .Select(share => new Knot(Numbers.OnCurve(line, span + share), Vector2.Lerp(knots[span].HalfSize, knots[span + 1].HalfSize, share)))
                .MaxBy(Excess);
            if (Excess(highest) > Leeway)
                knots.Insert(span + 1, Sunk(highest));
        }
        return knots.Count > line.Length;
    }

    private static string TextOf(Knot knot) =>
        string.Create(CultureInfo.InvariantCulture, $"{knot.Place.X:0.##},{knot.Place.Y:0.##},{knot.Place.Z:0.##},{knot.HalfSize.X:0.###}");
}
