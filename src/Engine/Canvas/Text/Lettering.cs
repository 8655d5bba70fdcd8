namespace Engine.Canvas.Text;

/// <summary>
/// The words that make and dress labels and input fields, like those of <see cref="Composing"/>:
/// <code>row.AddLabel("Title", "Femur", 32, ink).Styled(Font.Bold).OneLine().GrowWide();</code>
/// </summary>
public static class Lettering
{
    /// <summary>A label that wraps and starts at the top left.</summary>
    public static Label AddLabel(this UiComponent parent, string name, string text, float size, Color color) =>
        parent.AddChild<Label>(name).Set(label => (label.Text, label.FontSize, label.Color) = (text, size, color));

    /// <summary>A field of one line on a transparent box, with an empty placeholder.</summary>
    public static InputField AddInputField(this UiComponent parent, string name, float size, Color color)
    {
        var field = parent.AddInputField<Label>(name, size);
        (field.TextLabel.Color, field.Placeholder.Color) = (color, color.WithAlpha(color.A * 0.65f));
        return field;
    }

    /// <summary>The same with text and placeholder of a kind of label that finds its own colour.</summary>
    public static InputField AddInputField<TLabel>(this UiComponent parent, string name, float size) where TLabel : Label, new()
    {
        var background = parent.AddBox(name, Color.Clear);
        return background.Object.Add(new InputField(InputFieldView.Create<TLabel>(background.Rect, size)));
    }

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
