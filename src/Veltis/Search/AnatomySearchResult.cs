using System.Text.RegularExpressions;
using static Veltis.Search.AnatomySearchPriority;

namespace Veltis.Search;

/// <summary>One structure as the search knows it.</summary>
public sealed partial class AnatomySearchResult
{
    /// <summary>The <see cref="Read"/> place of those that say a query only with all of their names together.</summary>
    internal const int Scattered = Wording.Scattered * DeepestLevel;

    /// <summary>The <see cref="Match"/> places from here on are those of search words, which count less than the name.</summary>
    internal const int BySearchWord = DeepestLevel;

    private const int DeepestLevel = 100, OwnNames = 2, MostGivens = 4, LongestAbbreviation = 5;

    private readonly string lowerLatin;

    /// <summary>What it is and on which side, which a query may say and a name leave out.</summary>
    private readonly string[] givens;

    /// <summary>Its name without side or brackets, and its search words: as a whole, each is as good as the name.</summary>
    private string[] plainNames = [], searchWords = [];

    /// <summary>The length of the shortest of those, which spares the first letters of a query the look at thousands of them.</summary>
    private int shortestWord;

    /// <summary>Its name with and without brackets, and then all else that it is called.</summary>
    private Wording wording = Wording.None;

    public AnatomySearchResult(string id) : this(StructureManager.structureList[id]) { }

    internal AnatomySearchResult(StructureJSON record)
    {
        var fields = record.fields;
        (id, latin, systems, scene) = (fields.objectId, fields.latinName, fields.systems ?? [], fields.scene);
        gender = scene == "" ? GenderController.Required.GetGenderOfObject(id) : "";
        EntryID = record.getContentfulEntryID() ?? "";
        Diseases = fields.nihDiseases;

        // Its counterpart may be another thing, which nobody finds by this name.
        uniqueToGender = record.UniqueToGender() || (gender != "" && record.HasGenderData()
            && record.GetRelatedGenderObjectIDs().All(twin => StructureManager.structureList[twin].fields.name != fields.name));

        // A group such as the uterus names no sex itself, and would be looked for in a body that does not show it.
        if (scene == "" && gender == "" && GenderController.SexOfMembers(id) is var sex and not "") (gender, uniqueToGender) = (sex, true);
        SystemsKey = string.Intern(string.Join('|', systems));
        lowerLatin = latin.ToLowerInvariant();
        SceneObject? structure = XMLFunctions.instance?.Find(id);
        Depth = UtilityFunctions.Lineage(structure).Count();
        GroupID = structure?.Parent is { } group ? UtilityFunctions.getID(group) : "";
        string side = structure?.Name.Split('#')[0] switch { [.., ',', ' ', 'L'] => "left", [.., ',', ' ', 'R'] => "right", _ => "" };
        Side = side == "" ? "" : Vocabulary.MarkOf(side);
        Kinds = [.. systems.Where(system => system != "").Select(Vocabulary.MarkOf)];
        givens = side == "" ? Kinds : [.. Kinds, Side];
        TakeNames(record);
    }

    public string id { get; }
    public string name { get; private set; } = "";
    public string latin { get; }

    /// <summary>Its name without the side that it lies on.</summary>
    internal string Sideless { get; private set; } = "";

    public IReadOnlyList<string> systems { get; }

    /// <summary>The extra scene that holds the structure; "" for the body.</summary>
    public string scene { get; }

    public string searchTerm { get; private set; } = "";

    /// <summary>Null in every language but German.</summary>
    public string? extraSearchTerm { get; private set; }

    /// <summary>"" for a structure that both sexes share.</summary>
    public string gender { get; }

    public bool uniqueToGender { get; }

    public bool IsOfOtherSex => gender != "" && gender != GenderController.Required.getGender();

    /// <summary>How far down the body's tree it stands.</summary>
    internal int Depth { get; }

    /// <summary>A region is first its bones and organs, then its muscles, and last what supplies and covers them.</summary>
    private int Order => Depth + (Kinds switch
    {
        ["=muscular", ..] => DeepestLevel / 4,
        ["=arteries" or "=veins" or "=nervous" or "=lymphatic" or "=integumentary", ..] => DeepestLevel / 2,
        _ => 0,
    });

    /// <summary>One and the same object for all that belong to the same systems.</summary>
    internal string SystemsKey { get; }

    /// <summary>All that <see cref="Match"/> looks at.</summary>
    internal string Names => string.Join('|', [searchTerm, extraSearchTerm, lowerLatin, .. plainNames, .. searchWords]);

    /// <summary>What <see cref="Read"/> looks at.</summary>
    internal string Meanings => wording.Text;

    internal string EntryID { get; }

    /// <summary>What it is, such as a muscle, as a <see cref="Question"/> says it.</summary>
    internal string[] Kinds { get; }

    /// <summary>The side that it lies on, as a <see cref="Question"/> says it; "" for neither.</summary>
    internal string Side { get; }

    internal IReadOnlyList<ContentfulReferenceLinkJSON> Diseases { get; private set; }

    /// <summary>The group that it is a piece of.</summary>
    internal string GroupID { get; }

    public void LanguageChange()
    {
        if (StructureManager.structureList.GetValueOrDefault(id) is { fields.name: not "" } record) TakeNames(record);
    }

