/*
 * Holds a quadratic function of a point as ten sums, so that many planes cost no more than one.
 * Quadrics made from single planes are added up; the sum then tells its error at a point, or the
 * point where that is least. A default one is an empty sum, with error 0 everywhere.
 */
namespace Authoring.Body.Geometry;

/// <summary>The weighted sum of squared distances to some planes, as a function of a point.</summary>
public struct Quadric
{
    private double xx, xy, xz, yy, yz, zz, x, y, z, constant;

    /// <summary>
    /// The normal must have length 1, or errors and weight scale with its square. Normal (0,0,1)
    /// through z = 2 with weight 3 gives zz 3, z -6 and constant 12; at z = 5 the error is 27, or 3
    /// times 3 squared.
    /// </summary>
    public static Quadric OfPlane(Vector3 normal, Vector3 point, double weight)
    {
        double a = normal.X, b = normal.Y, c = normal.Z, d = -(a * point.X + b * point.Y + c * point.Z);
        return new Quadric
        {
            xx = weight * a * a,
            xy = weight * a * b,
            xz = weight * a * c,
            yy = weight * b * b,
            yz = weight * b * c,
            zz = weight * c * c,
            x = weight * a * d,
            y = weight * b * d,
            z = weight * c * d,
            constant = weight * d * d,
        };
    }

    /// <summary>
    /// With unit normals the three squares add up to 1, so this is the sum of the weights.
    /// </summary>
    public readonly double Weight => xx + yy + zz;

    public void Add(in Quadric other)
    {
        xx += other.xx;
        xy += other.xy;
        xz += other.xz;
        yy += other.yy;
        yz += other.yz;
        zz += other.zz;
        x += other.x;
        y += other.y;
        z += other.z;
        constant += other.constant;
    }

    public readonly double Error(Vector3 point)
    {
        double a = point.X, b = point.Y, c = point.Z;
        return a * (xx * a + 2 * (xy * b + xz * c + x)) + b * (yy * b + 2 * (yz * c + y)) + c * (zz * c + 2 * z) + constant;
    }

    /// <summary>The point of least error. A weak pull toward <paramref name="near"/> settles it on flat and straight stretches.</summary>
    public readonly Vector3 Least(Vector3 near)
    {
        // It grows with the weight, so its share stays the same; the tiny addend keeps the
        // determinant above zero for an empty sum, which answers near.
        double pull = Weight * 2e-3 + 1e-12;
        double a = xx + pull, d = yy + pull, f = zz + pull;
        double u = pull * near.X - x, v = pull * near.Y - y, w = pull * near.Z - z;
        // Cofactors of the symmetric matrix, so six serve for nine.
        double m00 = d * f - yz * yz, m01 = xz * yz - xy * f, m02 = xy * yz - xz * d;
        double m11 = a * f - xz * xz, m12 = xy * xz - a * yz, m22 = a * d - xy * xy;
        double scale = 1 / (a * m00 + xy * m01 + xz * m02);
        return new Vector3(
            (float)((m00 * u + m01 * v + m02 * w) * scale),
            (float)((m01 * u + m11 * v + m12 * w) * scale),
            (float)((m02 * u + m12 * v + m22 * w) * scale));
    }
}
