namespace Authoring.Body.Geometry;

/// <summary>A solid given by a function of space: above 1 inside, 1 on its surface.</summary>
public abstract class Field
{
    /// <summary>Fills an empty slice.</summary>
    public abstract void Sample(Slice slice);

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
}
