namespace Veltis.Search;

/// <summary>Finds structures by their name or Latin name, in an index that is kept in alphabetical order.</summary>
public sealed partial class AnatomySearch
{
    private static AnatomySearch? _instance;

    /// <summary>A name that says the same as the query ranks between one that is the same and one that begins with it.</summary>
    private const int SameMeaning = (int)AnatomySearchPriority.NameMatching - 1;

    private const AnatomySearchPriority AnyLatin =
        AnatomySearchPriority.LatinSomewhere | AnatomySearchPriority.LatinBeginning | AnatomySearchPriority.LatinMatching;

    private List<AnatomySearchResult> everyResult = [], allResults = [], currentResults = [];
    private TextIndex names = new([]), meanings = new([]);
    private DiseaseIndex? diseases;
    private TopicIndex? topics;

    /// <summary>The place of the group that each is a piece of; -1 for none.</summary>
    private int[] groups = [];

    private Dictionary<string, int> places = [];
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

    /// <summary>Like the topics, they are read by the first search, and the start does not wait for them.</summary>
    private DiseaseIndex Diseases => diseases ??= new(allResults);

    private TopicIndex Topics => topics ??= new(allResults, places);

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
        everyResult.ForEach(entry => entry.LanguageChange());
        SetIndex(everyResult);
    }

    /// <summary>
    /// The hits, best first: names that hold the query, and behind them those that say the same in other words, another order or
    /// another form. Only a name that says no more than the query stands before those that merely hold it.
    /// </summary>
    /// <param name="availableFilters">The systems that have hits.</param>
    /// <param name="fromContentSearch">Searches all scenes and both sexes, without a filter.</param>
    public List<AnatomySearchResult> PerformSearch(
        string searchTerm, List<string>? filters, out List<string> availableFilters, bool fromContentSearch = false)
    {
        searchTerm = Plain(searchTerm);
        currentResults = Rank(searchTerm, fromContentSearch);
        if (ThingsIn(searchTerm) is { Length: > 0 } things)
            currentResults = [.. Interleaved(things.Select(thing => Rank(thing, fromContentSearch))).Union(currentResults)];
        if (currentResults.Count == 0) currentResults = AnswerInParts(searchTerm, fromContentSearch);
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
        everyResult = [.. entries.Where(entry => entry.name != "")];
        allResults = [.. OneForEachThing(everyResult).Order(new AnatomySearchResultSortComparer())];
        names = new(allResults.Select(entry => entry.Names));
        meanings = new(allResults.Select(entry => entry.Meanings));
        places = allResults.Index().DistinctBy(entry => entry.Item.id).ToDictionary(entry => entry.Item.id, entry => entry.Index);
        groups = [.. allResults.Select(entry => places.GetValueOrDefault(entry.GroupID, -1))];
        (diseases, topics, definitions) = (null, null, null);
        initialized = true;
        indexChanged.Raise();
    }

    /// <summary>Whether the structure goes by the query, and does not just hold it in its name.</summary>
    internal static bool IsCalled(AnatomySearchResult structure, string searchTerm) =>
        IsNamed(structure, searchTerm) || structure.Read(Question.Of(searchTerm)) is { IsWhole: true };

    /// <summary>Whether the query is one of its names, word by word.</summary>
    internal static bool IsNamed(AnatomySearchResult structure, string searchTerm) =>
        structure.Match(ModifySearchTerm(searchTerm, isExtraSearchTerm: false)!).Score.HasFlag(AnatomySearchPriority.NameMatching);

    /// <summary>Whether an author has answered just this query.</summary>
    internal bool IsTopic(string searchTerm) => Topics.IsTyped(searchTerm);

    /// <summary>
    /// The query in our characters and without a count, unless an author has answered just that, as with "206 bones".
    /// </summary>
    internal string Plain(string searchTerm)
    {
        string simple = Vocabulary.Current.InOwnCharacters(searchTerm), plain = Vocabulary.Current.WithoutCount(simple);
        return plain != simple && IsTopic(simple) ? simple : plain;
    }

    /// <summary>A piece that bears the name of its group, such as half a vein, would be listed beside it.</summary>
    private static IEnumerable<AnatomySearchResult> OneForEachThing(List<AnatomySearchResult> entries)
    {
        var byID = entries.ToLookup(entry => entry.id);
        foreach (var entry in entries)
        {
            if (byID[entry.GroupID].FirstOrDefault(group => group.name == entry.name) is { } whole) whole.StandFor(entry);
            else yield return entry;
        }
    }

    private IEnumerator<Wait> LoadAllResults()
    {
        yield return Wait.Until(() => StructureManager.doneLoading && XMLFunctions.instance is { doneLoading: true, objectIDHash.Count: > 0 });
        SetIndex(StructureManager.GetAllStructureIDs().Select(id => new AnatomySearchResult(id)));
        StructureManager.onLoaded.Add(_ => LanguageChange());
    }

    private List<AnatomySearchResult> Rank(string searchTerm, bool everywhere)
    {
        string query = ModifySearchTerm(searchTerm, isExtraSearchTerm: false)!;
        string? scope = ScopeOf(everywhere);
        var question = Question.Of(searchTerm);
        string? sideless = question.WithoutSide == question ? null : ModifySearchTerm(question.WithoutSide.Query, isExtraSearchTerm: false);
        HashSet<int>[] saying = [.. question.Words.Select(word => word.Keys.SelectMany(meanings.Holding).ToHashSet())];
        HashSet<int> said = saying.MinBy(found => found.Count) ?? [];
        bool isNamed = false;

        // One number holds all that the hits are ordered by, which sorts far quicker than so many keys.
        var ranks = new List<long>();
        foreach (int index in names.Holding(query).Union(said))
        {
            var entry = allResults[index];
            if (!IsIn(scope, entry)) continue;
            var (score, place) = entry.Match(query);

            // "Right eye" is the eye on that side by its very name.
            if (sideless != null && question.Says(entry.Side) && entry.Match(sideless) is var named
                && named.Score.HasFlag(AnatomySearchPriority.NameMatching)) (score, place) = named;
            int rank = (int)score;
            if (said.Contains(index) && entry.Read(question) is { } reading)
            {
                if (reading.IsWhole && rank < SameMeaning) (rank, place) = (SameMeaning, reading.Place);
                else if (reading.IsWhole) place = Math.Min(place, reading.IsOwnName ? entry.Depth : reading.Place);
                else if (rank == 0) place = reading.Place;
            }
            else if (rank == 0)
            {
                continue;
            }

            isNamed |= rank > 0 || place < AnatomySearchResult.Scattered;

            // In the menu's search the healthy organs come first, but not before a better name, and one that is borne beats a search word.
            bool isBorne = rank >= (int)AnatomySearchPriority.NameMatching && place < AnatomySearchResult.BySearchWord;
            int byName = everywhere ? (rank & ~(int)AnyLatin) + (isBorne ? 1 : 0) : 0, close = everywhere ? ClosenessTo(entry.scene) : 0;
            ranks.Add(((63L - byName) << 48) + ((long)close << 46) + ((63L - rank) << 40) + ((long)place << 20) + index);
        }
        ranks.Sort();
        IEnumerable<int> found = ranks.Select(rank => (int)(rank & 0xFFFFF));
        var answering = Topics.Answers(question);
        IEnumerable<int> same = answering[TopicMatch.SaysTheSame];
        found = [.. isNamed ? found.TakeWhile(IsSaid).Union(same).Union(found).Union(Diseases.Called(question, saying))
            : same.Union(InTheirGroups(question, saying)).Union(found).Union(Diseases.Holding(question, saying))
                .Union(answering[TopicMatch.SaysMore])];
        IEnumerable<int> typed = answering[TopicMatch.IsTyped].Union(Diseases.Named(searchTerm, saying));

        // The close-ups have many things of which the body shows only the place, such as the nephrons.
        if (everywhere) typed = found.TakeWhile(index => allResults[index].scene != "" && IsNamed(allResults[index], searchTerm)).Union(typed);
        return [.. typed.Union(found).Select(index => allResults[index]).Where(entry => IsIn(scope, entry))];

        bool IsSaid(int index) => allResults[index].Match(query).Score.HasFlag(AnatomySearchPriority.NameMatching)
            || allResults[index].Read(question) is { IsWhole: true };
    }

    /// <summary>Pieces that say a part of the query while their groups say the rest, as in "lens of the eye".</summary>
    private IEnumerable<int> InTheirGroups(Question question, HashSet<int>[] saying)
    {
        return saying.Length < 2 ? [] : saying.SelectMany(found => found).Distinct().Where(IsMeant)
            .OrderBy(index => allResults[index].Unsaid(question)).ThenBy(index => allResults[index].Depth);

        bool IsMeant(int index)
        {
            bool isToldApart = false;
            foreach (HashSet<int> word in saying)
            {
                int group = groups[index];
                while (group >= 0 && !word.Contains(group)) group = groups[group];
                if (!word.Contains(index) && group < 0) return false;
                isToldApart |= group < 0;
            }
            return isToldApart;
        }
    }

    /// <summary>The scene in which a search looks; null for all, and both sexes.</summary>
    private static string? ScopeOf(bool everywhere) => everywhere ? null : guiMenu.Required.GetCurrExtraScene();

    private static bool IsIn(string? scope, AnatomySearchResult structure) =>
        scope == null || (structure.scene == scope && (structure.uniqueToGender || !structure.IsOfOtherSex));

    private static int ClosenessTo(string scene) => scene == "" ? 0 : SystemIcons.ForScene(scene) != null ? 1 : 2;
}
