/*
 * Runs the tabs made from the user's library, and the picking of saved views for a new tour.
 * BeginTour checks that there are enough views, and the page of the TourCreation tab then lets
 * UpdateTourList fill tourList, whose order is the order of the stops. AddLibraryControls ties
 * this to the page changes: tabLeft drops the picks and the back entry, and pageShown sets the
 * edit mode and puts the back entry in. The MenuPage methods turn library entries into the
 * containers of a page.
 */
namespace Veltis.Menu;

// The tabs that show the user's library, their edit mode, and the making of a tour.
public sealed partial class MainMenuScreen
{
    private const string CreateTourEntry = "create_tour_screen";
    private const int LeastStops = 2;

    // Entries and not tiles, so that the choice outlasts a page that is built again.
    private readonly List<LibraryEntry> tourList = [];
    private AnimatedButton saveButton = null!;
    private bool editingFavorites;

    private static FavoritesManager Library => FavoritesManager.Required;

    /// <summary>
    /// Decides whether a change in the library rebuilds the page, and whether an empty page may
    /// blame an unreadable library.
    /// </summary>
    private bool ShowsLibrary =>
        currentTab is MainMenuTab.Tours or MainMenuTab.Favorites or MainMenuTab.Notecards or MainMenuTab.TourCreation;

    private BackStep StopEditing => field ??= new("favorites_edit", QuitEditingFavorites);

    public void CreateTourButton() => BeginTour(() => SwitchToTab(MainMenuTab.TourCreation));

    /// <summary>With too few saved views the user is told so instead.</summary>
    internal static void BeginTour(Action firstStep)
    {
        // An unreadable library can also count too few views, so that is asked first, to give the
        // true reason.
        if (Library.NumViews() < LeastStops)
        {
            if (Library.IsUnreadable) FavoritesManager.TellUnreadable();
            else PopupManager.Required.OpenCreateTourErrorPopupWindow();
            return;
        }
        PemrodAnalyticsWrapper.doEventHit("Tours", "Create Tour");
        firstStep();
    }

    /// <summary>Adds the view to the end of the tour, or takes it out.</summary>
    public void UpdateTourList(LibraryEntry view)
    {
        // Remove tells whether the view was there, so one call toggles it. From A, B, C a tap on B
        // leaves A, C, and another tap gives A, C, B: a view picked again becomes the last stop.
        if (!tourList.Remove(view)) tourList.Add(view);
        ShowTourList();
    }

    /// <summary>-1 for a view that is not picked.</summary>
    public int TourIndexOf(LibraryEntry view) => tourList.IndexOf(view);

    public void TourDoneButton()
    {
        if (tourList.Count == 0) TourBackButton();
        else PopupManager.Required.OpenCreateTourPopupWindow(SetNewTourName);
    }

    public void SetNewTourName(string name)
    {
        // The task gets a copy of the picks, because TourBackButton, which is handed along with
        // it, empties tourList. The list is checked again here since it may have changed while the
        // popup was open.
        if (tourList.Count == 0) TourBackButton();
        else Library.StartTask(Library.MakeNewTour(Library.GetNextAvailableName(name), [.. tourList], TourType.ModelTour, TourBackButton));
    }

    public void TourBackButton()
    {
        // Comes before the switch, which with the menu open first fades the old page out: the
        // picks and the back entry go at once and not after the fade.
        LeaveTourCreation();
        SwitchToTab(MainMenuTab.Tours);
        PemrodAnalyticsWrapper.doEventHit("Pop-ups", "Create Tour", "Cancel");
    }

    public bool IsEditingFavorites() => editingFavorites;

    public void SetEditingFavorites(bool val)
    {
        // The field outlives the page's elements, so ShowLibraryAgain can hand it on to the page
        // that replaces them.
        editingFavorites = val;
        StopEditing.Hold(val);
        (elements.FirstOrDefault() as FavoriteContainerElement)?.ShowEditMode(val);
    }

    public void QuitEditingFavorites() => SetEditingFavorites(false);

