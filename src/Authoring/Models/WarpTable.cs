namespace Authoring.Models;

/// <summary>Turns a table of squeezes in millimetres into the one that <see cref="Warp.Read"/> takes, in the world's frame.</summary>
public static class WarpTable
{
    private static readonly string[] Places = ["core_from", "core_to", "reach_from", "reach_to", "axis_from", "axis_to"];

    public static string InWorld(Table table) =>
        string.Join('\n', table.Rows.Select(InWorld).Prepend(string.Join('\t', [.. Places, "scale"])));

    private static string InWorld(TableRow row)
    {
        Vector3 scale = Warp.Triple(row, "scale");
        IEnumerable<Vector3> cells =
            Places.Select(column => WorldFrame.ToWorld(Warp.Triple(row, column))).Append(new Vector3(scale.X, scale.Z, scale.Y));
        return string.Join('\t', cells.Select(cell => FormattableString.Invariant($"{cell.X},{cell.Y},{cell.Z}")));
    }
}
