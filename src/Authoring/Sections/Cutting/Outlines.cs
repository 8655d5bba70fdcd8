/*
 * Traces the pixel edges between a region and its surroundings, and cuts closed loops into
 * four-cornered strips. Around links the edges into loops, then passes each through Smoothed,
 * which evens and widens it, and Simplified, which drops points; the direction fixed while tracing
 * tells Outward which way to push. Trapezoids sweeps down any such loops together, pairing edges
 * from left to right, so holes need no marking.
 */
namespace Authoring.Sections;

/// <summary>Turns regions of pixels into smooth polygons, and those into triangles.</summary>
public static class Outlines
{
    /// <summary>In pixels: how far a polygon may stray, and how far it is pushed out so that neighbours leave no crack.</summary>
    private const float Tolerance = 0.3f, Outset = 0.45f;

    private const int Smoothings = 4, Corners = Masks.Side + 1;

    /// <summary>The closed lines around a region and its holes. In the picture each has the region on its right.</summary>
    public static List<Vector2[]> Around(IReadOnlyCollection<int> pixels, Func<int, bool> isInside)
    {
        var edges = new Dictionary<int, Stack<int>>();
        foreach (int pixel in pixels)
        {
            // Corners form a grid one wider than the pixels, so each row above adds one: pixel (2,
            // 1) has index Side + 2, its top left corner Side + 3.
            int topLeft = pixel + pixel / Masks.Side, bottomLeft = topLeft + Corners;
            ReadOnlySpan<(int From, int To)> sides =
                [(bottomLeft, topLeft), (topLeft + 1, bottomLeft + 1), (topLeft, topLeft + 1), (bottomLeft + 1, bottomLeft)];
            for (int side = 0; side < sides.Length; side++)
            {
                // Sides must stand in the order of Masks.Beside. A neighbour equal to the pixel
                // itself counts as outside, which closes loops at the picture's edge.
                if (Masks.Beside(pixel, side) is var next && next != pixel && isInside(next)) continue;
                edges.TryAdd(sides[side].From, []);
                edges[sides[side].From].Push(sides[side].To);
            }
        }

        var loops = new List<Vector2[]>();
        // Walking uses edges up, so later starts on a finished loop add nothing. Pixels and
        // isInside must describe the same region, or a walk may reach a corner without an entry.
        foreach (int start in edges.Keys)
        {
            var loop = new List<Vector2>();
            int corner = start;
            while (edges[corner].TryPop(out corner))
            {
                loop.Add(new Vector2(corner % Corners, corner / Corners));
                if (corner == start) break;
            }
            // One pixel gives 4 corners and two give 6, so such specks and holes are dropped.
            if (loop.Count >= 8 && Simplified(Smoothed([.. loop])) is { Length: >= 3 } polygon)
                loops.Add(polygon);
        }
        return loops;
    }

    /// <summary>
    /// Zero where both neighbours coincide, since normalizing would give NaN.
    /// </summary>
    public static Vector2 Outward(Vector2[] loop, int i) =>
        loop[(i + 1) % loop.Length] - loop[(i + loop.Length - 1) % loop.Length] is var along && along != default
            ? Vector2.Normalize(new Vector2(along.Y, -along.X))
            : default;

    /// <summary>
    /// A trapezoidal decomposition, which takes holes and lines that touch as they come. Each runs clockwise from its top left.
    /// </summary>
    public static IEnumerable<Vector2[]> Trapezoids(List<Vector2[]> loops)
    {
        var starting = loops.SelectMany(loop => loop.Select((point, i) => (From: point, To: loop[(i + 1) % loop.Length])))
            .Where(edge => edge.From.Y != edge.To.Y)
            .Select(edge => edge.From.Y < edge.To.Y ? new Edge(edge.From, edge.To) : new Edge(edge.To, edge.From))
            .ToLookup(edge => edge.Top.Y);
        float[] levels = [.. loops.SelectMany(loop => loop).Select(point => point.Y).Distinct().Order()];
        var active = new List<Edge>();
        var open = new Dictionary<(Edge Left, Edge Right), float>();
        foreach ((int index, float level) in levels.Index())
        {
            // Edges that meet at a level have equal X there; halfway to the next level their order
            // shows.
            float middle = (level + levels[Math.Min(index + 1, levels.Length - 1)]) / 2;
            active = [.. active.Concat(starting[level]).Where(edge => edge.Bottom.Y > level).OrderBy(edge => edge.At(middle).X)];
            // A pair that continues keeps its first top, so one trapezoid can span several levels.
            // Distinct prevents duplicate keys from coinciding edges.
            var going = active.Chunk(2).Select(pair => (pair[0], pair[^1])).Distinct()
                .ToDictionary(pair => pair, pair => open.GetValueOrDefault(pair, level));
            foreach (((Edge left, Edge right), float top) in open.Where(each => !going.ContainsKey(each.Key)))
                yield return [left.At(top), right.At(top), right.At(level), left.At(level)];
            open = going;
        }
    }

    private static Vector2[] Smoothed(Vector2[] loop)
    {
        // A stair (0,0), (1,0), (1,1), (2,1) moves its inner corners to (0.75,0.25) and
        // (1.25,0.75), already on the diagonal.
        for (int round = 0; round < Smoothings; round++)
            loop = [.. loop.Select((point, i) =>
                point / 2 + (loop[(i + 1) % loop.Length] + loop[(i + loop.Length - 1) % loop.Length]) / 4)];
        return [.. loop.Select((point, i) => point + Outset * Outward(loop, i))];
    }

    /// <summary>The algorithm of Douglas and Peucker.</summary>
    private static Vector2[] Simplified(Vector2[] loop)
    {
        IEnumerable<Vector2> Between(int first, int last)
        {
            float Fault(int i) => Masks.DistanceToLine(loop[i], loop[first], loop[last % loop.Length]);
            int worst = Enumerable.Range(first, last - first).MaxBy(Fault);
            // The last point is left out because the next stretch begins with it.
            return Fault(worst) <= Tolerance ? [loop[first]] : Between(first, worst).Concat(Between(worst, last));
        }
        return [.. Between(0, loop.Length)];
    }

    /// <summary>
    /// Top.Y must be less than Bottom.Y, or At divides by zero.
    /// </summary>
    private readonly record struct Edge(Vector2 Top, Vector2 Bottom)
    {
        public Vector2 At(float y) => new(float.Lerp(Top.X, Bottom.X, (y - Top.Y) / (Bottom.Y - Top.Y)), y);
    }
}
