namespace Authoring.Texts;

/// <summary>The texts of the interface, from every table in content/texts. What is not translated is English.</summary>
public sealed class UiTextEntries : EntryStep
{
    public const string Source = "texts";

    public override IEnumerable<string> Inputs => [Source];

    protected override IEnumerable<Entry> Read(BuildContext build)
    {
        var places = new Dictionary<string, string>();
        var texts = new List<Entry>();
        foreach (Table table in build.Files(Source, "*.tsv").Select(Table.Read))
        {
            if (table.Columns.Skip(1).Except(Entry.Locales).FirstOrDefault() is { } stray)
                throw new FormatException($"{table.Source}: the column \"{stray}\" is no language.");
            foreach (TableRow row in table.Rows)
            {
                if (row["id"] == "" || row["en"] == "")
                    throw new FormatException($"{row.Where}: a text needs an id and its English wording.");
                if (row.Cells.Count > table.Columns.Count) throw new FormatException($"{row.Where}: more cells than languages.");
                if (!places.TryAdd(row["id"], row.Where))
                    throw new FormatException($"{row.Where}: the id \"{row["id"]}\" is also used at {places[row["id"]]}.");
                texts.Add(Entries.UiText(row["id"]).With("id", row["id"]).WithEach("text", language => TextOf(table, row, language.Code)));
            }
        }
        return [.. texts, Entries.UiTextList(texts)];
    }

    // Blanks at the edge of a cell are written as escapes, because nobody sees them in a diff and editors trim them.
    private static string TextOf(Table table, TableRow row, string language) =>
        (table.Columns.Contains(language) && row[language] != "" ? row[language] : row["en"]).Replace(@"\s", " ");
}
