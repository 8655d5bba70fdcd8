/*
 * Finds contact by testing whether edges of the structure's triangles pass through a neighbour's
 * triangles. The constructor gathers those edges in world space, and IsWith runs each neighbour's
 * faces against them. Edges and answers are kept, so an instance holds only while nothing moves.
 */
namespace Drive;

/// <summary>Tells which neighbours a structure is fixed to: its end is sunk in them, so that its surface passes through theirs.</summary>
internal sealed class Touch
{
    private readonly Dictionary<Renderer, bool> known = [];
    private readonly (Vector3 From, Vector3 To, Bounds Box)[] edges;
    private readonly Bounds around;

    public Touch(List<Renderer> parts)
    {
        edges = [.. parts.SelectMany(Triangles).SelectMany(corners => new[] { (corners.A, corners.B), (corners.B, corners.C), (corners.C, corners.A) })
            .Distinct().Select(edge => (edge.Item1, edge.Item2, Bounds.Empty.Including(edge.Item1).Including(edge.Item2)))];
        around = edges.Aggregate(Bounds.Empty, (box, edge) => box.Including(edge.Box));
    }

    public bool IsWith(Renderer other)
    {
        // The boxes are compared first, because the search behind them pairs every face with every
        // edge.
        if (!known.TryGetValue(other, out bool answer)) known[other] = answer = other.Bounds.Overlaps(around) && Triangles(other).Any(IsPierced);
        return answer;
    }

    private bool IsPierced((Vector3 A, Vector3 B, Vector3 C) face)
    {
        var box = Bounds.Empty.Including(face.A).Including(face.B).Including(face.C);
        return box.Overlaps(around) && Array.Exists(edges, edge => box.Overlaps(edge.Box) && Passes(edge.From, edge.To, face));
    }

    private static bool Passes(Vector3 from, Vector3 to, (Vector3 A, Vector3 B, Vector3 C) face)
    {
        float Side(Vector3 a, Vector3 b, Vector3 c, Vector3 place) => Vector3.Dot(Vector3.Cross(b - a, c - a), place - a);
        // The signs tell on which side of the face's plane each end lies. An end in the plane
        // gives zero, so mere touching does not count.
        if (Side(face.A, face.B, face.C, from) * Side(face.A, face.B, face.C, to) >= 0) return false;
        var (ab, bc, ca) = (Side(from, to, face.A, face.B), Side(from, to, face.B, face.C), Side(from, to, face.C, face.A));
        // The line runs inside the face when all three signs agree; which sign depends on the
        // winding. For the face (0,0,0), (1,0,0), (0,1,0) and an edge from (0.2,0.2,-1) to
        // (0.2,0.2,1) they are 0.4, 1.2 and 0.4: pierced.
        return ab > 0 && bc > 0 && ca > 0 || ab < 0 && bc < 0 && ca < 0;
    }

    private static IEnumerable<(Vector3 A, Vector3 B, Vector3 C)> Triangles(Renderer part)
    {
        var (mesh, matrix) = (part.Mesh!, part.Object.WorldMatrix);
        var places = Array.ConvertAll(mesh.Vertices.ToArray(), vertex => Vector3.Transform(vertex.Position, matrix));
        for (int i = 0; i < mesh.TriangleCount * 3; i += 3)
            yield return (places[mesh.Triangles[i]], places[mesh.Triangles[i + 1]], places[mesh.Triangles[i + 2]]);
    }
}
