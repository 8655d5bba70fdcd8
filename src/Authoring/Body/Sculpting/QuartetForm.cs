using System.Runtime.Intrinsics;

namespace Authoring.Body.Sculpting;

/// <summary>A form that works out four distances at once. One alone takes as long.</summary>
public abstract class QuartetForm : Form
{
    public override float Distance(Vector3 point) => DistanceWithin(point, float.PositiveInfinity);

    public sealed override float DistanceWithin(Vector3 point, float farthest) => DistancesWithin(new(point), Quartet.Only(farthest))[0];

    public abstract override Vector128<float> DistancesWithin(in Quartet points, Vector128<float> farthest);
}
