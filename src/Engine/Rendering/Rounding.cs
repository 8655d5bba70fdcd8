namespace Engine.Rendering;

/// <summary>
/// Bends a mesh to the curves that its normals promise (point-normal triangles): every edge that stands too far from its curve
/// is halved and its middle put on the curve. What is flat stays as it is, and sharp edges stay sharp and closed, but follow a
/// curve of their own.
/// </summary>
public sealed class Rounding
{
    private const int Rounds = 3;

    /// <summary>How many times as far as a face a sharp edge may move: the rim of a sheet bends within the sheet.</summary>
    private const float RoomOfCreases = 3;

    private readonly List<PackedVertex> vertices;
    private readonly Dictionary<(Vector3, Vector3), Vector3> bulges = [];
    private readonly Dictionary<(int, int), int> middles = [];

    private Rounding(Mesh mesh) => vertices = [.. mesh.Vertices];

    /// <summary>No edge is moved by less than <paramref name="tolerance"/>, nor at first by more than <paramref name="most"/>.</summary>
    public static Mesh Of(Mesh mesh, float tolerance, float most)
    {
        var rounding = new Rounding(mesh);
        int[] triangles = mesh.Triangles.ToArray();
        rounding.BluntCorners(triangles, most * RoomOfCreases);
        for (int round = 0; round < Rounds; round++)
        {
            rounding.FindBulges(triangles, tolerance, most);
            triangles = rounding.Split(triangles);

            // Half an edge stands a quarter as far from its curve.
            most /= 4;
        }
        return new Mesh(mesh.Name, [.. rounding.vertices], triangles, null);
    }

    private void BluntCorners(int[] triangles, float farthest)
    {
        var blunted = new CreaseLines(vertices, triangles).Blunted(farthest).ToDictionary(corner => corner.Corner, corner => corner.Place);
        for (int i = 0; i < vertices.Count && blunted.Count > 0; i++)
            if (blunted.TryGetValue(vertices[i].Position, out Vector3 place))
                vertices[i] = new PackedVertex(vertices[i], place);
    }

    /// <summary>Edges are known by their places, so that the two sides of a crease, which share no vertices, bend alike.</summary>
    private void FindBulges(int[] triangles, float tolerance, float most)
    {
        bulges.Clear();
        middles.Clear();
        var creases = new CreaseLines(vertices, triangles);
        for (int i = 0; i < triangles.Length; i++)
        {
            PackedVertex from = vertices[triangles[i]], to = vertices[triangles[i % 3 == 2 ? i - 2 : i + 1]];
            Vector3 edge = to.Position - from.Position;
            Vector3 bulge = (Vector3.Dot(edge, to.Normal) * to.Normal - Vector3.Dot(edge, from.Normal) * from.Normal) / 8;
            float room = most;
            if (creases.BulgeOf(from.Position, to.Position) is { } bend)
                (bulge, room) = (bend, most * RoomOfCreases);
            float height = bulge.Length();
            bulge *= MathF.Min(1, room / height);
            if (height > tolerance && bulge.Length() > bulges.GetValueOrDefault((from.Position, to.Position)).Length())
                bulges[(from.Position, to.Position)] = bulges[(to.Position, from.Position)] = bulge;
        }
    }

    private int[] Split(int[] triangles)
    {
        var split = new List<int>(triangles.Length * 2);
        for (int i = 0; i < triangles.Length; i += 3)
            Split(split, triangles[i], triangles[i + 1], triangles[i + 2]);
        return [.. split];
    }

    private void Split(List<int> split, int a, int b, int c)
    {
        switch (MiddleOf(a, b), MiddleOf(b, c), MiddleOf(c, a))
        {
            case (null, null, null):
                split.AddRange(a, b, c);
                break;
            case (int ab, int bc, int ca):
                split.AddRange(a, ab, ca, ab, b, bc, ca, bc, c, ab, bc, ca);
                break;
            case (int ab, null, null):
                split.AddRange(a, ab, c, ab, b, c);
                break;
            case (int ab, int bc, null) when Length(a, bc) < Length(ab, c):
                split.AddRange(ab, b, bc, a, ab, bc, a, bc, c);
                break;
            case (int ab, int bc, null):
                split.AddRange(ab, b, bc, a, ab, c, ab, bc, c);
                break;
            default:
                // Turned until it is one of the cases above.
                Split(split, b, c, a);
                break;
        }
    }

    private int? MiddleOf(int from, int to)
    {
        if (middles.TryGetValue((from, to), out int middle))
            return middle;
        if (!bulges.TryGetValue((vertices[from].Position, vertices[to].Position), out Vector3 bulge))
            return null;
        vertices.Add(PackedVertex.Between(vertices[from], vertices[to], bulge));
        return middles[(from, to)] = middles[(to, from)] = vertices.Count - 1;
    }

    private float Length(int from, int to) => Vector3.Distance(vertices[from].Position, vertices[to].Position);
}
