namespace Veltis.Search;

/// <summary>Finds structures by their name or Latin name, in an index that is kept in alphabetical order.</summary>
public sealed class AnatomySearch
{
    private static AnatomySearch? _instance;

    private List<AnatomySearchResult> allResults = [], currentResults = [];
    private TextIndex names = new([]), looseNames = new([]);
    private bool initialized, building;

    static AnatomySearch() => World.OnReset(() => _instance = null);

    /// <summary>The first use starts building the index. Until that is done, a search finds nothing.</summary>
    public static AnatomySearch Instance
    {
        get
        {
            (_instance ??= new()).Initialize();
            return _instance;
        }
    }

    /// <summary>Raised when the index has been built, and when it has taken the names of another language.</summary>
    public Signal indexChanged { get; } = new();

    public static string? ModifySearchTerm(string term, bool isExtraSearchTerm)
    {
        string language = LocalizationManager.Required.getLanguage();
        return isExtraSearchTerm ? SearchFolding.FoldAlternative(term, language) : SearchFolding.Fold(term, language);
    }

    public void Initialize()
    {
        if (initialized || building) return;
        building = true;
        UniversalAppMaster.Required.StartTask(LoadAllResults());
    }

    public bool IsInitialized() => initialized;

    public void LanguageChange()
    {
        allResults.ForEach(entry => entry.LanguageChange());
        SetIndex(allResults);
    }

    /// <summary>
    /// The hits, best first. Only when no name holds the query is it tried loosely, so that "womb", "coeur" or a reading in kana
    /// finds something without ever crowding out a true name.
    /// </summary>
    /// <param name="availableFilters">The systems that have hits.</param>
    /// <param name="fromContentSearch">Searches all scenes and both sexes, without a filter.</param>
    public List<AnatomySearchResult> PerformSearch(
        string searchTerm, List<string>? filters, out List<string> availableFilters, bool fromContentSearch = false)
    {
        string query = ModifySearchTerm(searchTerm, isExtraSearchTerm: false)!;
        currentResults = Rank(names.Holding(query), entry => entry.Match(query), fromContentSearch);
        if (currentResults.Count == 0 && new LooseQuery(searchTerm) is { Words.Length: > 0 } loose)
            currentResults = Rank(looseNames.Holding(loose.Words[0]), entry => entry.MatchLoosely(loose), fromContentSearch);

        // "Femurs", "rótulas": what comes in pairs is named in the singular.
        if (currentResults.Count == 0 && query is [_, _, _, .., 's'])
            currentResults = Rank(names.Holding(query[..^1]), entry => entry.Match(query[..^1]), fromContentSearch);

        availableFilters = [.. currentResults.DistinctBy(hit => hit.SystemsKey, ReferenceEqualityComparer.Instance)
            .Select(hit => hit.systems).Where(systems => systems is [not ("" or "none"), ..]).SelectMany(systems => systems).Distinct()];
        return UpdateSearchResultsWithFilters(filters, fromContentSearch);
    }

    /// <summary>Searches in one frame and has the screen show the hits in the next, so that neither delays the typed letter.</summary>
    public IEnumerator<Wait> PerformSearchTask(string searchTerm, List<string>? filters)
    {
        yield return Wait.EndOfFrame;
        var hits = PerformSearch(searchTerm, filters, out var availableFilters);
        yield return Wait.NextFrame;
        AnatomySearchScreen.instance?.FinishPerformSearch(hits, availableFilters);
    }

    /// <summary>The hits of the last search that belong to one of these systems. An extra scene has no systems to choose from.</summary>
    public List<AnatomySearchResult> UpdateSearchResultsWithFilters(List<string>? filters, bool fromContentSearch = false) =>
        fromContentSearch || filters == null || guiMenu.Required.GetCurrExtraScene() != ""
            ? currentResults
            : currentResults.FindAll(hit => hit.systems.Any(filters.Contains));

    internal void SetIndex(IEnumerable<AnatomySearchResult> entries)
    {
        allResults = [.. entries.Where(entry => entry.name != "").Order(new AnatomySearchResultSortComparer())];
        names = new(allResults.Select(entry => entry.Names));
        looseNames = new(allResults.Select(entry => entry.LooseNames));
        initialized = true;
        indexChanged.Raise();
    }

    /// <summary>A piece that hands taps on to a group of the same name would be listed beside it, and so would each half of an organ.</summary>
    private static bool RepeatsItsGroup(string id) =>
        XMLFunctions.Required.Find(id) is { Name: ['^', .. var name], Parent: { } group } && group.Name.Split('#')[0] is var whole
        && name.Split('#')[0] is var piece && (piece == whole || piece == whole + ", L" || piece == whole + ", R");

    private IEnumerator<Wait> LoadAllResults()
    {
        yield return Wait.Until(() => StructureManager.doneLoading && XMLFunctions.instance is { doneLoading: true, objectIDHash.Count: > 0 });
        SetIndex(StructureManager.GetAllStructureIDs().Where(id => !RepeatsItsGroup(id)).Select(id => new AnatomySearchResult(id)));
        StructureManager.onLoaded.Add(_ => LanguageChange());
    }

    private List<AnatomySearchResult> Rank(
        IEnumerable<int> candidates, Func<AnatomySearchResult, (AnatomySearchPriority Score, int Place)> match, bool everywhere)
    {
        string scene = guiMenu.Required.GetCurrExtraScene();

        // One number holds score, place and alphabetical order, which sorts far quicker than three keys.
        var ranks = new List<long>();
        foreach (int index in candidates)
        {
            var entry = allResults[index];
            if (!everywhere && (entry.scene != scene || (!entry.uniqueToGender && entry.IsOfOtherSex))) continue;
            if (match(entry) is (not AnatomySearchPriority.None and var score, var place))
                ranks.Add((-(long)score << 48) + ((long)place << 32) + index);
        }
        ranks.Sort();
        return ranks.ConvertAll(rank => allResults[unchecked((int)rank)]);
    }
}
