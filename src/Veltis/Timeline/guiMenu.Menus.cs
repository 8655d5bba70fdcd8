namespace Veltis.Timeline;

// The way back from content to the screens that it was opened from.
public sealed partial class guiMenu
{
    public const string MainScreen = "main", SearchScreen = "search", SearchAndMainScreens = "search_and_main";

    private string lastMenuScreen = "";
    private bool cameToSubviewFromMenu;

    /// <summary>Raised with whether the main menu, and whether the search, is to come back.</summary>
    public Signal<bool, bool> menuReturning { get; } = new();

    /// <summary>Raised for every use of content, which counts toward asking for a rating.</summary>
    public Signal contentUsed { get; } = new();

    public void SetLastMenuScreen(string str) => lastMenuScreen = str;

    public string GetLastMenuScreen() => lastMenuScreen;

    public void ReturnToLastMenuScreen()
    {
        bool search = lastMenuScreen.Contains(SearchScreen);
        menuReturning.Raise(lastMenuScreen.Contains(MainScreen) || !search, search);
    }

    /// <summary>
    /// A detail view that a tile or a link has opened has no view to go back to. Every launch clears this before it opens.
    /// </summary>
    public void SetCameToSubviewFromMenu(bool val) => cameToSubviewFromMenu = val;

    public bool GetCameToSubviewFromMenu() => cameToSubviewFromMenu;

    public void IncrementRatePopup() => contentUsed.Raise();

    /// <summary>Tells the user that an item of this name is in the library now.</summary>
    public void FavoritesSaved(string val)
    {
        SlidingAlertManager.Required.FavoriteSavedAlert(val);
        IncrementRatePopup();
    }
}
