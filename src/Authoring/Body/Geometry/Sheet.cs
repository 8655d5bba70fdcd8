/*
 * Turns rows of points into a closed plate, or hands them to `Pad` when the fine form is asked
 * for. A coarse grid is first refined in both directions. Then the front face, the back face and
 * the rim go into one surface in that order, and the rim finds the points of both faces by their
 * index alone.
 */
namespace Authoring.Body.Geometry;

/// <summary>A grid of points, thickened to a plate with a rounded rim.</summary>
public static class Sheet
{
    /// <summary>A grid with no more points than this is too angular as it stands and gets points in between.</summary>
    private const int CoarseGrid = 16;

    /// <summary>In millimetres: how far the corners of a sheet are rounded from near.</summary>
    private const float Corner = 1.5f;

    public static Surface Thicken(Vector3[] points, int columns, float thickness, bool fine)
    {
        if (columns < 2 || points.Length < 2 * columns || points.Length % columns != 0)
            throw new FormatException($"{points.Length} points do not make a sheet with rows of {columns}.");
        Vector3[][] grid = [.. points.Chunk(columns)];
        if (fine)
            return new Pad(grid, Corner).Thicken(thickness / 2, thickness / 2);
        // Each call doubles one direction and swaps rows with columns, so the second call refines
        // the other and restores the order: 4 by 4 points become 7 by 7.
        if (points.Length <= CoarseGrid)
            grid = RefineAndTranspose(RefineAndTranspose(grid));

        var surface = new Surface();
        AddFace(surface, grid, thickness / 2);
        AddFace(surface, grid, -thickness / 2);
        // Refining leaves `columns` outdated, so the size is read from the grid.
        AddRim(surface, grid.Length, grid[0].Length, thickness);
        return surface;
    }

    private static Vector3[][] RefineAndTranspose(Vector3[][] grid) =>
        [.. Enumerable.Range(0, grid[0].Length * 2 - 1).Select(i => Array.ConvertAll(grid, row => i % 2 == 0 ? row[i / 2] : Between(row, i / 2)))];

    /// <summary>
    /// Past either end of the row a point is mirrored from the last two, so a row of two gets its
    /// plain midpoint.
    /// </summary>
    private static Vector3 Between(Vector3[] row, int i) => Numbers.CatmullRom(
        i > 0 ? row[i - 1] : 2 * row[0] - row[1], row[i], row[i + 1], i + 2 < row.Length ? row[i + 2] : 2 * row[^1] - row[^2], 0.5f);

    private static void AddFace(Surface surface, Vector3[][] grid, float offset)
    {
        // Clamping makes the differences below one-sided at the border.
        Vector3 At(int row, int column) => grid[Math.Clamp(row, 0, grid.Length - 1)][Math.Clamp(column, 0, grid[0].Length - 1)];
        int Add(int row, int column)
        {
            Vector3 down = At(row + 1, column) - At(row - 1, column);
            Vector3 normal = Vector3.Cross(down, At(row, column + 1) - At(row, column - 1)).Unit();
            return surface.Add(new SurfacePoint(At(row, column) + normal * offset, normal * MathF.Sign(offset), down.Unit()));
        }

        int[] columns = [.. Enumerable.Range(0, grid[0].Length)];
        int[][] points = [.. grid.Select((_, row) => Array.ConvertAll(columns, column => Add(row, column)))];
        // Only the order of the columns is reversed for the back, not the numbering: a back point
        // is its front point plus rows times columns.
        surface.AddGrid(points, offset > 0 ? columns : [.. Enumerable.Reverse(columns)]);
    }

    private static void AddRim(Surface surface, int rows, int columns, float thickness)
    {
        int back = rows * columns;
        // Once around the border, each run leaving its last corner to the next: 3 rows of 4 give 0
        // 1 2, 3 7, 11 10 9, 8 4.
        int[] rim =
        [
            .. Enumerable.Range(0, columns - 1),
            .. Enumerable.Range(0, rows - 1).Select(row => row * columns + columns - 1),
            .. Enumerable.Range(0, columns - 1).Select(column => back - 1 - column),
            .. Enumerable.Range(0, rows - 1).Select(row => (rows - 1 - row) * columns),
        ];
        for (int i = 0; i < rim.Length; i++)
        {
            int here = rim[i], next = rim[(i + 1) % rim.Length];

            // A thin plate shows too little of its rim for the rounding to be worth its triangles.
            if (thickness < 3)
            {
                surface.AddQuad(here, next, next + back, here + back);
                continue;
            }
            SurfacePoint front = surface.Points[here];
            Vector3 outward = Vector3.Cross(front.Normal, surface.At(next) - surface.At(rim[(i + rim.Length - 1) % rim.Length])).Unit();
            surface.Add(front with { Position = front.Position - front.Normal * (thickness / 2) + outward * (thickness * 0.35f), Normal = outward });
        }
        // A second loop, because the last quad returns to the first ridge point. Ridge points
        // start at twice `back`, right after both faces.
        for (int i = 0; thickness >= 3 && i < rim.Length; i++)
        {
            int next = (i + 1) % rim.Length, ridge = 2 * back;
            surface.AddQuad(rim[i], rim[next], ridge + next, ridge + i);
            surface.AddQuad(ridge + i, ridge + next, rim[next] + back, rim[i] + back);
        }
    }
}
