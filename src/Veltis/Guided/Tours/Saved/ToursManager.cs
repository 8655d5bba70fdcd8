/*
 * Steps through a saved tour of views, wrapping round at both ends, and supplies the info box with
 * its title and step counter. A button on the control calls StepBy, which asks the entry to open a
 * view; opening leaves every mode, this one included, and the entry's callback then restores the
 * tour through SetTour. The mode is therefore on exactly while the tour field is set, and the
 * index means something only then.
 */
namespace Veltis.Guided;

/// <summary>Plays a <see cref="TourLibraryEntry"/>, step by step.</summary>
[MainScenePart]
public sealed class ToursManager : Singleton<ToursManager>, IInfoBoxSource, IResumedMode
{
    private const string Kind = "tour";

    private TourLibraryEntry? tour;
    private int index;

    public static ToursManager Instance => Required;

    public static TourLibraryEntry? currentTour => instance?.tour;

    public static int currentTourIndex => Required.index;

    bool IMode.IsOn => tour != null;

    ModeRank IMode.Rank => ModeRank.Sequence;

    ModeTraits IMode.Traits => ModeTraits.PlaysViews | ModeTraits.NoSharing;

    string IMode.ScreenName => "Tours View";

    string IMode.ExitMode => Kind;

    string IInfoBoxSource.Title => GetTourName();

    InfoBoxTraits IInfoBoxSource.BoxTraits => InfoBoxTraits.HasControls;

    /// <summary>
    /// Both fields are set before the change is raised, so that listeners read the new tour and
    /// step together.
    /// </summary>
    public static void SetTour(TourLibraryEntry entry, int step)
    {
        (Required.tour, Required.index) = (entry, step);
        ToolBar.Current.SetExitMode(Kind);
        ReturnToTour();
    }

    public static void NextTourStep() => StepBy(1);

    public static void PreviousTourStep() => StepBy(-1);

    public static int GetCurrentIndex() => currentTourIndex;

    public static int GetNumberOfTourSteps() => currentTour?.timelineList.Count ?? 0;

    public static string GetTourName() => currentTour?.name ?? "";

    public static bool IsInTour() => currentTour != null;

    public static void ReturnToTour()
    {
        BottomBarIPhone.instance?.EnterTourMode(true);
        ContentModes.Changed.Raise();
    }

    public static void LeaveTour() => ExitTourForSharedView();

    /// <summary>
    /// Clearing the tour is enough to switch the mode off; the index stays stale until the next
    /// SetTour.
    /// </summary>
    public static void ExitTourForSharedView() => Required.tour = null;

    void IMode.Leave(bool replay) => LeaveTour();

    InfoBoxState IInfoBoxSource.NewState() => new InfoBoxToursState();

    /// <summary>
    /// Needs a running tour, as the name and lists are read from it unchecked.
    /// </summary>
    void IResumedMode.Remember(SaveState state) =>
        state.SaveTourChange(Kind, tour!.name, index, tour.timelineList, tour.genderList, tour.sceneList);

    protected override void Wake() => ContentModes.Register(this);

    [ResumeStep(Kind)]
    private static bool Resume(SaveState state)
    {
        var tour = new TourLibraryEntry(state.tourName);
        (tour.timelineList, tour.genderList, tour.sceneList) = (state.timelineList, state.genderList, state.sceneList);
        if (state.View is not { } view || !tour.sceneList.TrueForAll(ExtraScenes.Knows)) return false;
        // The saved view replaces the step's own script, while its gender and scene still come
        // from the lists.
        return tour.ActivateTourStep(state.tourStep, view.ToString());
    }

    /// <summary>A damaged step is passed over, so that it does not bar the way to those behind it.</summary>
    private static void StepBy(int direction)
    {
        // Without a tour the count is 0, so the loop neither divides by zero nor touches the null
        // tour.
        int count = GetNumberOfTourSteps();
        for (int distance = 1; distance <= count; distance++)
        {
            // Adding count keeps the sum from going negative: back from index 0 of 3 tries 2, then
            // 1, then 0 itself.
            if (currentTour!.ActivateTourStep((currentTourIndex + direction * distance + count) % count)) return;
        }
    }
}

[InfoBoxPart(Name, Order = InfoBoxPartAttribute.Header + 1, SizedByMode = true)]
public sealed class ToursControl : CarouselControl<ToursControl>
{
    public const string Name = "Tour Controls";

    /// <summary>
    /// The index counts from 0, so the first of five steps reads "1/5".
    /// </summary>
    public override void UpdateText() => text.Text = $"{ToursManager.GetCurrentIndex() + 1}/{ToursManager.GetNumberOfTourSteps()}";

    public override void NextStepButton() => TakeStep("Tours: Next", ToursManager.NextTourStep);

    public override void PreviousStepButton() => TakeStep("Tours: Previous", ToursManager.PreviousTourStep);

    private static void TakeStep(string action, Action step)
    {
        PemrodAnalyticsWrapper.doEventHit("Tours Controls", action);
        step();
    }
}

public sealed class InfoBoxToursState() : InfoBoxState(ToursControl.Name);
