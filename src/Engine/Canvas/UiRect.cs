namespace Engine.Canvas;

/// <summary>
/// A rectangle placed in its parent's by anchors, pivot, position and size, all in UI units with y up.
/// Local points count from the rectangle's own bottom left corner.
/// </summary>
public sealed class UiRect : UiComponent
{
    private static readonly Vector2 Middle = new(0.5f);

    private readonly List<UiRect> children = [];
    private bool childrenStale = true;
    private Vector2 anchorMin = Middle, anchorMax = Middle, pivot = Middle;
    private Vector2 anchoredPosition, sizeDelta = new(100);

    internal LayoutState Layout = new();

    /// <summary>Set on the rectangle that a canvas sits on.</summary>
    internal UiCanvas? OwnCanvas;

    public Vector2 AnchorMin { get => anchorMin; set => SetLayout(ref anchorMin, value); }
    public Vector2 AnchorMax { get => anchorMax; set => SetLayout(ref anchorMax, value); }
    public Vector2 Pivot { get => pivot; set => SetLook(ref pivot, value); }

    /// <summary>Where the pivot stands, measured from the same spot between the anchors.</summary>
    public Vector2 AnchoredPosition { get => anchoredPosition; set => SetLook(ref anchoredPosition, value); }

    /// <summary>How much larger the rectangle is than the span of its anchors.</summary>
    public Vector2 SizeDelta { get => sizeDelta; set => SetLayout(ref sizeDelta, value); }

    public Vector2 LocalScale { get; set => SetLook(ref field, value); } = Vector2.One;

    /// <summary>Degrees about the pivot, anticlockwise.</summary>
    public float Rotation { get; set => SetLook(ref field, value); }

    public float X { get => anchoredPosition.X; set => AnchoredPosition = new(value, Y); }
    public float Y { get => anchoredPosition.Y; set => AnchoredPosition = new(X, value); }

    public Vector2 Size => SizeWithin(ParentSize);
    public float Width { get => Size.X; set => SetSize(0, value); }
    public float Height { get => Size.Y; set => SetSize(1, value); }

    /// <summary>The bottom left corner, measured from the lower anchors.</summary>
    public Vector2 OffsetMin { get => anchoredPosition - sizeDelta * pivot; set => SetOffsets(value, OffsetMax); }

    /// <summary>The top right corner, measured from the upper anchors.</summary>
    public Vector2 OffsetMax { get => OffsetMin + sizeDelta; set => SetOffsets(OffsetMin, value); }

    public UiRect? Parent => Object.Parent?.Get<UiRect>();

    public UiCanvas? Canvas => Parent is { } parent ? parent.Canvas : OwnCanvas;

    /// <summary>The rectangles directly below, active or not, in drawing order.</summary>
    public IReadOnlyList<UiRect> Children
    {
        get
        {
            if (childrenStale || !IsAwake) CollectChildren();
            return children;
        }
    }

    /// <summary>The pivot in screen pixels.</summary>
    public Vector2 ScreenPosition
    {
        get => LocalToScreen(pivot * Size);
        set
        {
            if (Parent is { } parent) AnchoredPosition = parent.ScreenToLocal(value) - AnchorPoint(parent.Size);
        }
    }

    /// <summary>The upright box round the rectangle, in screen pixels.</summary>
    public Rect ScreenArea => Areas.Around(Size, ToScreen);

    public Matrix3x2 ToScreen => Parent is { } parent ? ToParent(parent.Size) * parent.ToScreen : ToParent(default);

    private Vector2 ParentSize => Parent?.Size ?? default;

    public void SetSize(int axis, float size) =>
        SizeDelta = sizeDelta.WithElement(axis, size - ParentSize[axis] * (anchorMax - anchorMin)[axis]);

    public void SetOffsets(Vector2 min, Vector2 max)
    {
        SizeDelta = max - min;
        AnchoredPosition = min + sizeDelta * pivot;
    }

    public Vector2 LocalToScreen(Vector2 local) => Vector2.Transform(local, ToScreen);

    public Vector2 ScreenToLocal(Vector2 pixels) =>
        Matrix3x2.Invert(ToScreen, out var inverse) ? Vector2.Transform(pixels, inverse) : default;

    public bool ContainsScreenPoint(Vector2 pixels) =>
        Matrix3x2.Invert(ToScreen, out var inverse) && Areas.OfSize(Size).Contains(Vector2.Transform(pixels, inverse));

    /// <summary>Bottom left, top left, top right and bottom right, in screen pixels.</summary>
    public Vector2[] ScreenCorners()
    {
        var size = Size;
        return [LocalToScreen(default), LocalToScreen(new(0, size.Y)), LocalToScreen(size), LocalToScreen(new(size.X, 0))];
    }

    /// <summary>What this rectangle asks for along an axis (0 across, 1 up). Heights hold for the present width.</summary>
    public LayoutSize Measure(int axis) => LayoutPass.Measure(this, axis);

    /// <summary>Has the layout round this rectangle worked out again before the next drawing.</summary>
    public void MarkLayoutDirty()
    {
        DisplayList.Invalidate();
        for (var rect = this; rect != null; rect = rect.Parent) rect.Layout.Invalidate();
    }

    /// <summary>Lays out this rectangle and all below it now, even while it is hidden.</summary>
    public void RebuildLayout()
    {
        MarkLayoutDirty();
        LayoutPass.Run(this);
    }

    /// <summary>Puts the rectangle where a group wants it: <paramref name="start"/> counts from the left or from the top.</summary>
    internal void Place(int axis, float start, float size)
    {
        // The group is at work already, so there is nobody to tell.
        anchorMin = anchorMax = Vector2.UnitY;
        sizeDelta[axis] = size;
        anchoredPosition[axis] = axis == 0 ? start + size * pivot.X : -start - size * (1 - pivot.Y);
    }

    internal Vector2 SizeWithin(Vector2 parentSize) =>
        OwnCanvas is { IsRoot: true } canvas ? canvas.Size : parentSize * (anchorMax - anchorMin) + sizeDelta;

    internal Matrix3x2 ToParent(Vector2 parentSize)
    {
        if (OwnCanvas is { IsRoot: true } canvas) return Matrix3x2.CreateScale(canvas.ScaleFactor);
        var matrix = Matrix3x2.CreateTranslation(-pivot * SizeWithin(parentSize)) * Matrix3x2.CreateScale(LocalScale);
        if (Rotation != 0) matrix *= Matrix3x2.CreateRotation(float.DegreesToRadians(Rotation));
        matrix.Translation += AnchorPoint(parentSize) + anchoredPosition;
        return matrix;
    }

    protected override void Wake()
    {
        OnChildrenChanged();
        Parent?.OnChildrenChanged();
    }

    protected internal override void OnChildrenChanged()
    {
        childrenStale = true;
        MarkLayoutDirty();
    }

    private Vector2 AnchorPoint(Vector2 parentSize) => parentSize * (anchorMin + (anchorMax - anchorMin) * pivot);

    private void CollectChildren()
    {
        children.Clear();
        for (int i = 0; i < Object.Children.Count; i++)
        {
            var child = Object.Children[i];
            // A plain holder in the middle of the UI would otherwise hide everything below it.
            var rect = child.Get<UiRect>() ?? (child.Children.Count > 0 ? child.Add<UiRect>().Stretch() : null);
            if (rect != null) children.Add(rect);
        }
        childrenStale = false;
    }
}
