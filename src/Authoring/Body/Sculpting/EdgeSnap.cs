namespace Authoring.Body.Sculpting;

/// <summary>
/// Moves the points of a grid surface that lie beside a sharp edge onto it. The grid only knows where the surface crosses its lines,
/// so an edge that runs askew to them would be left as a row of teeth.
/// </summary>
public sealed class EdgeSnap(Surface surface, Form form, float cell)
{
    /// <summary>Facets whose cosine with the mean around a point is below this may belong to two sides of an edge.</summary>
    private const float Flat = 0.97f;

    /// <summary>The sides of a sharp edge differ by less than this cosine.</summary>
    private const float Sharp = 0.8f;

    /// <summary>Halfway between two sides the slope is that of neither, and shorter than this.</summary>
    private const float Clear = 0.8f;

    /// <summary>In cells: how far from a point its sides are asked for.</summary>
    private const float Probe = 1.3f;

    /// <summary>In cells: how far from a point its edge may be.</summary>
    private const float Reach = 1.8f;

    public void Apply()
    {
        bool[] isBent = surface.Bends(Flat);
        (int Point, Vector3 Inward)[] corners = [.. surface.Triangles.SelectMany(triangle => ((int[])[triangle.A, triangle.B, triangle.C])
            .Where(point => isBent[point]).Select(point => (point, (surface.Centre(triangle) - surface.At(point)).Unit())))];
        var moved = corners.GroupBy(corner => corner.Point, corner => corner.Inward).ToArray().AsParallel()
            .Select(point => (point.Key, Sides: point.Select(inward => SideAt(surface.At(point.Key), inward)).OfType<Side>().ToArray()))
            .Select(point => (point.Key, Place: PlaceBetween(point.Sides, surface.At(point.Key)))).ToArray();
        foreach ((int point, Vector3 place) in moved)
            surface.PointSpan[point].Position = place;
    }

    /// <summary>The true surface some way into a triangle; null where it is too far away to be the same side.</summary>
    private Side? SideAt(Vector3 place, Vector3 inward)
    {
        Vector3 probe = place + inward * (Probe * cell), slope = form.Slope(probe), footing = probe - slope.Unit() * form.Distance(probe);
        return slope.Length() > Clear && Vector3.Distance(footing, place) < 2 * Probe * cell ? new Side(footing, slope.Unit()) : null;
    }

    /// <summary>Where all sides of a point meet, or else where it would lie on the true surface.</summary>
    private Vector3 PlaceBetween(Side[] sides, Vector3 place)
    {
        if (!Array.TrueForAll(sides, side => Vector3.Dot(side.Normal, sides[0].Normal) > Sharp))
        {
            var faults = new Quadric();
            foreach (Side side in sides)
                faults.Add(Quadric.OfPlane(side.Normal, side.Place, 1));
            if (faults.Least(place) is var edge && Vector3.Distance(edge, place) < Reach * cell)
                place = edge;
        }

        // The sides of an edge that is rounded off meet above it.
        return place - form.Slope(place).Unit() * form.Distance(place);
    }

    private readonly record struct Side(Vector3 Place, Vector3 Normal);
}
