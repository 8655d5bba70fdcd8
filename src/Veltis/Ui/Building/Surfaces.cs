namespace Veltis.Ui;

/// <summary>
/// The words for grounds, texts and icons in the program's look. All of them follow the theme and the language by themselves:
/// <code>
/// var card = parent.AddPanel("Card").At(Align.TopRight, -Space.M, -Space.M).Wide(640).Column(Space.S, Space.L).FitHeight();
/// card.AddText("settings", TextStyle.Title);
/// card.AddSwitch("show_taps", on => ShowTaps = on);
/// card.AddButton("done", Close, ButtonStyle.Primary);
/// </code>
/// </summary>
public static class Surfaces
{
    /// <summary>A flat box in a palette colour.</summary>
    public static PemrodImageCS AddFill(this UiComponent parent, string name, string colorID) =>
        parent.AddChild<PemrodImageCS>(name).Set(fill => fill.colorID = colorID);

    /// <summary>A card that floats over the body.</summary>
    public static PemrodImageCS AddPanel(this UiComponent parent, string name, string colorID = "panel") =>
        parent.AddFill(name, colorID).Rounded(Metrics.PanelRadius).Outlined().Raised();

    public static T Outlined<T>(this T box, string colorID = "line", float width = Metrics.Hairline) where T : PemrodImageCS =>
        box.Set(it => (it.BorderID, it.BorderWidth) = (colorID, width));

    /// <summary>Casts the shadow of something that floats at this height.</summary>
    public static T Raised<T>(this T box, float height = 10) where T : PemrodImageCS =>
        box.Shadowed(default, blur: height * 3, drop: height).Set(it => it.ShadowID = "shadow");

    /// <summary>A hairline across a column, or down a row.</summary>
    public static PemrodImageCS AddDivider(this UiComponent parent)
    {
        var line = parent.AddFill("Divider", "line").Passive();
        return parent.Get<LinearGroup>() is { Vertical: false }
            ? line.Wide(Metrics.Hairline).Prefer(height: Metrics.Icon)
            : line.Tall(Metrics.Hairline);
    }

    /// <summary>An object named "Icon"; see <see cref="Icons.Get"/> for the name. Without a colour id it shows its own colours.</summary>
    /// <param name="size">The height; only a drawing that is not square has another width.</param>
    public static PemrodImageCS AddIcon(this UiComponent parent, string? icon, string? colorID = "ink", float size = Metrics.Icon)
    {
        var sprite = icon == null ? null : Icons.Get(icon);
        float width = sprite == null ? size : size * sprite.Size.X / sprite.Size.Y;
        return parent.AddChild<PemrodImageCS>("Icon").Sized(width, size).Passive()
            .Set(image => (image.Sprite, image.FillsWhenEmpty, image.colorID) = (sprite, false, colorID));
    }

    /// <summary>An object named "Text" that shows a UI text. Its <see cref="UITextCS"/> switches it to another.</summary>
    public static PemrodTextCS AddText(this UiComponent parent, string textID, TextStyle? style = null) =>
        parent.AddLettering("Text", style).Localized(textID, style);

    /// <summary>A label whose words the owner sets, such as a structure's name. Only its font follows the language.</summary>
    public static PemrodTextCS AddWords(this UiComponent parent, string name, TextStyle? style = null, string words = "") =>
        parent.AddLettering(name, style).Set(label => label.Text = words).Localized(null, style);

    /// <summary>A label for a Latin name, which keeps its italics in the languages whose font has none.</summary>
    public static PemrodTextCS AddLatin(this UiComponent parent, string name, int size) =>
        parent.AddLettering(name, TextStyle.Soft with { Size = size, Italic = true }).Verbatim();

    /// <summary>A centred label as wide as its column, whose words are put together anew in each language.</summary>
    public static ComposedText AddComposedText(this UiComponent parent, string name, TextStyle style, Func<string> compose) =>
        parent.AddWords(name, style).Centered().GrowWide().Object.Add(new ComposedText { Compose = compose });

    /// <summary>Turns for as long as it is shown.</summary>
    public static Spinner AddSpinner(this UiComponent parent, float size = Metrics.LargeIcon) =>
        parent.AddChild<Spinner>("Spinner").Sized(size);

    /// <summary>A scrolling column (or row) with a slim scroll bar; add its items to <see cref="ScrollView.Content"/>.</summary>
    public static ScrollView AddList(
        this UiComponent parent, string name, float spacing = 0, Edges padding = default, bool horizontal = false)
    {
        var list = parent.AddScrollView(name, horizontal, spacing, padding);
        var bar = list.AddChild<ScrollBar>("Scroll Bar").Blocking();
        if (horizontal) bar.Dock(Align.Bottom, Space.S, padding);
        else bar.Dock(Align.Right, Space.S, new Edges(0, Space.XS, 0, Space.XS));
        (bar.View, bar.Handle, bar.Vertical) = (list, bar.AddChild("Handle").Stretch(), !horizontal);
        bar.Target = bar.Handle.AddFill("Thumb", "ink_disabled").Stretch(horizontal ? (0, 4) : (4, 0)).Rounded(Corners.Full);
        return list;
    }

    internal static T Localized<T>(this T label, string? textID, TextStyle? style = null) where T : Label
    {
        label.Object.Add(new UITextCS
        {
            changeText = textID != null,
            upTextID = textID,
            downTextID = textID,
            useSemiBold = style?.Weight == FontWeight.SemiBold,
            useBold = style?.Weight == FontWeight.Bold,
            useItalic = style?.Italic ?? false,
        });
        return label;
    }

    private static PemrodTextCS AddLettering(this UiComponent parent, string name, TextStyle? style)
    {
        style ??= TextStyle.Body;
        return parent.AddChild<PemrodTextCS>(name).Styled(new Font(FontScript.Latin, style.Weight, style.Italic))
            .Set(label => (label.FontSize, label.colorID) = (style.Size, style.ColorID));
    }
}