    /// <summary>The score for a folded query, and the place in the name or Latin name that orders hits of equal score.</summary>
    internal (AnatomySearchPriority Score, int Place) Match(string query)
    {
        int inName = PlaceIn(searchTerm, query), inExtra = PlaceIn(extraSearchTerm, query), inLatin = PlaceIn(lowerLatin, query);
        if (inName < 0 || (inExtra >= 0 && inExtra < inName)) inName = inExtra;

        var byLatin = query == lowerLatin ? LatinMatching
            : inLatin == 0 ? LatinBeginning
            : inLatin > 0 ? LatinSomewhere : None;
        if (query == searchTerm || query == extraSearchTerm) return (NameMatching | byLatin, 0);

        // The pieces of an organ often share a plain name or a word with it, and then the whole comes first.
        if (query.Length >= shortestWord && plainNames.Contains(query)) return (NameMatching | byLatin, Depth);

        // Of those that go by the word, one that also bears it is meant: "meniscus" is the knee's, not the disc of the jaw joint.
        if (query.Length >= shortestWord && searchWords.Contains(query))
            return (NameMatching, (inName >= 0 ? 1 : 2) * DeepestLevel + Depth);

        var byName = inName == 0 ? NameBeginning : inName > 0 ? NameSomewhere : None;
        return (byName | byLatin, byName == NameSomewhere ? inName : byLatin == LatinSomewhere ? inLatin : 0);
    }

    /// <summary>
    /// Whether one of its names says the same as the query in other words, forms or order, and the place among those of which that
    /// is true as well. Null when it is not all said.
    /// </summary>
    internal (bool IsWhole, bool IsOwnName, int Place)? Read(Question question)
    {
        if (wording.CompareWith(question) is not { } likeness) return null;
        if (likeness.Surplus > 0) return (false, false, likeness.Surplus * DeepestLevel + Order);

        // "Right femoral artery" is that one, and not the arteries of the right thigh.
        int distance = Math.Min(likeness.Name, OwnNames) * MostGivens + likeness.Unsaid;
        int wayOff = Array.Exists(plainNames, IsTyped) ? 0 : Array.Exists(searchWords, IsTyped) ? 1 : 2;
        return (true, likeness.Name < OwnNames, (3 * distance + wayOff) * DeepestLevel + Order);

        bool IsTyped(string name) => question.Query.Contains(name, StringComparison.Ordinal);
    }

    /// <summary>How much its name says beyond the query.</summary>
    internal int Unsaid(Question question) => wording.Unsaid(question);

    /// <summary>Takes over the words of a piece that bears the same name and is not listed beside it.</summary>
    internal void StandFor(AnatomySearchResult piece)
    {
        searchWords = [.. searchWords.Union(piece.searchWords)];
        shortestWord = Math.Min(shortestWord, piece.shortestWord);
        wording = wording.With(piece.wording);
        Diseases = [.. Diseases.Concat(piece.Diseases).DistinctBy(link => link.getLinkEntryID())];
    }

    private static int PlaceIn(string? text, string query) => text == null ? -1 : NameMatch.PlaceOf(query, text);

    /// <summary>As in "EHL"; "" for a name that nobody would shorten.</summary>
    private static string Initials(string name)
    {
        string[] words = name.Split([' ', '-'], StringSplitOptions.RemoveEmptyEntries);
        if (words.Length is < 2 or > LongestAbbreviation || !words.All(word => char.IsAsciiLetter(word[0]))) return "";

        // Nobody who types "IBD" means the intrahepatic bile ducts.
        string initials = string.Concat(words.Select(word => word[0]));
        bool isTaken = Vocabulary.Current.Read(initials)
            .Any(meaning => Vocabulary.IsMarked(meaning) && !Vocabulary.Current.Read(name).Contains(meaning));
        return isTaken ? "" : initials;
    }

    private static string[] Folded(IEnumerable<string> terms) => [.. terms
        .SelectMany(term => (string?[])[AnatomySearch.ModifySearchTerm(term, false), AnatomySearch.ModifySearchTerm(term, true)])
        .OfType<string>().Distinct()];

    [GeneratedRegex(@"\s*[(（][^)）]*[)）]")]
    private static partial Regex Brackets();

    private void TakeNames(StructureJSON record)
    {
        name = record.fields.name.Split('#')[0];
        searchTerm = AnatomySearch.ModifySearchTerm(name, isExtraSearchTerm: false)!;
        extraSearchTerm = AnatomySearch.ModifySearchTerm(name, isExtraSearchTerm: true);
        Sideless = Side != "" ? StructureTexts.WithoutSide(name) : name;
        plainNames = Folded([Sideless, Brackets().Replace(Sideless, ""), Brackets().Replace(name, "")]);
        searchWords = Folded(record.GetSearchWords());
        shortestWord = plainNames.Concat(searchWords).Min(word => word.Length);
        string[] known = [Sideless, Brackets().Replace(Sideless, ""), .. record.GetSearchWords()];
        wording = Wording.Of(known, [latin, record.fields.alphabeticalString, .. known.Append(latin).Select(Initials)], givens);
    }
}

public sealed class AnatomySearchResultSortComparer : IComparer<AnatomySearchResult>
{
    public int Compare(AnatomySearchResult? x, AnatomySearchResult? y) =>
        StringComparer.InvariantCulture.Compare(x?.searchTerm, y?.searchTerm);
}
