using Silk.NET.OpenGL;

namespace Engine.Rendering.Gl;

public enum TextureFormat { Rgba8, Depth }

/// <summary>A texture of a fixed size, clamped at its edges.</summary>
public sealed unsafe class GlTexture : IDisposable
{
    private readonly GL gl;

    /// <param name="shrinks">It will get smaller copies. A driver that knows this at once need not move it to make room for them.</param>
    public GlTexture(
        GlDevice device, int width, int height, TextureFormat format = TextureFormat.Rgba8, bool smooth = true, bool shrinks = false)
    {
        gl = device.Gl;
        (Width, Height, Handle) = (width, height, gl.GenTexture());
        (InternalFormat stored, PixelFormat layout, PixelType type) = format == TextureFormat.Depth
            ? (InternalFormat.DepthComponent32f, PixelFormat.DepthComponent, PixelType.Float)
            : (InternalFormat.Rgba8, PixelFormat.Rgba, PixelType.UnsignedByte);

        BindForEditing();
        Set(TextureParameterName.TextureMinFilter, shrinks ? GLEnum.LinearMipmapNearest : smooth ? GLEnum.Linear : GLEnum.Nearest);
        Set(TextureParameterName.TextureMagFilter, smooth ? GLEnum.Linear : GLEnum.Nearest);
        Set(TextureParameterName.TextureWrapS, GLEnum.ClampToEdge);
        Set(TextureParameterName.TextureWrapT, GLEnum.ClampToEdge);
        gl.TexImage2D(TextureTarget.Texture2D, 0, stored, (uint)width, (uint)height, 0, layout, type, null);
    }

    public uint Handle { get; }

    public int Width { get; }

    public int Height { get; }

    /// <summary>A colour as the four bytes that <see cref="Upload{T}(ReadOnlySpan{T})"/> takes.</summary>
    public static uint Texel(Color color)
    {
        (byte r, byte g, byte b, byte a) = color.ToBytes();
        return (uint)(r | g << 8 | b << 16 | a << 24);
    }

    public void Bind(int unit)
    {
        gl.ActiveTexture(TextureUnit.Texture0 + unit);
        gl.BindTexture(TextureTarget.Texture2D, Handle);
    }

    /// <summary>Replaces all texels: four bytes each, red first. The first row is the one at v = 0.</summary>
    public void Upload<T>(ReadOnlySpan<T> texels) where T : unmanaged => Upload(texels, new PixelBox(0, 0, Width, Height), Width);

    /// <summary>Replaces a part from texels whose rows lie <paramref name="rowLength"/> texels apart.</summary>
    public void Upload<T>(ReadOnlySpan<T> texels, PixelBox part, int rowLength) where T : unmanaged
    {
        if ((long)texels.Length * sizeof(T) < ((part.Height - 1L) * rowLength + part.Width) * 4)
            throw new ArgumentException("There are too few texels for this part of the texture.", nameof(texels));

        BindForEditing();
        gl.PixelStore(PixelStoreParameter.UnpackRowLength, rowLength);
        gl.TexSubImage2D(TextureTarget.Texture2D, 0, part.X, part.Y, (uint)part.Width, (uint)part.Height,
            PixelFormat.Rgba, PixelType.UnsignedByte, texels);
        gl.PixelStore(PixelStoreParameter.UnpackRowLength, 0);
    }

    /// <summary>Replaces all texels from rows that run from the top down. They are turned over a band at a time, to spare memory.</summary>
    public void UploadFlipped(ReadOnlySpan<byte> texels)
    {
        const int BandRows = 32;
        int rowBytes = Width * 4;
        byte[] band = System.Buffers.ArrayPool<byte>.Shared.Rent(BandRows * rowBytes);
        for (int bottom = 0; bottom < Height; bottom += BandRows)
        {
            int rows = Math.Min(BandRows, Height - bottom);
            for (int row = 0; row < rows; row++)
                texels.Slice((Height - 1 - bottom - row) * rowBytes, rowBytes).CopyTo(band.AsSpan(row * rowBytes));
            Upload<byte>(band, new PixelBox(0, bottom, Width, rows), Width);
        }
        System.Buffers.ArrayPool<byte>.Shared.Return(band);
    }

    /// <summary>For a texture that shrinks; call it after each upload.</summary>
    public void MakeSmallerCopies()
    {
        BindForEditing();
        gl.GenerateMipmap(TextureTarget.Texture2D);
    }

    public void Dispose() => gl.DeleteTexture(Handle);

    /// <summary>On a unit that no program reads, so that a texture made in the middle of a pass displaces none.</summary>
    private void BindForEditing() => Bind(15);

    private void Set(TextureParameterName name, GLEnum value) => gl.TexParameter(TextureTarget.Texture2D, name, (int)value);
}
