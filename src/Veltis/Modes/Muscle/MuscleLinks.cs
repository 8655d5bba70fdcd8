/*
 * Lets both muscle modes survive a restart and lets a link open an action. Remember writes the
 * place into a SaveState, and the Resume method marked with the same type name reads it back and
 * returns false if the content no longer exists. Place gives a number that changes when the user
 * has moved on within the mode.
 */
namespace Veltis.Modes;

// How the next start, and a link, find back to an action or a muscle.
public sealed partial class MuscleActionsControl : IResumedMode
{
    /// <summary>
    /// Needs an open action. String hash codes can differ between runs, so compare this within one
    /// run and do not store it.
    /// </summary>
    int IResumedMode.Place => currentAction!.uID.GetHashCode();

    void IResumedMode.Remember(SaveState state) => (state.viewType, state.lastIAPString, state.viewTimeline) = (MuscleAction.Type,
        currentAction!.uID, ObjectInspectionCamera.Required.ActionFor(CameraFunctions.Required.Destination).ToString());

    [DeepLinkTarget("action")]
    private static bool CalledAction(string id)
    {
        // Reports the hit for a known id alone; TryOpen then looks the id up again and returns
        // false for an unknown one.
        if (Required.GetActionByName(id) is { } action) PemrodAnalyticsWrapper.doEventHit("Muscle Actions via Link",
            action.uID, action.name);
        else Log.Message("id is invalid");
        return Required.TryOpen(id, "");
    }

    /// <summary>
    /// The stored view counts if its first step is a camera move. Otherwise "" is passed and the
    /// action opens in its own way.
    /// </summary>
    [ResumeStep(MuscleAction.Type)]
    private static bool Resume(SaveState state) => Required.TryOpen(state.lastIAPString,
        TimelineScript.TryParse(state.viewTimeline, out var view) && view is [{ Command: TimelineCommand.CameraMove } camera, ..]
            ? camera.ToString()
            : "");

    private bool TryOpen(string id, string timeline)
    {
        if (GetActionByName(id) is not { } action) return false;
        Open(action, timeline, fromMenu: true, guiMenu.Required.GoToScreenAnalytics);
        return true;
    }
}

public sealed partial class MuscleDetailsManager : IResumedMode
{
    private const string ResumedAs = "muscle_iap";

    int IResumedMode.Place => HashCode.Combine(chosenMuscle, Subview, MusclePinsControl.Required.selectedPin);

    void IResumedMode.Remember(SaveState state)
    {
        // LastView comes first because after a resumed start the history no longer holds the real
        // way back; this carries it over several restarts.
        state.SaveMuscleIAPChange(ResumedAs, MuscleID, Subview,
            LastView ?? new("", returnTimeline, -1, GenderController.Required.getGender(), HistoryManager.Required.GetCurrentScene()));
        state.SavePinSelectedChange(MusclePinsControl.Required.GetSelectedPinName());
    }

    [ResumeStep(ResumedAs)]
    private static bool Resume(SaveState state)
    {
        // Checked before anything is opened, so a structure without shipped details changes
        // nothing.
        if (MuscleDetailsJSON.EntryIDOf(state.lastIAPObjectID) == null) return false;
        ContentLauncher.Required.Open(new(() =>
        {
            var pins = MusclePinsControl.Required;
            guiMenu.Required.SetCameToSubviewFromMenu(state.CameFromMenu);
            GenderController.Required.Borrow(state.gender);
            // An exit timeline that cannot be used becomes "", which clears LastView.
            SetLastMuscleIAPState(
                TimelineScript.StillOf(state.muscleExitTimeline)?.ToString() ?? "", state.muscleExitGender, state.muscleExitScene);
            EnterMuscleView(state.muscleIAPMode, state.lastIAPObjectID, inGALView: false, fromMuscleActions: false);
            // Follows the entry because that builds the pins. Blood supply and innervation build
            // none, so Find gives null and nothing is selected.
            pins.setSelectedPin(pins.allPins.Find(pin => pin.Name == state.lastPinName));
            // Runs last, with a duration of 0, so that the stored camera replaces the subview's
            // own at once.
            if (state.View is [{ Command: TimelineCommand.CameraMove } camera, ..])
                CameraFunctions.Required.AnimateTo(ObjectInspectionCamera.Required.PoseOf(camera), 0);
        }));
        return true;
    }
}
