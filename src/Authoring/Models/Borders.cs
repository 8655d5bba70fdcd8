using System.Text.RegularExpressions;

namespace Authoring.Models;

/// <summary>Where one vessel goes on as another both end on the same ring: in one place, facing the same way and as dark, so that none is seen there.</summary>
public sealed partial class Borders(BodyTables tables, IReadOnlyList<Shape> shapes)
{
    /// <summary>In radii: from so far off a wall is itself again.</summary>
    private const float Fade = 2.5f;

    /// <summary>In radii: how far apart the two may have drawn their border.</summary>
    private const float Apart = 0.5f;

    /// <summary>The cosine of the largest angle between the two, as each has drawn it.</summary>
    private const float Alike = 0.8f;

    /// <summary>In radii: how far a wall may stand off the border, and how far before the ring its shadow is looked up.</summary>
    private const float MostStray = 0.5f, Inward = 0.3f;

    private readonly Lazy<ILookup<string, (Shape Shape, Seam Seam)>> all = new(() => shapes.Where(shape => shape.Part.IsOfNetwork)
        .SelectMany(shape => TubePath.Of(tables, shape.Part).SelectMany(path => path.Seams).Distinct().Select(seam => (shape, seam))).ToLookup(end => end.shape.Part.Tissue));

    /// <summary>
    /// Has both leaves at a border draw the same one: each was bent without knowing how the other would be. One that goes on as several, on either
    /// side of the body or in either sex, decides for them all.
    /// </summary>
    /// <param name="paths">By leaf, but for mirror images.</param>
    public static void Agree(BodyTables tables, Dictionary<string, string> paths)
    {
        End[] ends = [.. from part in tables.Parts
                         where paths.ContainsKey(part.OriginalId)
                         orderby part.MirrorOf != ""
                         from text in Until().Matches(paths[part.OriginalId]).Select(match => match.Value).Distinct()
                         select new End(part, text, ImageOf(Seam.Parse(text), part)) into end
                         where end.Seam.Radius > 0
                         select end];
        var meetings = (from end in ends
                        from next in ends
                        where end.Meets(next) && !ends.Any(third => third.IsBetween(end, next) || third.IsBetween(next, end))
                        select (Own: end.Drawn, Next: next.Drawn, Seam: ImageOf(next.Seam, end.Part))).DistinctBy(pair => (pair.Own, pair.Next)).ToLookup(pair => pair.Own);
        foreach (var met in meetings)
        {
            (Seam own, (_, var next, Seam other)) = (Seam.Parse(met.Key.Text), met.First());
            float share = (met.Count() - meetings[next].Count()) switch { > 0 => 0, 0 => 0.5f, < 0 => 1 };
            if (own.Place != other.Place && share > 0)
                paths[met.Key.Id] = paths[met.Key.Id].Replace(met.Key.Text, (own with
                {
                    Place = Vector3.Lerp(own.Place, other.Place, share),
                    Radius = float.Lerp(own.Radius, other.Radius, share),
                    Way = Vector3.Lerp(own.Way, -other.Way, share).Unit(),
                }).ToString());
        }
    }

    /// <summary>Changes whenever what goes on from the leaf does.</summary>
    public string KeyOf(BodyPart part) => string.Concat(all.Value[part.Tissue].Where(end => end.Shape.Part == part).SelectMany(end => PairOf(part, end.Seam).Skip(1))
        .Select(other => BuildCache.Hash($"{other.Shape.Key} {other.Seam}")));

    /// <summary>Moves the last stretch of the wall before each border.</summary>
    public Surface Meet(BodyPart part, Surface mesh)
    {
        foreach ((Shape shape, Seam seam) in all.Value[part.Tissue].Where(end => end.Shape.Part == part))
            if (PairOf(part, seam) is { Length: 2 } pair)
                Meet(mesh, seam, place => pair.Average(end => end.ShadowAt(place)));
        return mesh;
    }

    public static void Meet(Surface mesh, Seam seam, Func<Vector3, float> shadowAt)
    {
        float LeadOf(Vector3 place) => Vector3.Dot(seam.Place - place, seam.Way);
        int[] ring = [.. Enumerable.Range(0, mesh.Points.Count).Where(i => MathF.Abs(LeadOf(mesh.At(i))) <= 1.5f * EdgeSplitter.OnBorder
            && MathF.Abs(Vector3.Distance(mesh.At(i), seam.Place) / seam.Radius - 1) < MostStray)];
        if (ring.Length < 5)
            return;
        Dictionary<int, (Vector3 Shift, Vector3 Turn, float Shade)> changes = ring.ToDictionary(i => i, i =>
        {
            Vector3 outward = (mesh.At(i) - seam.Place).Across(seam.Way).Unit(), place = seam.Place + outward * (Seam.Fullness * seam.Radius);
            return (place - mesh.At(i), outward - mesh.Points[i].Normal, shadowAt(place) - mesh.Points[i].Shadow);
        });
        foreach ((int i, (int from, float way)) in WaysFrom(mesh, ring, Fade * seam.Radius, place => LeadOf(place) >= -EdgeSplitter.OnBorder))
        {
            float near = 1 - way / (Fade * seam.Radius), share = near * near * (3 - 2 * near);
            ref SurfacePoint point = ref mesh.PointSpan[i];
            point.Position += changes[from].Shift * share;
            point.Normal = (point.Normal + changes[from].Turn * share).Unit();
            point.Shadow = Math.Clamp(point.Shadow + changes[from].Shade * share, 0, 1);
        }
    }

