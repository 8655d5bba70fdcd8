/*
 * Fills cards with the program's buttons, settings and texts and lays them out on stages that
 * differ in theme, language and screen size. AllButtons, Values and Texts fill one card each;
 * Sheet puts the three side by side, while Everything and Phone stack cards in a list. Sheet and
 * Phone also run the stage's check of all languages, so a label that is cut off in one of them
 * fails the example. AllIcons stands apart and draws the icon resources on a grid.
 */
namespace Gallery.Ui;

/// <summary>Every control in every state, in each theme, on each kind of screen.</summary>
public static class ControlExamples
{
    /// <summary>All three cards in one list, each as wide as it is on the sheet unless the screen is narrower.</summary>
    public static ScrollView Everything(UiRect stage)
    {
        var list = stage.AddList("Sheet", Space.M, Space.M).Stretch();
        // Caps the wanted width at the stage's width less Space.M on both sides. A card of 1080
        // keeps that width on a wide stage and shrinks to the free width on a narrow one.
        PemrodImageCS Column(float width) => Card(list.Content!).Wide(Math.Min(width, stage.Width - 2 * Space.M));
        var buttons = Column(1080);
        // The returned buttons are left alone here, so the ones Sheet would force into a pressed
        // look stay at rest.
        AllButtons(buttons);
        // An upright phone has no room for five worded buttons in a row.
        foreach (var row in buttons.Rect.Children.Where(row => stage.Width < 1080 && row.Get<LinearGroup>() != null)) row.Column(Space.S);
        Values(Column(610));
        Texts(Column(610));
        return list;
    }

    [Example("controls-white")]
    private static IEnumerator<Wait> White() => Sheet(Theme.White, "en");

    [Example("controls-grey", Width = 1920, Height = 1080)]
    private static IEnumerator<Wait> Grey() => Sheet(Theme.Grey, "de");

    [Example("controls-black", Width = 2560, Height = 1600, Dpi = 192)]
    private static IEnumerator<Wait> Black() => Sheet(Theme.Black, "ja");

    /// <summary>
    /// Has no yield of its own, so the cards are built as soon as it is called; the returned check
    /// then runs step by step. The button card is left out.
    /// </summary>
    [Example("controls-phone", Width = 750, Height = 1334, Dpi = 326)]
    private static IEnumerator<Wait> Phone()
    {
        var list = UiStage.Create(Theme.Black, "fr", phone: true).AddList("Sheet", Space.M, Space.M).Stretch();
        Values(Card(list.Content!));
        Texts(Card(list.Content!));
        return UiStage.CheckAllLanguages(list);
    }

    [Example("icons")]
    private static void AllIcons()
    {
        var sheet = UiStage.Create().Grid(160, 190, padding: Space.M);
        foreach (string path in Resources.Under("universal_assets")
            .Where(path => path.Contains("/ui/") || path.Contains("/sprites/") || path.EndsWith("/icon")))
        {
            // A null colour leaves a picture as it is drawn; the others are tinted, once in ink
            // and once in accent.
            bool ownColors = path.EndsWith("_content_search") || path.EndsWith("/icon");
            var cell = sheet.AddChild("Cell");
            cell.AddIcon(path, ownColors ? null : "ink", 100).At(Align.Top);
            // Placed 112 below the top, which leaves 12 under the icon of size 100 above it.
            cell.AddIcon(path, ownColors ? null : "accent").At(Align.Top, 0, -112);
        }
    }

    /// <summary>
    /// As an iterator it builds nothing until its first step is asked for.
    /// </summary>
    private static IEnumerator<Wait> Sheet(string theme, string language)
    {
        var sheet = UiStage.Create(theme, language).Row(Space.L, Space.XL, Align.TopLeft);
        var buttons = Card(sheet).GrowWide(1.75f);
        var pressed = AllButtons(buttons);
        Values(Card(sheet).GrowWide());
        var field = Texts(Card(sheet).GrowWide());
        // The check lets frames pass and changes the language, ending on the one it began with.
        // The pressed looks, the focus and the pointer therefore come after it, so that they are
        // what the picture shows.
        yield return Wait.For(UiStage.CheckAllLanguages(sheet));
        // AllButtons gives one button that is off and one that is on for each row, and the two
        // need different pressed states.
        foreach (var button in pressed)
            button.ForceState(button.IsOn() ? new AnimatedDownPressedState(button) : new AnimatedUpPressedState(button));
        field.Activate();
        // Rests the pointer on the language row that Values has added. If no such row is found,
        // this throws.
        Inputs.Post(new MouseMoveEvent(UiFinder.Find("language")!.Value.Center));
    }

