/*
 * Thins a muscle's surface down to a coarse net of nodes and ties each point of that surface back
 * to the nodes near it. The Lattice constructor does all the work: it cuts the hide into patches,
 * makes a node of each, grows touching pieces together, adds links through the flesh and only then
 * numbers the nodes anew. Until that last step an index means a patch in the order of its seed;
 * Nodes, Links and Shares use the new numbers.
 */
namespace Authoring.Myology;

internal readonly record struct Link(int To, Vector3 Rest, float Stiffness);

/// <summary>A patch of a muscle's surface, with the directions along its fibres, across them and through the muscle.</summary>
internal sealed record Node(int[] Points, Vector3 Place, Vector3 Fibre, Vector3 Across, Vector3 Through, float Tendon, float Size);

/// <summary>A few hundred nodes that stand in for a muscle's mesh, linked along its surface and through its flesh.</summary>
internal sealed class Lattice
{
    private const float NodesWanted = 260, FinestSpacing = 4, CoarsestSpacing = 17;

    /// <summary>Tendons make the sharp bends, and do not stretch.</summary>
    private const float TendonSpacing = 0.6f, SheathedSpacing = 0.36f, TendonStiffness = 7;

    /// <summary>In millimetres: no muscle is thicker.</summary>
    private const float Thickest = 60;

    private readonly Hide hide;
    private readonly float spacing, tendonSpacing;

    public Lattice(Hide hide, Course? course)
    {
        (this.hide, tendonSpacing) = (hide, course == Course.Sheathed ? SheathedSpacing : TendonSpacing);
        // An area of 26,000 over 260 nodes gives a spacing of 10. The clamp leaves small muscles
        // with fewer nodes and large ones with more.
        spacing = Math.Clamp(MathF.Sqrt(hide.Areas.Sum() / NodesWanted), FinestSpacing, CoarsestSpacing);
        int[] patchOf = Patches(out List<int> seeds);
        var members = Enumerable.Range(0, hide.Count).ToLookup(point => patchOf[point]);
        HashSet<int>[] beside = [.. seeds.Select((_, patch) =>
            members[patch].SelectMany(point => hide.Neighbours[point]).Select(point => patchOf[point]).ToHashSet())];
        Node[] nodes = [.. seeds.Select((seed, patch) =>
            NodeOf(seed, [.. members[patch]], beside[patch].Append(patch).SelectMany(other => members[other])))];
        // Comes after the nodes, whose places it needs and whose fibres are thus drawn from their
        // own mesh alone.
        JoinPieces(nodes, beside);
        // A copy, because links through the flesh must not widen beside, from which Shares takes
        // its first step.
        HashSet<int>[] linked = Array.ConvertAll(beside, set => new HashSet<int>(set));
        LinkThrough(seeds, patchOf, linked);

        // The last node a flood finds is among the farthest from its start, so a second flood from
        // there runs from end to end and keeps the numbers of linked nodes close. The array order
        // gives the patch of each number, numbers the reverse.
        int[] order = [.. Pieces(linked).SelectMany(piece => Flood(piece[^1], linked))], numbers = new int[nodes.Length];
        foreach ((int number, int patch) in order.Index())
            numbers[patch] = number;
        Nodes = Array.ConvertAll(order, patch => nodes[patch]);
        Links = Array.ConvertAll(order, patch =>
            linked[patch].Where(other => other != patch).Select(other => LinkOf(nodes[patch], nodes[other], numbers[other])).ToArray());
        // Must follow Nodes, which SharesOf reads by the new numbers.
        Shares = [.. patchOf.Select((patch, point) => SharesOf(point,
            beside[patch].Append(patch).SelectMany(other => linked[other].Append(other)).Distinct().Select(other => numbers[other])))];
    }

    public Node[] Nodes { get; }
    public Link[][] Links { get; }

    /// <summary>For each point of the hide, the nodes that carry it.</summary>
    public (int Node, float Share)[][] Shares { get; }

    /// <summary>Breadth first, which also gives linked nodes near numbers (Cuthill–McKee).</summary>
    private static List<int> Flood(int start, HashSet<int>[] links)
    {
        (List<int> found, HashSet<int> seen) = ([start], [start]);
        for (int i = 0; i < found.Count; i++)
            found.AddRange(links[found[i]].Where(seen.Add).ToArray());
        return found;
    }

    private static List<List<int>> Pieces(HashSet<int>[] links)
    {
        var (pieces, seen) = (new List<List<int>>(), new HashSet<int>());
        // The filter runs lazily, so it sees what earlier floods have added to seen, and each
        // piece is started once.
        foreach (int start in Enumerable.Range(0, links.Length).Where(start => !seen.Contains(start)))
        {
            pieces.Add(Flood(start, links));
            seen.UnionWith(pieces[^1]);
        }
        return pieces;
    }

    private float SpacingAt(int point) => spacing * float.Lerp(1, tendonSpacing, hide.Surface.Points[point].Tendon);

