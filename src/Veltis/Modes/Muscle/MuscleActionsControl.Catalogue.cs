/*
 * Keeps the list of actions for the current language and finds them by index, content id, entry id
 * or search text. LoadAnimations starts ReadList as a task, which waits for the structures, swaps
 * in the new list and feeds the app search. The list and both maps are filled together and must
 * stay in step.
 */
namespace Veltis.Modes;

// The list of all actions in the present language.
public sealed partial class MuscleActionsControl
{
    public const string HitType = "action";

    private const string ListPath = "Contentful/muscle_actions/actions_";

    private readonly Dictionary<string, ActionAnimationObject> actionsByID = [];
    /// <summary>
    /// Leads from an entry id to the content id, which is the key of actionsByID.
    /// </summary>
    private readonly Dictionary<string, string> entryIDToActionIDMap = [];
    private TaskHandle? reading;

    public List<ActionAnimationObject> actions { get; } = [];

    /// <summary>False while a list is waited for.</summary>
    public bool doneLoading { get; private set; }

    public void LoadAnimations(bool fromStartup)
    {
        // Stops a reading still under way, so that an older language cannot overwrite the newer
        // one.
        reading?.Stop();
        doneLoading = false;
        reading = StartTask(ReadList(fromStartup));
    }

    /// <summary>
    /// While the list is still empty, a language change counts as the startup load, so the search
    /// entries are added with their structures.
    /// </summary>
    public void LanguageChange() => LoadAnimations(fromStartup: actions.Count == 0);

    public List<ActionAnimationObject> GetAllActions() => actions;

    public int GetActionCount() => actions.Count;

    public ActionAnimationObject GetActionAtIndex(int i) => actions[i];

    public string GetActionName(int i) => actions[i].name;

    /// <summary>The length of the list for an object that is not itself in it.</summary>
    public int GetActionIndex(ActionAnimationObject action) =>
        actions.FindIndex(listed => ReferenceEquals(listed, action)) is int index and >= 0 ? index : actions.Count;

    /// <param name="id">The content id.</param>
    public ActionAnimationObject? GetActionByName(string id) => actionsByID.GetValueOrDefault(id);

    public string GetActionIDFromContentfulEntryID(string entryID) => entryIDToActionIDMap.GetValueOrDefault(entryID, "");

    public List<PemrodAsset> Search(string searchVal) =>
    [
        .. from action in actions
           let priority = NameMatch.Of(action.name, searchVal)
           where priority != AppSearchPriority.None
           select HitFor(action, priority),
    ];

    public List<PemrodAsset> GetAssets() => [.. actions.Select(action => HitFor(action, AppSearchPriority.None))];

    private static PemrodAsset HitFor(ActionAnimationObject action, AppSearchPriority priority) =>
        new() { type = HitType, system = action.region, id = action.uID, priority = priority };

    private IEnumerator<Wait> ReadList(bool fromStartup)
    {
        yield return Wait.Until(() => StructureManager.doneLoading);
        // Set before the file is looked for, so a missing list also ends the waiting. The previous
        // list then stays in use.
        doneLoading = true;
        if (Resources.LoadJson(ListPath + LocalizationManager.Required.getLanguage()) is not { } file) yield break;

        actions.Clear();
        actionsByID.Clear();
        entryIDToActionIDMap.Clear();
        foreach (var entry in new MuscleActionListJSON(file).fields.muscleActions)
        {
            // The index is taken before Add, so the first action gets 0. With a repeated id both
            // actions stay in the list, but the later one answers for the id.
            actions.Add(actionsByID[entry.fields.id] = ActionAnimationObject.Of(entry.fields, actions.Count));
            entryIDToActionIDMap.TryAdd(entry.getContentfulEntryID() ?? "", entry.fields.id);
            AppSearchManager.Instance().AddEntry(entry.fields, HitType, "", entry.fields.id, withStructures: fromStartup);
        }
        // Swaps the open action for its namesake in the new language, and keeps the old object if
        // the new list lacks it.
        if (currentAction != null) currentAction = GetActionByName(currentAction.uID) ?? currentAction;
        if (IsOn || MuscleDetailsManager.IsInMuscleView()) ContentModes.Changed.Raise();
    }
}
