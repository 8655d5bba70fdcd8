namespace Authoring.Body.Sculpting;

/// <summary>A round limb of changing girth along a smooth curve: a finger, the rim of an ear, a crease.</summary>
public sealed class LimbForm : Form
{
    private const int StepsInSpan = 5;

    private readonly (Vector3 Place, float Radius)[] knots;

    /// <summary>Each point is x, y, z and a radius.</summary>
    public LimbForm(float[][] points)
    {
        if (points.Length < 2)
            throw new FormatException("A limb needs two points.");
        int steps = points.Length == 2 ? 1 : StepsInSpan;
        float Radius(int i) => float.Lerp(points[i / steps][3], points[(i + steps - 1) / steps][3], (float)(i % steps) / steps);
        knots = [.. Numbers.Curve(Array.ConvertAll(points, point => point.VectorAt(0)), steps, closed: false).Select((place, i) => (place, Radius(i)))];
        Extent = knots.Aggregate(Bounds.Empty, (box, knot) => box.Including(new Bounds(knot.Place, knot.Place).Grown(knot.Radius)));
    }

    public override float Distance(Vector3 point)
    {
        float least = float.MaxValue;
        for (int i = 1; i < knots.Length; i++)
        {
            ((Vector3 from, float fromRadius), (Vector3 to, float toRadius)) = (knots[i - 1], knots[i]);
            Vector3 offset = point - from, span = to - from;
            float length = span.Length(), along = Vector3.Dot(offset, span) / length;

            // The nearest of the spheres that make up a cone lies toward its thick end.
            float taper = Math.Clamp((toRadius - fromRadius) / length, -0.9f, 0.9f);
            along += taper * MathF.Sqrt(MathF.Max(0, offset.LengthSquared() - along * along) / (1 - taper * taper));
            float share = Math.Clamp(along / length, 0, 1);
            least = float.MinNative(least, (offset - span * share).Length() - float.Lerp(fromRadius, toRadius, share));
        }
        return least;
    }
}
