using static Authoring.Body.Geometry.Numbers;

namespace Authoring.Body.Ligaments;

/// <summary>Lays out the fibres of a ligament, before it meets the bones.</summary>
public static class Weaver
{
    /// <summary>The width at the ends and in the middle, as shares of that which was given.</summary>
    private const float Flare = 1.3f, Waist = 0.92f;

    /// <summary>A strap that widens into rounded footprints at both ends.</summary>
    public static Web Band(Knot[] knots)
    {
        if (knots.Length < 2)
            throw new FormatException("A band needs two points at least.");
        Vector3[] places = Array.ConvertAll(knots, knot => knot.Place);
        (float half, float thickness, float length) = (knots[0].HalfSize.X, 2 * knots[0].HalfSize.Y, Length(places));
        int columns = half < 3.2f ? 3 : half < 6 ? 4 : 5;
        int rows = Math.Max(4, (int)MathF.Round(MathF.Max(1.15f * MathF.Sqrt(length), length / 12)));
        float footprint = MathF.Min(0.35f * half, 2), flaring = MathF.Min(length / 2, 3 * half);

        Vector3[] Row(int row)
        {
            float share = CloserAtEnds((float)row / (rows - 1)), at = Station(places, share);
            int span = Math.Min((int)at, knots.Length - 2), end = row == 0 ? -1 : row == rows - 1 ? 1 : 0;
            Vector3 heading = (OnCurve(places, at + 0.2f) - OnCurve(places, at - 0.2f)).Unit();
            Vector3 sideways = Vector3.Cross(Vector3.Lerp(knots[span].Facing, knots[span + 1].Facing, at - span), heading).Unit();
            Vector3 middle = OnCurve(places, at) - Vector3.Cross(heading, sideways) * (thickness / 3);
            float nearEnd = MathF.Max(0, 1 - MathF.Min(share, 1 - share) * length / flaring);
            float width = half * float.Lerp(Waist, Flare, nearEnd * nearEnd);
            return [.. Enumerable.Range(0, columns).Select(column => -MathF.Cos(MathF.PI * column / (columns - 1)))
                .Select(across => middle + sideways * (across * width) + heading * (end * footprint * (1.5f - 1.5f * across * across)))];
        }

        return new Web([.. Enumerable.Range(0, rows).Select(Row)], thickness);
    }

    /// <summary>Fibres from one line of attachment to another, through any lines between. Lines that end where they began make a sleeve.</summary>
    public static Web Between(Vector3[] points, int perLine, float thickness)
    {
        if (perLine < 2 || points.Length < 2 * perLine || points.Length % perLine != 0)
            throw new FormatException($"{points.Length} points do not make a web with lines of {perLine}.");
        Vector3[][] lines = [.. points.Chunk(perLine)];
        bool isSleeve = perLine > 3 && lines.All(line => line[0] == line[^1]);
        int columns = Math.Max(3, (int)(0.9f * MathF.Pow(lines.Max(Length), 0.62f)));
        Vector3[][] fibres = [.. Enumerable.Range(0, isSleeve ? columns : columns + 1)
            .Select(column => Array.ConvertAll(lines, line => OnCurve(line, (perLine - 1f) * column / columns)))];
        int rows = Math.Max(4, (int)(1.2f * MathF.Sqrt(fibres.Max(Length))));
        Vector3[] Row(int row) => Array.ConvertAll(fibres, fibre => OnCurve(fibre, Station(fibre, CloserAtEnds((float)row / rows))));
        return new Web([.. Enumerable.Range(0, rows + 1).Select(Row)], thickness, isSleeve);
    }

    /// <summary>An end needs its rows near one another, to thin out and run into the bone there.</summary>
    private static float CloserAtEnds(float share) => float.Lerp(share, Ease(0, 1, share), 0.6f);
}
