namespace Film.Painting;

/// <summary>Lines and outlines as rows of points, in the film's pixels from the top left. Angles are radians, clockwise.</summary>
internal static class Figures
{
    public static Vector2 At(float x, float y) => new(x, y);

    public static Vector2 Toward(float angle) => new(Cos(angle), Sin(angle));

    public static Vector2 Turned(this Vector2 point, float angle, Vector2 about = default) =>
        Vector2.Transform(point, Matrix3x2.CreateRotation(angle, about));

    public static float Angle(this Vector2 direction) => Atan2(direction.Y, direction.X);

    /// <summary>From "x,y x,y". A point that stands twice makes a corner in a curve.</summary>
    public static Vector2[] Points(string text) =>
        [.. text.Split(' ', StringSplitOptions.RemoveEmptyEntries)
            .Select(pair => new Vector2(Array.ConvertAll(pair.Split(','), float.Parse)))];

    public static Vector2[] Sampled(int steps, Func<float, Vector2> at) =>
        [.. Enumerable.Range(0, steps + 1).Select(i => at((float)i / steps))];

    public static Vector2[] Moved(this Vector2[] points, Func<Vector2, Vector2> move) => Array.ConvertAll(points, point => move(point));

    public static Vector2[] Backward(this Vector2[] points) => [.. Enumerable.Reverse(points)];

    /// <summary>An open Catmull-Rom spline.</summary>
    public static Vector2[] Curved(this Vector2[] through, int steps = 10) =>
        Sampled(steps * (through.Length - 1), u => Spline(i => through[Math.Clamp(i, 0, through.Length - 1)], u * (through.Length - 1)));

    /// <summary>A closed one.</summary>
    public static Vector2[] Closed(this Vector2[] through, int steps = 10) =>
        Sampled(steps * through.Length, u => Spline(i => through[(i + through.Length) % through.Length], u * through.Length));

    public static Vector2[] Circle(Vector2 centre, float radius) => Sampled(radius > 60 ? 160 : 36, u => centre + radius * Toward(u * Tau));

    public static Vector2[] Oval(Vector2 centre, float long_, float short_, float angle = 0) =>
        Sampled(long_ > 40 ? 96 : 28, u => centre + (Toward(u * Tau) * At(long_, short_)).Turned(angle));

    /// <summary>An uneven round thing, which changes its shape as <paramref name="time"/> passes.</summary>
    public static Vector2[] Blob(Vector2 centre, Vector2 radii, int seed, float unevenness = 0.14f, float time = 0, int lobes = 9) =>
        Enumerable.Range(0, lobes).Select(i => centre + Toward(i * Tau / lobes) * radii * (1 + unevenness * Noise(time + i * 3.3f, seed)))
            .ToArray().Closed(6);

    /// <summary>The strip between two graphs over x.</summary>
    public static Vector2[] Band(float left, float right, Func<float, float> top, Func<float, float> bottom) =>
        [.. Graph(left, right, top), .. Graph(right, left, bottom)];

    public static Vector2[] Graph(float from, float to, Func<float, float> y) =>
        Sampled(Math.Max(4, (int)(Abs(to - from) / 5)), u => At(Mix(from, to, u), y(Mix(from, to, u))));

    /// <summary>The outline of a line of some thickness, with round ends.</summary>
    public static Vector2[] Thick(this Vector2[] line, float radius, float? endRadius = null) =>
        new Course(line).Tube(u => Mix(radius, endRadius ?? radius, u), round: true);

    private static Vector2 Spline(Func<int, Vector2> point, float place)
    {
        int i = (int)place;
        float u = place - i;
        (Vector2 a, Vector2 b, Vector2 c, Vector2 d) = (point(i - 1), point(i), point(i + 1), point(i + 2));
        return b == c ? b : b + 0.5f * u * (c - a + u * (2 * a - 5 * b + 4 * c - d + u * (3 * (b - c) + d - a)));
    }
}

/// <summary>A line that things travel along or tubes are laid on. A place on it is the share of its length, from 0 to 1.</summary>
internal sealed class Course
{
    private readonly Vector2[] points;
    private readonly float[] lengths;

    public Course(Vector2[] line)
    {
        (points, lengths) = (line, new float[line.Length]);
        for (int i = 1; i < line.Length; i++) lengths[i] = lengths[i - 1] + Vector2.Distance(line[i - 1], line[i]) + 0.0001f;
    }

    public Course(string through) : this(Points(through).Curved(16)) { }

    public float Length => lengths[^1];

    /// <param name="aside">Pixels to the right of the way.</param>
    public Vector2 this[float u, float aside = 0]
    {
        get
        {
            float way = Math.Clamp(u, 0, 1) * Length;
            int found = Array.BinarySearch(lengths, way), i = Math.Clamp(found < 0 ? ~found : found, 1, points.Length - 1);
            Vector2 point = Mix(points[i - 1], points[i], Share(way, lengths[i - 1], lengths[i]));
            return aside == 0 ? point : point + Toward(Heading(u) + PI / 2) * aside;
        }
    }

    public float Heading(float u) => (this[u + 5 / Length] - this[u - 5 / Length]).Angle();

    public Vector2[] Line(float from = 0, float to = 1, Func<float, float>? aside = null) =>
        Sampled(Math.Max(6, (int)(Length * Abs(to - from) / 3)), u => this[Mix(from, to, u), aside?.Invoke(Mix(from, to, u)) ?? 0]);

    /// <summary>The strip between two distances to the right of the way.</summary>
    public Vector2[] Strip(Func<float, float> one, Func<float, float> other, float from = 0, float to = 1) =>
        [.. Line(from, to, one), .. Line(to, from, other)];

    public Vector2[] Tube(Func<float, float> radius, float from = 0, float to = 1, bool round = false)
    {
        Vector2[] End(float u, float turn) => round ? Sampled(10, a => this[u] + radius(u) * Toward(Heading(u) + turn + a * PI)) : [];
        return [.. Line(from, to, u => -radius(u)), .. End(to, -PI / 2), .. Line(to, from, radius), .. End(from, PI / 2)];
    }
}
