namespace ContentService.Local;

/// <summary>The local service keeps no definitions of content types: it describes them by the entries that it holds.</summary>
internal static class ContentTypes
{
    public static IEnumerable<Json> Of(ContentSpace space) =>
        from entry in space.Entries
        where !entry.IsAsset
        group entry by entry.ContentType into type
        let fields = type.SelectMany(entry => entry.Fields.Members).GroupBy(field => field.Key, field => field.Value)
        select Json.Object(("sys", Json.Object(("id", type.Key))), ("fields", Json.Array(fields.Select(Describe))));

    private static Json Describe(IGrouping<string, Json> field)
    {
        KeyValuePair<string, Json>[] values = [.. field.SelectMany(byLocale => byLocale.Members)];
        Json sample = values.Select(value => value.Value).FirstOrDefault(value => value.Exists, Json.None);
        string type = sample.Kind switch
        {
            JsonKind.Array => "Array",
            JsonKind.Object => sample["sys"].Exists ? "Link" : "Object",
            JsonKind.Number => "Number",
            JsonKind.Bool => "Boolean",
            _ => "Text",
        };
        return Json.Object(("id", field.Key), ("type", type), ("localized", values.Any(value => value.Key != Entry.DefaultLocale)));
    }
}
