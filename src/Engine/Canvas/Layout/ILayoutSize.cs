namespace Engine.Canvas;

/// <summary>What something asks for along one axis, in UI units. A negative value is "not set".</summary>
public readonly record struct LayoutSize(float Min = -1, float Preferred = -1, float Flexible = -1)
{
    public static readonly LayoutSize None = new(-1, -1, -1);
}

/// <summary>
/// A component with a say in its rectangle's size. It calls <see cref="UiRect.MarkLayoutDirty"/> when its answer changes.
/// </summary>
public interface ILayoutSize
{
    /// <summary>Of the components on one object, the highest that sets a value wins; among equals, the largest value.</summary>
    int LayoutPriority => 0;

    /// <summary>Axis 0 is the width. When axis 1 is asked, the rectangle has its final width.</summary>
    LayoutSize Measure(int axis);
}

/// <summary>A component that sizes its own rectangle.</summary>
public interface ILayoutFitter
{
    void Fit(int axis);
}
