using SkiaSharp;

namespace Engine.Canvas;

/// <summary>
/// A graphic that Skia paints at the size it is shown: only once it comes into view, and again only when its look changes.
/// </summary>
public abstract class PaintedGraphic : Graphic
{
    private readonly PaintedSurface surface = new();
    private Color paintedColor;

    /// <summary>How often this graphic was painted.</summary>
    public int PaintCount => surface.Version;

    /// <summary>
    /// False: paint in white, and the colour tints the result at no cost. True: paint in <see cref="Graphic.Color"/>, fully opaque.
    /// </summary>
    protected virtual bool PaintsOwnColor => false;

    public void Repaint()
    {
        surface.Stale = true;
        DisplayList.Invalidate();
    }

    /// <summary>
    /// Paints in pixels, from the rectangle's top left corner, y down. The size is in units, the scale in pixels per unit.
    /// </summary>
    protected abstract void Paint(SKCanvas canvas, Vector2 size, float scale);

    /// <summary>The pixels that <see cref="Paint"/> may touch; they may lie outside the rectangle.</summary>
    protected virtual SKRect PaintBounds(Vector2 size, float scale) => SKRect.Create(size.X * scale, size.Y * scale);

    /// <summary>Stores a value that the painted pixels depend on.</summary>
    protected bool SetPainted<T>(ref T field, T value)
    {
        if (!SetLook(ref field, value)) return false;
        Repaint();
        return true;
    }

    protected override void OnDisabled()
    {
        surface.Release();
        base.OnDisabled();
    }

    internal override void Emit(in Placement at, List<Quad> quads)
    {
        if (ShownColor.W <= 0) return;
        if (PaintsOwnColor && paintedColor != Color with { A = 1 }) surface.Stale = true;
        float scale = surface.ScaleFor(at);
        if (!surface.IsCurrent(at.Size, scale))
        {
            var area = PaintedSurface.Enclose(PaintBounds(at.Size, scale));
            if (area.Width <= 0 || area.Height <= 0 || PaintedSurface.Locate(at, area, scale).Bounds.IsEmpty) return;
            using var canvas = surface.BeginPaint(area, at.Size, scale);
            paintedColor = Color with { A = 1 };
            Paint(canvas, at.Size, scale);
        }
        surface.Shown(at, PaintsOwnColor ? Tint.Vector with { W = ShownColor.W } : ShownColor).AddTo(quads);
    }
}
