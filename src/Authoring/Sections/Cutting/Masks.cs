/*
 * Holds a set as one flag per pixel, numbered row by row, so that row 2, column 5 is 2 * Side + 5.
 * Growing, shrinking, closing and depth all rest on DistanceTo, which measures along the columns
 * first and then lets TakeEnvelope turn each row into true distances. Holes and connected pieces
 * rest on TakePiece, which joins pixels by their four sides but not across corners. The private
 * helpers change the array they are given, whereas the public methods leave their arguments as
 * they were.
 */
namespace Authoring.Sections;

/// <summary>Sets of the pixels of a section, and the usual morphology on them. Lengths are in pixels.</summary>
public static class Masks
{
    public const int Side = SectionPlane.Side, Count = Side * Side;

    /// <summary>
    /// The half leads to the pixel's centre, and PixelAt cuts it off again, so the two undo each
    /// other.
    /// </summary>
    public static Vector2 PlaceOf(int pixel) => new(pixel % Side + 0.5f, pixel / Side + 0.5f);

    /// <summary>-1 outside the picture.</summary>
    public static int PixelAt(Vector2 place) =>
        place is { X: >= 0 and < Side, Y: >= 0 and < Side } ? (int)place.Y * Side + (int)place.X : -1;

    /// <summary>One of the four pixels beside it; at the picture's edge, itself.</summary>
    public static int Beside(int pixel, int side) => side switch
    {
        0 => pixel % Side > 0 ? pixel - 1 : pixel,
        1 => pixel % Side < Side - 1 ? pixel + 1 : pixel,
        2 => pixel >= Side ? pixel - Side : pixel,
        _ => pixel < Count - Side ? pixel + Side : pixel,
    };

    public static T[] Each<T>(Func<int, T> valueAt)
    {
        var values = new T[Count];
        for (int pixel = 0; pixel < Count; pixel++)
            values[pixel] = valueAt(pixel);
        return values;
    }

    /// <summary>
    /// Duplicates do no harm, but each number must lie within the picture: a -1 from PixelAt would
    /// throw.
    /// </summary>
    public static bool[] Of(IEnumerable<int> pixels)
    {
        var mask = new bool[Count];
        foreach (int pixel in pixels)
            mask[pixel] = true;
        return mask;
    }

    /// <summary>
    /// The list is complete and in rising order before the caller sees it, so a loop over it may
    /// change what the condition reads.
    /// </summary>
    public static List<int> Where(Func<int, bool> holds)
    {
        var pixels = new List<int>();
        for (int pixel = 0; pixel < Count; pixel++)
            if (holds(pixel))
                pixels.Add(pixel);
        return pixels;
    }

    /// <summary>How far each pixel lies from the set: the exact Euclidean distance transform, by lower envelopes of parabolas.</summary>
    public static float[] DistanceTo(bool[] mask)
    {
        // Farther than any two pixels can be apart, yet finite, since infinities would subtract to
        // NaN in the envelope. An empty mask thus gives distances of at least this much.
        const float Far = 4 * Side;
        var distances = new float[Count];
        // Down and then up each column: with only row 2 of five set, the first pass leaves Far,
        // Far + 1, 0, 1, 2 and the second makes that 2, 1, 0, 1, 2.
        for (int pixel = 0; pixel < Count; pixel++)
            distances[pixel] = mask[pixel] ? 0 : pixel < Side ? Far : distances[pixel - Side] + 1;
        for (int pixel = Count - Side - 1; pixel >= 0; pixel--)
            distances[pixel] = MathF.Min(distances[pixel], distances[pixel + Side] + 1);
        for (int row = 0; row < Side; row++)
            TakeEnvelope(distances.AsSpan(row * Side, Side));
        return distances;
    }

    /// <summary>How far each pixel lies from the nearest one of another number.</summary>
    public static float[] DepthIn(int[] regions)
    {
        // Marks the pixels on both sides of a border. The picture's edge is none, because Beside
        // returns the pixel itself there.
        float[] depths = DistanceTo(Each(pixel => regions[pixel] != regions[Beside(pixel, 0)] || regions[pixel] != regions[Beside(pixel, 1)]
            || regions[pixel] != regions[Beside(pixel, 2)] || regions[pixel] != regions[Beside(pixel, 3)]));
        // The border runs between two pixels, so those that touch it lie 0.5 deep and the next
        // ones 1.5.
        return Array.ConvertAll(depths, depth => depth + 0.5f);
    }

    public static bool[] Dilated(bool[] mask, float radius) => Array.ConvertAll(DistanceTo(mask), distance => distance <= radius);

    public static bool[] Eroded(bool[] mask, float radius) => Inverse(Dilated(Inverse(mask), radius));

    /// <summary>
    /// Fills gaps up to about twice the radius wide. Without a radius the result is the argument
    /// itself, not a copy, so writing to one changes the other.
    /// </summary>
    public static bool[] Closed(bool[] mask, float radius) => radius > 0 ? Eroded(Dilated(mask, radius), radius) : mask;

    public static bool[] Inverse(bool[] mask) => Array.ConvertAll(mask, isSet => !isSet);

