namespace Veltis.Ui;

/// <summary>The layer of the canvas that holds the popups. Its other files are the catalogue: one opener for each popup.</summary>
public sealed partial class PopupManager : Singleton<PopupManager>
{
    public const string Path = "universal_assets/prefabs/CanvasPrefabs/Shared/PopupManager";

    private readonly List<PopupWindow> windows = [];

    /// <summary>In opening order.</summary>
    public IReadOnlyList<PopupWindow> activePopupWindows => windows;

    public IEnumerable<PopupID> openPopupIDs => windows.Select(window => window.popupID);

    private static CallbackStack BackStack => AndroidBackButtonStack.Instance;

    /// <summary>Whether the layer is shown. Even without a popup it is, except after <see cref="WaitToSaveContentAndClose"/>.</summary>
    public bool IsOpen() => Object.ActiveSelf;

    public bool IsOpen(PopupID pId) => Find(pId) != null;

    public bool HasActiveWindow() => windows.Count > 0;

    public PopupWindow? MostRecentActiveWindow() => windows.LastOrDefault();

    public bool HasFinishedAnimating(PopupWindow? window, bool shouldBeOpen, PopupID windowID) =>
        window?.IsAnimating() != true && IsOpen(windowID) == shouldBeOpen;

    /// <summary>Does nothing while a window of that id is there, also one that is on its way out.</summary>
    public void Open(Popup popup)
    {
        if (IsOpen(popup.ID)) return;
        Object.SetActive(true);
        var window = PopupWindow.Open(popup, Object.AsUi());
        windows.Add(window);
        window.Gone.Add(() => windows.Remove(window));
    }

    public void CloseAll()
    {
        foreach (var window in windows.ToArray()) window.Close();
    }

    public void CloseWindow(PopupID pId, bool forceClose) => Find(pId)?.Close(forceClose);

    public void CloseAndOpenWindow(PopupWindow popupWindow, bool forceClose, Action? openEvent) =>
        popupWindow.CloseThen(openEvent, forceClose);

    /// <summary>The callback runs when the window has gone; at once when there is none.</summary>
    public void CloseWindowWithCallback(PopupID popupID, Action? callback) => CloseWindowWithCallback(Find(popupID), callback);

    public void CloseWindowWithCallback(PopupWindow? window, Action? callback)
    {
        if (window == null) callback?.Invoke();
        else window.CloseThen(callback);
    }

    /// <summary>For a save that photographs the screen. A saver that takes more frames closes the input gate itself.</summary>
    public void WaitToSaveContentAndClose(PopupWindow popupWindow, Action saveEvent) => popupWindow.CloseThen(() =>
    {
        Object.SetActive(HasActiveWindow());
        saveEvent();
    });

    protected override void Wake()
    {
        BackStack.onStackEmpty.Add(this, () =>
        {
            if (!HasActiveWindow()) OpenQuitAppWarningPopupWindow();
        });
    }

    [Template(Path), CanvasPart(Order = CanvasOrder.Overlays)]
    private static SceneObject Build() => new SceneObject("PopupManager").AsUi().Stretch().Object.Add<PopupManager>().Object;

    private static EventHit Report(string action, string label) => new("Pop-ups", action, label);

    /// <summary>The back button may have asked for the popup; these entries must be able to ask again.</summary>
    private static void RearmMenus()
    {
        foreach (string id in (string[])["main_menu", "annotate_menu", "hide_menu_button"]) BackStack.ResetCallbackExecution(id);
    }

    private PopupWindow? Find(PopupID id)
    {
        foreach (var window in windows)
        {
            if (window.popupID == id) return window;
        }
        return null;
    }

    private void OpenNotice(PopupID id, string titleTextID, string bodyTextID, EventHit? report = null) =>
        Open(new(id, titleTextID) { BodyTextID = bodyTextID, Buttons = [new("ok", Report: report) { Highlighted = true }] });
}
