namespace Veltis.Body;

/// <summary>The hand-made tables of structures that belong together, as object names.</summary>
public sealed class GroupingTables
{
    private GroupingTables(string scene)
    {
        var file = Resources.LoadTable("grouping-tables", "scene", "table", "list", "name");
        var rows = (file?.Rows ?? []).Where(row => row["scene"] == scene).ToLookup(row => row["table"]);
        string[] Names(IEnumerable<TableRow> some) => [.. some.Select(row => row["name"])];
        string[][] Lists(string table) => [.. rows[table].GroupBy(row => row["list"]).Select(Names)];

        ExceptionGroups = Names(rows["exceptionGroup"]);
        ExceptionLists = Lists("exceptionList");
        DuplicatePairs = Lists("duplicate");
        Fittings = Lists("fitting");
        SystemRoots = Names(rows["systemRoot"]);
    }

    public static GroupingTables Body => field ??= new("body");

    /// <summary>One table for all extra scenes; each finds only its own names in it.</summary>
    public static GroupingTables Extra => field ??= new("extra");

    public IReadOnlyList<string> ExceptionGroups { get; }
    public IReadOnlyList<string[]> ExceptionLists { get; }
    public IReadOnlyList<string[]> DuplicatePairs { get; }
    public IReadOnlyList<string> SystemRoots { get; }

    /// <summary>Each begins with what is fixed to all the others.</summary>
    public IReadOnlyList<string[]> Fittings { get; }
}
