namespace Authoring.Models;

/// <summary>
/// Makes the mesh that is drawn of a vessel or bronchus from near. Once what it comes from is hidden its end shows, which is then that of a
/// vessel that was cut through: a wall with a lumen.
/// </summary>
public sealed class NearVessels(BodyTables tables, Shaper shaper, Forks forks, Borders borders, Welds welds, BuildCache cache)
{
    /// <summary>As a share of its size: how far a face may lie from its curve. And the most, in millimetres.</summary>
    private const float Fault = 1 / 1200f, LargestFault = 0.17f;

    /// <summary>As a share of its largest radius: a vessel that is thinner at its end runs out there.</summary>
    private const float LeastCut = 0.7f;

    /// <summary>In radii: so far around its last knot the old end is looked for.</summary>
    private const float Reach = 1.6f;

    /// <summary>In radii: what lies farther beyond the last full ring belongs to the old end. At a seam that ring is a border, beyond which the tube dips at once.</summary>
    private const float Beyond = 0.2f, BeyondSeam = 0.03f;

    /// <summary>In radii: how much wider or narrower than its end a rim may be, and how far a point of it may lie from the middle. With the old end a long facet of the wall can go.</summary>
    private const float MostStray = 0.5f, LongestArm = 2;

    /// <summary>How many times as many points as the tube a loose end has around, which is looked at from nearer. At a seam it has enough.</summary>
    private const int Finer = 3;

    /// <summary>In radii: so far into a tube its bend counts, and so much room is left for it beside the lumen.</summary>
    private const float DeepestStraight = 1.4f, Play = 0.12f;

    /// <summary>An end that turns away so sharply that the lumen would have less than this share of its depth stays round.</summary>
    private const float LeastDepth = 0.7f;

    /// <summary>In radii, and as a cosine: how near to each other and how much the same way two branches leave their common stem.</summary>
    private const float SamePlace = 0.6f, SameWay = 0.8f;

    /// <summary>
    /// The rings of the cut end, from outside inward. In radii: how far onward each lies, how wide it is, which way it faces, onward and away from
    /// the axis; and its shadow.
    /// </summary>
    private static readonly (float Along, float Radius, float Onward, float Outward, float Shadow)[] Mouth =
    [
        (0.045f, 0.93f, 0.8f, 0.6f, 0), (0.055f, 0.89f, 1, 0, 0), (0.03f, 0.85f, 0.7f, -0.7f, 0.15f), (-0.05f, 0.82f, 0.15f, -1, 0.35f),
        (-0.8f, 0.76f, 0.1f, -1, 0.8f), (-1.2f, 0.5f, 0.8f, -0.6f, 0.9f), (-1.35f, 0, 1, 0, 0.9f),
    ];

    /// <summary>The same for an end that stays round.</summary>
    private static readonly (float Along, float Radius, float Onward, float Outward, float Shadow)[] Dome =
        [.. new[] { 4, 22, 40, 57, 74, 90 }.Select(angle => MathF.SinCos(float.DegreesToRadians(angle))).Select(at => (at.Sin, at.Cos < 1e-3f ? 0 : at.Cos, at.Sin, at.Cos, 0f))];

    private readonly Lazy<(BodyPart Part, DrawnTube Tube, Bounds Extent)[]> all = new(() => [.. tables.Parts.Where(IsVessel)
        .SelectMany(part => TubesOf(tables, part).OfType<DrawnTube>().Select(tube => (part, tube, tube.Extent)))]);

    /// <summary>Null for any other leaf.</summary>
    public byte[]? Of(Shape shaded)
    {
        BodyPart part = shaded.Part;
        if (!IsVessel(part) || tables.Works.Has(part.OriginalId) || tables.LumpsOf(part.OriginalId) != "")
            return null;
        DrawnTube?[] tubes = [.. TubesOf(tables, part)];
        if (tubes.Length == 0 || tubes.Contains(null))
            return null;
        End[][] cuts = [.. tubes.Select(tube => CutsOf(tubes, tube!).Select(end => end with { IsRound = end.Depth <= LeastDepth || IsJoined(end, part) })
            .Where(end => !end.IsRound || !end.IsSeam).ToArray())];
        return cache.Get($"{part.Id} {shaded.Key} {forks.KeyOf(part)}{borders.KeyOf(part)}{welds.KeyOf(part)} {string.Join(' ', cuts.SelectMany(ends => ends).Select(end => (end.Place, end.IsRound)))}", () =>
        {
            if (shaper.FineCastOf(part) is not { } fine || fine.Surface.Pieces() is not { } pieces || pieces.Count != tubes.Length)
                return [];
            pieces.ForEach(piece => NearMeshes.TakeShadows(piece, shaded.Surface));
            Surface open = Surface.Join(pieces.Select((piece, i) => cuts[i].Aggregate(borders.Meet(part, piece), Cut)));
            open = welds.Weld(part, forks.Round(part, open, isAlone: false));
            return MeshPack.Entry(NearMeshes.Rounded(fine with { Surface = open }, FaultOf(shaded), tables.FibresOf(part)));
        }) is { Length: > 0 } entry ? entry : null;
    }

