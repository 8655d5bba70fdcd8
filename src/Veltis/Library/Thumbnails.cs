using System.Runtime.InteropServices;

namespace Veltis.Library;

/// <summary>Cuts the small picture of an entry out of a large one.</summary>
public static class Thumbnails
{
    /// <summary>Several times those of a thumbnail. A menu holds many at once, and their files may come from anywhere.</summary>
    public const long MostPixels = 1 << 20;

    private const float MarginShare = 0.03f;
    private const int iPadThumbSizeW = 190, iPadThumbSizeH = 170, iPhoneThumbSize = 186;

    public static (int Width, int Height) Size =>
        UniversalAppMaster.IsIPhone() ? (iPhoneThumbSize, iPhoneThumbSize) : (2 * iPadThumbSizeW, 2 * iPadThumbSizeH);

    /// <summary>Around the middle of the model, which stands aside for the info box and the tray.</summary>
    /// <param name="notes">What must be in it too, in screen pixels.</param>
    public static Picture? CutFromScreen(Picture? screen, Rect? notes = null)
    {
        if (screen == null) return null;
        // An upright screen shows a body whole that is taller than the cut, and notes may lie at both ends of a wide one.
        return LosesHeadOrFeet(screen) || (notes is { } area && LosesPartOf(area, screen))
            ? CutFrom(Whole(screen))
            : CutFrom(screen, ObjectInspectionCamera.Required.MainCamera.LensShift, notes);
    }

    /// <summary>The largest part that has the thumbnail's shape.</summary>
    /// <param name="shift">Of its middle, in half pictures to the right and up; it goes no further than the edge.</param>
    /// <param name="kept">The cut goes aside for as much of this as it can hold; counted from the bottom left.</param>
    public static Picture CutFrom(Picture picture, Vector2 shift = default, Rect? kept = null)
    {
        var (width, height) = Size;
        var (cutWidth, cutHeight) = LargestCut(picture);
        float x = (picture.Width * (1 + shift.X) - cutWidth) / 2, y = (picture.Height * (1 - shift.Y) - cutHeight) / 2;
        // Right at the edge the tile's round corners would cut into it.
        if (kept?.Grown(MarginShare * cutHeight) is { } area)
        {
            x = Around(x, cutWidth, area.X, area.Max.X);
            y = Around(y, cutHeight, picture.Height - area.Max.Y, picture.Height - area.Y);
        }
        int left = Math.Clamp((int)x, 0, picture.Width - cutWidth), top = Math.Clamp((int)y, 0, picture.Height - cutHeight);
        return ResizeScreenshotOne(picture.Cropped(left, top, cutWidth, cutHeight), width, height);
    }

    /// <summary>Each pixel is the mean of four.</summary>
    public static Picture ResizeScreenshotOne(Picture tex, int width, int height) => Resample(tex, width, height, _ => 0.5f);

    /// <summary>Bilinear interpolation.</summary>
    public static Picture ResizeScreenshotTwo(Picture tex, int width, int height) => Resample(tex, width, height, fraction => fraction);

    private static (int Width, int Height) LargestCut(Picture picture)
    {
        var (width, height) = Size;
        int cutWidth = Math.Clamp(width * picture.Height / height, 1, picture.Width);
        return (cutWidth, cutWidth < picture.Width ? picture.Height : Math.Clamp(height * picture.Width / width, 1, picture.Height));
    }

    /// <summary>Something stands free on a plain ground, with room on all sides, and reaches beyond both ends of the largest cut.</summary>
    private static bool LosesHeadOrFeet(Picture screen)
    {
        var pixels = MemoryMarshal.Cast<byte, uint>(screen.Pixels);
        uint ground = pixels[0];
        int width = screen.Width, lost = (screen.Height - LargestCut(screen).Height) / 2;
        for (int row = 0; row < screen.Height; row++)
        {
            if (pixels[row * width] != ground || pixels[(row + 1) * width - 1] != ground) return false;
        }
        return !pixels[..width].ContainsAnyExcept(ground) && !pixels[^width..].ContainsAnyExcept(ground)
            && pixels[..(lost * width)].ContainsAnyExcept(ground) && pixels[^(lost * width)..].ContainsAnyExcept(ground);
    }

    private static bool LosesPartOf(Rect notes, Picture screen)
    {
        var (width, height) = LargestCut(screen);
        return notes.Width > width || notes.Height > height;
    }

    /// <summary>With more of its ground on two sides, so that the cut takes all of it.</summary>
    private static Picture Whole(Picture screen)
    {
        var (width, height) = Size;
        var whole = new Picture(Math.Max(screen.Width, width * screen.Height / height), Math.Max(screen.Height, height * screen.Width / width));
        Span<uint> from = MemoryMarshal.Cast<byte, uint>(screen.Pixels.AsSpan()), to = MemoryMarshal.Cast<byte, uint>(whole.Pixels.AsSpan());
        to.Fill(from[0]);
        int left = (whole.Width - screen.Width) / 2, top = (whole.Height - screen.Height) / 2;
        for (int row = 0; row < screen.Height; row++)
            from.Slice(row * screen.Width, screen.Width).CopyTo(to[((top + row) * whole.Width + left)..]);
        return whole;
    }

    /// <summary>Moves the start of a cut no further than it takes to have a stretch inside.</summary>
    private static float Around(float start, float length, float from, float to) =>
        to - from > length ? (from + to - length) / 2 : Math.Clamp(start, to - length, from);

    private static Picture Resample(Picture source, int width, int height, Func<float, float> shareOfNext)
    {
        var result = new Picture(width, height);
        for (int row = 0; row < height; row++)
        {
            float y = (float)source.Height / height * row;
            int above = (int)y, below = Math.Min(above + 1, source.Height - 1);
            for (int column = 0; column < width; column++)
            {
                float x = (float)source.Width / width * column;
                int left = (int)x, right = Math.Min(left + 1, source.Width - 1);
                Vector3 Along(int line) => Vector3.Lerp(source[left, line].Rgb, source[right, line].Rgb, shareOfNext(x - left));
                var mixed = Vector3.Lerp(Along(above), Along(below), shareOfNext(y - above));
                result[column, row] = new(mixed.X, mixed.Y, mixed.Z);
            }
        }
        return result;
    }
}
