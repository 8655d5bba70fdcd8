/*
 * Walks a layout line by line and gathers neighbouring cells of equal face and style into one run,
 * so that a run costs a single text draw. Paint sets the scale and a pen for each line, PaintCells
 * moves the pen and decides where a run ends, Append collects the glyphs, and Flush draws them and
 * empties the lists. The paint, builder and lists are static and shared by all calls, so two
 * threads must not paint at once.
 */
using System.Runtime.InteropServices;
using SkiaSharp;

namespace Engine.Canvas.Text;

/// <summary>Draws layouts, one run for each stretch of a line that shares face, size and colour.</summary>
public static class TextPainter
{
    private static readonly SKPaint Ink = new() { IsAntialias = true };
    private static readonly SKTextBlobBuilder Builder = new();
    private static readonly List<ushort> RunGlyphs = [];
    private static readonly List<SKPoint> RunPlaces = [];

    /// <summary>Draws into a box, in units, whose top left is the canvas's origin. The colour's alpha fades tagged colours too.</summary>
    public static void Paint(SKCanvas canvas, TextLayout layout, Vector2 box, float pixelsPerUnit, SKColor color)
    {
        using var restore = new SKAutoCanvasRestore(canvas);
        canvas.Scale(pixelsPerUnit);
        foreach (var line in layout.Lines)
        {
            // A baseline on a whole pixel keeps the letters' feet sharp.
            var origin = layout.OriginOf(line, box);
            var pen = new SKPoint(origin.X, MathF.Round((origin.Y + line.Baseline - line.Top) * pixelsPerUnit) / pixelsPerUnit);
            // The pen goes by reference, so the ellipsis starts where the line's last cell ended.
            PaintCells(canvas, layout.Shaped.Cells.AsSpan(line.Start..line.End), ref pen, color);
            if (line.HasEllipsis)
                PaintCells(canvas, [layout.EllipsisOf(line)], ref pen, color);
        }
    }

    private static void PaintCells(SKCanvas canvas, ReadOnlySpan<TextCell> cells, ref SKPoint pen, SKColor color)
    {
        TextCell run = default;
        foreach (var cell in cells)
        {
            // A cell without a face draws nothing but still moves the pen. The run goes on across
            // it, since glyph places are absolute.
            if (cell.Face is not null)
            {
                if (cell.Face != run.Face || cell.Style != run.Style)
                    Flush(canvas, run, color);
                run = cell;
                Append(cell, pen);
            }
            pen.X += cell.Advance;
        }
        Flush(canvas, run, color);
    }

    private static void Append(in TextCell cell, SKPoint pen)
    {
        float size = cell.Style.Size;
        foreach (var glyph in cell.Glyphs)
        {
            RunGlyphs.Add(glyph.Id);
            RunPlaces.Add(new SKPoint(pen.X + glyph.OffsetX * size, pen.Y + glyph.OffsetY * size));
            pen.X += glyph.Advance * size;
        }
    }

    private static void Flush(SKCanvas canvas, in TextCell run, SKColor color)
    {
        if (run.Face is null) return;

        var font = run.Face.AtSize(run.Style.Size);
        Builder.AddPositionedRun(CollectionsMarshal.AsSpan(RunGlyphs), font, CollectionsMarshal.AsSpan(RunPlaces));
        RunGlyphs.Clear();
        RunPlaces.Clear();
        using var blob = Builder.Build();
        // A cell's own colour is faded by multiplying the alphas: 128 under 128 gives 128 * 128 /
        // 255 = 64.
        Ink.Color = run.Style.Color is { } own ? own.WithAlpha((byte)(own.Alpha * color.Alpha / 255)) : color;
        if (blob is not null)
            canvas.DrawText(blob, 0, 0, Ink);
    }
}
