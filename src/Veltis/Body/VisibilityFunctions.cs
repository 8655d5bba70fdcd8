using static Veltis.Selection.BodyAppearanceAlphaState;

namespace Veltis.Body;

/// <summary>
/// Shows, hides and fades by structure id. A request widens to all that must change with the structure: its exception group,
/// its exception list, its copy in another system and its twins in the other sex. With <c>force</c> the change is not eased.
/// </summary>
[Order(WakeOrder.BodyTables), MainScenePart]
public sealed partial class VisibilityFunctions : Singleton<VisibilityFunctions>
{
    /// <summary>Tells <see cref="hideAllSystems"/> to leave the extra scene as it is.</summary>
    public const string KeepExtraScene = "xsection_exception";

    // An id may say in front where the request comes from.
    private static readonly string[] ShowPrefixes = ["reverseKelvo|", "kelvo|", "search|", "system|"];
    private static readonly string[] HidePrefixes = ["reverseKelvo|", "kelvo|"];
    private static readonly string[] FadePrefixes = ["kelvo|"];

    private bool foundSystem;

    /// <summary>The roots of the eleven systems, the skin first; empty before <see cref="establishSystemsArray"/>.</summary>
    public SceneObject[] systemsArray { get; private set; } = [];

    /// <summary>What was shown by id since the current script was loaded.</summary>
    public Dictionary<string, SceneObject> addedObjects { get; set; } = [];

    private static XMLFunctions Index => XMLFunctions.Required;
    private static BodyHighlightManager Looks => BodyHighlightManager.Required;

    public void showObjectByID(string id, bool force = false, bool fromOtherGender = false)
    {
        id = WithoutPrefix(id, ShowPrefixes);
        Change(id, Index.FindOrComplain(id), Shown, force, fromOtherGender);
    }

    public void hideObjectByID(string id, bool force = false, bool fromOtherGender = false)
    {
        id = WithoutPrefix(id, HidePrefixes);
        var obj = Index.Find(id);
        if (obj == null) Log.Message($"Game Object {id} not found");
        else LogHiddenListMates(Widened(obj).Last());
        Change(id, obj, Hidden, force, fromOtherGender);
    }

    public void transparentObjectByID(string id, bool force = false, bool fromOtherGender = false)
    {
        id = WithoutPrefix(id, FadePrefixes);
        Change(id, Index.Find(id), Faded, force, fromOtherGender);
    }

    public void showChildren(SceneObject group, bool force = false) => ChangeChildren(group, Shown, force);

    public void hideChildren(SceneObject group, bool force = false) => ChangeChildren(group, Hidden, force);

    public void transparentChildren(SceneObject group, bool force = false) => ChangeChildren(group, Faded, force);

    public void hideOthersByID(string id, bool force = false)
    {
        foreach (var renderer in Main_QX.Required.AllRenderers) Looks.HideObject(renderer.Object, force);
        showObjectByID(id, force);
    }

    public void hideAllSystems(string? val = "")
    {
        establishSystemsArray();
        foreach (var system in systemsArray) hideChildren(system, force: true);
        if (val is not (null or KeepExtraScene) && SceneParent.instance is { } extra) hideChildren(extra.Object, force: true);
    }

    /// <summary>Takes "id|level|level" and moves that group one step on in its cycle of looks. It does so once, and never again.</summary>
    public void getVisibilityCallback(string text)
    {
        if (foundSystem || text.Split('|') is not [var id, var from, var to] || from == to || Index.Find(id) is not { Children.Count: > 0 })
            return;
        foundSystem = true;
        if ((from, to) is ("0", "2") or ("2", _)) transparentObjectByID(id);
        else if (to == "2") hideObjectByID(id);
        else showObjectByID(id);
    }

    public void establishSystemsArray()
    {
        if (!systemsArray.FirstOrDefault().Alive()) systemsArray = [.. Index.Body.AllNamed(GroupingTables.Body.SystemRoots)];
    }

