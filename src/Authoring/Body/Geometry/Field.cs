namespace Authoring.Body.Geometry;

/// <summary>A solid given by a function of space: above 1 inside, 1 on its surface.</summary>
public abstract class Field
{
    public abstract float Value(Vector3 point, out Vector3 gradient);

    /// <summary>Fills an empty slice.</summary>
    public abstract void Sample(Slice slice);

    /// <summary>Meshes the solid inside a box. Where <paramref name="importance"/> is higher, more of the triangles go.</summary>
    public Surface ToSurface(Bounds box, float cell, int triangles, Func<Vector3, float>? importance = null)
    {
        Surface surface = Simplifier.Reduce(SurfaceNets.Extract(this, box, cell), triangles, importance);
        SetNormals(surface, point => NormalNear(point, cell));
        return surface;
    }

    protected static void SetNormals(Surface surface, Func<Vector3, Vector3> normalAt)
    {
        Vector3[] facetNormals = surface.FacetNormals();
        for (int i = 0; i < facetNormals.Length; i++)
        {
            // At a knife edge, or where the box cuts the solid, the field may answer for another side than the triangles show.
            Vector3 normal = normalAt(surface.At(i));
            float trust = Numbers.Ease(0.1f, 0.7f, Vector3.Dot(normal, facetNormals[i]));
            surface.PointSpan[i].Normal = Vector3.Lerp(facetNormals[i], normal, trust).Unit();
        }
    }

    /// <summary>The outward normal of the surface next to a point, reached by one Newton step.</summary>
    public Vector3 NormalNear(Vector3 point, float longestStep)
    {
        float value = Value(point, out Vector3 gradient);
        float step = Math.Clamp((1 - value) / MathF.Max(gradient.Length(), 1e-6f), -longestStep, longestStep);
        Value(point + gradient.Unit() * step, out gradient);
        return (-gradient).Unit();
    }
}
