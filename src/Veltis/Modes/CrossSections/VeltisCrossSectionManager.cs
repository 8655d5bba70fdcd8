namespace Veltis.Modes;

/// <summary>Shows one slice of a unit: the slab in the body, its pictures in the viewer, and its story in the info box.</summary>
[MainScenePart]
public sealed partial class VeltisCrossSectionManager : Singleton<VeltisCrossSectionManager>, IInfoBoxSource, IStagedMode, ISavedMode
{
    public bool IsActive => CurrentSlice != null;

    public bool IsLoading { get; private set; }

    public VeltisCrossSectionSlice? CurrentSlice { get; private set; }

    public string CurrentStoryText => CurrentSlice?.StoryText ?? "";

    public string CurrentTitle => CurrentSlice?.Title ?? "";

    bool IMode.IsOn => IsActive;
    ModeRank IMode.Rank => ModeRank.Story;
    string IMode.HelpTopic => "ob_xsections";
    string IMode.ScreenName => CrossSectionManager.ScreenName;
    string IMode.ExitMode => CrossSectionManager.Kind;

    // A link would bring the slab without its pictures and its story.
    ModeTraits IMode.Traits => ModeTraits.ShowsSlices | ModeTraits.OwnView | ModeTraits.NoSharing | ModeTraits.NoHistory
        | ModeTraits.MultiSelectOnPhone | (CurrentSlice is { HasGenderToggle: true } ? ModeTraits.None : ModeTraits.NoSexChange);

    string IInfoBoxSource.Title => CurrentTitle;
    string IInfoBoxSource.StoryText => CurrentStoryText;
    VisibilityButtons? IInfoBoxSource.Buttons => VisibilityButtons.Fade;

    InfoBoxTraits IInfoBoxSource.BoxTraits => InfoBoxTraits.TellsStory | InfoBoxTraits.NoDetails
        | (CurrentSlice is { HasBreadcrumbTrail: true } ? InfoBoxTraits.None : InfoBoxTraits.NoTrail);

    Vector2 IStagedMode.Stage => SliceStack.Stage;
    Edges IStagedMode.Covered => CrossSectionSliceViewer.Required.Covered;
    Picture? ISavedMode.Thumbnail => CrossSectionSliceViewer.Required.ShownPicture;

    /// <summary>
    /// Leaves all other content and opens the slice. A saved one keeps its own view, and takes the rest from the one that ships.
    /// </summary>
    /// <param name="report">Tells the usage statistics how the user came to it.</param>
    public void LoadCrossSectionSlice(VeltisCrossSectionSlice crossSectionSlice, Action? report = null)
    {
        var slice = VeltisCrossSectionLoader.Required.GetUpdatedContent(crossSectionSlice)!;
        ContentLauncher.Required.Open(new(Open) { Scene = SceneOf(slice), Report = report });

        void Open()
        {
            if (slice.HasGenderToggle) TakeSexOf(crossSectionSlice);
            (CurrentSlice, IsLoading) = (slice, true);
            PopulateWithContent(crossSectionSlice);
            ContentModes.Changed.Raise();
            InfoBoxPositioner.Required.Open();
            MainButtonsControl.Required.OpenStory();
            IsLoading = false;
        }
    }

    /// <summary>The same for a shipped slice. False when none has this id.</summary>
    public bool OpenSlice(string id)
    {
        if (VeltisCrossSectionLoader.Required.GetContentWithID(id) is not { } slice) return false;
        LoadCrossSectionSlice(slice);
        return true;
    }

    public void ExitAndCleanUp()
    {
        if (!IsActive) return;
        CurrentSlice = null;
        guiMenu.Required.destroyExtraScenes();
        CrossSectionSliceViewer.Required.Close();
        ObjectInspectionCamera.Required.LimitRotation(false);
        MainButtonsControl.Required.CleanUpButtonsFromCrossSection();
    }

    void IMode.Leave(bool replay) => ExitAndCleanUp();

    InfoBoxState IInfoBoxSource.NewState() => new InfoBoxVeltisCrossSectionState();

    LibraryEntry ISavedMode.NewEntry(string name, string timeline) => new CrossSectionLibraryEntry(name, timeline, CurrentSlice!);

    protected override void Wake() => ContentModes.Register(this);

    protected override void Begin()
    {
        ExtraScenes.Required.Unloaded.Add(this, ExitAndCleanUp);
        VeltisCrossSectionLoader.Required.onContentLoaderUpdateComplete.Add(this, () =>
        {
            if (IsActive) ContentModes.Changed.Raise();
        });

        // What was selected or hidden lies in the slab of the other sex.
        GenderController.Required.genderChangeEvent.Add(this, sex =>
        {
            if (CurrentSlice is not { HasGenderToggle: true } slice) return;
            SelectionFunctions.Required.deselectAll();
            VisibilityFunctions.Required.showObjectByID(SliceImage.NameFor(slice.Id, sex), force: true);
        });
    }

    private static string SceneOf(VeltisCrossSectionSlice slice) => slice.Scene == VeltisCrossSectionSlice.NoScene ? "" : slice.Scene;

    /// <summary>A saved view names what it shows in the slab of one sex, and would leave that of the other empty.</summary>
    private static void TakeSexOf(VeltisCrossSectionSlice saved)
    {
        string other = GenderController.Required.IsGenderMale() ? GenderController.Female : GenderController.Male;
        if (saved.Timeline.Contains(SliceImage.NameFor(saved.Id, other)))
            GenderController.Required.Borrow(other);
    }

    private void PopulateWithContent(VeltisCrossSectionSlice crossSectionSlice)
    {
        var orbit = ObjectInspectionCamera.Required;
        string scene = SceneOf(CurrentSlice!);
        HistoryManager.Required.HaltHistory(false);
        orbit.LimitRotation(scene != "");
        string timeline = crossSectionSlice.Timeline + orbit.GetLimitRotationString();
        if (ViewLoader.Required.executeCustomView(new(crossSectionSlice.Id, timeline, 0, GenderController.Male, scene)))
        {
            // Where the camera stood in another scene means nothing in this one.
            TimelineManagerFunctions.Required.executeKeyframeCamera(0);
            HistoryManager.Required.TrackHistoryFromView(timeline);
        }
        if (scene != "") CrossSectionSliceViewer.Required.OpenBeside();
        else Log.Warning("Cross section slice does not have a scene. This is probably wrong?");
    }
}
