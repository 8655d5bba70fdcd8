using System.Text;

namespace Veltis.Content;

/// <summary>Brings names and queries into the form in which they are compared.</summary>
internal static class SearchFolding
{
    private const char FirstKatakana = 'ァ', LastKatakana = 'ヶ', FirstHiragana = 'ぁ';

    private static readonly (string Letters, string Plain)[] GermanWithoutE = [("ä", "a"), ("ö", "o"), ("ß", "s"), ("ü", "u")];
    private static readonly (string Letters, string Plain)[] Ligatures = [("æ", "ae"), ("œ", "oe"), ("ß", "ss"), ("’", "'")];

    /// <summary>Characters that anatomists and everyone else write differently.</summary>
    private static readonly (string Letters, string Plain)[] JapaneseVariants =
        [("靭靫", "靱"), ("頚", "頸"), ("膣", "腟"), ("囊", "嚢"), ("彎", "弯"), ("鼡", "鼠"), ("蹊", "径"), ("繊", "線"), ("頰", "頬")];

    private static readonly Dictionary<string, (string Letters, string Plain)[]> Replacements = new()
    {
        ["de"] = [("ä", "ae"), ("ö", "oe"), ("ß", "ss"), ("ü", "ue")],
        ["es"] = [("á", "a"), ("é", "e"), ("í", "i"), ("ñ", "n"), ("ó", "o"), ("úü", "u")],
        ["fr"] = [("àâæ", "a"), ("ç", "c"), ("éèêë", "e"), ("ïî", "i"), ("ôœ", "o"), ("ùûü", "u"), ("ÿ", "y")],
        ["it"] = [("à", "a"), ("éè", "e"), ("ì", "i"), ("óò", "o"), ("ù", "u")],
        ["ja"] = JapaneseVariants,
    };

    public static string Fold(string term, string language) => Replace(Bare(term), Replacements.GetValueOrDefault(language, []));

    /// <summary>German only: for those who type "a", not "ae", where they have no "ä".</summary>
    public static string? FoldAlternative(string term, string language) => language == "de" ? Replace(Bare(term), GermanWithoutE) : null;

    /// <summary>The same in every language: without any accent, full-width letters as plain ones, katakana as hiragana.</summary>
    public static string Loosen(string text)
    {
        text = text.ToLowerInvariant();
        if (Ascii.IsValid(text)) return text;

        // Going through the runes mends half a surrogate pair, which normalising would throw on.
        string whole = text.Any(char.IsSurrogate) ? string.Concat(text.EnumerateRunes()) : text;
        var loose = new StringBuilder();
        foreach (char letter in Replace(Replace(whole, Ligatures), JapaneseVariants).Replace('\uFFFE', ' ')
            .Normalize(NormalizationForm.FormKD))
        {
            if (letter is >= FirstKatakana and <= LastKatakana) loose.Append((char)(letter - FirstKatakana + FirstHiragana));
            else if (letter is < '\u0300' or > '\u036F') loose.Append(letter);
        }
        return loose.ToString();
    }

    private static string Bare(string term) => After('(', ')', After('[', ']', term.ToLowerInvariant())).Trim();

    private static string After(char opening, char closing, string text) =>
        text.StartsWith(opening) ? text[(text.IndexOf(closing) + 1)..].Trim() : text;

    private static string Replace(string text, (string Letters, string Plain)[] table)
    {
        if (Ascii.IsValid(text)) return text;
        foreach (var (letters, plain) in table)
        {
            foreach (char letter in letters) text = text.Replace(letter.ToString(), plain);
        }
        return text;
    }
}