    /// <summary>In millimetres: how far a face may lie from its curve.</summary>
    public static float FaultOf(Shape shape) => MathF.Min(LargestFault, Fault * shape.Extent.Size.Length());

    private static bool IsVessel(BodyPart part) => part.Tissue is "artery" or "vein" or "lymph" or "airway" or "liver" or "urinary";

    /// <summary>Null for each path that is no tube.</summary>
    private static IEnumerable<DrawnTube?> TubesOf(BodyTables tables, BodyPart part) =>
        Numbers.Parts(tables.PathsOf(part.OriginalId), ';').Select(path => TubePath.Parse(path) is { } tube ? new DrawnTube(tube.For(part)) : null);

    /// <summary>Whether it leads into another vessel that does not hide the whole end: there a lumen would stand open beside what it leads into.</summary>
    private bool IsJoined(End end, BodyPart part)
    {
        if (end.IsSeam)
            return false;
        DrawnTube[] others = [.. all.Value.Where(other => other.Part != part && other.Part.Tissue == part.Tissue && other.Extent.Grown(end.Radius).Contains(end.Place))
            .Select(other => other.Tube).Where(other => other.HeightOf(end.Place) < end.Radius && !BeginsWith(other, end))];
        return others.Length > 0 && TubeEnd.Rim(end.Place, end.Way, end.Radius).Any(rim => !others.Any(other => other.HeightOf(rim) < 0));
    }

    /// <summary>Those ends of a tube that are neither buried in another tube of the same vessel nor thin out.</summary>
    private static IEnumerable<End> CutsOf(DrawnTube?[] tubes, DrawnTube tube)
    {
        foreach (Seam seam in tube.Path.Seams.Where(seam => tube.Path.Seams.Count(other => Vector3.Distance(other.Place, seam.Place) < 3 * seam.Radius) == 1))
            yield return new End(seam.Place, seam.Way, seam.Radius, IsSeam: true, StraightnessAt(tube, seam.Place, seam.Way, seam.Radius));
        float thickest = tube.Path.Knots.Max(knot => knot.HalfSize.X);
        foreach ((Knot end, Knot next) in new[] { (tube.Path.Knots[0], tube.Path.Knots[1]), (tube.Path.Knots[^1], tube.Path.Knots[^2]) })
        {
            if (tube.Path.Knots[0].Place != tube.Path.Knots[^1].Place && end.HalfSize.X > LeastCut * thickest
                && !tube.Path.Seams.Any(seam => Vector3.Distance(seam.Place, end.Place) < 2 * seam.Radius)
                && !tubes.Any(other => other != tube && other!.HeightOf(end.Place) < 0))
            {
                Vector3 way = (end.Place - next.Place).Unit();
                yield return new End(end.Place, way, end.HalfSize.X, IsSeam: false, StraightnessAt(tube, end.Place, way, end.HalfSize.X));
            }
        }
    }

