namespace Veltis.Startup;

/// <summary>
/// Takes the links that the system hands to the program, and opens each once the start is over. A link is a stranger's text: it is
/// never stored, and it is forgotten before it is read, so that no fault can bring it back.
/// </summary>
[MainScenePart]
public sealed class AndroidShareLinkHandler : Singleton<AndroidShareLinkHandler>
{
    public const string PendingKey = "_urlString";

    /// <summary>Several times the longest link that the program makes.</summary>
    public const int LongestLink = 100_000;

    private const string Beginning = LinkParameters.Scheme + "://";
    private const int LongestInLog = 200;

    /// <summary>Where second starts hand in their links; only the program in a real window has one.</summary>
    public static LinkInbox? Inbox { get; set; }

    public static bool HasPendingLink => Preferences.GetString(PendingKey) != "";

    /// <summary>The link among the start arguments, if there is one.</summary>
    public static string? LinkAmong(StartOptions options) => options.Others.FirstOrDefault();

    /// <summary>Takes the place of a link that has not been opened yet.</summary>
    public void handleSharedLinkReceived(string message)
    {
        Log.Message("Received shared link : " + Excerpt(message));
        Preferences.SetString(PendingKey, message);
    }

    /// <summary>False, after telling the user, when it names nothing that ships; all is then as it was.</summary>
    public bool OpenPendingLink()
    {
        string link = Preferences.GetString(PendingKey).Trim();
        Preferences.SetString(PendingKey, "");
        bool isOurs = link.Length <= LongestLink && link.StartsWith(Beginning, StringComparison.OrdinalIgnoreCase);
        var opening = ContentLauncher.Required.Opening;
        opening.Once(ClearTheScreen);
        if (isOurs && Open(link[Beginning.Length..])) return true;
        opening.Remove(ClearTheScreen);
        PopupManager.Required.OpenLinkNotOpenedPopupWindow();
        return false;
    }

    protected override void Wake()
    {
        Preferences.KeepInMemory(PendingKey);
        Preferences.Delete(PendingKey);
        if (LinkAmong(Host.Options) is { } link) handleSharedLinkReceived(link);
    }

    protected override void Step()
    {
        if (Inbox?.Take() is { } link)
        {
            handleSharedLinkReceived(link);
            Host.Desktop.RaiseWindow();
        }
        if (HasPendingLink && SaveStateManager.Required.IsLoaded() && !FavoritesManager.Required.IsSaving) OpenPendingLink();
    }

    private static void ClearTheScreen()
    {
        foreach (var popup in PopupManager.Required.activePopupWindows.ToArray()) popup.Close(force: true);
        MainMenuScreen.Required.PrepareToLaunchContent();
    }

    private static bool Open(string rest)
    {
        if (QueryParameters.IdIn(rest) is { } id) return QueryParameters.CalledID(id);
        string payload = rest.Split('/')[0];
        Log.Message("Received encoded string : " + Excerpt(payload));
        return guiMenu.Required.DecodeAndLaunchContent(payload);
    }

    private static string Excerpt(string text) => text.Length <= LongestInLog ? text : text[..LongestInLog] + "…";
}
