using System.Text.Encodings.Web;
using System.Text.Json;
using System.Text.Json.Nodes;

namespace Authoring.Records;

/// <summary>The JSON shapes that all content entries share.</summary>
public static class Entries
{
    private static readonly JsonSerializerOptions Readable = new() { Encoder = JavaScriptEncoder.UnsafeRelaxedJsonEscaping };

    public static string StructureEntryId(string structureId) => "s_" + structureId;

    public static JsonObject Link(string entryId) => new() { ["sys"] = new JsonObject { ["id"] = entryId } };

    public static JsonArray Links(IEnumerable<string> entryIds) => [.. entryIds.Select(Link)];

    public static JsonArray StructureLinks(IEnumerable<string> structureIds) => Links(structureIds.Select(StructureEntryId));

    public static JsonObject Entry(string entryId, JsonObject fields)
    {
        JsonObject entry = Link(entryId);
        entry["fields"] = fields;
        return entry;
    }

    public static string Text(JsonNode node) => node.ToJsonString(Readable);
}
