/*
 * Keeps the user's preferences and switches between the pages of the settings card. SettingsButton
 * opens the card, whose opening calls DoneButton and so begins on the normal page; the other mode
 * methods lead to Show as well. Most toggles store a 0 or 1 and report it, and some also pass it
 * to the running part of the program. Wake applies the stored pan and rotation choices and puts
 * the settings tool into the bars.
 */
namespace Veltis.Services;

public enum SettingsMode { Normal, Language, Startup, Controls, ReloadContent }

/// <summary>The user's preferences. Each takes effect at once.</summary>
public sealed partial class SettingsScreen : SlidingCard<SettingsScreen>
{
    public const string JOYSTICK_PLAYER_PREF = Joystick.PreferenceKey;
    public const string INVERT_PAN_PLAYER_PREF = "invert_pan", INVERT_ROTATION_PLAYER_PREF = "invert_rotation";

    /// <summary>
    /// Default counts only while nothing is stored under the key: at first "ask" reads as 1 and the
    /// others as 0.
    /// </summary>
    private static readonly (string ID, string Key, int Default, Action Choose)[] SessionChoices =
    [
        ("resume", Constants.ResumeLastSessionPlayerPref, 0, ResumeLastSessionToggle),
        ("new", Constants.ResumeStartNewSessionPlayerPref, 0, StartNewSessionToggle),
        ("ask", Constants.ResumeAskAtStartupPlayerPref, 1, AskAtStartupToggle),
    ];

    public SettingsMode mode { get; private set; }

    protected override string BackButtonID => "settings_menu";
    protected override string ScreenName => "Settings";

    /// <summary>
    /// The first entry that reads 1 wins, in the order of the table. If all three are stored as 0,
    /// Find gives an empty tuple whose ID is null, and the result is "new".
    /// </summary>
    private static string SessionChoice =>
        Array.Find(SessionChoices, choice => Preferences.GetInt(choice.Key, choice.Default) == 1).ID ?? "new";

    public static bool AreClosedCaptionsOn() => LocalizationManager.ClosedCaptions;

    /// <param name="color">"White", "Grey" or "Black".</param>
    public static void BackgroundColorToggle(string color)
    {
        // Pressing the current colour neither switches nor reports.
        if (color.ToLowerInvariant() == Theme.Current) return;
        Report("Settings Background Color: " + color);
        ToolBar.Current.SwitchBackground(color.ToLowerInvariant());
    }

    public static void ShowGesturesToggle(bool val)
    {
        // The property writes the preference itself, so Store is not needed.
        ShowTaps.Required.shouldShowDots = val;
        Report("Settings: Show Taps", val);
    }

    public static void ClosedCaptionToggle(bool val) => Store(LocalizationManager.ClosedCaptionsKey, val, "Settings: Closed Captioning");

    public void ARModeTestCheckboxChanged(bool newValue)
    {
        // A missing TrySwitch gives null and counts as a failure, like false. ShowValues then sets
        // the switch back to the mode that is really on.
        if (Augmentation.TrySwitch?.Invoke(newValue) != true) PopupManager.Required.OpenARIncompatiblePopupWindow();
        ShowValues();
    }

    public static void JoystickToggle(bool isOn) => Store(JOYSTICK_PLAYER_PREF, isOn, "Settings Controls: Joystick");

    public static void InvertPanToggle(bool isOn)
    {
        // Stored for the next start, then handed to Controls for the present one.
        Store(INVERT_PAN_PLAYER_PREF, isOn, "Settings Controls: Invert Pan");
        Controls.InvertPan(isOn);
    }

    public static void InvertRotationToggle(bool isOn)
    {
        Store(INVERT_ROTATION_PLAYER_PREF, isOn, "Settings Controls: Invert Rotation");
        Controls.InvertRotation(isOn);
    }

    /// <param name="sessionID">"resume", "new", or anything else for asking.</param>
    public static void SetStartupSessionState(string sessionID)
    {
        // Exactly one of the three keys becomes 1: "new" gives 0, 1, 0, and an unknown ID gives 0,
        // 0, 1. Nothing is reported here, unlike in ChooseSession.
        string chosen = sessionID is "resume" or "new" ? sessionID : "ask";
        foreach (var (id, key, _, _) in SessionChoices) Preferences.SetInt(key, id == chosen ? 1 : 0);
    }

