using System.Runtime.Intrinsics;

namespace Authoring.Body.Sculpting;

/// <summary>
/// Four points at once. Forms are mostly asked for the slope at a place or for the quarters of a square, and the processor answers four such
/// questions in hardly more time than one.
/// </summary>
public readonly record struct Quartet(Vector128<float> X, Vector128<float> Y, Vector128<float> Z)
{
    /// <summary>As the farthest distance that is asked for, for a point of which nothing is wanted.</summary>
    public const float Unasked = float.NegativeInfinity;

    public Quartet(Vector3 point) : this(Vector128.Create(point.X), Vector128.Create(point.Y), Vector128.Create(point.Z))
    {
    }

    public Quartet(Vector3 a, Vector3 b, Vector3 c, Vector3 d)
        : this(Vector128.Create(a.X, b.X, c.X, d.X), Vector128.Create(a.Y, b.Y, c.Y, d.Y), Vector128.Create(a.Z, b.Z, c.Z, d.Z))
    {
    }

    /// <summary>Has only the first point asked for.</summary>
    public static Vector128<float> Only(float farthest) => Vector128.Create(farthest, Unasked, Unasked, Unasked);

    public static Vector128<float> IsAsked(Vector128<float> farthest) => Vector128.GreaterThan(farthest, Vector128.Create(Unasked));

    /// <summary>Leaves out the points that a mask does not hold.</summary>
    public static Vector128<float> Asked(Vector128<float> mask, Vector128<float> farthest) =>
        Vector128.ConditionalSelect(mask, farthest, Vector128.Create(Unasked));

    public Vector3 this[int index] => new(X[index], Y[index], Z[index]);

    public static Quartet operator -(in Quartet points, Vector3 origin) =>
        new(points.X - Vector128.Create(origin.X), points.Y - Vector128.Create(origin.Y), points.Z - Vector128.Create(origin.Z));

    public static Quartet operator -(in Quartet a, in Quartet b) => new(a.X - b.X, a.Y - b.Y, a.Z - b.Z);

    public Quartet Within(Vector3 min, Vector3 max) => new(
        Vector128.MinNative(Vector128.MaxNative(X, Vector128.Create(min.X)), Vector128.Create(max.X)),
        Vector128.MinNative(Vector128.MaxNative(Y, Vector128.Create(min.Y)), Vector128.Create(max.Y)),
        Vector128.MinNative(Vector128.MaxNative(Z, Vector128.Create(min.Z)), Vector128.Create(max.Z)));

    /// <summary>As <see cref="Vector3.TransformNormal(Vector3, Matrix4x4)"/> does it, to the last bit.</summary>
    public Quartet Turned(in Matrix4x4 turn) =>
        new(Turned(turn.M11, turn.M21, turn.M31), Turned(turn.M12, turn.M22, turn.M32), Turned(turn.M13, turn.M23, turn.M33));

    private Vector128<float> Turned(float x, float y, float z) =>
        Vector128.MultiplyAddEstimate(Vector128.Create(z), Z, Vector128.MultiplyAddEstimate(Vector128.Create(y), Y, X * x));

    public Vector128<float> Dot(Vector3 direction) => X * direction.X + Y * direction.Y + Z * direction.Z;

    public Vector128<float> LengthSquared() => X * X + Y * Y + Z * Z;

    public Vector128<float> Length() => Vector128.Sqrt(LengthSquared());
}
