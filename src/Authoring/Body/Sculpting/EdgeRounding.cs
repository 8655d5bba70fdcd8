namespace Authoring.Body.Sculpting;

/// <summary>
/// Rounds the edges of a cast as its form does. Where an edge is rounded off within less than a triangle it is taken for a sharp crease, and
/// triangles reach round it: from near they are seen as teeth, in the outline as in the shading. Rows of new points along the edge follow it instead.
/// </summary>
public sealed class EdgeRounding
{
    /// <summary>Points whose normals have a cosine below this lie on two sides of an edge; above the other, on one face.</summary>
    private const float OtherSide = 0.86f, SameFace = 0.98f;

    /// <summary>Facets whose cosine with the mean around a point is below this make it part of an edge.</summary>
    private const float Bent = 0.9f;

    /// <summary>As a share of the points: a cast with more of them on edges is all lumps.</summary>
    private const float MostEdges = 0.8f;

    /// <summary>A face is shaded well where the normal halfway between two points keeps this cosine to the true one.</summary>
    private const float WellShaded = 0.99f;

    /// <summary>As a share of the cast's size: what is shorter is too small to be seen.</summary>
    private const float Finest = 1 / 400f;

    /// <summary>The teeth of a cast with more triangles are too small to be seen.</summary>
    private const int FineEnough = 12000;

    /// <summary>In millimetres: how far a point on a crease may stand above its form or below it. What was cut off by the leaf's limits lies deeper.</summary>
    private const float Above = 0.3f, Below = 0.08f;

    /// <summary>In millimetres: nearer places can't be told apart reliably.</summary>
    private const float LeastProbe = 0.03f;

    /// <summary>What is left of a cast's faults must be less than this share, or else it stays as it is.</summary>
    private const float Worthwhile = 0.8f;

    private const int Rounds = 3, Halvings = 3, Relaxings = 10;

    private readonly Surface surface;
    private readonly Form form;
    private readonly List<bool> isOnEdge;
    private readonly float finest, probe;

    private EdgeRounding(Surface surface, Form form, IEnumerable<bool> isOnEdge)
    {
        (this.surface, this.form, this.isOnEdge) = (surface, form, [.. isOnEdge]);
        finest = surface.Extent().Size.Length() * Finest;
        probe = MathF.Max(LeastProbe, finest / 2);
    }

    /// <summary>The cast itself where it is as true to its form: thin sheets with sharp edges are.</summary>
    /// <param name="cell">Of the grid on which it was cast.</param>
    public static Surface Of(Surface cast, Form form, float cell)
    {
        int[] sites = cast.Sites();
        HashSet<int> creases = [.. sites.Where((site, point) => site != point)];
        float below = Below;

        // One that is shaded as smooth has no creases, but may have edges all the same. The grid has cut them off.
        if (creases.Count == 0)
            (creases, below) = ([.. cast.Bends(Bent).Index().Where(point => point.Item).Select(point => point.Index)], cell / 2);
        if (creases.Count == 0 || creases.Count > cast.Points.Count * MostEdges || cast.Triangles.Count > FineEnough)
            return cast;
        var whole = new Surface();
        whole.Points.AddRange(cast.Points);
        whole.Triangles.AddRange(cast.Triangles.Select(triangle => new Triangle(sites[triangle.A], sites[triangle.B], sites[triangle.C]))
            .Where(triangle => triangle.A != triangle.B && triangle.B != triangle.C && triangle.C != triangle.A));
        HashSet<int> edge = [.. whole.Triangles.Where(triangle => creases.Contains(triangle.A) || creases.Contains(triangle.B) || creases.Contains(triangle.C))
            .SelectMany(triangle => (int[])[triangle.A, triangle.B, triangle.C])];
        edge.RemoveWhere(point => form.Distance(whole.At(point)) is var height && (height < -below || height > Above));

        float fault = new EdgeRounding(cast, form, sites.Select(edge.Contains)).Fault();
        var rounding = new EdgeRounding(whole, form, Enumerable.Range(0, sites.Length).Select(edge.Contains));
        return rounding.Follow(fault) < Worthwhile * fault ? whole.Subset(whole.Triangles) : cast;
    }

    /// <summary>How much of the surface along the edges faces, or is shaded as if it faced, another way than its form.</summary>
    private float Fault()
    {
        float fault = 0;
        foreach (Triangle triangle in surface.Triangles.Where(triangle => isOnEdge[triangle.A] || isOnEdge[triangle.B] || isOnEdge[triangle.C]))
        {
            Vector3 facet = surface.AreaNormal(triangle), slope = Slope(surface.Centre(triangle)).Unit();
            fault += facet.Length() * (2 - Vector3.Dot(slope, Shaded(triangle)) - Vector3.Dot(slope, facet.Unit()));
        }
        return fault;
    }

