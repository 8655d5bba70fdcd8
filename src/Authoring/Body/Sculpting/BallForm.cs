namespace Authoring.Body.Sculpting;

/// <summary>An ellipsoid.</summary>
public sealed class BallForm : Form
{
    private readonly Vector3 centre, halfAxes;
    private readonly Matrix4x4 unturn;

    public BallForm(Vector3 centre, Vector3 halfAxes, Vector3 degrees)
    {
        (this.centre, this.halfAxes) = (centre, halfAxes);
        unturn = Matrix4x4.Transpose(Numbers.Turn(degrees));
        Vector3 span = degrees == default ? halfAxes : new Vector3(MathF.Max(halfAxes.X, MathF.Max(halfAxes.Y, halfAxes.Z)));
        Extent = new Bounds(centre - span, centre + span);
    }

    public override float Distance(Vector3 point) => Distance(Vector3.TransformNormal(point - centre, unturn), halfAxes);

    /// <summary>To an ellipsoid around the origin.</summary>
    public static float Distance(Vector3 point, Vector3 halfAxes)
    {
        Vector3 scaled = point / halfAxes + new Vector3(1e-6f);
        float radius = scaled.Length();
        return radius * (radius - 1) / (scaled / halfAxes).Length();
    }
}
