namespace Veltis.Content;

/// <summary>Texts by id. Reading never fails: an id that is not there gives <paramref name="missing"/>.</summary>
public sealed class TextTable(string missing)
{
    private readonly Dictionary<string, string> texts = [];

    public int Count => texts.Count;

    public string this[string? id] => Find(id) ?? missing;

    /// <summary>Null when the id is not there.</summary>
    public string? Find(string? id) => string.IsNullOrEmpty(id) ? null : texts.GetValueOrDefault(id);

    /// <summary>An id that has exactly this text, if there is one.</summary>
    public string? IdOf(string text) => texts.FirstOrDefault(entry => entry.Value == text).Key;

    public bool ContainsKey(string? id) => Find(id) != null;

    /// <summary>The first text given for an id stays.</summary>
    public void Add(string id, string text) => texts.TryAdd(id, text);

    public void Clear() => texts.Clear();
}

/// <summary>A text table for each body system. Whatever is not there reads as "".</summary>
public sealed class SystemTextTables
{
    private readonly Dictionary<string, TextTable> tables = [];

    public int Count => tables.Values.Sum(table => table.Count);

    public TextTable this[string systemID] => tables.TryGetValue(systemID, out var table) ? table : tables[systemID] = new TextTable("");

    public void Clear() => tables.Clear();
}
