/*
 * Builds the white, antialiased stroke paint that line-like graphics draw with; the caller owns
 * the returned paint and disposes it.
 */
using SkiaSharp;

namespace Engine.Canvas;

public static class Pens
{
    /// <summary>A white, smooth stroke with round ends.</summary>
    public static SKPaint Round(float width) => new()
    {
        IsAntialias = true,
        IsStroke = true,
        Color = SKColors.White,
        StrokeWidth = width,
        StrokeCap = SKStrokeCap.Round,
        StrokeJoin = SKStrokeJoin.Round,
    };
}
