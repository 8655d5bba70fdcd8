namespace Authoring.Road;

/// <summary>The entries that several kinds of content make or add to.</summary>
public static class Entries
{
    /// <summary>The downloads find the program's own lists by it.</summary>
    public const string AppName = "veltis";

    /// <summary>An entry whose content id is also its entry id.</summary>
    public static Entry Named(string contentType, string id) => new Entry(contentType, id).With("id", id);

    public static Entry Asset(string fileName) => new Entry(Entry.AssetType, "a_" + fileName).With("file", Entry.AssetFile(fileName));

    public static Entry Structure(string structureId) => new("structure", "s_" + structureId);

    public static Json StructureLinks(IEnumerable<string> structureIds) => structureIds.Select(Structure).Links();

    public static Entry UiText(string textId) => new("uiText", "t_" + textId);

    /// <summary>What makes texts ship with those of the interface.</summary>
    public static Entry UiTextList(IEnumerable<Entry> texts) => Named("uiTextList", AppName + "_uitext_list").With("uiText", texts.Links());

    public static Json Links(this IEnumerable<Entry> entries) => Json.Array(entries.Select(entry => entry.Link));

    /// <summary>Sets a field in every language. Where the value is absent the field is, and does not read as English.</summary>
    public static Entry WithEach(this Entry entry, string field, Func<Language, Json> valueIn)
    {
        foreach (Language language in Language.All)
            if (valueIn(language) is var value && (value.Exists || entry.Fields[field][Entry.DefaultLocale].Exists))
                entry.With(field, language.Code, value);
        return entry;
    }
}
