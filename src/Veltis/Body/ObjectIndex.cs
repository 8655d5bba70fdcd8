namespace Veltis.Body;

/// <summary>All that is looked up about the structures of one scene: the body, or the extra scene inside it.</summary>
public sealed class ObjectIndex(int colorsTaken = 0)
{
    private readonly Dictionary<string, SceneObject> byName = [];

    public Dictionary<string, SceneObject> ById { get; } = [];
    public Dictionary<Vector3, SceneObject> ByColor { get; } = [];

    /// <summary>The ids of the structures that are see-through even when shown.</summary>
    public HashSet<string> TransparentIds { get; } = [];

    public List<SceneObject> ExceptionGroups { get; } = [];
    public List<ExceptionList> ExceptionLists { get; } = [];

    /// <summary>What would hang in the air without the structures that hold it.</summary>
    public List<(SceneObject Fitting, SceneObject[] Holders)> Fittings { get; } = [];

    /// <summary>The number of the picking colour given last.</summary>
    public int ColorCount { get; private set; } = colorsTaken;

    /// <summary>Only this scene's objects answer, although another that is still being unloaded may carry the same names.</summary>
    public SceneObject? Named(string name) => byName.GetValueOrDefault(name);

    /// <summary>Enters a structure or a group under its id and puts it on the layer of its sex.</summary>
    public void Enter(SceneObject node)
    {
        if (node.Parent is null or { Name: Main_QX.BodyName }) return;
        if (node.Name.Contains('~')) byName[node.Name] = ById[UtilityFunctions.getID(node)] = node;
        GenderController.initializeLayer(node);
    }

    /// <summary>Makes a structure one that can be tapped. One without a renderer only uses up a colour.</summary>
    public void GiveColor(SceneObject node)
    {
        var color = PickingColor.Numbered(++ColorCount);
        node.Tag = "xmlObject";
        if (node.Get<Renderer>() is not { } renderer) return;
        renderer.PickColor = color;
        ByColor.Add(PickingColor.Quantise(color), node);
        if (renderer.Look.IsTranslucent) TransparentIds.Add(UtilityFunctions.getID(node));
        node.Tag = "secretObject";
    }

    public void Register(GroupingTables tables)
    {
        foreach (string name in tables.ExceptionGroups) addExceptionGroup(name);
        foreach (var names in tables.ExceptionLists) addExceptionList(names);
        foreach (var names in tables.Fittings)
            if (Named(names[0]) is { } fitting) Fittings.Add((fitting, [.. AllNamed(names.Skip(1))]));
    }

    /// <summary>A name that this scene does not have adds nothing.</summary>
    public void addExceptionGroup(string name) => ExceptionGroups.AddRange(AllNamed([name]));

    public void addExceptionList(IEnumerable<string> names) => ExceptionLists.Add(new(AllNamed(names)));

    public IEnumerable<SceneObject> AllNamed(IEnumerable<string> names) => names.Select(Named).OfType<SceneObject>();
}
