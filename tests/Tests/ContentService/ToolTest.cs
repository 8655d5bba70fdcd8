using ContentService;
using ContentService.Tools.CommandLine;

namespace Tests.ContentService;

/// <summary>The command line on the local service, with its input files in one folder.</summary>
public abstract class ToolTest : ServiceTest
{
    protected string[] Output { get; private set; } = [];

    /// <summary>"de: Herz; en: Heart" for an entry's field as it is published, with links as the content ids that they lead to.</summary>
    protected string Published(string type, string id, string field) => string.Join("; ", Find(type, id).PublishedFields[field].Members
        .OrderBy(value => value.Key, StringComparer.Ordinal).Select(value => $"{value.Key}: {Show(value.Value)}"));

    protected Entry Find(string type, string id) => Assert.Single(Space.Entries, entry => entry.ContentType == type && IdOf(entry) == id);

    protected Entry AddStructure(string objectId, string name = "Old") =>
        Space.Add(new Entry("structure", "s_" + objectId).With("objectId", objectId).With("name", name));

    protected void Input(string name, params string[] lines) => SafeFile.Write(Path.Combine(Scratch, "in", name), string.Join('\n', lines));

    /// <summary>Answers the last line. The exit code must say whether anything failed.</summary>
    protected string Run(string command)
    {
        var output = new StringWriter();
        string[] arguments = [.. command.Split(' '), "--data", Path.Combine(Scratch, "in"), "--to", Path.Combine(Scratch, "data")];
        int code = Task.Run(() => new ToolsProgram(output, _ => null) { Connection = Connection }.Run([.. arguments, "--yes"])).Result;
        Output = output.ToString().Replace(Path.Combine(Scratch, "in/"), "").TrimEnd().Split('\n');
        Assert.Equal(Output[^1].EndsWith(" 0 failed") ? 0 : 1, code);
        return Output[^1];
    }

    private static string IdOf(Entry entry) => (entry.Fields["objectId"].Exists ? entry.Fields["objectId"] : entry.Fields["id"])["en"].Text;

    private string Show(Json value) => value.Kind switch
    {
        JsonKind.Array => $"[{string.Join(' ', value.Items.Select(Show))}]",
        JsonKind.Object => ">" + IdOf(Space.Find(value["sys"]["id"].Text)!),
        _ => value.Text,
    };
}
