using System.Runtime.InteropServices;

namespace Veltis.Search;

/// <summary>Many texts in one piece of memory, where a query is found far quicker than by visiting the objects that own them.</summary>
internal sealed class TextIndex
{
    private readonly string all;

    /// <summary>Where each text ends, with the line break after it.</summary>
    private readonly int[] ends;

    public TextIndex(IEnumerable<string> texts)
    {
        string[] lines = [.. texts.Select(text => text + '\n')];
        all = string.Concat(lines);
        ends = new int[lines.Length];
        for (int i = 0; i < lines.Length; i++) ends[i] = (i == 0 ? 0 : ends[i - 1]) + lines[i].Length;
    }

    /// <summary>The texts that hold each word. The first letters of a word may become a great many, and are asked for one by one.</summary>
    private Dictionary<string, List<int>> Words => field ??= IndexWords();

    /// <summary>The numbers of the texts in which the query begins, ascending.</summary>
    public IEnumerable<int> Holding(string query) =>
        query.Length > 2 && query[0] == ' ' && query.IndexOf(' ', 1) == query.Length - 1
            ? Words.GetValueOrDefault(query[1..^1]) ?? []
            : Scan(query);

    private IEnumerable<int> Scan(string query)
    {
        int text = 0, at = all.IndexOf(query, StringComparison.Ordinal);
        while (at >= 0 && at < all.Length)
        {
            while (ends[text] <= at) text++;
            yield return text;
            at = all.IndexOf(query, ends[text], StringComparison.Ordinal);
        }
    }

    private Dictionary<string, List<int>> IndexWords()
    {
        var words = new Dictionary<string, List<int>>();
        for (int text = 0; text < ends.Length; text++)
        {
            foreach (string word in all[(text == 0 ? 0 : ends[text - 1])..(ends[text] - 1)].Split(' ', StringSplitOptions.RemoveEmptyEntries))
            {
                var holding = CollectionsMarshal.GetValueRefOrAddDefault(words, word, out _) ??= [];
                if (holding is not [.., var last] || last != text) holding.Add(text);
            }
        }
        return words;
    }
}
