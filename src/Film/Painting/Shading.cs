/*
 * Turns flat paths into surfaces that look rounded, and colour functions into small pictures.
 * Shader draws the path as a coverage mask; Light blurs the mask into heights, reads the slope at
 * each cell, looks up its lighting and has the tissue colour it. The result goes back as a shader
 * that lies exactly over the path. Between calls only the lighting table is kept, filled once and
 * then read.
 */
using System.Buffers;
using System.Runtime.InteropServices;

namespace Film.Painting;

/// <summary>
/// Gives a flat outline a body. Its blurred mask serves as a height: after two box blurs the slope falls evenly from the edge inward,
/// which is how the surface of a rounded edge leans.
/// </summary>
internal static class Shading
{
    private const int LeanSteps = 127;

    /// <summary>
    /// Rows go by y and columns by x, with 128 as level. The entries are amounts of light without
    /// colour, so one table serves all tissues.
    /// </summary>
    private static readonly Vector3[] Lights =
        [.. Enumerable.Range(0, 256 * 256).Select(i => Tissue.Lighting(At(i % 256 - 128, i / 256 - 128) / LeanSteps))];

    /// <summary>A small square picture from a colour with alpha for each point between -1 and 1.</summary>
    public static SKImage Stamp(int side, Func<Vector2, Vector4> colour) => Image(side, side, SKAlphaType.Unpremul,
        [.. Enumerable.Range(0, side * side).Select(i => Pack(colour(At(i % side + 0.5f, i / side + 0.5f) * 2 / side - Vector2.One)))]);

    /// <summary>What to fill the path with on this canvas; null when it is out of sight.</summary>
    /// <param name="depth">The width of its rounded edge. Below 0 it is a hollow.</param>
    public static SKShader? Shader(SKCanvas canvas, SKPath path, Tissue tissue, float depth)
    {
        SKMatrix toDevice = canvas.TotalMatrix;
        // The root of the determinant is the canvas's scale, so the edge is in screen pixels: a
        // depth of 10 under a zoom of 3 gives 30.
        float edge = Abs(depth) * Sqrt(Abs(toDevice.ScaleX * toDevice.ScaleY - toDevice.SkewX * toDevice.SkewY));
        SKRect whole = toDevice.MapRect(path.Bounds);
        // With an edge of 10, a 60 by 60 shape keeps cells of 1 and a 100 by 100 one gets 2. Cells
        // of 4 would swallow a relief.
        int cell = edge > 40 && tissue.Relief == null
            ? 4 : edge > 7 && whole.Width * whole.Height > 4000 || whole.Width * whole.Height > 60000 ? 2 : 1;
        // Two blurs of this reach spread about one edge width. The margin covers both, so that the
        // cut border of the mask does not bend heights in view.
        float reach = Max(1, edge / cell / 2), margin = cell * (2 * reach + 3);
        SKRect seen = SKRect.Intersect(SKRect.Inflate(whole, margin, margin), SKRect.Inflate(canvas.DeviceClipBounds, margin, margin));
        if (seen.Width < 4 * cell || seen.Height < 4 * cell || !whole.IntersectsWith(canvas.DeviceClipBounds)) return null;

        // The cells keep their places on the screen, or a moving outline would shimmer.
        SKMatrix toCells =
            toDevice.PostConcat(SKMatrix.CreateScaleTranslation(1f / cell, 1f / cell, -Floor(seen.Left / cell), -Floor(seen.Top / cell)));
        (int width, int height) = ((int)(seen.Width / cell) + 2, (int)(seen.Height / cell) + 2);
        using var mask = new SKBitmap(new SKImageInfo(width, height, SKColorType.Alpha8));
        using (var masking = new SKCanvas(mask))
        using (var paint = new SKPaint { IsAntialias = true })
        {
            masking.Clear();
            masking.SetMatrix(toCells);
            masking.DrawPath(path, paint);
        }
        SKMatrix fromCells = toCells.Invert();
        using var lit = Light(mask, reach, tissue, depth < 0, fromCells);
        return lit.ToShader(SKShaderTileMode.Clamp, SKShaderTileMode.Clamp,
            cell == 1 ? SKSamplingOptions.Default : Brush.Smooth, fromCells);
    }

