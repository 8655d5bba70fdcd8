namespace Veltis.Guided;

/// <summary>Plays a tour: one stop at a time, with its title and story in the info box, round and round at either end.</summary>
[MainScenePart]
public sealed partial class ModelTourManager : Singleton<ModelTourManager>, IInfoBoxSource, IStagedMode, ISavedMode
{
    private int m_currentIndex = -1, m_previousIndex = -1;

    /// <summary>Raised before the view of a stop is set up, also for the first: for panels that come and go with the stops.</summary>
    public Signal<ModelTourStop> StopStarting { get; } = new();

    /// <summary>Raised once the scene of a stop is there, just before its view is played, and again when the user resets it.</summary>
    public Signal<ModelTourStop> StopStaged { get; } = new();

    public Signal<ModelTour> Opened { get; } = new();

    public Signal Closed { get; } = new();

    public bool IsActive => CurrentModelTour != null;

    /// <summary>From a step until its view has been set up; the camera may still be on its way afterwards.</summary>
    public bool IsChangingStops { get; private set; }

    public ModelTour? CurrentModelTour { get; private set; }

    /// <summary>Stands in for the tour's own stop until the next step, as the stop that somebody has shared does.</summary>
    public ModelTourStop? CustomTourStop { get; set; }

    public ModelTourStop? CurrentTourStop => CustomTourStop ?? OwnStop;

    public int TotalTourStops => CurrentModelTour?.Stops.Count ?? -1;

    public int CurrentTourStopNumber => m_currentIndex < 0 ? -1 : m_currentIndex + 1;

    public string CurrentStoryText => CurrentTourStop?.StoryText ?? "";

    public string CurrentTitle => CurrentTourStop is { Title: not "" } stop ? stop.Title : CurrentModelTour?.Title ?? "";

    bool IMode.IsOn => IsActive;

    ModeRank IMode.Rank => ModeRank.Story;

    ModeTraits IMode.Traits =>
        ModeTraits.MultiSelectOnPhone | (CurrentTourStop is { HasGenderToggle: true } ? ModeTraits.None : ModeTraits.NoSexChange)
        | (CurrentTourStop is { AsksHeartRate: true } ? ModeTraits.ShowsHealthData : ModeTraits.None);

    string IInfoBoxSource.Title => CurrentTitle;

    string IInfoBoxSource.StoryText => CurrentStoryText;

    VisibilityButtons? IInfoBoxSource.Buttons =>
        CurrentTourStop is { System: "microanatomy" } || CloseUp.Of(CurrentTourStop?.Scene ?? "").OnlyFadesInTours
            ? VisibilityButtons.Fade
            : VisibilityButtons.Fade | VisibilityButtons.Hide;

    InfoBoxTraits IInfoBoxSource.BoxTraits => InfoBoxTraits.HasControls | InfoBoxTraits.NoDetails
        | (CurrentStoryText != "" ? InfoBoxTraits.TellsStory : InfoBoxTraits.None)
        | (CurrentTourStop is { HasBreadcrumbTrail: true } ? InfoBoxTraits.None : InfoBoxTraits.NoTrail)
        | (CurrentTourStop is { AsksHeartRate: true } ? InfoBoxTraits.AsksHeartRate : InfoBoxTraits.None);

    public Vector2 Stage => stageOfStop ?? (ContentModes.Has(ModeTraits.LiesOnTable) ? TableStage : StageData.Usual);

    Edges IStagedMode.Covered => BeatingHeartController.instance?.Covered ?? default;

    private ModelTourStop? OwnStop =>
        CurrentModelTour?.Stops is { } stops && (uint)m_currentIndex < stops.Count ? stops[m_currentIndex] as ModelTourStop : null;

    /// <summary>Leaves all other content and opens the tour. False, and nothing happens, for a tour without stops.</summary>
    /// <param name="customStop">Is shown in place of the stop at the starting index.</param>
    /// <param name="report">Tells the usage statistics how the user came to it.</param>
    public bool LoadModelTour(ModelTour? modelTour, int startingStopIndex = 0, ModelTourStop? customStop = null, Action? report = null)
    {
        if (Playable(modelTour) is not { } tour) return false;
        ContentLauncher.Required.Open(new(Open) { Scene = null, Report = report });
        return true;

        void Open()
        {
            // The language may have changed while the launch waited.
            customStop?.UpdateContent(ModelTourLoader.Required.GetStopWithID(customStop.Id));
            CustomTourStop = customStop;
            LoadWithData(tour, startingStopIndex);
            guiMenu.Required.GoToScreenAnalytics();
        }
    }

