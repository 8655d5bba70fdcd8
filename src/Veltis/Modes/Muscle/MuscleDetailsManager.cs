/*
 * Runs the mode that shows one muscle in four subviews. EnterMuscleView finds the muscle in the
 * body, swaps the glass strength, halts the history and stores the muscle; then GoTo asks the
 * ViewLoader for a subview and raises the signals if one was shown. GoTo does nothing until a
 * muscle is chosen, so entering comes before switching. Leave undoes the entry and, if asked,
 * replays what was there before. The static methods act on the singleton, whose fields hold the
 * shared state.
 */
namespace Veltis.Modes;

/// <summary>The view of one muscle: where it is attached, what feeds it, what drives it, and all of that together.</summary>
[MainScenePart]
public sealed partial class MuscleDetailsManager : Singleton<MuscleDetailsManager>, IInfoBoxSource, IStagedMode
{
    public const string Attachments = "attachments", BloodSupply = "bloodsupply", Innervation = "innervation", Details = "details";
    public const string Icon = SystemIcons.Folder + "content_search_muscle_details";

    /// <summary>The muscle is glass so that its footprints show, but must still be seen as the subject.</summary>
    private const float GlassAlpha = 0.72f;

    /// <summary>
    /// Set and cleared together with IsOn. GoTo and the title rely on it, and while it is set
    /// EnterMuscleView ignores the id it is given.
    /// </summary>
    private SceneObject? chosenMuscle;
    /// <summary>
    /// Read just by Remember, as the way back to store when LastView is null. Leave takes its way
    /// back from LastView or the history instead.
    /// </summary>
    private string returnTimeline = "";
    /// <summary>
    /// The fade value from before the entry, which Leave puts back.
    /// </summary>
    private float usualGlassAlpha;
    /// <summary>
    /// Kept from the entry so that later switches between subviews also have their camera script
    /// turned for the lying body.
    /// </summary>
    private bool isFromGAL;

    /// <summary>Raised when a subview has been shown.</summary>
    public Signal subviewOpened { get; } = new();

    /// <summary>
    /// Changes after the loader has shown the view, so a failed switch keeps the old value. Leave
    /// does not reset it.
    /// </summary>
    public string Subview { get; private set; } = Attachments;

    /// <summary>What Exit returns to after a start that resumed the view, when the history does not hold it.</summary>
    public CustomView? LastView { get; private set; }

    public bool IsOn { get; private set; }
    public ModeRank Rank => ModeRank.Detail;

    public ModeTraits Traits => ModeTraits.OwnView | ModeTraits.OwnObjects | ModeTraits.ReturnsToHistory | ModeTraits.NoSexChange
        | ModeTraits.NoHistory | ModeTraits.NoSaving | ModeTraits.NoSharing;

    public string ScreenName => "Muscle Detail View";
    public string ExitMode => "iap_muscle";
    public string HelpTopic => "ob_actions";
    public string? Title => chosenMuscle == null ? null : StructureManager.GetStructureName(MuscleID);
    public Vector2 Stage { get; private set; } = StageData.Usual;
    public VisibilityButtons? Buttons => VisibilityButtons.Fade | VisibilityButtons.SelectOthers | IInfoBoxSource.WayBack;
    public InfoBoxTraits BoxTraits =>
        InfoBoxTraits.HasControls | InfoBoxTraits.NoTrail | InfoBoxTraits.NoDiseases | InfoBoxTraits.NoDetails;
    public EventHit? ExitHit => new(InfoBox.HitCategory, ExploreMuscle.Usage, "MA: Exit");

    /// <summary>"" while no muscle is chosen.</summary>
    public string MuscleID => IdOf(chosenMuscle);

    /// <summary>
    /// Asks the instance and not Required, so the answer is false, without a failure, while no
    /// manager exists.
    /// </summary>
    public static bool IsInMuscleView() => instance is { IsOn: true };

    public static bool IsControlAllowed() => IsInMuscleView();

    /// <summary>
    /// Compares the subview alone. After an exit it still answers for the last one shown, so ask
    /// IsInMuscleView too where that matters.
    /// </summary>
    public static bool IsAttachments() => Required.Subview == Attachments;

    public static bool IsBloodSupply() => Required.Subview == BloodSupply;

