using System.Text.RegularExpressions;

namespace Veltis.Content;

/// <summary>
/// What the words of a language mean, so that a query finds a name that says the same in other words, another order or another
/// form: "7th rib", "kidney artery right". Both are read in the same way, whence a word that is read oddly does no harm.
/// </summary>
public sealed partial class Vocabulary
{
    private const int LongestPhrase = 4, LeastLetters = 3;
    private const string Resource = "search-words", InEveryLanguage = "all", SaysNothing = "=-", Joins = "=and";

    private static Vocabulary? current;

    private readonly string language;
    private readonly Dictionary<string, List<string>> meanings = [];
    private readonly (string Spelling, string Meaning)[] spellings;
    private readonly HashSet<string> endings = [];
    private readonly Dictionary<string, string> stems = [];
    private readonly Dictionary<string, (List<string> Senses, string? Part)[]> known = [];
    private readonly int longestSign;

    /// <summary>What stands between things that are named side by side.</summary>
    private readonly Regex joint;

    static Vocabulary() => World.OnReset(() => current = null);

    private Vocabulary(string language)
    {
        this.language = language;
        Table? words = Resources.LoadTableIfAny(Resource, "meaning", InEveryLanguage, language);
        (string Word, string Meaning)[] entries = [.. (words?.Rows ?? []).SelectMany(row =>
            row.List(language).Concat(row.List(InEveryLanguage)).Select(word => (word, MarkOf(row["meaning"]))))];
        spellings = [.. entries.Select(entry => (SearchFolding.Loosen(entry.Word.TrimStart('-')), entry.Meaning))];
        TellApart();
        foreach (var (word, meaning) in entries)
        {
            string key = KeyOf(word);
            meanings.TryAdd(key, []);
            meanings[key].Add(meaning);
            if (word.StartsWith('-')) endings.Add(key);
        }
        longestSign = meanings.Keys.Where(key => IsSign(key[0])).Select(key => key.Length).DefaultIfEmpty().Max();
        var joining = entries.Where(entry => entry.Meaning == Joins)
            .Select(entry => IsSign(entry.Word[0]) ? entry.Word : $@"\b{entry.Word}\b");
        joint = new($@"\s*(?:{string.Join('|', joining.Prepend("[,;/&+、，]"))})\s*", RegexOptions.IgnoreCase);
    }

    /// <summary>That of the current language.</summary>
    public static Vocabulary Current
    {
        get
        {
            string language = LocalizationManager.instance?.getLanguage() ?? "en";
            return current?.language == language ? current : current = new(language);
        }
    }

    /// <summary>How a meaning of the vocabulary is told from a word that is not in it.</summary>
    public static string MarkOf(string meaning) => "=" + meaning;

    public static bool IsMarked(string meaning) => meaning[0] == '=';

    /// <summary>
    /// What a name says: the first meaning of each word, or else its stem. Each is one object for all names, which are compared quicker so.
    /// </summary>
    public string[] Read(string text) => [.. Senses(text).Select(word => string.Intern(word.Senses[0])).Distinct()];

    /// <summary>All that each word of a text may mean, without those that say nothing.</summary>
    public IEnumerable<(List<string> Senses, string Text)> Senses(string text)
    {
        List<(string Key, string Text)> words = Words(text);
        for (int first = 0, length; first < words.Count; first += length)
        {
            List<string>? phrase = null;
            for (length = Math.Min(LongestPhrase, words.Count - first); length > 1; length--)
            {
                var keys = words.Skip(first).Take(length).Select(word => word.Key);
                if (meanings.TryGetValue(string.Join(' ', keys), out phrase)) break;
                // "Gall bladder" is one word too, but a single letter is a word by itself, such as the side in "lombal, G". Of "the
                // eye" all but "the" looks like an ending.
                string joined = keys.All(key => key.Length > 1) ? StemOf(string.Concat(keys)) : "";
                if (joined.Length > words[first].Key.Length && meanings.TryGetValue(joined, out phrase)) break;
            }
            foreach (var (senses, part) in phrase != null ? [(phrase, null)] : SensesOf(words[first].Key))
            {
                if (senses[0] is not (SaysNothing or Joins))
                    yield return (senses, part ?? string.Join(' ', words.Skip(first).Take(length).Select(word => word.Text)));
            }
        }
    }

