namespace Veltis.Body;

/// <summary>
/// Where the orbit camera stands: the pivot in the rig's space, yaw <paramref name="X"/> and pitch <paramref name="Y"/>
/// in degrees, and the distance behind the pivot (negative beyond it).
/// </summary>
public readonly record struct CameraPose(Vector3 Pivot, float X, float Y, float Distance)
{
    private const float Tolerance = 0.001f;

    /// <summary>Angles are mixed as plain numbers: from 350 to 10 the camera goes the long way round.</summary>
    public static CameraPose Lerp(CameraPose from, CameraPose to, float t) =>
        new(Vector3.Lerp(from.Pivot, to.Pivot, t), float.Lerp(from.X, to.X, t), float.Lerp(from.Y, to.Y, t),
            float.Lerp(from.Distance, to.Distance, t));

    public bool IsAt(CameraPose target) =>
        IsAngleAt(X, target.X) && IsAngleAt(Y, target.Y) && MathF.Abs(Distance - target.Distance) < Tolerance
        && Vector3.LessThanAll(Vector3.Abs(Pivot - target.Pivot), new(Tolerance));

    private static bool IsAngleAt(float angle, float target) =>
        MathF.Abs(angle % 360 - target) < Tolerance || MathF.Abs(angle - target) < Tolerance;
}
