using static Veltis.Body.UtilityFunctions;

namespace Veltis.Selection;

/// <summary>Reveals what lies close to a structure, a level at a time, so that a structure opened by itself has its setting.</summary>
public static class RadiusBlaster
{
    public const float defaultRadiusBlastVal = 0.15f;

    private const string SkinSystem = "001540", SkeletalSystem = "000755";

    private static Tables? tables;
    private static int radiusBlastIndex;
    private static bool alreadyFirstClickedParent, alreadyFirstClickedAutoOn;

    static RadiusBlaster() => World.OnReset(() =>
    {
        tables = null;
        ResetRadiusBlast();
    });

    /// <summary>The levels of each group, by its id; a level is the ids of the groups that it draws on.</summary>
    public static ILookup<string, string[]> radiusBlastDict => Table.Levels;

    /// <summary>The structures whose neighbours are shown outright, by id.</summary>
    public static IReadOnlyDictionary<string, string[]> radiusBlastAutoOnDict => Table.AutoOn;

    private static Tables Table => tables ??= InitRadiusBlastDictionary();

    private static BodyHighlightManager Looks => BodyHighlightManager.Required;

    /// <summary>The next blast starts from the first level again.</summary>
    public static void ResetRadiusBlast() => (radiusBlastIndex, alreadyFirstClickedParent, alreadyFirstClickedAutoOn) = (0, false, false);

    /// <summary>It is so large that it is opened without anything around it.</summary>
    public static bool ParentSearchException(string id) => Table.SearchExceptions.Contains(id);

    /// <summary>Whether both are links of a chain such as the spine, in which a faded one would look like a gap.</summary>
    public static bool AreLinked(SceneObject one, SceneObject other) => IsHard(one.Get<Renderer>()) && IsHard(other.Get<Renderer>())
        && Lineage(one).Any(group => Table.Chains.Contains(getID(group)) && other.IsWithin(group));

    /// <summary>For a selection that is opened by itself. The rest of its group does not say where it lies, unless it is of bone.</summary>
    public static void RevealSetting()
    {
        RadiusBlast(skipHistory: true);
        if (alreadyFirstClickedParent && getID(findSystem(SelectionFunctions.Required.LastSelectedObject)) != SkeletalSystem)
            RadiusBlast(skipHistory: true);
        if (SelectionFunctions.Required.LastSelectedObject is not { } selected) return;
        RevealTrunks(selected);
        RevealSkeleton(selected);
    }

    /// <summary>Around the selection; answers the ids that were revealed, joined by "|".</summary>
    public static string RadiusBlast(bool skipHistory) =>
        (SelectionFunctions.Required.LastSelectedObject ?? SelectionFunctions.Required.SelectedObjects.LastOrDefault()) is { } selected
            ? RadiusBlastOnObject(selected, skipHistory)
            : "";

    public static string RadiusBlastOnObject(SceneObject obj, bool skipHistory)
    {
        if (Reveal(obj) is not { } ids) return "";
        string revealed = string.Join('|', ids);
        if (!skipHistory) HistoryManager.Required.RecordEvent(toShow: revealed);
        return revealed;
    }

    public static bool HasRadiusBlastAvailable(SceneObject? obj)
    {
        if (obj == null) return false;
        if (HiddenNeighbours(obj).Any()) return true;
        if (GroupOf(obj) is not { } group) return false;

        var centre = VisibilityFunctions.BoundsOf(obj).Center;
        return IsToBeCompleted(group) || radiusBlastDict[getID(group)].SelectMany(LeavesOf)
            .Any(leaf => !Looks.IsVisible(leaf) && FitsTheSexOf(obj, leaf) && IsWithinReach(leaf, centre));
    }

    /// <summary>Null for a structure that no table knows.</summary>
    private static List<string>? Reveal(SceneObject obj)
    {
        // Showing one may bring others along, so each is asked when its turn comes.
        List<string> neighbours = [.. HiddenNeighbours(obj).Select(Show)];
        alreadyFirstClickedAutoOn |= radiusBlastAutoOnDict.ContainsKey(getID(obj));
        if (neighbours.Count > 0) return neighbours;
        if (GroupOf(obj) is not { } group) return null;
        if (!IsToBeCompleted(group)) return RevealLevels(obj, [.. radiusBlastDict[getID(group)]]);

        alreadyFirstClickedParent = true;
        return [Show(group)];
    }

    /// <summary>Goes on until something that it revealed can be seen in this sex.</summary>
    private static List<string> RevealLevels(SceneObject obj, string[][] levels)
    {
        var centre = VisibilityFunctions.BoundsOf(obj).Center;
        IEnumerable<SceneObject> Candidates(string[] level) =>
            Main_QX.Required.AllRenderers.Select(renderer => renderer.Object).Where(leaf =>
            Looks.AlphaState(leaf) is BodyAppearanceAlphaState.Hidden or BodyAppearanceAlphaState.Faded
            && Lineage(leaf).Any(group => level.Contains(getID(group))) && !IsSkin(leaf) && IsWithinReach(leaf, centre));

        List<string> revealed = [];
        int firstLevel = -1;
        for (bool isSeen = false; radiusBlastIndex < levels.Length; radiusBlastIndex++)
        {
            if (isSeen && Candidates(levels[radiusBlastIndex]).Any())
            {
                radiusBlastIndex = firstLevel + 1;
                break;
            }
            foreach (var leaf in Candidates(levels[radiusBlastIndex]))
            {
                isSeen |= FitsTheSexOf(obj, leaf);
                if (firstLevel < 0) firstLevel = radiusBlastIndex;
                revealed.AddRange(ShowWithItsWhole(leaf));
            }
        }
        return revealed;
    }

