using System.Globalization;

namespace Authoring.Records;

/// <summary>A language of the content, and how its atlases mark the left and the right one of a pair.</summary>
public sealed record Language(string Code, string Left, string Right, string SideWords, string? SortCulture = null)
{
    public static readonly Language English = new("en", ", L", ", R", "left|right");

    // Short forms where the full word would have to agree with the gender of the name.
    public static readonly Language[] All =
    [
        English,
        new("de", ", links", ", rechts", "links linker linkes|rechts rechter rechtes"),
        new("es", ", izq.", ", der.", "izq. izquierdo izquierda|der. derecho derecha"),
        new("fr", ", G", ", D", "gauche|droite"),
        new("it", ", sx", ", dx", "sx sinistro sinistra|dx destro destra"),
        new("ja", "（左）", "（右）", "左|右", "ja-JP"),
        new("zh-Hans", "（左）", "（右）", "左|右", "zh-CN"),
    ];

    /// <summary>
    /// The rows of a table that has the languages side by side. Where a tab is missing, each would have the next one's text; only a draft
    /// in English ends early.
    /// </summary>
    public static IEnumerable<TableRow> RowsOf(string file)
    {
        Table table = Table.Read(file);
        return table.Rows.FirstOrDefault(row => row.Cells.Count > 2 && row.Cells.Count != table.Columns.Count) is { } shifted
            ? throw new FormatException($"{shifted.Where}: {shifted.Cells.Count} cells for {table.Columns.Count} columns. Is a tab missing?")
            : table.Rows;
    }

    /// <summary>The order of a language without an alphabet: kana order for Japanese, pinyin order for Chinese.</summary>
    public StringComparer? Order => SortCulture is null ? null : StringComparer.Create(CultureInfo.GetCultureInfo(SortCulture), ignoreCase: false);

    public string Side(string side) => side switch { "L" => Left, "R" => Right, _ => "" };

    /// <summary>The side as people type it into the search, where the name has only a short form of it, or none.</summary>
    public string[] SideSearchWords(string side) => side == "" ? [] : [SideWords.Split('|')[side == "L" ? 0 : 1]];
}
