namespace Veltis.Menu;

/// <summary>
/// The search over all that ships. Kinds with a registry of records are asked by themselves; the others file their words and their
/// structures here, anew in every language.
/// </summary>
public sealed class AppSearchManager
{
    /// <summary>A shorter query is looked for only where a word begins, or "ear" would find every view of the heart.</summary>
    private const int LeastLettersInsideWord = 4;

    private const int MostStructures = 200, MostDetails = 40;

    private const AnatomySearchPriority AnyLatin =
        AnatomySearchPriority.LatinSomewhere | AnatomySearchPriority.LatinBeginning | AnatomySearchPriority.LatinMatching;

    /// <summary>So many structures stand before the details that merely hold the query in their names.</summary>
    private const int LeadingStructures = 6;

    private static AppSearchManager? instance;

    private readonly Dictionary<string, List<PemrodAsset>> appSearchWords = [], appSearchIDs = [];
    private readonly Dictionary<(string? Type, string? ID), string> names = [];
    private string lastLanguage = "";

    static AppSearchManager() => World.OnReset(() => instance = null);

    /// <summary>Each answers a query with details of structures, such as the landmarks of bones, which are listed among them.</summary>
    public List<Func<string, IEnumerable<PemrodAsset>>> StructureSources { get; } = [];

    public static AppSearchManager Instance() => instance ??= new();

    /// <summary>The first word of an item is taken for its name, which counts for more than the others.</summary>
    public void AddWord(string word, string type, string system, string id)
    {
        ForgetOtherLanguage();
        string loose = SearchFolding.Loosen(word);
        names.TryAdd((type, id), loose);
        Add(appSearchWords, loose, type, system, id);
    }

    /// <summary>The item is also found by the name of this structure.</summary>
    public void AddID(string objectID, string type, string system, string id) => Add(appSearchIDs, objectID, type, system, id);

    /// <summary>Files an entry under its words, and under its structures, which are the same in every language.</summary>
    public void AddEntry(FindableJSONFields entry, string type, string system, string id, bool withStructures)
    {
        foreach (string word in entry.SearchWords) AddWord(word, type, system, id);
        foreach (string entryID in withStructures ? entry.getAssociatedStructureContentfulEntryIDs() : [])
        {
            if (StructureManager.getStructureJSONByEntryID(entryID) is { } structure) AddID(structure.fields.objectId, type, system, id);
        }
    }

    /// <summary>The hits by group. Records keep the order of their registries; one of neither category is left out.</summary>
    public OrderedDictionary<AssetContainerType, List<PemrodAsset>> PerformSearch(string searchVal)
    {
        string query = searchVal.Trim().ToLowerInvariant();
        List<PemrodAsset> records = [.. UnitLoader.Registries.SelectMany(registry => registry.Search(query))];
        var structures = AnatomySearch.Instance.IsInitialized() ? SearchStructures(query) : [];
        return new()
        {
            [AssetContainerType.Physiology] = records.FindAll(hit => hit.data?.Category == "physiology"),
            [AssetContainerType.Pathology] = records.FindAll(hit => hit.data?.Category == "pathology"),
            [AssetContainerType.Views] = SearchFiled(query, structures).FindAll(hit => !records.Exists(found => found.data?.Id == hit.id)),
            [AssetContainerType.Structures] = WithDetails([.. structures.Take(MostStructures).Select(HitOf)], query),
        };
    }

    /// <summary>
    /// In the body and in every close-up. Among equally good hits the body's come first, then those of the healthy organs, which
    /// have icons of their own. A close-up does not repeat a name.
    /// </summary>
    private static List<AnatomySearchResult> SearchStructures(string query)
    {
        string folded = AnatomySearch.ModifySearchTerm(query, isExtraSearchTerm: false)!;
        var listed = new HashSet<string>();
        return [.. AnatomySearch.Instance.PerformSearch(query, null, out _, fromContentSearch: true)
            .Where(hit => hit.uniqueToGender || !hit.IsOfOtherSex)
            .OrderByDescending(hit => hit.Match(folded).Score & ~AnyLatin)
            .ThenBy(hit => hit.scene == "" ? 0 : SystemIcons.ForScene(hit.scene) != null ? 1 : 2)
            .Where(hit => listed.Add(hit.name) || hit.scene == "")];
    }

