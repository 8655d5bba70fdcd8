namespace Engine.Canvas;

public enum AspectMode { FitInParent, CoverParent, HeightFromWidth, WidthFromHeight }

/// <summary>Keeps its rectangle at a ratio of width to height.</summary>
public sealed class AspectFitter : UiComponent, ILayoutFitter, ILayoutSize
{
    public AspectMode Mode { get; set => SetLayout(ref field, value); }
    public float Ratio { get; set => SetLayout(ref field, float.IsFinite(value) && value > 0 ? value : 1); } = 1;

    public LayoutSize Measure(int axis) =>
        axis == 1 && Mode == AspectMode.HeightFromWidth ? new(Preferred: Rect.Width / Ratio) : LayoutSize.None;

    public void Fit(int axis)
    {
        // Only the second pass knows both sides.
        if (axis == 0) return;
        if (Mode == AspectMode.HeightFromWidth) Rect.Height = Rect.Width / Ratio;
        else if (Mode == AspectMode.WidthFromHeight) Rect.Width = Rect.Height * Ratio;
        else if (Rect.Parent is { } parent) FitTo(parent.Size);
    }

    private void FitTo(Vector2 room)
    {
        float width = Mode == AspectMode.FitInParent ? Math.Min(room.X, room.Y * Ratio) : Math.Max(room.X, room.Y * Ratio);
        // Stretched anchors make a change of the parent's size reach this fitter.
        (Rect.AnchorMin, Rect.AnchorMax) = (Vector2.Zero, Vector2.One);
        Rect.SizeDelta = new Vector2(width, width / Ratio) - room;
    }
}
