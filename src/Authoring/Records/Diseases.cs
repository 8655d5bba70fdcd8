/*
 * Writes a file for each disease in each language and collects pairs of structure and disease,
 * which become the lookup that the records take their links from. The structure lists and the head
 * are read once for a disease, while wording and sort place are taken anew for each language. The
 * places need all blocks, so they are ranked before the first file is written.
 */
namespace Authoring.Records;

public static class Diseases
{
    /// <summary>Ships one file for each disease and language, and answers the entry ids by structure id.</summary>
    public static ILookup<string, string> Ship(BuildContext build, Structures structures)
    {
        var links = new List<(string Structure, string Disease)>();
        TextBlock[] blocks = [.. TextBlock.ReadAll(build.Files("diseases", "*.txt"))];
        var places = Language.All.ToDictionary(language => language, language => InReadingOrder(blocks, language));
        foreach (TextBlock block in blocks)
        {
            string entryId = "n_" + block.Key;
            Dictionary<string, string> head = ReadHead(block);
            string[] subtrees = block.StructureIds(head["all"], structures), specific = block.StructureIds(head["only"], structures);
            // Union keeps a structure named under both all: and only: from getting the same
            // disease twice. Pairs are added block by block, so a structure's diseases stand in
            // the order of the blocks.
            links.AddRange(subtrees.Union(specific).Select(id => (id, entryId)));
            foreach (Language language in Language.All)
            {
                (string name, string text, string? reading) = Wording(block, language);
                // Places count from 1; where the language has no order the list is empty, so
                // IndexOf gives -1 and sort is 0.
                var fields = Json.Object(
                    ("id", "nih_" + block.Key),
                    ("gender", head["sex"]),
                    ("name", name),
                    ("text", text),
                    ("sort", places[language].IndexOf(block) + 1),
                    ("structuresThatApplyToAllChildren", Entries.StructureLinks(subtrees)),
                    ("structuresThatAreSpecific", Entries.StructureLinks(specific)),
                    ("hiraganaText", reading ?? ""));
                // The entry id is the same in every language, so the language code in the file
                // name keeps the files apart.
                build.Write($"Contentful/nih/{entryId}_{language.Code}.txt", Entries.Entry(entryId, fields).ToString());
            }
        }
        // A lookup answers an unknown structure with an empty sequence, so structures without
        // diseases need no key.
        return links.ToLookup(link => link.Structure, link => link.Disease);
    }

    /// <summary>Empty for a language with an alphabet: the program sorts those by name.</summary>
    private static List<TextBlock> InReadingOrder(TextBlock[] blocks, Language language) => language.Order is { } order
        ? [.. blocks.OrderBy(block => Wording(block, language).Reading ?? Wording(block, language).Name, order)]
        : [];

    /// <summary>
    /// Name and text are required. A missing reading is null, which makes the sorting fall back on
    /// the name and is written out as "".
    /// </summary>
    private static (string Name, string Text, string? Reading) Wording(TextBlock block, Language language) =>
        Numbers.Parts(block.Text(language), '|') is [string name, string text, .. string[] reading]
            ? (name, text, reading.FirstOrDefault())
            : throw block.Fault($"needs \"name | text\" in {language.Code}");

    private static Dictionary<string, string> ReadHead(TextBlock block)
    {
        var head = new Dictionary<string, string> { ["all"] = "", ["only"] = "", ["sex"] = "" };
        foreach (string clause in Numbers.Parts(block.Head, ';'))
        {
            // An unknown name gives null here and a name already filled gives its value, so
            // comparing with "" rejects both. The split stops at the first colon, and later ones
            // stay in the value.
            if (clause.Split(':', 2, StringSplitOptions.TrimEntries) is not [string name, string value] || head.GetValueOrDefault(name) != "")
                throw block.Fault($"has \"{clause}\" where all:, only: or sex: may stand once each");
            head[name] = value;
        }
        return head["sex"] is "" or "male" or "female" ? head : throw block.Fault("names a sex other than male or female");
    }
}
