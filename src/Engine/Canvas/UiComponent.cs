namespace Engine.Canvas;

/// <summary>A component that lives on a UI rectangle.</summary>
public abstract class UiComponent : Component
{
    private UiRect? rect;

    /// <summary>The rectangle of this object; one is added when there is none.</summary>
    public UiRect Rect => rect ??= this as UiRect ?? Object.Get<UiRect>() ?? Object.Add<UiRect>();

    /// <summary>The scale factor of the canvas above, or 1 while there is none.</summary>
    public float PixelsPerUnit => Rect.Canvas?.ScaleFactor ?? 1;

    internal override void BeforeWake() => _ = Rect;

    protected override void OnEnabled() => Rect.MarkLayoutDirty();

    protected override void OnDisabled() => Rect.MarkLayoutDirty();

    /// <summary>Stores a value that changes the picture but no size.</summary>
    protected static bool SetLook<T>(ref T field, T value)
    {
        if (EqualityComparer<T>.Default.Equals(field, value)) return false;
        field = value;
        DisplayList.Invalidate();
        return true;
    }

    /// <summary>Stores a value that the layout depends on.</summary>
    protected bool SetLayout<T>(ref T field, T value)
    {
        if (!SetLook(ref field, value)) return false;
        if (IsAttached) Rect.MarkLayoutDirty();
        return true;
    }
}
