/*
 * Parses text files into keyed blocks that hold one text per language. ReadAll gathers the blocks
 * of all files before it looks for repeated keys, while Read checks the form of each line. Each
 * block remembers its file and line, which Fault puts into the error for the caller to throw.
 */
using System.Text.RegularExpressions;

namespace Authoring.Records;

/// <summary>A block of a definitions or diseases file: "[key] head", then one line "language: text" for each language.</summary>
public sealed partial record TextBlock(string Key, string Head, string Where)
{
    private readonly Dictionary<string, string> texts = [];

    /// <summary>English where the block lacks the language.</summary>
    public string Text(Language language) =>
        texts.GetValueOrDefault(language.Code) ?? texts.GetValueOrDefault(Language.English.Code) ?? throw Fault("has no English text");

    public FormatException Fault(string what) => new($"{Where}: [{Key}] {what}.");

    /// <summary>The ids in a text, each of which must be a structure.</summary>
    public string[] StructureIds(string text, Structures structures)
    {
        string[] ids = Numbers.Parts(text, ' ');
        return Array.Find(ids, id => !structures.ById.ContainsKey(id)) is { } unknown ? throw Fault($"names {unknown}, which is no structure") : ids;
    }

    public static List<TextBlock> ReadAll(IEnumerable<string> files)
    {
        List<TextBlock> blocks = [.. files.SelectMany(Read)];
        // Groups keep reading order, so the later block gets the blame and the message points to
        // the first, even across files.
        if (blocks.GroupBy(block => block.Key).FirstOrDefault(same => same.Count() > 1) is { } twice)
            throw twice.Last().Fault($"is also the key at {twice.First().Where}");
        return blocks;
    }

    private static List<TextBlock> Read(string file)
    {
        var blocks = new List<TextBlock>();
        foreach ((int index, string line) in File.ReadLines(file).Index().Where(line => line.Item.Trim() != ""))
        {
            string where = $"{file}:{index + 1}";
            if (HeadLine().Match(line) is { Success: true } head)
                blocks.Add(new TextBlock(head.Groups[1].Value, head.Groups[2].Value, where));
            else if (blocks.Count == 0 || line.Split(':', 2, StringSplitOptions.TrimEntries) is not [string code, string text]
                || !Language.All.Any(language => language.Code == code) || !blocks[^1].texts.TryAdd(code, text))
                throw new FormatException($"{where}: expected \"[key] …\" or the text of a further language.");
        }
        return blocks;
    }

    /// <summary>
    /// The head keeps its leading space: "[a_1] x" gives " x". A key with capitals does not match.
    /// </summary>
    [GeneratedRegex(@"^\[([a-z0-9_]+)\](.*)$")]
    private static partial Regex HeadLine();
}
