namespace Drive;

/// <summary>Tells which neighbours lie against a structure: those it may be fixed to.</summary>
internal sealed class Touch
{
    // In the body's units, a bit over a millimetre: meshes from afar lie so far beside what they touch.
    private const float Gap = 0.0025f;
    private const int Most = 600;

    private readonly Dictionary<Renderer, bool> known = [];
    private readonly Vector3[] places;
    private readonly Bounds around;

    public Touch(List<Renderer> parts)
    {
        var all = parts.SelectMany(part => part.Mesh!.Vertices.ToArray().Select(vertex => Vector3.Transform(vertex.Position, part.Object.WorldMatrix))).ToArray();
        int every = Math.Max(1, all.Length / Most);
        places = [.. all.Where((_, i) => i % every == 0)];
        around = all.Aggregate(Bounds.Empty, (box, place) => box.Including(place)).Grown(Gap);
    }

    public bool IsWith(Renderer other)
    {
        if (!known.TryGetValue(other, out bool answer)) known[other] = answer = other.Bounds.Overlaps(around) && Reaches(other);
        return answer;
    }

    private bool Reaches(Renderer other)
    {
        var (mesh, matrix) = (other.Mesh!, other.Object.WorldMatrix);
        var corners = Array.ConvertAll(mesh.Vertices.ToArray(), vertex => Vector3.Transform(vertex.Position, matrix));
        for (int i = 0; i < mesh.TriangleCount * 3; i += 3)
        {
            var (a, b, c) = (corners[mesh.Triangles[i]], corners[mesh.Triangles[i + 1]], corners[mesh.Triangles[i + 2]]);
            var box = new Bounds(Vector3.Min(a, Vector3.Min(b, c)), Vector3.Max(a, Vector3.Max(b, c))).Grown(Gap);
            if (box.Overlaps(around) && Array.Exists(places, place => box.Contains(place) && IsClose(place - a, b - a, c - a))) return true;
        }
        return false;
    }

    /// <summary>Whether a place lies on a triangle, give or take the gap; all as seen from the triangle's first corner.</summary>
    private static bool IsClose(Vector3 place, Vector3 toB, Vector3 toC)
    {
        var normal = Vector3.Cross(toB, toC);
        float size = normal.LengthSquared();
        if (size == 0) return false;
        float height = Vector3.Dot(place, normal) / MathF.Sqrt(size), slack = Gap / MathF.Sqrt(MathF.Sqrt(size));
        float c = Vector3.Dot(Vector3.Cross(toB, place), normal) / size, b = Vector3.Dot(Vector3.Cross(place, toC), normal) / size;
        return MathF.Abs(height) <= Gap && b >= -slack && c >= -slack && b + c <= 1 + slack;
    }
}
