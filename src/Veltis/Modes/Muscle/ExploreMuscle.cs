/*
 * Runs the row of four buttons that switch a muscle between attachments, blood supply, innervation
 * and details. A press goes through Press to MuscleDetailsManager, and the lit button is set
 * separately, from the manager's state or by the SetTo methods. Begin also hooks the muscle view
 * into the main buttons, lists the muscle's actions as related content, and offers these after a
 * subview opens.
 */
namespace Veltis.Modes;

/// <summary>The info box's four buttons for the subviews of a muscle. It also offers the way in, and the muscle's actions.</summary>
[InfoBoxPart(ModeSections.ExploreMuscle, Order = InfoBoxPartAttribute.Header + 2, SizedByMode = true)]
public sealed class ExploreMuscle : InfoBoxSection<ExploreMuscle>
{
    public const string Usage = "Muscle Attachments Usage";

    public AnimatedButton attachmentsButton { get; private set; } = null!;
    public AnimatedButton bloodSupplyButton { get; private set; } = null!;
    public AnimatedButton innervationButton { get; private set; } = null!;
    public AnimatedButton detailsButton { get; private set; } = null!;

    private static MuscleDetailsManager View => MuscleDetailsManager.Required;

    /// <summary>
    /// The muscle view can stay open beneath a running action, so its being on is not enough.
    /// </summary>
    private static bool IsInFront => View.IsOn && !MuscleActionsControl.Required.IsOn;

    public override float GetDesiredHeight() => Data.DesiredHeight;

    public override void UpdateFromSelectionChange()
    {
        // Attachments is the fallback, lit whenever none of the other three subviews reports
        // itself.
        if (MuscleDetailsManager.IsBloodSupply()) SetToBloodSupplyMode();
        else if (MuscleDetailsManager.IsInnervation()) SetToInnervationMode();
        else if (MuscleDetailsManager.IsDetails()) SetToDetailsMode();
        else SetToAttachmentsMode();
    }

    public void SetToAttachmentsMode() => Light(attachmentsButton);

    public void SetToBloodSupplyMode() => Light(bloodSupplyButton);

    public void SetToInnervationMode() => Light(innervationButton);

    public void SetToDetailsMode() => Light(detailsButton);

    public void AttachmentsButtonPressed() => Press("MA: Attachments", MuscleDetailsManager.GoToAttachmentsView);

    public void BloodSupplyButtonPressed() => Press("MA: Blood Supply", MuscleDetailsManager.GoToBloodSupplyView);

    public void InnervationButtonPressed() => Press("MA: Innervation", MuscleDetailsManager.GoToInnervationView);

    public void DetailsButtonPressed() => Press("MA: Details", MuscleDetailsManager.GoToDetailsView);

    protected override void Build()
    {
        Data.DesiredHeight = ButtonRow.Height;
        var row = this.AddButtonRow("content_box_bg_normal");
        attachmentsButton = row.AddRowTool("pin", "muscle_attachments", AttachmentsButtonPressed).Reflecting();
        bloodSupplyButton = row.AddRowTool("blood_supply", "muscle_blood_supply", BloodSupplyButtonPressed).Reflecting();
        innervationButton = row.AddRowTool("innervation", "muscle_innervation", InnervationButtonPressed).Reflecting();
        detailsButton = row.AddRowTool("layers", "muscle_overview", DetailsButtonPressed).Reflecting();
    }

    protected override void Begin()
    {
        // Index 0 puts this entry ahead of the detail views already registered.
        MainButtonsControl.Required.DetailViews.Insert(0, new(HasDetails, "muscle_details", Enter, "Muscle Attachments button"));
        RelatedContentControl.Required.DetailSources.Add(RelatedActions);
        View.subviewOpened.Add(this, () =>
        {
            // Drops an offer still waiting from the previous subview, so that quick switching
            // leaves just the last one to run.
            StopAllTasks();
            StartTask(OfferActions());
        });
    }

    /// <summary>
    /// A structure without a muscle details entry does not count as having this view.
    /// </summary>
    private static bool HasDetails(SceneObject structure) => MuscleDetailsJSON.EntryIDOf(MuscleDetailsManager.IdOf(structure)) != null;

    private static void Enter(SceneObject muscle) => ContentModes.WhenNothingIsLost(() =>
    {
        // Read before LeaveOthers, because leaving the other modes could switch the lab off and
        // lose the answer.
        bool inLab = GrossAnatomyLabManager.Required.IsOn;
        ContentModes.LeaveOthers();
        MuscleDetailsManager.EnterMuscleView(MuscleDetailsManager.Attachments, UtilityFunctions.getID(muscle), inLab, false);
    });

    /// <summary>
    /// Gives nothing unless the muscle view is in front. The thumbnail is handed over as a method,
    /// not as a loaded sprite, and the jump waits for WhenNothingIsLost.
    /// </summary>
    private static IEnumerable<RelatedItem> RelatedActions() =>
        from id in IsInFront ? MuscleDetailsManager.GetMuscleIDToActions(View.MuscleID) : []
        let action = MuscleActionsControl.Required.GetActionByName(id)!
        select new RelatedItem(action.Title, action.LoadThumbSprite, () => ContentModes.WhenNothingIsLost(() => GoToAction(action)));

    private static void GoToAction(ActionAnimationObject action)
    {
        // Annotating modes are left before the action takes over the view.
        ContentModes.Leave(ModeTraits.Annotates);
        InfoBox.Report(Usage, "MA: Related Muscle actions");
        ViewLoader.Required.executeAction(action);
    }

    /// <summary>
    /// The common path of the four buttons. Leaving the annotating modes, the report and the switch
    /// all sit inside the callback, so none of them happens unless WhenNothingIsLost runs it.
    /// </summary>
    private static void Press(string label, Action<bool> goTo) => ContentModes.WhenNothingIsLost(() =>
    {
        ContentModes.Leave(ModeTraits.Annotates);
        InfoBox.Report(Usage, label);
        goTo(true);
    });

    // The box folds the strip whenever the selection changes, as it does once the view's script is through.
    private static IEnumerator<Wait> OfferActions()
    {
        yield return Wait.NextFrame;
        yield return Wait.NextFrame;
        // The state is checked after the wait, since within those frames an action may have
        // started or a structure been selected. A low info box also prevents the offer.
        if (IsInFront && Selected == null && !InfoBoxRoom.IsLow) RelatedContentControl.Required.EnterMuscleDetails(force: false);
    }

    private void Light(AnimatedButton lit)
    {
        // Goes through all four buttons so that lighting one also puts out the others. Build must
        // have run, as the button properties are null until then.
        foreach (var button in (AnimatedButton[])[attachmentsButton, bloodSupplyButton, innervationButton, detailsButton])
            button.Reflect(button == lit);
    }
}
