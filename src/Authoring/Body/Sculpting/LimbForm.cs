namespace Authoring.Body.Sculpting;

/// <summary>A round limb of changing girth along a smooth curve: a finger, the rim of an ear, a crease.</summary>
public sealed class LimbForm : Form
{
    private const int StepsInSpan = 5;

    private readonly List<(Vector3 Place, float Radius)> knots = [];

    /// <summary>Each point is x, y, z and a radius.</summary>
    public LimbForm(float[][] points)
    {
        if (points.Length < 2)
            throw new FormatException("A limb needs two points.");
        Vector3 At(int i) => points[Math.Clamp(i, 0, points.Length - 1)].VectorAt(0);
        int steps = points.Length == 2 ? 1 : StepsInSpan;
        for (int i = 0; i < points.Length - 1; i++)
            for (float step = 0; step < steps; step++)
                knots.Add((Numbers.CatmullRom(At(i - 1), At(i), At(i + 1), At(i + 2), step / steps), float.Lerp(points[i][3], points[i + 1][3], step / steps)));
        knots.Add((At(points.Length), points[^1][3]));
        Extent = knots.Aggregate(Bounds.Empty, (box, knot) => box.Including(new Bounds(knot.Place, knot.Place).Grown(knot.Radius)));
    }

    public override float Distance(Vector3 point)
    {
        float least = float.MaxValue;
        for (int i = 1; i < knots.Count; i++)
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
