using System.Runtime.InteropServices;

namespace Engine.Rendering;

/// <summary>
/// Triangles that never change. Seen from outside a triangle runs clockwise: Cross(b - a, c - a) points outward.
/// A mesh is plain data; it reaches the graphics card when a renderer that wears it is first drawn.
/// </summary>
public sealed class Mesh
{
    private readonly PackedVertex[] vertices;
    private readonly int[] triangles;
    private bool? hasPaint, isWall;

    public Mesh(string name, ReadOnlySpan<Vertex> vertices, ReadOnlySpan<int> triangles)
        : this(name, Pack(vertices, triangles), triangles.ToArray(), null)
    {
    }

    /// <summary>The same triangles between moved vertices.</summary>
    internal Mesh(Mesh original, PackedVertex[] vertices)
        : this(original.Name, vertices, original.triangles, null)
    {
    }

    internal Mesh(string name, PackedVertex[] vertices, int[] triangles, Bounds? bounds)
    {
        Name = name;
        this.vertices = vertices;
        this.triangles = triangles;
        Bounds = bounds ?? Measure(vertices);
    }

    public string Name { get; }

    public Bounds Bounds { get; }

    public ReadOnlySpan<PackedVertex> Vertices => vertices;

    /// <summary>Three vertex numbers for each triangle.</summary>
    public ReadOnlySpan<int> Triangles => triangles;

    public int TriangleCount => triangles.Length / 3;

    internal bool HasPaint => hasPaint ??= Array.Exists(vertices, vertex => vertex.IsPainted);

    /// <summary>Whether it is one of the walls of a closed room.</summary>
    internal bool IsWall => isWall ??= Array.Exists(vertices, vertex => vertex.Occlusion < 0);

    /// <summary>
    /// The same mesh as a wall of a closed room. The vertices on the room's side have a negative occlusion, by which the renderer
    /// knows what to leave in the dark.
    /// </summary>
    public Mesh AsWall(Func<PackedVertex, bool> isIndoors)
    {
        PackedVertex[] marked = [.. vertices];
        Span<sbyte> bytes = MemoryMarshal.Cast<PackedVertex, sbyte>(marked.AsSpan());
        for (int i = 0; i < marked.Length; i++)
        {
            ref sbyte occlusion = ref bytes[i * PackedVertex.Size + PackedVertex.NormalOffset + 3];
            int open = Math.Abs((int)occlusion);
            occlusion = (sbyte)(isIndoors(vertices[i]) ? -Math.Max(1, open) : open);
        }
        return new Mesh(this, marked);
    }

    /// <summary>The triangles whose first corner is wanted. Null if there are none.</summary>
    public Mesh? Part(Func<PackedVertex, bool> isWanted)
    {
        List<int> corners = [], kept = [];
        int[] newNumbers = new int[vertices.Length];
        Array.Fill(newNumbers, -1);
        for (int first = 0; first < triangles.Length; first += 3)
        {
            if (!isWanted(vertices[triangles[first]]))
                continue;
            foreach (int corner in triangles.AsSpan(first, 3))
            {
                if (newNumbers[corner] < 0)
                {
                    newNumbers[corner] = kept.Count;
                    kept.Add(corner);
                }
                corners.Add(newNumbers[corner]);
            }
        }
        return kept.Count == 0 ? null : new Mesh(Name, [.. kept.Select(corner => vertices[corner])], [.. corners], null);
    }

    internal static bool AreTriangles(ReadOnlySpan<int> triangles, int vertexCount) =>
        triangles.Length % 3 == 0 && (triangles.IsEmpty || vertexCount > 0 && !triangles.ContainsAnyExceptInRange(0, vertexCount - 1));

    private static PackedVertex[] Pack(ReadOnlySpan<Vertex> vertices, ReadOnlySpan<int> triangles)
    {
        if (!AreTriangles(triangles, vertices.Length))
            throw new ArgumentException("Every triangle needs three numbers of existing vertices.", nameof(triangles));

        Vector3[] detail = GrainChart.Solve(vertices, triangles);
        var packed = new PackedVertex[vertices.Length];
        for (int i = 0; i < packed.Length; i++)
            packed[i] = new PackedVertex(vertices[i], detail[i]);
        return packed;
    }

    private static Bounds Measure(PackedVertex[] vertices)
    {
        Vector3 min = vertices.Length > 0 ? vertices[0].Position : Vector3.Zero, max = min;
        foreach (PackedVertex vertex in vertices)
        {
            min = Vector3.Min(min, vertex.Position);
            max = Vector3.Max(max, vertex.Position);
        }
        return new Bounds(min, max);
    }
}
