using SkiaSharp;

namespace Engine.Assets;

/// <summary>Pixels in memory: 8-bit RGBA, alpha not multiplied in, rows from the top.</summary>
public sealed class Picture
{
    // A damaged header must not be able to ask for all the memory there is.
    private const long MostPixels = 1 << 27;

    public Picture(int width, int height, byte[]? pixels = null)
    {
        ArgumentOutOfRangeException.ThrowIfNegativeOrZero(width);
        ArgumentOutOfRangeException.ThrowIfNegativeOrZero(height);
        (Width, Height, Pixels) = (width, height, pixels ?? new byte[width * height * 4]);
        ArgumentOutOfRangeException.ThrowIfNotEqual(Pixels.Length, width * height * 4);
    }

    public int Width { get; }
    public int Height { get; }
    public byte[] Pixels { get; }

    /// <summary>Read as a number, a pixel has its alpha in the highest byte.</summary>
    internal bool IsOpaque =>
        !System.Runtime.InteropServices.MemoryMarshal.Cast<byte, uint>(Pixels).ContainsAnyInRange(0u, 0xFEFFFFFF);

    private SKImageInfo Info => new(Width, Height, SKColorType.Rgba8888, SKAlphaType.Unpremul);

    /// <summary>x from the left, y from the top.</summary>
    public Color this[int x, int y]
    {
        get
        {
            var p = PixelAt(x, y);
            return Color.FromBytes(p[0], p[1], p[2], p[3]);
        }
        set
        {
            var p = PixelAt(x, y);
            (p[0], p[1], p[2], p[3]) = value.ToBytes();
        }
    }

    /// <summary>PNG or JPEG; null when the data is damaged or cut off.</summary>
    /// <param name="mostPixels">One with more counts as damaged. To be set where many pictures of strangers are held at once.</param>
    public static Picture? Decode(byte[] bytes, long mostPixels = MostPixels) => Decode(bytes, new(float.PositiveInfinity), mostPixels);

    /// <param name="room">A JPEG that is larger comes out at about the size that fits, which is quicker too.</param>
    public static Picture? Decode(byte[] bytes, Vector2 room, long mostPixels = MostPixels)
    {
        using var data = SKData.CreateCopy(bytes);
        using var codec = SKCodec.Create(data);
        if (codec == null || (long)codec.Info.Width * codec.Info.Height > mostPixels) return null;
        var size = codec.GetScaledDimensions(Math.Min(1, Math.Min(room.X / codec.Info.Width, room.Y / codec.Info.Height)));
        var picture = new Picture(size.Width, size.Height);
        return codec.GetPixels(picture.Info, picture.Pixels) == SKCodecResult.Success ? picture : null;
    }

    public static unsafe Picture From(SKSurface surface)
    {
        var size = surface.Canvas.DeviceClipBounds;
        var picture = new Picture(size.Width, size.Height);
        fixed (byte* pixels = picture.Pixels) surface.ReadPixels(picture.Info, (nint)pixels, picture.Info.RowBytes, 0, 0);
        return picture;
    }

    public byte[] EncodePng() => Encode(SKEncodedImageFormat.Png, 100);

    public byte[] EncodeJpeg(int quality = 100) => Encode(SKEncodedImageFormat.Jpeg, quality);

    /// <summary>A copy for painting; the caller disposes it.</summary>
    public SKImage ToImage() => SKImage.FromPixelCopy(Info, Pixels);

    public Picture Scaled(int width, int height, bool smooth = true)
    {
        var result = new Picture(width, height);
        var sampling = smooth ? new SKSamplingOptions(SKFilterMode.Linear, SKMipmapMode.Linear) : new(SKFilterMode.Nearest);
        using var image = ToImage();
        unsafe
        {
            fixed (byte* pixels = result.Pixels)
            {
                using var target = new SKPixmap(result.Info, (nint)pixels);
                image.ScalePixels(target, sampling);
            }
        }
        return result;
    }

    public Picture Cropped(int left, int top, int width, int height)
    {
        ArgumentOutOfRangeException.ThrowIfGreaterThan(left + width, Width);
        var result = new Picture(width, height);
        for (int y = 0; y < height; y++) Array.Copy(Pixels, ((top + y) * Width + left) * 4, result.Pixels, y * width * 4, width * 4);
        return result;
    }

    private Span<byte> PixelAt(int x, int y)
    {
        ArgumentOutOfRangeException.ThrowIfGreaterThanOrEqual((uint)x, (uint)Width);
        return Pixels.AsSpan((y * Width + x) * 4, 4);
    }

    private byte[] Encode(SKEncodedImageFormat format, int quality)
    {
        using var image = ToImage();
        using var data = image.Encode(format, quality);
        return data.ToArray();
    }
}
