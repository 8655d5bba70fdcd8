namespace Engine.Rendering;

/// <summary>
/// The sharp edges of a mesh, such as the rim of a thin sheet. The normals beside them say how the faces bend, but not which line the edge
/// itself takes: that is read from its course.
/// </summary>
internal sealed class CreaseLines
{
    /// <summary>The cosine between the normals of two faces from which on an edge counts as sharp; and that of the sharpest turn that is no corner.</summary>
    private const float Sharp = 0.75f, Corner = 0.45f;

    /// <summary>The same cosine where the two faces of a thin sheet meet.</summary>
    private const float Opposite = -0.5f;

    /// <summary>A long stretch beside a short one bends only near it: over so many times the length of that.</summary>
    private const float Influence = 2;

    /// <summary>As a share of the height of the triangle there: how far an edge may bend into it.</summary>
    private const float Inward = 0.35f;

    private readonly Dictionary<Vector3, List<Vector3>> neighbours = [];

    private readonly HashSet<Vector3> thin = [];

    /// <summary>For each stretch of a crease, toward the smaller of its triangles: as far as it may bend that way.</summary>
    private readonly Dictionary<(Vector3, Vector3), Vector3> room = [];

    public CreaseLines(IReadOnlyList<PackedVertex> vertices, int[] triangles)
    {
        HashSet<Vector3> creased = PlacesOnCreases(vertices);
        if (creased.Count == 0)
            return;
        var sides = new Dictionary<(Vector3, Vector3), (Vector3 From, Vector3 To, Vector3 Height)>();
        for (int i = 0; i < triangles.Length; i++)
        {
            int first = i - i % 3;
            PackedVertex from = vertices[triangles[i]], to = vertices[triangles[first + (i + 1) % 3]];
            if (from.Position == to.Position || !creased.Contains(from.Position) || !creased.Contains(to.Position))
                continue;
            Vector3 edge = to.Position - from.Position, beside = vertices[triangles[first + (i + 2) % 3]].Position - from.Position;
            Vector3 height = beside - edge * (Vector3.Dot(beside, edge) / MathF.Max(edge.LengthSquared(), 1e-12f));
            sides[(from.Position, to.Position)] = (from.Normal, to.Normal, height);
            if (sides.TryGetValue((to.Position, from.Position), out var other)
                && Vector3.Dot(from.Normal, other.To) < Sharp && Vector3.Dot(to.Normal, other.From) < Sharp)
                Add(from.Position, to.Position, height.LengthSquared() < other.Height.LengthSquared() ? height : other.Height);
        }
    }

    /// <summary>How far the middle of a stretch stands from the line that the crease takes there; null off the creases.</summary>
    public Vector3? BulgeOf(Vector3 from, Vector3 to)
    {
        if (!room.TryGetValue((from, to), out Vector3 height))
            return null;
        Vector3 bulge = (Leaving(from, to) + Leaving(to, from)) / 8;
        float depth = Vector3.Dot(bulge, height) / MathF.Max(height.LengthSquared(), 1e-12f);
        return bulge * MathF.Min(1, Inward / MathF.Max(depth, 1e-6f));
    }

    /// <summary>The corners of thin sheets, with the places to which they draw back by so much at most: else a sheet looks cut with scissors.</summary>
    public IEnumerable<(Vector3 Corner, Vector3 Place)> Blunted(float farthest)
    {
        foreach (Vector3 corner in thin)
        {
            if (!neighbours.TryGetValue(corner, out List<Vector3>? ends) || ends.Count != 2)
                continue;
            (Vector3 shorter, Vector3 longer) = (ends[0] - corner, ends[1] - corner);
            if (shorter.LengthSquared() > longer.LengthSquared())
                (shorter, longer) = (longer, shorter);
            (float least, float most) = (shorter.Length(), longer.Length());
            if (Vector3.Dot(shorter, longer) > -Corner * least * most)
                yield return (corner, corner + longer / most * MathF.Min(farthest, MathF.Min(least, most / 2)));
        }
    }

    private HashSet<Vector3> PlacesOnCreases(IReadOnlyList<PackedVertex> vertices)
    {
        var normals = new Dictionary<Vector3, Vector3>(vertices.Count);
        HashSet<Vector3> creased = [];
        foreach (PackedVertex vertex in vertices)
        {
            if (normals.TryAdd(vertex.Position, vertex.Normal) || Vector3.Dot(normals[vertex.Position], vertex.Normal) is var likeness && likeness > Sharp)
                continue;
            creased.Add(vertex.Position);
            if (likeness < Opposite)
                thin.Add(vertex.Position);
        }
        return creased;
    }

    private void Add(Vector3 from, Vector3 to, Vector3 height)
    {
        if (room.TryAdd((from, to), height) && room.TryAdd((to, from), height))
        {
            (neighbours.TryGetValue(from, out List<Vector3>? ends) ? ends : neighbours[from] = []).Add(to);
            (neighbours.TryGetValue(to, out ends) ? ends : neighbours[to] = []).Add(from);
        }
    }

    /// <summary>The way in which the crease leaves a place toward the next, less the straight way there. At a corner or a fork it is straight.</summary>
    private Vector3 Leaving(Vector3 place, Vector3 next)
    {
        List<Vector3> ends = neighbours[place];
        if (ends.Count != 2)
            return default;
        Vector3 onward = next - place, arriving = place - (ends[0] == next ? ends[1] : ends[0]);
        (float ahead, float behind) = (onward.Length(), arriving.Length());
        (onward, arriving) = (onward / ahead, arriving / behind);
        return Vector3.Dot(onward, arriving) < Corner ? default
            : (Vector3.Normalize(onward / ahead + arriving / behind) - onward) * MathF.Min(ahead, Influence * behind);
    }
}
