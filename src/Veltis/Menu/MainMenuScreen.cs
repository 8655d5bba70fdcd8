namespace Veltis.Menu;

/// <summary>The table of contents, which covers the model until something is chosen from it. This file: its tabs and pages.</summary>
public sealed partial class MainMenuScreen : AssetViewScreen
{
    private const float tabAnimationTime = 0.25f;

    private static MainMenuScreen? current;

    private readonly Tween resultsFade;
    private MainMenuTab currentTab = MainMenuTab.Unknown, shownTab = MainMenuTab.Unknown;
    private MenuState? shownState;
    private bool finishedStartup, isOutdated;

    public static MainMenuScreen? instance => current.Alive() ? current : null;

    public static MainMenuScreen Required => instance ?? throw new InvalidOperationException("There is no menu yet.");

    /// <summary>Raised with the tab that has been left for another, just before the new page is built.</summary>
    public Signal<MainMenuTab> tabLeft { get; } = new();

    /// <summary>Raised when a page has been built, with whether it takes the place of one that was being edited.</summary>
    public Signal<bool> pageShown { get; } = new();

    /// <summary>Raised with the state that the next start should come back to.</summary>
    public Signal<MenuState> menuStateChanged { get; } = new();

    /// <summary>One page is giving way to another.</summary>
    public bool IsChangingPage => resultsFade.IsPlaying;

    protected override string? ScreenName => currentTab switch
    {
        MainMenuTab.Units => "Views Menu",
        MainMenuTab.TourCreation => "Create Tours Mode",
        MainMenuTab.Views or MainMenuTab.Unknown or MainMenuTab.Media => null,
        _ => $"{currentTab} Menu",
    };

    private static MenuStateManager States => MenuStateManager.Instance;

    private MenuState? TabState => States.GetMenuStateBasedOnMenuTab(currentTab);

    /// <summary>One group for each bucket.</summary>
    public static List<AssetContainer> ContainersOf(IEnumerable<ContentBucket> buckets) =>
        [.. buckets.Select(bucket => new MainThumbGridAssetContainer(AssetFactory.MakeContentFromList(bucket.Assets), bucket))];

    /// <summary>New ones on every call; none for a state whose page nobody has handed in.</summary>
    public static List<AssetContainer> GetContainersBasedOnMenuState(MenuState? menuState) =>
        menuState != null && Parts.Find<MenuPageAttribute>(menuState.ID) is { } page
            ? page.As<Func<MenuState, List<AssetContainer>>>()(menuState)
            : [];

    public MainMenuTab GetCurrentTab() => currentTab;

    public bool InCreateTourMode() => currentTab == MainMenuTab.TourCreation;

    public bool HasInitialized() => finishedStartup;

    public bool ShouldSubsectionSelectorBeActive() => States.DoesMenuTabHaveSubstates(currentTab);

    public void SetStartingTab(MainMenuTab newTab)
    {
        if (!finishedStartup) MakeCurrent(newTab);
    }

    /// <param name="force">Builds the current tab's page again.</param>
    /// <param name="fromEditMode">Is handed on to <see cref="pageShown"/>.</param>
    public void SwitchToTab(MainMenuTab tab, bool force = false, bool fromEditMode = false, bool triggerGoToScreenAnalytics = true)
    {
        if (!force && tab == currentTab) return;
        MakeCurrent(tab);
        if (triggerGoToScreenAnalytics && IsMainMenuOpen) GoToScreenAnalytics();
        AnimateThumbnailsOut(fromEditMode);
    }

    /// <summary>An id that the tree does not hold changes nothing.</summary>
    /// <param name="animate">False builds nothing: the page follows when the menu is next shown.</param>
    public void OpenToMenuState(string menuStateID, bool animate)
    {
        if (States.GetMenuStateBasedOnID(menuStateID) is not { } state) return;
        for (var child = state; child.ParentState is { } parent; child = parent) parent.SetSubstate(child.ID);

        bool changesTab = state.MenuTab != currentTab;
        if (animate && changesTab) SwitchToTab(state.MenuTab);
        else MakeCurrent(state.MenuTab);
        if (!animate || changesTab || States.CurrentMenuState == shownState) return;
        subsectionSelector.SetCurrentSelection(TabState!.CurrentSubstateIndex, useCallback: false);
        subsectionSelector.CenterOnIndex(TabState.CurrentSubstateIndex, animate: true);
        AnimateThumbnailsOut(fromEditMode: false);
    }

