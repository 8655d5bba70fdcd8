namespace Authoring.Body.Muscles;

/// <summary>Lays the underside of a muscle over what is beneath it, and raises the flesh from there. Columns are fibres.</summary>
public sealed class Flesh(FleshPoint[][] grid, (bool Origin, bool Insertion) pins)
{
    /// <summary>In millimetres: how deep a point may lie buried and still be lifted out, and the least that covers the bed.</summary>
    private const float Reach = 16, LeastCover = 1.1f;

    /// <summary>As shares of the thickness: how far the flesh may sink into its bed, and how high its edge lies.</summary>
    private const float Sinking = 0.45f, EdgeHeight = 0.3f;

    private const int Smoothings = 5;

    /// <summary>A mesh of the grid is probed for bumps so many times along each side, and all of it once more after the first lift.</summary>
    private const int Probes = 5, Checks = 2;

    /// <summary>In millimetres: what stands higher over the sheet lies beside it, not under it.</summary>
    private const float HighestBump = 3;

    /// <summary>In millimetres: how far from a pinned end the sheet is free again.</summary>
    private const float PinReach = 14;

    private int Rows => grid.Length;
    private int Columns => grid[0].Length;

    public Surface LayOn(RayTree? bed)
    {
        if (bed is not null)
            Drape(bed);
        Vector3[][] outward = Smoothed(Map(Facing));
        var surface = new Surface();

        // The faces share no points, or the shading of the underside would creep over a thin edge.
        int[][] upper = Map((row, column) => surface.Add(Raised(row, column, outward[row][column], 1)));
        int[][] lower = Map((row, column) => surface.Add(Underside(row, column, outward[row][column].Unit(), bed)));
        surface.AddGrid(upper, [.. Enumerable.Range(0, Columns)]);
        surface.AddGrid(lower, [.. Enumerable.Range(0, Columns).Reverse()]);
        foreach ((int i, Vector3 normal) in surface.FacetNormals().Index())
        {
            // A fibre climbs with the belly, else its pattern would be drawn across the slope.
            Vector3 fibre = surface.Points[i].Fibre;
            surface.Points[i] = surface.Points[i] with { Normal = normal, Fibre = (fibre.Across(normal) + fibre * 0.05f).Unit() };
        }
        return surface;
    }

    private T[][] Map<T>(Func<int, int, T> value) =>
        [.. Enumerable.Range(0, Rows).Select(row => Enumerable.Range(0, Columns).Select(column => value(row, column)).ToArray())];

    private T Clamped<T>(T[][] values, int row, int column) => values[Math.Clamp(row, 0, Rows - 1)][Math.Clamp(column, 0, Columns - 1)];

    private Vector3 At(int row, int column) => Clamped(grid, row, column).Place;

    private Vector3 Along(int row, int column) => (At(row + 1, column) - At(row - 1, column)).Unit();

    private Vector3 Facing(int row, int column) => Vector3.Cross(Along(row, column), At(row, column + 1) - At(row, column - 1)).Unit();

    private Vector3[][] Smoothed(Vector3[][] values) => Map((row, column) => (values[row][column] * 2
        + Clamped(values, row - 1, column) + Clamped(values, row + 1, column) + Clamped(values, row, column - 1) + Clamped(values, row, column + 1)) / 6);

    /// <summary>Like a cloth, the sheet bridges hollows: it is smoothed again and again, but never let down into its bed.</summary>
    private void Drape(RayTree bed)
    {
        Vector3[][] outward = Smoothed(Smoothed(Map(Facing)));
        float[][] needs = Map((row, column) => Need(bed, row, column, outward[row][column].Unit()));
        Vector3[][] lifts = Map((row, column) => new Vector3(needs[row][column]));
        for (int round = 0; round < Smoothings; round++)
        {
            Vector3[][] smooth = Smoothed(lifts);
            lifts = Map((row, column) => Vector3.Max(smooth[row][column], new Vector3(needs[row][column])));
        }
        lifts = Smoothed(lifts);
        Lift(outward, (row, column) => lifts[row][column].X);

        // What is narrower than the grid would still come through between its points.
        for (int round = 0; round < Checks; round++)
        {
            float[][] bumps = Bumps(bed, outward);
            Lift(outward, (row, column) => bumps[row][column]);
        }
    }

