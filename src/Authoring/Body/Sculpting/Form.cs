namespace Authoring.Body.Sculpting;

/// <summary>A solid given by the distance to its surface in millimetres, negative inside. Near the surface the distance is nearly true.</summary>
public abstract class Form
{
    private const float Probe = 0.12f;

    public Bounds Extent { get; protected init; } = new(new Vector3(-1e4f), new Vector3(1e4f));

    /// <summary>The extent with the mirrored half, if there is one.</summary>
    public virtual Bounds WholeExtent => Extent;

    public abstract float Distance(Vector3 point);

    /// <summary>The distance where it is no larger than <paramref name="farthest"/>; farther away, anything larger, which is found sooner.</summary>
    public virtual float DistanceWithin(Vector3 point, float farthest) => Distance(point);

    /// <summary>Zero within the extent; outside it, a cheap distance that is never too large.</summary>
    public virtual float Clearance(Vector3 point) => (point - Vector3.ClampNative(point, Extent.Min, Extent.Max)).Length();

    /// <summary>The way out of the solid, as long as the distance grows in a millimetre.</summary>
    public Vector3 Slope(Vector3 point) => Slope(point, Probe, out _);

    /// <param name="probe">In millimetres: how far around the point the form is asked.</param>
    /// <param name="distance">The mean there, which rounds off a sharp edge.</param>
    public Vector3 Slope(Vector3 point, float probe, out float distance)
    {
        Vector3 slope = default;
        distance = 0;
        foreach (Vector3 corner in (ReadOnlySpan<Vector3>)[new(1, -1, -1), new(-1, -1, 1), new(-1, 1, -1), new(1, 1, 1)])
        {
            float height = Distance(point + corner * probe);
            slope += corner * height / (4 * probe);
            distance += height / 4;
        }
        return slope;
    }
}

public sealed class ZoneForm(Zone zone) : Form
{
    public override float Distance(Vector3 point) => -zone.Depth(point);
}
