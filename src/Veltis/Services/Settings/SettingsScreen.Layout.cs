/*
 * Builds the pages of the settings card once, in the constructor, and afterwards only refreshes
 * them. Every control that shows a value adds an action to followers, and ShowValues runs them
 * all. Show, a language change, a swatch press and the augmented reality switch call ShowValues.
 * The controls themselves call the toggle and mode methods of this class, which store and report
 * the choice.
 */
namespace Veltis.Services;

public sealed partial class SettingsScreen
{
    public const string Path = "universal_assets/prefabs/CanvasPrefabs/Shared/Settings Screen";

    /// <summary>Each under its own name, so that it is found from any other.</summary>
    private static readonly (string Code, string Name)[] Languages =
        [("en", "English"), ("de", "Deutsch"), ("es", "Español"), ("fr", "Français"), ("it", "Italiano"),
            ("ja", "日本語"), ("zh-Hans", "简体中文")];

    /// <summary>
    /// Holds a page for each SettingsMode; Show looks them up without a check.
    /// </summary>
    private readonly Dictionary<SettingsMode, UiRect> pages;

    // Each shows one control's value anew: the preferences are also changed from elsewhere.
    private readonly List<Action> followers = [];

    private SettingsScreen(UiRect root) : base(root)
    {
        // A new SettingsMode gets its empty page here by itself, named like "Normal Page", but its
        // rows and a method that shows it must be added by hand.
        pages = Enum.GetValues<SettingsMode>().ToDictionary(page => page, page => AddPage($"{page} Page"));
        FillNormalPage(pages[SettingsMode.Normal]);

        foreach (var (code, name) in Languages)
        {
            var option = AddChoice(pages[SettingsMode.Language], "englishsearch", () =>
                LocalizationManager.Required.currentLanguage == code,
                () => LocalizationManager.Required.ChangeLanguage(code));
            // changeText is turned off before the fixed name is set, so that "Deutsch" stays
            // "Deutsch" whatever language is chosen.
            var label = option.Object.GetInChildren<UITextCS>()!.Set(text => text.changeText = false).Get<Label>()!;
            label.Text = option.Object.Name = name;
        }
        foreach (var (id, _, _, choose) in SessionChoices)
            AddChoice(pages[SettingsMode.Startup], "startup_" + id, () => SessionChoice == id, choose);

        var controls = pages[SettingsMode.Controls];
        AddSwitch(controls, "joystick", () => IsSet(JOYSTICK_PLAYER_PREF), JoystickToggle);
        AddSwitch(controls, "invert_pan", () => IsSet(INVERT_PAN_PLAYER_PREF), InvertPanToggle);
        AddSwitch(controls, "invert_rotation", () => IsSet(INVERT_ROTATION_PLAYER_PREF), InvertRotationToggle);

        // The quizzes are no unit, so their ID is appended. Each ID is both the row's text ID and
        // the argument that ReloadContent checks.
        foreach (string id in UnitLoader.Units.Append(QuizzesID))
            pages[SettingsMode.ReloadContent].AddRowButton(id, () => ReloadContent(id), "refresh");
    }

    [Template(Path), CanvasPart(Order = MainMenuScreen.Order + 10)]
    private static SceneObject Build()
    {
        var root = new SceneObject("Settings Screen").AsUi().Stretch().Hidden();
        return root.Object.Add(new SettingsScreen(root)).Object;
    }

    private static void AddGap(UiRect page) => page.AddChild("Gap").Column(0, (Space.M, Space.S)).AddDivider();

