using System.Numerics;

namespace Veltis.Search;

// Queries that no thing answers as a whole.
public sealed partial class AnatomySearch
{
    private const int MostWords = 12, MostParts = 3;

    /// <summary>So many letters has each of the words at least that are joined into one.</summary>
    private const int LeastOfWord = 4;

    /// <summary>Few queries need it.</summary>
    private DefinitionIndex? definitions;

    /// <summary>
    /// The parts of a query that most of its words are in: "radius and ulna" asks for two things, and "gallbladder xyz" for one.
    /// Those by which something goes count, if there are any.
    /// </summary>
    internal string[] PartsOf(string searchTerm) => PartsOf(searchTerm, scope: null, out _);

    /// <summary>
    /// The things that a query names side by side, as in "liver and gallbladder"; none if one thing goes by all of it. A word may be
    /// said for all of them, as in "ulnar and radial nerve".
    /// </summary>
    internal string[] ThingsIn(string searchTerm)
    {
        string[] parts = Vocabulary.Current.PartedByAnd(searchTerm);
        if (!initialized || parts.Length is < 2 or > MostParts || IsTopic(searchTerm) || IsOneThing(searchTerm)) return [];
        string first = parts[0].Split(' ')[0], last = parts[^1].Split(' ')[^1];
        string[] things = [.. parts.Select((part, place) =>
            place < parts.Length - 1 && IsOneThing($"{part} {last}") ? $"{part} {last}"
            : place > 0 && IsOneThing($"{first} {part}") ? $"{first} {part}" : part)];
        return Array.TrueForAll(things, IsName) ? things : [];
    }

    /// <param name="unsaid">How many words of the query each part leaves out.</param>
    private string[] PartsOf(string searchTerm, string? scope, out int unsaid)
    {
        Question.Word[] words = Question.Of(searchTerm).Words;
        unsaid = words.Length;
        if (initialized && words.Length == 1 && Vocabulary.Current.JoinsWords) return BeginningOf(words[0].Text);
        if (!initialized || words.Length is < 2 or > MostWords) return [];

        // Each part is a number with a bit for each of its words.
        int[] said = new int[allResults.Count];
        int weak = 0;
        foreach (var (place, word) in words.Index())
        {
            if (word.OnlyTellsApart) weak |= 1 << place;
            foreach (int index in word.Keys.SelectMany(meanings.Holding))
            {
                if (IsIn(scope, allResults[index])) said[index] |= 1 << place;
            }
        }
        var largest = said.Concat(Topics.Saying(words)).Concat(Diseases.Saying(words)).Distinct().Where(part => (part & ~weak) != 0)
            .GroupBy(part => BitOperations.PopCount((uint)part)).MaxBy(parts => parts.Key);
        unsaid -= largest?.Key ?? 0;
        string[] parts = [.. (largest ?? Enumerable.Empty<int>()).OrderBy(part => BitOperations.TrailingZeroCount(part))
            .Select(part => string.Join(' ', words.Where((_, place) => (part >> place & 1) != 0).Select(word => word.Text).Distinct()))];
        string[] names = [.. parts.Where(IsName)];
        return [.. (names.Length > 0 ? names : parts).Take(MostParts)];
    }

    /// <summary>The longest name that a word begins with, as "Zwerchfellhochstand" does with that of the diaphragm.</summary>
    private string[] BeginningOf(string word)
    {
        for (int length = word.Length - LeastOfWord; length >= LeastOfWord; length--)
        {
            if (IsName(word[..length])) return [word[..length]];
        }
        return [];
    }

    /// <summary>
    /// What a query describes, as in "tube from the kidney to the bladder", or else what its parts are called. The parts are the better
    /// guide while they leave out a single word. The menu's search asks for them by itself, of all kinds of content.
    /// </summary>
    private List<AnatomySearchResult> AnswerInParts(string searchTerm, bool everywhere)
    {
        string[] parts = PartsOf(searchTerm, ScopeOf(everywhere), out int unsaid);
        List<AnatomySearchResult> described = unsaid > 1 && parts.Length > 0 ? DescribedBy(searchTerm, ScopeOf(everywhere)) : [];
        if (described.Count > 0 || everywhere) return described;

        // What answers several parts is meant, such as one muscle by "injection into the buttock".
        List<AnatomySearchResult>[] answers = [.. parts.Select(part => Rank(part, everywhere: false))];
        var shares = answers.SelectMany(answer => answer).CountBy(hit => hit).ToDictionary();
        return [.. Interleaved(answers).OrderByDescending(hit => shares[hit])];
    }

    private List<AnatomySearchResult> DescribedBy(string searchTerm, string? scope) =>
        [.. (definitions ??= new(allResults, places)).Saying([.. Question.Of(searchTerm).Words.Select(word => word.Text).Distinct()])
            .Select(index => allResults[index]).Where(entry => IsIn(scope, entry)).OrderBy(entry => entry.Depth)];

    private bool IsName(string part) => Topics.Answers(Question.Of(part)).Any(answers => answers.Key != TopicMatch.SaysMore)
        || IsOneThing(part);

    private bool IsOneThing(string name) => Rank(name, everywhere: true).FirstOrDefault() is { } first && IsCalled(first, name);

    private static List<AnatomySearchResult> Interleaved(IEnumerable<List<AnatomySearchResult>> lists) =>
        [.. lists.SelectMany(list => list.Index()).OrderBy(hit => hit.Index).Select(hit => hit.Item).Distinct()];
}
