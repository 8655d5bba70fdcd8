/*
 * Builds ready-made alerts and hands each to Show, which destroys the current alert first, so
 * every preset replaces whatever is up. Those made through ShowNamed carry their text id as alert
 * id, and DestroyAlert can take them down by it later. The scanning and host angle hints go
 * through ShowARHint, which also raises ScanningHinted.
 */
using System.Globalization;

namespace Veltis.Ui;

public sealed partial class SlidingAlertManager
{
    /// <summary>
    /// Serves as both text key and alert id. Public, so that other classes can pass it to
    /// DestroyAlert; no method here removes this alert.
    /// </summary>
    public const string ValidNumberAlertID = "enter_a_valid_number";

    private const string OrientationAlertID = "slice_viewer_portrait_alert", NoHealthDataAlertID = "no_valid_health_data";
    private const string Sprites = "universal_assets/sprites/alerts/", ARIcon = Sprites + "alert_AR";
    private const string HeartIcon = "universal_assets/sprites/health_app_integration/Alerts_heart";

    /// <summary>
    /// Read anew for each alert, so a change of language counts from the next one on.
    /// </summary>
    private static int ARFontSize => LocalizationManager.Required.currentLanguage == "ja" ? 26 : 28;

    public void SelectOthersNoResultsAlert() => Show(new(Text("alert_selectothers"), "alert_select_others"));

    public void NoSoundDeviceAlert() => Show(new(Text("no_sound_device"), "alert_select_others"));

    /// <param name="path">Where the picture lies, for who wants to find it again.</param>
    public void ScreenshotSavedAlert(string? path = null) =>
        Show(new($"{Text("screenshot_saved_to_photos")}\n{RichText.Escape(path ?? "")}".TrimEnd(), "button_active"));

    /// <summary>
    /// Only the name is escaped; the localized words after it go in as they are.
    /// </summary>
    public void FavoriteSavedAlert(string name) => Show(new($"{RichText.Escape(name)} {Text("nameofviewsaved")}", "button_active"));

    public void DisplayChangeOrientationAlert() => ShowNamed(OrientationAlertID, "alert_select_others", Sprites + "alert_rotate_device");

    /// <summary>
    /// Does nothing once another alert has taken the place of this one, so a late call can't close
    /// a newer message.
    /// </summary>
    public void RemoveChangeOrientationAlert() => DestroyAlert(OrientationAlertID);

    /// <summary>
    /// The number fills {0} in the localized text: with 72, "Set to {0}" would read "Set to 72".
    /// The other named alerts pass null but are formatted too, so a stray brace in their texts
    /// would throw.
    /// </summary>
    public void DisplayBPMUpdateSuccessAlert(int bpm) => ShowNamed("bpm_set_successfully", "alert_green_opaque", HeartIcon, bpm);

    public void DisplayEnterAValidNumberAlert() => ShowNamed(ValidNumberAlertID, "alert_select_others", HeartIcon);

    public void DisplayNoValidHealthDataAlert() => ShowNamed(NoHealthDataAlertID, "alert_select_others", HeartIcon);

    public void RemoveNoValidHealthDataAlert() => DestroyAlert(NoHealthDataAlertID);

    public void ARSharedSessionMatchHostPosition() => ShowARHint("try_to_match_host_angle");

    public void ARScanningForPlanes() => ShowARHint("scanning_for_planes");

    public void ARSharedSessionNotSynched() =>
        Show(new(Text("not_synced_to_host"), "alert_blue", Sprites + "alert_hosting") { FontSize = ARFontSize });

    public void ARFirstPlaneFound() =>
        Show(new(Text("surfaces_detected"), "alert_blue", Sprites + "alert_surface") { OnScreenTime = 0, FontSize = 28 });

    public void ARAwaitingPlaneSelection(Action action) =>
        Show(new(Text("alert_ar_place_model"), "alert_green", ARIcon) { OnScreenTime = 0, Action = action });

    private static string Text(string textID) => LocalizationManager.Text(textID);

    /// <summary>An alert that can be removed again by the id of its text.</summary>
    private void ShowNamed(string textID, string colorID, string icon, int? number = null) =>
        Show(new(string.Format(CultureInfo.InvariantCulture, Text(textID), number), colorID, icon) { ID = textID, HugsPhoneBar = true });

    private void ShowARHint(string textID)
    {
        // Raised on each call, even if the same hint is already up, and before Show replaces
        // currentAlert.
        ScanningHinted.Raise();
        Show(new(Text(textID), "alert_green", ARIcon) { OnScreenTime = 0, FontSize = ARFontSize, IgnoresTaps = true });
    }
}
