namespace Veltis.Modes;

// The next start comes back to the view, to its landmark, and by Exit to what was shown before it.
public abstract partial class LandmarkViews<TSelf, TView> : IResumedMode
{
    int IResumedMode.Place => HashCode.Combine(currentLandmarkID, Subview, landmarkViewID);

    void IResumedMode.Remember(SaveState state)
    {
        // The view before may have been opened in the other sex.
        string sex = GenderController.Required.getGender();
        string exit = GenderController.Required.ConvertTimelineToGender(History.GetCurrentTimeline(), sex);
        state.SaveSkeletalIAPChange(LandmarkKind.ResumedAs, landmarkViewID, Subview, new("", exit, -1, sex, History.GetCurrentScene()));
        state.SaveStopChange(currentLandmarkID);
    }

    /// <summary>False when the record is not of this kind, or is stale.</summary>
    internal bool Resume(SaveState state)
    {
        string id = state.lastIAPObjectID, exitScene = state.muscleExitScene, timeline = state.View?.ToString() ?? "";
        if (allViews.GetValueOrDefault(id) is not { } view || !TimelineScript.TryParse(state.muscleExitTimeline, out _)
            || (exitScene != "" && !ExtraScenes.Knows(exitScene))) return false;
        string subview = view.fields.Rows.Any(row => row.Subview == state.muscleIAPMode) ? state.muscleIAPMode : "";
        TableDataRecord? chosen = RowOf(id, state.stopIndex);
        guiMenu.Required.ConvertAndRunCustomView(new("", state.muscleExitTimeline, -1, state.muscleExitGender, exitScene), report: () =>
        {
            guiMenu.Required.SetCameToSubviewFromMenu(state.CameFromMenu);
            if (Open(id, subview, timeline) && chosen?.LiesIn(subview) == true) SelectFromSearch(chosen.color);
        });
        return true;
    }
}