    /// <summary>Shown or faded; for a group, all of it.</summary>
    public bool IsObjectVisible(SceneObject obj) => obj.HasRenderer() ? Looks.IsVisible(obj) : IsFullParentVisible(obj);

    /// <summary>Nothing below the object is hidden.</summary>
    public bool IsFullParentVisible(SceneObject obj) => obj.Children.All(IsObjectVisible);

    /// <summary>Changes one structure or group and its twins at once, and none of their companions.</summary>
    public void SetExactly(SceneObject obj, BodyAppearanceAlphaState state)
    {
        foreach (var target in WithTwins(obj)) ChangeWhole(target, state, force: true);
    }

    /// <summary>
    /// After the user has hidden these, or shown them again: what only they held goes and comes with them. Returns its ids with theirs.
    /// </summary>
    public string WithFittings(string ids, bool hides)
    {
        SceneObject[] changed = [.. ids.Split('|').Select(Index.Find).OfType<SceneObject>().SelectMany(Reach)];
        foreach (var (fitting, holders) in Index.Body.Fittings)
        {
            if (IsObjectVisible(fitting) != hides || hides && holders.Any(IsObjectVisible)) continue;
            if (!holders.Any(holder => changed.Any(obj => holder == obj || holder.IsWithin(obj)))) continue;
            if (!hides && !Index.Body.Fittings.TrueForAll(other => other.Fitting != fitting || other.Holders.Any(IsObjectVisible))) continue;
            string id = UtilityFunctions.getID(fitting);
            Change(id, fitting, hides ? Hidden : Shown, force: false, fromOtherGender: false);
            ids += "|" + id;
        }
        return ids;
    }

    /// <summary>All that a request for this object changes.</summary>
    public static IEnumerable<SceneObject> Reach(SceneObject obj) => WithTwins(obj).SelectMany(Widened);

    private static IEnumerable<SceneObject> WithTwins(SceneObject obj) =>
        GenderController.TwinsOf(UtilityFunctions.getID(obj)).Select(Index.Find).OfType<SceneObject>().Prepend(obj);

    private static string WithoutPrefix(string id, string[] prefixes) =>
        prefixes.Aggregate(id, (rest, prefix) => rest.StartsWith(prefix, StringComparison.Ordinal) ? rest[prefix.Length..] : rest);

    private static void LogHiddenListMates(SceneObject obj)
    {
        var mates = Index.extraExceptionObjectLists.Where(list => list.exceptions.Contains(obj)).SelectMany(list => list.exceptions);
        foreach (var _ in mates.Where(mate => mate.HasRenderer())) Log.Message("HIDING: " + obj.Name);
    }

    private static void ChangeChildren(SceneObject group, BodyAppearanceAlphaState state, bool force)
    {
        foreach (var child in group.Children)
        {
            if (child.Layer != BodyLayers.Scenery || state == Faded) ChangeWhole(SystemLoader.Required.CopyInUse(child), state, force);
        }
    }

    private static void ChangeWhole(SceneObject obj, BodyAppearanceAlphaState state, bool force)
    {
        if (obj.HasRenderer()) Looks.SetAlphaState(obj, state, force);
        else ChangeChildren(obj, state, force);
    }

    /// <summary>The objects that a request for this one acts on.</summary>
    private static IEnumerable<SceneObject> Widened(SceneObject obj)
    {
        obj = SystemLoader.Required.CopyInUse(obj);
        foreach (var group in Index.AllExceptionGroups)
        {
            if (obj.Parent == group) obj = group;
        }
        return Index.ListMatesOf(obj).Append(obj);
    }

    private void Change(string id, SceneObject? obj, BodyAppearanceAlphaState state, bool force, bool fromOtherGender)
    {
        if (obj == null) return;
        foreach (var target in Widened(obj))
        {
            ChangeWhole(target, state, force);
            if (state == Shown) addedObjects.TryAdd(UtilityFunctions.getID(target), target);
        }
        if (fromOtherGender) return;
        foreach (string twin in GenderController.TwinsOf(id)) Change(twin, Index.Find(twin), state, force, fromOtherGender: true);
    }
}
