namespace Engine.Canvas;

/// <summary>What the masks above leave of the screen: all of them as one box, and the innermost round one.</summary>
internal readonly record struct ClipRegion(Rect Area, Rect Rounded = default, Vector4 Radii = default);

/// <summary>A graphic with all that it inherits from the objects above it.</summary>
internal record struct Placement(Graphic Graphic, Matrix3x2 ToScreen, Vector2 Size, ClipRegion Clip, float Alpha, bool Blocks)
{
    public UiCanvas Canvas = null!;
    public int Layer, Sequence;

    /// <summary>Pixels per unit, local scales included.</summary>
    public readonly float Scale =>
        Math.Max(new Vector2(ToScreen.M11, ToScreen.M12).Length(), new Vector2(ToScreen.M21, ToScreen.M22).Length());

    public readonly bool IsVisible =>
        Alpha > 0 && Canvas.Draws && Scale > 0 && !Areas.Around(Size, ToScreen).Grown(0.5f).Intersect(Clip.Area).IsEmpty;

    public readonly bool IsHitBy(Vector2 point) =>
        Blocks && Graphic.BlocksPointer && Clip.Area.Contains(point) && Matrix3x2.Invert(ToScreen, out var inverse)
        && Areas.OfSize(Size).Grown(Graphic.HitMargin).Contains(Vector2.Transform(point, inverse));

    /// <summary>By how many pixels the point misses this, if it would hit it at the given least size; else infinity.</summary>
    public readonly float MissedBy(Vector2 point, float leastSize)
    {
        if (!Blocks || !Graphic.BlocksPointer || !Clip.Area.Contains(point)) return float.PositiveInfinity;
        var shown = Areas.Around(Size, ToScreen);
        var away = Vector2.Abs(point - shown.Center) - shown.Size / 2;
        var reach = Vector2.Max((new Vector2(leastSize) - shown.Size) / 2, default);
        return away.X <= reach.X && away.Y <= reach.Y ? Vector2.Max(away, default).Length() : float.PositiveInfinity;
    }
}

/// <summary>All graphics of all canvases from back to front, kept until something changes. Drawing and hit tests share it.</summary>
internal static class DisplayList
{
    private static readonly List<Placement> items = [];
    private static bool stale = true;

    /// <summary>Changes whenever the list was made anew.</summary>
    public static int Version { get; private set; }

    public static void Invalidate() => stale = true;

    public static List<Placement> Current()
    {
        UiCanvas.UpdateLayout();
        if (!stale) return items;
        stale = false;
        Version++;
        items.Clear();
        foreach (var canvas in UiCanvas.Active)
            if (canvas.IsRoot) Collect(canvas.Rect, new(null!, Matrix3x2.Identity, default, WholeScreen, 1, true) { Canvas = canvas });
        items.Sort(static (a, b) => (a.Canvas.SortOrder, a.Layer, a.Sequence).CompareTo((b.Canvas.SortOrder, b.Layer, b.Sequence)));
        return items;
    }

    /// <summary>Fills the list with what is to be drawn, painting whatever is in view and out of date.</summary>
    public static void Emit(List<Quad> quads)
    {
        quads.Clear();
        foreach (var item in Current())
            if (item.Canvas.Draws && item.Alpha > 0 && item.Scale > 0) item.Graphic.Emit(item, quads);
    }

    private static ClipRegion WholeScreen => new(Areas.OfSize(Screen.Size));

    private static void Collect(UiRect rect, Placement at)
    {
        at.ToScreen = rect.ToParent(at.Size) * at.ToScreen;
        at.Size = rect.SizeWithin(at.Size);
        var mask = Inherit(rect, ref at);

        var components = rect.Object.Components;
        for (int i = 0; i < components.Length; i++)
            if (components[i] is Graphic { Enabled: true } graphic) items.Add(at with { Graphic = graphic, Sequence = items.Count });

        if (mask != null) at.Clip = Narrowed(at, mask);
        var children = rect.Children;
        for (int i = 0; i < children.Count; i++)
            if (children[i].Object.ActiveSelf) Collect(children[i], at);
    }

    private static Mask? Inherit(UiRect rect, ref Placement at)
    {
        Mask? mask = null;
        var components = rect.Object.Components;
        for (int i = 0; i < components.Length; i++)
        {
            if (!components[i].Enabled) continue;
            if (components[i] is FadeGroup group) (at.Alpha, at.Blocks) = (at.Alpha * group.Alpha, at.Blocks && group.BlocksPointer);
            else if (components[i] is DrawLayer layer) (at.Layer, at.Clip) = (layer.Order, WholeScreen);
            else if (components[i] is Mask found) mask = found;
        }
        return mask;
    }

    private static ClipRegion Narrowed(in Placement at, Mask mask)
    {
        var own = Areas.Around(Vector2.Max(at.Size, default), at.ToScreen).Snapped();
        var area = at.Clip.Area.Intersect(own);
        return mask.Radius == default ? at.Clip with { Area = area } : new(area, own, mask.Radius.InPixels(at.Scale, own.Size));
    }
}
