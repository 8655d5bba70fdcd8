namespace Veltis.Modes;

/// <summary>How the records of one kind of landmark view ship, and what the rest of the program calls it.</summary>
/// <param name="HitType">The type of its search hits, which is also the kind of its tile.</param>
/// <param name="Prefix">Stands before the ids in the files, and is taken off.</param>
public sealed record LandmarkKind(
    string HitType, string Folder, string Prefix, Func<StructureJSONFields, ContentfulReferenceLinkJSON?> LinkOf,
        string ExitMode, string Screen)
{
    /// <summary>One name serves all kinds: each knows the ids that are its own.</summary>
    public const string ResumedAs = "landmark";
}

/// <summary>
/// What the bony, the generic and the dental view share: a structure is shown alone with its landmarks as coloured regions, and a tap
/// names the one that it hits. This part opens and closes a view.
/// </summary>
public abstract partial class LandmarkViews<TSelf, TView>(LandmarkKind kind) : Singleton<TSelf>, IInfoBoxSource, IPaintedView
    where TSelf : LandmarkViews<TSelf, TView>
    where TView : LandmarkViewJSON
{
    /// <summary>The structure whose view is open; "" for none.</summary>
    public string landmarkViewID { get; private set; } = "";

    public TView? currentView { get; private set; }

    /// <summary>The structure, or the root of the view's own scene. Null also while that scene is coming in.</summary>
    public SceneObject? isolatedObject { get; private set; }

    /// <summary>The subview; "" in a view that has none.</summary>
    public string Subview { get; private set; } = "";

    public LandmarkPaint? Paint { get; private set; }

    public bool finishedAssigningTextures => Paint != null;

    public bool IsOn => currentView != null;

    ModeRank IMode.Rank => ModeRank.Detail;

    // Its own scene must not drive it out as that comes in.
    ModeTraits IMode.Traits => ModeTraits.OwnView | ModeTraits.NoHistory | ModeTraits.NoMultiSelect | ModeTraits.NoSaving
        | ModeTraits.NoSharing | ModeTraits.NoSexChange | ModeTraits.ReturnsToHistory
        | (isolatedObject != null ? ModeTraits.OwnObjects : ModeTraits.None);

    string IMode.ScreenName => kind.Screen;

    string IMode.ExitMode => kind.ExitMode;

    string? IInfoBoxSource.Title => StructureManager.GetStructureName(landmarkViewID);

    VisibilityButtons? IInfoBoxSource.Buttons => IInfoBoxSource.WayBack;

    InfoBoxTraits IInfoBoxSource.BoxTraits => InfoBoxTraits.PicksLandmarks | InfoBoxTraits.HasControls;

    LandmarkDescription? IInfoBoxSource.Landmark => currentLandmarkData is { } row
        ? new(landmarkViewID, row.name, row.latin, row.text ?? "", row.pronunciation, row.definition?.getLinkEntryID())
        : null;

    public virtual string BlankSelectionTextID => "selectlandmark";

    public abstract EventHit? ExitHit { get; }

    public virtual EventHit? PronunciationHit => null;

    /// <summary>What the info box's details button offers of this kind.</summary>
    protected abstract IEnumerable<DetailView> DetailViews { get; }

    protected virtual IEnumerable<SceneObject> MapObjects => [isolatedObject!];

    protected virtual string MapPath => LandmarkPaint.Rainbow;

    private static HistoryManager History => HistoryManager.Required;

    public abstract InfoBoxState? NewState();

    /// <summary>The box stays on screen for as long as a view is open.</summary>
    public bool IsControlAllowed() => IsOn;

    /// <summary>Opens the view of a structure from a list, in place of whatever is open, with one of its rows chosen or none.</summary>
    public void Launch(string structureID, int row, Action? report = null) => ContentLauncher.Required.Open(new(() =>
    {
        guiMenu.Required.SetCameToSubviewFromMenu(true);
        TableDataRecord? chosen = RowOf(structureID, row);
        if (Open(structureID, chosen?.Subview ?? "") && chosen != null) Present(chosen.color);

        // A detail view counts as two uses.
        RateRegisterDialogBox.IncrementRateCounter();
    })
    { Scene = null, Report = report });

    public void Leave(bool replay)
    {
        if (currentView is not { } view) return;
        highlighting?.Stop();
        waitingToSelect?.Stop();
        staging?.Stop();
        presented = null;
        Paint?.Remove();
        (currentView, isolatedObject, Paint, currentLandmarkID, selectionColor) = (null, null, null, -1, Color.Black);
        (landmarkViewID, Subview, SelectionFunctions.Required.PaintedView) = ("", "", null);
        SelectionFunctions.Required.deselectAll(SelectionFunctions.DoNotUpdateContentBox, force: true);
        if (view.fields.scene != "") guiMenu.Required.UnloadExtraScene();
        History.HaltHistory(false);
        ToolBar.Current.SetExitMode(replay && History.GetCurrentScene() != "" ? "microanatomy" : "view");
        if (replay) Return();
    }

    /// <summary>False, with nothing changed, for a structure without a view or a view that cannot be shown.</summary>
    /// <param name="timeline">Is played in place of the view's own, unless it is empty.</param>
    /// <param name="inLab">The body has just lain on the table, and the camera keeps its side of it.</param>
    protected bool Open(string structureID, string subview = "", string? timeline = "", bool inLab = false)
    {
        if (allViews.GetValueOrDefault(structureID) is not { } view) return false;
        string script = string.IsNullOrEmpty(timeline) ? view.fields.timeline : timeline;
        if (!TimelineScript.TryParse(script, out _)) return false;
        return ExtraScenes.Required.Switch(view.fields.scene, () => Arrive(script, subview, inLab), makeWay: () =>
        {
            if (!History.IsHistoryHalted()) History.SaveCurrentActionTimelineForEasyLoad();
            ContentModes.Leave(ModeTraits.ReturnsToHistory | ModeTraits.LiesOnTable);
            History.HaltHistory(true);
            (currentView, landmarkViewID, SelectionFunctions.Required.PaintedView) = (view, structureID, this);
            ToolBar.Current.SetExitMode(kind.ExitMode);
        });
    }

    /// <summary>Paints the map of a subview, with nothing highlighted.</summary>
    protected void Repaint(string subview)
    {
        if (isolatedObject == null) return;
        highlighting?.Stop();
        Paint?.Remove();
        (Subview, selectionColor, currentLandmarkID) = (subview == "" ? FirstSubview : subview, Color.Black, -1);
        Paint = Resources.LoadPicture(MapPath) is { } map ? new LandmarkPaint(MapObjects, map, Subview) : null;
    }

    protected virtual string FirstSubview => "";

    /// <summary>Makes the view's own scene that of the structure, before anything is shown of it.</summary>
    protected virtual void Prepare(SceneObject scene) { }

    /// <summary>For the details button: a view that it opens has one to go back to. Answers whether the body lies on the table.</summary>
    protected static bool ComeFromInfoBox()
    {
        guiMenu.Required.SetCameToSubviewFromMenu(false);
        return ContentModes.Has(ModeTraits.LiesOnTable);
    }

    protected override void Wake()
    {
        ContentModes.Register(this);
        StructureManager.onLoaded.Add(this, _ => LanguageChange());
        AppSearchManager.Instance().StructureSources.Add(SearchForList);
    }

    protected override void Begin()
    {
        if (allViews.Count == 0) LanguageChange();
        StartTask(OfferInInfoBox());
    }

    private IEnumerator<Wait> OfferInInfoBox()
    {
        yield return Wait.Until(() => MainButtonsControl.instance != null);
        MainButtonsControl.Required.DetailViews.AddRange(DetailViews);
    }

    private void Arrive(string script, string subview, bool inLab)
    {
        // It may have been left while its scene came in.
        if (currentView is not { fields.scene: var scene }) return;
        var sex = GenderController.Required;
        if (sex.IsObjectsGenderMismatchedWithCurrentGender(landmarkViewID))
            sex.Borrow(sex.GetGenderOfObject(landmarkViewID));
        isolatedObject = scene == "" ? XMLFunctions.Required.Find(landmarkViewID) : ExtraScenes.Required.Root;
        SceneObject subject = scene == "" ? isolatedObject! : isolatedObject!.Children[0];
        if (scene != "") Prepare(isolatedObject!);
        if (inLab && scene == "" && !ContentModes.Has(ModeTraits.Augmented))
            script = ObjectInspectionCamera.Required.AsLying(TimelineScript.Parse(script), Centre).ToString();

        ViewLoader.Required.executeCustomViewForReturnFromLandmarks(new("", script, -1, sex.getGender(), scene));
        foreach (var look in subject.GetAllInChildren<BodyAppearanceController>()) look.ForceUpdate();
        Repaint(subview);
        staging = StartTask(TakeStage(inLab));
        if (scene == "") SelectionFunctions.Required.setLastSelectedObject(subject, SelectionFunctions.DoNotUpdateContentBox);
        ContentModes.Changed.Raise();
        guiMenu.Required.GoToScreenAnalytics();
    }

    /// <summary>The middle of what is shown, in the world.</summary>
    protected Vector3 Centre => isolatedObject == null ? default : VisibilityFunctions.BoundsOf(isolatedObject).Center;

    private static void Return()
    {
        History.GoToCurrentAction(ignoreARRotation: ContentModes.Has(ModeTraits.Augmented),
            returnFromGALView: History.GetCurrentScript().Has(TimelineCommand.Rotate));
        guiMenu.Required.GoToScreenAnalytics();
        if (guiMenu.Required.GetCameToSubviewFromMenu()) guiMenu.Required.ReturnToLastMenuScreen();
    }
}
