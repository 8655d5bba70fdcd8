namespace Engine.Rendering;

/// <summary>
/// The shapes that a mesh passes through: its vertices in other places, kept as small as a <see cref="PointCache"/> ships them.
/// Pose 0 is the mesh itself.
/// </summary>
public sealed class Deformation
{
    private readonly Mesh rest;
    private readonly PosedPoint[][] others;
    private readonly Vector3 corner, step;

    /// <param name="others">In steps from the corner.</param>
    internal Deformation(Mesh rest, PosedPoint[][] others, Vector3 corner, Vector3 step)
    {
        if (Array.Exists(others, pose => pose.Length != rest.Vertices.Length))
            throw new ArgumentException("Every pose needs as many vertices as the mesh.", nameof(others));
        (this.rest, this.others, this.corner, this.step) = (rest, others, corner, step);
        Bounds = rest.Bounds.Including(new Bounds(corner, corner + step * ushort.MaxValue));
    }

    /// <summary>Holds every pose.</summary>
    public Bounds Bounds { get; }

    /// <summary>The mesh in a shape, for measuring.</summary>
    internal Mesh Of(Pose pose)
    {
        var vertices = new PackedVertex[rest.Vertices.Length];
        Write(pose, vertices);
        return new Mesh(rest, vertices);
    }

    /// <summary>Writes the vertices of a shape: a mix of two poses.</summary>
    internal void Write(Pose pose, Span<PackedVertex> vertices)
    {
        ReadOnlySpan<PackedVertex> points = rest.Vertices;
        ReadOnlySpan<PosedPoint> from = PointsOf(pose.From), to = PointsOf(pose.To);
        for (int i = 0; i < points.Length; i++)
        {
            var (before, after) = (At(from, i), At(to, i));
            vertices[i] = new PackedVertex(points[i],
                Vector3.Lerp(before.Place, after.Place, pose.Share), Vector3.Lerp(before.Normal, after.Normal, pose.Share));
        }
    }

    /// <summary>None for the mesh itself.</summary>
    private ReadOnlySpan<PosedPoint> PointsOf(int pose) => pose <= 0 || others.Length == 0 ? [] : others[Math.Min(pose, others.Length) - 1];

    private (Vector3 Place, Vector3 Normal) At(ReadOnlySpan<PosedPoint> pose, int point) =>
        pose.IsEmpty ? (rest.Vertices[point].Position, rest.Vertices[point].Normal) : (corner + pose[point].Steps * step, pose[point].Normal);
}

/// <summary>A shape that lies a share of the way between two poses of a <see cref="Deformation"/>.</summary>
public readonly record struct Pose(int From, int To, float Share);