    /// <summary>For the resume state.</summary>
    public void LoadState(MenuState? menuState)
    {
        if (menuState != null) OpenToMenuState(menuState.ID, animate: finishedStartup);
    }

    /// <summary>Shows the menu at a state, whatever is on screen.</summary>
    public void SwitchToMenuBasedOnID(string menuID)
    {
        ClearTheWay();
        OpenToMenuState(menuID, animate: IsMainMenuOpen);
        AnimateIn();
    }

    public void GoToScreenAnalytics()
    {
        if (ScreenName is { } name) AssetStoreAnalytics.changeScreen(name);
    }

    public override void UpdateFromRotation()
    {
        contentTypeSelector.LayOut(Insets, Margin);
        subsectionSelector.RecalculateSpacing();
        LayOutPanels();
        barRoom.Tall(MenuBar.Height + Insets.Bottom);
        bottomBar.UpdateFromRotation();
        base.UpdateFromRotation();
    }

    protected override void OnScrollValueChanged(Vector2 relativeValue)
    {
        if (!IsChangingPage && elements.Count > 0) shownState?.LastScrollPosition = Math.Clamp(relativeValue.Y, 0, 1);
        base.OnScrollValueChanged(relativeValue);
    }

    /// <summary>The first page, and the page in a new language, wait for the lists that they are made of.</summary>
    protected override void Step()
    {
        if (keys.IsInFront && ScreenKeys.AskForSearch) SearchButton();
        if (!isOutdated || !ViewLoader.Required.doneLoading || !IsMainMenuOpen) return;
        UpdateFromRotation();
        ChangeContent(fromEditMode: false);
    }

    [MenuPage("units")]
    private static List<AssetContainer> UnitsPage(MenuState state) => ContainersOf(UnitLoader.Required.GetBucketsForUnit(state.Leaf.ID));

    [MenuPage("assets")]
    private static List<AssetContainer> AssetsPage(MenuState state) =>
        UnitLoader.RegistryOf(state.Leaf.ContentType)?.GetAllContentAsPemrodAssets()
            is { } assets
            ? [new MainThumbGridAssetContainer(AssetFactory.MakeContentFromList(assets), "") { IsOfOneKind = true }]
            : [];

    private void MakeCurrent(MainMenuTab tab)
    {
        currentTab = tab;
        if (TabState is not { } state) return;
        States.CurrentMenuState = state;
        contentTypeSelector.Show(tab);
    }

    private void HandleSubsectionSelection(SubsectionButton button)
    {
        if (TabState is not { HasSubstates: true } state || shownTab != currentTab) return;
        state.SetSubstate(button.Index);
        States.CurrentMenuState = state;
        subsectionSelector.CenterOnIndex(button.Index, animate: true);
        AnimateThumbnailsOut(fromEditMode: false);
    }

    /// <summary>Of several changes in quick succession only the last is built.</summary>
    private void AnimateThumbnailsOut(bool fromEditMode)
    {
        if (!IsMainMenuOpen || isOutdated) return;
        scrollRect.StopMovement();
        resultsFade.To(0, tabAnimationTime, () => ChangeContent(fromEditMode));
    }

    private void ChangeContent(bool fromEditMode)
    {
        (isOutdated, finishedStartup) = (false, true);
        LeaveShownTab();
        var state = TabState;
        subsectionSelector.Object.SetActive(state is { HasSubstates: true });
        if (state is { HasSubstates: true })
        {
            subsectionSelector.PopulateBasedOnMenuState(state);
            subsectionSelector.SetCurrentSelection(state.CurrentSubstateIndex, useCallback: false);
            if (shownState?.ParentState != state) subsectionSelector.CenterOnIndex(state.CurrentSubstateIndex, animate: false);
        }
        shownState = state?.Leaf;
        rememberedState.LastScrollPos = shownState?.LastScrollPosition ?? 1;

        var containers = GetContainersBasedOnMenuState(state);
        UpdateInstructions(currentTab, isEmpty: containers.TrueForAll(container => container.contents.Count == 0));
        SetWithContents(containers);
        if (TakeOpenedTile() is { } tile) keys.GoOnFrom(tile);
        pageShown.Raise(fromEditMode);
        resultsFade.To(1, tabAnimationTime);
        menuStateChanged.Raise(States.CurrentMenuState);
    }

    private void LeaveShownTab()
    {
        var oldTab = shownTab;
        shownTab = currentTab;
        if (oldTab != currentTab) tabLeft.Raise(oldTab);
    }
}
