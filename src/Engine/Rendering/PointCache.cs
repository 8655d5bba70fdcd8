using System.Runtime.InteropServices;

namespace Engine.Rendering;

/// <summary>
/// The poses of some meshes without the meshes themselves: for each vertex only its place, in 16 bits an axis, and its normal.
/// A file is its entries one after the other.
/// </summary>
public sealed class PointCache
{
    private readonly Dictionary<string, (PosedPoint[][] Poses, Vector3 Corner, Vector3 Step)> entries = [];

    public static byte[] Entry(string mesh, IReadOnlyList<Vertex[]> poses)
    {
        Bounds box = poses.SelectMany(pose => pose).Aggregate(Bounds.Empty, (all, vertex) => all.Including(vertex.Position));
        Vector3 step = Vector3.Max(box.Size, new(1e-6f)) / ushort.MaxValue;
        using var stream = new MemoryStream();
        using var writer = new BinaryWriter(stream);
        writer.Write(mesh);
        writer.Write(poses.Count);
        writer.Write(poses[0].Length);
        writer.Write(MemoryMarshal.AsBytes<Vector3>([box.Min, step]));
        foreach (Vertex[] pose in poses)
            writer.Write(MemoryMarshal.AsBytes<PosedPoint>(Array.ConvertAll(pose, vertex => new PosedPoint((vertex.Position - box.Min) / step, vertex.Normal))));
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
                if (poses < 1 || points < 1 || (double)poses * points * PosedPoint.Size > bytes.Length)
                    return null;
                Vector3[] frame = Read<Vector3>(reader, 2);
                cache.entries[name] = ([.. Enumerable.Range(0, poses).Select(_ => Read<PosedPoint>(reader, points))], frame[0], frame[1]);
            }
            return cache;
        }
        catch (Exception fault) when (fault is IOException or FormatException)
        {
            return null;
        }
    }

    /// <summary>0 for a mesh that it does not hold.</summary>
    public int PosesOf(string mesh) => entries.TryGetValue(mesh, out var entry) ? entry.Poses.Length : 0;

    /// <summary>Its poses count from 1. Null when they were made for another mesh.</summary>
    public Deformation? Of(Mesh mesh) => entries.TryGetValue(mesh.Name, out var entry) && entry.Poses[0].Length == mesh.Vertices.Length
        ? new Deformation(mesh, entry.Poses, entry.Corner, entry.Step)
        : null;

    private static T[] Read<T>(BinaryReader reader, int count) where T : unmanaged
    {
        var items = new T[count];
        reader.BaseStream.ReadExactly(MemoryMarshal.AsBytes(items.AsSpan()));
        return items;
    }
}

/// <summary>A vertex of a pose, as the file holds it.</summary>
[StructLayout(LayoutKind.Sequential, Pack = 1)]
internal readonly struct PosedPoint(Vector3 steps, Vector3 normal)
{
    public const int Size = 9;

    private readonly ushort x = (ushort)MathF.Round(steps.X);
    private readonly sbyte normalX = (sbyte)MathF.Round(normal.X * sbyte.MaxValue);
    private readonly ushort y = (ushort)MathF.Round(steps.Y);
    private readonly sbyte normalY = (sbyte)MathF.Round(normal.Y * sbyte.MaxValue);
    private readonly ushort z = (ushort)MathF.Round(steps.Z);
    private readonly sbyte normalZ = (sbyte)MathF.Round(normal.Z * sbyte.MaxValue);

    /// <summary>How many steps the point lies from the corner of what holds all poses.</summary>
    public Vector3 Steps => new(x, y, z);

    public Vector3 Normal => new Vector3(normalX, normalY, normalZ) / sbyte.MaxValue;
}
