namespace Authoring.Body.Ligaments;

/// <summary>
/// A ligament as a grid of points whose columns are its fibres. The first and last rows are fixed to the bone, the fibres are
/// pulled taut over what lies between, and the whole thins out toward its rim.
/// </summary>
public sealed class Web(Vector3[][] grid, float thickness, bool isSleeve = false)
{
    /// <summary>In millimetres: how far an end looks for its bone, and how deep a buried point may lie and still be lifted out.</summary>
    private const float Grasp = 8;

    private const float Gap = 0.25f;

    /// <summary>In millimetres: how deep an end runs into its bone, so that it has no edge of its own, and how far its fibres reach unevenly.</summary>
    private const float Rooting = 0.3f, Fraying = 0.7f;

    private const int Pulls = 8;

    /// <summary>How many times the rows and fibres a web has from near.</summary>
    private const int FinerRows = 2, FinerColumns = 3;

    private int Rows => grid.Length;
    private int Columns => grid[0].Length;

    /// <param name="fine">It is looked at from near, where single fibres are seen to end.</param>
    public Surface LayOn(Bed bed, bool fine)
    {
        Spread(0, 1);
        Spread(Rows - 1, Rows - 2);
        Fix(bed, 0);
        Fix(bed, Rows - 1);
        for (int round = 0; round < Pulls; round++)
        {
            Tighten();
            Lift(bed);
        }
        for (int round = 0; round < 2; round++)
            LiftSpans(bed);
        TurnAwayFrom(bed);
        if (fine)
            Unravel(bed);

        var surface = new Surface();
        AddFace(surface, upper: true);
        AddFace(surface, upper: false);
        return surface;
    }

    /// <summary>Puts further fibres between those that lie, and lets all end unevenly.</summary>
    private void Unravel(Bed bed)
    {
        Vector3[][] fibres = [.. Enumerable.Range(0, Columns).Select(column => Finer(Array.ConvertAll(grid, row => row[column]), FinerRows, isRing: false))];
        grid = [.. Enumerable.Range(0, fibres[0].Length).Select(row => Finer(Array.ConvertAll(fibres, fibre => fibre[row]), FinerColumns, isSleeve))];
        LiftSpans(bed);
        foreach ((int end, int next) in (ReadOnlySpan<(int, int)>)[(0, 1), (Rows - 1, Rows - 2)])
        {
            for (int column = 0; column < Columns; column++)
            {
                float fraying = Fraying * (MathF.Sin(2.4f * column + end) + MathF.Sin(5.3f * column));
                Vector3 tip = grid[end][column] + (grid[end][column] - grid[next][column]).Unit() * fraying;
                grid[end][column] = bed.Under(tip, Grasp) is { } footing ? tip - footing.Outward * (Rooting + footing.Height) : tip;
            }
        }
    }

    private static Vector3[] Finer(Vector3[] line, int times, bool isRing)
    {
        Vector3[] curve = isRing ? [line[^1], .. line, line[0], line[1]] : line;
        return [.. Enumerable.Range(0, isRing ? line.Length * times : (line.Length - 1) * times + 1)
            .Select(i => Numbers.OnCurve(curve, (float)i / times + (isRing ? 1 : 0)))];
    }

    private Vector3 At(int row, int column) =>
        grid[Math.Clamp(row, 0, Rows - 1)][isSleeve ? (column + Columns) % Columns : Math.Clamp(column, 0, Columns - 1)];

    private Vector3 Along(int row, int column) => (At(row + 1, column) - At(row - 1, column)).Unit();

    private Vector3 Sideways(int row, int column) => (At(row, column + 1) - At(row, column - 1)).Unit();

    private Vector3 Facing(int row, int column) => Vector3.Cross(Along(row, column), Sideways(row, column)).Unit();

    /// <summary>Rounds the line in which an end meets the bone; no two fibres reach equally far.</summary>
    private void Spread(int end, int next)
    {
        float width = Vector3.Distance(grid[end][0], grid[end][^1]);
        for (int column = 0; column < Columns; column++)
        {
            float across = isSleeve ? 1 : 2f * column / (Columns - 1) - 1, rounding = MathF.Min(0.15f * width, 2.5f) * (1 - across * across);
            grid[end][column] += (grid[end][column] - grid[next][column]).Unit() * (rounding + Fraying * MathF.Sin(2.4f * column + end));
        }
    }

