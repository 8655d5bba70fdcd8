using System.Globalization;

namespace Authoring.Body.Geometry;

/// <summary>The comma-separated number groups of the body tables, and the small sums that all shapes use.</summary>
public static class Numbers
{
    private const StringSplitOptions Tidy = StringSplitOptions.RemoveEmptyEntries | StringSplitOptions.TrimEntries;

    public static float Single(string text) => float.Parse(text, CultureInfo.InvariantCulture);

    public static float[] Group(string text, int count)
    {
        float[] numbers = Array.ConvertAll(text.Split([',', ' '], Tidy), Single);
        return numbers.Length == count ? numbers : throw new FormatException($"\"{text}\" should hold {count} numbers.");
    }

    public static float[][] Groups(string[] texts, int count) => Array.ConvertAll(texts, text => Group(text, count));

    public static Vector3 Triple(string text) => new(Group(text, 3));

    public static string[] Parts(string text, char separator) => text.Split(separator, Tidy);

    public static Vector3 VectorAt(this float[] numbers, int start) => new(numbers.AsSpan(start, 3));

    /// <summary>0 at <paramref name="from"/>, 1 at <paramref name="to"/>, smooth between; either may be the larger.</summary>
    public static float Ease(float from, float to, float value)
    {
        float t = Math.Clamp((value - from) / (to - from), 0, 1);
        return t * t * (3 - 2 * t);
    }

    public static Vector3 Unit(this Vector3 vector)
    {
        float length = vector.Length();
        return length > 1e-20f ? vector / length : Vector3.UnitZ;
    }

    /// <summary>The part of a vector that lies across a unit axis.</summary>
    public static Vector3 Across(this Vector3 vector, Vector3 axis) => vector - axis * Vector3.Dot(vector, axis);

    public static Vector3 AnyPerpendicular(this Vector3 axis) =>
        Vector3.Cross(axis, MathF.Abs(axis.Z) < 0.9f ? Vector3.UnitZ : Vector3.UnitY).Unit();

    public static Vector3 Mirrored(this Vector3 vector) => vector with { X = -vector.X };

    /// <summary>Turns by so many degrees about x, then y, then z.</summary>
    public static Matrix4x4 Turn(Vector3 degrees)
    {
        Vector3 angles = Vector3.DegreesToRadians(degrees);
        return Matrix4x4.CreateRotationX(angles.X) * Matrix4x4.CreateRotationY(angles.Y) * Matrix4x4.CreateRotationZ(angles.Z);
    }

    /// <summary>A smooth curve through points, with so many steps from each to the next. A point given twice is a corner.</summary>
    public static Vector3[] Curve(Vector3[] points, int steps, bool closed)
    {
        Vector3 At(int i) => points[closed ? (i + points.Length) % points.Length : Math.Clamp(i, 0, points.Length - 1)];
        var curve = new List<Vector3>();
        for (int i = 0; i < points.Length - (closed ? 0 : 1); i++)
            for (float step = 0; step < steps && !(closed && At(i) == At(i + 1)); step++)
                curve.Add(CatmullRom(At(i - 1), At(i), At(i + 1), At(i + 2), step / steps));
        return closed ? [.. curve] : [.. curve, points[^1]];
    }

    /// <summary>A place on the smooth curve through an open line. A station of 1.5 lies half way from its second point to its third.</summary>
    public static Vector3 OnCurve(Vector3[] line, float station)
    {
        station = Math.Clamp(station, 0, line.Length - 1);
        int i = Math.Min((int)station, line.Length - 2);
        return CatmullRom(line[Math.Max(i - 1, 0)], line[i], line[i + 1], line[Math.Min(i + 2, line.Length - 1)], station - i);
    }

    /// <summary>A smooth curve from b to c. Its tangents go by the lengths of the spans, so a short one beside a long one does not loop.</summary>
    public static Vector3 CatmullRom(Vector3 a, Vector3 b, Vector3 c, Vector3 d, float t)
    {
        float span = Vector3.Distance(b, c) + 1e-6f, s = 1 - t;
        Vector3 leaving = (c - a) * (span / (span + Vector3.Distance(a, b))), arriving = (d - b) * (span / (span + Vector3.Distance(c, d)));
        return (b * (1 + 2 * t) + leaving * t) * (s * s) + (c * (1 + 2 * s) - arriving * s) * (t * t);
    }

    public static float Length(Vector3[] line) => line.Zip(line.Skip(1), Vector3.Distance).Sum();

    /// <summary>Where a share of a line's length is reached, counted in its points.</summary>
    public static float Station(Vector3[] line, float share)
    {
        float left = share * Length(line);
        for (int i = 0; i < line.Length - 1; i++)
        {
            float span = Vector3.Distance(line[i], line[i + 1]);
            if (left < span)
                return i + left / span;
            left -= span;
        }
        return line.Length - 1;
    }
}