    private static PemrodImageCS Card(UiComponent parent) => parent.AddPanel("Card").Column(Space.S, Space.L);

    /// <summary>A row for each kind: off, pressed, on, on and pressed, disabled. Gives the buttons that are to look pressed.</summary>
    private static List<AnimatedButton> AllButtons(UiComponent card)
    {
        List<AnimatedButton> pressed = [];
        // Calls add five times, so it has to create a new button on each call. The ground is the
        // fill behind the row, needed for buttons made to stand on a colour.
        void States(Func<UiRect, AnimatedButton> add, string ground = "clear")
        {
            var row = card.AddFill("States", ground).Rounded(Metrics.Radius).Row(Space.S, Space.XS).Rect;
            // ToArray runs the query once; read lazily, each access would add further buttons to
            // the row.
            var five = Enumerable.Range(0, 5).Select(_ => add(row).Toggling()).ToArray();
            five[2].TurnOn();
            five[3].TurnOn();
            five[4].Disable();
            // Index 1 is still off and index 3 is on, which gives both pressed looks.
            pressed.AddRange(five[1], five[3]);
        }

        foreach (var style in new[] { ButtonStyle.Primary, ButtonStyle.Secondary, ButtonStyle.Danger, ButtonStyle.Quiet, ButtonStyle.Link })
            States(row => row.AddButton("yes", null, style).GrowWide());
        States(row => row.AddIconButton("undo", null));
        States(row => row.AddIconButton("play", null, ButtonStyle.OnFill), "accent_fill");
        States(row => row.AddToolButton("isolate", "isolate", null).GrowWide());
        card.AddDivider();
        var actions = card.AddChild("Actions").Row(Space.S, align: Align.Right);
        actions.AddButton("delete", null, ButtonStyle.Link, icon: "trash");
        // Parts delete from cancel and save.
        actions.AddSpacer();
        actions.AddButton("cancel", null);
        actions.AddButton("save", null, ButtonStyle.Primary, icon: "bookmark");
        // Five styles and three other kinds make eight rows, so the list holds 16 buttons.
        return pressed;
    }

    /// <summary>
    /// Mixes controls that are on, off and locked, so that one card shows these states next to each
    /// other.
    /// </summary>
    private static void Values(UiComponent card)
    {
        card.AddText("settings", TextStyle.Title);
        card.AddSwitch("show_taps").IsOn = true;
        card.AddSwitch("closed_captions");
        card.AddSwitch("invert_rotation").Interactable = false;
        card.AddRowButton("language", null, icon: "book").AddIcon("chevron_right", "ink_soft", Metrics.SmallIcon);
        card.AddDivider();
        card.AddText("background", TextStyle.Section);
        card.AddOption("white").IsOn = true;
        card.AddOption("black");
        card.AddCheckbox("remember_my_choice").IsOn = true;
        card.AddCheckbox("dont_show_again");
        var sliders = card.AddChild("Sliders").Row(Space.S);
        // Added before the upright slider and so first in the row, though its own sliders are
        // added after that one.
        var level = sliders.AddChild("Level").GrowWide().Column();
        sliders.AddSlider("Upright", vertical: true).Tall(2 * Metrics.Touch).Value = 0.6f;
        level.AddSlider("Volume").Value = 0.4f;
        // The tuple is assigned from left to right, so the value is set before the slider is
        // locked.
        level.AddSlider("Locked").Set(slider => (slider.Value, slider.Interactable) = (0.8f, false));
    }

    /// <summary>
    /// Returns the name field so that Sheet can activate it; the other callers drop it.
    /// </summary>
    private static InputField Texts(UiComponent card)
    {
        // Takes the words to show, whereas the AddText calls below pass the IDs of localized
        // texts.
        card.AddWords("Score", TextStyle.Display, "87 %");
        card.AddText("structures", TextStyle.Heading);
        card.AddText("continue_last_session");
        card.AddText("register_email_gdpr", TextStyle.Caption);
        card.AddField("Search", "search", icon: "search");
        var field = card.AddField("Name", "enter_name_view").Set(it => it.Text = "Femur");
        // The list fills a masked well of height 330, so rows that reach beyond it are clipped.
        var list = card.AddFill("Well", "page").Rounded(Metrics.Radius).Masked().Tall(330).AddList("Systems").Stretch();
        foreach (string system in new[] { "skeletal", "muscular", "nervous", "digestive", "respiratory", "endocrine" })
            list.Content!.AddRowButton(system, null, "universal_assets/sprites/systems/" + system);
        card.AddSpinner();
        return field;
    }
}