    /// <summary>Sets an end down on the bone; the rows next to it follow, less and less.</summary>
    private void Fix(Bed bed, int end)
    {
        for (int column = 0; column < Columns; column++)
        {
            Vector3 start = grid[end][column];
            if (bed.Under(start, Grasp) is not { } footing)
                continue;
            Vector3 shift = footing.Outward * (-Rooting - footing.Height);
            float fading = MathF.Min(30, Vector3.Distance(start, grid[Rows - 1 - end][column]) + 1e-3f);
            foreach (Vector3[] row in grid)
                row[column] += shift * MathF.Max(0, 1 - Vector3.Distance(row[column], start) / fading);
        }
    }

    /// <summary>Only the height gives way, so the course that was drawn is kept.</summary>
    private void Tighten()
    {
        for (int row = 1; row < Rows - 1; row++)
        {
            for (int column = 0; column < Columns; column++)
            {
                Vector3 facing = Facing(row, column), slack = (At(row - 1, column) + At(row + 1, column)) / 2 - At(row, column);
                grid[row][column] += facing * Math.Clamp(Vector3.Dot(slack, facing) / 2, -0.4f, 0.8f);
            }
        }
    }

    private void Lift(Bed bed)
    {
        foreach (Vector3[] row in grid[1..^1])
            for (int column = 0; column < Columns; column++)
                row[column] += Escape(bed, row[column]);
    }

    /// <summary>A bone can bulge through between points that all lie above it.</summary>
    private void LiftSpans(Bed bed)
    {
        for (int row = 1; row < Rows; row++)
        {
            for (int column = 0; column < Columns; column++)
            {
                Vector3 escape = Escape(bed, (At(row - 1, column) + At(row, column)) / 2);
                if (row > 1)
                    grid[row - 1][column] += escape;
                if (row < Rows - 1)
                    grid[row][column] += escape;
            }
        }
    }

    /// <summary>The thickness belongs on the side that faces away from the bone, in whichever order the points were written.</summary>
    private void TurnAwayFrom(Bed bed)
    {
        float agreement = 0;
        for (int row = 0; row < Rows; row++)
            for (int column = 0; column < Columns; column++)
                agreement += Vector3.Dot(Facing(row, column), bed.Under(At(row, column), Grasp)?.Outward ?? default);
        if (agreement < 0)
            Array.ForEach(grid, Array.Reverse);
    }

    private static Vector3 Escape(Bed bed, Vector3 point) =>
        bed.Under(point, Grasp) is { Height: < Gap } footing ? footing.Outward * (Gap - footing.Height) : default;

    /// <summary>The faces meet at the rim but share no points there, since their normals differ.</summary>
    private void AddFace(Surface surface, bool upper)
    {
        int[] columns = [.. Enumerable.Range(0, Columns)];
        int[][] points = [.. Enumerable.Range(0, Rows).Select(row => Array.ConvertAll(columns, column => surface.Add(Point(row, column, upper))))];
        int[] order = isSleeve ? [.. columns, 0] : columns;
        surface.AddGrid(points, upper ? order : [.. Enumerable.Reverse(order)]);
    }

    private SurfacePoint Point(int row, int column, bool upper)
    {
        Vector3 facing = Facing(row, column), along = Along(row, column);
        if (!upper)
            return new SurfacePoint(At(row, column), -facing, along);
        float across = isSleeve ? 0 : 2f * column / (Columns - 1) - 1;
        int end = row == 0 ? -1 : row == Rows - 1 ? 1 : 0;
        float fromEnd = MathF.Min(Vector3.Distance(At(row, column), At(0, column)), Vector3.Distance(At(row, column), At(Rows - 1, column)));
        float height = thickness * MathF.Sqrt(1 - across * across) * Numbers.Ease(0, 2 + 1.5f * thickness, fromEnd);
        float rounding = end != 0 ? 0 : Math.Clamp(2.5f * thickness / Vector3.Distance(At(row, 0), At(row, Columns - 1)), 0.3f, 1.2f);
        Vector3 normal = facing + Sideways(row, column) * (across * MathF.Abs(across) * rounding) + along * (end * 0.15f);
        return new SurfacePoint(At(row, column) + facing * height, normal.Unit(), along, Tendon: Math.Abs(end));
    }
}
