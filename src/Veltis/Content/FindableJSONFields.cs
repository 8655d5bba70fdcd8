namespace Veltis.Content;

/// <summary>The fields by which the search finds a view, a quiz, a muscle action or a film.</summary>
public abstract class FindableJSONFields(Json json)
{
    public string id { get; } = json["id"].Text;
    public string name { get; } = json["name"].Text;
    public string associatedWords { get; } = json["associatedWords"].Text;
    public ContentfulReferenceLinkJSON[] associatedStructures { get; } = ContentfulReferenceLinkJSON.ReadAll(json["associatedStructures"]);

    public string[] SearchWords => SplitWords(associatedWords);

    public static string[] SplitWords(string words) =>
        words.Split('|', StringSplitOptions.TrimEntries | StringSplitOptions.RemoveEmptyEntries);

    public List<string> getAssociatedStructureContentfulEntryIDs() => ContentfulReferenceLinkJSON.EntryIds(associatedStructures);
}
