using SkiaSharp;

namespace Engine.Canvas;

/// <summary>How a picture meets a rectangle of another shape: whole and centred, filling it with the rest cut off, or distorted.</summary>
public enum ImageFit { Contain, Cover, Stretch }

/// <summary>Shows a sprite, a picture or a render texture, multiplied by its colour. With none of them it is a plain box.</summary>
public class Image : Box
{
    private PaintedSurface? surface;
    private object? source;
    private Picture? ofSprite;

    public Sprite? Sprite { get => source as Sprite; set => Show(value); }

    /// <summary>The picture shown, also when it came as a sprite.</summary>
    public Picture? Picture { get => source as Picture ?? (ofSprite ??= Sprite?.Picture); set => Show(value); }

    /// <summary>Shown live: the canvas follows what a camera draws into it.</summary>
    public RenderTexture? Texture { get => source as RenderTexture; set => Show(value); }

    public MovingPicture? Moving { get => source as MovingPicture; set => Show(value); }

    /// <summary>Vector sprites are never cut: for them, cover is contain.</summary>
    public ImageFit Fit
    {
        get;
        set
        {
            if (SetLook(ref field, value)) surface?.Stale = true;
        }
    }

    /// <summary>Whether an image without a source shows its colour; off for an icon whose sprite is still to come.</summary>
    public bool FillsWhenEmpty { get; set => SetLook(ref field, value); } = true;

    protected override void OnDisabled()
    {
        surface?.Release();
        ofSprite = null;
        base.OnDisabled();
    }

    internal override void Emit(in Placement at, List<Quad> quads)
    {
        if (Sprite is { Drawing: not null } sprite) EmitDrawing(at, sprite, quads);
        else if (Picture is { } picture) EmitPixels(at, picture, new(picture.Width, picture.Height), quads);
        else if (Texture is { } texture) EmitPixels(at, texture, new(texture.Width, texture.Height), quads);
        else if (Moving is { } moving) EmitPixels(at, moving, new(moving.Width, moving.Height), quads);
        else if (FillsWhenEmpty) base.Emit(at, quads);
    }

    private void Show(object? value)
    {
        if (!SetLook(ref source, value)) return;
        surface?.Stale = true;
        ofSprite = null;
    }

    private static Rect Centered(Vector2 inner, Vector2 outer) => Scene.Rect.Between((outer - inner) / 2, (outer + inner) / 2);

    private static Vector2 Contained(Vector2 shape, Vector2 room) => shape * Math.Min(room.X / shape.X, room.Y / shape.Y);

    private void EmitDrawing(in Placement at, Sprite sprite, List<Quad> quads)
    {
        surface ??= new();
        float scale = surface.ScaleFor(at);
        if (!surface.IsCurrent(at.Size, scale))
        {
            var room = Areas.Snap(at.Size * scale);
            var box = Centered(Fit == ImageFit.Stretch ? room : Contained(sprite.Size, room), room).Snapped();
            SKRect into = new(box.Min.X, box.Min.Y, box.Max.X, box.Max.Y);
            var area = PaintedSurface.Enclose(into);
            if (box.IsEmpty || PaintedSurface.Locate(at, area, scale).Bounds.IsEmpty) return;
            using var canvas = surface.BeginPaint(area, at.Size, scale);
            sprite.Draw(canvas, into);
        }
        surface.Shown(at, ShownColor).AddTo(quads);
    }

    private void EmitPixels(in Placement at, object pixels, Vector2 shape, List<Quad> quads)
    {
        var quad = Shape(at, Centered(Fit == ImageFit.Contain ? Contained(shape, at.Size) : at.Size, at.Size));
        EmitShadow(at, quad, quads);
        quad.Fill = quad.FillEnd = Quad.Premultiplied(ShownColor, at.Alpha);
        (quad.Source, quad.SourceVersion) = (pixels, Texture?.Version ?? Moving?.Version ?? 0);
        quad.SourceArea = Centered(Fit == ImageFit.Cover ? Contained(at.Size, shape) / shape : Vector2.One, Vector2.One);
        quad.AddTo(quads);
    }
}
