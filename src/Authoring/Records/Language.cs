using System.Globalization;

namespace Authoring.Records;

/// <summary>A language of the content, and how its atlases mark the left and the right one of a pair.</summary>
public sealed record Language(string Code, string Left, string Right, string? SortCulture = null)
{
    public static readonly Language English = new("en", ", L", ", R");

    // Short forms where the full word would have to agree with the gender of the name.
    public static readonly Language[] All =
    [
        English,
        new("de", ", links", ", rechts"),
        new("es", ", izq.", ", der."),
        new("fr", ", G", ", D"),
        new("it", ", sx", ", dx"),
        new("ja", "（左）", "（右）", "ja-JP"),
        new("zh-Hans", "（左）", "（右）", "zh-CN"),
    ];

    /// <summary>The order of a language without an alphabet: kana order for Japanese, pinyin order for Chinese.</summary>
    public StringComparer? Order => SortCulture is null ? null : StringComparer.Create(CultureInfo.GetCultureInfo(SortCulture), ignoreCase: false);

    public string Side(string side) => side switch { "L" => Left, "R" => Right, _ => "" };
}
