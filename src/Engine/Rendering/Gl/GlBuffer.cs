/*
 * Reserve makes room and Write fills it, both counting in items of itemSize bytes. Write does not
 * grow the buffer, so its range must have been reserved before.
 */
using Silk.NET.OpenGL;

namespace Engine.Rendering.Gl;

/// <summary>A buffer that keeps its contents when it grows. Growing changes its handle.</summary>
internal sealed unsafe class GlBuffer(GL gl, int itemSize) : IDisposable
{
    private int capacity;

    public uint Handle { get; private set; }

    /// <summary>True if the buffer had to be replaced by a larger one.</summary>
    public bool Reserve(int items)
    {
        if (items <= capacity)
            return false;

        // Growing by at least half saves a copy at each small addition: from a capacity of 100,
        // Reserve(101) makes room for 150.
        int larger = Math.Max(items, capacity + capacity / 2);
        uint replacement = gl.GenBuffer();
        gl.BindBuffer(BufferTargetARB.CopyWriteBuffer, replacement);
        gl.BufferData(BufferTargetARB.CopyWriteBuffer, (nuint)larger * (nuint)itemSize, null, BufferUsageARB.StaticDraw);
        if (capacity > 0)
        {
            gl.BindBuffer(BufferTargetARB.CopyReadBuffer, Handle);
            gl.CopyBufferSubData(CopyBufferSubDataTarget.CopyReadBuffer, CopyBufferSubDataTarget.CopyWriteBuffer,
                0, 0, (nuint)capacity * (nuint)itemSize);
        }
        // Must follow the copy, since it deletes the old buffer. At the first call Handle is 0,
        // which GL ignores.
        Dispose();
        (Handle, capacity) = (replacement, larger);
        return true;
    }

    public void Write<T>(int firstItem, ReadOnlySpan<T> items) where T : unmanaged
    {
        gl.BindBuffer(BufferTargetARB.CopyWriteBuffer, Handle);
        gl.BufferSubData(BufferTargetARB.CopyWriteBuffer, (nint)firstItem * itemSize, items);
    }

    public void Dispose() => gl.DeleteBuffer(Handle);
}