    /// <summary>Distances are measured over the surface (Dijkstra), so tendons that lie side by side stay apart.</summary>
    private int[] Patches(out List<int> seeds)
    {
        var patchOf = new int[hide.Count];
        float[] distances = [.. patchOf.Select(_ => float.PositiveInfinity)];
        var front = new PriorityQueue<int, float>();
        seeds = [];
        // This filter is lazy too, and sees the distances that earlier seeds have left. At a
        // spacing of 10, flesh 7 away from its seed stays in that patch, while pure tendon,
        // allowed only 6, starts its own. A seed has distance 0 and cannot be taken over, so no
        // patch is empty.
        foreach (int seed in Enumerable.Range(0, hide.Count).Where(point => distances[point] > SpacingAt(point)))
        {
            (patchOf[seed], distances[seed]) = (seeds.Count, 0);
            seeds.Add(seed);
            front.Enqueue(seed, 0);
            while (front.TryDequeue(out int point, out float distance))
                foreach (int next in hide.Neighbours[point])
                {
                    float farther = distance + Vector3.Distance(hide.Surface.At(point), hide.Surface.At(next));
                    // A later seed takes over points that lie nearer to it than to their former
                    // one.
                    if (farther >= distances[next] || farther > spacing)
                        continue;
                    (patchOf[next], distances[next]) = (patchOf[seed], farther);
                    front.Enqueue(next, farther);
                }
        }
        return patchOf;
    }

    private Node NodeOf(int seed, int[] points, IEnumerable<int> surroundings)
    {
        List<SurfacePoint> all = hide.Surface.Points;
        float area = points.Sum(point => hide.Areas[point]);
        Vector3 Mean(Func<SurfacePoint, Vector3> of) =>
            points.Aggregate(Vector3.Zero, (sum, point) => sum + of(all[point]) * hide.Areas[point]) / area;

        // The main axis of the summed fibres, by power iteration.
        Matrix4x4 grain = surroundings.Aggregate(default(Matrix4x4), (sum, point) => sum + hide.Grains[point]);
        // A start at right angles to the main axis would never turn towards it, hence the uneven
        // numbers.
        Vector3 fibre = new(0.31f, 0.43f, 0.85f);
        for (int round = 0; round < 24; round++)
            fibre = Vector3.TransformNormal(fibre, grain).Unit();
        // The small perpendicular decides the direction where the mean normal vanishes or runs
        // along the fibre.
        Vector3 through = (Mean(point => point.Normal).Across(fibre) + fibre.AnyPerpendicular() * 0.01f).Unit();
        return new Node(points, Mean(point => point.Position), fibre, Vector3.Cross(through, fibre), through,
            Math.Clamp(Mean(point => new Vector3(point.Tendon)).X, 0, 1), SpacingAt(seed));
    }

    /// <summary>The heads of a muscle are meshes of their own, and are grown together where they touch.</summary>
    private static void JoinPieces(Node[] nodes, HashSet<int>[] links)
    {
        // Found once, before links are added, so joining two heads does not change the pieces
        // still to be compared.
        List<List<int>> pieces = Pieces(links);
        foreach (List<int> piece in pieces)
            foreach (List<int> other in pieces.Where(other => other != piece))
                foreach (int own in piece)
                {
                    int nearest = other.MinBy(node => Vector3.DistanceSquared(nodes[node].Place, nodes[own].Place));
                    if (Vector3.Distance(nodes[nearest].Place, nodes[own].Place) > MathF.Max(nodes[own].Size, nodes[nearest].Size) * 0.8f)
                        continue;
                    links[own].Add(nearest);
                    links[nearest].Add(own);
                }
    }

    private void LinkThrough(List<int> seeds, int[] patchOf, HashSet<int>[] links)
    {
        var tree = new RayTree(hide.Surface);
        foreach ((int patch, int seed) in seeds.Index())
        {
            // Starting 0.3 below the surface keeps the ray from meeting the triangles it sets out
            // from.
            Vector3 inward = -hide.Surface.Points[seed].Normal.Unit(), start = hide.Surface.At(seed) + inward * 0.3f;
            float depth = tree.Cast(start, inward, Thickest);
            if (depth == Thickest || tree.Nearest(start + inward * depth, 0.5f) is not { Facet.Corners: var corners })
                continue;
            // The corners may lie in several patches, even in the one the ray came from; the
            // constructor drops such links of a node to itself.
            foreach (int opposite in (int[])[patchOf[corners.A], patchOf[corners.B], patchOf[corners.C]])
            {
                links[patch].Add(opposite);
                links[opposite].Add(patch);
            }
        }
    }

    /// <summary>
    /// Shorter links are stiffer: at a spacing of 10, two pure tendon nodes 5 apart get 7 * 2 = 14.
    /// The cap of 3 keeps very short links finite.
    /// </summary>
    private Link LinkOf(Node from, Node to, int number) => new(number, to.Place - from.Place,
        float.Lerp(1, TendonStiffness, (from.Tendon + to.Tendon) / 2) * MathF.Min(spacing / Vector3.Distance(from.Place, to.Place), 3));

    private (int Node, float Share)[] SharesOf(int point, IEnumerable<int> near)
    {
        (int Node, float Nearness)[] bells = [.. near.Select(node =>
            (node, -Vector3.DistanceSquared(Nodes[node].Place, hide.Surface.At(point)) / (Nodes[node].Size * Nodes[node].Size) * 1.3f))];
        // Measured against the nearest node, the greatest share is 1 - 0.02 = 0.98, so the sum
        // cannot be zero. Taking off 0.02 lets a share fade out instead of breaking off: for nodes
        // of size 10 at distances 0, 10 and 20 it leaves 0.98, 0.25 and nothing, which become
        // about 0.8 and 0.2.
        float nearest = bells.Max(bell => bell.Nearness);
        (int Node, float Share)[] shares =
            [.. bells.Select(bell => (bell.Node, Share: MathF.Exp(bell.Nearness - nearest) - 0.02f)).Where(each => each.Share > 0)];
        float sum = shares.Sum(each => each.Share);
        return Array.ConvertAll(shares, each => (each.Node, each.Share / sum));
    }
}
