/*
 * Holds what the phone bar's buttons do and sorts them into the sets. Most handlers report the
 * press and then act on the tray, a search screen, the selection flags or the set on show.
 * AddOwnTools is called at the end of the constructor, when barStates is filled and the back
 * buttons already stand in slot 0.
 */
namespace Veltis.Toolbar;

public sealed partial class BottomBarIPhone
{
    public void SystemsButton()
    {
        // Only opening is reported, so the test has to come before Toggle changes the answer.
        if (!Tray.IsOpen()) Report("Systems");
        Tray.Toggle();
    }

    public void AnatomySearchButton()
    {
        Report("Index");
        Tray.GiveWay();
        AnatomySearchScreen.Required.Open();
    }

    public static void ContentSearchButton()
    {
        Report("Search");
        SearchScreen.Required.AnimateIn();
    }

    public void ToolsButton() => OpenSet(BarState.Tools);

    public void MoreButton() => OpenSet(BarState.More);

    public void HistoryButton() => OpenSet(BarState.History);

    public void ToolsBackButton() => GoBack(BarState.Tools);

    public void MoreBackButton() => GoBack(BarState.More);

    public void HistoryBackButton() => GoBack(BarState.History);

    public void GenderButton() => SwitchSex(HitCategory);

    public void MultiSelectButton()
    {
        // From the hiding mode a press leads to multi-select, even if ForceMultiSelect was already
        // set. It switches off only when multi-select is on and hiding is off.
        bool on = !Selecting.ForceMultiSelect || Model.MultiHideMode;
        Report("Multi Select", on);
        UpdateMultiSelectStates(on);
    }

    /// <summary>The button follows by itself. Either way a tap no longer hides.</summary>
    public void UpdateMultiSelectStates(bool isOn) => (Selecting.ForceMultiSelect, Model.MultiHideMode) = (isOn, false);

    public void MultiHideButton()
    {
        bool on = !Model.MultiHideMode;
        Report("Multi Hide", on);
        // The box's buttons act on all that is selected, and a lit Hide is to bring back the layer that was one too many, not all of them.
        (Selecting.ForceMultiSelect, Model.MultiHideMode, Model.MultiFadeMode) = (false, on, false);
    }

    public override void FullScreenButton()
    {
        // The label names the state that is left.
        Report("Full Screen", isInFullScreenMode());
        FullScreenToggle();
    }

    public void FullScreenToggle(bool keepToolbar = false) => SetFullScreen(!isInFullScreenMode(), keepToolbar);

    private void OpenSet(BarState set)
    {
        Report(set.ToString());
        AnimateToState(set);
    }

    private void AddOwnTools()
    {
        int historySlot = 0;
        // HistoryButtons hands over its tools one by one. The counter is raised before use, so
        // they take slots 1, 2 and so on, behind the back button in slot 0.
        var history = slots.Object.Add(new HistoryButtons(tool => Add(BarState.History, ++historySlot, tool)));
        var tools = barStates[BarState.Tools].Members;

        Add(BarState.Main, 1, SystemsTool(SystemsButton));
        // It shares slot 1 with the systems button. Add puts equal slots in the order of the
        // calls, so swapping these two lines would swap the buttons.
        Add(BarState.Main, 1, SearchTool(AnatomySearchButton));
        Add(BarState.Main, 2, history.UndoTool());
        // The lambda reads the live member list, so tools that are added to the set later count
        // too.
        Add(BarState.Main, 3, new("tools", "tools", ToolsButton) { IsUsable = () => tools.Exists(IsUsableTool) });
        Add(BarState.Main, 4, new("more", "more", MoreButton));

        Add(BarState.Tools, 3, MultiSelectTool(MultiSelectButton) with { IsOffered = () => BarRules.MultiSelect });
        Add(BarState.Tools, 3, DissectTool(MultiHideButton));
        Add(BarState.Tools, 4, SexTool(GenderButton));

        Add(BarState.More, 2, new("history", "history", HistoryButton) { IsUsable = () => BarRules.History });
        Add(BarState.More, 3, FullScreenTool());

        // Neither the tray nor the hiding tap outlasts the set that holds its button.
        stateChanging.Add((from, _) =>
        {
            if (Tray.IsOpen()) Tray.Close();
            if (from == BarState.Tools && (Model.MultiHideMode || Model.MultiFadeMode)) EndTapTools();
        });
    }

    /// <summary>
    /// Slot 0 is left out because the back button is no tool; counting it could keep the Tools
    /// button usable with nothing behind it.
    /// </summary>
    private static bool IsUsableTool(Member member) => member.Slot > 0 && member.IsOffered && member.Entry.Tool.IsUsable();
}