    public static bool IsInnervation() => Required.Subview == Innervation;

    public static bool IsDetails() => Required.Subview == Details;

    public static SceneObject? GetChosenMuscle() => Required.chosenMuscle;

    /// <summary>
    /// False without a muscle too: the null from the conditional call is not equal to true.
    /// </summary>
    public static bool HasChosenMuscleCenter() => GetChosenMuscle()?.GetAllInChildren<Renderer>().Any() == true;

    /// <summary>
    /// The middle of the bounds, or (0, 0, 0) when there is no muscle or nothing in it is drawn.
    /// Ask HasChosenMuscleCenter to tell that zero from a real centre.
    /// </summary>
    public static Vector3 GetChosenMuscleCenter() =>
        HasChosenMuscleCenter() ? VisibilityFunctions.BoundsOf(GetChosenMuscle()!).Center : default;

    /// <summary>The content ids of the actions that a muscle takes part in.</summary>
    public static List<string> GetMuscleIDToActions(string muscleID) =>
    [
        .. ContentfulReferenceLinkJSON.EntryIds(MuscleDetailsJSON.Of(muscleID)?.fields.relatedMuscleActions ?? [])
            .Select(MuscleActionsControl.Required.GetActionIDFromContentfulEntryID).Where(id => id != ""),
    ];

    /// <summary>
    /// An empty timeline means that there is nothing to return to and clears LastView, after which
    /// Leave falls back on the history.
    /// </summary>
    public static void SetLastMuscleIAPState(string oldTimeline, string oldGender, string oldScene) =>
        Required.LastView = oldTimeline == "" ? null : new("", oldTimeline, -1, oldGender, oldScene);

    public static void EnterMuscleView(bool fromMuscleActions) => EnterMuscleView(Attachments, "", false, fromMuscleActions);

    /// <summary>Nothing changes for a structure that has no details.</summary>
    /// <param name="objID">
    /// "" for the last selected structure. It may be a close-up's copy of the muscle, which gives way to the body. A muscle that is chosen
    /// already stays chosen.
    /// </param>
    public static void EnterMuscleView(string targetSubview, string objID, bool inGALView, bool fromMuscleActions)
    {
        var view = Required;
        // With "" the id of the last selection is used. Either id goes through InBody, so what is
        // chosen belongs to the body even if a copy was tapped.
        var muscle = view.chosenMuscle ?? InBody(objID == "" ? IdOf(SelectionFunctions.Required.LastSelectedObject) : objID);
        if (muscle == null || MuscleDetailsJSON.Of(IdOf(muscle)) is not { } details) return;

        // Guards the saved values against a second entry. Without it, entering again would store
        // 0.72 as the usual strength, and Leave would then restore 0.72.
        if (!view.IsOn)
        {
            // executeAction has already saved the history's timeline when it opened an action, so
            // from there the current one is read without saving again.
            view.returnTimeline = fromMuscleActions
                ? HistoryManager.Required.GetCurrentTimeline()
                : HistoryManager.Required.SaveCurrentActionTimelineForEasyLoad();
            (view.usualGlassAlpha, BodyHighlightManager.Required.fadeValue) = (BodyHighlightManager.Required.fadeValue, GlassAlpha);
        }
        // Comes after the timeline was taken and before the subview runs, so that the subviews are
        // not recorded over the point that Exit replays.
        HistoryManager.Required.HaltHistory(true);
        if (guiMenu.Required.currExtraScene != "") ExtraScenes.Required.Unload();
        (view.IsOn, view.isFromGAL, view.chosenMuscle, view.Stage) = (true, inGALView, WholeOf(muscle), details.fields.Stage);
        // An unknown name, such as "" from a stored state, becomes the attachments view. This call
        // must stay last, since GoTo needs the chosen muscle and the loader may ask for its
        // centre.
        GoToSubview(targetSubview is BloodSupply or Innervation or Details ? targetSubview : Attachments);
    }

    public static void ExitMuscleView(bool checkGAL, bool returnToLastView) => Required.Leave(returnToLastView);

    public static void GoToSubview(string subview) => Required.GoTo(subview, fromButton: false);

    public static void GoToAttachmentsView(bool fromExploreMuscleButton) => Required.GoTo(Attachments, fromExploreMuscleButton);

