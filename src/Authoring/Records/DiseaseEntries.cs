/*
 * Turns each disease block into one entry that holds all languages, followed by an entry for each
 * structure it concerns that links back to it. The head of a block says which structures and which
 * sex, its texts give name, text and reading. Sort places are worked out over all blocks before
 * the first entry is yielded, since a place depends on every other disease.
 */
namespace Authoring.Records;

/// <summary>The diseases, and each structure's links to those that it can have.</summary>
public sealed class DiseaseEntries : EntryStep
{
    private const string Source = "diseases";

    public override IEnumerable<string> Inputs => [.. Structures.Inputs, Source];

    protected override IEnumerable<Entry> Read(BuildContext build)
    {
        var structures = new Structures(build);
        List<Block> blocks = Block.Unique(Block.Read(build.Files(Source, "*.txt")));
        var places = Language.All.ToDictionary(language => language, language => InReadingOrder(blocks, language));
        foreach (Block block in blocks)
        {
            block.Expect("");
            Dictionary<string, string> head = ReadHead(block);
            string[] subtrees = structures.WithCopies(structures.IdsIn(head["all"], block));
            // Structures named under only: are joined by what LonePiecesOf finds for the subtrees;
            // Union drops those that occur in both.
            string[] specific = [.. structures.WithCopies(structures.IdsIn(head["only"], block)).Union(structures.LonePiecesOf(subtrees))];
            // The sort field counts from 1. For a language with an alphabet the list of places is
            // empty, IndexOf gives -1, and the field becomes 0.
            Entry disease = new Entry("nihDisease", "n_" + block.Key)
                .With("id", "nih_" + block.Key)
                .With("gender", head["sex"])
                .WithEach("name", language => Wording(block, language).Name)
                .WithEach("text", language => Wording(block, language).Text)
                .WithEach("sort", language => places[language].IndexOf(block) + 1)
                .With("structuresThatApplyToAllChildren", Entries.StructureLinks(subtrees))
                .With("structuresThatAreSpecific", Entries.StructureLinks(specific))
                .WithEach("hiraganaText", language => Wording(block, language).Reading);
            yield return disease;
            // Union gives a structure named in both lists a single link to this disease. A
            // structure with several diseases is yielded once for each, with an array of one link.
            foreach (string id in subtrees.Union(specific))
                yield return Entries.Structure(id).With("nihDiseases", Json.Array(disease.Link));
        }
    }

    /// <summary>Empty for a language with an alphabet: the program sorts those by name.</summary>
    private static List<Block> InReadingOrder(List<Block> blocks, Language language) => language.Order is { } order
        ? [.. blocks.OrderBy(block => SortText(Wording(block, language)), order)]
        : [];

    private static string SortText((string Name, string Text, string Reading) wording) =>
        wording.Reading == "" ? wording.Name : wording.Reading;

    private static (string Name, string Text, string Reading) Wording(Block block, Language language)
    {
        string[] parts = block.Parts(language, "name | text | reading?");
        return (parts[0], parts[1], parts[2]);
    }

    private static Dictionary<string, string> ReadHead(Block block)
    {
        var head = new Dictionary<string, string> { ["all"] = "", ["only"] = "", ["sex"] = "" };
        // All three clauses may be missing, and then keep their empty text.
        foreach (string clause in Numbers.Parts(block.Head, ';'))
        {
            // The prefilled keys let one test catch two mistakes: an unknown name gives null and a
            // name that already has a value gives that value, and both differ from "". After "sex:
            // male", a second "sex: female" finds "male" and fails.
            if (clause.Split(':', 2, StringSplitOptions.TrimEntries) is not [string name, string value]
                || head.GetValueOrDefault(name) != "")
                throw block.Fault($"has \"{clause}\" where all:, only: or sex: may stand once each");
            head[name] = value;
        }
        return head["sex"] is "" or "male" or "female" ? head : throw block.Fault("names a sex other than male or female");
    }
}
