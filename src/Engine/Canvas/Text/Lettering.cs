namespace Engine.Canvas.Text;

/// <summary>
/// The words that make and dress labels, like those of <see cref="Composing"/>:
/// <code>row.AddLabel("Title", "Femur", 32, ink).Styled(Font.Bold).OneLine().GrowWide();</code>
/// </summary>
public static class Lettering
{
    /// <summary>A label that wraps and starts at the top left.</summary>
    public static Label AddLabel(this UiComponent parent, string name, string text, float size, Color color) =>
        parent.Child<Label>(name).Set(label => (label.Text, label.FontSize, label.Color) = (text, size, color));

    public static T Styled<T>(this T label, Font font) where T : Label => label.Set(it => it.Font = font);

    public static T Aligned<T>(this T label, TextAnchor anchor) where T : Label => label.Set(it => it.Anchor = anchor);

    public static T Centered<T>(this T label) where T : Label => label.Aligned(TextAnchor.MiddleCenter);

    /// <summary>Does not wrap, and ends in "…" where it is too long.</summary>
    public static T OneLine<T>(this T label, TextAnchor anchor = TextAnchor.MiddleLeft) where T : Label =>
        label.Set(it => (it.Wrap, it.Overflow, it.Anchor) = (false, TextOverflow.Ellipsis, anchor));

    public static T ShrinksTo<T>(this T label, float minSize) where T : Label => label.Set(it => it.MinFontSize = minSize);

    /// <summary>Shows angle brackets as they are: for what the user typed.</summary>
    public static T Verbatim<T>(this T label) where T : Label => label.Set(it => it.IsRichText = false);
}
