namespace ContentService;

/// <summary>One record of the content service in all its languages: each field maps language codes to values.</summary>
public sealed class Entry(string contentType, string id)
{
    /// <summary>Assets are kept as entries of this content type.</summary>
    public const string AssetType = "asset";

    public const string DefaultLocale = "en", AllLocales = "*";

    public static IReadOnlyList<string> Locales { get; } = [DefaultLocale, "de", "es", "fr", "it", "ja", "zh-Hans"];

    private Json? published;

    public string ContentType => contentType;
    public string Id => id;
    public int Version { get; private set; } = 1;
    public Json Fields { get; private set; } = Json.Object();

    /// <summary>The fields as the delivery interface shows them; absent for an entry that was never published.</summary>
    public Json PublishedFields => published ?? Fields;

    public bool IsAsset => contentType == AssetType;

    public Json Link => LinkTo(id, IsAsset ? "Asset" : "Entry");

    public static Json LinkTo(string id, string linkType = "Entry") =>
        Json.Object(("sys", Json.Object(("type", "Link"), ("linkType", linkType), ("id", id))));

    public static Json LinksTo(IEnumerable<string> ids) => Json.Array(ids.Select(id => LinkTo(id)));

    public static Json AssetFile(string fileName) =>
        Json.Object(("url", $"//{LocalContentService.MediaHost}/{Uri.EscapeDataString(fileName)}"), ("fileName", fileName));

    /// <summary>Reads what <see cref="ToStored"/> wrote.</summary>
    public static Entry FromStored(Json stored) => new(stored["type"].Text, stored["id"].Text)
    {
        Version = Math.Max(1, stored["version"].Int),
        Fields = stored["fields"],
        published = stored.Has("published") ? stored["published"] : null,
    };

    public Json ToStored()
    {
        var stored = Json.Object(("type", contentType), ("id", id), ("fields", Fields));
        if (Version > 1)
            stored["version"] = Version;
        if (published != null)
            stored["published"] = published;
        return stored;
    }

    /// <summary>Sets a field that is the same in all languages. An absent value sets nothing.</summary>
    public Entry With(string field, Json value) => value.Exists ? With(field, DefaultLocale, value) : this;

    /// <summary>Sets a field in one language. A language without a value reads as English; an absent value prevents that.</summary>
    public Entry With(string field, string locale, Json value)
    {
        if (!Fields[field].Exists)
            Fields[field] = Json.Object();
        Fields[field][locale] = value;
        return this;
    }

    internal static Entry Draft(string contentType, string id, Json fields) =>
        new(contentType, id) { Fields = fields, published = Json.None };

    internal Entry Changed(Json fields) => new(contentType, id) { Version = Version + 1, Fields = fields, published = PublishedFields };

    internal Entry Published() => new(contentType, id) { Version = Version + 1, Fields = Fields };

    /// <summary>Takes the fields of another part of the same entry. Lists that both have are joined.</summary>
    internal void Join(Entry part)
    {
        foreach ((string field, Json values) in part.Fields.Members)
            foreach ((string locale, Json value) in values.Members)
                With(field, locale, value.Kind == JsonKind.Array ? Json.Array([.. Fields[field][locale].Items, .. value.Items]) : value);
    }
}