    /// <summary>The same for a shipped tour. False when none has this id.</summary>
    public bool OpenTour(string id, int startingStopIndex = 0) =>
        ModelTourLoader.Required.GetContentWithID(id) is { } tour && LoadModelTour(tour, startingStopIndex);

    /// <summary>Opens the tour at once, over whatever is there. An index outside its stops opens the first.</summary>
    public void LoadWithData(ModelTour modelTour, int startingIndex)
    {
        if (Playable(modelTour) is not { } tour) return;
        CurrentModelTour = tour;
        (m_currentIndex, m_previousIndex) = (startingIndex >= 0 && startingIndex < tour.Stops.Count ? startingIndex : 0, -1);
        Opened.Raise(tour);
        PopulateWithContent();
        InfoBoxPositioner.Required.Open();
    }

    public void GoNext() => Advance(1);

    public void GoPrevious() => Advance(-1);

    public void Advance(int direction)
    {
        CustomTourStop = null;
        if (!IsActive) return;
        int target = m_currentIndex + direction;
        (m_previousIndex, m_currentIndex) = (m_currentIndex, target < 0 ? TotalTourStops - 1 : target >= TotalTourStops ? 0 : target);
        PopulateWithContent();
    }

    /// <summary>Before the history is reset: that leads back to the stop as it was authored, not as it was shared.</summary>
    public void Refresh()
    {
        if (OwnStop is not { } stop || IsChangingStops) return;
        if (CustomTourStop != null) HistoryManager.Required.TrackHistoryFromView(stop.Timeline);
        StopStaged.Raise(stop);
    }

    /// <summary>The texts have changed; the view stays.</summary>
    public void HandleContentUpdated()
    {
        if (!IsActive) return;
        CurrentModelTour = ModelTourLoader.Required.GetUpdatedContent(CurrentModelTour);
        CustomTourStop?.UpdateContent(ModelTourLoader.Required.GetStopWithID(CustomTourStop.Id));
        ContentModes.Changed.Raise();
    }

    /// <summary>Has the scenes of all stops of the open tour built ahead.</summary>
    public void HandleAdditionalScenes() => AdditionalSceneManager.Required.LoadAdditionalScenes(
        (CurrentModelTour?.Stops ?? []).OfType<ModelTourStop>().Select(stop => stop.Scene).Where(scene => scene != ModelTourStop.None));

    public void ExitAndCleanUp()
    {
        bool wasActive = IsActive;
        (CurrentModelTour, CustomTourStop, IsChangingStops) = (null, null, false);
        if (!wasActive) return;
        Closed.Raise();
        guiMenu.Required.destroyExtraScenes();
        MainButtonsControl.Required.CleanUpButtonsFromModelTours();
    }

    void IMode.Leave(bool replay) => ExitAndCleanUp();

    InfoBoxState IInfoBoxSource.NewState() => new InfoBoxModelTourState(hasSteps: TotalTourStops > 1);

    LibraryEntry ISavedMode.NewEntry(string name, string timeline) =>
        new ModelTourStopLibraryEntry(name, timeline, GenderController.Required.getGender(), CurrentTourStop!);

    protected override void Wake() => ContentModes.Register(this);

    protected override void Begin()
    {
        ModelTourLoader.Required.onContentLoaderUpdateComplete.Add(this, HandleContentUpdated);
        guiMenu.Required.refreshing.Add(this, Refresh);
        TimelineManagerFunctions.Required.onTimelineInitComplete.Add(this, () => IsChangingStops &= ExtraScenes.Required.IsLoading);
    }

    private static ModelTour? Playable(ModelTour? tour)
    {
        tour = ModelTourLoader.Required.GetUpdatedContent(tour);
        if (tour is { Stops: [_, ..] } && tour.Stops.TrueForAll(stop => stop is ModelTourStop)) return tour;
        Log.Warning($"The model tour \"{tour?.Id}\" has no stops to show.");
        return null;
    }
}
