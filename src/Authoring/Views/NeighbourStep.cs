/*
 * Resolves the names in neighbours.txt to ids of the finished body and writes them as one table. A
 * block's key decides which lines it may have. Each structure under "of" then gets rows of its
 * own, filtered by its sex and side.
 */
namespace Authoring.Views;

/// <summary>Ships what is revealed around a structure, by ids: a row for each level of a group, and for each structure of a list.</summary>
public sealed class NeighbourStep : IBuildStep
{
    private const string Source = "neighbours.txt";

    public IEnumerable<string> Inputs => [Source, ViewReader.TwinsTable];

    public bool Needs(IBuildStep other) => other is ModelStep;

    public void Run(BuildContext build)
    {
        var views = new ViewReader(build);
        var rows = new List<string> { "table\tid\tids" };
        foreach (Block block in Block.Read(build.Files(Source)))
        {
            block.Expect(block.Kind, block.Key switch
            {
                "levels" => ["of", "level"],
                "neighbours" or "trunks" => ["of", "show"],
                "first" or "along" or "never" or "alone" or "chain" => ["of"],
                _ => throw block.Fault("is no kind of list"),
            });
            foreach (string id in views.InBody(block, "of"))
            {
                Cast body = views.Body;
                // For a structure on the left, "L" and sideless ones stay and "R" ones drop out,
                // since a label without a side names both.
                IEnumerable<string> Near(BlockLine line) => body.Named(line, body.SexOf(id))
                    .Where(other => body.SideOf(id) == "" || body.SideOf(other) == "" || body.SideOf(other) == body.SideOf(id));

                // Three "level" lines give three rows in their order; other keys give one row,
                // joined from their "show" lines.
                var lists = block.Key == "levels" ? block.Lines("level").Select(Near) : [block.Lines("show").SelectMany(Near)];
                rows.AddRange(lists.Select(ids => $"{block.Key}\t{id}\t{string.Join(' ', ids)}"));
            }
        }
        build.Write("Models/neighbours.tsv", string.Join('\n', rows) + "\n");
    }
}
