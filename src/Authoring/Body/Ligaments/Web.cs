namespace Authoring.Body.Ligaments;

/// <summary>
/// A ligament as a grid of points whose columns are its fibres. The first and last rows are fixed to the bone, the fibres are
/// pulled taut over what lies between, and the whole thins out toward its rim.
/// </summary>
public sealed class Web(Vector3[][] grid, float thickness, bool isSleeve = false)
{
    /// <summary>In millimetres: how far an end looks for its bone, and how deep a buried point may lie and still be lifted out.</summary>
    private const float Grasp = 8;

    /// <summary>In millimetres: how far it keeps clear of what it passes over.</summary>
    private const float Gap = 0.25f;

    /// <summary>In millimetres: how deep an end runs into its bone, so that it has no edge of its own.</summary>
    private const float Rooting = 0.3f;

    /// <summary>In how many steps an end settles on its bone.</summary>
    private const int Settlings = 6;

    private const int Pulls = 8;

    /// <summary>From near: how much of its width the corners of an end are rounded by, and how many millimetres at most.</summary>
    private const float Corner = 0.3f, WidestCorner = 4;

    /// <summary>From near: after how many millimetres, or what share of its length, it has left its bone, and how far its underside bulges, in thicknesses.</summary>
    private const float Foot = 3.5f, FootShare = 0.25f, Underside = 0.35f;

    /// <summary>What faces it by less than this cosine lies beside it, not beneath.</summary>
    private const float Across = 0.3f;

    private int Rows => grid.Length;
    private int Columns => grid[0].Length;

    /// <param name="fine">It is looked at from near.</param>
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
        TurnAwayFrom(bed);
        if (fine)
            return FromNear(bed);

        for (int round = 0; round < 2; round++)
            LiftSpans(bed);
        var surface = new Surface();
        AddFace(surface, upper: true);
        AddFace(surface, upper: false);
        return surface;
    }

    /// <summary>It bends evenly over what lies beneath it, where few fibres follow that point by point.</summary>
    private Surface FromNear(Bed bed)
    {
        float narrowest = MathF.Min(Vector3.Distance(grid[0][0], grid[0][^1]), Vector3.Distance(grid[^1][0], grid[^1][^1]));
        var pad = new Pad(Pad.Evened(grid, isSleeve), MathF.Min(Corner * narrowest, WidestCorner), isSleeve, isLigament: true);
        float foot = MathF.Min(Foot, FootShare * Vector3.Distance(grid[0][Columns / 2], grid[^1][Columns / 2]));
        for (int round = 0; round < Pulls; round++)
            pad.Bend(Settle);
        return pad.Thicken(thickness, Underside * thickness, foot);

        // What lies beneath it lifts it; its ends sink in, all across, until nothing of them stands up from the bone.
        Vector3 Settle(Vector3 place, Vector3 facing, float fromEnd)
        {
            if (bed.Under(place, Grasp) is not { } footing || Vector3.Dot(footing.Outward, facing) is not (> Across and var slope))
                return default;
            float free = Numbers.Ease(0, foot, fromEnd), rise = float.Lerp(-Rooting, Gap, free) - footing.Height;
            return facing * (rise * slope * (rise > 0 ? 1 : 1 - free));
        }
    }

    private Vector3 At(int row, int column) =>
        grid[Math.Clamp(row, 0, Rows - 1)][isSleeve ? (column + Columns) % Columns : Math.Clamp(column, 0, Columns - 1)];

    private Vector3 Along(int row, int column) => (At(row + 1, column) - At(row - 1, column)).Unit();

    private Vector3 Sideways(int row, int column) => (At(row, column + 1) - At(row, column - 1)).Unit();

    private Vector3 Facing(int row, int column) => Vector3.Cross(Along(row, column), Sideways(row, column)).Unit();

    /// <summary>Rounds the line in which an end meets the bone.</summary>
    private void Spread(int end, int next)
    {
        float width = Vector3.Distance(grid[end][0], grid[end][^1]);
        for (int column = 0; column < Columns; column++)
        {
            float across = isSleeve ? 1 : 2f * column / (Columns - 1) - 1, rounding = MathF.Min(0.15f * width, 2.5f) * (1 - across * across);
            grid[end][column] += (grid[end][column] - grid[next][column]).Unit() * rounding;
        }
    }

    /// <summary>
    /// Sets an end down on the bone, first as a whole and then ever more closely; were each fibre to seek the bone for itself, they would cross.
    /// The rows next to it follow, less and less.
    /// </summary>
    private void Fix(Bed bed, int end)
    {
        float width = Numbers.Length(grid[end]);
        for (int round = 0; round < Settlings; round++)
        {
            float evenness = width / (1 << round);
            Vector3[] line = [.. grid[end]];
            Vector3?[] wishes = Array.ConvertAll(line, point => bed.Under(point, Grasp) is { } footing ? footing.Outward * (-Rooting - footing.Height) : (Vector3?)null);
            for (int column = 0; column < Columns; column++)
            {
                (Vector3 sum, float weight) = (default, 1e-6f);
                for (int other = 0; other < Columns; other++)
                {
                    float apart = Vector3.Distance(line[column], line[other]) / evenness, say = MathF.Exp(-2 * apart * apart);
                    if (wishes[other] is { } wish)
                        (sum, weight) = (sum + wish * say, weight + say);
                }
                Shift(end, column, sum / weight);
            }
        }
    }

    private void Shift(int end, int column, Vector3 shift)
    {
        Vector3 start = grid[end][column];
        float fading = MathF.Min(30, Vector3.Distance(start, grid[Rows - 1 - end][column]) + 1e-3f);
        foreach (Vector3[] row in grid)
            row[column] += shift * MathF.Max(0, 1 - Vector3.Distance(row[column], start) / fading);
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

    /// <summary>Neighbouring fibres share what lifts one of them, or they would part over an edge.</summary>
    private void Lift(Bed bed)
    {
        Vector3[][] lifts = Pad.Evened([.. grid.Select(row => Array.ConvertAll(row, point => Escape(bed, point)))], isSleeve);
        for (int row = 1; row < Rows - 1; row++)
            for (int column = 0; column < Columns; column++)
                grid[row][column] += lifts[row][column];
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
