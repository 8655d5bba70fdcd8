using static Authoring.Body.Geometry.Numbers;

namespace Authoring.Body.Geometry;

/// <summary>
/// A web or sheet as it is seen from near: one smooth solid with round edges through a coarse grid of points. Its columns are fibres; those of
/// a sleeve close a ring.
/// </summary>
public sealed class Pad
{
    /// <summary>In millimetres: the usual distance of its points.</summary>
    private const float Step = 1.2f;

    private const int FewestSteps = 12, MostRows = 48, MostColumns = 32;

    /// <summary>In thicknesses: how broad its round edge is.</summary>
    private const float Edge = 1.6f;

    /// <summary>In millimetres: how broad a bundle of a ligament's fibres is, about.</summary>
    private const float BundleWidth = 2.2f;

    /// <summary>How much thinner it is between two bundles, and at its ends, as shares of its thickness. A furrow is so many millimetres deep at most.</summary>
    private const float Furrow = 0.4f, DeepestFurrow = 0.45f, Thinning = 0.9f;

    /// <summary>In bundle widths: how much sooner the fibres between two bundles end.</summary>
    private const float Fringe = 0.25f;

    /// <summary>In millimetres, and as a share of its length: how far from an end it begins to thin.</summary>
    private const float LongestThinning = 6, ThinningShare = 0.35f;

    private readonly Vector3[][] grid;

    /// <summary>The place of each fibre, from -1 to 1 across the pad.</summary>
    private readonly float[] across;

    private readonly bool isSleeve;

    /// <summary>How many bundles lie side by side; none where its fibres are not gathered.</summary>
    private readonly int bundles;

    /// <param name="web">Rows of points.</param>
    /// <param name="corner">How many millimetres the outermost fibres are shorter at either end than those in the middle.</param>
    /// <param name="isSleeve">The last fibre is followed by the first.</param>
    /// <param name="isLigament">Its fibres lie in bundles, which part and thin out where they take hold of the bone.</param>
    public Pad(Vector3[][] web, float corner, bool isSleeve = false, bool isLigament = false)
    {
        this.isSleeve = isSleeve;
        Vector3[][] lines = isSleeve ? Array.ConvertAll(web, row => (Vector3[])[row[^1], .. row, row[0], row[1]]) : web;
        int columns = Steps(web.Max(Length), Math.Max(MostColumns, web[0].Length));
        int rows = Steps(web[0].Select((_, column) => Length(Column(web, column))).Max(), Math.Max(MostRows, web.Length));
        across = [.. Enumerable.Range(0, isSleeve ? columns : columns + 1).Select(i => isSleeve ? 2f * i / columns - 1 : -MathF.Cos(MathF.PI * i / columns))];
        float width = Length(lines[lines.Length / 2]);
        bundles = isLigament ? Math.Clamp((int)MathF.Round(width / BundleWidth), 3, columns / 4) : 0;
        float fringe = isSleeve || bundles == 0 ? 0 : Fringe * width / bundles;
        Vector3[][] fibres = Array.ConvertAll(across, place =>
        {
            float station = isSleeve ? 1 + (place + 1) / 2 * web[0].Length : (place + 1) / 2 * (web[0].Length - 1);
            return Resampled(Array.ConvertAll(lines, line => OnCurve(line, station)), rows,
                isSleeve ? 0 : corner * (1 - MathF.Sqrt(1 - place * place)) + fringe * (1 - Bulge(place, 0)));
        });
        grid = [.. Enumerable.Range(0, rows + 1).Select(row => Column(fibres, row))];
    }

    private int Rows => grid.Length;
    private int Columns => across.Length;

    /// <summary>Mixes each point with its neighbours along and across, so that no single one stands out.</summary>
    public static Vector3[][] Evened(Vector3[][] points, bool isSleeve)
    {
        static Vector3[] Mixed(Vector3[] line, bool isRing) => [.. line.Select((point, i) =>
            !isRing && (i == 0 || i == line.Length - 1) ? point : (line[(i + line.Length - 1) % line.Length] + 2 * point + line[(i + 1) % line.Length]) / 4)];
        Vector3[][] mixed = Array.ConvertAll(points, row => Mixed(row, isSleeve));
        Vector3[][] fibres = [.. mixed[0].Select((_, column) => Mixed(Column(mixed, column), isRing: false))];
        return [.. mixed.Select((_, row) => Column(fibres, row))];
    }

    /// <summary>Moves each point by what <paramref name="wish"/> answers for its place, its facing and its distance from an end; its surroundings follow.</summary>
    public void Bend(Func<Vector3, Vector3, float, Vector3> wish)
    {
        Vector3[][] moves = [.. grid.Select((points, row) => points.Select((point, column) => wish(point, Facing(row, column), FromEnd(row, column))).ToArray())];
        moves = Evened(Evened(moves, isSleeve), isSleeve);
        for (int row = 0; row < Rows; row++)
            for (int column = 0; column < Columns; column++)
                grid[row][column] += moves[row][column];
    }

