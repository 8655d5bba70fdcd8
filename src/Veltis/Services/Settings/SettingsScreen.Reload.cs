using ContentService.Downloads;

namespace Veltis.Services;

// For those who write content: fetches a unit from the content service while the program runs.
public sealed partial class SettingsScreen
{
    private const string QuizzesID = "quizzes";
    private const float SettlingSeconds = 0.5f;

    /// <summary>It goes on when the settings are closed. What cannot be fetched or read leaves the old content as it is.</summary>
    /// <param name="contentID">A unit, or "quizzes".</param>
    public void ReloadContent(string contentID) => UnitLoader.Required.StartTask(DownloadAndReloadContent(contentID));

    private static IEnumerator<Wait> DownloadAndReloadContent(string contentID)
    {
        using var busy = BusySign.Show();
        var reload = Reload(contentID, LocalizationManager.Required.currentLanguage);
        yield return Wait.For(reload);
        yield return Wait.Seconds(SettlingSeconds);

        var menu = MainMenuScreen.Required;
        if (menu.IsMainMenuOpen) menu.SwitchToTab(menu.GetCurrentTab(), force: true);
        if (reload is { IsCompletedSuccessfully: true, Result: true }) yield break;
        if (reload.Exception?.InnerException is { } fault) Log.Warning($"The content could not be reloaded: {fault.Message}");
        DialogManager.showAlertWithTitleMessageAndButtons(
            LocalizationManager.Text("reload_content"), LocalizationManager.Text("reload_failed"), [LocalizationManager.Text("ok")]);
    }

    private static async Task<bool> Reload(string contentID, string language)
    {
        if (contentID != QuizzesID && !UnitLoader.Units.Contains(contentID)) return true;
        var downloader = ContentfulDownloader.instance;
        int errorsBefore = downloader.ErrorCount;
        bool written = await (contentID == QuizzesID
            ? downloader.DownloadAllQuizzes(saveToDataPath: false, downloadFiles: false)
            : downloader.DownloadUnitLocal(ContentfulDownloader.UnitID(contentID), contentID, language));

        // A download goes on after a stop or a question that it could not fetch; such a file has gaps.
        if (!written || downloader.ErrorCount > errorsBefore) return false;
        return contentID == QuizzesID || UnitLoader.Required.ReloadUnit(contentID, language);
    }
}
