using System.Text.RegularExpressions;
using Authoring.Lessons;

namespace Authoring.Models;

/// <summary>Ships one table of what the folders of the close-ups say about them, for the program to know without loading a model.</summary>
public sealed partial class CloseUpFactsStep : IBuildStep
{
    private const string Ending = "ending";

    private const string Icons = "icons/sprites/systems";

    /// <summary>Each with the values that it may have.</summary>
    private static readonly OrderedDictionary<string, Func<BuildContext, IEnumerable<string>>> Facts = new()
    {
        ["icon"] = build => build.Files(Icons).Select(icon => Path.GetFileNameWithoutExtension(icon)),
        ["title"] = ViewEntries.AllIDs,
        ["letter"] = _ => Enumerable.Range('A', 26).Select(letter => $"{(char)letter}"),
        ["buttons"] = _ => ["fade"],
        ["landmarks"] = _ => ["no"],
        ["sense"] = _ => ["yes"],
    };

    public IEnumerable<string> Inputs =>
        [$"{CloseUpStep.Folder}/*/body.tsv", $"{CloseUpStep.Folder}/*/facts.tsv", Icons, .. ViewEntries.Sources];

    public void Run(BuildContext build)
    {
        var values = Facts.ToDictionary(fact => fact.Key, fact => fact.Value(build).ToHashSet());
        var rows = CloseUpStep.NamesIn(build.Content(".")).Select(scene =>
        {
            string folder = $"{CloseUpStep.Folder}/{scene}";
            Dictionary<string, string> facts = ReadFacts(build.Files($"{folder}/facts.tsv"), values);
            string ending = EndingOf(build.ReadTable($"{folder}/body.tsv"));
            return string.Join('\t', [scene, ending, .. Facts.Keys.Select(fact => facts.GetValueOrDefault(fact, ""))]);
        });
        build.Write("Models/close_ups.tsv", string.Join('\n', rows.Prepend(string.Join('\t', ["scene", Ending, .. Facts.Keys]))) + "\n");
    }

    private static Dictionary<string, string> ReadFacts(string[] files, Dictionary<string, HashSet<string>> values)
    {
        var facts = new Dictionary<string, string>();
        foreach (TableRow row in files.SelectMany(file => Table.Read(file).Rows))
        {
            if (!values.TryGetValue(row["fact"], out HashSet<string>? known))
                throw new FormatException($"{row.Where}: \"{row["fact"]}\" is none of {string.Join(", ", Facts.Keys)}.");
            Spelling.Expect(row, row["fact"], row["value"], known);
            if (!facts.TryAdd(row["fact"], row["value"]))
                throw new FormatException($"{row.Where}: \"{row["fact"]}\" stands twice.");
        }
        return facts;
    }

    /// <summary>What sets the ids of copies apart from those of the body's structures, such as "_sagittal"; "" where there are none.</summary>
    private static string EndingOf(Table parts)
    {
        string ending = "";
        foreach (TableRow row in parts.Rows)
        {
            string own = EndingOfCopy().Match(row["id"]).Value;
            if (own != "" && ending != "" && own != ending)
                throw new FormatException($"{row.Where}: {row["id"]} should end in {ending}, as the copies above it do.");
            ending = own == "" ? ending : own;
        }
        return ending;
    }

    /// <summary>Three digits number the pieces of one structure.</summary>
    [GeneratedRegex(@"_(?!\d{3}$)[^_]+$")]
    private static partial Regex EndingOfCopy();
}
