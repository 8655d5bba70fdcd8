/*
 * Builds entries and the links between them from ids; a structure's entry id is its own id with
 * "s_" in front, both where it is defined and where it is linked to.
 */
namespace Authoring.Records;

/// <summary>The JSON shapes that all content entries share.</summary>
public static class Entries
{
    public static string StructureEntryId(string structureId) => "s_" + structureId;

    public static Json Link(string entryId) => Json.Object(("sys", Json.Object(("id", entryId))));

    public static Json Links(IEnumerable<string> entryIds) => Json.Array(entryIds.Select(Link));

    public static Json StructureLinks(IEnumerable<string> structureIds) => Links(structureIds.Select(StructureEntryId));

    public static Json Entry(string entryId, Json fields)
    {
        // An entry starts as a link to itself, because both carry their id under sys.
        Json entry = Link(entryId);
        entry["fields"] = fields;
        return entry;
    }
}
