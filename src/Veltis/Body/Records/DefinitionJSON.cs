namespace Veltis.Body;

/// <summary>The definition of a structure, in all languages.</summary>
public sealed class DefinitionJSON(Json entry) : ContentfulEntryJSON(entry)
{
    public DefinitionJSONFields fields { get; } = new(new(entry["fields"]["text"]));

    public static DefinitionJSON CreateFromJSON(string text) => new(Json.Parse(text) ?? Json.None);
}

public sealed record DefinitionJSONFields(DefinitionJSONLocalizedText text);

public sealed class DefinitionJSONLocalizedText(Json texts)
{
    /// <summary>A text that the file lacks reads as "".</summary>
    public string ReturnStringForLocale(string locale)
    {
        if (LocalizationManager.supportedLanguages.Contains(locale)) return texts[locale].Text;
        Log.Error($"Warning! No locale recognized for: {locale} Defaulting to english");
        return texts["en"].Text;
    }
}
