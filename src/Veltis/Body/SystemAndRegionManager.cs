namespace Veltis.Body;

/// <summary>Which structures of the body belong to each system in each region, and the switches that show and hide them together.</summary>
[MainScenePart]
public sealed class SystemAndRegionManager : Singleton<SystemAndRegionManager>
{
    public const string AllSystems = "all_systems", FullBody = "full_body";

    /// <summary>What <see cref="GetSystemStatus"/> answers.</summary>
    public const int Off = -1, PartlyOn = 0, On = 1;

    private const string Arteries = "arteries", Veins = "veins", Thorax = "thorax";

    private readonly Dictionary<(string System, string Region), List<SceneObject>> objectsBySystemAndRegion = [];
    private readonly Dictionary<string, List<string>?> systemsForObjectIDs = [], regionsForObjectIDs = [];
    private readonly HashSet<SceneObject> objectsInMultipleSystems = [];

    /// <summary>Raised after a system was turned on or off, for the buttons that show what is visible.</summary>
    public Signal onSystemSwitched { get; } = new();

    public void SetupObjectsBySystemAndRegion() => StartTask(BuildIndex());

    /// <summary>Empty for a system or region that the body does not have.</summary>
    public IReadOnlyList<SceneObject> GetObjects(string system, string region) =>
        objectsBySystemAndRegion.GetValueOrDefault((system, region)) ?? [];

    public List<string>? GetSystemsForObject(string objectID) => systemsForObjectIDs.GetValueOrDefault(objectID);

    public List<string>? GetSystemsForObject(SceneObject obj) => GetSystemsForObject(RecordIdOf(obj));

    public List<string>? GetRegionsForObject(string objectID) => regionsForObjectIDs.GetValueOrDefault(objectID);

    public List<string>? GetRegionsForObject(SceneObject obj) => GetRegionsForObject(RecordIdOf(obj));

    /// <summary>The current sex has nothing of the system in the region.</summary>
    public bool DoesRegionIgnoreSystem(string region, string system) => !GetObjects(system, region).Any(IsOfCurrentSex);

    public int GetSystemStatus(string system, string region)
    {
        bool someVisible = IsSystemOn(system, region, partiallyOn: true), noneMissing = IsSystemOn(system, region, partiallyOn: false);
        return (someVisible, noneMissing) switch { (true, true) => On, (false, false) => Off, _ => PartlyOn };
    }

    public bool IsSystemOn(string system, string region, bool partiallyOn = false) => partiallyOn
        ? GetObjects(system, region).Any(IsVisible)
        : GetObjects(system, region).All(obj => IsVisible(obj) || !IsOfCurrentSex(obj));

    /// <summary>
    /// For the moment in which the sex has changed and the view not yet: what only the new sex has, of every system that showed whole
    /// and unfaded in a region. So the organs that have no twin come with their system, but for those that the open view leaves out of it.
    /// </summary>
    public IEnumerable<string> MissingAfterChangeOfSex()
    {
        var sex = GenderController.Required;
        bool IsNew(SceneObject obj) => sex.GetGenderOfObject(UtilityFunctions.getID(obj)) == sex.getGender();
        static bool IsSolid(SceneObject obj) =>
            IsVisible(obj) && UtilityFunctions.findSystemObjectVisibility(obj) != UtilityFunctions.Faded;

        // One that is made for a single sex says nothing about the other.
        var shown = ViewLoader.Required.CurrentView is { gender: "" } view
            ? TimelineScript.Parse(view.timeline).Where(action => action.Command == TimelineCommand.EnableRender)
                .Select(action => action.StructureId).ToHashSet()
            : [];
        bool IsInView(SceneObject obj) => UtilityFunctions.Lineage(obj).Any(part => shown.Contains(UtilityFunctions.getID(part)));

        return objectsBySystemAndRegion.Values.Select(cell => cell.ToLookup(IsNew))
            .Where(cell => cell[false].Any() && cell[false].All(IsSolid))
            .SelectMany(cell => cell[false].All(IsInView) ? cell[true].Where(IsInView) : cell[true])
            .Distinct().Select(obj => UtilityFunctions.getID(obj));
    }

