namespace Veltis.Body;

/// <summary>Turns a structure id back into its scene object. Despite its name it reads no XML, only the scene tree.</summary>
[Order(WakeOrder.BodyTables), MainScenePart]
public sealed class XMLFunctions : Singleton<XMLFunctions>
{
    private const int ColorsBeforeMarkers = 100_000;

    private static readonly string[] NoStructures = [ARConfigurationObject.ObjectName, "Skin Outline"];

    private Renderer[]? extraRenderers;

    public ObjectIndex Body { get; private set; } = new();

    /// <summary>Empty while no extra scene is registered.</summary>
    public ObjectIndex Extra { get; private set; } = new();

    /// <summary>What can be tapped without being a structure, such as a muscle's pins. It comes and goes apart from extra scenes.</summary>
    public ObjectIndex Markers { get; private set; } = new();

    public Dictionary<string, SceneObject> objectIDHash => Body.ById;
    public Dictionary<string, SceneObject> extraObjectIDHash => Extra.ById;
    public List<SceneObject> extraExceptionObjects => Extra.ExceptionGroups;
    public List<ExceptionList> extraExceptionObjectLists => Extra.ExceptionLists;
    public HashSet<string> extraTransparentHash => Extra.TransparentIds;

    /// <summary>The body's, then the extra scene's.</summary>
    public IEnumerable<SceneObject> AllExceptionGroups => Body.ExceptionGroups.Concat(Extra.ExceptionGroups);

    public IEnumerable<ExceptionList> AllExceptionLists => Body.ExceptionLists.Concat(Extra.ExceptionLists);

    /// <summary>All members of the exception lists that an object is in, itself too.</summary>
    public IEnumerable<SceneObject> ListMatesOf(SceneObject obj) =>
        AllExceptionLists.Where(list => list.exceptions.Contains(obj)).SelectMany(list => list.exceptions);

    /// <summary>The body has been indexed.</summary>
    public bool doneLoading { get; private set; }

    /// <summary>Null while no extra scene is registered.</summary>
    public Renderer[]? getExtraRenderers() => extraRenderers;

    public void setExtraRenderers(Renderer[]? renderers) => extraRenderers = renderers;

    /// <summary>The extra scene's object of that id, else the body's.</summary>
    public SceneObject? Find(string id) => Extra.ById.GetValueOrDefault(id) ?? Body.ById.GetValueOrDefault(id);

    /// <summary>As <see cref="Find"/>, but a plain id also finds its copy in the dental scene.</summary>
    public SceneObject? GetSceneObjectFromHash(string id) => Find(id) ?? Find(guiMenu.Required.RetrieveSpecialID(id));

    /// <summary>As <see cref="GetSceneObjectFromHash"/>, for ids that should exist: it says in the log when one does not.</summary>
    public SceneObject? FindOrComplain(string id)
    {
        if (Find(id) is { } found) return found;
        Log.Message($"Game Object {id} not found");
        id = guiMenu.Required.RetrieveSpecialID(id);
        if (Find(id) is { } dental) return dental;
        Log.Error($"We are referencing an Object ID that no longer exists: {id}");
        return null;
    }

    /// <summary>Indexes and colours the body.</summary>
    public void xmlGen(SceneObject root)
    {
        Body = new();
        var renderers = new List<Renderer>();
        buildChildren(root, renderers);
        Body.Register(GroupingTables.Body);
        Main_QX.Required.AllRenderers = [.. renderers];
        doneLoading = true;
    }

    /// <summary>Indexes and colours an extra scene whose root already hangs in the body. It replaces the one before.</summary>
    public void addExtraObjectData(SceneObject root)
    {
        Extra = new(Body.ColorCount);
        extraBuildChildren(root);
        Extra.Register(GroupingTables.Extra);
        setExtraRenderers([.. root.GetAllInChildren<Renderer>()]);
    }

    public void destroyExtraObjects() => (Extra, extraRenderers) = (new(), null);

    /// <summary>They replace the ones before.</summary>
    public void SetMarkers(IEnumerable<SceneObject> markers)
    {
        Markers = new(ColorsBeforeMarkers);
        foreach (var marker in markers) Markers.GiveColor(marker);
    }

    private void buildChildren(SceneObject node, List<Renderer> renderers)
    {
        if (node == TableObject.instance?.Object || NoStructures.Contains(node.Name)) return;
        Body.Enter(node);
        if (node.Get<Renderer>() is { } renderer) renderers.Add(renderer);
        if (node.Children.Count == 0) Body.GiveColor(node);
        foreach (var child in node.Children) buildChildren(child, renderers);
    }

    private void extraBuildChildren(SceneObject node)
    {
        Extra.Enter(node);
        // Here, unlike in the body, a parent with a mesh of its own can be tapped too.
        if (node.Children.Count == 0 || node.HasRenderer()) Extra.GiveColor(node);
        foreach (var child in node.Children.Where(child => child.Layer != BodyLayers.Scenery)) extraBuildChildren(child);
    }
}
