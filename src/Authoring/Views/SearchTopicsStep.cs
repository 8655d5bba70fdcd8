using Authoring.Myology;

namespace Authoring.Views;

/// <summary>
/// Ships what people look for that is no structure itself, with the ids of the structures that answer it: the authored topics, and
/// by themselves the first sentences of the definitions, the nerves and arteries of the muscles and the muscles of the actions.
/// </summary>
public sealed class SearchTopicsStep : IBuildStep
{
    private const string Source = "search-topics.tsv", OfMuscles = "search-muscles.tsv", Answers = "structures",
        Definitions = "definitions", FirstSentences = "search-definitions.tsv";

    /// <summary>The search understands these in every language.</summary>
    private static readonly (string Setting, string Word)[] Supplies = [("nerve", "nervus"), ("artery", "arteria")];

    public IEnumerable<string> Inputs =>
        [Source, Definitions, ViewReader.TwinsTable, Muscle.Source, ActionPlan.Source, .. StructureNames.Inputs, .. Structures.Inputs];

    public bool Needs(IBuildStep other) => other is ModelStep;

    public void Run(BuildContext build)
    {
        Cast body = new ViewReader(build).Body;
        var structures = new Structures(build);
        var names = new StructureNames(build, structures);
        Dictionary<string, Muscle> muscles = Muscle.ReadAll(build).ToDictionary(muscle => muscle.Key);
        string[] Ids(IEnumerable<BlockLine> lines) => [.. lines.SelectMany(line => body.Named(line, sex: "")).Distinct()];

        Write(build, Source, Language.RowsOf(build.Content(Source))
            .Select(row => Row(Joined(Ids([new BlockLine(Answers, row[Answers], row.Where)])), language => [row[language.Code]])));

        Write(build, FirstSentences, Block.Read(build.Files(Definitions, "*.txt"))
            .Select(block => Row(Joined(Numbers.Parts(block.Head, ' ')), language => [FirstSentence(block.Text(language).Value)])));

        var rows = new List<string>();
        foreach (Muscle muscle in muscles.Values)
        {
            BodyPart part = structures.ById[Ids(muscle.Block.Lines("is"))[0]];
            foreach (var (setting, word) in Supplies)
                rows.Add(Row(Joined(Ids(muscle.Block.Lines(setting))), language => NamesOf(part, language).Select(name => $"{word} {name}")));
        }
        foreach (Block action in Block.Read(build.Files(ActionPlan.Source, "*.txt")))
        {
            var moving = ActionPlan.MuscleKeys(action).SelectMany(key => muscles[key].Block.Lines("is"));
            rows.Add(Row(Joined(Ids(moving)), language => TitlesOf(action, language)));
        }
        Write(build, OfMuscles, rows);

        IEnumerable<string> NamesOf(BodyPart part, Language language)
        {
            StructureName name = names.Of(part, language);
            string side = language.Side(part.Side);
            return name.SearchWords.Except(language.SideSearchWords(part.Side))
                .Prepend(side == "" ? name.Text : name.Text.Replace(side, "")).Where(word => !word.Contains('('));
        }
    }

    private static string FirstSentence(string text) => text.IndexOfAny(['.', '。']) is >= 0 and var end ? text[..end] : text;

    private static void Write(BuildContext build, string table, IEnumerable<string> rows) =>
        build.Write(table, string.Join('\n', rows.Prepend(Row(Answers, language => [language.Code]))) + "\n");

    private static string Row(string answers, Func<Language, IEnumerable<string>> names) =>
        string.Join('\t', [answers, .. Language.All.Select(language => Joined(names(language)))]);

    private static string Joined(IEnumerable<string> items) => string.Join('|', items);

    /// <summary>
    /// Its title, its further phrases, and all together: "ankle dorsiflexors" takes a word of each. A single word, such as "calf", is no
    /// name of an action.
    /// </summary>
    private static IEnumerable<string> TitlesOf(Block action, Language language)
    {
        string[] parts = action.Text(language).Value.Split('|', StringSplitOptions.TrimEntries);
        return [parts[0], .. parts.Skip(1).SelectMany(words => words.Split(", ")).Where(words => words.Contains(' ')), string.Join(' ', parts)];
    }
}
