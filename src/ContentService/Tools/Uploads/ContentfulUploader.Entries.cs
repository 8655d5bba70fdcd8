/*
 * Turns the rows of a CSV file into entry bodies and, if asked, stores them. ColumnMap says which
 * field and language a column feeds. Convert fetches the content type for its field types, and
 * BodyOf and ValueOf build one typed body per row. ConvertCSVToEntries stops there and leaves the
 * bodies in currentCSVJSONList, while MakeEntriesFromCSV passes them on to MakeEntry, which
 * creates or updates. A FormatException from a cell costs only its own row.
 */
using System.Globalization;

namespace ContentService.Tools.Uploads;

/// <summary>
/// Which field each column of a file goes into: "scene", or with a language "name.de". A field that does not exist takes nothing.
/// </summary>
public sealed class ColumnMap : OrderedDictionary<string, string>
{
    /// <summary>Adds a column for each language, named by the prefix and the language's code without its hyphen.</summary>
    public ColumnMap Each(string prefix, string field, bool withEnglish = true)
    {
        // Without English the first locale is left out, so English must stand first in
        // Entry.Locales. With prefix "name_" and field "name", a code "xx-YY" gives the column
        // "name_xxYY" for "name.xx-YY".
        foreach (string language in Entry.Locales.Skip(withEnglish ? 0 : 1))
            Add(prefix + language.Replace("-", ""), $"{field}.{language}");
        return this;
    }

    public ColumnMap With(string column, string field)
    {
        Add(column, field);
        return this;
    }
}

// From the rows of a simple file to entries.
public sealed partial class ContentfulUploader
{
    /// <summary>
    /// The bodies of the latest conversion, without the rows that were skipped for a bad cell.
    /// </summary>
    public IReadOnlyList<Json> currentCSVJSONList { get; private set; } = [];

    /// <summary>False when the content type, which says what kind of value each field takes, can't be had.</summary>
    public async Task<bool> ConvertCSVToEntries(string fileName, string contentType, ColumnMap columnsToFields, bool trim) =>
        await Convert(ParseCSV(fileName, trim), contentType, columnsToFields) != null;

    /// <summary>Creates the entries that the service lacks and updates the others. Answers the rows that made an entry.</summary>
    public async Task<List<SimpleRow>> MakeEntriesFromCSV(
        string fileName, string contentType, ColumnMap columnsToFields, string idField, bool warnIfExists, bool trim,
            params string[] required)
    {
        // The ID field must be mapped without a language: "id" is found, "id.de" is not, and First
        // throws when nothing matches.
        string idColumn = columnsToFields.First(column => column.Value == idField).Key;
        var bodies = await Convert(ParseCSV(fileName, trim, [idColumn, .. required]), contentType, columnsToFields) ?? [];
        var done = new List<SimpleRow>();
        foreach ((SimpleRow row, Json body) in Counted(bodies))
        {
            if (!body.Field(idField).Exists)
                Error($"{row.Where}: \"{idColumn}\" is empty; the row is skipped.");
            else if (await MakeEntry(contentType, idField, body, warnIfExists) != null)
                done.Add(row);
        }
        return done;
    }

    /// <summary>
    /// Throws FormatException for a cell that does not fit, which Convert turns into a skipped row.
    /// Numbers are read the same way on any machine: "1.5" passes and "1,5" does not. Text that
    /// parses to infinity or NaN is refused too.
    /// </summary>
    private static Json ValueOf(string cell, string type) => type switch
    {
        "Integer" or "Number" or "Decimal" => double.TryParse(cell, NumberStyles.Float, CultureInfo.InvariantCulture, out double number)
            && double.IsFinite(number) ? number : throw new FormatException($"\"{cell}\" is no number"),
        "Boolean" => bool.TryParse(cell, out bool truth) ? truth : throw new FormatException($"\"{cell}\" is neither true nor false"),
        "Array" => Json.Array(Parts(cell).Select(part => (Json)part)),
        _ => cell,
    };

    private async Task<List<(SimpleRow Row, Json Body)>?> Convert(List<SimpleRow> rows, string contentType, ColumnMap columns)
    {
        // Emptied before the request, so that a failed one does not leave the bodies of an earlier
        // file behind.
        currentCSVJSONList = [];
        if (await GetContentType(contentType) is not { } definition)
            return null;

        ILookup<string, string> types = definition["fields"].Items.ToLookup(field => field["id"].Text, field => field["type"].Text);
        var bodies = new List<(SimpleRow Row, Json Body)>();
        foreach (SimpleRow row in rows)
        {
            try
            {
                bodies.Add((row, BodyOf(row, columns, types)));
            }
            catch (FormatException fault)
            {
                Error($"{row.Where}: {fault.Message}; the row is skipped.");
            }
        }
        currentCSVJSONList = [.. bodies.Select(pair => pair.Body)];
        return bodies;
    }

    private Json BodyOf(SimpleRow row, ColumnMap columns, ILookup<string, string> types)
    {
        Json body = EntryFields.Body();
        // Empty cells are dropped before the column check, so an unknown column is a fault only in
        // rows that fill it.
        foreach ((string column, string cell) in row.Cells.Where(cell => cell.Value != ""))
        {
            // "name.de" splits into field and language; "scene" has no second part and is stored
            // under English below.
            string[] path = columns.TryGetValue(column, out string? mapped)
                ? mapped.Split('.')
                : throw new FormatException($"\"{column}\" is no known column");
            if (types[path[0]].FirstOrDefault() is not { } type)
                continue;
            Json value = ValueOf(cell, type);
            if (value.Kind == JsonKind.Number)
                Say($"fieldKey: {path[0]} type: {type}");
            body.Set(path[0], path.ElementAtOrDefault(1) ?? English, value);
        }
        return body;
    }

    /// <summary>
    /// Null means that a request failed, so the row is not counted as done. An entry that is
    /// already there and only warned about is returned, and its row does count.
    /// </summary>
    private async Task<Json?> MakeEntry(string contentType, string idField, Json body, bool warnIfExists)
    {
        if (await QueryEntriesWithValue(contentType, idField, body.Field(idField).Text) is not { } known)
            return null;
        if (!known.Exists)
        {
            Say("Entry to make:\n" + body);
            return await CreateEntry(contentType, body);
        }
        if (warnIfExists)
        {
            Skip("The following entry was not created because it already exists.\n" + body, LogLevel.Error);
            return known;
        }
        // A field in the body replaces the stored one whole, and stored fields that the body lacks
        // stay as they are.
        foreach ((string field, Json values) in body["fields"].Members)
            known["fields"][field] = values;
        Say("Modifying:\n" + known);
        return await SaveEntry(known);
    }
}
