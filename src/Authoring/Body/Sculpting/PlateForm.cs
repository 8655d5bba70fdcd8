namespace Authoring.Body.Sculpting;

/// <summary>
/// A smoothly bent plate with a rounded rim, such as the wing of the ilium. It must not fold over when seen square to its rim.
/// Each point is x, y, z and half the thickness there.
/// </summary>
public sealed class PlateForm : Form
{
    private const int StepsInSpan = 4;

    /// <summary>Millimetres to one unit of the equations.</summary>
    private const float Scale = 50;

    private readonly Vector3 origin, normal, right, up;
    private readonly Polygon rim;
    private readonly Vector2[] sites;

    /// <summary>For the height over the rim's plane and for the thickness: one for each site, then those of a plane.</summary>
    private readonly Vector2[] weights;

    public PlateForm(Vector4[] rimPoints, Vector4[] innerPoints)
    {
        if (rimPoints.Length < 3)
            throw new FormatException("A plate needs three points on its rim.");
        Vector3[] line = Numbers.Curve(Array.ConvertAll(rimPoints, point => point.AsVector3()), StepsInSpan, closed: true);
        origin = line.Aggregate(Vector3.Add) / line.Length;
        normal = line.Zip([.. line[1..], line[0]], (a, b) => Vector3.Cross(a - origin, b - origin)).Aggregate(Vector3.Add).Unit();
        right = normal.AnyPerpendicular();
        up = Vector3.Cross(normal, right);
        rim = new Polygon(Array.ConvertAll(line, Flat));

        Vector4[] points = [.. rimPoints.Concat(innerPoints).Distinct()];
        sites = Array.ConvertAll(points, point => Flat(point.AsVector3()) / Scale);
        weights = [.. Fit(points.Select(point => Vector3.Dot(point.AsVector3() - origin, normal))).Zip(Fit(points.Select(point => point.W)), Vector2.Create)];
        Extent = line.Concat(points.Select(point => point.AsVector3())).Aggregate(Bounds.Empty, (box, point) => box.Including(point))
            .Grown(points.Max(point => point.W) + 4);
    }

    public override float Distance(Vector3 point)
    {
        Vector2 drawn = Flat(point), site = drawn / Scale;
        Vector2 sum = weights[^3] * site.X + weights[^2] * site.Y + weights[^1], slope = new(weights[^3].X, weights[^2].X);
        for (int i = 0; i < sites.Length; i++)
        {
            Vector2 offset = site - sites[i];
            float span = offset.Length();
            sum += weights[i] * (span * span * span);
            slope += offset * (3 * span * weights[i].X);
        }
        float off = (Vector3.Dot(point - origin, normal) - sum.X) / MathF.Sqrt(1 + (slope / Scale).LengthSquared());
        float beyond = rim.Distance(drawn), half = Math.Clamp(sum.Y, 0.3f, 20);
        return MathF.Max(new Vector2(off, MathF.Max(0, beyond + half)).Length() - half, MathF.Max(beyond, Clearance(point) - half));
    }

    private Vector2 Flat(Vector3 point) => new(Vector3.Dot(point - origin, right), Vector3.Dot(point - origin, up));

    private IEnumerable<float> Fit(IEnumerable<float> values) =>
        CubicSpline.Weights([.. sites.Select(site => new double[] { site.X, site.Y })], [.. values.Select(value => (double)value)]).Select(weight => (float)weight);
}