    public static void ResumeLastSessionToggle() => ChooseSession("resume", "Settings: Restore Session", true);

    /// <summary>
    /// Shares its action name with ResumeLastSessionToggle; only on or off tells the two apart in
    /// the reports.
    /// </summary>
    public static void StartNewSessionToggle() => ChooseSession("new", "Settings: Restore Session", false);

    public static void AskAtStartupToggle() => ChooseSession("ask", "Settings: Ask at Startup", true);

    /// <summary>For a screen that takes over, and reports itself.</summary>
    public void CloseFromSpotlight() => Close(reportsFront: false);

    /// <summary>Frames an object that has just been put into the scene, and gets out of its way.</summary>
    public void SetCenterObject(SceneObject child) => CameraFunctions.Required.StartTask(CenterWhenPlaced(child));

    public void SettingsButton()
    {
        Open();
        ReportOpening("Settings", "Settings");
    }

    /// <summary>
    /// Serves the arrow in the header, the back entry of the inner pages and each opening of the
    /// card.
    /// </summary>
    public override void DoneButton() => NormalMode();

    /// <summary>
    /// No back ID: this is the first page, so the arrow is hidden and no back entry is held.
    /// </summary>
    public void NormalMode() => Show(SettingsMode.Normal, "settings", null);

    public void LanguageMode() => Show(SettingsMode.Language, "language", "language_options");

    public void StartupMode() => Show(SettingsMode.Startup, "on_startup", "startup_options");

    public void ControlsMode()
    {
        Report("Settings Controls");
        Show(SettingsMode.Controls, "controls", "controls_options");
    }

    public void ReloadContentMode() => Show(SettingsMode.ReloadContent, "reload_content", "reload_options");

    protected override void Wake()
    {
        base.Wake();
        // The toggles pass on only later changes, so the stored ones must reach Controls here.
        Controls.InvertPan(IsSet(INVERT_PAN_PLAYER_PREF));
        Controls.InvertRotation(IsSet(INVERT_ROTATION_PLAYER_PREF));
        LocalizationManager.Required.onLanguageChange.Add(this, _ => ShowValues());

        // One tool serves both bars. The main menu must exist by now, while the phone's bar may be
        // missing.
        var tool = new BarTool("settings", "settings", SettingsButton);
        MainMenuScreen.Required.bottomBar.Add(MenuBarSlot.Settings, tool);
        BottomBarIPhone.instance?.Add(BarState.More, 1, tool);
    }

    private static bool IsSet(string key) => Preferences.GetInt(key) == 1;

    private static void Report(string action, bool? on = null) =>
        PemrodAnalyticsWrapper.doEventHit("Settings", action, on is { } value ? PemrodAnalyticsWrapper.OnOrOff(value) : null);

    private static void Store(string key, bool on, string action)
    {
        Report(action, on);
        Preferences.SetInt(key, on ? 1 : 0);
    }

    private static void ChooseSession(string id, string action, bool on)
    {
        SetStartupSessionState(id);
        Report(action, on);
    }

    private IEnumerator<Wait> CenterWhenPlaced(SceneObject child)
    {
        // Waits until the new object has been through a frame, so that its bounds are measured
        // where it ends up.
        yield return Wait.NextFrame;
        yield return Wait.EndOfFrame;
        // The object's own position is added, so it stays in the frame even if what is visible
        // lies to one side.
        Bounds box = VisibilityFunctions.BoundsOf(child).Including(child.Position);
        // Ends any movement under way before the camera is centred.
        CameraFunctions.Required.CameraStop();
        CameraFunctions.Required.CenterOnStructure(box.Size, box.Center);
        Close();
    }

    private void Show(SettingsMode page, string titleTextID, string? backID)
    {
        mode = page;
        // Refreshed before the page appears, so that it never shows values that were changed
        // elsewhere meanwhile.
        ShowValues();
        ShowPage(pages[page], titleTextID, backID);
    }
}
