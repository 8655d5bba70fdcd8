using AlphaState = Veltis.Selection.BodyAppearanceAlphaState;

namespace Veltis.Timeline;

public sealed partial class HistoryManager
{
    /// <summary>
    /// Records one step; call it after the change has been made. Each list holds structure ids joined by "|", and
    /// their twins in the other sex are added. A step that names nothing is not recorded: it would only cost the redo.
    /// </summary>
    public void RecordEvent(string toSelect = "", string toDeselect = "", string toFade = "", string toSolid = "",
        string toShow = "", string toHide = "", bool isDeselectAll = false, (CameraPose From, CameraPose To)? cameraMove = null,
        bool swapsGender = false)
    {
        if (LiveHistory is null)
            return;

        var step = new HistoryStep { DeselectsAll = isDeselectAll, CameraMove = cameraMove, SwapsGender = swapsGender };
        foreach (string id in WithTwins(toSelect))
            step.Set(id, selected: true);
        foreach (string id in WithTwins(toDeselect))
            step.Set(id, selected: false);

        // Of the looks that one step gives a structure, hidden beats faded and faded beats shown.
        foreach (string id in WithTwins(toFade))
            step.Set(id, AlphaState.Faded);
        foreach (string id in WithTwins(toSolid).Concat(WithTwins(toShow)))
            step.Set(id, step.Actions.GetValueOrDefault(id)?.Alpha ?? AlphaState.Shown);
        foreach (string id in WithTwins(toHide))
            step.Set(id, AlphaState.Hidden);

        if (step.DeselectsAll || step.Actions.Count > 0)
            Record(step);
    }

    public void RecordGenderSwap() => Record(new() { SwapsGender = true });

    public void RecordShowAll() => Record(HistoryStep.ShowingAll());

    public void RecordCameraMove(CameraPose from, CameraPose to) => Record(new() { CameraMove = (from, to) });

    /// <summary>Starts over from a view's script. A text that is no script leaves the history as it is.</summary>
    public void TrackHistoryFromView(string timeline)
    {
        if (TimelineScript.TryParse(timeline, out TimelineScript? script))
            TrackHistoryFromView(script);
    }

    public void TrackHistoryFromView(TimelineScript timeline)
    {
        Log.Message("TrackHistoryFromView: " + timeline);
        Clear();
        histories.Add(new(timeline));
        _currentHistory = 0;
        UpdateHistoryButtons();
    }

    /// <summary>Begins a base at a structure of an extra scene that is already on screen and selected.</summary>
    public void TrackHistoryFromGoTo(string objectID)
    {
        currentHistory?.SaveCurrentActionTimelineForEasyLoad();
        Push(new(new([
            ObjectInspectionCamera.Required.ActionFor(CameraFunctions.Required.Destination),
            TimelineAction.On(TimelineCommand.EnableRender, objectID),
            TimelineAction.On(TimelineCommand.Select, objectID),
        ]), goTo: true));
    }

    /// <summary>Begins a base that holds the selection alone, and shows it.</summary>
    public void TrackHistoryFromIsolate()
    {
        ObjectInspectionCamera camera = ObjectInspectionCamera.Required;
        List<TimelineAction> actions = [camera.GetCameraAction()];
        if (ContentModes.Has(ModeTraits.LiesOnTable))
            actions.Add(TimelineAction.Rotation(camera.LabFacing));

        // Showing one member of a set shows them all, so no fading may come before the last showing. What was faded of the set stays so,
        // or the surface of the brain would hide a sulcus on its inner face.
        List<SceneObject> selection = TimelineLinkFunctions.SelectionRoots();
        SceneObject[] set = [.. selection.SelectMany(VisibilityFunctions.Reach).SelectMany(TimelineLinkFunctions.LeavesOf).Distinct()];
        SceneObject[] faded = Array.FindAll(set, BodyHighlightManager.Required.IsFaded);
        bool isPartlyFaded = faded.Length > 0 && faded.Length < set.Length;
        if (isPartlyFaded)
            actions.Add(TimelineAction.WithValues(TimelineCommand.Exact));
        actions.AddRange(TimelineAction.OnEach(TimelineCommand.EnableRender, isPartlyFaded ? set : selection));
        actions.AddRange(TimelineAction.OnEach(TimelineCommand.Transparent, faded));
        actions.AddRange(TimelineAction.OnEach(TimelineCommand.Select, selection));

        Isolate(new(actions));
    }

    /// <summary>Drops the last isolation with all that followed it, and shows what was there before.</summary>
    public void StopTrackingIsolateHistory()
    {
        if (!IsIsolated)
            return;

        // A change of sex that was a step goes with the other steps, or what was there before could not be seen.
        var dropped = histories.Take(_currentHistory + 1).SkipWhile(history => !history.IsFromIsolate);
        if (dropped.Count(history => history.HasGenderBeenToggled(history.currentAction)) % 2 == 1)
            HistoryObject.ToggleGender();
        DropIsolation();
        GoToCurrentAction(useOriginalCameraAngle: true);
    }

    /// <summary>The same without showing anything, for content that takes the place of what is shown.</summary>
    public void DropIsolation()
    {
        int isolation = histories.FindIndex(history => history.IsFromIsolate);
        if (isolation < 0)
            return;

        histories.RemoveRange(isolation, histories.Count - isolation);
        _currentHistory = Math.Max(0, isolation - 1);
        UpdateHistoryButtons();
    }

    private void Isolate(TimelineScript alone)
    {
        TimelineScript before = TimelineLinkFunctions.CaptureAtRest();
        Push(new(alone) { IsolatedFrom = before });
        GoToCurrentAction(useOriginalCameraAngle: true);
    }

    private static IEnumerable<string> WithTwins(string ids) =>
        ids.Split('|', StringSplitOptions.RemoveEmptyEntries).SelectMany(id => GenderController.TwinsOf(id).Prepend(id));

    private void Record(HistoryStep step)
    {
        if (LiveHistory is not { } history)
            return;

        history.RecordAction(step);
        UpdateHistoryButtons();
    }

    /// <summary>Like a new step, a new base ends what could have been redone.</summary>
    private void Push(HistoryObject history)
    {
        _currentHistory = Math.Min(_currentHistory + 1, histories.Count);
        histories.RemoveRange(_currentHistory, histories.Count - _currentHistory);
        histories.Add(history);
        UpdateHistoryButtons();
    }
}
