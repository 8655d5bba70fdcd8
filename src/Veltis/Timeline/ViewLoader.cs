namespace Veltis.Timeline;

/// <summary>
/// Runs views and remembers the one run last. A view whose script cannot be read is not run:
/// the error is logged, the runner answers false, and the screen and the history stay as they are.
/// </summary>
[MainScenePart]
public sealed partial class ViewLoader : Singleton<ViewLoader>
{
    public const float DefaultScale = 850;
    private const string DefaultCustomTimeline = "{0|1|c|0|0|0|0|0|60.0}{0||e|~000001}";

    /// <summary>Raised before a view is played, for whatever must leave the screen first.</summary>
    public Signal viewStarting { get; } = new();

    /// <summary>Raised once the view is on screen and has become the current one; not for a change of sex.</summary>
    public Signal viewChanged { get; } = new();

    public string quickviewsID { get; set; } = "";
    public string quickviewsName { get; private set; } = "";
    public string quickviewsScene { get; private set; } = "";
    public string quickviewsGender { get; private set; } = "";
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
    public bool executeView(QuickviewObject qvObj, bool preserveIsolateMode = false)
    {
        if (!TimelineScript.TryParse(qvObj.timeline, out TimelineScript? script))
            return false;

        bool isInDetails = ContentModes.Has(ModeTraits.ReturnsToHistory);
        script = GenderController.Required.ConvertTimelineToGender(script, GenderController.Required.getGender());
        LeaveCurrentView(clearsHistory: true, endsIsolation: !preserveIsolateMode);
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

        bool isAnotherView = !isGenderSwap && !isLandmark;
        LeaveCurrentView(clearsHistory: isAnotherView, endsIsolation: isAnotherView);
        var view = new QuickviewObject(cvObj.timeline, cvObj.name, cvObj.name)
        {
            scene = cvObj.scene,
            gender = cvObj.gender,
            originalSize = DefaultScale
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

    private void LeaveCurrentView(bool clearsHistory, bool endsIsolation)
    {
        viewStarting.Raise();
        if (clearsHistory)
            HistoryManager.Required.Clear();
        if (endsIsolation)
            IsolateStructureManager.DeactivateIsolateMode(resetHistory: false);
    }

    private void Show(QuickviewObject view, TimelineScript script, TimelineOptions options)
    {
        quickviewsScale = view.originalSize;
        quickviewsTimeline = currQuickviewsTimeline = script.ToString();
        TimelineManagerFunctions.Required.Play(script, options);

        if (quickviewsSelection != "")
            lastQuickviewsSelection = quickviewsSelection;
        (quickviewsID, quickviewsSelection) = (view.id, "");
        (quickviewsName, quickviewsScene, quickviewsGender) = (view.name, view.scene, view.gender);
    }
}
