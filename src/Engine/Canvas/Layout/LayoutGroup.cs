/*
 * Gives layout groups their common padding, alignment and child list, while subclasses measure the
 * content and place it one axis at a time.
 */
namespace Engine.Canvas;

/// <summary>Places the active children of its rectangle.</summary>
public abstract class LayoutGroup : UiComponent, ILayoutSize
{
    private readonly List<UiRect> members = [];

    public Edges Padding { get; set => SetLayout(ref field, value); }

    /// <summary>Where the children go when they leave room.</summary>
    public Align Alignment { get; set => SetLayout(ref field, value); }

    public abstract LayoutSize Measure(int axis);

    internal abstract void Arrange(int axis, Vector2 size);

    /// <summary>
    /// Refills and returns the same list on each call, so a result holds only until the next call
    /// on this group.
    /// </summary>
    protected List<UiRect> Members()
    {
        members.Clear();
        var children = Rect.Children;
        for (int i = 0; i < children.Count; i++)
        {
            var child = children[i].Object;
            // A disabled LayoutElement cannot take its child out.
            if (child.ActiveSelf && child.Get<LayoutElement>() is not { Enabled: true, IgnoreLayout: true }) members.Add(children[i]);
        }
        return members;
    }
}
