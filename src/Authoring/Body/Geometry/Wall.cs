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
        foreach ((int from, int to) in Holes.Rims(outer))
            wall.AddQuad(to, from, from + inner, to + inner);
        return wall;
    }
}
