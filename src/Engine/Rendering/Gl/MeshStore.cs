using System.Buffers;
using System.Runtime.InteropServices;
using Silk.NET.OpenGL;

namespace Engine.Rendering.Gl;

/// <summary>Where a renderer's mesh lies in the big buffers, and which row of the table is the renderer's.</summary>
internal sealed record MeshPlace(MeshStore Store, int FirstVertex, int Vertices, int FirstIndex, int Indices, int Row, ushort Seed)
{
    /// <summary>Null for a finer mesh, which nobody needs once it is in the buffers.</summary>
    public Mesh? Mesh { get; init; }

    /// <summary>The shape that the buffers hold.</summary>
    public Pose Pose { get; set; }

    public void Release() => Store.Release(this);
}

/// <summary>
/// All meshes that have been drawn, in three big buffers. Each renderer has its own copy, whose vertices carry its
/// row of the table, so any number of renderers go into one draw call as a list of ranges.
/// </summary>
internal sealed unsafe class MeshStore(GL gl) : IDisposable
{
    private readonly uint layout = gl.GenVertexArray();
    private readonly GlBuffer vertices = new(gl, PackedVertex.Size), owners = new(gl, sizeof(uint)), indices = new(gl, sizeof(int));
    private readonly RangeAllocator vertexRoom = new(), indexRoom = new(), rows = new();
    private readonly List<(MeshPlace Place, Mesh Mesh)> arrivals = [];
    private readonly List<uint> rangeLengths = [];
    private readonly List<nint> rangeOffsets = [];
    private (int First, int Count) lent;

    /// <summary>Gives the renderer's mesh a place if it has none. Call <see cref="Upload"/> before drawing.</summary>
    public MeshPlace Place(Renderer renderer, Mesh mesh)
    {
        if (renderer.Place is { } known && known.Store == this && ReferenceEquals(known.Mesh, mesh))
            return known;

        renderer.Place?.Release();
        return renderer.Place = Add(renderer, mesh) with { Mesh = mesh };
    }

    /// <summary>Gives the renderer a further place, for a mesh that it has besides its own.</summary>
    public MeshPlace Add(Renderer renderer, Mesh mesh)
    {
        var (vertexCount, indexCount) = (mesh.Vertices.Length, mesh.Triangles.Length);
        var place = new MeshPlace(
            this, vertexRoom.Allocate(vertexCount), vertexCount, indexRoom.Allocate(indexCount), indexCount, rows.Allocate(1), renderer.Seed);
        arrivals.Add((place, mesh));
        return place;
    }

    public void Release(MeshPlace place)
    {
        vertexRoom.Free(place.FirstVertex, place.Vertices);
        indexRoom.Free(place.FirstIndex, place.Indices);
        rows.Free(place.Row, 1);
    }

    /// <summary>Sends the newly placed meshes, growing the buffers once for all of them.</summary>
    public void Upload()
    {
        if (vertices.Reserve(vertexRoom.End) | owners.Reserve(vertexRoom.End) | indices.Reserve(indexRoom.End))
            DescribeLayout();
        foreach ((MeshPlace place, Mesh mesh) in arrivals)
            Write(place, mesh);
        arrivals.Clear();
    }

    /// <summary>After <see cref="Upload"/>: brings a mesh into another shape.</summary>
    public void Deform(MeshPlace place, Deformation deformation, Pose pose)
    {
        if (place.Pose == pose)
            return;
        int count = place.Vertices;
        PackedVertex[] scratch = ArrayPool<PackedVertex>.Shared.Rent(count);
        deformation.Write(place.Pose = pose, scratch);
        vertices.Write<PackedVertex>(place.FirstVertex, scratch.AsSpan(0, count));
        ArrayPool<PackedVertex>.Shared.Return(scratch);
    }

    /// <summary>Takes in indices until it is given others, and answers where they begin.</summary>
    public int Lend(ReadOnlySpan<int> some)
    {
        if (lent.Count > 0)
            indexRoom.Free(lent.First, lent.Count);
        lent = (some.IsEmpty ? 0 : indexRoom.Allocate(some.Length), some.Length);
        Upload();
        indices.Write(lent.First, some);
        return lent.First;
    }

    public void Queue(MeshPlace place) => Queue(place.FirstIndex, place.Indices);

    /// <summary>Adds indices to the next draw call. Neighbours in the buffer melt into one range.</summary>
    public void Queue(int first, int count)
    {
        nint offset = (nint)first * sizeof(int);
        uint length = (uint)count;
        if (rangeOffsets.Count > 0 && rangeOffsets[^1] + rangeLengths[^1] * sizeof(int) == offset)
        {
            rangeLengths[^1] += length;
            return;
        }
        rangeOffsets.Add(offset);
        rangeLengths.Add(length);
    }

    public void DrawQueued()
    {
        gl.BindVertexArray(layout);
        fixed (uint* lengths = CollectionsMarshal.AsSpan(rangeLengths))
        fixed (nint* offsets = CollectionsMarshal.AsSpan(rangeOffsets))
            gl.MultiDrawElements(PrimitiveType.Triangles, lengths, DrawElementsType.UnsignedInt, (void**)offsets, (uint)rangeLengths.Count);
        rangeLengths.Clear();
        rangeOffsets.Clear();
    }

    public void Dispose()
    {
        gl.DeleteVertexArray(layout);
        vertices.Dispose();
        owners.Dispose();
        indices.Dispose();
    }

    private void Write(MeshPlace place, Mesh mesh)
    {
        int[] scratch = ArrayPool<int>.Shared.Rent(Math.Max(mesh.Vertices.Length, mesh.Triangles.Length));
        vertices.Write(place.FirstVertex, mesh.Vertices);

        Span<int> owner = scratch.AsSpan(0, mesh.Vertices.Length);
        owner.Fill(checked((ushort)place.Row) | place.Seed << 16);
        owners.Write<int>(place.FirstVertex, owner);

        ReadOnlySpan<int> triangles = mesh.Triangles;
        for (int i = 0; i < triangles.Length; i++)
            scratch[i] = triangles[i] + place.FirstVertex;
        indices.Write<int>(place.FirstIndex, scratch.AsSpan(0, triangles.Length));
        ArrayPool<int>.Shared.Return(scratch);
    }

    private void DescribeLayout()
    {
        gl.BindVertexArray(layout);
        gl.BindBuffer(BufferTargetARB.ElementArrayBuffer, indices.Handle);
        gl.BindBuffer(BufferTargetARB.ArrayBuffer, vertices.Handle);
        Describe(0, 3, VertexAttribPointerType.Float, false, PackedVertex.Size, 0);
        Describe(1, 4, VertexAttribPointerType.Byte, true, PackedVertex.Size, PackedVertex.NormalOffset);
        Describe(2, 4, VertexAttribPointerType.UnsignedByte, true, PackedVertex.Size, PackedVertex.PaintOffset);
        Describe(3, 4, VertexAttribPointerType.Short, true, PackedVertex.Size, PackedVertex.DetailOffset);
        Describe(4, 2, VertexAttribPointerType.UnsignedShort, true, PackedVertex.Size, PackedVertex.UvOffset);
        gl.BindBuffer(BufferTargetARB.ArrayBuffer, owners.Handle);
        Describe(5, 2, VertexAttribPointerType.UnsignedShort, false, sizeof(uint), 0);
    }

    private void Describe(uint attribute, int count, VertexAttribPointerType type, bool normalized, uint stride, int offset)
    {
        gl.EnableVertexAttribArray(attribute);
        gl.VertexAttribPointer(attribute, count, type, normalized, stride, (void*)offset);
    }
}
