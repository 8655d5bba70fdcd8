namespace Veltis.Menu;

// The buttons of the menu's bar, and the menu's own on the tool bars.
public sealed partial class MainMenuScreen
{
    private AnimatedButton? refreshButton;
    private TaskHandle? spin;
    private Launch? wholeBodyLaunch, launchBehindMenu;

    /// <summary>Something was opened since the whole body, so the way back and the way to the body are two.</summary>
    private bool HidesOtherContent => launchBehindMenu != wholeBodyLaunch
        || guiMenu.Required.currExtraScene != "" || ContentModes.Has(ModeTraits.OwnView | ModeTraits.LiesOnTable);

    /// <summary>The whole body: as the user left it, or from the skeleton when other content has taken its place.</summary>
    public void BodyButton()
    {
        if (IsAnimating()) return;
        // A film lay over the menu, and has left the body behind that as it was.
        LastAssetIsAnimation = false;
        if (!HidesOtherContent) MenuButton();
        else guiMenu.Required.ConvertAndRunCustomView(
            new("", SystemLoader.FirstView, -1, "", ""), report: () => wholeBodyLaunch = ContentLauncher.Required.Last);
    }

    public void RefreshButton()
    {
        PemrodAnalyticsWrapper.doEventHit(UIBarManager.TopBarCategory, "Refresh: Top bar");
        guiMenu.Required.refreshButton();
        AnimateRefreshButton();
        AnatomySearchScreen.instance?.Refresh();
    }

    public void AnimateRefreshButton()
    {
        spin?.Stop();
        if (refreshButton != null) spin = bottomBar.StartTask(HistoryButtons.Spin(refreshButton.image!.Rect));
    }

    public static void LabActivitiesGetPDFButton() => Host.OpenAddress(OutsideLinks.Find(OutsideLinks.LabActivitiesSetting)?.AbsoluteUri);

    private void AddTools()
    {
        var menu = new BarTool("menu", "menu", MenuButton);
        bottomBar.Add(MenuBarSlot.Menu, new("menu_to_body", "menu_body", BodyButton) { IsOffered = IsInFront }, ButtonStyle.Primary);
        bottomBar.Add(MenuBarSlot.Menu, new("resume", "forward", MenuButton)
        {
            IsOffered = () => IsInFront() && (HidesOtherContent || LastAssetIsAnimation),
        });
        bottomBar.Add(MenuBarSlot.Search, new("search", "search", SearchButton) { IsOffered = IsInFront });
        if (UIBarManager.instance is not { } bar)
        {
            BottomBarIPhone.Required.Add(BarState.Main, 0, menu);
            onMenuButtonClicked.Add(BottomBarIPhone.Required, () => BottomBarIPhone.Required.UpdateMultiSelectStates(false));
            return;
        }

        // The tool bar can be back while the top bar is still away for the full screen.
        bar.Add(TabletSlot.Menu, menu with { IsOffered = () => bottomBar.IsOffScreen && !bar.IsOffScreen });
        onMenuButtonClicked.Add(bar, bar.turnOffMultiSelect);

        AnimatedButton AddOverModel(MenuBarSlot slot, BarTool tool) => bottomBar.Add(slot, tool with { IsOffered = () => !IsInFront() });
        AddOverModel(MenuBarSlot.Menu, menu);
        refreshButton = AddOverModel(MenuBarSlot.Refresh, new("refresh", "refresh", RefreshButton) { IsUsable = () => BarRules.History });
        AddOverModel(MenuBarSlot.Sex, ToolBar.SexTool(bar.GenderSwapButton));
        AddOverModel(MenuBarSlot.FullScreen, bar.FullScreenTool());
        HistoryManager.Required.keyPressed.Add(this, command =>
        {
            if (command == HistoryCommand.Refresh) AnimateRefreshButton();
        });
    }

    /// <summary>The phone's menu keeps its buttons while it leaves.</summary>
    private bool IsInFront() => IsMainMenuOpen || UniversalAppMaster.IsIPhone();
}
