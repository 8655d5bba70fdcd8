/*
 * Selects the visible structures that are not selected yet, in place of the selection or, when
 * narrowed to its systems or regions, on top of it. SelectOthers takes candidates from
 * VisibleOthers, has RemoveCompanions thin them out when it replaces, then updates the list,
 * highlight, history and signals. Both helpers read the current selection, so they must run before
 * it is cleared. The exception lookups tell RemoveCompanions which structures belong together.
 */
namespace Veltis.Selection;

public sealed partial class SelectionFunctions
{
    /// <summary>Raised when <see cref="SelectOthers"/> finds nothing, so that the user can be told.</summary>
    public Signal noOthersFound { get; } = new();

    /// <summary>
    /// Replaces the selection by every other visible structure. Narrowed to the selection's own systems or regions,
    /// it adds to the selection instead.
    /// </summary>
    public void SelectOthers(bool sameSystemOnly = false, bool sameRegionOnly = false)
    {
        bool replaces = !sameSystemOnly && !sameRegionOnly;
        // A finished list, not a lazy query: evaluated after the clearing below, it would count
        // the old selection among the others.
        var candidates = VisibleOthers(sameSystemOnly, sameRegionOnly);
        if (replaces)
        {
            RemoveCompanions(candidates);
            // With candidates, the info box waits for the new last object below instead of going
            // empty first; with none, it is emptied here.
            deselectAll(candidates.Count > 0 ? DoNotUpdateContentBox : "");
        }
        foreach (var candidate in candidates)
        {
            Append(candidate);
            Highlight(candidate, force: false);
        }
        if (candidates.Count > 0) setLastSelectedObject(candidates[^1], "");
        // A narrowed search that finds nothing leaves no history entry. A replacing one is
        // recorded even then, because the old selection is gone.
        if (candidates.Count > 0 || replaces)
            Record(new(Selected: string.Join('|', candidates.Select(obj => UtilityFunctions.getID(obj))), DeselectedAll: replaces));
        selectionEdited.Raise();

        if (candidates.Count > 0) return;
        Log.Message("No new objects are being selected!");
        noOthersFound.Raise();
    }

    public SceneObject? GetObjectsExceptionGroup(SceneObject objectToCheck) =>
        XMLFunctions.Required.AllExceptionGroups.FirstOrDefault(group => IsObjectInAGivenExceptionGroup(objectToCheck, group));

    public ExceptionList? GetObjectsExceptionList(SceneObject objectToCheck) =>
        XMLFunctions.Required.AllExceptionLists.FirstOrDefault(list => IsObjectInAGivenExceptionList(objectToCheck, list));

    /// <summary>
    /// The group itself and its direct children count, deeper descendants do not. A null group
    /// matches nothing, so failed lookups may be passed in.
    /// </summary>
    public bool IsObjectInAGivenExceptionGroup(SceneObject? objectToCheck, SceneObject? exceptionGroup) =>
        exceptionGroup != null && (objectToCheck == exceptionGroup || objectToCheck?.Parent == exceptionGroup);

    public bool IsObjectInAGivenExceptionList(SceneObject? objectToCheck, ExceptionList? exceptionList) =>
        objectToCheck != null && exceptionList != null && exceptionList.exceptions.Contains(objectToCheck);

    public bool IsObjectInAnExceptionGroup(SceneObject objectToCheck, IEnumerable<SceneObject?> exceptionGroups) =>
        exceptionGroups.Any(group => IsObjectInAGivenExceptionGroup(objectToCheck, group));

    public bool IsObjectInAnExceptionList(SceneObject objectToCheck, IEnumerable<ExceptionList?> exceptionLists) =>
        exceptionLists.Any(list => IsObjectInAGivenExceptionList(objectToCheck, list));

    private List<SceneObject> VisibleOthers(bool sameSystemOnly, bool sameRegionOnly)
    {
        var index = SystemAndRegionManager.Required;
        string[] KeysOfSelection(Func<SceneObject, List<string>?> keysOf) => [.. selected.SelectMany(obj => keysOf(obj) ?? []).Distinct()];
        // Both narrowings multiply: two systems and three regions make six lookups, and a pair may
        // join one structure's system with another's region. With nothing selected, a narrowed
        // search finds nothing.
        string[] systems = sameSystemOnly ? KeysOfSelection(index.GetSystemsForObject) : [SystemAndRegionManager.AllSystems];
        string[] regions = sameRegionOnly ? KeysOfSelection(index.GetRegionsForObject) : [SystemAndRegionManager.FullBody];
        // Selection is tested on the copy in use, as that is what gets listed. Distinct follows
        // the swap, so two objects that lead to one copy yield one candidate.
        return
        [
            .. systems.SelectMany(system => regions.SelectMany(region => index.GetObjects(system, region)))
                .Where(obj => UtilityFunctions.findSystemObjectVisibility(obj) >= UtilityFunctions.Faded)
                .Select(SystemLoader.Required.CopyInUse)
                .Distinct()
                .Where(obj => !isSelected(obj) && IsOfCurrentSex(obj)),
        ];
    }

    // Hiding or fading the others would take these along, and with them what was selected.
    private void RemoveCompanions(List<SceneObject> candidates)
    {
        var groups = selected.Select(GetObjectsExceptionGroup).ToHashSet();
        var lists = selected.Select(GetObjectsExceptionList).ToHashSet();
        candidates.RemoveAll(obj => IsObjectInAnExceptionGroup(obj, groups) || IsObjectInAnExceptionList(obj, lists));
    }
}
