namespace Authoring.Body.Sculpting;

/// <summary>A closed line of straight pieces in a plane.</summary>
public sealed class Polygon
{
    /// <summary>Of each piece: where it begins, what leads from there to its end, the height of that, and the square of its length.</summary>
    private readonly float[] xs, ys, spanXs, spanYs, tops, squares;

    public Polygon(Vector2[] corners)
    {
        // What is missing to a full row of the processor's is filled up with the last corner.
        Vector2[] ends = [.. corners, .. Enumerable.Repeat(corners[^1], -corners.Length & Vector<float>.Count - 1)], starts = [corners[^1], .. ends[..^1]];
        (xs, ys) = (Array.ConvertAll(starts, start => start.X), Array.ConvertAll(starts, start => start.Y));
        Vector2[] spans = [.. ends.Zip(starts, (end, start) => end - start)];
        (spanXs, spanYs) = (Array.ConvertAll(spans, span => span.X), Array.ConvertAll(spans, span => span.Y));
        (tops, squares) = (Array.ConvertAll(ends, end => end.Y), Array.ConvertAll(spans, span => span.LengthSquared() + 1e-12f));
    }

    /// <summary>Negative inside.</summary>
    public float Distance(Vector2 point)
    {
        Vector<float> x = new(point.X), y = new(point.Y), nearest = new(float.MaxValue);
        Vector<int> crossed = default;
        for (int i = 0; i < xs.Length; i += Vector<float>.Count)
        {
            Vector<float> bottom = Vector.LoadUnsafe(ref ys[i]), spanX = Vector.LoadUnsafe(ref spanXs[i]), spanY = Vector.LoadUnsafe(ref spanYs[i]);
            Vector<float> fromX = x - Vector.LoadUnsafe(ref xs[i]), fromY = y - bottom;
            Vector<float> share = Vector.Min(Vector.Max((fromX * spanX + fromY * spanY) / Vector.LoadUnsafe(ref squares[i]), default), Vector<float>.One);
            Vector<float> awayX = fromX - spanX * share, awayY = fromY - spanY * share;
            nearest = Vector.Min(nearest, awayX * awayX + awayY * awayY);
            crossed ^= (Vector.GreaterThan(bottom, y) ^ Vector.GreaterThan(Vector.LoadUnsafe(ref tops[i]), y)) & Vector.LessThan(fromX, spanX * fromY / spanY);
        }
        float least = float.MaxValue;
        for (int i = 0; i < Vector<float>.Count; i++)
            least = MathF.Min(least, nearest[i]);
        return (Vector.Sum(crossed) & 1) == 0 ? MathF.Sqrt(least) : -MathF.Sqrt(least);
    }
}
