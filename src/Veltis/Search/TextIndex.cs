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

    /// <summary>The numbers of the texts in which the query begins, ascending.</summary>
    public IEnumerable<int> Holding(string query)
    {
        int text = 0, at = all.IndexOf(query, StringComparison.Ordinal);
        while (at >= 0 && at < all.Length)
        {
            while (ends[text] <= at) text++;
            yield return text;
            at = all.IndexOf(query, ends[text], StringComparison.Ordinal);
        }
    }
}
