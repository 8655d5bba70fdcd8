using SkiaSharp;

namespace Engine.Canvas;

/// <summary>A shipped image found by its resource path: a vector drawing, which is sharp at any size, or a picture.</summary>
public sealed class Sprite
{
    private static readonly Dictionary<string, Sprite> drawings = [];

    private WeakReference<Picture?>? deferred;

    private Sprite(string path) => Path = path;

    public string Path { get; }
    public string Name => Path[(Path.LastIndexOf('/') + 1)..];
    public Picture? Picture { get => field ?? ReadDeferred(); private init; }
    public Vector2 Size => Drawing?.Size ?? (Picture is { } picture ? new(picture.Width, picture.Height) : Vector2.One);

    /// <summary>The most pixels in which it will be shown. A picture that is yet to be decoded may then come out smaller.</summary>
    public Vector2 Room
    {
        get;
        set
        {
            if (field != value) deferred?.SetTarget(null);
            field = value;
        }
    } = new(float.PositiveInfinity);

    internal SvgDrawing? Drawing { get; private init; }

    /// <summary>What is missing or damaged is a warning and reads as null.</summary>
    public static Sprite? Load(string path)
    {
        if (drawings.TryGetValue(path, out var known)) return known;
        var sprite = Resources.Load(path, bytes => Decode(bytes, path), ".svg", ".png", ".jpg", ".jpeg");
        // Drawings are tiny; a picture is kept only by those who show it.
        if (sprite?.Drawing != null) drawings[path] = sprite;
        return sprite;
    }

    /// <summary>
    /// A picture that is decoded only when it is shown, and kept only as long: for the thumbnails and illustrations of hundreds of
    /// records. Null, without a warning, when there is no such resource.
    /// </summary>
    public static Sprite? Find(string path) => Resources.Exists(path) ? new(path) { deferred = new(null) } : null;

    public static Sprite FromSvg(string svg, string path = "") => new(path) { Drawing = new SvgDrawing(svg) };

    public static Sprite From(Picture picture, string path = "") => new(path) { Picture = picture };

    /// <summary>Draws a vector sprite into a box of the canvas.</summary>
    public void Draw(SKCanvas canvas, SKRect into) => Drawing?.Draw(canvas, into);

    public Picture ToPicture(int width, int height)
    {
        if (Picture is { } picture) return picture.Scaled(width, height);
        using var surface = SKSurface.Create(new SKImageInfo(width, height));
        Draw(surface.Canvas, SKRect.Create(width, height));
        return Picture.From(surface);
    }

    private Picture? ReadDeferred()
    {
        if (deferred == null) return null;
        if (deferred.TryGetTarget(out var picture)) return picture;

        // A damaged file is reported once, not in every frame.
        picture = Resources.LoadPicture(Path, Room);
        deferred = picture == null ? null : new(picture);
        return picture;
    }

    private static Sprite? Decode(byte[] bytes, string path)
    {
        if (Picture.Decode(bytes) is { } picture) return From(picture, path);
        try
        {
            return FromSvg(System.Text.Encoding.UTF8.GetString(bytes).TrimStart('\uFEFF'), path);
        }
        catch (Exception fault) when (fault is FormatException or System.Xml.XmlException)
        {
            return null;
        }
    }
}
