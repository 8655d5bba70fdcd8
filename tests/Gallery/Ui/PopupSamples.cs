/*
 * Holds named openers for popups, dialogs and alerts and builds the stage they open on. The
 * dictionaries store delegates, so nothing opens until a caller invokes one, and the managers and
 * texts are looked up at that moment. Stage therefore has to run first, as it instantiates the
 * popup and alert templates on a new canvas. Nothing and Ignore are passed as callbacks where a
 * sample's answer has no consequence.
 */
namespace Gallery.Ui;

/// <summary>One of every popup, dialog and alert, for the gallery's sheets and for tests that walk them all.</summary>
public static class PopupSamples
{
    /// <summary>
    /// Long and with bold markup in it, to try both on the popup and the alert that show a name.
    /// </summary>
    private const string LongName = "Muscles of the left forearm, deep layer, with the <b>median</b> nerve";

    /// <summary>
    /// Looked up on every use, because each stage brings its own manager; one kept in a field could
    /// belong to an earlier stage.
    /// </summary>
    private static PopupManager Popups => PopupManager.Required;
    private static SlidingAlertManager Alerts => SlidingAlertManager.Required;

    /// <summary>
    /// The gallery picks some entries by key and splits the rest by position, 11 on one sheet and
    /// the remainder on the other. A new entry among the first 11 pushes "health notice" onto the
    /// second sheet, and a renamed key has to be renamed where it is looked up.
    /// </summary>
    public static Dictionary<string, Action> AllPopups { get; } = new()
    {
        ["start-up"] = () => Popups.OpenStartupPopupWindow(Nothing, Nothing, Ignore),
        ["quit"] = () => Popups.OpenQuitAppWarningPopupWindow(),
        ["isolate"] = () => Popups.OpenIsolateWarningPopupWindow(),
        ["newer link"] = () => Popups.OpenShareLinkDifferentVersionPopupWindow("incorrect_share_link_version_new"),
        ["save notes"] = () => Popups.OpenAnnotateWarningPopupWindow(null),
        ["rename"] = () => Popups.OpenRenameFavoritePopupWindow("Left knee", name => name == "", Ignore),
        ["new tour"] = () => Popups.OpenCreateTourPopupWindow(Ignore),
        ["new notecard"] = () => Popups.OpenCreateNotecardPopupWindow(null),
        ["new view"] = () => Popups.OpenCreateFavoritePopupWindow(Ignore),
        ["delete"] = () => Popups.OpenDeleteLibraryContentPopupWindow(LongName, Nothing),
        ["health notice"] = () => Popups.OpenAllowHealthDataAccessPopup(),
        ["older link"] = () => Popups.OpenShareLinkDifferentVersionPopupWindow("incorrect_share_link_version_old"),
        ["no AR feature"] = () => Popups.OpenARDisabledFeaturePopupWindow(),
        ["no camera"] = () => Popups.OpenARCameraRequiredPopupWindow(),
        ["no AR"] = () => Popups.OpenARIncompatiblePopupWindow(),
        ["newsletter"] = () => Popups.OpenRegistrationPopupWindow(Ignore),
        ["heart rate"] = () => Popups.OpenUpdateHealthDataPopup(null, healthStoreAvailable: true),
        ["adjust model"] = () => Popups.OpenARAdjustModelPopupWindow(),
        ["other elements"] = () => Popups.Open(new(PopupID.ARSettings, "settings")
        {
            Elements = OtherElements,
            Buttons = [new("delete"), new("cancel"), new("save") { Highlighted = true }],
        }),
    };

    /// <summary>
    /// The texts are fetched when a dialog is opened, not when this table is built, so they are in
    /// the language of the stage at that time.
    /// </summary>
    public static Dictionary<string, Action> AllDialogs { get; } = new()
    {
        ["message"] = () => DialogManager.showAlertWithTitleMessageAndButtons(Text("alreadyfavorite"), "", [Text("ok")]),
        ["question"] = () => DialogManager.MultiButtonDialog("", Text("register_email"), [Text("register"), Text("no_thanks")], null),
        ["prompt"] = () => DialogManager.PromptDialog(Text("email"), Text("register_email"), "name@example.org", null),
    };

    /// <summary>
    /// "added" and "selected" call the same method, once with an action to run and once with null,
    /// so both forms of that alert are covered. The gallery's alert sheet initializes
    /// StructureManager before it runs them all.
    /// </summary>
    public static Dictionary<string, Action> AllAlerts { get; } = new()
    {
        ["select others"] = () => Alerts.SelectOthersNoResultsAlert(),
        ["added"] = () => Alerts.AnatomySearchGoToAlert("000923", add: true, Nothing),
        ["selected"] = () => Alerts.AnatomySearchGoToAlert("000923", add: false, null),
        ["screenshot"] = () => Alerts.ScreenshotSavedAlert(),
        ["view saved"] = () => Alerts.FavoriteSavedAlert(LongName),
        ["turn"] = () => Alerts.DisplayChangeOrientationAlert(),
        ["rate set"] = () => Alerts.DisplayBPMUpdateSuccessAlert(72),
        ["no number"] = () => Alerts.DisplayEnterAValidNumberAlert(),
        ["no health data"] = () => Alerts.DisplayNoValidHealthDataAlert(),
        ["match host"] = () => Alerts.ARSharedSessionMatchHostPosition(),
        ["not synced"] = () => Alerts.ARSharedSessionNotSynched(),
        ["scanning"] = () => Alerts.ARScanningForPlanes(),
        ["plane found"] = () => Alerts.ARFirstPlaneFound(),
        ["place model"] = () => Alerts.ARAwaitingPlaneSelection(Nothing),
    };

    /// <summary>A stage with the popup and alert layers on it.</summary>
    public static UiRect Stage(string theme = Theme.White, string language = "en", bool phone = false)
    {
        // Comes first, as it sets the theme and language and creates the object that everything
        // below is added to.
        var stage = UiStage.Create(theme, language, phone);
        stage.Object.Add<SetCanvasBounds>();
        stage.Object.Add<Controls>();
        // Instantiate looks a template up by its path, so those of the program's assembly have to
        // be registered before the two calls below.
        Templates.RegisterAll(typeof(PopupManager).Assembly);
        Templates.Instantiate(PopupManager.Path, stage.Object);
        Templates.Instantiate(SlidingAlertManager.Path, stage.Object);
        return stage;
    }

    /// <summary>
    /// Passed as Elements in "other elements" and run with the card to fill, it adds kinds of
    /// elements with preset states.
    /// </summary>
    private static void OtherElements(PopupCard card)
    {
        card.AddRadioToggleElement("white", null).IsOn = true;
        card.AddRadioToggleElement("black", null);
        card.AddToggleElement(leftToggle: true, "dont_show_again", null);
        // Shows the error at once, so the sample has a field in its error state without anyone
        // typing.
        PopupCard.ShowInputFieldError(card.AddInputFieldElement("typefavorite", "alreadyfavorite"));
        card.AddSpacerElement(Space.XS);
        card.AddDisplayButtonRow(
            showLine: true,
            new("augmented_reality", "ar_button_white_android", Nothing, Highlighted: true),
            new("reposition", "ar_reposition_button", Nothing));
    }

    /// <summary>
    /// Reads the current language on each call, so a result should not be kept across a change of
    /// language.
    /// </summary>
    private static string Text(string textID) => LocalizationManager.Text(textID);

    private static void Nothing() { }

    /// <summary>
    /// Generic, so that one method fits callbacks with different types of answer; the compiler
    /// infers T from the parameter it is passed to.
    /// </summary>
    private static void Ignore<T>(T answer) { }
}
