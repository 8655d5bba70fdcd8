using static Veltis.Core.ContentMode;

namespace Veltis.Infobox;

/// <summary>The foot of the box: Fade, Hide, Select others and Exit, as far as the mode allows them.</summary>
public sealed partial class VisibilityButtonsControl : InfoBoxSection<VisibilityButtonsControl>
{
    /// <summary>The lit ground of the box's other buttons would not stand out from this row's.</summary>
    private static readonly ButtonStyle Style = ButtonStyle.Secondary with { Ground = ButtonStyle.Secondary.Ground with { Off = "clear" } };

    private bool looksAreStale;

    public AnimatedButton fadeButton { get; private set; } = null!;
    public AnimatedButton hideButton { get; private set; } = null!;
    public AnimatedButton selectOthersButton { get; private set; } = null!;
    public AnimatedButton exitButton { get; private set; } = null!;

    /// <summary>All of the selection is faded.</summary>
    public bool isSelectedObjectFaded { get; private set; }

    public bool isSelectedObjectHidden { get; private set; }

    /// <summary>Skips the next choice of buttons: leaving the dental view passes through a state that is not meant to show.</summary>
    public bool exitingDentalDetails { get; set; }

    private static bool HasSelection => Selected != null && SelectionFunctions.Required.SelectedObjects.Count > 0;

    /// <summary>On a low screen the row folds away while something is being read.</summary>
    private static bool MakesWay =>
        InfoBoxRoom.IsLow && (DefinitionsAndDiseasesControl.Required.IsOn() || SelectedObjectInfoControl.Required.IsOpen());

    private VisibilityButtons Offered => ((VisibilityButtonsState)CurrentState!).ButtonSet;

    public bool IsOn() => Offered != VisibilityButtons.None;

    public bool CanFade() => Offered.HasFlag(VisibilityButtons.Fade);

    public bool CanHide() => Offered.HasFlag(VisibilityButtons.Hide);

    public override float GetDesiredHeight() => IsOn() && !MakesWay ? Data.DesiredHeight : 0;

    /// <summary>To be called when the trail or the definitions area opens or closes, before that takes its room.</summary>
    public void Resize()
    {
        if (Data.TargetHeight != GetDesiredHeight()) ((InfoBoxSectionState)CurrentState!).Resize();
    }

    public override void DetermineActiveState(bool force)
    {
        if (exitingDentalDetails) exitingDentalDetails = false;
        else if (force) ForceState(StateForMode(HasSelection));
        else ChangeState(StateForMode(HasSelection));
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
        fadeButton = row.AddRowTool("fade", "fade", FadeButton, Style).Reflecting();
        hideButton = row.AddRowTool("hide", "hide", HideButton, Style).Reflecting();
        selectOthersButton = row.AddRowTool("select_others", "select_others", SelectOthersButton, Style);
        exitButton = row.AddRowTool("exit", "exit", ExitButton, Style);
        ForceState(new VisibilityButtonsNormalState());

        // Whatever else changes the selection's looks is a step of the history.
        SelectionFunctions.Required.selectionEdited.Add(this, () => looksAreStale = true);
        HistoryManager.Required.historyChanged.Add(this, () => looksAreStale = true);
        Controls.OnVisibilityCycle += VisibilityCycleHandler;
        Controls.OnHideStructure += HideStructureHandler;
        Controls.OnFadeStructure += FadeStructureHandler;
        Controls.OnHideOtherStructures += HideOtherStructuresHandler;
    }

    protected override void LateStep()
    {
        if (looksAreStale) UpdateButtonStates();
        looksAreStale = false;
    }

    protected override void Removed()
    {
        Controls.OnVisibilityCycle -= VisibilityCycleHandler;
        Controls.OnHideStructure -= HideStructureHandler;
        Controls.OnFadeStructure -= FadeStructureHandler;
        Controls.OnHideOtherStructures -= HideOtherStructuresHandler;
    }

    private static VisibilityButtonsState StateForMode(bool selected)
    {
        static bool In(ContentMode mode) => ContentModes.IsActive(mode);
        static bool FromMenu(params ReadOnlySpan<ContentMode> modes) => InfoBoxModes.Source(modes)?.CameFromMenu ?? false;
        VisibilityButtonsState none = new VisibilityButtonsNoneState(), exit = new VisibilityButtonsExitOnlyState();
        VisibilityButtonsState fade = selected ? new VisibilityButtonsFadeOnlyState() : none;
        VisibilityButtonsState fadeAndHide = selected ? new VisibilityButtonsFadeAndHideOnlyState() : none;
        string scene = guiMenu.Required.GetCurrExtraScene();

        if (In(ModelTour)) return InfoBoxModes.Source(ModelTour)?.AllowsHiding == false ? fade : fadeAndHide;
        if (In(SliceStory)) return fade;
        if (InfoBoxModes.Source(Quiz)?.IsShowingResults == true) return exit;
        if (In(Quiz) && !selected) return none;
        if (InfoBoxModes.InLandmarkView) return FromMenu(Landmark, GenericLandmark, Dental) ? none : exit;
        if (In(MuscleAction)) return FromMenu(MuscleAction) ? fade : selected ? new VisibilityButtonsFadeAndExitOnlyState() : exit;
        if (In(MuscleDetails) && FromMenu(MuscleDetails)) return selected ? new VisibilityButtonsFadeAndSelectOthersOnlyState() : none;
        if (In(MuscleDetails)) return selected ? new VisibilityButtonsExitAndNoHidingState() : exit;
        if (In(AnimatedScene)) return fadeAndHide;
        if (In(CrossSection)) return fade;
        if (scene != "") return scene is "eye" or "femur" or "dental_anatomy" || scene.Contains("skull") ? fadeAndHide : none;
        return !selected && (In(UserTour) || In(Lab)) ? none : new VisibilityButtonsNormalState();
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
