namespace Authoring.Body.Geometry;

/// <summary>
/// For each way in which the corners of a grid cell can lie inside (bit 1 = +x, 2 = +y, 4 = +z), the separate sheets of surface in it.
/// Keeping the sheets apart keeps the two faces of a thin plate from fusing into edges that cannot be simplified.
/// </summary>
public static class CubeSheets
{
    public static readonly Vector3[] Corners = [.. Enumerable.Range(0, 8).Select(i => new Vector3(i & 1, i >> 1 & 1, i >> 2))];

    /// <summary>Four edges along x, four along y, four along z.</summary>
    public static readonly (int From, int To)[] Ends = [.. Enumerable.Range(0, 12).Select(EndsOf)];

    private static readonly int[][][] Sheets = [.. Enumerable.Range(0, 256).Select(FindSheets)];

    private static readonly int[] SheetByEdge =
        [.. Enumerable.Range(0, 256 * 12).Select(i => Array.FindIndex(Sheets[i / 12], sheet => sheet.Contains(i % 12)))];

    /// <summary>The crossed edges of each sheet.</summary>
    public static int[][] Of(int corners) => Sheets[corners];

    public static int SheetOf(int corners, int edge) => SheetByEdge[corners * 12 + edge];

    private static (int, int) EndsOf(int edge)
    {
        int axis = edge / 4;
        int from = (edge & 1) << (axis + 1) % 3 | (edge >> 1 & 1) << (axis + 2) % 3;
        return (from, from | 1 << axis);
    }

    private static int[][] FindSheets(int corners)
    {
        bool Inside(int corner) => (corners >> corner & 1) != 0;

        // Inside corners also join across a face's diagonal: a plate thinner than the grid then stays whole.
        int[] region = [.. Enumerable.Range(0, 8)];
        for (int round = 0; round < 8; round++)
            for (int a = 0; a < 8; a++)
                for (int b = 0; b < 8; b++)
                    if (Inside(a) == Inside(b) && int.PopCount(a ^ b) <= (Inside(a) ? 2 : 1))
                        region[a] = Math.Min(region[a], region[b]);

        return [.. Enumerable.Range(0, 12)
            .Where(edge => Inside(Ends[edge].From) != Inside(Ends[edge].To))
            .GroupBy(edge => 1 << region[Ends[edge].From] | 1 << region[Ends[edge].To])
            .Select(sheet => sheet.ToArray())];
    }
}
