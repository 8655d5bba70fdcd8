namespace Authoring.Body.Geometry;

/// <summary>Lumps that melt together into one solid; those of negative weight carve.</summary>
public sealed class Figure(Lump[] lumps) : Field
{
    /// <summary>Reads lumps parted by ";".</summary>
    public static Figure Parse(string text) =>
        new([.. Numbers.Groups(Numbers.Parts(text, ';'), 10).Select(n => new Lump(n.VectorAt(0), n.VectorAt(3), n.VectorAt(6), n[9]))]);

    /// <summary>A box that the solid cannot leave.</summary>
    public Bounds Extent => lumps.Where(lump => lump.Weight > 0).Aggregate(Bounds.Empty, (box, lump) => box.Including(lump.Extent));

    public float Value(Vector3 point, out Vector3 gradient)
    {
        gradient = default;
        float sum = 0;
        foreach (ref readonly Lump lump in lumps.AsSpan())
            sum += lump.Value(point, ref gradient);
        return sum;
    }

    public override void Sample(Slice slice)
    {
        foreach (ref readonly Lump lump in lumps.AsSpan())
            lump.AddTo(slice);
    }

    /// <summary>Meshes the solid inside a box.</summary>
    public Surface ToSurface(Bounds box, float cell, int triangles)
    {
        Surface surface = Simplifier.Reduce(SurfaceNets.Extract(this, box, cell), triangles);
        SetNormals(surface, point => NormalNear(point, cell));
        return surface;
    }

    /// <summary>Lays the points of a mesh on the solid, from which those of a coarse grid stray.</summary>
    public void Settle(Surface surface, float cell)
    {
        foreach (ref SurfacePoint point in surface.PointSpan)
        {
            float value = Value(point.Position, out Vector3 gradient), step = (1 - value) / MathF.Max(gradient.Length(), 1e-6f);
            if (MathF.Abs(step) < cell / 2)
                point.Position += gradient.Unit() * step;
        }
    }

    /// <summary>The way the lumps near a point are drawn out, leaning to <paramref name="course"/> where they lie across it.</summary>
    public Vector3 Grain(Vector3 point, Vector3 course)
    {
        Vector3 grain = course * 0.15f, unused = default;
        foreach (ref readonly Lump lump in lumps.AsSpan())
        {
            Vector3 axis = lump.LongAxis.Unit();
            float agreement = Vector3.Dot(axis, course);
            grain += axis * (agreement * MathF.Abs(agreement) * MathF.Max(0, lump.Value(point, ref unused)));
        }
        return grain.Unit();
    }

    /// <summary>The outward normal of the surface next to a point, reached by one Newton step.</summary>
    private Vector3 NormalNear(Vector3 point, float longestStep)
    {
        float value = Value(point, out Vector3 gradient);
        float step = Math.Clamp((1 - value) / MathF.Max(gradient.Length(), 1e-6f), -longestStep, longestStep);
        Value(point + gradient.Unit() * step, out gradient);
        return (-gradient).Unit();
    }
}
