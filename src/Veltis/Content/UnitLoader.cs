using ContentService;

namespace Veltis.Content;

/// <summary>Takes the entries of one content type out of the unit files.</summary>
public interface IUnitEntryReader
{
    /// <summary>The item that stands for the entry in its bucket; null when the entry cannot be read.</summary>
    PemrodAsset? Read(Json entry);

    /// <summary>All units have been read again in a new language.</summary>
    void UnitsUpdated() { }
}

/// <summary>Reads the unit files at the start and after each change of language, into the registries and the units' buckets.</summary>
[MainScenePart]
public sealed class UnitLoader : Singleton<UnitLoader>
{
    private static readonly Dictionary<string, IUnitEntryReader> readers = [];

    private readonly Dictionary<string, List<ContentBucket>> m_unitToContent = [];

    static UnitLoader() => World.OnReset(readers.Clear);

    public static IReadOnlyList<string> Units { get; } =
        ["cardiovascular", "respiratory", "renal", "nervous", "gastrointestinal", "musculoskeletal"];

    /// <summary>To be called when the reader wakes; a <see cref="ContentLoader{T}"/> does so by itself.</summary>
    public static void Route(string contentTypeID, IUnitEntryReader reader) => readers[contentTypeID] = reader;

    /// <summary>In the order in which the search lists their hits.</summary>
    public static IEnumerable<IContentRegistry> Registries =>
        readers.Values.OfType<IContentRegistry>().OrderBy(registry => registry.SearchOrder);

    /// <summary>Null for a type that has no records.</summary>
    public static IContentRegistry? RegistryOf(string contentTypeID) => readers.GetValueOrDefault(contentTypeID) as IContentRegistry;

    public List<ContentBucket> GetBucketsForUnit(string unitName) => m_unitToContent.GetValueOrDefault(unitName) ?? [];

    public void LoadAllUnits(string locale, bool fromResources)
    {
        foreach (string unit in Units) LoadUnit(unit, locale, fromResources);
    }

    /// <summary>Replaces the unit's buckets. False when it had to stop; the unit then has the buckets before the fault.</summary>
    /// <param name="fromResources">False reads the copy that a download has left in the storage folder.</param>
    public bool LoadUnit(string unitName, string locale, bool fromResources)
    {
        var buckets = m_unitToContent[unitName] = [];
        return ReadBuckets(unitName, locale, fromResources, "Something went wrong when loading a unit.", (fields, items) =>
            buckets.Add(new ContentBucket("", fields["id"].TextOrNull, fields["titleLink"].TextOrNull, items)));
    }

    /// <summary>Reads the copy that a download has left. False, and the unit keeps its buckets, when that is damaged or empty.</summary>
    public bool ReloadUnit(string unitName, string locale)
    {
        var before = GetBucketsForUnit(unitName);
        if (LoadUnit(unitName, locale, fromResources: false) && GetBucketsForUnit(unitName).Count > 0) return true;
        m_unitToContent[unitName] = before;
        return false;
    }

    public void UpdateAllUnits(string locale)
    {
        foreach (string unit in Units) UpdateUnit(unit, locale, fromResources: true);
        foreach (var reader in readers.Values) reader.UnitsUpdated();
    }

    /// <summary>Brings new texts to the records and buckets that there are.</summary>
    public void UpdateUnit(string unitName, string locale, bool fromResources)
    {
        if (!m_unitToContent.TryGetValue(unitName, out var buckets))
        {
            Log.Warning($"Attempting to update a unit that does not exist - {unitName}");
            return;
        }
        var updated = new List<ContentfulContent>();
        ReadBuckets(unitName, locale, fromResources, $"Something went wrong while updating the \"{unitName}\" unit.", (fields, items) =>
        {
            updated.AddRange(items.Select(item => item.data).OfType<ContentfulContent>());
            buckets.Find(bucket => bucket.Id == fields["id"].TextOrNull)?.UpdateContent(updated);
        });
    }

    public void LanguageChangeHandler(string newLang) => UpdateAllUnits(newLang);

    protected override void Begin()
    {
        LocalizationManager.Required.onLanguageChange.Add(this, LanguageChangeHandler);
        LoadAllUnits(LocalizationManager.Required.currentLanguage, fromResources: true);
    }

    private static bool ReadBuckets(
        string unitName, string locale, bool fromResources, string warning, Action<Json, List<PemrodAsset>> take)
    {
        string file = $"units/unit_{unitName}_{locale}";
        try
        {
            foreach (var bucket in ReadFile(file, fromResources)["fields"]["content"].Items)
                take(bucket["fields"], [.. bucket["fields"]["content"].Items.Select(ReadEntry).OfType<PemrodAsset>()]);
            return true;
        }
        catch (Exception fault) when (fault is FormatException || SafeFile.IsDiskFault(fault))
        {
            ReportFault($"{warning}\n{fault.Message}\n{file}", fromResources);
            return false;
        }
    }

    /// <summary>A warning, and for a shipped file a word to the user.</summary>
    internal static void ReportFault(string text, bool fromResources)
    {
        if (fromResources) Resources.ReportFault(text);
        else Log.Warning(text);
    }

    /// <param name="file">Below the content folder, without its extension.</param>
    /// <exception cref="FormatException">It is damaged; a missing one is a fault of the disk.</exception>
    internal static Json ReadFile(string file, bool fromResources)
    {
        string? text = !fromResources ? ContentFolder.Storage.ReadText(file + ".txt")
            : Resources.Exists("Contentful/" + file) ? Resources.LoadText("Contentful/" + file)
            : null;
        return Json.Parse(text ?? throw new FileNotFoundException("There is no such file.")) is { } entry && entry["fields"].Exists
            ? entry
            : throw new FormatException("The file is damaged.");
    }

    /// <summary>Null for an entry of a type that nobody reads.</summary>
    private static PemrodAsset? ReadEntry(Json entry)
    {
        string type = entry["sys"]["contentType"]["sys"]["id"].Text;
        if (readers.TryGetValue(type, out var reader))
            return reader.Read(entry) ?? throw new FormatException($"The entry \"{entry["sys"]["id"].Text}\" cannot be read.");
        Log.Warning($"Unsupported content type. Need to implement loading for \"{type}\" content type.");
        return null;
    }
}
