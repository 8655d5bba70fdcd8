namespace ContentService.Tools.SourceText;

/// <summary>Characters, words and lines of source text. A carriage return is an ordinary character here.</summary>
public static class StringHelper
{
    public const string numericalChars = "0123456789";
    public const string validNameChars = "abcdefghijklmnopqrstuvwxyzABCDEFGHIJKLMNOPQRSTUVWXYZ_";

    private const string Whitespace = " \t\n";

    public static bool IsLetterChar(char c) => validNameChars.Contains(c);

    public static bool IsWhitespace(char c) => Whitespace.Contains(c);

    public static bool ContainsNumberChar(string str) => str.Any(numericalChars.Contains);

    public static int GetStartingWhitespaceNum(string str) => str.Length - str.TrimStart().Length;

    public static int GetStartingWhitespaceNumIncludingTabs(string str) => str.Length - str.TrimStart(' ', '\t').Length;

    public static int GetEndingWhitespaceNum(string str) => str.Length - str.TrimEnd().Length;

    /// <summary>The word at a position; on a blank, the word that follows it directly.</summary>
    public static string GetWord(string str, int index)
    {
        int start = str.AsSpan(0, index + 1).LastIndexOfAny(Whitespace) + 1;
        return string.Concat(str.Skip(start).TakeWhile(c => !IsWhitespace(c)));
    }

    public static char GetNextNonWhitespaceChar(string str, int startIndex) => GetNextNonWhitespaceChar(str, startIndex, out _);

    /// <summary>The zero character, at -1, when there is none.</summary>
    public static char GetNextNonWhitespaceChar(string str, int startIndex, out int index)
    {
        int offset = str.AsSpan(Math.Min(startIndex, str.Length)).IndexOfAnyExcept(Whitespace);
        index = offset < 0 ? -1 : startIndex + offset;
        return index < 0 ? '\0' : str[index];
    }

    public static string GetDataFromLines(IEnumerable<string> lines) => string.Join('\n', lines);

    /// <summary>A line feed at the very end starts no further line.</summary>
    public static List<string> GetLinesFromData(string? data) => [.. (data is [.., '\n'] ? data[..^1] : data ?? "").Split('\n')];
}

public static class LineHelper
{
    public static List<string> GetListWithoutEmpties(string[] array) =>
        [.. array.Select(item => item.Trim(' ', '\t')).Where(item => item != "")];
}

public static class TypeHelper
{
    public static bool IsArray(string type) => type is { Length: > 2 } and [.., ']'];

    public static string GetCSType(string UStype) => UStype.Replace("boolean", "bool").Replace("String", "string");
}
