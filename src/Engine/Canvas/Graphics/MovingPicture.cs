namespace Engine.Canvas;

/// <summary>Opaque pixels that are replaced many times a second: 8-bit RGBA, rows from the top. The canvas follows them.</summary>
public sealed class MovingPicture(int width, int height)
{
    public int Width => width;
    public int Height => height;
    public byte[] Pixels { get; private set; } = new byte[width * height * 4];

    internal int Version { get; private set; }

    /// <summary>Takes these pixels without copying them, and gives back the ones it held.</summary>
    internal byte[] Exchange(byte[] pixels)
    {
        (Pixels, pixels) = (pixels, Pixels);
        Version++;
        return pixels;
    }
}