    private void Lift(Vector3[][] outward, Func<int, int, float> lift) => grid = Map((row, column) =>
        grid[row][column] with { Place = At(row, column) + outward[row][column].Unit() * lift(row, column) * Freedom(row, column) });

    /// <summary>How far small bumps of the bed come through the meshes around each point.</summary>
    private float[][] Bumps(RayTree bed, Vector3[][] outward)
    {
        float[][] bumps = Map((_, _) => 0f);
        for (int row = 0; row < Rows - 1; row++)
            for (int column = 0; column < Columns - 1; column++)
            {
                float highest = 0;
                for (int i = 0; i < Probes * Probes; i++)
                {
                    (float down, float across) = ((i / Probes + 0.5f) / Probes, (i % Probes + 0.5f) / Probes);
                    Vector3 Between(Func<int, int, Vector3> value) => Vector3.Lerp(
                        Vector3.Lerp(value(row, column), value(row, column + 1), across), Vector3.Lerp(value(row + 1, column), value(row + 1, column + 1), across), down);
                    float thickness = Between((r, c) => new Vector3(grid[r][c].Thickness)).X;
                    float height = Height(bed, Between(At), Between((r, c) => outward[r][c]).Unit()) - Room(thickness);
                    highest = height <= HighestBump ? MathF.Max(highest, height) : highest;
                }
                foreach ((int r, int c) in new[] { (row, column), (row, column + 1), (row + 1, column), (row + 1, column + 1) })
                    bumps[r][c] = MathF.Max(bumps[r][c], highest);
            }
        return bumps;
    }

    private float Freedom(int row, int column)
    {
        float From(bool isPinned, int end) => isPinned ? Numbers.Ease(0, PinReach, Vector3.Distance(At(row, column), At(end, column))) : 1;
        return From(pins.Origin, 0) * From(pins.Insertion, Rows);
    }

    /// <summary>The lift that clears the bed at a point and half way to its neighbours.</summary>
    private float Need(RayTree bed, int row, int column, Vector3 outward)
    {
        float highest = -Reach, thickness = grid[row][column].Thickness;
        for (int i = 0; i < 9; i++)
        {
            Vector3 place = (At(row, column) + At(row + i / 3 - 1, column + i % 3 - 1)) / 2;
            highest = MathF.Max(highest, Height(bed, place, outward));
        }
        return MathF.Max(0, highest - Room(thickness));
    }

    /// <summary>How high the bed stands over a place on the underside.</summary>
    private static float Height(RayTree bed, Vector3 place, Vector3 outward) => Reach - bed.Cast(place + outward * Reach, -outward, 2 * Reach);

    /// <summary>How high it may stand there.</summary>
    private static float Room(float thickness) => MathF.Min(thickness * Sinking, thickness - LeastCover);

    /// <summary>0 on the rim, rising as a circle does to 1 within.</summary>
    private float Roundness(int row, int column)
    {
        float Arc(Vector3 one, Vector3 other, float radius)
        {
            (float a, float b) = (Vector3.Distance(At(row, column), one), Vector3.Distance(At(row, column), other));
            float share = MathF.Min(1, MathF.Min(a, b) / (MathF.Min(radius, (a + b) / 2) + 1e-6f));
            return MathF.Sqrt(share * (2 - share));
        }

        float thickness = grid[row][column].Thickness;
        return Arc(At(row, 0), At(row, Columns), thickness) * Arc(At(0, column), At(Rows, column), 2 * thickness);
    }

    /// <summary>Where the flesh has sunk into its bed, it is moulded on it.</summary>
    private SurfacePoint Underside(int row, int column, Vector3 outward, RayTree? bed)
    {
        SurfacePoint lower = Raised(row, column, outward, -1);
        Vector3 top = Raised(row, column, outward, 1).Position;
        float depth = Vector3.Distance(top, lower.Position);
        return bed is null || depth <= LeastCover ? lower
            : lower with { Position = top - outward * MathF.Max(bed.Cast(top, -outward, depth), MathF.Max(LeastCover, depth * (1 - Sinking) - LeastCover)) };
    }

    private SurfacePoint Raised(int row, int column, Vector3 outward, int side)
    {
        FleshPoint point = grid[row][column];
        float height = EdgeHeight + Roundness(row, column) * (side > 0 ? 1 - EdgeHeight : -EdgeHeight);
        return new SurfacePoint(point.Place + outward.Unit() * (height * point.Thickness), default, Along(row, column), point.IsTendon ? 1 : 0);
    }
}
