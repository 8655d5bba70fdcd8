/*
 * Carries out the buttons' actions and their keyboard counterparts. Fade, Hide and the visibility
 * cycle go through ChangeLook, which reads the present look, applies the chosen one, records it in
 * the history and relights the buttons. The key handlers first check TakesKeys and then share the
 * buttons' code.
 */
using static Veltis.Selection.BodyAppearanceAlphaState;

namespace Veltis.Infobox;

public sealed partial class VisibilityButtonsControl
{
    private static bool TakesKeys => Main_QX.SafeToHandleInput() && SelectionFunctions.Required.SelectedObjects.Count > 0;

    /// <summary>
    /// Going back to Shown does not depend on what the mode offers; only fading does.
    /// </summary>
    public void FadeButton() => ChangeLook(() => isSelectedObjectFaded ? Shown : CanFade() ? Faded : null);

    public void HideButton() => ChangeLook(() => isSelectedObjectHidden ? Shown : CanHide() ? Hidden : null);

    public void SelectOthersButton()
    {
        InfoBox.Report("Select others");
        var options = OptionsDropdownTab.Required.IsActive() ? OptionsDropdownControl.Required : null;
        SelectionFunctions.Required.SelectOthers(options?.IsSameSystemOnly() ?? false, options?.IsSameRegionOnly() ?? false);
    }

    public void ExitButton() => ContentModes.WhenNothingIsLost(() =>
    {
        // ModeWithButtons is looked up anew at each use, so the exit hit has to be sent before
        // Leave changes which mode that is.
        ContentModes.Leave(ModeTraits.Annotates);
        ModeWithButtons?.ExitHit?.send();
        ModeWithButtons?.Leave(replay: true);
        RegionSelector.Required.Reset();
    });

    /// <summary>Shown, faded, hidden and shown again, without the looks that the mode does not offer.</summary>
    public void VisibilityCycleHandler()
    {
        if (!TakesKeys) return;
        // With both looks offered, a shown selection goes to faded, hidden and shown again; with
        // Hide alone it alternates between shown and hidden. A selection of mixed looks counts as
        // neither faded nor hidden, and so starts like a shown one.
        ChangeLook(() =>
            isSelectedObjectFaded ? (CanHide() ? Hidden : Shown)
            : isSelectedObjectHidden ? Shown
            : CanFade() ? Faded
            : CanHide() ? Hidden
            : null, "Visibility Cylce");
    }

    public void HideStructureHandler()
    {
        if (TakesKeys) HideButton();
    }

    public void FadeStructureHandler()
    {
        if (TakesKeys) FadeButton();
    }

    public void HideOtherStructuresHandler()
    {
        if (TakesKeys) SelectOthersButton();
    }

    /// <summary>Gives the selection the look that is chosen from its present one, if any, as one step of the history.</summary>
    private void ChangeLook(Func<BodyAppearanceAlphaState?> choose, string category = InfoBox.HitCategory)
    {
        // The choice relies on the two look fields, so they are read afresh before it runs. A null
        // choice leaves everything untouched.
        ReadLooks();
        if (!HasSelection || choose() is not { } look) return;

        if (isSelectedObjectFaded) PemrodAnalyticsWrapper.doEventHit(category, "Fade", "Off");
        else if (isSelectedObjectHidden) PemrodAnalyticsWrapper.doEventHit(category, "Hide", "Off");
        if (look != Shown) PemrodAnalyticsWrapper.doEventHit(category, look == Faded ? "Fade" : "Hide", "On");

        var (tools, history) = (GUIFunctions.Required, HistoryManager.Required);
        string ids = string.Join('|', SelectionFunctions.Required.SelectedObjects.Select(obj => UtilityFunctions.getID(obj)));
        if (look == Faded) tools.transparentSelectedObjects();
        else if (look == Hidden) tools.hideSelectedObjects();
        else tools.solidSelectedObjects();
        // The field still holds the look from before the change, so fittings are added when hiding
        // and when showing what was hidden, but not when a fade is undone.
        if (look == Hidden || look == Shown && isSelectedObjectHidden) ids = VisibilityFunctions.Required.WithFittings(ids, hides: look == Hidden);
        if (look != Faded) RadiusBlaster.ResetRadiusBlast();
        guiMenu.Required.IncrementRatePopup();
        history.RecordEvent(toFade: look == Faded ? ids : "", toShow: look == Shown ? ids : "", toHide: look == Hidden ? ids : "");
        UpdateButtonStates();
    }
}
