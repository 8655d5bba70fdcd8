namespace Veltis.Menu;

/// <summary>
/// The search over all that ships. Kinds with a registry of records are asked by themselves; the others file their words and their
/// structures here, anew in every language.
/// </summary>
public sealed class AppSearchManager
{
    private const int MostStructures = 200, MostDetails = 40;

    /// <summary>So many structures stand before the details that merely hold the query in their names.</summary>
    private const int LeadingStructures = 6;

    private static AppSearchManager? instance;

    private readonly OrderedDictionary<(string Type, string ID), FiledItem> appSearchWords = [];
    private readonly Dictionary<string, List<PemrodAsset>> appSearchIDs = [];
    private string lastLanguage = "";

    static AppSearchManager() => World.OnReset(() => instance = null);

    /// <summary>Each answers a query with details of structures, such as the landmarks of bones, which are listed among them.</summary>
    public List<Func<string, IEnumerable<PemrodAsset>>> StructureSources { get; } = [];

    public static AppSearchManager Instance() => instance ??= new();

    /// <summary>The first word of an item is taken for its name, which counts for more than the others.</summary>
    public void AddWord(string word, string type, string system, string id)
    {
        ForgetOtherLanguage();
        if (!appSearchWords.TryGetValue((type, id), out FiledItem? item))
            appSearchWords[(type, id)] = item = new(new() { type = type, system = system, id = id });
        item.Add(word);
    }

    /// <summary>The item is also found by the name of this structure.</summary>
    public void AddID(string objectID, string type, string system, string id)
    {
        appSearchIDs.TryAdd(objectID, []);
        if (!appSearchIDs[objectID].Exists(hit => hit.type == type && hit.id == id))
            appSearchIDs[objectID].Add(new() { type = type, system = system, id = id });
    }

    /// <summary>Files an entry under its words, and under its structures, which are the same in every language.</summary>
    public void AddEntry(FindableJSONFields entry, string type, string system, string id, bool withStructures)
    {
        foreach (string word in entry.SearchWords) AddWord(word, type, system, id);
        foreach (string entryID in withStructures ? entry.getAssociatedStructureContentfulEntryIDs() : [])
        {
            if (StructureManager.getStructureJSONByEntryID(entryID) is { } structure) AddID(structure.fields.objectId, type, system, id);
        }
    }

    /// <summary>
    /// The hits by group. Records keep the order of their registries, those behind that only say the query in other words; one of
    /// neither category is left out.
    /// </summary>
    public OrderedDictionary<AssetContainerType, List<PemrodAsset>> PerformSearch(string searchVal)
    {
        string query = AnatomySearch.Instance.Plain(searchVal.Trim().ToLowerInvariant());
        var found = Search(query);
        string[] things = AnatomySearch.Instance.ThingsIn(query);
        if (found.Any(group => group.Value.Count > 0 && (things.Length == 0 || group.Key != AssetContainerType.Structures))) return found;
        foreach (var (type, hits) in (things.Length > 0 ? things : AnatomySearch.Instance.PartsOf(query)).SelectMany(Search))
            found[type] = [.. found[type].Concat(hits).DistinctBy(hit => (hit.type, hit.id))];

        // Each of the lessons is on one of several things that were named.
        if (things.Length > 0 && found.Remove(AssetContainerType.Structures, out var structures))
            found.Insert(0, AssetContainerType.Structures, structures);
        return found;
    }

    /// <summary>In the body and in every close-up, which does not repeat a name.</summary>
    private static List<AnatomySearchResult> SearchStructures(string query)
    {
        var listed = new HashSet<string>();
        var hits = AnatomySearch.Instance.PerformSearch(query, null, out _, fromContentSearch: true);

        // What the other sex has as well is listed once, unless the query asks for just that, as in "skin of the neck (male)".
        HashSet<string> ofOwnSex = [.. hits.Where(hit => !hit.IsOfOtherSex).Select(hit => hit.name)];
        return [.. hits.Where(hit => hit.uniqueToGender || !hit.IsOfOtherSex || !ofOwnSex.Contains(hit.name))
            .Where(IsNew)];

        // A close-up has only one temporal bone, and names no side.
        bool IsNew(AnatomySearchResult hit)
        {
            if (hit.scene == "") listed.Add(hit.Sideless);
            return listed.Add(hit.name) || hit.scene == "";
        }
    }

