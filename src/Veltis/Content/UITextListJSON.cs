namespace Veltis.Content;

public sealed record UITextJSONFields(string? id, string? text);

public sealed record UITextListJSONFields(string? id, UITextJSON[] uiText);

/// <summary>One UI text in one language.</summary>
public sealed class UITextJSON(Json entry) : ContentfulEntryJSON(entry)
{
    public UITextJSONFields fields = new(entry["fields"]["id"].TextOrNull, entry["fields"]["text"].TextOrNull);
}

/// <summary>The UI text file of one language.</summary>
public sealed class UITextListJSON(Json entry) : ContentfulEntryJSON(entry)
{
    public UITextListJSONFields fields =
        new(entry["fields"]["id"].TextOrNull, [.. entry["fields"]["uiText"].Items.Select(text => new UITextJSON(text))]);
}
