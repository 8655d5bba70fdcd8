namespace Veltis.Content;

/// <summary>How well a search hit matched.</summary>
[Flags]
public enum AppSearchPriority
{
    None = 0,
    Landmark = 1,
    MuscleIAP = 2,
    IDMatching = 4,
    LatinSomewhere = 8,
    LatinBeginning = 16,
    WordSomewhere = 32,
    AssetNameSomewhere = 64,
    WordBeginning = 128,
    WordMatching = 256,
    AssetNameBeginning = 512,
    AssetNameMatching = 1024,
}

public static class NameMatch
{
    /// <summary>A query whose first word is shorter must begin a word, or "ear" would find every view of the heart.</summary>
    private const int LeastLettersInsideWord = 4;

    /// <summary>Whether the query is the name, its beginning or some part of it, in capitals or not.</summary>
    public static AppSearchPriority Of(string name, string query) => PlaceOf(query, name, StringComparison.OrdinalIgnoreCase) switch
    {
        < 0 => AppSearchPriority.None,
        > 0 => AppSearchPriority.AssetNameSomewhere,
        _ => name.Length == query.Length ? AppSearchPriority.AssetNameMatching : AppSearchPriority.AssetNameBeginning,
    };

    /// <summary>Where a text holds the query, which may have to begin a word; -1 when it does not.</summary>
    public static int PlaceOf(string query, string text, StringComparison comparison = StringComparison.Ordinal) =>
        MayLieInside(query) ? text.IndexOf(query, comparison) : PlaceOfWord(query, text, comparison);

    /// <summary>Where a word of the text begins with the query; -1 when none does.</summary>
    public static int PlaceOfWord(string query, string text, StringComparison comparison = StringComparison.Ordinal)
    {
        int place = text.IndexOf(query, comparison);
        while (place > 0 && char.IsLetterOrDigit(text[place - 1])) place = text.IndexOf(query, place + 1, comparison);
        return place;
    }

    private static bool MayLieInside(string query)
    {
        int letters = 0;
        while (letters < query.Length && char.IsLetterOrDigit(query[letters]))
        {
            if (Vocabulary.IsSign(query[letters++])) return true;
        }
        return letters >= LeastLettersInsideWord;
    }
}

/// <summary>A search hit: the entry of every content list. Hits are compared by identity.</summary>
public sealed class PemrodAsset
{
    /// <summary>A content type id, or the kind of the list that made the hit ("view", "structure", "notecard" …).</summary>
    public string? type;

    /// <summary>What the kind needs beside the id to find the item, such as its systems or its scene; empty for content records.</summary>
    public string? system;

    public string? id;

    /// <summary>None for kinds that are not content records.</summary>
    public ContentfulContent? data;

    public AppSearchPriority priority;

    /// <summary>How much more it says than the query, where it was found only because it says that in other words.</summary>
    public int surplus;

    public string sortName = "";
    public string matchingWord = "";
}
