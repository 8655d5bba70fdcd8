namespace ContentService.Tools.Uploads;

/// <summary>Reads and writes an entry in the management form, where each field maps language codes to values.</summary>
internal static class EntryFields
{
    public const string English = Entry.DefaultLocale;

    public static Json Body() => Json.Object(("fields", Json.Object()));

    public static string SysID(this Json entry) => entry["sys"]["id"].Text;

    public static Json Field(this Json entry, string field, string language = English) => entry["fields"][field][language];

    public static string ContentID(this Json entry) => entry.Field("id").Text;

    public static Json Set(this Json entry, string field, Json value) => entry.Set(field, English, value);

    public static Json Set(this Json entry, string field, string language, Json value)
    {
        if (!entry["fields"].Exists)
            entry["fields"] = Json.Object();
        if (!entry["fields"][field].Exists)
            entry["fields"][field] = Json.Object();
        entry["fields"][field][language] = value;
        return entry;
    }

    /// <summary>A listing in one language may give a field as its value or still by language.</summary>
    public static string? Listed(this Json item, string field, string language) =>
        item["fields"][field].TextOrNull ?? item.Field(field, language).TextOrNull;

    public static Json Copy(this Json entry) => Json.Parse(entry.ToString())!;
}
