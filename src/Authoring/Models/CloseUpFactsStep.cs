using System.Text.RegularExpressions;
using Authoring.Lessons;

namespace Authoring.Models;

/// <summary>Ships one table of what the folders of the close-ups say about them, for the program to know without loading a model.</summary>
public sealed partial class CloseUpFactsStep : IBuildStep
{
    private const string Ending = "ending", Letter = "letter";

    private const string Icons = "icons/sprites/systems";

    /// <summary>Each with the values that it may have.</summary>
    private static readonly OrderedDictionary<string, Func<BuildContext, IEnumerable<string>>> Facts = new()
    {
        ["icon"] = build => build.Files(Icons).Select(icon => Path.GetFileNameWithoutExtension(icon)),
        ["title"] = ViewEntries.AllIDs,
        [Letter] = _ => [],
        ["buttons"] = _ => ["fade"],
        ["landmarks"] = _ => ["no"],
        ["sense"] = _ => ["yes"],
    };

    public IEnumerable<string> Inputs =>
        [$"{CloseUpStep.Folder}/*/body.tsv", $"{CloseUpStep.Folder}/*/facts.tsv", Icons, .. ViewEntries.Sources];

    public void Run(BuildContext build)
    {
        var values = Facts.ToDictionary(fact => fact.Key, fact => fact.Value(build).ToHashSet());
        var letters = new Dictionary<string, TableRow>();
        var rows = CloseUpStep.NamesIn(build.Content(".")).Select(scene =>
        {
            string folder = $"{CloseUpStep.Folder}/{scene}";
            Dictionary<string, string> facts = ReadFacts(build.Files($"{folder}/facts.tsv"), values, letters);
            string ending = EndingOf(build.ReadTable($"{folder}/body.tsv"));
            return string.Join('\t', [scene, ending, .. Facts.Keys.Select(fact => facts.GetValueOrDefault(fact, ""))]);
        });
        build.Write("Models/close_ups.tsv", string.Join('\n', rows.Prepend(string.Join('\t', ["scene", Ending, .. Facts.Keys]))) + "\n");
    }

    private static Dictionary<string, string> ReadFacts(
        string[] files, Dictionary<string, HashSet<string>> values, Dictionary<string, TableRow> letters)
    {
        var facts = new Dictionary<string, string>();
        foreach (TableRow row in files.SelectMany(file => Table.Read(file).Rows))
        {
            if (!values.TryGetValue(row["fact"], out HashSet<string>? known))
                throw new FormatException($"{row.Where}: \"{row["fact"]}\" is none of {string.Join(", ", Facts.Keys)}.");
            if (row["fact"] == Letter)
                ExpectOwnLetter(row, letters);
            else
                Spelling.Expect(row, row["fact"], row["value"], known);
            if (!facts.TryAdd(row["fact"], row["value"]))
                throw new FormatException($"{row.Where}: \"{row["fact"]}\" stands twice.");
        }
        return facts;
    }

    /// <summary>Links of the older form would open whichever of two close-ups with the same letter comes first.</summary>
    private static void ExpectOwnLetter(TableRow row, Dictionary<string, TableRow> letters)
    {
        string letter = row["value"];
        string fault = letter is not [>= 'A' and <= 'Z'] ? "is no letter"
            : letters.TryAdd(letter, row) ? ""
            : $"is also the letter at {letters[letter].Where}";
        if (fault != "")
            throw new FormatException($"{row.Where}: \"{letter}\" {fault}. Only older links need one: a new close-up has none.");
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