    public void TurnSystemOn(string system, string region)
    {
        string[] ids = [.. GetObjects(system, region).Where(IsOfCurrentSex).Select(obj => UtilityFunctions.getID(obj))];
        foreach (string id in ids) VisibilityFunctions.Required.showObjectByID(id);
        onSystemSwitched.Raise();
        HistoryManager.Required.RecordEvent("", "", "", "", string.Join('|', ids), "", false);
    }

    public void TurnSystemOff(string system, string region)
    {
        bool keepShared = ShouldSkipObjectsWithMultipleSystems(system, region);
        string[] ids = [.. GetObjects(system, region).Where(obj => !(keepShared && IsObjectInMultipleSystems(obj)))
            .Select(obj => UtilityFunctions.getID(obj))];
        foreach (string id in ids) VisibilityFunctions.Required.hideObjectByID(id);
        onSystemSwitched.Raise();
        HistoryManager.Required.RecordEvent("", "", "", "", "", string.Join('|', ids), false);
    }

    /// <summary>The heart belongs to arteries and veins alike: it stays while the other kind of vessel still shows in the thorax.</summary>
    public bool ShouldSkipObjectsWithMultipleSystems(string system, string region) =>
        region is Thorax or FullBody && system is Arteries or Veins
        && GetObjects(system == Arteries ? Veins : Arteries, Thorax).Any(obj => !IsObjectInMultipleSystems(obj) && IsVisible(obj));

    /// <summary>All that shows of the system is the heart, which the other kind of vessel keeps on screen.</summary>
    public bool ShowsOnlySharedObjects(string system, string region) =>
        ShouldSkipObjectsWithMultipleSystems(system, region) && GetObjects(system, region).Where(IsVisible).All(IsObjectInMultipleSystems);

    public bool IsObjectInMultipleSystems(SceneObject obj) => objectsInMultipleSystems.Contains(obj);

    public Sprite? GetSpriteForSystem(string system, string gender) => Sprite.Load(SystemIcons.ForSystem(system, gender));

    public Sprite? GetSpriteForScene(string scene) => SystemIcons.ForScene(scene) is { } path ? Sprite.Load(path) : null;

    private static bool IsVisible(SceneObject obj) => UtilityFunctions.findSystemObjectVisibility(obj) != UtilityFunctions.Hidden;

    private static bool IsOfCurrentSex(SceneObject obj) =>
        !GenderController.Required.IsObjectsGenderMismatchedWithCurrentGender(UtilityFunctions.getID(obj));

    // The pieces of one structure have no records of their own.
    private static string RecordIdOf(SceneObject obj) =>
        UtilityFunctions.getID(obj.Name.StartsWith('^') && obj.Parent is { Name: not Main_QX.ComponentName } whole ? whole : obj);

    private IEnumerator<Wait> BuildIndex()
    {
        yield return Wait.Until(() => StructureManager.doneLoading);
        foreach (var (id, record) in StructureManager.structureList)
        {
            var systems = systemsForObjectIDs[id] = record.GetSystems();
            var regions = regionsForObjectIDs[id] = record.GetRegions();
            if (systems == null || !XMLFunctions.Required.objectIDHash.TryGetValue(id, out var obj)) continue;
            if (obj.HasRenderer() || UtilityFunctions.HasCaratedChildren(obj)) Enter(obj, systems, [FullBody, .. regions ?? []]);
        }
    }

    private void Enter(SceneObject obj, List<string> systems, string[] regions)
    {
        if (systems.Contains(Arteries) && systems.Contains(Veins)) objectsInMultipleSystems.Add(obj);
        foreach (string system in systems)
        {
            foreach (string region in regions)
            {
                Cell(AllSystems, region).Add(obj);
                Cell(system, region).Add(obj);
            }
        }
    }

    private List<SceneObject> Cell(string system, string region) =>
        objectsBySystemAndRegion.GetValueOrDefault((system, region)) ?? (objectsBySystemAndRegion[(system, region)] = []);
}