    private static SKImage Light(SKBitmap mask, float reach, Tissue tissue, bool hollow, SKMatrix place)
    {
        (int width, int height) = (mask.Width, mask.Height);
        ReadOnlySpan<byte> covered = mask.GetPixelSpan();
        // Rented arrays may be longer than asked for and hold old values, hence the explicit
        // bounds and the full fill below.
        float[] heights = ArrayPool<float>.Shared.Rent(width * height), turned = ArrayPool<float>.Shared.Rent(width * height);
        uint[] pixels = ArrayPool<uint>.Shared.Rent(width * height);
        for (int i = 0; i < width * height; i++) heights[i] = covered[i] / 255f;
        BlurAndTurn(heights, turned, width, height, reach);
        // Swapping width and height blurs the columns and turns the picture upright again.
        BlurAndTurn(turned, heights, height, width, reach);

        Array.Fill(pixels, Pack(new(tissue.Shade, 1)), 0, width * height);
        // Brings the slope at the outline to a lean of about 1: with a reach of 4 the box is 9
        // cells wide, so the height changes by 1/9 a cell, 2/9 between both neighbours, times 4.5.
        // A hollow leans the other way.
        float steepness = (reach + 0.5f) * (hollow ? -0.85f : 1);
        var toDrawing = new Matrix3x2(place.ScaleX, place.SkewY, place.SkewX, place.ScaleY, place.TransX, place.TransY);
        for (int y = 1; y < height - 1; y++)
            for (int x = 1, i = y * width + 1; x < width - 1; x++, i++)
            {
                // Cells next to a covered one are lit too, since smoothing can blend them into the
                // edge.
                if ((covered[i] | covered[i - 1] | covered[i + 1] | covered[i - width] | covered[i + width]) == 0) continue;
                Vector3 fine = tissue.Relief?[Vector2.Transform(At(x, y), toDrawing)] ?? default;
                Vector2 lean = At(heights[i - 1] - heights[i + 1], heights[i - width] - heights[i + width]) * steepness + fine.AsVector2();
                // This lies between 1.5 and 255.5, so the cast below stays inside the table.
                lean = Vector2.Clamp(lean, -Vector2.One, Vector2.One) * LeanSteps + At(128.5f, 128.5f);
                Vector3 lighting = Lights[(int)lean.Y * 256 + (int)lean.X];
                lighting.X += fine.Z;
                // A hollow is darkest at its rim: a height of 0.5 leaves 0.55 of the direct light,
                // half the gleam and nothing from the far side.
                if (hollow) lighting *= new Vector3(0.1f + 0.9f * heights[i], 0.5f, 0);
                pixels[i] = Pack(new(tissue.Under(lighting), 1));
            }
        SKImage image = Image(width, height, SKAlphaType.Opaque, pixels.AsSpan(0, width * height));
        ArrayPool<float>.Shared.Return(heights);
        ArrayPool<float>.Shared.Return(turned);
        ArrayPool<uint>.Shared.Return(pixels);
        return image;
    }

    /// <summary>Blurs each row twice and writes it as a column. The reach need not be whole, so that it can grow smoothly.</summary>
    private static void BlurAndTurn(float[] from, float[] to, int width, int height, float reach)
    {
        // With a reach of 2.5, five cells count in full and the two beyond them by half, all
        // divided by 6. The padding stays zero.
        int whole = (int)reach, pad = whole + 1;
        float part = reach - whole, scale = 1 / (2 * reach + 1);
        float[] row = new float[width + 2 * pad + 1], once = new float[row.Length];
        for (int y = 0; y < height; y++)
        {
            Array.Copy(from, y * width, row, pad, width);
            Box(row, once, pad, 1);
            Box(once, to, y, height);
        }

        void Box(float[] source, float[] target, int first, int stride)
        {
            float sum = 0;
            // The sum starts centred on the first cell and then slides, so its cost does not grow
            // with the reach.
            for (int i = 1; i <= 2 * whole + 1; i++) sum += source[i];
            for (int x = 0; x < width; x++)
            {
                float ahead = source[x + 2 * pad];
                target[first + x * stride] = (sum + part * (source[x] + ahead)) * scale;
                sum += ahead - source[x + 1];
            }
        }
    }

    private static uint Pack(Vector4 colour)
    {
        // With 255.4, truncation gives 255 for 1 and cannot overflow into the next byte.
        colour = Vector4.Clamp(colour, Vector4.Zero, Vector4.One) * 255.4f;
        return (uint)((int)colour.Z | (int)colour.Y << 8 | (int)colour.X << 16 | (int)colour.W << 24);
    }

    private static SKImage Image(int width, int height, SKAlphaType alpha, ReadOnlySpan<uint> pixels) =>
        SKImage.FromPixelCopy(new SKImageInfo(width, height, SKColorType.Bgra8888, alpha), MemoryMarshal.AsBytes(pixels));
}
