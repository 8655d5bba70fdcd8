namespace Veltis.Ui;

/// <summary>A picture over a caption. Without an action it only illustrates.</summary>
/// <param name="Image">A name in content/icons/sprites/popup_sprites.</param>
public sealed record DisplayButton(string TextID, string Image, Action? Action = null, bool Highlighted = false);

// Each adder puts its element at the end of the display area. All of them follow the language and the theme.
public sealed partial class PopupCard
{
    private const string SpriteFolder = "universal_assets/sprites/popup_sprites/", ErrorName = "ErrorMsg Text";

    private bool submitted;

    /// <summary>Takes the keyboard once the card has arrived: the first field that was added.</summary>
    public InputField? initialInputField { get; set; }

    public UiRect AddSpacerElement(float height) => displayBox.AddChild("PopupSpacer").Tall(height);

    public Label AddTextElement(string uiTextID, TextAnchor align = TextAnchor.MiddleCenter) =>
        AddLocalizedTextElement(() => LocalizationManager.Text(uiTextID), align);

    /// <param name="compose">Asked again in every new language. It gives markup, so what the user typed must be escaped.</param>
    public Label AddLocalizedTextElement(Func<string> compose, TextAnchor align = TextAnchor.MiddleCenter) =>
        displayBox.AddComposedText("Text", TextStyle.Body, compose).Label.Aligned(align);

    /// <summary>A check box before its words, or a switch after them.</summary>
    public Toggle AddToggleElement(bool leftToggle, string labelTextID, Action<bool>? toggleEvent) =>
        leftToggle ? displayBox.AddCheckbox(labelTextID, toggleEvent) : displayBox.AddSwitch(labelTextID, toggleEvent);

    /// <summary>At most one of a card's radio toggles is on.</summary>
    public Toggle AddRadioToggleElement(string labelTextID, Action<bool>? toggleEvent) => displayBox.AddOption(labelTextID, toggleEvent);

    public AnimatedButton AddLinkTextElement(string linkTextID, Action? linkEvent) =>
        displayBox.AddButton(linkTextID, linkEvent, ButtonStyle.Link).Set(link => link.usesSizeChanging = false);

    public InputField AddInputFieldElement(string? placeHolderTextID = null, string? errorMsgTextID = null)
    {
        var holder = displayBox.AddChild("PopupInputField").Column(Space.XS, new Edges(0, Space.XS, 0, 0));
        var field = holder.AddField("Input Field", placeHolderTextID);
        if (errorMsgTextID != null)
            holder.AddText(errorMsgTextID, TextStyle.Caption with { ColorID = "help_notification" }).Hidden().Object.Name = ErrorName;
        field.Submitted.Add(_ => submitted = true);
        field.FocusChanged.Add(_ => ShowBorder(field));
        initialInputField ??= field;
        return field;
    }

    /// <summary>For the name of something that the user keeps.</summary>
    public InputField AddNameElement() =>
        AddInputFieldElement("typefavorite").Set(field => field.CharacterLimit = PopupManager.LongestName);

    public InputField AddInputFieldElementLocalized(Func<string> composePlaceholder, InputContentType contentType)
    {
        var field = AddInputFieldElement();
        field.Placeholder.Object.Add(new ComposedText { Compose = composePlaceholder });
        return field.Set(it => it.ContentType = contentType);
    }

    public static void ShowInputFieldError(InputField inputField) => SetError(inputField, true);

    public static void HideInputFieldError(InputField inputField) => SetError(inputField, false);

    public UiRect AddDisplayButtonRow(bool showLine, params DisplayButton[] buttons)
    {
        if (showLine) displayBox.AddDivider().Object.Name = "UpperLine";
        var row = displayBox.AddChild("Display Buttons").Row(Space.XS, new Edges(0, Space.S, 0, 0));
        row.With((LinearGroup group) => group.ExpandHeight = true);
        foreach (var (textID, image, action, highlighted) in buttons)
        {
            var style = highlighted ? ButtonStyle.Primary : action != null ? ButtonStyle.Secondary : ButtonStyle.Link;
            var button = row.AddPlainButton(textID, action, style).Column(Space.XS, (0, Space.S), Align.Top).GrowWide();
            button.button.Interactable = action != null;
            button.Showing(
                button.AddIcon(SpriteFolder + image, null, Metrics.Touch),
                button.AddText(textID, TextStyle.Caption with { ColorID = null }).Centered().ShrinksTo(20));
        }
        return row;
    }

    public void RemoveLastElement()
    {
        if (displayBox.Children.LastOrDefault(element => element.Object.ActiveSelf) is { } last) Discard(last);
    }

    public void EmptyDisplayArea()
    {
        foreach (var element in displayBox.Children.ToArray()) Discard(element);
    }

    public void EmptyBottomBarButtons()
    {
        foreach (var button in bottomBar.Children.Concat(bottomRow.Children).Where(child => child != bottomRow).ToArray()) Discard(button);
        DefaultButton = null;
    }

    /// <summary>Leaves the title alone, for a card that is filled anew.</summary>
    public void ResetPopupWindow()
    {
        EmptyDisplayArea();
        EmptyBottomBarButtons();
    }

    /// <summary>Whether Enter was pressed in a field since the last call.</summary>
    internal bool TakeSubmission() => Interlocked.Exchange(ref submitted, false);

    private void Discard(UiRect element)
    {
        if (initialInputField?.Object.IsWithin(element.Object) == true) initialInputField = null;
        element.Object.SetActive(false);
        element.Object.Destroy();
    }

    private static SceneObject? ErrorOf(InputField field) => field.Object.Parent?.Child(ErrorName);

    private static void SetError(InputField field, bool shown)
    {
        ErrorOf(field)?.SetActive(shown);
        ShowBorder(field);
    }

    private static void ShowBorder(InputField field) => field.Object.Child("Border")?.Get<PemrodImageCS>()?.BorderID =
        ErrorOf(field) is { ActiveSelf: true } ? "help_notification" : field.HasFocus ? "accent" : "popup_inputfield_border";
}
