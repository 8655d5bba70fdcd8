namespace Authoring.Records;

public static class Definitions
{
    /// <summary>The block that is shown where neither a structure nor any group above it has one, and the entry id it is asked for by.</summary>
    private const string DefaultKey = "default", DefaultEntryId = "40MhjAkBnWYu4mmI4WU04G";

    /// <summary>Ships one file for each definition and answers the entry id by structure id.</summary>
    public static Dictionary<string, string> Ship(BuildContext build, Structures structures)
    {
        var links = new Dictionary<string, string>();
        foreach (TextBlock block in TextBlock.ReadAll(build.Files("definitions", "*.txt").Concat(build.Files(CloseUpStep.Folder, "definitions.txt"))))
        {
            string entryId = block.Key == DefaultKey ? DefaultEntryId : "d_" + block.Key;
            foreach (string id in block.StructureIds(block.Head, structures))
                if (!links.TryAdd(id, entryId))
                    throw block.Fault($"names {id}, which already has the definition {links[id]}");

            var texts = Json.Object();
            foreach (Language language in Language.All)
                texts[language.Code] = block.Text(language);
            var fields = Json.Object(("id", "def_" + block.Key), ("text", texts));
            build.Write($"Contentful/definitions/{entryId}.txt", Entries.Entry(entryId, fields).ToString());
        }
        foreach (BodyPart part in structures.Parts)
            if (structures.Lineage(part).FirstOrDefault(same => links.ContainsKey(same.Id)) is { } defined)
                links[part.Id] = links[defined.Id];
        return links;
    }
}
