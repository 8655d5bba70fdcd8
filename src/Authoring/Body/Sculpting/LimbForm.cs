namespace Authoring.Body.Sculpting;

/// <summary>A round limb of changing girth along a smooth curve: a finger, the rim of an ear, a crease.</summary>
public sealed class LimbForm : Form
{
    private const int StepsInSpan = 5;

    private const float Rounding = 1e-3f;

    private readonly Cone[] cones;

    /// <summary>Each point is x, y, z and a radius.</summary>
    public LimbForm(float[][] points)
    {
        if (points.Length < 2)
            throw new FormatException("A limb needs two points.");
        int steps = points.Length == 2 ? 1 : StepsInSpan;
        float Radius(int i) => float.Lerp(points[i / steps][3], points[(i + steps - 1) / steps][3], (float)(i % steps) / steps);
        (Vector3 Place, float Radius)[] knots =
            [.. Numbers.Curve(Array.ConvertAll(points, point => point.VectorAt(0)), steps, closed: false).Select((place, i) => (place, Radius(i)))];
        cones = [.. knots.Zip(knots.Skip(1), (from, to) => new Cone(from.Place, from.Radius, to.Place, to.Radius))];
        Extent = knots.Aggregate(Bounds.Empty, (box, knot) => box.Including(new Bounds(knot.Place, knot.Place).Grown(knot.Radius)));
    }

    public override float Distance(Vector3 point) => DistanceWithin(point, float.PositiveInfinity);

    public override float DistanceWithin(Vector3 point, float farthest)
    {
        float least = farthest + Rounding;
        foreach (ref readonly Cone cone in cones.AsSpan())
            if (cone.MayBeNearer(point, least))
                least = float.MinNative(least, cone.Distance(point));
        return least;
    }

    /// <summary>The spheres between two knots. Forms are asked so often that all is worked out beforehand that does not depend on the point.</summary>
    private readonly struct Cone
    {
        private readonly Vector3 from, span, middle;
        private readonly float fromRadius, toRadius, length, taper, narrowing, reach;

        public Cone(Vector3 from, float fromRadius, Vector3 to, float toRadius)
        {
            (this.from, this.fromRadius, this.toRadius) = (from, fromRadius, toRadius);
            (span, middle) = (to - from, (from + to) / 2);
            length = span.Length();
            taper = Math.Clamp((toRadius - fromRadius) / length, -0.9f, 0.9f);
            narrowing = 1 - taper * taper;
            reach = length / 2 + MathF.Max(fromRadius, toRadius) + Rounding;
        }

        public bool MayBeNearer(Vector3 point, float least) =>
            least + reach is > 0 and float room && Vector3.DistanceSquared(point, middle) < room * room;

        public float Distance(Vector3 point)
        {
            Vector3 offset = point - from;
            float along = Vector3.Dot(offset, span) / length;

            // The nearest of the spheres lies toward the thick end.
            along += taper * MathF.Sqrt(MathF.Max(0, offset.LengthSquared() - along * along) / narrowing);
            float share = Math.Clamp(along / length, 0, 1);
            return (offset - span * share).Length() - float.Lerp(fromRadius, toRadius, share);
        }
    }
}
