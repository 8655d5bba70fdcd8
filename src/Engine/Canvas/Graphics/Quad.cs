namespace Engine.Canvas;

/// <summary>One rectangle for the compositor, in screen pixels. Colours are premultiplied.</summary>
internal record struct Quad
{
    /// <summary>From the quad's own pixels, counted from its bottom left, to the screen.</summary>
    public Matrix3x2 ToScreen;
    public Vector2 Size;
    public Vector4 Radii, Fill, FillEnd, Border;
    public bool GradientAcross;
    public float BorderWidth;

    /// <summary>Above 0 the quad is the shadow of its shape.</summary>
    public float Blur, Drop;

    /// <summary>A painted surface, a picture or a render texture, which the fill multiplies.</summary>
    public object? Source;
    public int SourceVersion;

    /// <summary>The part of the source that is shown, 0 to 1 from its bottom left.</summary>
    public Rect SourceArea;
    public ClipRegion Clip;

    /// <summary>How far the drawing reaches beyond the shape.</summary>
    public readonly float Margin => Blur > 0 ? Blur + Math.Abs(Drop) : IsUpright(ToScreen) ? 0 : 1;

    public readonly Rect Bounds => Areas.Around(Size, ToScreen).Grown(Margin * 1.5f).Intersect(Clip.Area);

    /// <summary>It covers whole pixels, and has no corner, border or round mask to work out.</summary>
    public readonly bool IsPlain => this is { ToScreen: { M11: 1, M12: 0, M21: 0, M22: 1 }, Blur: 0, BorderWidth: 0 }
        && Radii == default && Clip.Radii == default
        && Vector2.Round(ToScreen.Translation) == ToScreen.Translation && Vector2.Round(Size) == Size;

    /// <summary>A quad over a part of a placed rectangle; on whole pixels unless it is turned.</summary>
    public static Quad Covering(in Placement at, Rect part, bool freeStanding)
    {
        if (part.IsEmpty) return default;
        var toScreen = Matrix3x2.CreateTranslation(part.Min) * at.ToScreen;
        if (!IsUpright(toScreen))
            return new() { ToScreen = Matrix3x2.CreateScale(1 / at.Scale) * toScreen, Size = part.Size * at.Scale, Clip = at.Clip };

        var exact = Areas.Around(part.Size, toScreen);
        var snapped = exact.Snapped();
        // Neighbours share their edges, but hairlines and small free-standing shapes must keep their size wherever they stand.
        var own = Vector2.Max(Areas.Snap(exact.Size), Vector2.One);
        float small = freeStanding ? 64 : 4;
        Vector2 size = new(own.X < small ? own.X : snapped.Size.X, own.Y < small ? own.Y : snapped.Size.Y);
        return new() { ToScreen = Matrix3x2.CreateTranslation(snapped.Min), Size = size, Clip = at.Clip };
    }

    public static bool IsUpright(in Matrix3x2 matrix) => matrix is { M12: 0, M21: 0, M11: > 0, M22: > 0 };

    public static Vector4 Premultiplied(Vector4 color, float alpha) => (color with { W = 1 }) * Math.Clamp(color.W * alpha, 0, 1);

    /// <summary>Whether it is opaque in every pixel of an area.</summary>
    public readonly bool Hides(Rect area) => this is { Fill.W: 1, FillEnd.W: 1, Blur: 0, BorderWidth: 0, Source: null or MovingPicture }
        && IsUpright(ToScreen) && Radii == default && Clip.Radii == default && Bounds.Intersect(area) == area;

    /// <summary>The index of the frontmost quad that hides an area; -1 for none.</summary>
    public static int LastHiding(List<Quad> quads, Rect area)
    {
        int index = quads.Count - 1;
        while (index >= 0 && !quads[index].Hides(area)) index--;
        return index;
    }

    public readonly void AddTo(List<Quad> quads)
    {
        if ((Fill.W > 0 || FillEnd.W > 0 || Border.W > 0) && Size.X > 0 && !Bounds.IsEmpty) quads.Add(this);
    }
}
