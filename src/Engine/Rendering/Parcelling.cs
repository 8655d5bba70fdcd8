namespace Engine.Rendering;

/// <summary>
/// Cuts a mesh along the borders between its parcels, and points all faces of a parcel at one place of a map. A border is then an
/// edge of the mesh: sharp at any size, and a pick beside it never reads a mixed colour.
/// </summary>
public sealed class Parcelling
{
    /// <summary>A border that grazes a long edge would be chased for ever.</summary>
    private const int DeepestCut = 24;

    private const int Bisections = 6;

    /// <summary>In lengths of the finest edge: how far apart a long edge is searched for a parcel that neither end lies in.</summary>
    private const float ProbeSpacing = 3;

    private readonly Func<Vector3, Vector3, int> parcelAt;
    private readonly Func<int, Vector2> uvOf;
    private readonly float finest;
    private readonly List<(PackedVertex Vertex, int Parcel)> points = [];
    private readonly Dictionary<(int, int), int?> middles = [];
    private readonly Dictionary<(int, int), int> crossings = [];
    private readonly Dictionary<(int Point, int Parcel), int> copies = [];
    private readonly List<PackedVertex> vertices = [];
    private readonly List<int> triangles = [];

    private Parcelling(Func<Vector3, Vector3, int> parcelAt, Func<int, Vector2> uvOf, float finest) =>
        (this.parcelAt, this.uvOf, this.finest) = (parcelAt, uvOf, finest);

    /// <param name="parcelAt">The parcel of a place with its normal.</param>
    /// <param name="finest">No edge that a border crosses stays longer than this.</param>
    public static Mesh Of(Mesh mesh, string name, Func<Vector3, Vector3, int> parcelAt, Func<int, Vector2> uvOf, float finest)
    {
        var work = new Parcelling(parcelAt, uvOf, finest);
        foreach (PackedVertex vertex in mesh.Vertices)
            work.Add(vertex);
        for (int i = 0; i < mesh.Triangles.Length; i += 3)
            work.Refine(mesh.Triangles[i], mesh.Triangles[i + 1], mesh.Triangles[i + 2], 0);
        return new Mesh(name, [.. work.vertices], [.. work.triangles], mesh.Bounds);
    }

    private int Add(in PackedVertex vertex)
    {
        points.Add((vertex, parcelAt(vertex.Position, Vector3.Normalize(vertex.Normal))));
        return points.Count - 1;
    }

    /// <summary>Longest-edge bisection. Only the edge decides whether it is halved, so its two triangles agree.</summary>
    private void Refine(int a, int b, int c, int depth)
    {
        float Need(int from, int to) => MiddleOf(from, to) is null ? 0 : Length(from, to);
        (float ab, float bc, float ca) = depth < DeepestCut ? (Need(a, b), Need(b, c), Need(c, a)) : default;
        if (ab + bc + ca == 0)
        {
            Cut(a, b, c);
            return;
        }
        (a, b, c) = ab >= bc && ab >= ca ? (a, b, c) : bc >= ca ? (b, c, a) : (c, a, b);
        int middle = MiddleOf(a, b)!.Value;
        Refine(a, middle, c, depth + 1);
        Refine(middle, b, c, depth + 1);
    }

    private int? MiddleOf(int from, int to)
    {
        (from, to) = (Math.Min(from, to), Math.Max(from, to));
        if (Length(from, to) <= finest)
            return null;
        if (!middles.TryGetValue((from, to), out int? middle))
            middles[(from, to)] = middle =
                MeetsBorder(from, to) ? Add(PackedVertex.Between(points[from].Vertex, points[to].Vertex, default)) : null;
        return middle;
    }

    private bool MeetsBorder(int from, int to)
    {
        int parcel = points[from].Parcel, stretches = 1 + (int)(Length(from, to) / (finest * ProbeSpacing));
        return parcel != points[to].Parcel
            || Enumerable.Range(1, stretches - 1).Any(probe => ParcelAlong(from, to, (float)probe / stretches) != parcel);
    }

    private void Cut(int a, int b, int c)
    {
        (int ofA, int ofB, int ofC) = (points[a].Parcel, points[b].Parcel, points[c].Parcel);
        if (ofA == ofB && ofB == ofC)
            AddFan(ofA, a, b, c);
        else if (ofB == ofC)
        {
            AddFan(ofA, a, Crossing(a, b), Crossing(c, a));
            AddFan(ofB, Crossing(a, b), b, c, Crossing(c, a));
        }
        else if (ofA == ofB || ofA == ofC)
            Cut(b, c, a);
        else
        {
            // Three parcels meet; the first takes the speck between them.
            AddFan(ofA, Crossing(c, a), a, Crossing(a, b), Crossing(b, c));
            AddFan(ofB, b, Crossing(b, c), Crossing(a, b));
            AddFan(ofC, c, Crossing(c, a), Crossing(b, c));
        }
    }

    private int Crossing(int from, int to)
    {
        (from, to) = (Math.Min(from, to), Math.Max(from, to));
        if (crossings.TryGetValue((from, to), out int known))
            return known;
        float share = 0.5f;
        for (int round = 2; round <= Bisections; round++)
            share += (ParcelAlong(from, to, share) == points[from].Parcel ? 1f : -1f) / (1 << round);
        (PackedVertex start, PackedVertex end) = (points[from].Vertex, points[to].Vertex);
        points.Add((PackedVertex.Between(start, end, (end.Position - start.Position) * (share - 0.5f)), points[from].Parcel));
        return crossings[(from, to)] = points.Count - 1;
    }

    private void AddFan(int parcel, params ReadOnlySpan<int> corners)
    {
        for (int i = 2; i < corners.Length; i++)
            triangles.AddRange(CopyOf(corners[0], parcel), CopyOf(corners[i - 1], parcel), CopyOf(corners[i], parcel));
    }

    private int CopyOf(int point, int parcel)
    {
        if (copies.TryAdd((point, parcel), vertices.Count))
            vertices.Add(new PackedVertex(points[point].Vertex, uvOf(parcel)));
        return copies[(point, parcel)];
    }

    private int ParcelAlong(int from, int to, float share)
    {
        (PackedVertex start, PackedVertex end) = (points[from].Vertex, points[to].Vertex);
        return parcelAt(Vector3.Lerp(start.Position, end.Position, share),
            Vector3.Normalize(Vector3.Lerp(start.Normal, end.Normal, share)));
    }

    private float Length(int from, int to) => Vector3.Distance(points[from].Vertex.Position, points[to].Vertex.Position);
}
