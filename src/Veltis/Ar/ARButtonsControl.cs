/*
 * Puts a row of two buttons into the info box and opens or closes it with the selection.
 * UpdateFromSelectionChange sets the row's visibility and the state together, and GetDesiredHeight
 * follows from the state. The buttons keep no mode of their own: presses go to ARButton and
 * ARModeController, and their look is read back from the modes.
 */
namespace Veltis.Ar;

/// <summary>
/// The info box's way into augmented reality, and to another place in the room. It has no height where that is not available.
/// </summary>
[InfoBoxPart("AR Buttons", Order = InfoBoxPartAttribute.Foot + 50)]
public sealed class ARButtonsControl : InfoBoxSection<ARButtonsControl>
{
    private UiRect row = null!;

    public AnimatedButton arModeButton { get; private set; } = null!;
    public AnimatedButton repositionButton { get; private set; } = null!;

    public bool IsOpen() => CurrentState is ARButtonsOnState;

    public override float GetDesiredHeight() => IsOpen() ? Data.DesiredHeight : 0;

    public override void UpdateFromSelectionChange()
    {
        // The check for availability comes first, so that Required is not touched where there is
        // no such mode.
        bool isOn = ARModeController.IsARModeAvailable() && ARModeController.Required.CurrentViewIsCorrectTypeForAR();
        row.Object.SetActive(isOn);
        ChangeState(isOn ? new ARButtonsOnState(this) : new ARButtonsOffState(this));
        if (isOn) UpdateButtons();
    }

    public void UpdateButtons()
    {
        UpdateARModeButton();
        UpdateRepositionButton();
    }

    public void UpdateARModeButton() => arModeButton.Reflect(ContentModes.Has(ModeTraits.Augmented));

    public void UpdateRepositionButton()
    {
        var mode = ARModeController.Required;
        // The row also shows while augmented reality is available but off; then this button is not
        // offered, nor is it before the body has been placed.
        repositionButton.Reflect(mode.IsRepositionModeOn(), isOffered: ARModeController.IsARModeOn() && mode.HasBodyBeenPlaced());
    }

    public void ARModeButton() => FinishPressingARButton();

    public void FinishPressingARButton() => ARButton.Switch(nameof(ARButtonsControl));

    public IEnumerator<Wait> WaitToCompleteARButton() => ARButton.OnceTheCameraIsAllowed(FinishPressingARButton);

    public void RepositionButton() => ARModeController.Required.Reposition();

    protected override void Build()
    {
        Data.DesiredHeight = ButtonRow.Height;
        row = this.AddButtonRow("content_box_bg_normal");
        arModeButton = row.AddRowTool(ARButton.Icon, "augmented_reality", ARModeButton).Reflecting();
        repositionButton =
            row.AddRowTool("universal_assets/sprites/popup_sprites/ar_reposition_button", "reposition", RepositionButton).Reflecting();
        row.Hidden();
        // Starts closed, with height 0, until a selection change opens it.
        ForceState(new ARButtonsOffState(this));
    }
}

/// <summary>
/// Carries nothing but its type, which IsOpen tests.
/// </summary>
public sealed class ARButtonsOnState(ARButtonsControl owner) : InfoBoxSectionState(owner);

public sealed class ARButtonsOffState(ARButtonsControl owner) : InfoBoxSectionState(owner);