    /// <summary>After the library has changed. A tab that was being edited stays so.</summary>
    public void ShowLibraryAgain()
    {
        // The tab stays the same, so without force SwitchToTab would return at once. As no tab is
        // left, tabLeft is not raised and the picks of a tour survive.
        if (ShowsLibrary)
            SwitchToTab(currentTab, force: true, editingFavorites, triggerGoToScreenAnalytics: false);
    }

    public static void ShowLoadingICloudPopup() =>
        DialogManager.showAlertWithTitleMessageAndButtons("", LocalizationManager.Text("icloud_loading"), [LocalizationManager.Text("ok")]);

    public IEnumerator<Wait> WaitForFavoritesTab() => RebuildWhileBusy(MainMenuTab.Favorites);

    public IEnumerator<Wait> WaitForToursTab() => RebuildWhileBusy(MainMenuTab.Tours);

    public IEnumerator<Wait> WaitForNotecardsTab() => RebuildWhileBusy(MainMenuTab.Notecards);

    [MenuPage("tours")]
    private static List<AssetContainer> GetTourContainers(MenuState state) => Shelf(Library.GetTourAssets(), state);

    [MenuPage("favorites")]
    private static List<AssetContainer> GetFavoriteContainers(MenuState state) => Shelf(Library.GetFavoriteAssets(), state);

    [MenuPage("notecards")]
    private static List<AssetContainer> GetNotecardContainers(MenuState state) => Shelf(Library.GetNotecardAssets(), state);

    /// <summary>
    /// No views give no container at all, which UpdateInstructions is then told of as an empty
    /// page.
    /// </summary>
    [MenuPage("tourCreation")]
    private static List<AssetContainer> GetTourCreationContainers(MenuState state) => Library.GetTourCreationAssets() is [_, ..] views
        ? [new TourCreationAssetContainer(AssetFactory.MakeContentFromList(views), "favorites")]
        : [];

    private static List<AssetContainer> Shelf(List<PemrodAsset> hits, MenuState state) =>
        hits.Count > 0 ? [new FavoriteAssetContainer(AssetFactory.MakeContentFromList(hits), state.DisplayTitleID)] : [];

    private IEnumerator<Wait> RebuildWhileBusy(MainMenuTab tab)
    {
        // The sign is up before the wait, so a frame can show it before the rebuilding starts, and
        // it goes when the routine ends.
        using var busy = BusySign.Show();
        yield return Wait.NextFrame;
        SwitchToTab(tab, force: true);
    }

    private void AddLibraryControls()
    {
        tourDescriptionArea.AddButton("createtour", CreateTourButton, ButtonStyle.Primary, UniversalAppMaster.IsIPad() ? "plus" : null);
        instructionSaveBar.AddButton("cancel", TourBackButton, ButtonStyle.Link);
        saveButton = instructionSaveBar.AddButton("save_tour", TourDoneButton, ButtonStyle.Primary);

        Library.Reloaded.Add(this, ShowLibraryAgain);
        // Raised before pageShown in a page change, so the entry removed here is not the one that
        // the new page puts in.
        tabLeft.Add(this, _ => LeaveTourCreation());
        pageShown.Add(this, fromEditMode =>
        {
            // Without tiles there is nothing to edit, so a page that has lost its last one leaves
            // the edit mode.
            SetEditingFavorites(fromEditMode && elements.Count > 0);
            if (!InCreateTourMode()) return;
            BackStack.PushCallback(CreateTourEntry, TourBackButton);
            // The library may have changed since the picks were made. A view that it no longer
            // holds must not become a stop, and the numbers of those after it move down.
            tourList.RemoveAll(view => !Library.entryList.Contains(view));
            ShowTourList();
        });
    }

    private void ShowTourList()
    {
        (elements.FirstOrDefault() as TourCreationContainerElement)?.ShowNumbers();
        // A tour needs two stops, so with one pick the button stays disabled.
        if (tourList.Count >= LeastStops) saveButton.TurnOff(force: true);
        else saveButton.Disable(force: true);
    }

    private void LeaveTourCreation()
    {
        tourList.Clear();
        BackStack.Remove(CreateTourEntry);
    }
}