    private List<PemrodAsset> WithDetails(List<PemrodAsset> structures, string query)
    {
        var details = StructureSources.SelectMany(source => source(query)).OrderByDescending(hit => hit.priority).Take(MostDetails)
            .ToLookup(hit => hit.priority.HasFlag(AppSearchPriority.AssetNameMatching));
        return [.. details[true], .. structures.Take(LeadingStructures), .. details[false], .. structures.Skip(LeadingStructures)];
    }

    private static PemrodAsset HitOf(AnatomySearchResult structure) => new()
    {
        type = structure.scene == "" ? StructureContent.Type : SensesStructureContent.Type,
        system = structure.scene == "" ? string.Join('|', structure.systems) : structure.scene,
        id = structure.id,
    };

    private static void Add(Dictionary<string, List<PemrodAsset>> table, string key, string type, string system, string id)
    {
        table.TryAdd(key, []);
        if (!table[key].Exists(hit => hit.type == type && hit.id == id)) table[key].Add(new() { type = type, system = system, id = id });
    }

    private static AppSearchPriority Match(string word, string query, bool isName)
    {
        if (word == query) return isName ? AppSearchPriority.AssetNameMatching : AppSearchPriority.WordMatching;
        int first = word.IndexOf(query, StringComparison.Ordinal);
        for (int at = first; at >= 0; at = word.IndexOf(query, at + 1, StringComparison.Ordinal))
        {
            if (at == 0 || !char.IsLetter(word[at - 1]))
                return isName ? AppSearchPriority.AssetNameBeginning : AppSearchPriority.WordBeginning;
        }
        bool mayLieInside = query.Length >= LeastLettersInsideWord || LocalizationManager.Required.UsingAsianLanguage();
        if (first < 0 || !mayLieInside) return AppSearchPriority.None;
        return isName ? AppSearchPriority.AssetNameSomewhere : AppSearchPriority.WordSomewhere;
    }

    private void ForgetOtherLanguage()
    {
        if (lastLanguage == LocalizationManager.Required.getLanguage()) return;
        lastLanguage = LocalizationManager.Required.getLanguage();
        appSearchWords.Clear();
        names.Clear();
    }

    /// <summary>What is found by its words, the best first, and then what shows a structure that has the query for its name.</summary>
    private List<PemrodAsset> SearchFiled(string query, List<AnatomySearchResult> structures)
    {
        ForgetOtherLanguage();
        string loose = SearchFolding.Loosen(query), folded = AnatomySearch.ModifySearchTerm(query, isExtraSearchTerm: false) ?? query;
        if (loose == "") return [];
        var byWord =
            from entry in appSearchWords
            where entry.Key.Contains(loose)
            from hit in entry.Value
            let priority = Match(entry.Key, loose, isName: names[(hit.type, hit.id)] == entry.Key)
            where priority != AppSearchPriority.None
            orderby priority descending
            select hit;
        var byStructure = structures.TakeWhile(structure => structure.Match(folded).Score.HasFlag(AnatomySearchPriority.NameMatching))
            .SelectMany(structure => appSearchIDs.GetValueOrDefault(structure.id) ?? []);
        return [.. byWord.Concat(byStructure).DistinctBy(hit => (hit.type, hit.id))];
    }
}

/// <summary>Alphabetical order as the user's culture has it, for lists of search words.</summary>
public sealed class StringSortComparerEditor : IComparer<string>
{
    public int Compare(string? x, string? y) => StringComparer.CurrentCulture.Compare(x, y);
}

/// <summary>The same for words that come with the places at which they stand.</summary>
public sealed class WordSortComparerEditor : IComparer<(string Word, List<(int, int)> Places)>
{
    public int Compare((string Word, List<(int, int)> Places) x, (string Word, List<(int, int)> Places) y) =>
        StringComparer.CurrentCulture.Compare(x.Word, y.Word);
}
