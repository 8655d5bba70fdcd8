namespace Authoring.Body.Geometry;

/// <summary>Turns a solid into a wall around a lumen. The inner face is a copy of the outer one, so even the thinnest wall never crosses itself.</summary>
public static class Wall
{
    /// <summary>The solid must have no creases. The wall is open where <paramref name="isOpening"/> says so.</summary>
    public static Surface Of(Surface solid, float thickness, Func<Triangle, bool> isOpening)
    {
        Surface outer = solid.Subset(solid.Triangles.Where(triangle => !isOpening(triangle)));
        Surface wall = Surface.Join([outer]);
        int inner = outer.Points.Count;
        wall.Points.AddRange(outer.Points.Select(point => point with { Position = point.Position - point.Normal * thickness, Normal = -point.Normal }));
        wall.Triangles.AddRange(outer.Triangles.Select(t => new Triangle(t.A + inner, t.C + inner, t.B + inner)));
        AddRim(wall, Holes.Rims(outer), inner);
        return wall;
    }

    /// <summary>The rim has points of its own, that face out of the opening. With those of the faces it would seem to bulge, and be rounded into teeth.</summary>
    private static void AddRim(Surface wall, List<(int From, int To)> edges, int inner)
    {
        var copies = new Dictionary<int, int>();
        int CopyOf(int point) => copies.TryGetValue(point, out int known) ? known : copies[point] = wall.Add(wall.Points[point] with { Normal = default });
        foreach ((int from, int to) in edges)
            wall.AddQuad(CopyOf(to), CopyOf(from), CopyOf(from + inner), CopyOf(to + inner));
        Vector3[] facing = wall.FacetNormals();
        foreach (int copy in copies.Values)
            wall.PointSpan[copy].Normal = facing[copy];
    }
}
