namespace Engine.Canvas;

/// <summary>Overrides what a rectangle asks of its group. A value of -1 is not set.</summary>
public sealed class LayoutElement : UiComponent, ILayoutSize
{
    public float MinWidth { get; set => SetLayout(ref field, value); } = -1;
    public float MinHeight { get; set => SetLayout(ref field, value); } = -1;
    public float PreferredWidth { get; set => SetLayout(ref field, value); } = -1;
    public float PreferredHeight { get; set => SetLayout(ref field, value); } = -1;

    /// <summary>This element's share of spare room; 0 keeps its size even in a group that expands its children.</summary>
    public float FlexibleWidth { get; set => SetLayout(ref field, value); } = -1;
    public float FlexibleHeight { get; set => SetLayout(ref field, value); } = -1;

    /// <summary>The group leaves this rectangle to its own anchors.</summary>
    public bool IgnoreLayout { get; set => SetLayout(ref field, value); }

    public int LayoutPriority => 1;

    public LayoutSize Measure(int axis) =>
        axis == 0 ? new(MinWidth, PreferredWidth, FlexibleWidth) : new(MinHeight, PreferredHeight, FlexibleHeight);
}
