using System.Text.RegularExpressions;

namespace Veltis.Content;

// A number that says how many there are, and not which of them is meant.
public sealed partial class Vocabulary
{
    /// <summary>How a word ends that names several things. German vertebrae, which don't show it, have rows among the topics.</summary>
    private static readonly Dictionary<string, string> PluralEndings = new()
    {
        ["en"] = "(?<!cep|[suio])s|[^r]i|ae|teeth|feet",
        ["de"] = "(?<!ei)n|finger",
        ["es"] = "(?<!cep|[ui])s",
        ["fr"] = "(?<!cep|[ui])s|aux",
        ["it"] = "i|ossa|dita|paia|(?<!nt|ng|al|ar|or|on)e",
    };

    /// <summary>What stands between a number and the things that it counts, where words have no plural.</summary>
    private static readonly Dictionary<string, string> CountingWords = new()
    {
        ["ja"] = "(?:つ|個|本|対|枚|種類|組)(?!目)の?",
        ["zh-Hans"] = "[个块对根条颗节双只种]",
    };

    private Regex? count;

    /// <summary>"The 12 cranial nerves" are all of them, whereas "12th cranial nerve" and "cranial nerve 12" are one.</summary>
    public string WithoutCount(string query)
    {
        Match match = (count ??= CountOf(language)).Match(query);
        return match.Success && !Senses(match.Groups["before"].Value).Any() ? query.Remove(match.Index, match.Length) : query;
    }

    private static Regex CountOf(string language)
    {
        if (CountingWords.TryGetValue(language, out string? countingWord))
            return new($@"(?<![第\d一二三四五六七八九十])(?:\d+|[一二三四五六七八九十两]+){countingWord}");

        // Of each number the table has the word last by which one counts.
        var numbers = from row in Resources.LoadTableIfAny(Resource, "meaning", language)?.Rows ?? []
                      where char.IsAsciiDigit(row["meaning"][0])
                      select row.List(language)[^1];
        return new($@"^(?<before>(?:[\p{{L}}']+ )*?)(?:{string.Join('|', numbers.Prepend(@"\d+"))}) "
            + $@"(?=(?:[\p{{L}}-]+ ){{0,2}}?[\p{{L}}-]*(?:{PluralEndings[language]})\b)", RegexOptions.IgnoreCase);
    }
}
