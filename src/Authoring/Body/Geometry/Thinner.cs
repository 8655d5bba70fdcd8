namespace Authoring.Body.Geometry;

/// <summary>How many millimetres a surface may stray outward and inward at a spot. With none it stays as it is.</summary>
public readonly record struct Leeway(float Out, float In);

/// <summary>
/// Leaves out the points of a finished surface that those around them can stand in for, in place and in all that is drawn from
/// them. Unlike <see cref="Simplifier"/> it moves no point, and it goes by a bound on the fault instead of a count.
/// </summary>
public sealed class Thinner
{
    private const float NormalLeeway = 0.35f, FibreLeeway = 0.5f, ShadowLeeway = 0.27f, ToneLeeway = 0.1f, PaintLeeway = 0.05f;

    /// <summary>A triangle may turn as far as this cosine, and get as slender as this area for the squares of two of its sides.</summary>
    private const float SteepestTurn = 0.6f, Slenderest = 0.015f;

    private readonly Surface surface;
    private readonly Triangle[] triangles;

    /// <summary>Along a crease several points lie in one place. Such a site goes by the first of them, and is left out as a whole.</summary>
    private readonly int[] siteOf;

    private readonly List<int>[] fans;
    private readonly Leeway[] leeways;

    /// <summary>For each triangle the spots of the original that it stands for. Faults are measured there, so they never add up.</summary>
    private readonly List<Witness>[] witnesses;

    private readonly PriorityQueue<(int Site, int Target, int Version), (float Fault, int Site)> queue = new();
    private readonly int[] versions;

    private Thinner(Surface surface, Func<SurfacePoint, Leeway> leeway)
    {
        this.surface = surface;
        triangles = [.. surface.Triangles];
        siteOf = surface.Sites();
        fans = [.. siteOf.Select(_ => new List<int>())];
        for (int i = 0; i < triangles.Length; i++)
            for (int corner = 0; corner < 3; corner++)
                fans[siteOf[triangles[i][corner]]].Add(i);
        leeways = [.. surface.Points.Select(leeway)];
        witnesses = [.. triangles.Select(triangle => Within(triangle, new Vector2(1f / 3))).Select(spot => new List<Witness> { new(spot, leeway(spot)) })];
        versions = new int[siteOf.Length];
    }

    public static Surface Thin(Surface surface, Func<SurfacePoint, Leeway> leeway)
    {
        var thinner = new Thinner(surface, leeway);
        for (int site = 0; site < surface.Points.Count; site++)
            thinner.Offer(site);
        while (thinner.queue.TryDequeue(out (int Site, int Target, int Version) offer, out _))
            if (offer.Version == thinner.versions[offer.Site] && thinner.Plan(offer.Site, offer.Target) is { } patch)
                thinner.LeaveOut(offer.Site, offer.Target, patch);
        return surface.Subset(thinner.fans.SelectMany(fan => fan).Distinct().Order().Select(index => thinner.triangles[index]));
    }

    /// <summary>Queues a site with the neighbour that stands in for it best, if any is good enough.</summary>
    private void Offer(int site)
    {
        versions[site]++;
        if (leeways[site] == default || !IsSurrounded(site))
            return;
        (float least, int best) = (1, -1);
        foreach (int target in Neighbours(site))
            if (Plan(site, target) is { } patch && Fault(site, patch, least) is var fault && fault < least)
                (least, best) = (fault, target);
        if (best >= 0)
            queue.Enqueue((site, best, versions[site]), (least, site));
    }

    private void LeaveOut(int site, int target, List<Replacement> patch)
    {
        int[] neighbours = [.. Neighbours(site)];
        var handedOn = Witnesses(site).Select(witness => (witness, Nearest(witness, patch, out _).Index)).ToList();
        foreach (int index in fans[site])
            witnesses[index].Clear();
        foreach ((Witness witness, int index) in handedOn)
            witnesses[index].Add(witness);

        foreach (int gone in fans[site].Except(patch.Select(replacement => replacement.Index)))
            foreach (int neighbour in neighbours)
                fans[neighbour].Remove(gone);
        foreach (Replacement replacement in patch)
        {
            triangles[replacement.Index] = replacement.Triangle;
            fans[target].Add(replacement.Index);
        }
        fans[site].Clear();
        Array.ForEach(neighbours, Offer);
    }

