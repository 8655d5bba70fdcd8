/*
 * Keeps a box as two corners and answers questions about it by comparing them axis by axis. A box
 * around many points is built by starting from Empty and joining through Including, which returns
 * a new box.
 */
namespace Engine.Scene;

/// <summary>A box along the axes.</summary>
public readonly record struct Bounds(Vector3 Min, Vector3 Max)
{
    /// <summary>Holds nothing; the start value for joining.</summary>
    public static readonly Bounds Empty = new(new(float.PositiveInfinity), new(float.NegativeInfinity));

    /// <summary>
    /// X alone decides, since Empty is inverted on every axis. A box of zero width is not empty.
    /// </summary>
    public bool IsEmpty => Min.X > Max.X;
    public Vector3 Center => (Min + Max) / 2;
    public Vector3 Size => Max - Min;

    public static Bounds Around(Vector3 center, Vector3 size) => new(center - size / 2, center + size / 2);

    public Bounds Including(Vector3 point) => new(Vector3.Min(Min, point), Vector3.Max(Max, point));
    public Bounds Including(Bounds other) => new(Vector3.Min(Min, other.Min), Vector3.Max(Max, other.Max));
    public Bounds Grown(float margin) => new(Min - new Vector3(margin), Max + new Vector3(margin));
    public Vector3 ClosestPoint(Vector3 point) => Vector3.Min(Vector3.Max(point, Min), Max);
    public bool Contains(Vector3 point) => !IsEmpty && ClosestPoint(point) == point;
    public bool Overlaps(Bounds other) => Vector3.LessThanOrEqualAll(Min, other.Max) && Vector3.LessThanOrEqualAll(other.Min, Max);

    /// <summary>The smallest box around this one once it is moved by a matrix.</summary>
    public Bounds Transformed(in Matrix4x4 m)
    {
        // The opposite infinities of Empty would give a centre of NaN.
        if (IsEmpty || m.IsIdentity) return this;
        // Each side adds the absolute values of its matrix row, so a 2 by 2 by 2 box turned 45
        // degrees about z becomes 2.83 wide.
        var size = Size.X * Vector3.Abs(new(m.M11, m.M12, m.M13))
                 + Size.Y * Vector3.Abs(new(m.M21, m.M22, m.M23))
                 + Size.Z * Vector3.Abs(new(m.M31, m.M32, m.M33));
        return Around(Vector3.Transform(Center, m), size);
    }
}