    private Vector3 Shaded(Triangle triangle) =>
        (surface.Points[triangle.A].Normal + surface.Points[triangle.B].Normal + surface.Points[triangle.C].Normal).Unit();

    /// <summary>
    /// Returns what is left of the fault, or of it after the first new points where these are already worth it. One that they don't lessen is no
    /// matter of rounding.
    /// </summary>
    private float Follow(float fault)
    {
        PlaceFrom(0);
        Untangle();
        float left = fault;
        for (int round = 0, known = 0; round < Rounds && left <= fault; round++)
        {
            int settled = known;
            known = surface.Points.Count;
            var splitter = new EdgeSplitter(surface);
            foreach (Triangle triangle in surface.Triangles)
                for (int corner = 0; corner < 3; corner++)
                    if ((triangle[corner], triangle[(corner + 1) % 3]) is var (a, b) && a < b && b >= settled && Turning(a, b) is { } share)
                        splitter.Mark(a, b, share);
            splitter.Split();
            isOnEdge.AddRange(Enumerable.Repeat(true, surface.Points.Count - known));
            PlaceFrom(known);
            Untangle();
            if (round == 0 || round == Rounds - 1 && left >= Worthwhile * fault)
                left = Fault();
        }
        return left;
    }

    private void PlaceFrom(int first)
    {
        for (int i = first; i < surface.Points.Count; i++)
            if (isOnEdge[i])
                Place(i, surface.At(i));
    }

    /// <summary>Lays a point on to the form by Newton's method, and has it face as the form does.</summary>
    private void Place(int index, Vector3 place)
    {
        const int Steps = 2;
        const float Flattest = 0.5f;
        Vector3 slope = default;
        float distance = float.PositiveInfinity;
        for (int step = 0; step < Steps && MathF.Abs(distance) > probe / 2; step++)
        {
            slope = form.Slope(place, probe, out distance);
            place -= slope * (distance / MathF.Max(slope.LengthSquared(), Flattest));
        }
        ref SurfacePoint point = ref surface.PointSpan[index];
        (point.Position, point.Normal) = (place, slope.Unit());
    }

    /// <summary>Where on the way from one point to another the form turns from the side of the one to that of the other, if a point is missing there.</summary>
    private float? Turning(int a, int b)
    {
        (SurfacePoint from, SurfacePoint to) = (surface.Points[a], surface.Points[b]);
        float likeness = Vector3.Dot(from.Normal, to.Normal);
        if (!isOnEdge[a] && !isOnEdge[b] || likeness > SameFace || Vector3.Distance(from.Position, to.Position) < finest)
            return null;
        Vector3 between = (from.Normal + to.Normal) / 2, turn = from.Normal - to.Normal;
        if (likeness > OtherSide && Vector3.Dot(Slope((from.Position + to.Position) / 2).Unit(), between.Unit()) > WellShaded)
            return null;
        (float near, float far) = (0, 1);
        for (int i = 0; i < Halvings; i++)
        {
            float middle = (near + far) / 2;
            if (Vector3.Dot(Slope(Vector3.Lerp(from.Position, to.Position, middle)).Unit() - between, turn) > 0)
                near = middle;
            else
                far = middle;
        }
        return Math.Clamp(near, 0.12f, 0.88f);
    }

    /// <summary>Where triangles have turned over, their points move toward the middle of those around them.</summary>
    private void Untangle()
    {
        const float TurnedOver = 0.3f, Pull = 0.7f;
        for (int turn = 0; turn < Relaxings; turn++)
        {
            var tangled = new Dictionary<int, (Vector3 Sum, int Count)>();
            foreach (Triangle triangle in surface.Triangles)
                if (Vector3.Dot(surface.AreaNormal(triangle).Unit(), Shaded(triangle)) < TurnedOver)
                    for (int corner = 0; corner < 3; corner++)
                        if (isOnEdge[triangle[corner]])
                            tangled[triangle[corner]] = default;
            if (tangled.Count == 0)
                return;
            foreach (Triangle triangle in surface.Triangles)
                for (int corner = 0; corner < 3; corner++)
                    if (tangled.TryGetValue(triangle[corner], out (Vector3 Sum, int Count) known))
                        tangled[triangle[corner]] = (known.Sum + surface.At(triangle[(corner + 1) % 3]) + surface.At(triangle[(corner + 2) % 3]), known.Count + 2);
            foreach ((int point, (Vector3 sum, int count)) in tangled)
                Place(point, Vector3.Lerp(surface.At(point), sum / count, Pull));
        }
    }

    /// <summary>As closely as the cast is looked at.</summary>
    private Vector3 Slope(Vector3 point) => form.Slope(point, probe, out _);
}
