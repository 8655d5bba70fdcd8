namespace Veltis.Selection;

/// <summary>What is selected, and which one of it the info box describes. With <c>force</c> the highlight changes at once.</summary>
[Order(WakeOrder.BodyTables), MainScenePart]
public sealed partial class SelectionFunctions : Singleton<SelectionFunctions>
{
    /// <summary>Where a change of the selection comes from. A plain tap gives "".</summary>
    public const string FromSearch = "fromSearch", DoNotUpdateContentBox = "doNotUpdateContentBox", BubbledUpObject = "bubbledUpObject";

    private SceneObject? selectedObject;
    private readonly List<SceneObject> selected = [];

    // Selecting a system adds a thousand objects, each only if it is not there yet.
    private readonly HashSet<SceneObject> listed = [];

    /// <summary>Structures, groups and the members that came with them, in the order they were selected.</summary>
    public IReadOnlyList<SceneObject> SelectedObjects => selected;

    public SceneObject? LastSelectedObject { get => selectedObject.Alive() ? selectedObject : null; set => selectedObject = value; }

    /// <summary>Without the members that came with a group, and what only the other sex has.</summary>
    public int NumberChosen => selected.Count(obj =>
        IsOfCurrentSex(obj) && !IsListedWithGroup(obj) && !(SystemLoader.Required.DuplicateOf(obj) is { } twin && IsListedWithGroup(twin)));

    /// <summary>Raised when the info box has something else to describe, or nothing any more.</summary>
    public Signal selectionChanged { get; } = new();

    /// <summary>Raised after every operation on the list, for whatever marks the selected structures elsewhere.</summary>
    public Signal selectionEdited { get; } = new();

    private static BodyHighlightManager Looks => BodyHighlightManager.Required;

    /// <summary>What the running script must know of the user's changes: 1 for selected, 0 for deselected.</summary>
    private static Dictionary<string, int> Marks => TimelineManagerFunctions.Required.selectionHash;

    public bool selectObject(SceneObject gameObj, bool force = false) => selectObject(gameObj, "", force);

    /// <summary>Adds a structure, or a group with all below it. True for a group.</summary>
    public bool selectObject(SceneObject gameObj, string updateContentBox, bool force = false)
    {
        bool isGroup = !gameObj.HasRenderer();
        Append(gameObj);
        Highlight(gameObj, force);
        if (!isGroup || updateContentBox is FromSearch or DoNotUpdateContentBox or BubbledUpObject)
            setLastSelectedObject(gameObj, updateContentBox);
        Marks[UtilityFunctions.getID(gameObj)] = 1;
        selectionEdited.Raise();
        return isGroup;
    }

    public void selectObjectByID(string inValue, bool force = false) => selectObjectByID(inValue, "", force);

    public void selectObjectByID(string inValue, string updateContentBox, bool force = false)
    {
        if (XMLFunctions.Required.Find(inValue) is { } obj) selectObject(SystemLoader.Required.CopyInUse(obj), updateContentBox, force);
        else Log.Message("Game Object not found");
    }

    public void deselectObject(SceneObject obj, bool force = false) => deselectObject(obj, ignoreChildren: false, force);

    public void deselectObject(SceneObject obj, bool ignoreChildren, bool force)
    {
        Remove(obj, ignoreChildren, force);
        Marks[UtilityFunctions.getID(obj)] = 0;
        DescribeWhatIsLeft();
        selectionEdited.Raise();
    }

    public void deselectObjectByID(string inValue, bool force = false)
    {
        if (XMLFunctions.Required.Find(inValue) is not { } obj) return;
        if (Remove(obj, ignoreChildren: false, force)) DescribeWhatIsLeft();
        selectionEdited.Raise();
    }

    public void deselectAll(string inValue = "", bool force = false)
    {
        foreach (var obj in selected) Looks.DeselectObject(obj, force);
        selected.Clear();
        listed.Clear();
        setLastSelectedObject(null, inValue);
        selectionEdited.Raise();
    }

    /// <summary>Puts back an earlier selection at once, entry for entry: a group brings no members of its own accord.</summary>
    public void Restore(IEnumerable<SceneObject> entries, SceneObject? last)
    {
        deselectAll(DoNotUpdateContentBox, force: true);
        foreach (var entry in entries)
        {
            Append(entry);
            Looks.SelectObject(entry, force: true);
        }
        LastSelectedObject = last;
        selectionEdited.Raise();
    }

