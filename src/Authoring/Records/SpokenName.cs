using System.Text.RegularExpressions;

namespace Authoring.Records;

/// <summary>An English name as it is said aloud: without brackets and side, its short forms spelt out.</summary>
public sealed partial record SpokenName(string Text)
{
    private static readonly string[] Numerals = ["I", "II", "III", "IV", "V", "VI", "VII", "VIII", "IX", "X", "XI", "XII"];

    private static readonly (Regex Pattern, string Replacement)[] Rewrites =
    [
        .. new[]
        {
            (@"^(Male|Female) \(skin\)$", "$1 skin"),
            (@"^(Male|Female) \(skin\) (.+)", "$1 skin, $2"),
            (@"\s*\([^)]*\)|\*|, [LR]( half)?$", ""),
            (@"(?<![0-9])0+(?=[0-9])", ""),
            (@"^CN ([0-9]+)(-[0-9])?", "Cranial nerve $1,"),
            (@"([0-9])-([A-Z]?[0-9])", "$1 to $2"),
            (@"\b([A-Z])([0-9])", "$1 $2"),
            (@"\bLAD\b", "L.A.D."),
        }.Select(rewrite => (new Regex(rewrite.Item1), rewrite.Item2)),
    ];

    /// <summary>The name of its sound file, which holds nothing but letters, digits and underscores.</summary>
    public string Clip => NotPlain().Replace(Text.ToLowerInvariant(), "_").Trim('_');

    public static SpokenName Of(string name)
    {
        string text = Rewrites.Aggregate(name, (sofar, rewrite) => rewrite.Pattern.Replace(sofar, rewrite.Replacement));
        return new SpokenName(Numeral().Replace(text, match => Array.IndexOf(Numerals, match.Value) is int i and >= 0 ? $"{i + 1}" : match.Value));
    }

    /// <summary>The text for the speaker, with phonemes in place of the words that it would get wrong.</summary>
    public string Respelt(IReadOnlyDictionary<string, string> phonemes) =>
        Word().Replace(Text, word => phonemes.TryGetValue(word.Value.ToLowerInvariant(), out string? sounds) ? $"[[{sounds}]]" : word.Value);

    [GeneratedRegex("[^a-z0-9]+")]
    private static partial Regex NotPlain();

    [GeneratedRegex(@"\b[IVX]+\b")]
    private static partial Regex Numeral();

    [GeneratedRegex("[A-Za-z]+")]
    private static partial Regex Word();
}