    private OrderedDictionary<AssetContainerType, List<PemrodAsset>> Search(string query)
    {
        List<PemrodAsset> records = [.. UnitLoader.Registries.SelectMany(registry => registry.Search(query))
            .OrderBy(hit => hit.priority == AppSearchPriority.WordSomewhere).ThenBy(hit => hit.surplus > 0)];
        var structures = AnatomySearch.Instance.IsInitialized() ? SearchStructures(query) : [];
        List<PemrodAsset> found = [.. structures.Take(MostStructures).Select(HitOf)];
        var details = SearchDetails(query);
        var views = SearchFiled(query, details[true].Any() ? [] : structures);
        var groups = new OrderedDictionary<AssetContainerType, List<PemrodAsset>>
        {
            [AssetContainerType.Physiology] = records.FindAll(hit => hit.data?.Category == "physiology"),
            [AssetContainerType.Pathology] = records.FindAll(hit => hit.data?.Category == "pathology"),
            [AssetContainerType.Views] = views.FindAll(hit => !records.Exists(record => record.data?.Id == hit.id)),
        };

        // The Spanish "asma" is asthma, though "plasma" has its letters.
        if (groups[AssetContainerType.Physiology] is [var chance, ..] && HoldsByChance(chance, query)
            && groups[AssetContainerType.Pathology] is [var meant, ..] && !HoldsByChance(meant, query)
            && groups.Remove(AssetContainerType.Physiology, out var byChance))
            groups.Insert(1, AssetContainerType.Physiology, byChance);

        // Who types a structure's name wants it before all the views that show it.
        bool isMeant = structures.Count > 0 && (AnatomySearch.IsNamed(structures[0], query)
            || (Question.Of(query).SaysSide && AnatomySearch.IsCalled(structures[0], query))
            || (AnatomySearch.Instance.IsTopic(query) && !views.Exists(view => view.priority >= AppSearchPriority.WordMatching))
            || (AnatomySearch.IsCalled(structures[0], query) && views.TrueForAll(view => view.priority == AppSearchPriority.None)));
        bool isFirst = isMeant && groups.Values.SkipLast(1).SelectMany(lessons => lessons).FirstOrDefault() is { } lesson
            && HoldsByChance(lesson, query);
        groups.Insert(isFirst ? 0 : isMeant ? groups.Count - 1 : groups.Count, AssetContainerType.Structures,
            [.. details[true], .. found.Take(LeadingStructures), .. details[false], .. found.Skip(LeadingStructures)]);
        return groups;
    }

    /// <summary>Whether it has the letters only inside its words, as the German ureter, "Harnleiter", has those of pus, "Eiter".</summary>
    private static bool HoldsByChance(PemrodAsset lesson, string query) =>
        lesson is { priority: AppSearchPriority.AssetNameSomewhere, data: { } record } && !query.Any(Vocabulary.IsSign)
        && record.AssociatedWords.All(word => NameMatch.PlaceOfWord(query, word, StringComparison.OrdinalIgnoreCase) < 0)
        && NameMatch.PlaceOfWord(query, record.Title, StringComparison.OrdinalIgnoreCase) < 0;

    /// <summary>Those that go by the query, whose structure is then not what is asked for, and those that merely hold it.</summary>
    private ILookup<bool, PemrodAsset> SearchDetails(string query) => StructureSources.SelectMany(source => source(query))
        .OrderByDescending(hit => hit.priority).Take(MostDetails)
        .ToLookup(hit => hit.priority.HasFlag(AppSearchPriority.AssetNameMatching));

    private static PemrodAsset HitOf(AnatomySearchResult structure) => new()
    {
        type = structure.scene == "" ? StructureContent.Type : SensesStructureContent.Type,
        system = structure.scene == "" ? structure.SystemsKey : structure.scene,
        id = structure.id,
    };

    private void ForgetOtherLanguage()
    {
        if (lastLanguage == LocalizationManager.Required.getLanguage()) return;
        lastLanguage = LocalizationManager.Required.getLanguage();
        appSearchWords.Clear();
    }

    /// <summary>What is found by its words, the best first, and then what shows a structure that has the query for its name.</summary>
    private List<PemrodAsset> SearchFiled(string query, List<AnatomySearchResult> structures)
    {
        ForgetOtherLanguage();
        string loose = SearchFolding.Loosen(query);
        if (loose == "") return [];
        var byWord =
            from item in appSearchWords.Values
            let priority = item.Match(loose, query)
            where priority != AppSearchPriority.None
            orderby priority descending
            select item.Hit;
        var byStructure = structures.TakeWhile(structure => AnatomySearch.IsCalled(structure, query))
            .SelectMany(structure => appSearchIDs.GetValueOrDefault(structure.id) ?? []);
        return [.. byWord.Concat(byStructure).DistinctBy(hit => (hit.type, hit.id))];
    }

    /// <summary>One of the items without a record, and its words.</summary>
    private sealed class FiledItem(PemrodAsset hit)
    {
        private readonly List<string> words = [], looseWords = [];
        private string? all;
        private Wording? wording;

        public PemrodAsset Hit => hit;

        public void Add(string word)
        {
            words.Add(word);
            looseWords.Add(SearchFolding.Loosen(word));
            (all, wording) = (null, null);
        }

        /// <summary>How well its best word matches; the least when only all of them together say what the query does.</summary>
        public AppSearchPriority Match(string loose, string query)
        {
            var best = AppSearchPriority.None;

            // Most items hold nothing of a query, and one text shows that sooner than many words do.
            bool isHeld = (all ??= string.Join('\n', looseWords)).Contains(loose, StringComparison.Ordinal);
            for (int i = 0; isHeld && i < looseWords.Count; i++)
            {
                var priority = Match(looseWords[i], loose, isName: i == 0);
                if (priority > best) best = priority;
            }
            if (best == AppSearchPriority.None && (wording ??= Wording.Of(words)).SurplusOver(query) != null) best = AppSearchPriority.WordSomewhere;
            return hit.priority = best;
        }

        private static AppSearchPriority Match(string word, string query, bool isName)
        {
            if (word == query) return isName ? AppSearchPriority.AssetNameMatching : AppSearchPriority.WordMatching;
            if (NameMatch.PlaceOfWord(query, word) >= 0)
                return isName ? AppSearchPriority.AssetNameBeginning : AppSearchPriority.WordBeginning;
            if (NameMatch.PlaceOf(query, word) < 0) return AppSearchPriority.None;
            return isName ? AppSearchPriority.AssetNameSomewhere : AppSearchPriority.WordSomewhere;
        }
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
