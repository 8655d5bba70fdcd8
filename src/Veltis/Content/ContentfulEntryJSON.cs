namespace Veltis.Content;

/// <summary>The system part of a content entry or of a link to one.</summary>
public sealed record ContentfulSystemDataJSON(string? id)
{
    internal static ContentfulSystemDataJSON? Of(Json owner) => owner["sys"].Exists ? new(owner["sys"]["id"].TextOrNull) : null;
}

/// <summary>The base of the typed records of content entries; each kind adds its own <c>fields</c>.</summary>
public class ContentfulEntryJSON(Json entry)
{
    public ContentfulSystemDataJSON? sys = ContentfulSystemDataJSON.Of(entry);

    public ContentfulEntryJSON() : this(Json.None) { }

    public string? getContentfulEntryID() => sys?.id;
}
