/*
 * Holds the structure records of one language in memory and finds them by structure id or by entry
 * id. Initialize hooks the language events and starts the first load; each load empties both maps,
 * waits for the localization, fills the maps and then raises onLoaded. Until then lookups find
 * nothing, which doneLoading lets a caller tell from a missing record. Queries about views and
 * landmarks convert ids from an extra scene first, while the name queries take the id as it is.
 */
namespace Veltis.Body;

/// <summary>The structure records of the current language. Asking for one that is not there is a warning and gives null.</summary>
public static class StructureManager
{
    private const string FilePath = "Contentful/structures/structures_";

    private static readonly Dictionary<string, StructureJSON> structures = [];
    /// <summary>
    /// Filled and cleared together with structures, so each object id in here is also a key there;
    /// getStructureJSONByEntryID indexes without a check on that ground.
    /// </summary>
    private static readonly Dictionary<string, string> entryIDToObjectID = [];

    /// <summary>
    /// A reset drops the listeners as well as the records; a reload keeps them, since LoadData
    /// calls Clear alone.
    /// </summary>
    static StructureManager() => World.OnReset(() =>
    {
        Clear();
        onLoaded.Clear();
    });

    /// <summary>By structure id, in the file's order. For asking without a warning.</summary>
    public static IReadOnlyDictionary<string, StructureJSON> structureList => structures;

    public static bool doneLoading { get; private set; }

    /// <summary>Raised whenever a file has been read; with true when the reason was a change of language.</summary>
    public static Signal<bool> onLoaded { get; } = new();

    public static void Initialize()
    {
        var (host, texts) = (UniversalAppMaster.Required, LocalizationManager.Required);
        // Only the flag drops here; the old records stay readable until LoadData clears them.
        texts.languageChanging.Add(host, _ => doneLoading = false);
        texts.languageChangeEvent.Add(host, LanguageChange);
        host.StartTask(LoadData(languageChange: false));
    }

    public static void LanguageChange() => UniversalAppMaster.Required.StartTask(LoadData(languageChange: true));

    /// <summary>
    /// Keeps what stands before the first '#': "Rib#2" gives "Rib", and a name without the sign
    /// comes back whole.
    /// </summary>
    public static string? GetStructureName(string objectID) => Find(objectID, "GetStructureName - ")?.fields.name.Split('#')[0];

    public static string? GetStructureLatinName(string objectID) => Find(objectID, "GetStructureLatinName - ")?.fields.latinName;

    /// <summary>With <paramref name="convertFirst"/> the id may be that of a copy in the loaded extra scene.</summary>
    public static StructureJSON? getStructureJSONByObjectID(string objectID, bool convertFirst = false) =>
        Find(convertFirst ? guiMenu.Required.ConvertSpecialIDToNormal(objectID) : objectID);

    public static StructureJSON? getStructureJSONByEntryID(string entryID)
    {
        if (entryIDToObjectID.TryGetValue(entryID, out string? objectID)) return structures[objectID];
        Log.Warning($"No Contentful Structure found with Entry ID: {entryID}");
        return null;
    }

    public static SceneObject? getStructureSceneObject(string entryID) =>
        getStructureJSONByEntryID(entryID) is { } record ? XMLFunctions.Required.GetSceneObjectFromHash(record.fields.objectId) : null;

    public static List<string> GetAllStructureIDs() => [.. structures.Keys];

    /// <summary>
    /// For an unknown id the length is null, and null &gt; 0 is false, so the answer is no.
    /// </summary>
    public static bool DoesStructureHaveRelatedViews(string objectID) => FieldsOf(objectID)?.relatedContent.Length > 0;

    public static bool DoesStructureHaveRelatedViews(SceneObject obj) => DoesStructureHaveRelatedViews(UtilityFunctions.getID(obj));

    /// <summary>The entry ids of its related quickviews.</summary>
    public static List<string> GetStructuresRelatedViews(string objectID) =>
        ContentfulReferenceLinkJSON.EntryIds(FieldsOf(objectID)?.relatedContent ?? []);

    public static List<string> GetStructuresRelatedViews(SceneObject obj) => GetStructuresRelatedViews(UtilityFunctions.getID(obj));

    public static bool DoesStructureHaveMuscleDetails(string objectID) => IsSet(FieldsOf(objectID)?.muscleDetailsView);

    public static bool DoesStructureHaveGenericLandmark(string objectID) => IsSet(FieldsOf(objectID)?.genericLandmark);

    /// <summary>
    /// A link that is absent and one with an empty id both count as not set.
    /// </summary>
    private static bool IsSet(ContentfulReferenceLinkJSON? link) => !string.IsNullOrEmpty(link?.getLinkEntryID());

    private static StructureJSONFields? FieldsOf(string objectID) => getStructureJSONByObjectID(objectID, convertFirst: true)?.fields;

    private static StructureJSON? Find(string objectID, string asker = "")
    {
        if (structures.TryGetValue(objectID, out var record)) return record;
        Log.Warning($"{asker}No structure found with Object ID: {objectID}");
        return null;
    }

    private static IEnumerator<Wait> LoadData(bool languageChange)
    {
        // Emptied before the wait, so that no record of the former language is served meanwhile or
        // survives where the new file lacks it.
        Clear();
        var texts = LocalizationManager.Required;
        yield return Wait.Until(texts.Initialized);
        foreach (var record in new StructureListJSON(Resources.LoadJson(FilePath + texts.getLanguage()) ?? Json.None).structures)
        {
            // A later record with the same object id replaces the earlier one, and the entry ids
            // of both then lead to it.
            structures[record.fields.objectId] = record;
            if (record.getContentfulEntryID() is { } entryID) entryIDToObjectID[entryID] = record.fields.objectId;
        }
        // Set before the signal, so that a listener already sees the load as done.
        doneLoading = true;
        onLoaded.Raise(languageChange);
    }

    private static void Clear()
    {
        doneLoading = false;
        structures.Clear();
        entryIDToObjectID.Clear();
    }
}
