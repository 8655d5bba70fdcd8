using System.Text.RegularExpressions;

namespace Authoring.Texts;

/// <summary>Helps an author who has misspelt a name, or remembers only a part of it.</summary>
public static partial class Spelling
{
    private const int MostOffered = 4;
    private const float LeastLikeness = 0.4f;

    /// <summary>The known names that are most like the one that was written, the best first.</summary>
    public static string[] Nearest(string written, IEnumerable<string> known)
    {
        HashSet<string> wanted = PairsOf(written);
        var likely =
            from name in known
            let likeness = MathF.Max(LikenessTo(name), LikenessTo(Addition().Replace(name, "")))
            where likeness >= LeastLikeness
            orderby likeness descending, name.Length
            select name;
        return [.. likely.Take(MostOffered)];

        float LikenessTo(string name)
        {
            HashSet<string> pairs = PairsOf(name);
            return 2f * pairs.Count(wanted.Contains) / (pairs.Count + wanted.Count);
        }
    }

    /// <summary>The same, or else some of all there are.</summary>
    private static string Offer(string written, IReadOnlyCollection<string> known) =>
        string.Join(" or ", Nearest(written, known) is [_, ..] near ? near : known.Take(MostOffered));

    /// <exception cref="FormatException">An author's table says what can't be.</exception>
    public static void Expect(TableRow row, string column, string value, IReadOnlyCollection<string> known)
    {
        if (!known.Contains(value))
            throw new FormatException($"{row.Where}: \"{column}\" can't be \"{value}\", but for example {Offer(value, known)}.");
    }

    /// <summary>Each letter with the one after it, and the first with the blank before it.</summary>
    private static HashSet<string> PairsOf(string name)
    {
        string text = " " + name.ToLowerInvariant();
        return [.. Enumerable.Range(0, text.Length - 1).Select(at => text.Substring(at, 2))];
    }

    /// <summary>What nobody writes who looks for the patella: "(knee cap), L".</summary>
    [GeneratedRegex(@"( \(|, [LR]$).*")]
    private static partial Regex Addition();
}