    /// <summary>A structure of the other sex is refused: it is selected along with its twin, but cannot be seen.</summary>
    public void setLastSelectedObject(SceneObject? obj, string inValue)
    {
        if (obj == LastSelectedObject || (obj != null && !IsOfCurrentSex(obj))) return;
        LastSelectedObject = obj;
        if (inValue != DoNotUpdateContentBox) selectionChanged.Raise();
    }

    public bool isSelected(SceneObject obj) => obj.HasRenderer() ? Looks.IsSelected(obj) : listed.Contains(obj);

    /// <summary>Selects a group as the thing to describe, or deselects it when it already is selected, and then answers true.</summary>
    public bool selectParent(SceneObject obj)
    {
        if (listed.Contains(obj) && !CameraFunctions.Required.animating)
        {
            deselectObject(obj);
            return true;
        }
        if (!MultiSelect) StartOver(DoNotUpdateContentBox);
        addChildrenToHash(obj);
        selectObject(obj);
        setLastSelectedObject(obj, "");
        return false;
    }

    public void highlightChildren(SceneObject obj, bool force = false)
    {
        HighlightMembers(obj, force);
        selectionEdited.Raise();
    }

    /// <summary>Takes the highlight off all below a group. The list is the caller's to mend.</summary>
    public void deselectChildren(SceneObject obj, bool force = false)
    {
        foreach (var member in obj.SelfAndDescendants().Skip(1))
        {
            Looks.DeselectObject(member, force);
            Marks[UtilityFunctions.getID(member)] = 0;
        }
    }

    public void addChildrenToHash(SceneObject obj)
    {
        foreach (var member in obj.SelfAndDescendants().Skip(1)) Marks[UtilityFunctions.getID(member)] = 1;
    }

    public void resetLayer(SceneObject obj)
    {
        bool Tagged(string tag) =>
            obj.Name.Contains(tag, StringComparison.OrdinalIgnoreCase) && !ContentModes.Has(ModeTraits.IgnoresSex);
        obj.Layer = Tagged("#female") ? BodyLayers.Female : Tagged("#male") ? BodyLayers.Male : BodyLayers.Default;
    }

    public void setLayerToSelected(SceneObject obj)
    {
        if (IsOfCurrentSex(obj)) obj.Layer = BodyLayers.Selected;
    }

    /// <summary>The selection in an order that, selected one by one, ends with the same last selected object.</summary>
    public IEnumerable<SceneObject> SelectionOrder() =>
        LastSelectedObject is { } last ? selected.Where(obj => obj != last).Append(last) : selected;

    public string AddSelectionOrderToTimeline(string timeline) => LastSelectedObject == null
        ? timeline
        : timeline + string.Concat(SelectionOrder().Select(obj => $"{{0||select|~{UtilityFunctions.getID(obj)}}}"));

    private static bool IsOfCurrentSex(SceneObject obj) => obj.Layer == BodyLayers.Default || obj.Layer == GenderController.Required.Layer;

    private bool IsListedWithGroup(SceneObject obj)
    {
        for (var group = obj.Parent; group != null; group = group.Parent)
            if (listed.Contains(group)) return true;
        return false;
    }

    private void Append(SceneObject obj)
    {
        if (listed.Add(obj)) selected.Add(obj);
    }

    private void Highlight(SceneObject obj, bool force)
    {
        if (obj.HasRenderer()) Looks.SelectObject(obj, force);
        else HighlightMembers(obj, force);
    }

    private void HighlightMembers(SceneObject group, bool force)
    {
        foreach (var member in group.Children.Select(SystemLoader.Required.CopyInUse))
        {
            Highlight(member, force);
            Append(member);
        }
    }

    /// <summary>Answers whether the list has become shorter.</summary>
    private bool Remove(SceneObject obj, bool ignoreChildren, bool force)
    {
        bool Covered(SceneObject? entry) => entry != null && (entry == obj || (!ignoreChildren && entry.IsWithin(obj)));

        // Selecting may have put the copy in another system in a structure's place.
        var leaving = selected.FindAll(entry => Covered(entry) || Covered(SystemLoader.Required.DuplicateOf(entry)));
        Looks.DeselectObject(obj, force);
        if (!ignoreChildren) deselectChildren(obj);
        foreach (var entry in leaving) Looks.DeselectObject(entry, force);
        listed.ExceptWith(leaving);
        return selected.RemoveAll(entry => !listed.Contains(entry)) > 0;
    }

    private void DescribeWhatIsLeft() => setLastSelectedObject(selected.FindLast(obj => obj.HasRenderer() && IsOfCurrentSex(obj)), "");

    private void StartOver(string origin)
    {
        deselectAll(origin);
        Marks.Clear();
    }
}