    /// <summary>
    /// A newcomer knows the skeleton. It would say nothing of where a part of the skin lies, and its ligaments would only cover joints.
    /// </summary>
    private static void RevealSkeleton(SceneObject obj)
    {
        if (!IsSkin(obj)) ShowExactly(LeavesOf([SkeletalSystem]).Where(leaf => leaf.Get<Renderer>()!.Look.Kind != "ligament"));
    }

    /// <summary>Vessels that are close to a structure would otherwise begin and end in the air.</summary>
    private static void RevealTrunks(SceneObject obj)
    {
        foreach (var (group, trunks) in Table.Trunks)
        {
            if (LeavesOf([group]).Any(Looks.IsVisible)) ShowExactly(LeavesOf(trunks).Where(leaf => FitsTheSexOf(obj, leaf)));
        }
    }

    private static void ShowExactly(IEnumerable<SceneObject> leaves)
    {
        foreach (var leaf in leaves.Where(leaf => !Looks.IsVisible(leaf)))
            VisibilityFunctions.Required.SetExactly(leaf, BodyAppearanceAlphaState.Shown);
    }

    private static string Show(SceneObject obj)
    {
        VisibilityFunctions.Required.showObjectByID(getID(obj));
        return getID(obj);
    }

    /// <summary>With it comes the rest of a group that would look torn, such as a spine that ends in the air.</summary>
    private static string[] ShowWithItsWhole(SceneObject leaf) =>
        Lineage(leaf).FirstOrDefault(group => Table.ParentCompletion.Contains(getID(group))) is { } whole
            ? [Show(leaf), Show(whole)]
            : [Show(leaf)];

    private static IEnumerable<SceneObject> HiddenNeighbours(SceneObject obj) => alreadyFirstClickedAutoOn
        ? []
        : LeavesOf(radiusBlastAutoOnDict.GetValueOrDefault(getID(obj), [])).Where(leaf => !Looks.IsVisible(leaf));

    private static SceneObject? GroupOf(SceneObject obj) =>
        Lineage(obj).FirstOrDefault(group => IsToBeCompleted(group) || radiusBlastDict.Contains(getID(group)));

    private static bool IsToBeCompleted(SceneObject group) =>
        !alreadyFirstClickedParent && Table.FirstClickCompletion.Contains(getID(group))
            && !VisibilityFunctions.Required.IsFullParentVisible(group);

    private static IEnumerable<SceneObject> LeavesOf(string[] ids) =>
        ids.Select(XMLFunctions.Required.objectIDHash.GetValueOrDefault).OfType<SceneObject>().SelectMany(Leaves);

    private static IEnumerable<SceneObject> Leaves(SceneObject obj) => obj.HasRenderer() ? [obj] : obj.Children.SelectMany(Leaves);

    public static bool IsSkin(SceneObject obj) => getID(findSystem(obj)) == SkinSystem;

    /// <summary>Whether it is of bone or cartilage.</summary>
    public static bool IsHard(Renderer? leaf) => leaf?.Look.Kind is "bone" or "cartilage";

    private static bool IsWithinReach(SceneObject leaf, Vector3 centre) =>
        Vector3.Distance(VisibilityFunctions.BoundsOf(leaf).ClosestPoint(centre), centre) < defaultRadiusBlastVal
        && !Lineage(leaf).Any(group => Table.Excluded.Contains(getID(group)));

    private static bool FitsTheSexOf(SceneObject obj, SceneObject leaf)
    {
        var sexes = GenderController.Required;
        string own = sexes.GetGenderOfObject(getID(obj)), other = sexes.GetGenderOfObject(getID(leaf));
        return other == "" || other == (own != "" ? own : sexes.getGender());
    }

    private static Tables InitRadiusBlastDictionary()
    {
        var rows = (Resources.LoadTable("Models/neighbours", "table", "id", "ids")?.Rows ?? []).ToLookup(row => row["table"]);
        HashSet<string> Ids(string table) => [.. rows[table].Select(row => row["id"])];
        return new(
            rows["levels"].ToLookup(row => row["id"], row => row.List("ids", ' ')),
            rows["neighbours"].ToDictionary(row => row["id"], row => row.List("ids", ' ')),
            rows["trunks"].ToDictionary(row => row["id"], row => row.List("ids", ' ')),
            Ids("first"), Ids("along"), Ids("never"), Ids("alone"), Ids("chain"));
    }

    private sealed record Tables(
        ILookup<string, string[]> Levels, Dictionary<string, string[]> AutoOn, Dictionary<string, string[]> Trunks,
        HashSet<string> FirstClickCompletion, HashSet<string> ParentCompletion, HashSet<string> Excluded, HashSet<string> SearchExceptions,
        HashSet<string> Chains);
}
