/*
 * Splits tab-separated text into rows whose cells are found by column name. The Table constructor
 * filters and numbers the lines, takes the first one left as the header and hands itself to each
 * TableRow, which resolves names through IndexOf on access. Cells stay text until asked for, so a
 * malformed number throws a FormatException when it is read, not when the table is loaded.
 */
using System.Globalization;

namespace Engine.Assets;

/// <summary>Tab-separated text under a header line. Empty lines and lines that start with "# " are skipped.</summary>
public sealed class Table
{
    private readonly Dictionary<string, int> columnIndex;

    /// <summary><paramref name="source"/> names the table in error messages.</summary>
    public Table(string text, string source = "table")
    {
        Source = source;
        var lines = text.Split('\n')
            .Select((line, index) => (Text: line.TrimEnd('\r'), Number: index + 1))
            .Where(line => line.Text != "" && !line.Text.StartsWith("# ", StringComparison.Ordinal))
            .ToList();
        Columns = lines.Count > 0 ? lines[0].Text.Split('\t') : [];
        // Of columns with the same name the first wins; without DistinctBy the dictionary would
        // throw.
        columnIndex = Columns.Index().DistinctBy(column => column.Item).ToDictionary(column => column.Item, column => column.Index);
        Rows = [.. lines.Skip(1).Select(line => new TableRow(this, line.Text.Split('\t'), line.Number))];
    }

    public string Source { get; }
    public IReadOnlyList<string> Columns { get; }
    public IReadOnlyList<TableRow> Rows { get; }

    public static Table Read(string path) => new(File.ReadAllText(path), path);

    internal int IndexOf(string column) =>
        columnIndex.TryGetValue(column, out int index) ? index : throw new FormatException($"{Source} has no column \"{column}\".");
}

public sealed class TableRow(Table table, string[] cells, int line)
{
    /// <summary>File and line, for error messages.</summary>
    public string Where => $"{table.Source}:{line}";

    public IReadOnlyList<string> Cells => cells;

    /// <summary>"" where the row ends early.</summary>
    public string this[string column] => cells.ElementAtOrDefault(table.IndexOf(column)) ?? "";

    /// <summary>For a column that the table may leave out; "" then.</summary>
    public string Optional(string column) => table.Columns.Contains(column) ? this[column] : "";

    public float Float(string column, float whenEmpty = 0)
    {
        if (this[column] == "") return whenEmpty;
        return float.TryParse(this[column], NumberStyles.Float, CultureInfo.InvariantCulture, out float value)
            ? value
            : throw new FormatException($"{Where}: \"{this[column]}\" is no number.");
    }

    /// <summary>
    /// Goes through float, so "2.9" gives 2, and whole numbers above 16,777,216 can come out
    /// rounded.
    /// </summary>
    public int Int(string column, int whenEmpty = 0) => (int)Float(column, whenEmpty);

    /// <summary>
    /// Empty parts are dropped: "a||b" gives two items, an empty cell none.
    /// </summary>
    public string[] List(string column, char separator = '|') => this[column].Split(separator, StringSplitOptions.RemoveEmptyEntries);
}
