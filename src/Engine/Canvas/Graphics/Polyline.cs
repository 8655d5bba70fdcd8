/*
 * Draws a line through stored points by one of two paths, chosen by their number. Two points
 * become a single rounded quad, worked out straight in screen pixels; any other number goes
 * through the painted surface of the base class, which calls PaintBounds and then Paint. Points
 * count y upwards from the bottom, Skia counts it downwards from the top, so both methods flip y
 * with the rectangle's height.
 */
using SkiaSharp;

namespace Engine.Canvas;

/// <summary>A smooth line through local points, with round joins and ends. It lets the pointer through.</summary>
public sealed class Polyline : PaintedGraphic
{
    private readonly List<Vector2> points = [];

    public Polyline() => BlocksPointer = false;

    /// <summary>In UI units.</summary>
    public float Thickness { get; set => SetPainted(ref field, value); } = 4;

    /// <summary>Units from the rectangle's bottom left corner; they may lie outside it.</summary>
    public IReadOnlyList<Vector2> Points => points;

    public void SetPoints(params ReadOnlySpan<Vector2> through)
    {
        // Equal points return early, as Repaint would discard the painted pixels and rebuild the
        // display list.
        if (through.SequenceEqual(System.Runtime.InteropServices.CollectionsMarshal.AsSpan(points))) return;
        points.Clear();
        points.AddRange(through);
        Repaint();
    }

    protected override SKRect PaintBounds(Vector2 size, float scale)
    {
        // Empty bounds make the base Emit return before Paint, which relies on there being a first
        // point.
        if (points.Count == 0) return SKRect.Empty;
        Vector2 min = points.Aggregate(Vector2.Min), max = points.Aggregate(Vector2.Max);
        // Half the stroke plus a pixel for the smoothed edge: thickness 4 at scale 2 reaches 5
        // pixels.
        float reach = Thickness * scale / 2 + 1;
        return SKRect.Inflate(new(min.X * scale, (size.Y - max.Y) * scale, max.X * scale, (size.Y - min.Y) * scale), reach, reach);
    }

    protected override void Paint(SKCanvas canvas, Vector2 size, float scale)
    {
        using var paint = Pens.Round(Thickness * scale);
        using var builder = new SKPathBuilder();
        builder.MoveTo(points[0].X * scale, (size.Y - points[0].Y) * scale);
        foreach (var point in points) builder.LineTo(point.X * scale, (size.Y - point.Y) * scale);
        using var path = builder.Detach();
        canvas.DrawPath(path, paint);
    }

    internal override void Emit(in Placement at, List<Quad> quads)
    {
        if (points.Count == 2) EmitStraight(at, quads);
        else base.Emit(at, quads);
    }

    // Leader lines follow the camera every frame: a turned pill needs no painting.
    private void EmitStraight(in Placement at, List<Quad> quads)
    {
        Vector2 from = Vector2.Transform(points[0], at.ToScreen), along = Vector2.Transform(points[1], at.ToScreen) - from;
        float width = Math.Max(1, Thickness * at.Scale);
        var color = Quad.Premultiplied(ShownColor, at.Alpha);
        // Shifting by half the width first makes the pill turn about the centre of its round
        // start, which then lands on the first point. Points 100 pixels apart with width 4 give a
        // pill of 104 by 4.
        var toScreen = Matrix3x2.CreateTranslation(new Vector2(-width / 2)) * Matrix3x2.CreateRotation(MathF.Atan2(along.Y, along.X));
        toScreen.Translation += from;
        Quad pill = new() { ToScreen = toScreen, Size = new(along.Length() + width, width), Radii = new(width / 2), Clip = at.Clip };
        pill.Fill = pill.FillEnd = color;
        pill.AddTo(quads);
    }
}
