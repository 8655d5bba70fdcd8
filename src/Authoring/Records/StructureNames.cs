namespace Authoring.Records;

/// <summary>What a structure is called in one language. <c>Reading</c> is what it is sorted by.</summary>
public sealed record StructureName(string Text, string Reading, string[] SearchWords);

/// <summary>The names of the structures in all languages. What is not translated is English.</summary>
public sealed class StructureNames
{
    public static readonly IReadOnlyList<string> Inputs = ["structures", $"{CloseUpStep.Folder}/*/names.tsv"];

    private readonly Dictionary<string, TableRow> rows = [];
    private readonly Structures structures;

    public StructureNames(BuildContext build, Structures structures)
    {
        this.structures = structures;
        foreach (TableRow row in Inputs.SelectMany(input => build.Files(input, "*.tsv")).SelectMany(file => Table.Read(file).Rows))
            foreach (string id in row.List("ids", ' '))
                if (!structures.ById.ContainsKey(id) || !rows.TryAdd(id, row))
                    throw new FormatException($"{row.Where}: {id} is no structure, or is named twice.");
    }

    public StructureName Of(BodyPart part, Language language)
    {
        TableRow? row = structures.Lineage(part).Select(same => rows.GetValueOrDefault(same.Id)).FirstOrDefault(found => found is not null);
        string[] words = Numbers.Parts(row?[language.Code] ?? "", '|');
        if (language == Language.English)
            words = [words.FirstOrDefault(part.PlainLabel), .. words.Skip(1), .. SharingRow(part, row).SelectMany(same => Numbers.Parts(same.Words, '|'))];
        else if (words.Length == 0)
            return Of(part, Language.English);

        string reading = language.Code == "ja" && row?["ja-reading"] is { Length: > 0 } kana ? kana : words[0];
        string[] searchWords = [.. words.Skip(1).Distinct(StringComparer.OrdinalIgnoreCase), .. language.SideSearchWords(part.Side)];
        return new StructureName(words[0] + language.Side(part.Side), reading, searchWords);
    }

    /// <summary>Both sides and both sexes of a structure are found by the same words.</summary>
    private IEnumerable<BodyPart> SharingRow(BodyPart part, TableRow? row) => row?.List("ids", ' ').Select(id => structures.ById[id]) ?? [part];
}
