namespace Veltis.Startup;

/// <summary>
/// Tells the user, once each, what is wrong with the program's files: an empty stage, a missing lesson or a setting that is gone at the
/// next start would leave them guessing.
/// </summary>
[MainScenePart]
public sealed class FileTroubles : Component
{
    private bool hasToldOfContent, hasToldOfSettings;

    protected override void Step()
    {
        if (!SystemLoader.Required.finishedLoading) return;
        if (!Resources.AreWhole && !hasToldOfContent)
        {
            hasToldOfContent = true;
            Tell(Main_QX.Required.AllRenderers.Any() ? "files_missing_title" : "body_missing_title", LocalizationManager.Text("body_missing"));
        }
        if (Preferences.Trouble is { } fault && !hasToldOfSettings)
        {
            hasToldOfSettings = true;
            Tell("settings_not_saved", $"{DiskTrouble.Reason(fault, Host.UserFolder)}\n{LocalizationManager.Text("settings_forgotten")}");
        }
    }

    private static void Tell(string titleID, string message) => DialogManager.showAlertWithTitleMessageAndButtons(
        LocalizationManager.Text(titleID), message, [LocalizationManager.Text("ok")]);
}
