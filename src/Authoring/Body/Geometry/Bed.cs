namespace Authoring.Body.Geometry;

/// <summary>The solids on which a ligament or muscle lies.</summary>
public sealed class Bed(IReadOnlyList<RayTree> solids)
{
    /// <summary>The way from a point to the nearest surface and the height above it (negative inside), if any is within reach.</summary>
    public Footing? Under(Vector3 point, float reach)
    {
        Footing? lowest = null;
        foreach (RayTree solid in solids)
            if (solid.Nearest(point, reach) is { } footing && footing.Height < (lowest?.Height ?? reach))
                lowest = footing;
        return lowest;
    }

    /// <summary>How far a face lies over the nearest surface that faces as it does; infinite if none is within reach.</summary>
    public float HeightOf(Vector3 point, Vector3 normal, float reach)
    {
        float least = float.PositiveInfinity;
        foreach (RayTree solid in solids)
            if (solid.Nearest(point, reach) is { Height: > 0 } footing && Vector3.Dot(footing.Outward, normal) > 0.5f)
                least = MathF.Min(least, footing.Height);
        return least;
    }
}
