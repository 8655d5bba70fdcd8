namespace Authoring.Body.Sculpting;

/// <summary>Keeps a sharp edge sharp: a point on it becomes one for each side, so that its shading does not smear over the faces.</summary>
public static class Creases
{
    /// <summary>Normals whose cosine is above this belong to one side.</summary>
    private const float SameSide = 0.72f;

    /// <summary>Asks the form for its normal <paramref name="reach"/> millimetres into each triangle around a point.</summary>
    public static Surface Sharpen(Surface surface, Form form, float reach)
    {
        var sharp = new Surface();
        List<int>[] copies = [.. surface.Points.Select(_ => new List<int>())];
        var sums = new List<Vector3>();
        foreach (Triangle triangle in surface.Triangles.OrderByDescending(triangle => surface.AreaNormal(triangle).Length()))
            sharp.Triangles.Add(new Triangle(Copy(triangle, triangle.A), Copy(triangle, triangle.B), Copy(triangle, triangle.C)));
        foreach (List<int> sides in copies)
            foreach (int copy in sides)
                sharp.PointSpan[copy].Normal = sums[copy].Unit();
        return sharp;

        int Copy(Triangle triangle, int vertex)
        {
            Vector3 normal = CornerNormal(surface, form, triangle, vertex, reach);
            int side = copies[vertex].FindIndex(copy => Vector3.Dot(sums[copy].Unit(), normal) > SameSide);
            if (side < 0)
            {
                side = copies[vertex].Count;
                copies[vertex].Add(sharp.Add(surface.Points[vertex]));
                sums.Add(default);
            }
            sums[copies[vertex][side]] += normal * (surface.AreaNormal(triangle).Length() + 1e-6f);
            return copies[vertex][side];
        }
    }

    private static Vector3 CornerNormal(Surface surface, Form form, Triangle triangle, int vertex, float reach)
    {
        Vector3 facet = surface.AreaNormal(triangle).Unit(), inward = surface.Centre(triangle) - surface.At(vertex), normal = default;

        // Beside an edge the form may still answer for the other side, or with a slope too short for either, so the question moves on.
        for (float step = reach; step < 9 * reach && Vector3.Dot(normal, facet) < 0.8f; step *= 2)
        {
            Vector3 answer = form.Slope(surface.At(vertex) + inward.Unit() * MathF.Min(step, inward.Length()));
            if (Vector3.Dot(answer - normal, facet) > 0.2f)
                normal = answer;
        }
        return Vector3.Lerp(facet, normal.Unit(), Numbers.Ease(0.1f, 0.6f, Vector3.Dot(normal, facet))).Unit();
    }
}
