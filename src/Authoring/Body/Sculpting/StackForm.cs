namespace Authoring.Body.Sculpting;

/// <summary>Level sections that pass smoothly into one another: the shaft of a long bone with its borders and flaring ends.</summary>
public sealed class StackForm : Form
{
    private const float Rounding = 2.5f, Probe = 0.5f;

    /// <summary>From the lowest up: x, y, z, two half-axes, the turn about z, and how three-cornered it is (a corner toward -y).</summary>
    private readonly float[][] sections;

    /// <summary>How steeply each of these numbers changes at each section.</summary>
    private readonly float[][] tangents;

    public StackForm(float[][] sections)
    {
        if (sections.Length < 2 || sections.DistinctBy(section => section[2]).Count() < sections.Length)
            throw new FormatException("A stack needs two sections at least, each at a height of its own.");
        this.sections = [.. sections.OrderBy(section => section[2])];
        tangents = [.. this.sections.Select((section, i) => section.Select((_, column) => Tangent(i, column)).ToArray())];
        Extent = sections.Aggregate(Bounds.Empty, (box, section) =>
        {
            var span = new Vector3(new Vector2(1.2f * MathF.Max(section[3], section[4])), 0);
            return box.Including(new Bounds(section.VectorAt(0) - span, section.VectorAt(0) + span));
        });
    }

    public override float Distance(Vector3 point)
    {
        float z = Math.Clamp(point.Z, Extent.Min.Z, Extent.Max.Z), level = Level(point with { Z = z });
        float slope = (Level(point with { Z = z + Probe }) - level) / Probe;
        Vector2 beyond = new Vector2(level / MathF.Sqrt(1 + slope * slope), MathF.Max(Extent.Min.Z - point.Z, point.Z - Extent.Max.Z)) + new Vector2(Rounding);
        return Vector2.Max(beyond, default).Length() + MathF.Min(MathF.Max(beyond.X, beyond.Y), 0) - Rounding;
    }

    /// <summary>The distance within the section at the point's height.</summary>
    private float Level(Vector3 point)
    {
        int span = 0;
        while (span < sections.Length - 2 && point.Z > sections[span + 1][2])
            span++;
        float At(int column) => Between(span, column, point.Z);
        (float sin, float cos) = MathF.SinCos(float.DegreesToRadians(At(5)));
        Vector2 offset = new(point.X - At(0), point.Y - At(1)), halfAxes = new(At(3), At(4));
        Vector2 scaled = new Vector2(offset.X * cos + offset.Y * sin, offset.Y * cos - offset.X * sin) / halfAxes + new Vector2(1e-6f);
        float radius = scaled.Length(), forward = -scaled.Y / radius;
        float outline = 1 + At(6) * forward * (4 * forward * forward - 3);
        return radius * (radius - outline) / (scaled / halfAxes).Length();
    }

    private float Between(int span, int column, float z)
    {
        float height = sections[span + 1][2] - sections[span][2], t = (z - sections[span][2]) / height, s = 1 - t;
        float leaving = tangents[span][column] * height, arriving = tangents[span + 1][column] * height;
        return (sections[span][column] * (1 + 2 * t) + leaving * t) * s * s + (sections[span + 1][column] * (1 + 2 * s) - arriving * s) * t * t;
    }

    /// <summary>The harmonic mean of the rises on both sides, with which a curve never overshoots its sections.</summary>
    private float Tangent(int section, int column)
    {
        float before = Rise(Math.Max(section - 1, 0), column), after = Rise(Math.Min(section, sections.Length - 2), column);
        return before * after > 0 ? 2 * before * after / (before + after) : 0;
    }

    private float Rise(int span, int column) => (sections[span + 1][column] - sections[span][column]) / (sections[span + 1][2] - sections[span][2]);
}
