/*
 * Holds what the tablet bar's buttons do when pressed; the constructor hands several of these
 * methods to the tools as their press actions. The states they switch live in the tray, the search
 * screen, the history panel, Selecting and Model, and the buttons pick them up when the bar next
 * updates. Reports that depend on a state are made with care for whether it has been switched yet.
 */
namespace Veltis.Toolbar;

public sealed partial class UIBarManager
{
    internal const string TopBarCategory = "Top bar";

    private static AnatomySearchScreen SearchScreen => AnatomySearchScreen.Required;

    public void SystemsButton()
    {
        SearchScreen.Close();
        // Asked before the toggle, so a press that finds the tray active goes unreported.
        if (!Tray.IsActive()) Report("Systems");
        ToggleSystems();
    }

    public void ToggleSystems() => Tray.Toggle();

    public void IndexButton()
    {
        // The label needs the state from before search() switches it.
        Report(SearchScreen.IsOpen() ? "Close Index" : "Index");
        search();
        historyPanel.Close();
    }

    public void search()
    {
        if (SearchScreen.IsUp)
        {
            SearchScreen.Close();
            return;
        }
        Tray.GiveWay();
        SearchScreen.Open();
    }

    public void HistoryButton()
    {
        SearchScreen.Close();
        // Negated because the panel is toggled only afterwards: a closed panel reports on.
        Report("History", on: !IsHistoryShowing());
        History();
    }

    public bool IsHistoryShowing() => historyPanel.IsOpen();

    public void History() => historyPanel.Toggle();

    public void MultiSelectButton()
    {
        SearchScreen.Close();
        // Multi-select and dissect exclude each other, so each button ends the other's mode before
        // or after switching its own.
        Model.MultiHideMode = false;
        Selecting.ForceMultiSelect = !Selecting.ForceMultiSelect;
        Report("Multi Select", Selecting.ForceMultiSelect);
    }

    /// <summary>For the main menu, when it opens.</summary>
    public void turnOffMultiSelect()
    {
        // Without this test the press would turn multi-select on.
        if (Selecting.ForceMultiSelect) MultiSelectButton();
    }

    public void DissectButton()
    {
        SearchScreen.Close();
        Model.MultiHideMode = !Model.MultiHideMode;
        Selecting.ForceMultiSelect = false;
        Report("Dissect", Model.MultiHideMode);
    }

    public void GenderSwapButton() => SwitchSex(TopBarCategory);

    public override void FullScreenButton() => FullScreenButton(fromDeepLink: false);

    public void FullScreenButton(bool fromDeepLink)
    {
        if (!isInFullScreenMode()) PemrodAnalyticsWrapper.doEventHit(TopBarCategory, "Hide Menus");
        maxMin(fromDeepLink);
    }

    public void maxMin(bool fromDeepLink = false, bool keepToolbar = false) =>
        SetFullScreen(!isInFullScreenMode(), keepToolbar, bringsInfoBox: !fromDeepLink);
}