    /// <summary>Whether the language makes one word of several, without a space.</summary>
    public bool JoinsWords => language == "de";

    /// <summary>A text as the names of the language are written.</summary>
    public string InOwnCharacters(string text) => language == "zh-Hans" ? TraditionalChinese.Simplify(text) : text;

    /// <summary>The pieces of a text between "and", commas and their like.</summary>
    public string[] PartedByAnd(string text) => Array.FindAll(joint.Split(text.Trim()), piece => piece != "");

    /// <summary>What the last word of a text may mean that is still being typed.</summary>
    public IEnumerable<string> Completions(string text)
    {
        string typed = SearchFolding.Loosen(text).Split(' ', '-', '\'')[^1];
        return typed.Length < LeastLetters
            ? []
            : spellings.Where(word => word.Spelling.StartsWith(typed, StringComparison.Ordinal)).Select(word => word.Meaning).Distinct();
    }

    /// <summary>Whether the letter is a word or a syllable, as in Japanese and Chinese, which set no spaces.</summary>
    public static bool IsSign(char letter) => letter >= '\u3005';

    [GeneratedRegex(@"(?<![\p{L}\d.])(?:X?(?:IX|IV|V?I{1,3})|X|V)(?![\p{L}\d.])")]
    private static partial Regex Roman();

    /// <summary>A numbered place such as a vertebra, a number with its ending, an initial, a word, or signs without spaces.</summary>
    [GeneratedRegex(@"(?<whole>[a-z]\d+(?![a-z]))|(?<number>\d+)(?:[a-z]{1,3}(?![a-z]))?|(?<whole>(?<![a-z])[a-z]\.)|(?<word>[a-z]+)"
        + @"|(?<signs>[々\u3041-\u3099ァ-ヺー\u3400-\u9FFF]+)")]
    private static partial Regex Word();

    /// <summary>As in "rib 02" and "T07".</summary>
    [GeneratedRegex(@"(?<!\d)0+(?=\d)")]
    private static partial Regex LeadingZeros();

    [GeneratedRegex("(?<=^[cf]?)oe|oe(?=a)|(?<=^[cf])ae|ae(?=[mst])")]
    private static partial Regex Diphthong();

    private static string Arabic(string roman) =>
        $"{Array.IndexOf(["", "I", "II", "III", "IV", "V", "VI", "VII", "VIII", "IX", "X", "XI", "XII"], roman)}";

    /// <summary>
    /// "Cara" and "caries" lose their endings to the same stem. Where such words mean different things, each stays as it is written,
    /// and so does one of which little would be left.
    /// </summary>
    private void TellApart()
    {
        var words = spellings.Where(entry => entry.Spelling.All(char.IsAsciiLetterLower))
            .ToLookup(entry => entry.Spelling, entry => entry.Meaning);
        foreach (var alike in words.GroupBy(word => StemOf(word.Key)).ToArray())
        {
            bool areOne = alike.Select(word => string.Join('|', word.Distinct().Order())).Distinct().Count() == 1;
            foreach (var word in alike.Where(word => !areOne || word.Key.Length >= 2 * alike.Key.Length)) stems[word.Key] = word.Key;
        }
    }

    private string KeyOf(string phrase) => string.Join(' ', Words(phrase, partsSigns: false).Select(word => word.Key));

    /// <summary>The words of a text without what their forms differ by. Signs are parted into those that are known and the rest.</summary>
    private List<(string Key, string Text)> Words(string text, bool partsSigns = true)
    {
        List<(string, string)> words = [];
        string loose = SearchFolding.Loosen(Roman().Replace(text, number => Arabic(number.Value)));
        foreach (Match match in Word().Matches(LeadingZeros().Replace(loose, "")))
        {
            if (match.Groups["number"] is { Success: true } number) words.Add((number.Value, match.Value));
            else if (match.Groups["word"].Success) words.Add((StemOf(match.Value), match.Value));
            else if (match.Groups["signs"].Success && partsSigns) words.AddRange(Signs(match.Value).Select(word => (word, word)));
            else words.Add((match.Value, match.Value));
        }
        return words;
    }

