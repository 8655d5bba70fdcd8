namespace Engine.Rendering;

/// <summary>A round spot of paint. It does not come through on the back of what is thin.</summary>
public readonly record struct Spot(Vector3 Place, Vector3 Normal, float Radius, Color Color);

/// <summary>
/// Paints spots onto a mesh with borders finer than its triangles. The mesh stays whole: the paint is a film of further triangles
/// just above it, halved along the border and cut there.
/// </summary>
public sealed class Painting
{
    /// <summary>As shares of the smallest radius: the longest edge along a border, and how far the film lies above the surface.</summary>
    private const float Fineness = 0.25f, Lift = 0.04f;

    /// <summary>The cosine beyond which a surface faces away from a spot.</summary>
    private const float Away = -0.2f;

    private readonly List<PackedVertex> vertices;
    private readonly List<int> triangles;
    private readonly float smallest;
    private Spot[] near = [];

    private Painting(Mesh mesh, float smallest) =>
        (vertices, triangles, this.smallest) = ([.. mesh.Vertices], [.. mesh.Triangles], smallest);

    public static Mesh Of(Mesh mesh, Spot[] spots)
    {
        var painting = new Painting(mesh, spots.Min(spot => spot.Radius));
        foreach (Spot[] same in spots.GroupBy(spot => spot.Color, (_, group) => group.ToArray()))
        {
            Bounds reach = same.Aggregate(Bounds.Empty, (box, spot) => box.Including(Bounds.Around(spot.Place, new(2 * spot.Radius))));
            for (int i = 0; i < mesh.Triangles.Length; i += 3)
            {
                var (a, b, c) =
                    (mesh.Vertices[mesh.Triangles[i]], mesh.Vertices[mesh.Triangles[i + 1]], mesh.Vertices[mesh.Triangles[i + 2]]);
                if (reach.Overlaps(Bounds.Empty.Including(a.Position).Including(b.Position).Including(c.Position)))
                    painting.Cover(same, a, b, c);
            }
        }
        return new Mesh(mesh.Name, [.. painting.vertices], [.. painting.triangles], null);
    }

    private static float Size(in PackedVertex a, in PackedVertex b, in PackedVertex c) => MathF.Max(
        Vector3.Distance(a.Position, b.Position),
            MathF.Max(Vector3.Distance(b.Position, c.Position), Vector3.Distance(c.Position, a.Position)));

    private void Cover(Spot[] spots, PackedVertex a, PackedVertex b, PackedVertex c)
    {
        float size = Size(a, b, c);
        near = Array.FindAll(spots, spot => Vector3.Distance(spot.Place, a.Position) < spot.Radius + 2 * size);
        if (near.Length > 0)
            Cover(a, b, c);
    }

    private void Cover(in PackedVertex a, in PackedVertex b, in PackedVertex c)
    {
        var depths = new Vector3(Depth(a), Depth(b), Depth(c));
        float size = Size(a, b, c);
        if (size > smallest * Fineness && Vector3.LessThanAny(Vector3.Abs(depths), new(size / 2)))
        {
            PackedVertex ab = PackedVertex.Between(a, b, default), bc = PackedVertex.Between(b, c, default);
            PackedVertex ca = PackedVertex.Between(c, a, default);
            Cover(a, ab, ca);
            Cover(ab, b, bc);
            Cover(ca, bc, c);
            Cover(ab, bc, ca);
        }
        else Clip([a, b, c], depths);
    }

    /// <summary>Keeps what lies within the border (Sutherland–Hodgman).</summary>
    private void Clip(ReadOnlySpan<PackedVertex> corners, Vector3 depths)
    {
        int first = vertices.Count;
        for (int i = 0; i < 3; i++)
        {
            int next = (i + 1) % 3;
            if (depths[i] > 0)
                Add(corners[i], corners[next], 0);
            if (depths[i] > 0 != depths[next] > 0)
                Add(corners[i], corners[next], depths[i] / (depths[i] - depths[next]));
        }
        for (int last = first + 2; last < vertices.Count; last++)
            triangles.AddRange(first, last - 1, last);
    }

    private void Add(in PackedVertex from, in PackedVertex to, float share)
    {
        Vector3 normal = Vector3.Lerp(from.Normal, to.Normal, share), place = Vector3.Lerp(from.Position, to.Position, share);
        vertices.Add(new PackedVertex(
            new Vertex(place + normal * (smallest * Lift), normal)
            {
                Occlusion = float.Lerp(from.Occlusion, to.Occlusion, share),
                Paint = near[0].Color,
            },
            Vector3.Lerp(from.Detail, to.Detail, share)));
    }

    /// <summary>How far within the paint a point lies; negative outside.</summary>
    private float Depth(in PackedVertex point)
    {
        (float deepest, Vector3 normal) = (float.NegativeInfinity, point.Normal);
        foreach (Spot spot in near)
            deepest = MathF.Max(deepest, MathF.Min(
                spot.Radius - Vector3.Distance(spot.Place, point.Position), (Vector3.Dot(spot.Normal, normal) - Away) * spot.Radius));
        return deepest;
    }
}
