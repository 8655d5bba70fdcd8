/*
 * Lays frames of a reel out as one PNG: the names of moments become times, and the frames at those
 * times are drawn in parallel and placed in a grid in their given order.
 */
namespace Film;

/// <summary>A sheet of stills by which to judge a storyboard.</summary>
internal static class Stills
{
    public static byte[] Sheet(Reel reel, Narration narration, string[] moments)
    {
        if (moments.Length == 0) moments = [.. narration.Lines.Keys.SelectMany(line => new[] { line + "@0.3", line + "@0.75" })];
        float[] times = Array.ConvertAll(moments, narration.Moment);
        // Must come before the frames, which read the drawn views from disk.
        reel.Prepare(times);
        int columns = times.Length switch { 1 => 1, <= 6 => 2, <= 12 => 3, _ => 4 };
        int width = Math.Min(Reel.Width, 1920 / columns), height = width * Reel.Height / Reel.Width;
        // Rows round up: 7 moments take 3 columns and 3 rows of 640 by 360.
        using var sheet = SKSurface.Create(new SKImageInfo(columns * width, (times.Length + columns - 1) / columns * height));
        sheet.Canvas.Clear(SKColors.Gray);
        foreach ((int i, SKBitmap frame) in times.AsParallel().AsOrdered().Select(reel.Frame).AsEnumerable().Index())
        {
            using var still = SKImage.FromBitmap(frame);
            sheet.Canvas.DrawImage(still, SKRect.Create(i % columns * width, i / columns * height, width - 2, height - 2), Brush.Smaller);
        }
        return Picture.From(sheet).EncodePng();
    }
}
