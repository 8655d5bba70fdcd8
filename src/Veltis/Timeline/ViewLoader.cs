namespace Veltis.Timeline;

/// <summary>
/// Runs views and remembers the one run last. A view whose script cannot be read is not run:
/// the error is logged, the runner answers false, and the screen and the history stay as they are.
/// </summary>
[MainScenePart]
public sealed partial class ViewLoader : Singleton<ViewLoader>
{
    public const float DefaultScale = 850;
    public static readonly QuickviewObject NoView = new("", "", "");

    private const string DefaultCustomTimeline = "{0|1|c|0|0|0|0|0|60.0}{0||e|~000001}";

    /// <summary>Raised before a view is played, for whatever must leave the screen first.</summary>
    public Signal viewStarting { get; } = new();

    /// <summary>Raised once the view is on screen and has become the current one; not for a change of sex.</summary>
    public Signal viewChanged { get; } = new();

    /// <summary>The view that is open. A base of the history brings its own back.</summary>
    public QuickviewObject CurrentView { get; set; } = NoView;

    public string quickviewsID => CurrentView.id;
    public string quickviewsName => CurrentView.name;
    public string quickviewsScene => CurrentView.scene;
    public string quickviewsGender => CurrentView.gender;
    public string quickviewsTimeline { get; private set; } = "";
    public string currQuickviewsTimeline { get; private set; } = "";
    public float quickviewsScale { get; private set; } = DefaultScale;

    /// <summary>
    /// The system of a quickview that is being opened; it moves to <see cref="lastQuickviewsSelection"/> when a view
    /// runs.
    /// </summary>
    public string quickviewsSelection { get; set; } = "";

    public string lastQuickviewsSelection { get; private set; } = "";

    /// <summary>Runs a view for the present sex and starts the history from it.</summary>
    public bool executeView(QuickviewObject qvObj)
    {
        if (!TimelineScript.TryParse(qvObj.timeline, out TimelineScript? script))
            return false;

        bool isInDetails = ContentModes.Has(ModeTraits.ReturnsToHistory);
        script = GenderController.Required.ConvertTimelineToGender(script, GenderController.Required.getGender());
        LeaveCurrentView(clearsHistory: true);
        if (UniversalAppMaster.IsIPad())
            SelectionFunctions.Required.ForceMultiSelect = false;

        Show(qvObj, script, new() { IsReturnFromDetails = isInDetails });
        if (!isInDetails)
            HistoryManager.Required.TrackHistoryFromView(script);
        viewChanged.Raise();
        return true;
    }

    /// <summary>Starts no history: whoever opens the view does that, and a change of sex or a return keeps the one it had.</summary>
    public bool executeCustomView(CustomView cvObj, bool isGenderSwap = false, bool isLandmark = false, bool keepsRigRotation = false)
    {
        if (cvObj.timeline == "")
            cvObj.timeline = DefaultCustomTimeline;
        Log.Message($"executeCustomView: {cvObj.timeline}, isGenderSwap: {isGenderSwap}");
        if (!TimelineScript.TryParse(cvObj.timeline, out TimelineScript? script))
            return false;

        LeaveCurrentView(clearsHistory: !isGenderSwap && !isLandmark);
        var view = new QuickviewObject(cvObj.timeline, cvObj.name, cvObj.name)
        {
            scene = cvObj.scene,
            gender = cvObj.gender,
            originalSize = DefaultScale,
            framing = cvObj.framing,
        };
        Show(view, script, new() { IsGenderSwap = isGenderSwap, IsReturnFromDetails = isLandmark, KeepsRigRotation = keepsRigRotation });
        if (!isGenderSwap)
            viewChanged.Raise();
        return true;
    }

    public bool executeCustomViewForGenderSwap(CustomView cvObj) => executeCustomView(cvObj, isGenderSwap: true);

    public bool executeCustomViewForReturnFromLandmarks(CustomView cvObj, bool keepsRigRotation = false)
    {
        Log.Message("executeCustomView for return from landmarks: " + cvObj.timeline);
        return executeCustomView(cvObj, isLandmark: true, keepsRigRotation: keepsRigRotation);
    }

    public bool executeCustomViewForReturnFromDental(CustomView cvObj) => executeCustomView(cvObj);

    /// <summary>
    /// Plays the current view again with nothing faded, with all that was shown since, and with the same selection
    /// and camera.
    /// </summary>
    public void showAllCurrentView()
    {
        if (quickviewsTimeline == "")
            return;

        TimelineManagerFunctions.Required.Play(new([
            .. TimelineScript.Parse(quickviewsTimeline).Without(TimelineCommand.CameraMove)
                .Select(action => action.Command == TimelineCommand.Transparent
                    ? action.WithCommand(TimelineCommand.EnableForShowAll)
                    : action),
            .. VisibilityFunctions.Required.addedObjects.Keys.Select(id => TimelineAction.On(TimelineCommand.EnableForShowAll, id)),
            .. TimelineAction.OnEach(TimelineCommand.Select, TimelineLinkFunctions.SelectionRoots()),
        ]));
    }

    /// <summary>An isolation goes with the history, and stays with one that is halted for coming back.</summary>
    private void LeaveCurrentView(bool clearsHistory)
    {
        viewStarting.Raise();
        if (clearsHistory)
            HistoryManager.Required.Clear();
    }

    private void Show(QuickviewObject view, TimelineScript script, TimelineOptions options)
    {
        if (!options.IsGenderSwap && !options.IsReturnFromDetails)
            CameraFunctions.Required.Framing = view.framing;
        quickviewsScale = view.originalSize;
        quickviewsTimeline = currQuickviewsTimeline = script.ToString();
        TimelineManagerFunctions.Required.Play(script, options);

        if (quickviewsSelection != "")
            lastQuickviewsSelection = quickviewsSelection;
        quickviewsSelection = "";
        if (!options.IsGenderSwap)
            CurrentView = view;
    }
}
