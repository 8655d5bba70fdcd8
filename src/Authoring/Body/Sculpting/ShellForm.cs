namespace Authoring.Body.Sculpting;

/// <summary>
/// The least bent surface through a cloud of landmarks (a sum of cubed distances), as a head or a thigh is measured.
/// One that has a landmark on the midplane is completed by its mirror image.
/// </summary>
public sealed class ShellForm : Form
{
    /// <summary>Millimetres to one unit of the equations, which keeps them well conditioned.</summary>
    private const double Scale = 100;

    /// <summary>Where the sum is flatter than this it is no longer trusted to tell a distance.</summary>
    private const double LeastSlope = 0.25;

    private readonly Vector3 origin;
    private readonly double[] xs, ys, zs, weights, linear;

    /// <summary>Each landmark is x, y, z and how deep it lies below the surface (negative above it).</summary>
    public ShellForm(Vector4[] landmarks)
    {
        if (!landmarks.Any(mark => mark.W > 0))
            throw new FormatException("A shell needs a landmark with a depth, to tell its inside.");
        if (landmarks.Any(mark => mark.X == 0))
            landmarks = [.. landmarks, .. landmarks.Where(mark => mark.X != 0).Select(mark => mark with { X = -mark.X })];
        Extent = landmarks.Where(mark => mark.W >= 0).Aggregate(Bounds.Empty, (box, mark) => box.Including(mark.AsVector3())).Grown(8);
        origin = Extent.Center;

        int count = landmarks.Length;
        double[] Padded(IEnumerable<double> values) => [.. values, .. new double[-count & Vector<double>.Count - 1]];
        double[] Coordinates(int axis) => Padded(landmarks.Select(mark => (mark[axis] - origin[axis]) / Scale));
        (xs, ys, zs) = (Coordinates(0), Coordinates(1), Coordinates(2));
        double[] solution = CubicSpline.Weights([.. landmarks.Select((_, i) => new[] { xs[i], ys[i], zs[i] })], [.. landmarks.Select(mark => -mark.W / Scale)]);
        (weights, linear) = (Padded(solution[..count]), solution[count..]);
    }

    public override float Distance(Vector3 point)
    {
        double x = (point.X - origin.X) / Scale, y = (point.Y - origin.Y) / Scale, z = (point.Z - origin.Z) / Scale;
        Vector<double> sum = default, slopeX = default, slopeY = default, slopeZ = default;
        for (int i = 0; i < weights.Length; i += Vector<double>.Count)
        {
            Vector<double> dx = new Vector<double>(x) - Vector.LoadUnsafe(ref xs[i]), dy = new Vector<double>(y) - Vector.LoadUnsafe(ref ys[i]);
            Vector<double> dz = new Vector<double>(z) - Vector.LoadUnsafe(ref zs[i]), square = dx * dx + dy * dy + dz * dz;
            Vector<double> pull = Vector.SquareRoot(square) * Vector.LoadUnsafe(ref weights[i]);
            sum += pull * square;
            slopeX += pull * dx;
            slopeY += pull * dy;
            slopeZ += pull * dz;
        }
        double value = Vector.Sum(sum) + linear[0] * x + linear[1] * y + linear[2] * z + linear[3];
        double gx = 3 * Vector.Sum(slopeX) + linear[0], gy = 3 * Vector.Sum(slopeY) + linear[1], gz = 3 * Vector.Sum(slopeZ) + linear[2];
        float distance = (float)(value * Scale / Math.Sqrt(gx * gx + gy * gy + gz * gz + LeastSlope * LeastSlope));

        // Far from its landmarks the sum says nothing.
        return Clearance(point) is > 0 and float clearance ? MathF.Max(distance, clearance) : distance;
    }
}
