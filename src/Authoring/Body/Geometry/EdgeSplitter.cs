namespace Authoring.Body.Geometry;

/// <summary>Puts new points on edges. Both triangles at an edge get the same point, so no crack opens.</summary>
public sealed class EdgeSplitter(Surface surface)
{
    /// <summary>In millimetres: a point this near to a border lies on it.</summary>
    public const float OnBorder = 0.02f;

    /// <summary>Halvings of an edge until its crossing of a border is known well enough.</summary>
    private const int Halvings = 12;

    private readonly Dictionary<(int, int), int> middles = [];

    /// <summary>
    /// Gives a surface a row of points where a lead turns from positive to negative. <paramref name="leads"/> holds that of each point; between
    /// them it is even unless <paramref name="lead"/> tells it.
    /// </summary>
    public static void SplitAlongBorder(Surface surface, ref float[] leads, Func<Vector3, float>? lead = null)
    {
        float[] known = leads;
        var splitter = new EdgeSplitter(surface);
        void Mark(int inside, int outside)
        {
            if (!splitter.IsMarked(inside, outside))
                splitter.Mark(inside, outside, lead is null ? known[inside] / (known[inside] - known[outside]) : Crossing(surface.At(inside), surface.At(outside), lead));
        }
        foreach (Triangle triangle in surface.Triangles)
        {
            for (int corner = 0; corner < 3; corner++)
            {
                (int from, int to) = (triangle[corner], triangle[(corner + 1) % 3]);
                if (leads[from] > OnBorder && leads[to] < -OnBorder)
                    Mark(from, to);
                else if (leads[to] > OnBorder && leads[from] < -OnBorder)
                    Mark(to, from);
            }
        }
        splitter.Split();
        Array.Resize(ref leads, surface.Points.Count);
    }

    private static float Crossing(Vector3 inside, Vector3 outside, Func<Vector3, float> lead)
    {
        (float near, float far) = (0, 1);
        for (int i = 0; i < Halvings; i++)
        {
            float middle = (near + far) / 2;
            if (lead(Vector3.Lerp(inside, outside, middle)) > 0)
                near = middle;
            else
                far = middle;
        }
        return (near + far) / 2;
    }

    /// <summary>The second triangle at an edge need not find out again where its point lies.</summary>
    public bool IsMarked(int from, int to) => middles.ContainsKey((from, to));

    /// <summary>Asks for a point at a share of the way from one end to the other.</summary>
    public void Mark(int from, int to, float share)
    {
        if (IsMarked(from, to))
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
