namespace Veltis.Timeline;

// The history of the last session comes back as one step, so that Undo, Reset view and the end of an isolation lead to what they led to.
public sealed partial class HistoryManager
{
    public void Remember(SaveState record)
    {
        if (shouldHaltHistory)
            return;

        HistoryObject? isolation = histories.Find(history => history.IsFromIsolate);
        HistoryObject? view = isolation == null ? currentHistory : histories.ElementAtOrDefault(histories.IndexOf(isolation) - 1);
        record.viewOpening = ForPresentSex(view?.Opening);
        record.isolatedFrom = ForPresentSex(isolation?.IsolatedFrom);
    }

    /// <summary>Call it when the recorded view is on screen, or the one that it was isolated in.</summary>
    public void Recall(SaveState record)
    {
        if (SaveState.ScriptOf(record.viewOpening) is { } opening)
        {
            TrackHistoryFromView(opening);
            string selection = string.Join('|', TimelineLinkFunctions.SelectionRoots().Select(UtilityFunctions.getID));
            RecordEvent(toSelect: selection, isDeselectAll: true);
        }
        if (record.ViewBehindIsolation != null && record.View is { } alone)
            Isolate(alone);
    }

    private static string ForPresentSex(TimelineScript? script) =>
        script == null ? "" : GenderController.Required.ConvertTimelineToGender(script, GenderController.Required.getGender()).ToString();
}