    /// <summary>For each point that can be reached along the sides of a mesh: from where first, and how far that is.</summary>
    private static Dictionary<int, (int From, float Way)> WaysFrom(Surface mesh, int[] starts, float longest, Predicate<Vector3> isWithin)
    {
        ILookup<int, int> next = mesh.Triangles.SelectMany(triangle => new[] { (triangle.A, triangle.B), (triangle.B, triangle.C), (triangle.C, triangle.A) })
            .Where(side => isWithin(mesh.At(side.Item1)) && isWithin(mesh.At(side.Item2)))
            .SelectMany(side => new[] { side, (side.Item2, side.Item1) }).ToLookup(side => side.Item1, side => side.Item2);
        Dictionary<int, (int, float)> ways = [];
        var open = new PriorityQueue<(int At, int From), float>(starts.Select(i => ((i, i), 0f)));
        while (open.TryDequeue(out (int At, int From) step, out float way))
            if (way < longest && ways.TryAdd(step.At, (step.From, way)))
                open.EnqueueRange(next[step.At].Where(i => !ways.ContainsKey(i)).Select(i => ((i, step.From), way + Vector3.Distance(mesh.At(step.At), mesh.At(i)))));
        return ways;
    }

    /// <summary>Both sides of a border, the leaf's own first; only that if the other was not drawn as one.</summary>
    private Side[] PairOf(BodyPart part, Seam seam) => [.. all.Value[part.Tissue]
        .Where(end => end.Shape.Part == part ? end.Seam == seam : end.Shape.Part.SharesABodyWith(part) && AreOne(seam, end.Seam))
        .OrderBy(end => end.Shape.Part != part).ThenBy(end => Vector3.Distance(end.Seam.Place, seam.Place)).Take(2).Select(end => new Side(end.Shape, end.Seam))];

    /// <summary>A mirror image and what it was made of are each other's.</summary>
    private static Seam ImageOf(Seam seam, BodyPart part) => new TubePath([], [seam]).For(part).Seams[0];

    private static bool AreOne(Seam one, Seam other) =>
        Vector3.Distance(one.Place, other.Place) < Apart * MathF.Min(one.Radius, other.Radius) && Vector3.Dot(one.Way, other.Way) < -Alike;

    [GeneratedRegex("(?<=until )[^ ]+")]
    private static partial Regex Until();

    /// <param name="Text">As the path of the leaf names the border, or that of which it is the mirror image.</param>
    private sealed record End(BodyPart Part, string Text, Seam Seam)
    {
        public (string Id, string Text) Drawn => (Part.OriginalId, Text);

        public bool Meets(End other) => Part != other.Part && Part.Tissue == other.Part.Tissue && Part.SharesABodyWith(other.Part) && AreOne(Seam, other.Seam);

        /// <summary>Whether one has another next to it, and this nearer still.</summary>
        public bool IsBetween(End one, End next) => this != next && Meets(one) && Part.SharesABodyWith(next.Part)
            && Vector3.Distance(Seam.Place, one.Seam.Place) < Vector3.Distance(next.Seam.Place, one.Seam.Place);
    }

    private sealed record Side(Shape Shape, Seam Seam)
    {
        private readonly Lazy<(Surface Mesh, RayTree Tree)> wall = new(() =>
        {
            Surface whole = Shape.Surface;
            var near = new Bounds(Seam.Place, Seam.Place).Grown(6 * Seam.Radius);
            Surface mesh = whole.Subset(whole.Triangles.Where(triangle => near.Contains(whole.At(triangle.A)) || near.Contains(whole.At(triangle.B)) || near.Contains(whole.At(triangle.C))));
            return (mesh, new RayTree(mesh));
        });

        public float ShadowAt(Vector3 place) => place - Seam.Way * (Inward * Seam.Radius) is var before && wall.Value.Tree.Nearest(before, Seam.Radius) is { } foot
            ? wall.Value.Mesh.FaceAt(foot.Facet, before).Shadow : 0;
    }
}
