namespace Veltis.Content;

/// <summary>A link from one content entry to another.</summary>
public sealed class ContentfulReferenceLinkJSON(Json link)
{
    public ContentfulSystemDataJSON? sys = ContentfulSystemDataJSON.Of(link);

    /// <summary>None when the field is absent.</summary>
    public static ContentfulReferenceLinkJSON? Read(Json field) => field.Exists ? new(field) : null;

    public static ContentfulReferenceLinkJSON[] ReadAll(Json field) =>
        [.. field.Items.Select(link => new ContentfulReferenceLinkJSON(link))];

    public static List<string> EntryIds(IEnumerable<ContentfulReferenceLinkJSON> links) =>
        [.. links.Select(link => link.getLinkEntryID()).OfType<string>()];

    public string? getLinkEntryID() => sys?.id;
}
