namespace Veltis.Body;

public sealed partial class GenderController
{
    /// <summary>The script for one sex: an action on a structure of the other becomes one on each twin, or none.</summary>
    public TimelineScript ConvertTimelineToGender(TimelineScript timeline, string newGender) => new(timeline.SelectMany(action =>
        action.StructureId is { } id && IsOfOtherSex(id, newGender) ? TwinsOf(id).Select(action.WithStructure) : [action]));

    /// <summary>Text that is no script comes back as it is, for the player to refuse.</summary>
    public string ConvertTimelineToGender(string timeline, string newGender) =>
        TimelineScript.TryParse(timeline, out var script) ? ConvertTimelineToGender(script, newGender).ToString() : timeline;

    /// <summary>The script for the current sex, without its camera moves. Structures without a twin stay in it.</summary>
    public TimelineScript convertTimeline(TimelineScript timeline) => new(timeline.SelectMany(convertTimelineAction));

    public IEnumerable<TimelineAction> convertTimelineAction(TimelineAction action) =>
        action.Command == TimelineCommand.CameraMove ? []
        : action.StructureId is { } id && IsOfOtherSex(id, m_gender) && TwinsOf(id) is [_, ..] twins ? twins.Select(action.WithStructure)
        : [action];

    /// <summary>Plays the view on screen again, with the twins of what was selected.</summary>
    private void switchTimeline()
    {
        // A group stays listed when one member is let go, and selecting it again would bring that member back.
        static bool IsWhole(SceneObject entry) => entry.GetAllInChildren<Renderer>()
            .All(leaf => BodyHighlightManager.Required.IsSelected(SystemLoader.Required.CopyInUse(leaf.Object)));

        var selects = new TimelineScript(SelectionFunctions.Required.SelectionOrder().Where(IsWhole)
            .Select(obj => UtilityFunctions.GetObjectID(obj))
            .Where(id => id != "")
            .Select(id => TimelineAction.On(TimelineCommand.Select, id)));

        // Of two selects of one structure the later one counts: the last of all is what the info box describes. Pieces have no records
        // and groups no twins, so what is left may still be of the other sex, and must not stay selected unseen.
        var converted = ConvertTimelineToGender(selects, m_gender).Reverse().DistinctBy(action => action.StructureId).Reverse()
            .Where(action => SexOfMembers(action.StructureId!) is var sex && (sex == "" || sex == m_gender));
        var missing =
            SystemAndRegionManager.Required.MissingAfterChangeOfSex().Select(id => TimelineAction.On(TimelineCommand.EnableRender, id));
        string timeline =
            HistoryManager.Required.GetCurrentTimeline(shouldIgnoreSelection: true) + new TimelineScript([.. missing, .. converted]);
        ViewLoader.Required.executeCustomViewForGenderSwap(new CustomView("", timeline, -1, m_gender, ""));
    }
}
