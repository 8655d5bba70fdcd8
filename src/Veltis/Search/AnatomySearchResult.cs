using System.Text.RegularExpressions;
using static Veltis.Search.AnatomySearchPriority;

namespace Veltis.Search;

/// <summary>One structure as the search knows it.</summary>
public sealed partial class AnatomySearchResult
{
    private const int DeepestLevel = 100;

    private readonly string lowerLatin;

    /// <summary>How far down the body's tree it stands.</summary>
    private readonly int depth;

    private readonly bool isPaired;

    /// <summary>Its name without side or brackets, and its search words: as a whole, each is as good as the name.</summary>
    private string[] plainNames = [], searchWords = [];

    /// <summary>The length of the shortest of those, which spares the first letters of a query the look at thousands of them.</summary>
    private int shortestWord;

    public AnatomySearchResult(string id) : this(StructureManager.structureList[id]) { }

    internal AnatomySearchResult(StructureJSON record)
    {
        var fields = record.fields;
        (id, latin, systems, scene) = (fields.objectId, fields.latinName, fields.systems ?? [], fields.scene);
        gender = scene == "" ? GenderController.Required.GetGenderOfObject(id) : "";
        uniqueToGender = record.UniqueToGender();

        // A group such as the uterus names no sex itself, and would be looked for in a body that does not show it.
        if (scene == "" && gender == "" && GenderController.SexOfMembers(id) is var sex and not "") (gender, uniqueToGender) = (sex, true);
        SystemsKey = string.Intern(string.Join('|', systems));
        lowerLatin = latin.ToLowerInvariant();
        SceneObject? structure = XMLFunctions.instance?.Find(id);
        depth = UtilityFunctions.Lineage(structure).Count();
        isPaired = structure?.Name.Split('#')[0] is [.., ',', ' ', 'L' or 'R'];
        TakeNames(record);
    }

    public string id { get; }
    public string name { get; private set; } = "";
    public string latin { get; }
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

    /// <summary>One and the same object for all that belong to the same systems.</summary>
    internal object SystemsKey { get; }

    /// <summary>All that <see cref="Match"/> looks at.</summary>
    internal string Names => string.Join('|', [searchTerm, extraSearchTerm, lowerLatin, .. plainNames, .. searchWords]);

    /// <summary>Every name that it goes by, loosely folded, each between two bars.</summary>
    internal string LooseNames { get; private set; } = "";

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
        if (query.Length >= shortestWord && plainNames.Contains(query)) return (NameMatching | byLatin, depth);

        // Of those that go by the word, one that also bears it is meant: "meniscus" is the knee's, not the disc of the jaw joint.
        if (query.Length >= shortestWord && searchWords.Contains(query))
            return (NameMatching, (inName >= 0 ? 1 : 2) * DeepestLevel + depth);

        var byName = inName == 0 ? NameBeginning : inName > 0 ? NameSomewhere : None;
        return (byName | byLatin, byName == NameSomewhere ? inName : byLatin == LatinSomewhere ? inLatin : 0);
    }

    /// <summary>The same for loosely folded words in any order, among all its names: other words for it, and how it is read.</summary>
    internal (AnatomySearchPriority Score, int Place) MatchLoosely(LooseQuery query)
    {
        foreach (string word in query.Words)
        {
            if (PlaceIn(LooseNames, word) < 0) return default;
        }
        var score = PlaceIn(LooseNames, query.AsWhole) >= 0 ? NameMatching
            : PlaceIn(LooseNames, query.AsBeginning) >= 0 ? NameBeginning : NameSomewhere;
        return (score, name.Length);
    }

    private static int PlaceIn(string? text, string query) => text?.IndexOf(query, StringComparison.Ordinal) ?? -1;

    private static string[] Folded(IEnumerable<string> terms) => [.. terms
        .SelectMany(term => (string?[])[AnatomySearch.ModifySearchTerm(term, false), AnatomySearch.ModifySearchTerm(term, true)])
        .OfType<string>().Distinct()];

    [GeneratedRegex(@"\s*[(（][^)）]*[)）]")]
    private static partial Regex Brackets();

    [GeneratedRegex(@"(, [^,]+|（[左右]）)$")]
    private static partial Regex Side();

    private void TakeNames(StructureJSON record)
    {
        name = record.fields.name.Split('#')[0];
        searchTerm = AnatomySearch.ModifySearchTerm(name, isExtraSearchTerm: false)!;
        extraSearchTerm = AnatomySearch.ModifySearchTerm(name, isExtraSearchTerm: true);
        string sideless = isPaired ? Side().Replace(name, "") : name;
        plainNames = Folded([sideless, Brackets().Replace(sideless, ""), Brackets().Replace(name, "")]);
        searchWords = Folded(record.GetSearchWords());
        shortestWord = plainNames.Concat(searchWords).Min(word => word.Length);
        LooseNames = SearchFolding.Loosen($"|{name}|{latin}|{record.fields.alphabeticalString}|{record.fields.associatedWords}|");
    }
}

/// <summary>A query taken apart once for <see cref="AnatomySearchResult.MatchLoosely"/>.</summary>
internal sealed class LooseQuery
{
    public LooseQuery(string query)
    {
        Words = SearchFolding.Loosen(query).Split([' ', ',', '|', '(', ')'], StringSplitOptions.RemoveEmptyEntries);
        AsBeginning = "|" + string.Join(' ', Words);
        AsWhole = AsBeginning + "|";
    }

    public string[] Words { get; }
    public string AsBeginning { get; }
    public string AsWhole { get; }
}

public sealed class AnatomySearchResultSortComparer : IComparer<AnatomySearchResult>
{
    public int Compare(AnatomySearchResult? x, AnatomySearchResult? y) =>
        StringComparer.InvariantCulture.Compare(x?.searchTerm, y?.searchTerm);
}
