/*
 * Turns meshes into the bytes of one pack and back: a signature and a count, then for each mesh
 * its name, two counts, bounds, vertices and triangles, one mesh straight after the other. Entry
 * sets that layout, and both ReadMesh and List walk it, so a change to one must be made in all
 * three. A pack is loaded whole, or List notes where each mesh begins and ReadAt later loads one
 * from there. Whatever reads a stream here also closes it.
 */
using System.Runtime.CompilerServices;
using System.Runtime.InteropServices;

namespace Engine.Rendering;

/// <summary>Many named meshes in one file, stored as they lie in memory, so that loading is little more than a copy.</summary>
public static class MeshPack
{
    /// <summary>"MSH1". The digit changes with the layout of the file or of a vertex.</summary>
    private const uint Signature = 0x3148534D;

    /// <summary>
    /// Indices 0 to 65535 fit in two bytes, so a mesh of 65536 vertices is still stored narrow and
    /// one of 65537 is wide. The width is not stored: writing, reading and listing each work it out
    /// from the vertex count.
    /// </summary>
    private const int MostVerticesForShortIndices = ushort.MaxValue + 1;

    public static void Write(string path, IReadOnlyCollection<Mesh> meshes) => SafeFile.Write(path, Encode(meshes));

    public static byte[] Encode(IReadOnlyCollection<Mesh> meshes) => Join([.. meshes.Select(Entry)]);

    /// <summary>The bytes that stand for one mesh in a pack.</summary>
    public static byte[] Entry(Mesh mesh)
    {
        using var stream = new MemoryStream();
        using var writer = new BinaryWriter(stream);
        writer.Write(mesh.Name);
        writer.Write(mesh.Vertices.Length);
        writer.Write(mesh.Triangles.Length);
        writer.Write(MemoryMarshal.AsBytes<Vector3>([mesh.Bounds.Min, mesh.Bounds.Max]));
        writer.Write(MemoryMarshal.AsBytes(mesh.Vertices));
        if (mesh.Vertices.Length > MostVerticesForShortIndices)
            writer.Write(MemoryMarshal.AsBytes(mesh.Triangles));
        else
            writer.Write(MemoryMarshal.AsBytes<ushort>(Array.ConvertAll(mesh.Triangles.ToArray(), index => (ushort)index)));
        return stream.ToArray();
    }

    public static byte[] Join(IReadOnlyCollection<byte[]> entries)
    {
        // The size must be exact, because a stream over a given array cannot grow.
        var pack = new byte[sizeof(uint) + sizeof(int) + entries.Sum(entry => entry.Length)];
        using var writer = new BinaryWriter(new MemoryStream(pack));
        writer.Write(Signature);
        writer.Write(entries.Count);
        foreach (byte[] entry in entries)
            writer.Write(entry);
        return pack;
    }

    /// <summary>The meshes by name, in the order they were written. A missing or damaged file is a warning and gives none.</summary>
    public static OrderedDictionary<string, Mesh> Read(string path)
    {
        try
        {
            return Read(new FileStream(path, FileMode.Open, FileAccess.Read, FileShare.Read | FileShare.Delete, 1 << 18));
        }
        catch (Exception fault) when (SafeFile.IsDiskFault(fault) || fault is FormatException)
        {
            Resources.ReportFault($"The meshes in {path} cannot be read: {fault.Message}");
            return [];
        }
    }

    /// <summary>For <see cref="Resources.Load"/>: null when the data is damaged or cut off.</summary>
    public static OrderedDictionary<string, Mesh>? Decode(byte[] bytes)
    {
        // Data that ends early raises EndOfStreamException, which is an IOException, so it gives
        // null as a wrong signature does.
        try
        {
            return Read(new MemoryStream(bytes));
        }
        catch (Exception fault) when (fault is IOException or FormatException)
        {
            return null;
        }
    }

