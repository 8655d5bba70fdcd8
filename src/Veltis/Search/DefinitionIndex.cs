/*
 * Reads a table of definitions for the current language once, when constructed, and keeps it as
 * text in a TextIndex beside a list of the structures each text defines. Saying looks up every
 * word there and maps the shared text numbers back to structures.
 */
namespace Veltis.Search;

/// <summary>Finds structures by the first sentence of their definitions.</summary>
internal sealed class DefinitionIndex
{
    private const string Resource = "search-definitions", Structures = "structures";

    /// <summary>Endings are left out, but not of short words.</summary>
    private const int LeastLetters = 4, LongestEnding = 2;

    private readonly List<int[]> structures = [];
    private readonly TextIndex sentences;

    public DefinitionIndex(IReadOnlyList<AnatomySearchResult> results, IReadOnlyDictionary<string, int> places)
    {
        string language = LocalizationManager.Required.getLanguage();
        List<string> texts = [];
        foreach (TableRow row in Resources.LoadTableIfAny(Resource, Structures, language)?.Rows ?? [])
        {
            int[] defined = [.. row.List(Structures).Where(places.ContainsKey).Select(id => places[id])];
            if (defined.Length == 0) continue;
            // Both lists grow together, so a text's number in the index is also its place here.
            structures.Add(defined);
            texts.Add(SearchFolding.Loosen($" {results[defined[0]].name} {row[language]}"));
        }
        sentences = new(texts);
    }

    /// <summary>Those whose definitions have all these words.</summary>
    public IEnumerable<int> Saying(string[] words)
    {
        HashSet<int>[] found = [.. words.Select(word => sentences.Holding(BeginningOf(word)).ToHashSet())];
        return found[0].Where(text => found.All(said => said.Contains(text))).Order().SelectMany(text => structures[text]);
    }

    /// <summary>
    /// "muscles" is sought as " muscl" and "knee" as " knee"; the leading space ties the match to
    /// the start of a word. Empty words would fail at word[0].
    /// </summary>
    private static string BeginningOf(string word) => Vocabulary.IsSign(word[0]) ? word
        : " " + word[..Math.Min(word.Length, Math.Max(LeastLetters, word.Length - LongestEnding))];
}