    public static bool[] WithoutHoles(bool[] mask)
    {
        // Flooding the background from all four edges clears whatever is open to them, so what
        // stays set are the holes.
        bool[] open = Inverse(mask);
        for (int i = 0; i < Side; i++)
            foreach (int edge in (ReadOnlySpan<int>)[i, Count - 1 - i, i * Side, i * Side + Side - 1])
                TakePiece(open, edge);
        return Each(pixel => mask[pixel] || open[pixel]);
    }

    /// <summary>The pieces that hang together.</summary>
    public static List<List<int>> Pieces(bool[] mask) => Pieces(Where(pixel => mask[pixel]));

    public static List<List<int>> Pieces(List<int> pixels)
    {
        bool[] left = Of(pixels);
        // Where must test each pixel only after the pieces before it are cleared, which lazy
        // evaluation ensures. Of 5, 6 and 7 side by side, 5 takes all three and the others are
        // skipped.
        return [.. pixels.Where(pixel => left[pixel]).Select(pixel => TakePiece(left, pixel))];
    }

    /// <summary>The pixels of a line that is round at its ends.</summary>
    public static IEnumerable<int> Stroke(Vector2 from, Vector2 to, float radius)
    {
        // Only the line's bounding box is searched, clipped to the picture; a line wholly outside
        // yields nothing.
        Vector2 low = Vector2.Max(Vector2.Min(from, to) - new Vector2(radius), default);
        Vector2 high = Vector2.Min(Vector2.Max(from, to) + new Vector2(radius), new Vector2(Side - 1));
        for (int y = (int)low.Y; y <= high.Y; y++)
            for (int x = (int)low.X; x <= high.X; x++)
                if (DistanceToLine(PlaceOf(y * Side + x), from, to) <= radius)
                    yield return y * Side + x;
    }

    public static float DistanceToLine(Vector2 point, Vector2 from, Vector2 to)
    {
        // A line without length would divide zero by zero; the guard makes it a dot.
        float along = from == to ? 0 : Math.Clamp(Vector2.Dot(point - from, to - from) / Vector2.DistanceSquared(from, to), 0, 1);
        return Vector2.Distance(point, Vector2.Lerp(from, to, along));
    }

    /// <summary>A Gaussian blur.</summary>
    public static float[] Blurred(float[] values, float sigma)
    {
        int reach = (int)MathF.Ceiling(2.5f * sigma);
        float[] weights = [.. Enumerable.Range(-reach, 2 * reach + 1).Select(offset => MathF.Exp(-offset * offset / (2 * sigma * sigma)))];
        // Dividing by the sum makes up for the cut-off tails, so even areas keep their value.
        float sum = weights.Sum();
        float[] BlurRowsIntoColumns(float[] source)
        {
            var result = new float[Count];
            for (int y = 0; y < Side; y++)
                for (int x = 0; x < Side; x++)
                {
                    float total = 0;
                    for (int i = 0; i < weights.Length; i++)
                        total += weights[i] * source[y * Side + Math.Clamp(x + i - reach, 0, Side - 1)];
                    // Writes rows as columns, so the second call blurs the other direction and
                    // also turns the picture back.
                    result[x * Side + y] = total / sum;
                }
            return result;
        }
        return BlurRowsIntoColumns(BlurRowsIntoColumns(values));
    }

    /// <summary>A flood fill that clears what it finds.</summary>
    private static List<int> TakePiece(bool[] mask, int start)
    {
        List<int> piece = mask[start] ? [start] : [];
        mask[start] = false;
        // The list is its own queue: it grows while the loop runs.
        for (int i = 0; i < piece.Count; i++)
            for (int side = 0; side < 4; side++)
                if (Beside(piece[i], side) is var next && mask[next])
                {
                    // Cleared on being found, not on being visited, or a pixel with two neighbours
                    // in the piece would be added twice.
                    mask[next] = false;
                    piece.Add(next);
                }
        return piece;
    }

    /// <summary>
    /// Replaces the column distances d in a row by the least root of (x - a)² + d[a]² over all
    /// columns a. A row that begins 3, 0 comes to begin 1, 0.
    /// </summary>
    private static void TakeEnvelope(Span<float> row)
    {
        Span<int> apexes = stackalloc int[Side];
        Span<float> starts = stackalloc float[Side], heights = stackalloc float[Side];
        int last = -1;
        for (int x = 0; x < Side; x++)
        {
            heights[x] = row[x] * row[x] + x * x;
            float start = float.NegativeInfinity;
            for (; last >= 0; last--)
            {
                // Where the new parabola starts to be the lower one. If that is no later than the
                // start of the last one, the last is nowhere lowest and is dropped. The first
                // starts at minus infinity, so one always remains.
                start = (heights[x] - heights[apexes[last]]) / (2 * (x - apexes[last]));
                if (start > starts[last]) break;
            }
            last++;
            (apexes[last], starts[last]) = (x, last == 0 ? float.NegativeInfinity : start);
        }
        // Starts rise with the index, so going leftward only ever steps back through them.
        // Overwriting the row is fine, as heights already holds what is needed of it.
        for (int x = Side - 1; x >= 0; x--)
        {
            while (starts[last] > x) last--;
            row[x] = MathF.Sqrt(heights[apexes[last]] + x * (x - 2 * apexes[last]));
        }
    }
}
