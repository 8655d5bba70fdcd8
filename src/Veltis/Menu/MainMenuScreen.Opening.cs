/*
 * Opens and closes the menu and settles what the rest of the screen does meanwhile. Opening only
 * marks the page as outdated, and Step builds it once the lists are loaded; Closing ends editing
 * and tour making and leaves an entry for the back button. MakeWayForContent answers opened
 * content by noting which screens were up and sending them away, and menuReturning brings them
 * back. FinishStartup must have run before the menu's tools and library controls exist.
 */
namespace Veltis.Menu;

// How the menu comes and goes.
public sealed partial class MainMenuScreen
{
    private const string BackEntry = "main_menu";

    /// <summary>False from the moment it begins to leave.</summary>
    public bool IsMainMenuOpen => IsUp;

    public Signal onMenuButtonClicked { get; } = new();

    /// <summary>Set by a film when it opens: the menu's button then leads back to it. Any other content clears it.</summary>
    public bool LastAssetIsAnimation { get; set; }

    public Signal reloadLastAnimation { get; } = new();

    protected override string? BackButtonID => null;

    private static AndroidBackButtonStack BackStack => AndroidBackButtonStack.Instance;

    /// <summary>Closes the menu without a slide, for content that a new start comes back to.</summary>
    public void SetToOutState()
    {
        Close();
        FinishSlide();
    }

    public void MenuButton()
    {
        // Raised even when the press does nothing more because the menu is still sliding.
        onMenuButtonClicked.Raise();
        if (IsAnimating()) return;
        if (IsMainMenuOpen)
        {
            ReturnToContent();
            return;
        }
        CloseNotesAndDraw(FinishMenuButton);
    }

    public void SearchButton() => CloseNotesAndDraw(() =>
    {
        // Asked when the search really starts, after the notes have been closed, so the category
        // fits the screen as it is then.
        PemrodAnalyticsWrapper.doEventHit(IsMainMenuOpen ? HitCategory : UIBarManager.TopBarCategory, IsMainMenuOpen ? "Search" : "Content Search");
        SearchScreen.Required.AnimateIn();
    });

    /// <summary>Clears the screen and leaves every mode, for content that a link is about to open.</summary>
    public void PrepareToLaunchContent()
    {
        ClearTheWay();
        ToolBar.Current.EnterSpotlight();
        ContentModes.LeaveOthers();
        LastAssetIsAnimation = false;
        HistoryManager.Required.HaltHistory(false);
        HistoryManager.Required.Clear();
        guiMenu.Required.SetLastMenuScreen(guiMenu.MainScreen);
    }

    internal void FinishStartup()
    {
        AddTools();
        AddLibraryControls();
        // Stays false for a user's start until the first page is built. Until then SetStartingTab
        // works, and LoadState picks a tab without building its page.
        finishedStartup = !Arrival.AsUser;
        if (!Arrival.AsUser) return;
        Open();
        FinishSlide();
    }

    protected override void Place(float place)
    {
        // The sign is dropped, so a phone's menu comes and goes on the left: at 0.5 or -0.5 on a
        // screen 400 wide, X is -200.
        float away = Math.Abs(place);
        if (UniversalAppMaster.IsIPad())
        {
            base.Place(place);
            bottomBar.Raise(away);
        }
        else Object.AsUi().X = -away * ScalingManager.ScaledScreenWidth();
    }

    protected override void Opening()
    {
        BackStack.Remove(BackEntry);
        AnatomySearchScreen.instance?.Close();
        ToolBar.Current.SetFullScreen(false);
        // Before a tab has been chosen, the one of the remembered menu state is taken.
        MakeCurrent(currentTab == MainMenuTab.Unknown ? States.CurrentMenuState.MenuTab : currentTab);
        base.Opening();
        resultsFade.Jump(1);
        // Also keeps AnimateThumbnailsOut from starting a fade, so that tab changes made before
        // the first Step lead to one build and not two.
        isOutdated = true;
    }

    protected override void Closing()
    {
        resultsFade.Jump(1);
        // Must come before LeaveShownTab, which sees that the tab is no longer the shown one and
        // raises tabLeft. That empties the picks and removes the tour's back entry.
        if (InCreateTourMode()) MakeCurrent(MainMenuTab.Tours);
        QuitEditingFavorites();
        LeaveShownTab();
        BackStack.PutAtBottom(BackEntry, ReopenByBackButton, IsNotAnimating);
    }

    protected override void Wake()
    {
        base.Wake();
        subsectionSelector.onSubsectionSelected.Add(this, HandleSubsectionSelection);
        // A closed menu just keeps the mark, and an open one is built again by Step when the
        // loader is done.
        LocalizationManager.Required.languageChangeEvent.Add(this, () => isOutdated = true);
        ViewLoader.Required.onLoaded.Add(this, ViewContent.FileAll);
        ContentLauncher.Required.Opening.Add(this, () => LastAssetIsAnimation = false);
        ContentLauncher.Required.Opened.Add(this, MakeWayForContent);
        guiMenu.Required.menuReturning.Add(this, (main, search) =>
        {
            if (main) AnimateIn();
            if (search) SearchScreen.Required.AnimateIn();
        });
    }

    private void ClearTheWay()
    {
        SlidingScreens.CloseOthers(this);
        if (ContentLauncher.Required.Last is { OverMenu: true }) ContentModes.LeaveOthers();
    }

    private void MakeWayForContent()
    {
        // Content that lies over the menu leaves it open, and launchBehindMenu goes on naming what
        // is behind.
        if (ContentLauncher.Required.Last is { OverMenu: true }) return;
        launchBehindMenu = ContentLauncher.Required.Last;
        var search = SearchScreen.Required;
        // The screens must be noted before they are sent away below, as IsUp turns false when one
        // begins to leave.
        if (search.IsUp)
            guiMenu.Required.SetLastMenuScreen(IsMainMenuOpen ? guiMenu.SearchAndMainScreens : guiMenu.SearchScreen);
        else if (IsMainMenuOpen) guiMenu.Required.SetLastMenuScreen(guiMenu.MainScreen);
        StructureSearchScreen.Required.Close();
        search.AnimateOut();
        AnimateOut();
    }

    private void ReturnToContent()
    {
        // With no listener to bring the film back, the menu closes as it does for other content.
        if (LastAssetIsAnimation && reloadLastAnimation.Count > 0)
        {
            reloadLastAnimation.Raise();
            return;
        }
        // The exit mode names the screen that comes back.
        Close(reportsFront: false);
        ToolBar.Current.ActivateExitMode();
        PemrodAnalyticsWrapper.doEventHit(HitCategory, "Menu");
    }

    private void ReopenByBackButton()
    {
        MenuButton();
        // Still there when the menu had to wait.
        BackStack.ResetCallbackExecution(BackEntry);
    }

    /// <summary>
    /// What is handed in runs after the annotating modes have been left, and not at all if
    /// WhenNothingIsLost does not go ahead.
    /// </summary>
    private static void CloseNotesAndDraw(Action then) => ContentModes.WhenNothingIsLost(() =>
    {
        ContentModes.Leave(ModeTraits.Annotates);
        then();
    });

    private void FinishMenuButton()
    {
        if (UniversalAppMaster.IsIPad()) PemrodAnalyticsWrapper.doEventHit(UIBarManager.TopBarCategory, "Menu");
        else ToolBar.Report("Menu");
        AnimateIn();
    }
}
