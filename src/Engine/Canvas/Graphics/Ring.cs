using SkiaSharp;

namespace Engine.Canvas;

/// <summary>A circle's outline, filled clockwise from the top: a progress ring or, turned, a spinner.</summary>
public sealed class Ring : PaintedGraphic
{
    /// <summary>0 to 1.</summary>
    public float Amount { get; set => SetPainted(ref field, Math.Clamp(value, 0, 1)); } = 1;

    public float Thickness { get; set => SetPainted(ref field, value); } = 6;

    protected override void Paint(SKCanvas canvas, Vector2 size, float scale)
    {
        using var paint = Pens.Round(Thickness * scale);
        var center = size * scale / 2;
        float radius = (Math.Min(size.X, size.Y) - Thickness) * scale / 2;
        canvas.DrawArc(new(center.X - radius, center.Y - radius, center.X + radius, center.Y + radius), -90, 360 * Amount, false, paint);
    }
}