    /// <summary>
    /// The solid that reaches so far above and below the grid. Both faces share the points of the rim. So many millimetres from its ends it
    /// turns to sinew.
    /// </summary>
    public Surface Thicken(float above, float below, float sinew = 0)
    {
        var solid = new Surface();
        float edge = Edge * MathF.Max(above, below);
        int[][] upper = [.. grid.Select((points, row) => points.Select((_, column) => solid.Add(Point(row, column, above, edge, sinew))).ToArray())];
        bool IsRim(int row, int column) => row == 0 || row == Rows - 1 || !isSleeve && (column == 0 || column == Columns - 1);
        int[][] lower = [.. upper.Select((points, row) => points.Select((point, column) =>
            IsRim(row, column) ? point : solid.Add(Point(row, column, -below, edge, sinew))).ToArray())];
        int[] columns = [.. Enumerable.Range(0, Columns)], order = isSleeve ? [.. columns, 0] : columns;
        solid.AddGrid(upper, order);
        solid.AddGrid(lower, [.. Enumerable.Reverse(order)]);
        Vector3[] normals = solid.FacetNormals();
        for (int i = 0; i < normals.Length; i++)
            solid.PointSpan[i].Normal = normals[i];
        return solid;
    }

    /// <summary>1 on the crest of a bundle and 0 between two. They wind a little on their way.</summary>
    private float Bulge(float place, float share)
    {
        float station = (place + 1) / 2 * bundles + (isSleeve ? 0 : 0.25f * MathF.Sin(MathF.Tau * share) * (1 - place * place));
        float fromCrest = 2 * (station - MathF.Floor(station)) - 1;
        return MathF.Sqrt(1 - fromCrest * fromCrest);
    }

    /// <summary>How thick a ligament is at a point, as a share of the <paramref name="height"/> it would have there.</summary>
    private float Fullness(int row, int column, float height, float fromEnd)
    {
        float length = Vector3.Distance(At(0, column), At(Rows - 1, column));
        float fromBone = Ease(0, MathF.Min(LongestThinning, ThinningShare * length), fromEnd);
        float furrow = MathF.Min(Furrow, DeepestFurrow / MathF.Abs(height));
        return (1 - furrow * (1 - Bulge(across[column], (float)row / (Rows - 1)))) * (1 - Thinning * (1 - fromBone));
    }

    private static int Steps(float length, int most) => Math.Clamp((int)(length / Step), FewestSteps, most);

    private static Vector3[] Column(Vector3[][] rows, int column) => Array.ConvertAll(rows, row => row[column]);

    /// <summary>Points along a fibre that stand closer near its ends, where it has to be round.</summary>
    private static Vector3[] Resampled(Vector3[] fibre, int steps, float shorter)
    {
        float cut = MathF.Min(0.4f, shorter / MathF.Max(Length(fibre), 1e-3f));
        return [.. Enumerable.Range(0, steps + 1).Select(i =>
        {
            float share = (float)i / steps, closer = float.Lerp(share, (1 - MathF.Cos(MathF.PI * share)) / 2, 0.9f);
            return OnCurve(fibre, Station(fibre, float.Lerp(cut, 1 - cut, closer)));
        })];
    }

    private Vector3 At(int row, int column) =>
        grid[Math.Clamp(row, 0, Rows - 1)][isSleeve ? (column + Columns) % Columns : Math.Clamp(column, 0, Columns - 1)];

    private Vector3 Along(int row, int column) => (At(row + 1, column) - At(row - 1, column)).Unit();

    private Vector3 Facing(int row, int column) => Vector3.Cross(Along(row, column), At(row, column + 1) - At(row, column - 1)).Unit();

    private float FromEnd(int row, int column) =>
        MathF.Min(Vector3.Distance(At(row, column), At(0, column)), Vector3.Distance(At(row, column), At(Rows - 1, column)));

    private SurfacePoint Point(int row, int column, float height, float edge, float sinew)
    {
        static float Round(float share) => MathF.Sqrt(1 - MathF.Pow(1 - MathF.Min(share, 1), 2));
        float half = Vector3.Distance(At(row, 0), At(row, Columns - 1)) / 2, fromEnd = FromEnd(row, column);
        float side = isSleeve ? 1 : Round((1 - MathF.Abs(across[column])) * half / MathF.Min(half, edge));
        float fullness = bundles > 0 ? Fullness(row, column, height, fromEnd) : 1;
        Vector3 place = At(row, column) + Facing(row, column) * (height * side * fullness * Round(fromEnd / edge));
        return new SurfacePoint(place, default, Along(row, column), Tendon: sinew > 0 ? Ease(sinew, 0, fromEnd) : 0);
    }
}
