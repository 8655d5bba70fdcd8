using System.Text.RegularExpressions;

namespace Authoring.Texts;

/// <summary>A line "name: value" of a block. The name is a language code or that of a setting.</summary>
public sealed record BlockLine(string Name, string Value, string Where)
{
    public FormatException Fault(string what) => new($"{Where}: \"{Name}:\" {what}.");

    /// <summary>The value cut at a separator, trimmed, without empty items.</summary>
    public string[] Items(char separator = ';') =>
        Value.Split(separator, StringSplitOptions.TrimEntries | StringSplitOptions.RemoveEmptyEntries);
}

/// <summary>
/// The form of authored texts: "[kind key] head", then lines "name: value" for its settings and its languages. An indented line
/// goes on with the one above; lines that begin with "#" are comments.
/// </summary>
public sealed partial class Block
{
    private readonly List<BlockLine> lines = [];
    private Block(string kind, string key, string head, string file, string where) =>
        (Kind, Key, Head, File, Where) = (kind, key, head, file, where);

    /// <summary>Empty in the files that hold only one kind.</summary>
    public string Kind { get; }

    /// <summary>The path of the file in which it stands.</summary>
    public string File { get; }

    public string Key { get; }
    public string Head { get; }
    public string Where { get; }

    /// <summary>The value of a setting that may stand once; empty without it.</summary>
    public string this[string name] => Line(name)?.Value ?? "";

    public static List<Block> Read(IEnumerable<string> files) => [.. files.SelectMany(file => Parse(System.IO.File.ReadAllText(file), file))];

    public static List<Block> Parse(string text, string file)
    {
        var blocks = new List<Block>();
        foreach ((int index, string line) in text.Split('\n').Select(line => line.TrimEnd()).Index())
        {
            string where = $"{file}:{index + 1}";
            if (line == "" || line[0] == '#')
                continue;
            if (HeadLine().Match(line) is { Success: true } head)
                blocks.Add(new Block(head.Groups["kind"].Value, head.Groups["key"].Value, head.Groups["head"].Value.Trim(), file, where));
            else if (blocks.Count == 0 || !blocks[^1].Take(line, where))
                throw new FormatException($"{where}: expected a head such as \"[view skull]\", or a line such as \"en: Skull\".");
        }
        return blocks;
    }

    /// <summary>The same blocks, none of which may have the key of another.</summary>
    public static List<Block> Unique(List<Block> blocks) =>
        blocks.GroupBy(block => block.Key).FirstOrDefault(same => same.Count() > 1) is { } twice
            ? throw twice.Last().Fault($"is also the key at {twice.First().Where}")
            : blocks;

    /// <summary>Each block of one kind with the blocks of another that follow it in its file, such as a tour with its stops.</summary>
    public static List<(Block Head, List<Block> Members)> Grouped(IEnumerable<Block> blocks, string headKind, string memberKind)
    {
        var groups = new List<(Block Head, List<Block> Members)>();
        foreach (Block block in blocks)
        {
            if (block.Kind == headKind)
                groups.Add((block, []));
            else if (block.Kind == memberKind && groups.Count > 0 && groups[^1].Head.File == block.File)
                groups[^1].Members.Add(block);
            else
                throw block.Fault($"is neither a {headKind} nor a {memberKind} below one");
        }
        return groups.Find(group => group.Members.Count == 0).Head is { } empty ? throw empty.Fault($"has no {memberKind}") : groups;
    }

    /// <summary>The name of the block's file without its extension, which must be one of the choices.</summary>
    public string FileName(IReadOnlyCollection<string> choices) =>
        Path.GetFileNameWithoutExtension(File) is var name && choices.Contains(name)
            ? name
            : throw Fault($"must stand in a file named after one of {string.Join(", ", choices)}");

    /// <summary>A copy that has another block's lines for those of the settings that it lacks.</summary>
    public Block Inheriting(Block other, IEnumerable<string> settings)
    {
        var copy = new Block(Kind, Key, Head, File, Where);
        copy.lines.AddRange(lines.Concat(settings.Where(name => !Lines(name).Any()).SelectMany(other.Lines)));
        return copy;
    }

    /// <summary>A copy with one more line.</summary>
    public Block Adding(string name, string value)
    {
        Block copy = Inheriting(this, []);
        copy.lines.Add(new BlockLine(name, value, Where));
        return copy;
    }

    /// <summary>All lines of a name, for settings that may be repeated.</summary>
    public IEnumerable<BlockLine> Lines(string name) => lines.Where(line => line.Name == name);

    public BlockLine? Line(string name) =>
        Lines(name).ElementAtOrDefault(1) is { } second ? throw second.Fault("stands twice") : Lines(name).FirstOrDefault();

    /// <summary>The value of a setting, which must be one of the choices; the first of them without it.</summary>
    public string Choice(string name, params string[] choices) => Line(name) is not { } line ? choices[0]
        : choices.Contains(line.Value) ? line.Value
        : throw line.Fault($"must be one of {string.Join(", ", choices.Where(choice => choice != ""))}");

    /// <summary>Holds the block to its kind and that kind's settings: a mistyped name must not be passed over in silence.</summary>
    public void Expect(string kind, params IReadOnlyCollection<string> settings)
    {
        if (Kind != kind || (kind != "" && Head != ""))
            throw Fault($"should read \"[{$"{kind} {Key}".Trim()}]\"");
        if (lines.Find(line => !settings.Contains(line.Name) && !Language.All.Any(language => language.Code == line.Name)) is { } stray)
            throw stray.Fault($"is no language{(settings.Count == 0 ? "" : ", nor one of " + string.Join(", ", settings))}");
    }

    /// <summary>English where the block lacks the language.</summary>
    public BlockLine Text(Language language) => Line(language.Code) ?? Line(Language.English.Code) ?? throw Fault("has no English text");

    /// <summary>
    /// The text of a language cut at "|". <paramref name="form"/> names the parts, as in "title | story | words?": those that
    /// end in "?" may be left out and are then empty.
    /// </summary>
    public string[] Parts(Language language, string form)
    {
        string[] names = form.Split('|', StringSplitOptions.TrimEntries);
        string[] given = Text(language).Value.Split('|', StringSplitOptions.TrimEntries);
        string[] parts = [.. names.Select((_, i) => given.ElementAtOrDefault(i) ?? "")];
        return given.Length > names.Length || names.Where((name, i) => !name.EndsWith('?') && parts[i] == "").Any()
            ? throw Text(language).Fault($"needs \"{form}\"")
            : parts;
    }

    public FormatException Fault(string what) => new($"{Where}: [{$"{Kind} {Key}".Trim()}] {what}.");

    private bool Take(string line, string where)
    {
        if (char.IsWhiteSpace(line[0]) && lines.Count > 0)
        {
            // Japanese and Chinese put no blank between words.
            string joint = lines[^1].Name is "ja" or "zh-Hans" ? "" : " ";
            lines[^1] = lines[^1] with { Value = (lines[^1].Value + joint + line.Trim()).Trim() };
            return true;
        }
        if (NamedLine().Match(line) is not { Success: true } named)
            return false;
        lines.Add(new BlockLine(named.Groups[1].Value, named.Groups[2].Value.Trim(), where));
        return true;
    }

    [GeneratedRegex(@"^\[(?:(?<kind>[a-z]+) +)?(?<key>[a-z0-9_]+)\](?<head>.*)$")]
    private static partial Regex HeadLine();

    [GeneratedRegex("^([A-Za-z-]+):(.*)$")]
    private static partial Regex NamedLine();
}