    /// <summary>The tube with a lumen or a rounder dome in place of its rounded end.</summary>
    public static Surface Cut(Surface tube, End end)
    {
        float beyond = (end.IsSeam ? BeyondSeam : Beyond) * end.Radius;
        bool IsOld(int point) => tube.At(point) - end.Place is var arm && arm.Length() < Reach * end.Radius && Vector3.Dot(arm, end.Way) > beyond;
        Surface open = tube.Subset(tube.Triangles.Where(triangle => !IsOld(triangle.A) && !IsOld(triangle.B) && !IsOld(triangle.C)));
        if (Holes.LoopOf(open) is not { Length: >= 5 } rim)
            return tube;
        Vector3 middle = rim.Aggregate(Vector3.Zero, (sum, point) => sum + open.At(point)) / rim.Length;
        Vector3[] arms = [.. rim.Select(point => open.At(point) - middle)];
        Vector3 way = arms.Select((arm, i) => Vector3.Cross(arm, arms[(i + 1) % arms.Length])).Aggregate(Vector3.Add).Unit();
        way *= MathF.Sign(Vector3.Dot(way, end.Way));
        float radius = arms.Average(arm => arm.Length());
        if (MathF.Abs(radius / end.Radius - 1) > MostStray || arms.Max(arm => arm.Length()) > LongestArm * end.Radius)
            return tube;

        int[] ring = end.IsSeam || end.IsRound ? rim : Join(rim, Ring(Finer, TubeEnd.Overhang, 1, 0, 1, 0));
        foreach ((float along, float width, float forward, float outward, float shadow) in end.IsRound ? Dome : Mouth)
            ring = Join(ring, Ring(width == 0 ? 0 : end.IsSeam ? 1 : Finer, (along < 0 ? along * end.Depth : along) + (end.IsSeam || end.IsRound ? 0 : TubeEnd.Overhang), width, forward, outward, shadow));
        return open;

        // With so many points for each of the rim; with none it is a single point.
        int[] Ring(int share, float along, float width, float forward, float outward, float shadow) => [.. Enumerable.Range(0, Math.Max(1, share * rim.Length)).Select(i =>
        {
            (int from, float part) = share == 0 ? (0, 0) : (i / share, i % share / (float)share);
            (Vector3 arm, Vector3 next) = (arms[from].Across(way), arms[(from + 1) % rim.Length].Across(way));
            Vector3 aside = Vector3.Lerp(arm, next, part).Unit();
            return open.Add(open.Points[rim[from]] with
            {
                Position = middle + aside * (width * float.Lerp(arm.Length(), next.Length(), part)) + way * (along * radius),
                Normal = (aside * outward + way * forward).Unit(),
                Shadow = MathF.Max(shadow, open.Points[rim[from]].Shadow),
            });
        })];

        int[] Join(int[] outer, int[] inner)
        {
            int share = inner.Length / outer.Length;
            for (int i = 0; i < outer.Length; i++)
            {
                (int from, int to) = (outer[i], outer[(i + 1) % outer.Length]);
                if (inner.Length == 1)
                {
                    open.Triangles.Add(new Triangle(to, from, inner[0]));
                    continue;
                }
                open.Triangles.Add(new Triangle(from, inner[i * share], inner[(i * share + 1) % inner.Length]));
                open.Triangles.Add(new Triangle(to, from, inner[(i * share + 1) % inner.Length]));
                for (int step = 1; step < share; step++)
                    open.Triangles.Add(new Triangle(to, inner[i * share + step], inner[(i * share + step + 1) % inner.Length]));
            }
            return inner;
        }
    }

    /// <summary>How deep a straight hole can be at one end, as a share of the deepest.</summary>
    private static float StraightnessAt(DrawnTube tube, Vector3 end, Vector3 way, float radius)
    {
        Knot inside = tube.Steps.Where(step => Vector3.Distance(step.Place, end) < DeepestStraight * radius).MaxBy(step => Vector3.Distance(step.Place, end));
        float aside = (inside.Place - end).Across(way).Length();
        return MathF.Min(1, MathF.Sqrt(Play * radius / MathF.Max(aside, 1e-6f)));
    }

    /// <summary>Whether a tube leaves from the same place in about the same way: both come from a common stem, and neither leads into the other.</summary>
    private static bool BeginsWith(DrawnTube tube, End end) => tube.Path.Knots is var knots && new[] { (knots[0], knots[1]), (knots[^1], knots[^2]) }.Any(own =>
        Vector3.Distance(own.Item1.Place, end.Place) < SamePlace * end.Radius && Vector3.Dot((own.Item1.Place - own.Item2.Place).Unit(), end.Way) > SameWay);

    /// <param name="Way">Out of the tube.</param>
    /// <param name="IsSeam">Whether another structure goes on from there, as wide.</param>
    /// <param name="Depth">The share of its usual depth that the lumen has: where the tube bends at once it would leave it.</param>
    /// <param name="IsRound">Whether it has no lumen.</param>
    public readonly record struct End(Vector3 Place, Vector3 Way, float Radius, bool IsSeam, float Depth = 1, bool IsRound = false);
}
