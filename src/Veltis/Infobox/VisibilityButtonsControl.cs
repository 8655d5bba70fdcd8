namespace Veltis.Infobox;

/// <summary>The foot of the box: Fade, Hide, Select others and Exit, as far as the mode allows them.</summary>
[InfoBoxPart("Visibility Buttons", Order = InfoBoxPartAttribute.Foot)]
public sealed partial class VisibilityButtonsControl : InfoBoxSection<VisibilityButtonsControl>
{
    /// <summary>The lit ground of the box's other buttons would not stand out from this row's.</summary>
    private static readonly ButtonStyle Style = ButtonStyle.Secondary with { Ground = ButtonStyle.Secondary.Ground with { Off = "clear" } };

    private bool looksAreStale;
    private AnimatedButton storyButton = null!;

    public AnimatedButton fadeButton { get; private set; } = null!;
    public AnimatedButton hideButton { get; private set; } = null!;
    public AnimatedButton selectOthersButton { get; private set; } = null!;
    public AnimatedButton exitButton { get; private set; } = null!;

    /// <summary>From 0 to 1: how far a cross-fade hides the buttons.</summary>
    internal Tween Veil { get; private set; } = null!;

    /// <summary>All of the selection is faded.</summary>
    public bool isSelectedObjectFaded { get; private set; }

    public bool isSelectedObjectHidden { get; private set; }

    /// <summary>Skips the next choice of buttons: leaving the dental view passes through a state that is not meant to show.</summary>
    public bool exitingDentalDetails { get; set; }

    private static bool HasSelection => Selected != null && SelectionFunctions.Required.SelectedObjects.Count > 0;

    /// <summary>
    /// On a low screen the row folds away while something is chosen from a list. A definition scrolls beside it, if that leaves any of it.
    /// </summary>
    private bool MakesWay => DefinitionsAndDiseasesControl.StoryNeedsRoom || LeavesNoText
        || InfoBoxRoom.IsLow && (SelectedObjectInfoControl.Required.IsOpen() || RelatedContentControl.Required.IsOn());

    private bool LeavesNoText => DefinitionsAndDiseasesControl.instance is { } area && LacksRoom(area.ShowsText ? area.LeastHeight : 0);

    private static IInfoBoxSource? ModeWithButtons => InfoBoxModes.Sources.FirstOrDefault(source => source.Buttons != null);

    private VisibilityButtons Offered => ((VisibilityButtonsState)CurrentState!).ButtonSet;

    public bool IsOn() => Offered != VisibilityButtons.None;

    public bool CanFade() => Offered.HasFlag(VisibilityButtons.Fade);

    public bool CanHide() => Offered.HasFlag(VisibilityButtons.Hide);

    public override float GetDesiredHeight() => IsOn() && !MakesWay ? Data.DesiredHeight : 0;

    /// <summary>The other sections and this row leave less than that for the definitions area.</summary>
    internal bool LacksRoom(float height) =>
        MathF.Round(InfoBox.Required.GetRemainingSpace() + Data.TargetHeight - Data.DesiredHeight) < height;

    /// <summary>To be called when the trail or the definitions area opens or closes, before that takes its room.</summary>
    public void Resize()
    {
        storyButton.Object.SetActive(DefinitionsAndDiseasesControl.instance is { HasFoldedStory: true } area && LacksRoom(area.LeastHeight));
        if (Data.TargetHeight != GetDesiredHeight()) ((InfoBoxSectionState)CurrentState!).Resize();
    }

    public override void DetermineActiveState(bool force)
    {
        var set = ButtonsForMode();
        if (exitingDentalDetails) exitingDentalDetails = false;
        else if (force) ForceState(VisibilityButtonsState.For(set));
        else if (set != Offered) ChangeState(VisibilityButtonsState.For(set), skipIfSame: false);
    }

    public override void UpdateFromSelectionChange()
    {
        DetermineActiveState(force: false);
        UpdateButtonStates();
    }

    /// <summary>Lights Fade or Hide by what the selection looks like now.</summary>
    public void UpdateButtonStates()
    {
        ReadLooks();
        fadeButton.Reflect(isSelectedObjectFaded);
        hideButton.Reflect(isSelectedObjectHidden);
    }

    internal void ShowSet(VisibilityButtons set)
    {
        fadeButton.Object.SetActive(set.HasFlag(VisibilityButtons.Fade));
        hideButton.Object.SetActive(set.HasFlag(VisibilityButtons.Hide));
        selectOthersButton.Object.SetActive(set.HasFlag(VisibilityButtons.SelectOthers));
        exitButton.Object.SetActive(set.HasFlag(VisibilityButtons.Exit));
    }

    protected override void Build()
    {
        Data.DesiredHeight = ButtonRow.Height;
        var row = this.AddButtonRow("content_box_bg_special");
        float veiled = 0;
        Veil = new(this, () => veiled, value => row.Faded(1 - (veiled = value)));
        // Stands in for the story's own line where there is no room for that.
        storyButton = row.AddRowTool("chevron_down", "about_this_view", () => DefinitionsAndDiseasesControl.Required.ToggleInfoHeaderState(), Style).Hidden();
        fadeButton = row.AddRowTool("fade", "fade", FadeButton, Style).Reflecting();
        hideButton = row.AddRowTool("hide", "hide", HideButton, Style).Reflecting();
        selectOthersButton = row.AddRowTool("select_others", "select_others", SelectOthersButton, Style);
        exitButton = row.AddRowTool("exit", "exit", ExitButton, Style);
        ForceState(new VisibilityButtonsNormalState());

        GUIFunctions.Required.MayHide = CanHide;
        // Whatever else changes the selection's looks is a step of the history.
        SelectionFunctions.Required.selectionEdited.Add(this, () => looksAreStale = true);
        HistoryManager.Required.historyChanged.Add(this, () => looksAreStale = true);
        Controls.OnVisibilityCycle.Add(this, VisibilityCycleHandler);
        Controls.OnHideStructure.Add(this, HideStructureHandler);
        Controls.OnFadeStructure.Add(this, FadeStructureHandler);
        Controls.OnHideOtherStructures.Add(this, HideOtherStructuresHandler);
    }

    protected override void LateStep()
    {
        if (looksAreStale) UpdateButtonStates();
        looksAreStale = false;
    }

    private static VisibilityButtons ButtonsForMode()
    {
        const VisibilityButtons FadeAndHide = VisibilityButtons.Fade | VisibilityButtons.Hide;
        bool inExtraScene = guiMenu.Required.GetCurrExtraScene() != "";
        var set = ModeWithButtons?.Buttons ?? (inExtraScene ? FadeAndHide : FadeAndHide | VisibilityButtons.SelectOthers);
        // In the standard view the row stays, so that the box leaves the screen as it is.
        return HasSelection || !(inExtraScene || InfoBoxModes.KeepBoxOnScreen) ? set : set & VisibilityButtons.Exit;
    }

    private void ReadLooks()
    {
        int[] levels =
        [
            .. SelectionFunctions.Required.SelectedObjects.Select(UtilityFunctions.findSystemObjectVisibility)
                .Where(level => level != UtilityFunctions.NothingBelow).Distinct().Take(2),
        ];
        (isSelectedObjectFaded, isSelectedObjectHidden) = (levels is [UtilityFunctions.Faded], levels is [UtilityFunctions.Hidden]);
    }
}
