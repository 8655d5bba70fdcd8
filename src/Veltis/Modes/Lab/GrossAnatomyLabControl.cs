/*
 * Shows which side of the body faces up in the gross anatomy lab and lets the user turn it. The
 * section is on or off as the lab manager allows, and takes no height while off. The manager alone
 * holds the facing: a press asks it to flip, and the buttons are then lit from its answer.
 */
namespace Veltis.Modes;

/// <summary>The info box's two buttons that turn the body over on the table.</summary>
[InfoBoxPart("Gross Anatomy Lab Controls", Order = InfoBoxPartAttribute.Header + 10)]
public sealed class GrossAnatomyLabControl : InfoBoxSection<GrossAnatomyLabControl>
{
    public AnimatedButton supineButton { get; private set; } = null!;
    public AnimatedButton proneButton { get; private set; } = null!;

    private static GrossAnatomyLabManager Lab => GrossAnatomyLabManager.Required;

    public bool IsOn() => CurrentState is GALButtonsOnState;

    public override float GetDesiredHeight() => IsOn() ? Data.DesiredHeight : 0;

    public override void UpdateFromSelectionChange() => DetermineActiveState(force: false);

    /// <summary>
    /// The state is chosen anew at each call, and force decides whether it goes through ForceState
    /// or ChangeState. Outside the lab the buttons are left as they are.
    /// </summary>
    public override void DetermineActiveState(bool force)
    {
        GALButtonsState state = Lab.IsControlAllowed() ? new GALButtonsOnState(this) : new GALButtonsOffState(this);
        if (force) ForceState(state);
        else ChangeState(state);
        if (Lab.IsOn) UpdateButtons();
    }

    public void UpdateButtons()
    {
        UpdateSupineButton();
        UpdateProneButton();
    }

    public void UpdateSupineButton() => supineButton.Reflect(Lab.isFaceUp());

    public void UpdateProneButton() => proneButton.Reflect(!Lab.isFaceUp());

    public void SupineButton() => Turn(faceUp: true, "Supine");

    public void ProneButton() => Turn(faceUp: false, "Prone");

    protected override void Build()
    {
        Data.DesiredHeight = ButtonRow.Height;
        var row = this.AddButtonRow("content_box_bg_normal");
        supineButton = row.AddRowTool("supine", "supine", SupineButton).Reflecting();
        proneButton = row.AddRowTool("prone", "prone", ProneButton).Reflecting();
        // The section starts switched off, and turns on when DetermineActiveState finds the lab
        // on.
        ForceState(new GALButtonsOffState(this));
    }

    private void Turn(bool faceUp, string reportedAs)
    {
        // The lab reports the side being turned to as soon as a flip starts. After a press on
        // prone, a quick press on supine therefore passes the first test, and only IsFlipping
        // holds it back.
        if (Lab.isFaceUp() != faceUp && !TableObject.Required.IsFlipping())
        {
            PemrodAnalyticsWrapper.doEventHit("Gross Anatomy Lab Controls", reportedAs);
            Lab.Flip(skipAnimation: false);
        }
        // Also reached when no flip was started, so the buttons still match the lab.
        UpdateButtons();
    }
}

public abstract class GALButtonsState(GrossAnatomyLabControl owner) : InfoBoxSectionState(owner);

public sealed class GALButtonsOnState(GrossAnatomyLabControl owner) : GALButtonsState(owner);

public sealed class GALButtonsOffState(GrossAnatomyLabControl owner) : GALButtonsState(owner);
