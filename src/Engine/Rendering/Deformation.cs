namespace Engine.Rendering;

/// <summary>The shapes that a mesh passes through: meshes with its vertices in other places. Pose 0 is the mesh itself.</summary>
public sealed class Deformation
{
    private readonly ReadOnlyMemory<PackedVertex>[] poses;

    public Deformation(Mesh rest, IEnumerable<Mesh> others)
    {
        Mesh[] meshes = [rest, .. others];
        if (meshes.Any(pose => pose.Vertices.Length != rest.Vertices.Length))
            throw new ArgumentException("Every pose needs as many vertices as the mesh.", nameof(others));
        poses = Array.ConvertAll(meshes, mesh => mesh.VertexMemory);
        Bounds = meshes.Aggregate(Bounds.Empty, (box, pose) => box.Including(pose.Bounds));
    }

    /// <summary>Holds every pose.</summary>
    public Bounds Bounds { get; }

    /// <summary>The mesh in a shape, for measuring.</summary>
    internal Mesh Of(Mesh mesh, Pose pose)
    {
        var vertices = new PackedVertex[mesh.Vertices.Length];
        Write(pose, vertices);
        return new Mesh(mesh, vertices);
    }

    /// <summary>Writes the vertices of a shape: a mix of two poses.</summary>
    internal void Write(Pose pose, Span<PackedVertex> vertices)
    {
        ReadOnlySpan<PackedVertex> rest = poses[0].Span, from = VerticesOf(pose.From), to = VerticesOf(pose.To);
        for (int i = 0; i < rest.Length; i++)
            vertices[i] = new PackedVertex(rest[i], from[i], to[i], pose.Share);
    }

    private ReadOnlySpan<PackedVertex> VerticesOf(int pose) => poses[Math.Clamp(pose, 0, poses.Length - 1)].Span;
}

/// <summary>A shape that lies a share of the way between two poses of a <see cref="Deformation"/>.</summary>
public readonly record struct Pose(int From, int To, float Share);
