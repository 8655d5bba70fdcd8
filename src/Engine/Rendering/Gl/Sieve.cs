using System.Buffers;

namespace Engine.Rendering.Gl;

/// <summary>
/// Small-primitive and back-face culling on all cores. Software GL prepares every triangle on one thread, and of a whole body most
/// are turned away or so small that they fall between the centres of the pixels.
/// </summary>
internal sealed class Sieve(MeshStore meshes)
{
    /// <summary>In pixels: the driver rounds corners to 1/256 of one.</summary>
    private const float Tolerance = 0.01f;

    /// <summary>With fewer, waking the other cores costs more than it saves.</summary>
    private const int FewestIndices = 30_000;

    private (int First, int Count)[] ranges = [];

    /// <summary>An entry of the order, and where its part of what all share begins.</summary>
    private readonly record struct Job(int Entry, int Item, int FirstIndex, int FirstVertex);

    /// <summary>The indices to draw for an entry of the order that was last sifted.</summary>
    public (int First, int Count) this[int entry] => ranges[entry];

    /// <param name="pixels">The size of the view; null keeps every triangle.</param>
    public void Sift(DrawList list, ReadOnlySpan<int> order, Vector2? pixels)
    {
        if (ranges.Length < order.Length)
            ranges = new (int, int)[2 * order.Length];
        List<Job> jobs = [];
        int indices = 0, vertices = 0;
        for (int entry = 0; entry < order.Length; entry++)
        {
            Renderer renderer = list[order[entry]].Renderer;
            ranges[entry] = (renderer.Drawn!.FirstIndex, renderer.Drawn.Indices);

            // Of finer and of bent meshes, only the buffers know the shape.
            if (pixels is null || renderer.Drawn.Mesh is null || renderer.Deformation is not null)
                continue;
            jobs.Add(new(entry, order[entry], indices, vertices));
            indices += renderer.Drawn.Indices;
            vertices += renderer.Drawn.Vertices;
        }
        if (indices < FewestIndices)
            return;

        // One of each for all: every core would else keep its own when it is done.
        int[] kept = ArrayPool<int>.Shared.Rent(indices);
        Vector2[] points = ArrayPool<Vector2>.Shared.Rent(vertices);
        Sift(list, jobs, pixels!.Value, kept, points);
        ArrayPool<int>.Shared.Return(kept);
        ArrayPool<Vector2>.Shared.Return(points);
    }

    private void Sift(DrawList list, List<Job> jobs, Vector2 pixels, int[] kept, Vector2[] points)
    {
        Parallel.ForEach(jobs, job =>
            ranges[job.Entry].Count = Keep(list[job.Item], list.Viewpoint, pixels, kept.AsSpan(job.FirstIndex), points.AsSpan(job.FirstVertex)));

        int end = 0;
        foreach (Job job in jobs)
        {
            ref (int First, int Count) range = ref ranges[job.Entry];
            Array.Copy(kept, job.FirstIndex, kept, end, range.Count);
            range.First = end;
            end += range.Count;
        }
        int first = meshes.Lend(kept.AsSpan(0, end));
        foreach (Job job in jobs)
            ranges[job.Entry].First += first;
    }

    private static int Keep(in DrawItem item, in Viewpoint viewpoint, Vector2 pixels, Span<int> kept, Span<Vector2> points)
    {
        MeshPlace place = item.Renderer.Drawn!;
        Matrix4x4 modelView = item.World * viewpoint.View;
        Project(place.Mesh!.Vertices, modelView, viewpoint, pixels, points);

        // Front faces wind clockwise.
        float backward = item.TwoSided ? 0 : MathF.Sign(modelView.GetDeterminant());
        ReadOnlySpan<int> triangles = place.Mesh.Triangles;
        int count = 0;
        for (int i = 0; i < triangles.Length; i += 3)
        {
            if (IsUnseen(points[triangles[i]], points[triangles[i + 1]], points[triangles[i + 2]], backward))
                continue;
            for (int corner = 0; corner < 3; corner++)
                kept[count++] = triangles[i + corner] + place.FirstVertex;
        }
        return count;
    }

    /// <summary>The centres of the pixels come to lie on whole numbers. What is nearer than the near plane has no place: NaN.</summary>
    private static void Project(
        ReadOnlySpan<PackedVertex> vertices, in Matrix4x4 modelView, in Viewpoint viewpoint, Vector2 pixels, Span<Vector2> points)
    {
        Vector2 scale = viewpoint.Lens.AsVector2() * pixels / 2;
        Vector2 shift = (new Vector2(viewpoint.Lens.Z, viewpoint.Lens.W) + Vector2.One) * pixels / 2 - new Vector2(0.5f);
        for (int i = 0; i < vertices.Length; i++)
        {
            Vector3 seen = Vector3.Transform(vertices[i].Position, modelView);
            points[i] = seen.Z > viewpoint.Near ? new Vector2(seen.X, seen.Y) * scale / seen.Z + shift : Vector2.NaN;
        }
    }

    private static bool IsUnseen(Vector2 a, Vector2 b, Vector2 c, float backward)
    {
        float area = Vector2.Cross(b - a, c - a);
        if (float.IsNaN(area))
            return false;
        var margin = new Vector2(Tolerance);
        Vector2 first = Vector2.Round(Vector2.MinNative(a, Vector2.MinNative(b, c)) - margin, MidpointRounding.ToPositiveInfinity);
        Vector2 last = Vector2.MaxNative(a, Vector2.MaxNative(b, c)) + margin;
        if ((area * backward > Tolerance) | (first.X > last.X) | (first.Y > last.Y))
            return true;

        // Most of the rest have a single centre in their box, and that beside them.
        bool hasOneCentre = last.X - first.X < 1 && last.Y - first.Y < 1;
        if (!hasOneCentre)
            return false;
        (a, b, c) = (a - first, b - first, c - first);
        var sides = new Vector3(Vector2.Cross(a, b), Vector2.Cross(b, c), Vector2.Cross(c, a));
        const float Clearly = 2 * Tolerance;
        return Vector3.GreaterThanAny(sides, new Vector3(Clearly)) && Vector3.LessThanAny(sides, new Vector3(-Clearly));
    }
}
