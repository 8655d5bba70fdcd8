namespace Engine.Rendering;

/// <summary>
/// The poses of some meshes without the meshes themselves: for each vertex only its place, in 16 bits an axis, and its normal.
/// A file is its entries one after the other.
/// </summary>
public sealed class PointCache
{
    private const int BytesOfPoint = 9;

    private readonly Dictionary<string, PackedVertex[][]> posesOf = [];

    public static byte[] Entry(string mesh, IReadOnlyList<Vertex[]> poses)
    {
        Bounds box = poses.SelectMany(pose => pose).Aggregate(Bounds.Empty, (all, vertex) => all.Including(vertex.Position));
        Vector3 step = Vector3.Max(box.Size, new(1e-6f)) / ushort.MaxValue;
        using var stream = new MemoryStream();
        using var writer = new BinaryWriter(stream);
        writer.Write(mesh);
        writer.Write(poses.Count);
        writer.Write(poses[0].Length);
        foreach (float number in (float[])[box.Min.X, box.Min.Y, box.Min.Z, step.X, step.Y, step.Z])
            writer.Write(number);
        foreach (Vertex vertex in poses.SelectMany(pose => pose))
            for (int axis = 0; axis < 3; axis++)
            {
                writer.Write((ushort)MathF.Round((vertex.Position[axis] - box.Min[axis]) / step[axis]));
                writer.Write((sbyte)MathF.Round(vertex.Normal[axis] * sbyte.MaxValue));
            }
        return stream.ToArray();
    }

    /// <summary>For <see cref="Resources.Load"/>: null when the data is damaged or cut off.</summary>
    public static PointCache? Decode(byte[] bytes)
    {
        var cache = new PointCache();
        using var reader = new BinaryReader(new MemoryStream(bytes));
        try
        {
            while (reader.BaseStream.Position < bytes.Length)
            {
                (string name, int poses, int points) = (reader.ReadString(), reader.ReadInt32(), reader.ReadInt32());
                if (poses < 1 || points < 1 || (double)poses * points * BytesOfPoint > bytes.Length)
                    return null;
                (Vector3 corner, Vector3 step) = (ReadVector(reader), ReadVector(reader));
                cache.posesOf[name] = [.. Enumerable.Range(0, poses).Select(_ => ReadPose(reader, points, corner, step))];
            }
            return cache;
        }
        catch (Exception fault) when (fault is IOException or FormatException)
        {
            return null;
        }
    }

    /// <summary>0 for a mesh that it does not hold.</summary>
    public int PosesOf(string mesh) => posesOf.GetValueOrDefault(mesh)?.Length ?? 0;

    /// <summary>Its poses count from 1. Null when they were made for another mesh.</summary>
    public Deformation? Of(Mesh mesh) => posesOf.TryGetValue(mesh.Name, out var poses) && poses[0].Length == mesh.Vertices.Length
        ? new Deformation(mesh, poses.Select(pose => new Mesh(mesh, pose)))
        : null;

    private static Vector3 ReadVector(BinaryReader reader) => new(reader.ReadSingle(), reader.ReadSingle(), reader.ReadSingle());

    private static PackedVertex[] ReadPose(BinaryReader reader, int count, Vector3 corner, Vector3 step)
    {
        var pose = new PackedVertex[count];
        for (int i = 0; i < count; i++)
        {
            Vector3 place = default, normal = default;
            for (int axis = 0; axis < 3; axis++)
                (place[axis], normal[axis]) = (reader.ReadUInt16(), reader.ReadSByte());
            pose[i] = new PackedVertex(new Vertex(corner + place * step, normal), detail: default);
        }
        return pose;
    }
}
