namespace Authoring.Texts;

/// <summary>Writes one UI text file for each language column of the table of UI texts.</summary>
public sealed class UiTextStep : IBuildStep
{
    public const string Source = "texts/ui.tsv";

    public IEnumerable<string> Inputs => [Source];

    public void Run(BuildContext build)
    {
        var table = build.ReadTable(Source);
        var rows = CheckedRows(table);
        foreach (string language in table.Columns.Skip(1))
        {
            var texts = rows.Select(row => Json.Object(("fields", Json.Object(("id", row["id"]), ("text", TextOf(row, language))))));
            var file = Entries.Entry("uitext_list", Json.Object(("id", "uitext_list"), ("uiText", Json.Array(texts))));
            build.Write($"Contentful/uiText/uiText_{language}.txt", file.ToString());
        }
    }

    private static IReadOnlyList<TableRow> CheckedRows(Table table)
    {
        var ids = new HashSet<string>();
        foreach (var row in table.Rows)
        {
            if (row["id"] == "" || row["en"] == "") throw new FormatException($"{row.Where}: a text needs an id and its English wording.");
            if (row.Cells.Count > table.Columns.Count) throw new FormatException($"{row.Where}: more cells than languages.");
            if (!ids.Add(row["id"])) throw new FormatException($"{row.Where}: the id \"{row["id"]}\" is used twice.");
        }
        return table.Rows;
    }

    // Blanks at the edge of a cell are written as escapes, because nobody sees them in a diff and editors trim them.
    private static string TextOf(TableRow row, string language) =>
        (row[language] == "" ? row["en"] : row[language]).Replace(@"\s", " ").Replace(@"\_", "\u00A0");
}
