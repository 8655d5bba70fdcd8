using System.Text.RegularExpressions;
using CsvHelper;

namespace ContentService.Tools.Inputs;

/// <summary>A row of the simple form. <c>Index</c> counts the data rows from 0, those that were skipped too.</summary>
public sealed record SimpleRow(string Where, int Index, OrderedDictionary<string, string> Cells)
{
    public string this[string column] => Cells[column];
}

/// <summary>A row of the quoted form. Translators' files have the English text in one cell and the translation in another.</summary>
public sealed record QuotedRow(string Where, string[] Cells)
{
    public string this[int cell] => Cells[cell];

    public string In(string language, int english, int translated) => Cells[language == Entry.DefaultLocale ? english : translated];
}

/// <summary>The two forms in which the content team exports its spreadsheets. A malformed row is reported and left out.</summary>
public static partial class CsvFiles
{
    /// <summary>One line a row and no quotes: "[COM]" stands for a comma, "[NR]" for the escape of a line break.</summary>
    /// <exception cref="FormatException">The header repeats a column or lacks one of <paramref name="required"/>.</exception>
    public static List<SimpleRow> ReadSimple(string file, bool trim, string[] required, Action<string> malformed)
    {
        string[] lines = File.ReadAllLines(file), headers = lines.FirstOrDefault("").Split(',');
        if (headers.CountBy(header => header).FirstOrDefault(header => header.Value > 1).Key is { } twice)
            throw new FormatException($"{file}:1: the column \"{twice}\" stands twice.");
        if (required.Except(headers).FirstOrDefault() is { } missing)
            throw new FormatException($"{file}:1: the column \"{missing}\" is missing.");

        var rows = new List<SimpleRow>();
        foreach ((int index, string line) in lines.Skip(1).Index().Where(line => line.Item.Trim() != ""))
        {
            string where = $"{file}:{index + 2}";
            string[] cells = [.. line.Split(',').Select(cell => cell.Replace("[NR]", "\\n").Replace("[COM]", ","))];
            if (cells.Length < headers.Length)
                malformed($"{where}: {cells.Length} cells where the header has {headers.Length}; the row is skipped.");
            else
                rows.Add(new(where, index,
                    new(headers.Zip(cells, (header, cell) => KeyValuePair.Create(header, trim ? cell.Trim() : cell)))));
        }
        return rows;
    }

    /// <summary>Ordinary CSV, the header first. Within a cell a blank line parts paragraphs; other lines are joined with nothing.</summary>
    public static List<QuotedRow> ReadQuoted(string file, Action<string> malformed)
    {
        var form = new CsvReaderOptions { Separator = ',', HasHeader = false, TrimWhitespace = true, TrackLineNumbers = true };
        using var reader = CsvReader.FromFile(file, form);
        var rows = new List<QuotedRow>();
        while (reader.Read())
        {
            string where = $"{file}:{reader.LineNumber}";
            string[] cells = [.. reader.Current.ToArray().Select(cell => Paragraphs(cell.ReplaceLineEndings("\n")))];
            string? fault = reader.RawRecord.Count((byte)'"') % 2 == 1 ? "a quote is not closed"
                : rows.Count > 0 && cells.Length != rows[0].Cells.Length
                ? $"{cells.Length} cells where the header has {rows[0].Cells.Length}"
                : null;
            if (fault == null)
                rows.Add(new QuotedRow(where, cells));
            else if (rows.Count == 0)
                throw new FormatException($"{where}: {fault}.");
            else
                malformed($"{where}: {fault}; the row is skipped.");
        }
        return rows;
    }

    private static string Paragraphs(string cell) => string.Join("\n\n", BlankLines().Split(cell).Select(part => part.Replace("\n", "")));

    [GeneratedRegex(@"\s*\n\n+")]
    private static partial Regex BlankLines();
}
