/*
 * Derives the list of content types from sample values. Of puts the fixed patterns before the
 * entries of the space, groups both by content type and then by field name, and has Describe read
 * each field's type off the values collected for it. A content type with neither a pattern nor an
 * entry is therefore not listed.
 */
namespace ContentService.Local;

/// <summary>
/// The local service describes content types by the entries that it holds. Those that the tools make from spreadsheets also have
/// fields that no entry may use yet.
/// </summary>
internal static class ContentTypes
{
    private static readonly Entry[] Patterns =
    [
        Pattern("definition", "id", "objectIds", "text"),
        Pattern("latinName", "id", "name"),
        Pattern("pronunciationFile", "id", "structureIDs"),
        Pattern("uiText", "id", "text"),
        Pattern("structure", "objectId", "name", "associatedWords", "scene", "subregionId", "layerNotes", "fbxName", "otherNotes",
                "localizationNotes", "alphabeticalString")
            .With("systems", Json.Array()).With("region", Json.Array())
            .With("isLandmark", false).With("subregionButtonPress", 0).With("alphabeticalSortIndex", 0),
    ];

    /// <summary>
    /// The query is lazy and reads the entries only when enumerated, so callers have to consume it
    /// while they hold the lock on the space.
    /// </summary>
    public static IEnumerable<Json> Of(ContentSpace space) =>
        from entry in Patterns.Concat(space.Entries)
        where !entry.IsAsset
        group entry by entry.ContentType into type
        let fields = type.SelectMany(entry => entry.Fields.Members).GroupBy(field => field.Key, field => field.Value)
        select Json.Object(("sys", Json.Object(("id", type.Key))), ("fields", Json.Array(fields.Select(Describe))));

    private static Entry Pattern(string contentType, params string[] texts) =>
        texts.Aggregate(new Entry(contentType, ""), (entry, field) => entry.With(field, ""));

    private static Json Describe(IGrouping<string, Json> field)
    {
        KeyValuePair<string, Json>[] values = [.. field.SelectMany(byLocale => byLocale.Members)];
        // Patterns come first in the grouping, so an existing value of theirs decides the type
        // before any entry's does. A field without any value ends up as "Text".
        Json sample = values.Select(value => value.Value).FirstOrDefault(value => value.Exists, Json.None);
        string type = sample.Kind switch
        {
            JsonKind.Array => "Array",
            JsonKind.Object => sample["sys"].Exists ? "Link" : "Object",
            JsonKind.Number => "Number",
            JsonKind.Bool => "Boolean",
            _ => "Text",
        };
        // One value outside the default locale, in any entry, makes the field localized.
        return Json.Object(("id", field.Key), ("type", type), ("localized", values.Any(value => value.Key != Entry.DefaultLocale)));
    }
}