    public static void GoToBloodSupplyView(bool fromExploreMuscleButton) => Required.GoTo(BloodSupply, fromExploreMuscleButton);

    public static void GoToInnervationView(bool fromExploreMuscleButton) => Required.GoTo(Innervation, fromExploreMuscleButton);

    public static void GoToDetailsView(bool fromExploreMuscleButton) => Required.GoTo(Details, fromExploreMuscleButton);

    public InfoBoxState NewState() => new InfoBoxMuscleDetailsState();

    public void Leave(bool replay)
    {
        // A second call does nothing, so the saved fade value is put back once per stay.
        if (!IsOn) return;
        // LastView is copied before the next line clears it, as the replay at the end still needs
        // it.
        var (history, resumed) = (HistoryManager.Required, LastView);
        (IsOn, chosenMuscle, LastView) = (false, null, null);
        MuscleActionsControl.Required.unloadAnimation();
        MusclePinsControl.Required.turnOffPins();
        history.HaltHistory(false);
        BodyHighlightManager.Required.fadeValue = usualGlassAlpha;
        // Without a replay the mode is cleaned up all the same, and the caller decides what is
        // shown next.
        if (!replay) return;
        // After a resumed start the stored view wins. Otherwise the history's current action is
        // run again, and a Rotate command in its script marks it as one to return to in the lying
        // pose.
        if (resumed != null) guiMenu.Required.ConvertAndRunCustomView(resumed);
        else history.GoToCurrentAction(returnFromGALView: history.GetCurrentScript().Has(TimelineCommand.Rotate),
            useOriginalCameraAngle: true);
    }

    protected override void Wake() => ContentModes.Register(this);

    /// <summary>
    /// Drops the piece suffix, so that the pieces of a split structure share one id and with it one
    /// record.
    /// </summary>
    internal static string IdOf(SceneObject? muscle) => UtilityFunctions.WithoutPieceSuffix(UtilityFunctions.getID(muscle));

    /// <summary>The record of a copy names the same details as that of the muscle.</summary>
    private static SceneObject? InBody(string id)
    {
        // The id itself is tried first. If the body lacks it, all structures are searched for one
        // whose record links to the same details entry; with no such entry or structure the result
        // is null and the entry is given up.
        var body = XMLFunctions.Required.objectIDHash;
        return body.GetValueOrDefault(id) ?? (MuscleDetailsJSON.EntryIDOf(id) is { } entryID
            ? body.Values.FirstOrDefault(muscle => MuscleDetailsJSON.EntryIDOf(IdOf(muscle)) == entryID)
            : null);
    }

    /// <summary>A head stands for its muscle.</summary>
    private static SceneObject WholeOf(SceneObject part)
    {
        // Not null here, because EnterMuscleView has loaded details for this part. With null, the
        // search below would match groups that have no details.
        string? entryID = MuscleDetailsJSON.EntryIDOf(IdOf(part));
        // Takes the last match in the lineage: if a head and its parent both link to entry A and
        // the next group does not, the parent is chosen. Last throws when nothing matches.
        return UtilityFunctions.Lineage(part).Last(group => MuscleDetailsJSON.EntryIDOf(IdOf(group)) == entryID);
    }

    private void GoTo(string subview, bool fromButton)
    {
        if (chosenMuscle == null) return;
        var views = ViewLoader.Required;
        bool isShown = subview switch
        {
            Attachments => views.executeAttachmentsView(MuscleID, fromGAL: isFromGAL, fromExploreMuscleButton: fromButton),
            Details => views.executeDetailsView(MuscleID, fromGAL: isFromGAL, fromExploreMuscleButton: fromButton),
            BloodSupply => views.ExecuteSubview(views.ViewsOf(MuscleID)?.blood, isFromGAL, fromButton),
            Innervation => views.ExecuteSubview(views.ViewsOf(MuscleID)?.nerves, isFromGAL, fromButton),
            _ => false,
        };
        // A missing or unreadable script leaves Subview as it was and raises nothing, so listeners
        // hear of views that were really shown.
        if (!isShown) return;
        Subview = subview;
        ContentModes.Changed.Raise();
        subviewOpened.Raise();
    }
}
