using System.Runtime.Intrinsics;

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

    /// <summary>For each of four points, what <see cref="Distance"/> answers.</summary>
    public virtual Vector128<float> Distances(in Quartet points) => DistancesWithin(points, Vector128.Create(float.PositiveInfinity));

    /// <summary>For each of four points, what <see cref="DistanceWithin"/> answers, or anything if it is <see cref="Quartet.Unasked"/>.</summary>
    public virtual Vector128<float> DistancesWithin(in Quartet points, Vector128<float> farthest)
    {
        Vector128<float> distances = default;
        for (int i = 0; i < Vector128<float>.Count; i++)
            if (farthest[i] > Quartet.Unasked)
                distances = distances.WithElement(i, DistanceWithin(points[i], farthest[i]));
        return distances;
    }

    /// <summary>Zero within the extent; outside it, a cheap distance that is never too large.</summary>
    public float Clearance(Vector3 point) => Clearances(new(point))[0];

    public virtual Vector128<float> Clearances(in Quartet points) => (points - points.Within(Extent.Min, Extent.Max)).Length();

    /// <summary>The way out of the solid, as long as the distance grows in a millimetre.</summary>
    public Vector3 Slope(Vector3 point) => Slope(point, Probe, out _);

    /// <param name="probe">In millimetres: how far around the point the form is asked.</param>
    /// <param name="distance">The mean there, which rounds off a sharp edge.</param>
    public Vector3 Slope(Vector3 point, float probe, out float distance)
    {
        ReadOnlySpan<Vector3> corners = [new(1, -1, -1), new(-1, -1, 1), new(-1, 1, -1), new(1, 1, 1)];
        Vector128<float> heights = Distances(new(
            point + corners[0] * probe, point + corners[1] * probe, point + corners[2] * probe, point + corners[3] * probe));
        Vector3 slope = default;
        distance = 0;
        for (int i = 0; i < corners.Length; i++)
        {
            slope += corners[i] * heights[i] / (4 * probe);
            distance += heights[i] / 4;
        }
        return slope;
    }
}

public sealed class ZoneForm(Zone zone) : Form
{
    public override float Distance(Vector3 point) => -zone.Depth(point);
}
