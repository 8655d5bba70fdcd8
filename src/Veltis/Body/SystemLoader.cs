namespace Veltis.Body;

/// <summary>A body scene that can be asked for.</summary>
public sealed record SceneItem(string sceneName, int sceneBuildIndex);

/// <summary>Brings the body into the program when it is asked for, and ends the start-up with the first view.</summary>
[Order(WakeOrder.BodyLoader), MainScenePart]
public sealed class SystemLoader : Singleton<SystemLoader>
{
    /// <summary>Holds the place in the scene list of the body that is wanted; -1 for none.</summary>
    public const string RequestKey = "_load_content";

    /// <summary>The whole skeleton, from the front.</summary>
    public const string FirstView = "{0|0|c|0|0|0|0|0|60}{0||e|~000755}";

    private static readonly SceneItem[] sceneList = [new("full_body", 3)];

    private readonly Dictionary<SceneObject, SceneObject> duplicates = [];
    private int currentContent = -1;
    private bool tryingToDie;

    /// <summary>The body scene is on its way.</summary>
    public bool startLoad { get; private set; }

    public bool finishedLoading { get; private set; }

    /// <summary>Raised once the first view plays, directly after <see cref="finishedLoading"/> is set.</summary>
    public Signal onFinishedLoading { get; } = new();

    /// <summary>What must hold, once the body is there, before the first view plays.</summary>
    public List<Func<bool>> WaitsFor { get; } = [];

    /// <summary>Structures that stand in two systems at once: the id of each copy gives the other copy.</summary>
    public OrderedDictionary<string, SceneObject> DuplicateStructures { get; } = [];

    public List<SceneObject> ExceptionStructures => XMLFunctions.Required.Body.ExceptionGroups;
    public List<ExceptionList> ExceptionStructuresLists => XMLFunctions.Required.Body.ExceptionLists;
    public HashSet<string> transparentHash => XMLFunctions.Required.Body.TransparentIds;

    /// <summary>False from the request for a body until it is there.</summary>
    public bool isProperSceneLoaded() => currentContent < 0 || (!startLoad && XMLFunctions.Required.doneLoading);

    /// <summary>The group that changes as one with this structure, which may be the structure itself.</summary>
    public SceneObject? FindExceptionStructureForObjectID(string id) =>
        XMLFunctions.Required.Find(id) is { } obj ? ExceptionStructures.Find(group => group == obj || group == obj.Parent) : null;

    /// <summary>The structures that change together with this one, itself among them; empty for one that changes alone.</summary>
    public List<SceneObject> FindExceptionStructureListForObjectID(string id) =>
        ExceptionStructuresLists.Find(list => list.GetSceneObjectByID(id) != null)?.exceptions ?? [];

    public SceneObject? DuplicateOf(SceneObject obj) => duplicates.GetValueOrDefault(obj);

    /// <summary>
    /// The object that a command on <paramref name="obj"/> must act on: its other copy while that is on screen. A copy that is
    /// hidden but still selected also stays in use, or the structure would come back without its highlight.
    /// </summary>
    public SceneObject CopyInUse(SceneObject obj)
    {
        if (DuplicateOf(obj) is not { } other) return obj;
        var looks = BodyHighlightManager.Required;
        return looks.IsVisible(other) || (looks.IsSelected(other) && looks.IsHidden(obj) && !looks.IsSelected(obj)) ? other : obj;
    }

    /// <summary>For a program that embeds this one: takes all scenes away with the end of the next frame, and tells it so.</summary>
    public IEnumerator<Wait> prepareToDie()
    {
        if (tryingToDie) yield break;
        tryingToDie = true;
        CameraFunctions.Required.CameraStop();
        yield return Wait.NextFrame;
        yield return Wait.EndOfFrame;
        foreach (var root in World.Roots.ToArray()) root.Destroy();
        HostCalls.Posted.Raise("kelvoReadyToDie", ["placeholder"]);
    }

    protected override void Wake()
    {
        Preferences.KeepInMemory(RequestKey, BusySign.Key);
        Preferences.SetInt(RequestKey, -1);
        Scenes.Loaded.Add(this, OnSceneLoaded);
    }

    protected override void Step()
    {
        int request = Preferences.GetInt(RequestKey);
        if (request < 0 || request == currentContent || request >= sceneList.Length) return;
        currentContent = request;
        GenderController.Required.checkGender();
        startLoad = Scenes.Load(sceneList[request].sceneName) != null;
    }

    private void OnSceneLoaded(SceneLoad load)
    {
        BusySign.Hide();
        if (!sceneList.Any(item => item.sceneName == load.Name)) return;
        startLoad = false;

        var anatomy = World.Find(Main_QX.AnatomyName)!;
        var component = World.Find(Main_QX.ComponentName)
            ?? throw new InvalidOperationException($"The scene \"{load.Name}\" holds no body.");
        component.SetParent(anatomy, keepWorld: true);
        XMLFunctions.Required.xmlGen(anatomy);
        RegisterDuplicates(XMLFunctions.Required.Body);
        BodyHighlightManager.Required.AttachBACs("");
        StartTask(WaitToFinishLoading());
    }

    private void RegisterDuplicates(ObjectIndex body)
    {
        foreach (string[] names in GroupingTables.Body.DuplicatePairs)
        {
            if (body.AllNamed(names).ToArray() is not [var one, var other]) continue;
            DuplicateStructures[UtilityFunctions.getID(one)] = duplicates[one] = other;
            DuplicateStructures[UtilityFunctions.getID(other)] = duplicates[other] = one;
        }
    }

    private IEnumerator<Wait> WaitToFinishLoading()
    {
        yield return Wait.Until(() => StructureManager.doneLoading && WaitsFor.TrueForAll(isReady => isReady()));
        SystemAndRegionManager.Required.SetupObjectsBySystemAndRegion();
        GenderController.Required.ApplyMasks();
        ViewLoader.Required.executeCustomView(new CustomView("", FirstView, -1, GenderController.Male, ""));
        HistoryManager.Required.TrackHistoryFromView(FirstView);
        finishedLoading = true;
        onFinishedLoading.Raise();
    }
}
