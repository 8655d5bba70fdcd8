namespace Veltis.Body;

/// <summary>Gives a camera a view whose middle need not lie on its axis.</summary>
public sealed class ProjectionExperiment : Component
{
    public required Camera thisCam { get; init; }

    public float multiplierFactor { get; set; } = 1;

    // The edges of the view at the near plane.
    public float left { get; set; } = -0.2f;
    public float right { get; set; } = 0.2f;
    public float top { get; set; } = 0.2f;
    public float bottom { get; set; } = -0.2f;

    /// <summary>For column vectors, and depths from -1 to 1.</summary>
    public static Matrix4x4 PerspectiveOffCenter(float left, float right, float bottom, float top, float near, float far) => new(
        2 * near / (right - left), 0, (right + left) / (right - left), 0,
        0, 2 * near / (top - bottom), (top + bottom) / (top - bottom), 0,
        0, 0, -(far + near) / (far - near), -2 * far * near / (far - near),
        0, 0, -1, 0);

    protected override void LateStep()
    {
        float k = multiplierFactor;
        var frustum = PerspectiveOffCenter(k * left, k * right, k * bottom, k * top, thisCam.NearClip, thisCam.FarClip);
        thisCam.FieldOfView = float.RadiansToDegrees(2 * MathF.Atan(1 / frustum.M22));
        thisCam.FixedAspect = frustum.M22 / frustum.M11;
        thisCam.LensShift = -new Vector2(frustum.M13, frustum.M23);
    }
}
