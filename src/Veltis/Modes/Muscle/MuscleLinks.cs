namespace Veltis.Modes;

// How the next start, and a link, find back to an action or a muscle.
public sealed partial class MuscleActionsControl : IResumedMode
{
    int IResumedMode.Place => currentAction!.uID.GetHashCode();

    void IResumedMode.Remember(SaveState state) => (state.viewType, state.lastIAPString, state.viewTimeline) = (MuscleAction.Type,
        currentAction!.uID, ObjectInspectionCamera.Required.ActionFor(CameraFunctions.Required.Destination).ToString());

    [DeepLinkTarget("action")]
    private static bool CalledAction(string id)
    {
        if (Required.GetActionByName(id) is { } action) PemrodAnalyticsWrapper.doEventHit("Muscle Actions via Link",
            action.uID, action.name);
        else Log.Message("id is invalid");
        return Required.TryOpen(id, "", fromMenu: false);
    }

    [ResumeStep(MuscleAction.Type)]
    private static bool Resume(SaveState state) => Required.TryOpen(state.lastIAPString,
        TimelineScript.TryParse(state.viewTimeline, out var view) && view is [{ Command: TimelineCommand.CameraMove } camera, ..]
            ? camera.ToString()
            : "",
        fromMenu: true);

    private bool TryOpen(string id, string timeline, bool fromMenu)
    {
        if (GetActionByName(id) is not { } action) return false;
        Open(action, timeline, fromMenu, guiMenu.Required.GoToScreenAnalytics);
        return true;
    }
}

public sealed partial class MuscleDetailsManager : IResumedMode
{
    int IResumedMode.Place => HashCode.Combine(chosenMuscle, Subview, MusclePinsControl.Required.selectedPin);

    void IResumedMode.Remember(SaveState state)
    {
        state.SaveViewChange(SaveState.MuscleDetails);
        state.muscleIAPMode = Subview;
        (state.lastIAPObjectID, state.lastPinName) = (MuscleID, MusclePinsControl.Required.GetSelectedPinName());
        (state.muscleExitTimeline, state.muscleExitGender, state.muscleExitScene) =
            LastView is { } last
                ? (last.timeline, last.gender, last.scene)
                : (returnTimeline, state.gender, HistoryManager.Required.GetCurrentScene());
    }

    [ResumeStep(SaveState.MuscleDetails)]
    private static bool Resume(SaveState state)
    {
        if (MuscleDetailsJSON.EntryIDOf(state.lastIAPObjectID) == null) return false;
        ContentLauncher.Required.Open(new(() =>
        {
            var pins = MusclePinsControl.Required;
            GenderController.Required.setGender(state.gender, skipGenderTimelineSwitch: true);
            SetLastMuscleIAPState(
                TimelineScript.StillOf(state.muscleExitTimeline)?.ToString() ?? "", state.muscleExitGender, state.muscleExitScene);
            EnterMuscleView(state.muscleIAPMode, state.lastIAPObjectID, inGALView: false, fromMuscleActions: false);
            pins.setSelectedPin(pins.allPins.Find(pin => pin.Name == state.lastPinName));
            if (state.View is [{ Command: TimelineCommand.CameraMove } camera, ..])
                CameraFunctions.Required.AnimateTo(ObjectInspectionCamera.Required.PoseOf(camera), 0);
        }));
        return true;
    }
}