    /// <summary>Where each mesh begins and how large it is, without reading it.</summary>
    public static Dictionary<string, (long Offset, int Triangles)> List(Stream stream)
    {
        using var reader = new BinaryReader(stream);
        var contents = new Dictionary<string, (long, int)>();
        for (int left = ReadCount(reader); left > 0; left--)
        {
            // Taken before the name is read, since ReadAt starts with the name.
            long offset = stream.Position;
            (string name, uint vertexCount, uint indexCount) = (reader.ReadString(), reader.ReadUInt32(), reader.ReadUInt32());
            contents[name] = (offset, (int)(indexCount / 3));
            long indexSize = vertexCount > MostVerticesForShortIndices ? sizeof(int) : sizeof(ushort);
            // Jumps over the bounds, vertices and indices. With 4 vertices and 6 indices that is
            // 24 + 4 * 32 + 6 * 2 = 164 bytes. The sums are done in long, as a product of two
            // uints could overflow.
            stream.Position += Unsafe.SizeOf<Bounds>() + (long)vertexCount * PackedVertex.Size + indexCount * indexSize;
        }
        return contents;
    }

    /// <summary>
    /// Needs a seekable stream and an offset from List. The stream is closed afterwards, so each
    /// call needs a newly opened one.
    /// </summary>
    public static Mesh ReadAt(Stream stream, long offset)
    {
        using var reader = new BinaryReader(stream);
        stream.Position = offset;
        return ReadMesh(reader, stream.Length);
    }

    private static int ReadCount(BinaryReader reader) =>
        reader.ReadUInt32() == Signature ? reader.ReadInt32() : throw new FormatException("This is no mesh pack of this version.");

    private static OrderedDictionary<string, Mesh> Read(Stream stream)
    {
        using var reader = new BinaryReader(stream);
        var meshes = new OrderedDictionary<string, Mesh>();
        long length = stream.Length;
        for (int left = ReadCount(reader); left > 0; left--)
        {
            Mesh mesh = ReadMesh(reader, length);
            // A repeated name replaces the earlier mesh but keeps its place in the order.
            meshes[mesh.Name] = mesh;
        }
        return meshes;
    }

    private static Mesh ReadMesh(BinaryReader reader, long fileLength)
    {
        string name = reader.ReadString();
        uint vertexCount = reader.ReadUInt32(), indexCount = reader.ReadUInt32();
        // Checked before the arrays are allocated, so that a damaged count does not ask for
        // gigabytes. Two bytes an index is the least it can take; wide indices that run past the
        // end fail later, in ReadArray.
        if ((long)vertexCount * PackedVertex.Size + (long)indexCount * sizeof(ushort) > fileLength)
            throw new FormatException($"Mesh {name} is larger than its file.");

        Vector3[] box = ReadArray<Vector3>(reader, 2);
        PackedVertex[] vertices = ReadArray<PackedVertex>(reader, vertexCount);
        int[] triangles = vertexCount > MostVerticesForShortIndices
            ? ReadArray<int>(reader, indexCount)
            : Widen(ReadArray<ushort>(reader, indexCount));
        // The constructor used below does not check indices itself.
        if (!Mesh.AreTriangles(triangles, vertices.Length))
            throw new FormatException($"Mesh {name} names vertices that it does not have.");
        return new Mesh(name, vertices, triangles, new Bounds(box[0], box[1]));
    }

    private static T[] ReadArray<T>(BinaryReader reader, uint count) where T : unmanaged
    {
        var items = new T[count];
        // Fills the array's own memory, so the layout of T is the file format. Going past the
        // reader works because BinaryReader does not read ahead.
        reader.BaseStream.ReadExactly(MemoryMarshal.AsBytes(items.AsSpan()));
        return items;
    }

    private static int[] Widen(ushort[] narrow)
    {
        var wide = new int[narrow.Length];
        for (int i = 0; i < wide.Length; i++)
            wide[i] = narrow[i];
        return wide;
    }
}