    /// <summary>The triangles that remain when a site slides into a neighbour; null if that would tear, pinch or fold the surface.</summary>
    private List<Replacement>? Plan(int site, int target)
    {
        Triangle[] along = [.. fans[site].Select(index => StartingAt(site, index)).Where(t => siteOf[t.B] == target || siteOf[t.C] == target)];
        if (along.Length != 2 || fans[site].Count + fans[target].Count < 8 || Neighbours(site).Intersect(Neighbours(target)).Count() != 2)
            return null;
        int End(Triangle triangle) => siteOf[triangle.B] == target ? triangle.B : triangle.C;
        if (along[0].A == along[1].A && End(along[0]) != End(along[1]))
            return null;

        var patch = new List<Replacement>();
        foreach (int index in fans[site])
        {
            Triangle before = StartingAt(site, index);
            if (along.Contains(before))
                continue;

            // A point of a crease can only slide along it, where each side has a point to slide into.
            if (before.A != along[0].A && before.A != along[1].A)
                return null;
            Triangle after = before with { A = End(along[before.A == along[0].A ? 0 : 1]) };
            if (Vector3.Dot(surface.AreaNormal(before).Unit(), surface.AreaNormal(after).Unit()) < SteepestTurn
                || Fullness(after) < MathF.Min(Slenderest, Fullness(before)))
                return null;
            patch.Add(new Replacement(index, after, before.A));
        }
        return along.All(triangle => patch.Exists(replacement => replacement.Side == triangle.A)) ? patch : null;
    }

    /// <summary>The worst fault, as a share of what is allowed. The search ends at one that reaches <paramref name="enough"/>.</summary>
    private float Fault(int site, List<Replacement> patch, float enough)
    {
        float worst = 0;
        foreach (Witness witness in Witnesses(site))
        {
            Nearest(witness, patch, out SurfacePoint standIn);
            worst = MathF.Max(worst, Difference(witness.Spot, standIn, witness.Leeway));
            if (worst >= enough)
                break;
        }
        return worst;
    }

    private static float Difference(SurfacePoint spot, SurfacePoint standIn, Leeway leeway)
    {
        Vector3 stray = standIn.Position - spot.Position;
        ReadOnlySpan<float> faults =
        [
            stray.Length() / ((Vector3.Dot(stray, spot.Normal) < 0 ? leeway.In : leeway.Out) + 1e-6f),

            // Mixed normals shorten where a curve is cut off, which keeps a tube round however thin it is.
            Vector3.Distance(spot.Normal, standIn.Normal) / NormalLeeway,
            Vector3.Distance(spot.Fibre, standIn.Fibre) / FibreLeeway,
            MathF.Abs(spot.Shadow - standIn.Shadow) / ShadowLeeway,
            MathF.Abs(spot.Tendon - standIn.Tendon) / ToneLeeway,
            Vector4.Distance(spot.Paint * spot.Paint.W, standIn.Paint * standIn.Paint.W) / PaintLeeway,
        ];
        float worst = 0;
        foreach (float fault in faults)
            worst = MathF.Max(worst, fault);
        return worst;
    }

    private IEnumerable<Witness> Witnesses(int site)
    {
        foreach (int point in fans[site].Select(index => StartingAt(site, index).A).Distinct())
            yield return new Witness(surface.Points[point], leeways[point], point);
        foreach (int index in fans[site])
            foreach (Witness witness in witnesses[index])
                yield return witness with { Side = StartingAt(site, index).A };
    }

    private Replacement Nearest(Witness witness, List<Replacement> patch, out SurfacePoint standIn)
    {
        (float least, Replacement nearest, Vector2 where) = (float.MaxValue, default, default);
        foreach (Replacement replacement in patch)
        {
            if (replacement.Side != witness.Side)
                continue;
            var facet = new Facet(surface, replacement.Triangle);
            Vector2 shares = facet.SharesNearest(witness.Spot.Position);
            float distance = Vector3.DistanceSquared(facet.At(shares), witness.Spot.Position);
            if (distance < least)
                (least, nearest, where) = (distance, replacement, shares);
        }
        standIn = Within(nearest.Triangle, where);
        return nearest;
    }

    private SurfacePoint Within(Triangle triangle, Vector2 shares) => SurfacePoint.Lerp(
        surface.Points[triangle.A],
        SurfacePoint.Lerp(surface.Points[triangle.B], surface.Points[triangle.C], shares.Y / (shares.X + shares.Y + 1e-12f)),
        shares.X + shares.Y);

    /// <summary>Whether the triangles at a site close into a ring. The rim of an open surface is kept.</summary>
    private bool IsSurrounded(int site) => Neighbours(site).ToHashSet() is var ring && ring.Count == fans[site].Count && !ring.Contains(site)
        && ring.SetEquals(fans[site].Select(index => siteOf[StartingAt(site, index).C]));

    private IEnumerable<int> Neighbours(int site) => fans[site].Select(index => siteOf[StartingAt(site, index).B]);

    private Triangle StartingAt(int site, int index)
    {
        (int a, int b, int c) = triangles[index];
        return siteOf[a] == site ? new(a, b, c) : siteOf[b] == site ? new(b, c, a) : new(c, a, b);
    }

    private float Fullness(Triangle triangle) => surface.AreaNormal(triangle).Length()
        / (Vector3.DistanceSquared(surface.At(triangle.A), surface.At(triangle.B)) + Vector3.DistanceSquared(surface.At(triangle.A), surface.At(triangle.C)));

    /// <summary><c>Side</c> is the point of the site that the triangle had, which tells the sides of a crease apart.</summary>
    private readonly record struct Replacement(int Index, Triangle Triangle, int Side);

    private readonly record struct Witness(SurfacePoint Spot, Leeway Leeway, int Side = 0);
}