    /// <summary>
    /// Rows appear in the order in which they are added here.
    /// </summary>
    private void FillNormalPage(UiRect page)
    {
        page.AddChild("Heading").Row(0, (Space.M, Space.XS)).AddText("background", TextStyle.Section);
        var swatches = page.AddChild("Backgrounds").Row(Space.XS, (Space.XS, 0));
        foreach (string color in (string[])["White", "Grey", "Black"]) AddSwatch(swatches, color);
        AddGap(page);

        AddPageRow(page, "language", LanguageMode, () => LocalizationManager.Text("englishsearch"));
        // The names "resume" and "new" double as text IDs; for "ask" the row shows no value.
        AddPageRow(page, "on_startup", StartupMode, () => SessionChoice == "ask" ? "" : LocalizationManager.Text(SessionChoice));
        AddPageRow(page, "controls", ControlsMode);
        AddSwitch(page, "closed_captions", AreClosedCaptionsOn, ClosedCaptionToggle);
        AddSwitch(page, "show_taps", () => ShowTaps.Required.shouldShowDots, ShowGesturesToggle);
        AddSwitch(page, "augmented_reality", () => ContentModes.Has(ModeTraits.Augmented), ARModeTestCheckboxChanged);

        var store = AddPageRow(page, "more_apps", () => StoreScreen.Required.AnimateIn());
        // The row is built in any case and shown or hidden with each refresh, because HasApps may
        // change after the page is built.
        followers.Add(() => store.Object.SetActive(StoreManager.HasApps));
        if (Host.Options.Developer) AddPageRow(page, "reload_content", ReloadContentMode);

        AddGap(page);
        var version = page.AddWords("Version", TextStyle.Caption).Centered();
        // A follower too, so that the line is translated again when the language changes.
        followers.Add(() => version.Text =
            $"{LocalizationManager.Text("veltis_title_2020")} · {LocalizationManager.Text("version")} {AssetStoreAnalytics.appVersion}");
    }

    private void AddSwatch(UiRect row, string color)
    {
        // Theme.Current is compared in lower case, while BackgroundColorToggle gets the name as
        // written, which it uses in its report.
        string theme = color.ToLowerInvariant();
        var button = row.AddPlainButton(theme, () =>
        {
            BackgroundColorToggle(color);
            // BackgroundColorToggle is static and refreshes no control, so this moves the accent
            // from the old swatch to the new one.
            ShowValues();
        }).GrowWide().Column(Space.XS, Space.S);
        button.usesSizeChanging = false;
        var swatch = button.AddFill("Swatch", $"stage_{Theme.Number(theme)}").Tall(132).Rounded(Metrics.Radius).Passive();
        swatch.AddIcon("menu_body", $"ink_soft_{Theme.Number(theme)}", Metrics.LargeIcon);
        var label = button.AddText(theme).Centered();
        followers.Add(() =>
        {
            bool chosen = Theme.Current == theme;
            swatch.Outlined(chosen ? "accent" : "line", chosen ? 6 : Metrics.Hairline);
            label.colorID = chosen ? "accent" : "ink";
        });
    }

    /// <summary>
    /// With a value, the row shows it before the arrow and keeps it up to date through a follower.
    /// </summary>
    private AnimatedButton AddPageRow(UiRect page, string textID, Action open, Func<string>? value = null)
    {
        var row = page.AddRowButton(textID, open);
        if (value != null)
        {
            var label = row.AddWords("Value", TextStyle.Soft).OneLine(TextAnchor.MiddleRight).ShrinksTo(TypeScale.Caption);
            followers.Add(() => label.Text = value());
        }
        row.AddIcon("chevron_right", "ink_soft", Metrics.SmallIcon);
        return row;
    }

    private void AddSwitch(UiRect page, string textID, Func<bool> isOn, Action<bool> change) =>
        Follow(page.AddSwitch(textID, change), isOn);

    private Toggle AddChoice(UiRect page, string textID, Func<bool> isChosen, Action choose) => Follow(page.AddOption(textID, on =>
    {
        // Switching off is ignored, since another option takes over then, and so is choosing what
        // is already chosen. Neither is stored or reported.
        if (on && !isChosen()) choose();
    }), isChosen);

    private Toggle Follow(Toggle toggle, Func<bool> isOn)
    {
        // Without notifying: otherwise a mere refresh would run the change action, and store and
        // report it as if the user had pressed.
        followers.Add(() => toggle.SetWithoutNotify(isOn()));
        return toggle;
    }

    /// <summary>
    /// Refreshes the controls of all pages, not only of the one that is shown.
    /// </summary>
    private void ShowValues() => followers.ForEach(follow => follow());
}
