namespace Authoring.Records;

/// <summary>What a structure is called in one language. <c>Reading</c> is what it is sorted by.</summary>
public sealed record StructureName(string Text, string Reading, string[] SearchWords);

/// <summary>
/// The names of the structures in all languages. What is not translated is English. A row for both sides of a pair gets the side
/// behind its name; a row for one side alone says it where it belongs, as in the right colic artery.
/// </summary>
public sealed class StructureNames
{
    public static readonly IReadOnlyList<string> Inputs = ["structures", $"{CloseUpStep.Folder}/*/names.tsv"];

    private readonly Dictionary<string, TableRow> rows = [];
    private readonly Structures structures;

    public StructureNames(BuildContext build, Structures structures)
    {
        this.structures = structures;
        foreach (TableRow row in Inputs.SelectMany(input => build.Files(input, "*.tsv")).SelectMany(Language.RowsOf))
            foreach (string id in row.List("ids", ' '))
                if (!structures.ById.ContainsKey(id) || !rows.TryAdd(id, row))
                    throw new FormatException($"{row.Where}: {id} is no structure, or is named twice.");
    }

    public StructureName Of(BodyPart part, Language language)
    {
        TableRow? row = RowOf(part);
        string[] words = Numbers.Parts(row?[language.Code] ?? "", '|');
        if (language != Language.English && words.Length == 0)
            return Of(part, Language.English);

        BodyPart[] sharing = [.. row?.List("ids", ' ').Select(id => structures.ById[id]) ?? [part]];
        string name = words.FirstOrDefault(part.PlainLabel);
        string reading = language.Code == "ja" && row?["ja-reading"] is { Length: > 0 } kana ? kana : name;

        // The halves of an organ in the midline are no pair: each hands its tap on to the whole, and is called as that.
        bool isHalf = part.Label.StartsWith('^') && structures.ById[part.ParentId] is { Side: "" } whole && RowOf(whole) == row;
        string text = name + (isHalf || sharing.All(same => same.Side == part.Side) ? "" : language.Side(part.Side));

        IEnumerable<string> searchWords = words.Skip(1);
        if (language == Language.English)
            searchWords = [.. searchWords, .. sharing.SelectMany(same => Numbers.Parts(same.Words, '|')), .. structures.Lineage(part).SelectMany(FormerNames)];
        return new StructureName(text, reading,
            [.. searchWords.Distinct(StringComparer.OrdinalIgnoreCase).Except([name, text]), .. language.SideSearchWords(part.Side)]);
    }

    private TableRow? RowOf(BodyPart part) =>
        structures.Lineage(part).Select(same => rows.GetValueOrDefault(same.Id)).FirstOrDefault(found => found is not null);

    /// <summary>An object keeps its label when the structure gets a better name, and is still looked for by it.</summary>
    private static string[] FormerNames(BodyPart part) => [part.Label.TrimStart('^'), part.PlainLabel];
}
