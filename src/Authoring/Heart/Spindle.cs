namespace Authoring.Heart;

/// <summary>A closed round body along a line. Unlike a strand it always has the same points, however the line bends.</summary>
public static class Spindle
{
    /// <summary>Each knot is a place and a radius; the first and the last are the tips.</summary>
    public static void AddSpindle(this Surface surface, ReadOnlySpan<Vector4> knots, int sides, Vector3? across = null)
    {
        Vector3 firstHeading = (knots[1] - knots[0]).AsVector3().Unit(), sideways = across ?? firstHeading.AnyPerpendicular();
        int tip = surface.Add(new SurfacePoint(knots[0].AsVector3(), -firstHeading)), ring = tip + 1;
        for (int i = 1; i < knots.Length - 1; i++)
        {
            Vector4 slope = knots[i + 1] - knots[i - 1];
            Vector3 heading = slope.AsVector3().Unit();
            sideways = sideways.Across(heading).Unit();
            ring = surface.Points.Count;
            for (int side = 0; side < sides; side++)
            {
                (float sin, float cos) = MathF.SinCos(MathF.Tau * side / sides);
                Vector3 outward = sideways * cos + Vector3.Cross(heading, sideways) * sin;
                Vector3 normal = (outward * slope.AsVector3().Length() - heading * slope.W).Unit();
                surface.Add(new SurfacePoint(knots[i].AsVector3() + outward * knots[i].W, normal));

                int here = ring + side, next = ring + (side + 1) % sides;
                surface.Triangles.Add(new Triangle(i == 1 ? tip : here - sides, next, here));
                if (i > 1)
                    surface.Triangles.Add(new Triangle(here - sides, next - sides, next));
            }
        }
        int end = surface.Add(new SurfacePoint(knots[^1].AsVector3(), (knots[^1] - knots[^2]).AsVector3().Unit()));
        for (int side = 0; side < sides; side++)
            surface.Triangles.Add(new Triangle(end, ring + side, ring + (side + 1) % sides));
    }

    /// <summary>The smooth line through the points "x,y,z,r" of a text, with so many steps from each to the next.</summary>
    public static Vector4[] Line(string text, int steps)
    {
        float[][] knots = Numbers.Groups(Numbers.Parts(text, ' '), 4);
        if (knots.Length < 2)
            throw new FormatException($"\"{text}\" needs two points at least.");
        float RadiusAt(int i) =>
            float.Lerp(knots[i / steps][3], knots[Math.Min(i / steps + 1, knots.Length - 1)][3], (float)(i % steps) / steps);
        return [.. Numbers.Curve(Array.ConvertAll(knots, knot => knot.VectorAt(0)), steps, closed: false)
            .Select((place, i) => new Vector4(place, RadiusAt(i)))];
    }
}

/// <summary>A line whose places are found by a share of its whole measure, such as its length or the room along it.</summary>
public sealed class MeasuredLine
{
    private readonly Vector4[] knots;
    private readonly float[] reached;

    /// <param name="weights">What a millimetre counts at each knot; 1 without them.</param>
    public MeasuredLine(Vector4[] knots, float[]? weights = null)
    {
        (this.knots, reached) = (knots, new float[knots.Length]);
        for (int i = 1; i < knots.Length; i++)
            reached[i] = reached[i - 1] + (knots[i] - knots[i - 1]).AsVector3().Length() * (weights?[i] ?? 1);
    }

    public float Measure => reached[^1];

    public Vector4 this[float share]
    {
        get
        {
            float measure = Math.Clamp(share, 0, 1) * Measure;
            int found = Array.BinarySearch(reached, measure), i = Math.Clamp(found < 0 ? ~found : found, 1, knots.Length - 1);
            return Vector4.Lerp(knots[i - 1], knots[i], (measure - reached[i - 1]) / (reached[i] - reached[i - 1]));
        }
    }
}
