/*
 * Estimates signed distances to a turned ellipsoid, four points at a time. Points are moved into
 * the frame of its axes, where the static Distances does the sum.
 */
using System.Runtime.Intrinsics;

namespace Authoring.Body.Sculpting;

/// <summary>An ellipsoid.</summary>
public sealed class BallForm : QuartetForm
{
    private readonly Vector3 centre, halfAxes;
    private readonly Matrix4x4 unturn;

    public BallForm(Vector3 centre, Vector3 halfAxes, Vector3 degrees)
    {
        (this.centre, this.halfAxes) = (centre, halfAxes);
        // The transpose of a rotation undoes it.
        unturn = Matrix4x4.Transpose(Numbers.Turn(degrees));
        // Once turned, the longest half axis may point anywhere: 1, 2, 5 gives 5 each way.
        Vector3 span = degrees == default ? halfAxes : new Vector3(MathF.Max(halfAxes.X, MathF.Max(halfAxes.Y, halfAxes.Z)));
        Extent = new Bounds(centre - span, centre + span);
    }

    public override Vector128<float> DistancesWithin(in Quartet points, Vector128<float> farthest) =>
        Distances((points - centre).Turned(unturn), Vector128.Create(halfAxes.X), Vector128.Create(halfAxes.Y), Vector128.Create(halfAxes.Z));

    /// <summary>To an ellipsoid around the origin.</summary>
    public static Vector128<float> Distances(in Quartet points, Vector128<float> halfX, Vector128<float> halfY, Vector128<float> halfZ)
    {
        // Keeps the centre from dividing zero by zero.
        Vector128<float> off = Vector128.Create(1e-6f);
        var scaled = new Quartet(points.X / halfX + off, points.Y / halfY + off, points.Z / halfZ + off);
        Vector128<float> radius = scaled.Length();
        // Exact for a ball: with half axes 2 and a point 3 away, 1.5 * 0.5 / 0.75 = 1.
        return radius * (radius - Vector128<float>.One) / new Quartet(scaled.X / halfX, scaled.Y / halfY, scaled.Z / halfZ).Length();
    }
}