    private IEnumerable<string> Signs(string text)
    {
        int unknown = 0;
        for (int at = 0, length; at < text.Length; at += Math.Max(length, 1))
        {
            length = Math.Min(longestSign, text.Length - at);
            while (length > 0 && !meanings.ContainsKey(text.Substring(at, length))) length--;
            if (length == 0) continue;
            if (unknown < at) yield return text[unknown..at];
            yield return text.Substring(at, length);
            unknown = at + length;
        }
        if (unknown < text.Length) yield return text[unknown..];
    }

    /// <summary>Latin names begin with "pre", and German books write "prae" and "prä".</summary>
    private static string WithPrae(string word) => word.StartsWith("pre", StringComparison.Ordinal) ? "prae" + word[3..] : word;

    private string StemOf(string word)
    {
        if (stems.TryGetValue(word, out string? stem)) return stem;
        string rest = language switch
        {
            "en" => AsInAmerica(word),
            "de" => WithPrae(word).Replace("ae", "a").Replace("oe", "o").Replace("ue", "u"),
            "fr" when word.EndsWith("aux", StringComparison.Ordinal) => word[..^2] + "l",
            _ => word,
        };
        while (rest.Length > LeastLetters && EndingOf(rest) is > 0 and var ending) rest = rest[..^ending];
        return stems[word] = rest;
    }

    /// <summary>How many letters at the end change with number, gender or case.</summary>
    private int EndingOf(string word) => language == "de"
        ? word switch
        {
            [_, _, _, .., 'e', 'n' or 'r' or 's' or 'm'] or [_, _, _, .., 'u', 's' or 'm'] => 2,
            [.., 'e' or 'a'] or [.., not 's', 's'] or [.., 'l' or 'r', 'n'] => 1,
            _ => 0,
        }
        : word switch
        {
            [_, _, _, .., 'i', 'e', 'n', 'd', 'o'] when language == "es" => 5,
            [_, _, _, .., 'a' or 'e', 'n', 'd', 'o'] when language is "es" or "it" => 4,
            [.., 'a' or 'e' or 'i' or 'o' or 'u' or 'y' or 's' or 'x'] => 1,
            [_, _, _, .., 'u', 'm'] => 2,
            [_, _, _, _, .., 'i', 'n', 'g'] when language == "en" => 3,
            [_, _, _, _, .., 'e', 'd'] when language == "en" => 2,
            [.., 'c' or 'g', 'h'] when language == "it" => 1,
            _ => 0,
        };

    private static string AsInAmerica(string word) => Diphthong().Replace(word, "e").Replace("our", "or").Replace("isk", "isc") switch
    {
        [.., 'b' or 't', 'r', 'e'] american => american[..^2] + "er",
        [.., 'b' or 't', 'r', 'e', 's'] american => american[..^3] + "er",
        var american => american,
    };

    /// <summary>What each part of a word may mean, and that part, if it is not the whole word.</summary>
    private (List<string> Senses, string? Part)[] SensesOf(string word) => known.TryGetValue(word, out var found)
        ? found
        : known[word] = meanings.TryGetValue(word, out var senses) ? [(senses, null)] : Parts(word);

    /// <summary>"Handknochen" is a bone of the hand, and "breastbone" one of the breast.</summary>
    private (List<string> Senses, string? Part)[] Parts(string word)
    {
        if (char.IsAsciiDigit(word[0])) return [([MarkOf(word)], null)];
        if (word is [>= 'a' and <= 'z', >= '0' and <= '9', ..]) return [([MarkOf(word)], null), ([MarkOf(word[1..])], null)];
        for (int cut = LeastLetters; cut < word.Length && endings.Count > 0; cut++)
        {
            if (endings.Contains(word[cut..]))
                return [.. SensesOf(StemOf(word[..cut])).Select(part => (part.Senses, part.Part ?? word[..cut])), (meanings[word[cut..]], word[cut..])];
        }
        return [([word], null)];
    }
}
