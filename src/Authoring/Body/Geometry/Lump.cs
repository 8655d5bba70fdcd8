namespace Authoring.Body.Geometry;

/// <summary>A soft ellipsoid. It adds weight × exp(1 - r²) to a field, r being 1 on the ellipsoid itself.</summary>
public readonly struct Lump
{
    /// <summary>Beyond this r² a lump counts as nothing.</summary>
    private const float Reach = 8;

    // The rows of the symmetric matrix Q in r² = d·Qd.
    private readonly Vector3 rowX, rowY, rowZ;
    private readonly Vector3 span;

    public Lump(Vector3 centre, Vector3 halfAxes, Vector3 degrees, float weight)
    {
        if (!Vector3.GreaterThanAll(halfAxes, Vector3.Zero))
            throw new FormatException($"The lump at {centre} has a half-axis that is not positive.");
        Centre = centre;
        Weight = weight;
        Matrix4x4 turn = Numbers.Turn(degrees);
        for (int i = 0; i < 3; i++)
        {
            var axis = new Vector3(turn[i, 0], turn[i, 1], turn[i, 2]);
            Vector3 steep = axis / halfAxes[i], wide = axis * halfAxes[i];
            rowX += steep * steep.X;
            rowY += steep * steep.Y;
            rowZ += steep * steep.Z;
            span += wide * wide;
            if (halfAxes[i] > LongAxis.Length())
                LongAxis = wide;
        }
        span = Vector3.SquareRoot(span * Reach);
    }

    public Vector3 Centre { get; }
    public float Weight { get; }

    /// <summary>The longest half-axis, with its direction.</summary>
    public Vector3 LongAxis { get; }

    public Bounds Extent => new(Centre - span, Centre + span);

    /// <summary>What the lump adds at a point; its slope there is added to <paramref name="gradient"/>.</summary>
    public float Value(Vector3 point, ref Vector3 gradient)
    {
        Vector3 offset = point - Centre;
        Vector3 slope = rowX * offset.X + rowY * offset.Y + rowZ * offset.Z;
        float r2 = Vector3.Dot(offset, slope);
        if (r2 > Reach)
            return 0;
        float value = Weight * MathF.Exp(1 - r2);
        gradient -= slope * (2 * value);
        return value;
    }

    /// <summary>Adds the lump to the samples of a slice that it reaches. Along a row r² is a parabola, so the run is known beforehand.</summary>
    public void AddTo(Slice slice)
    {
        float dz = slice.Origin.Z - Centre.Z;
        if (MathF.Abs(dz) > span.Z)
            return;
        int lastRow = Math.Min(slice.Height - 2, (int)slice.Row(Centre.Y + span.Y));
        for (int y = Math.Max(1, (int)slice.Row(Centre.Y - span.Y)); y <= lastRow; y++)
        {
            float dy = slice.Origin.Y + y * slice.Cell - Centre.Y;
            float peak = -(rowX.Y * dy + rowX.Z * dz) / rowX.X;
            float least = rowY.Y * dy * dy + 2 * rowY.Z * dy * dz + rowZ.Z * dz * dz - rowX.X * peak * peak;
            if (least < Reach)
                AddRun(slice, y, slice.Column(Centre.X + peak), least);
        }
    }

    private void AddRun(Slice slice, int y, float peakColumn, float least)
    {
        float curve = rowX.X * slice.Cell * slice.Cell;
        float halfRun = MathF.Sqrt((Reach - least) / curve);
        int last = Math.Min(slice.Width - 2, (int)MathF.Floor(peakColumn + halfRun));
        Span<float> row = slice.PaddedRow(y);
        for (int x = Math.Max(1, (int)MathF.Ceiling(peakColumn - halfRun)); x <= last; x += Vector<float>.Count)
        {
            Vector<float> columns = Vector<float>.Indices + new Vector<float>(x);
            Vector<float> offsets = columns - new Vector<float>(peakColumn);
            Vector<float> exponents = Vector.MaxNative(new Vector<float>(1 - least) - offsets * offsets * curve, new Vector<float>(-Reach));
            Vector<float> values = Vector.Exp(exponents) * Weight & Vector.LessThanOrEqual<float>(columns, new Vector<float>(last));
            (new Vector<float>(row[x..]) + values).CopyTo(row[x..]);
        }
    }
}
