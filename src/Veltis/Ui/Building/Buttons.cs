namespace Veltis.Ui;

/// <summary>
/// The words for buttons. Each gives a push button, named after its text id or icon, which <see cref="AnimatedButton.Toggling"/>
/// makes a toggle or a tab. In a group it takes the room it needs.
/// </summary>
public static class Buttons
{
    /// <summary>Words, with an icon before them if one is named.</summary>
    public static AnimatedButton AddButton(
        this UiComponent parent, string textID, Action? onClick, ButtonStyle? style = null, string? icon = null)
    {
        var button = parent.AddPlainButton(textID, onClick, style ?? ButtonStyle.Secondary).Tall(Metrics.Touch);
        button.Row(Space.S, (icon == null ? Space.L : Space.M, 0), Align.Center).Rect.Width = 3 * Metrics.Touch;
        return button.Showing(
            icon == null ? null : button.AddIcon(icon, null, Metrics.SmallIcon),
            button.AddText(textID, Bare(TextStyle.Strong)).Centered().ShrinksTo(TypeScale.Caption - 2));
    }

    /// <summary>An icon on a square as large as a finger.</summary>
    public static AnimatedButton AddIconButton(this UiComponent parent, string icon, Action? onClick, ButtonStyle? style = null)
    {
        var button = parent.AddPlainButton(icon[(icon.LastIndexOf('/') + 1)..], onClick, style).Sized(Metrics.Touch);
        return button.Showing(button.AddIcon(icon, null), null);
    }

    /// <summary>An icon over a caption, for bars and trays.</summary>
    public static AnimatedButton AddToolButton(
        this UiComponent parent, string icon, string textID, Action? onClick, ButtonStyle? style = null,
        int captionSize = TypeScale.Caption)
    {
        var button = parent.AddPlainButton(textID, onClick, style).Column(2, (Space.S, Space.XS), Align.Center);
        button.With((LinearGroup column) => column.ExpandWidth = false).Tall(Metrics.Touch + Space.M);
        return button.Showing(
            button.AddIcon(icon, null),
            button.AddText(textID, Bare(TextStyle.Caption with { Size = captionSize })).OneLine(TextAnchor.MiddleCenter)
                .ShrinksTo(TypeScale.Caption - 4).AtLeast(Metrics.Touch));
    }

    /// <summary>A line of a list or menu: icon and words from the left. What is added to it goes to the right end.</summary>
    public static AnimatedButton AddRowButton(this UiComponent parent, string textID, Action? onClick, string? icon = null)
    {
        var button = parent.AddPlainButton(textID, onClick).AsListRow();
        button.usesSizeChanging = false;
        return button.Showing(icon == null ? null : button.AddIcon(icon, null), button.AddText(textID, Bare(TextStyle.Body)).Filling());
    }

    /// <summary>Only the ground: add what it shows, and hand that to <see cref="Showing"/>.</summary>
    public static AnimatedButton AddPlainButton(this UiComponent parent, string name, Action? onClick, ButtonStyle? style = null)
    {
        var ground = parent.AddChild<Image>(name).Rounded(Metrics.Radius);
        var look = new AnimatedButton { background = ground, usesDownState = false, sizeAdjustmentMultiplier = 0.88f };
        look.animationSpeed = look.sizeChangeAnimationSpeed = Metrics.QuickSeconds;
        ground.Object.Add(look.Styled(style ?? ButtonStyle.Quiet));
        (look.button.Tints, look.button.Target) = (StateTints.None, ground);
        if (onClick != null) look.button.Clicked.Add(onClick);
        return look;
    }

    /// <summary>Has the button colour an icon and a label, which should have no colour id of their own.</summary>
    public static AnimatedButton Showing(this AnimatedButton button, Graphic? icon, Graphic? label)
    {
        (button.image, button.text) = (icon, label);
        button.ApplyTheme();
        return button;
    }

    /// <summary>The measures of a list's line: as tall as a finger, and taller when its words wrap.</summary>
    public static T AsListRow<T>(this T ui) where T : UiComponent => ui.Row(Space.M, (Space.M, Space.S)).AtLeast(height: Metrics.Touch);

    /// <summary>Asks for the width of its words and takes whatever else its row has left.</summary>
    public static T Filling<T>(this T label) where T : Label =>
        label.Aligned(TextAnchor.MiddleLeft).With((LayoutElement element) => element.FlexibleWidth = 1);

    private static TextStyle Bare(TextStyle style) => style with { ColorID = null };
}
