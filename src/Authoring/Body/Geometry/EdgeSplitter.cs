namespace Authoring.Body.Geometry;

/// <summary>Puts new points on edges. Both triangles at an edge get the same point, so no crack opens.</summary>
public sealed class EdgeSplitter(Surface surface)
{
    private readonly Dictionary<(int, int), int> middles = [];

    /// <summary>Asks for a point at a share of the way from one end to the other.</summary>
    public void Mark(int from, int to, float share)
    {
        if (middles.ContainsKey((from, to)))
            return;
        SurfacePoint middle = SurfacePoint.Lerp(surface.Points[from], surface.Points[to], share);
        middles[(from, to)] = middles[(to, from)] = surface.Add(middle with { Normal = middle.Normal.Unit() });
    }

    public void Split()
    {
        // A halved triangle is looked at again, and its other half joins the end of the list.
        for (int i = 0; middles.Count > 0 && i < surface.Triangles.Count;)
            if (!Halve(i))
                i++;
    }

    private bool Halve(int index)
    {
        Triangle triangle = surface.Triangles[index];
        for (int corner = 0; corner < 3; corner++)
        {
            int a = triangle[corner], b = triangle[(corner + 1) % 3], c = triangle[(corner + 2) % 3];
            if (!middles.TryGetValue((a, b), out int middle))
                continue;
            surface.Triangles[index] = new Triangle(a, middle, c);
            surface.Triangles.Add(new Triangle(middle, b, c));
            return true;
        }
        return false;
    }
}
