using SkiaSharp;

namespace Engine.Canvas;

/// <summary>The pixels of one graphic, kept so that moving, fading and tinting it paints nothing.</summary>
internal sealed class PaintedSurface
{
    private const int LongestSide = 8192;

    private SKRectI bounds;
    private Vector2 paintedSize;
    private float paintedScale, lastScale, lastCanvasScale;
    private long lastFrame;

    /// <summary>Premultiplied RGBA, top row first.</summary>
    public SKBitmap? Pixels { get; private set; }

    public int Version { get; private set; }

    public bool Stale { get; set; } = true;

    /// <summary>The scale to paint at. While a scale is animated the old pixels are stretched; they are redone once it rests.</summary>
    public float ScaleFor(in Placement at)
    {
        float scale = MathF.Round(at.Scale * 4096) / 4096, canvasScale = at.Canvas.ScaleFactor;
        if (Math.Abs(scale - canvasScale) < 0.001f) scale = canvasScale;
        bool animated = Clock.Frame == lastFrame || Clock.Frame == lastFrame + 1 && scale != lastScale;
        bool settled = !animated || canvasScale != lastCanvasScale || Pixels == null;
        (lastScale, lastCanvasScale, lastFrame) = (scale, canvasScale, Clock.Frame);
        if (settled || scale == paintedScale) return scale;
        DisplayList.Invalidate();
        return Math.Max(paintedScale, canvasScale);
    }

    public bool IsCurrent(Vector2 size, float scale) => !Stale && size == paintedSize && scale == paintedScale;

    /// <summary>Whole pixels round the given bounds, within what a texture can hold.</summary>
    public static SKRectI Enclose(SKRect wanted)
    {
        var whole = SKRectI.Ceiling(wanted, outwards: true);
        return SKRectI.Create(whole.Left, whole.Top, Math.Min(whole.Width, LongestSide), Math.Min(whole.Height, LongestSide));
    }

    /// <summary>A cleared canvas whose origin is the rectangle's top left corner.</summary>
    public SKCanvas BeginPaint(SKRectI area, Vector2 size, float scale)
    {
        if (Pixels == null || area.Size != bounds.Size)
        {
            Pixels?.Dispose();
            Pixels = new SKBitmap(area.Width, area.Height, SKColorType.Rgba8888, SKAlphaType.Premul);
        }
        (bounds, paintedSize, paintedScale, Stale) = (area, size, scale, false);
        Version++;
        var canvas = new SKCanvas(Pixels);
        canvas.Clear();
        canvas.Translate(-area.Left, -area.Top);
        return canvas;
    }

    /// <summary>The quad that shows the painted pixels.</summary>
    public Quad Shown(in Placement at, Vector4 tint)
    {
        var quad = Locate(at, bounds, paintedScale);
        quad.Fill = quad.FillEnd = Quad.Premultiplied(tint, at.Alpha);
        (quad.Source, quad.SourceVersion, quad.SourceArea) = (this, Version, new(0, 0, 1, 1));
        return quad;
    }

    /// <summary>Where pixels painted at a scale land on the screen: one to one when nothing stretches or turns them.</summary>
    public static Quad Locate(in Placement at, SKRectI area, float scale)
    {
        var toScreen = Matrix3x2.CreateTranslation(area.Left, -area.Bottom) * Matrix3x2.CreateScale(1 / scale)
            * Matrix3x2.CreateTranslation(0, at.Size.Y) * at.ToScreen;
        if (Quad.IsUpright(toScreen) && Math.Abs(toScreen.M11 - 1) < 0.002f && Math.Abs(toScreen.M22 - 1) < 0.002f)
        {
            var topLeft = Areas.Snap(Vector2.Transform(new(0, at.Size.Y), at.ToScreen));
            toScreen = Matrix3x2.CreateTranslation(topLeft + new Vector2(area.Left, -area.Bottom));
        }
        return new() { ToScreen = toScreen, Size = new(area.Width, area.Height), Clip = at.Clip };
    }

    public void Release()
    {
        Pixels?.Dispose();
        (Pixels, Stale) = (null, true);
    }
}
