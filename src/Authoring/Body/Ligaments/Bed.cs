namespace Authoring.Body.Ligaments;

/// <summary>The bones and cartilages on which a ligament lies.</summary>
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
}
