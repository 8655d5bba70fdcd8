namespace Authoring.Models;

/// <summary>
/// Paints regions onto a surface with borders finer than its triangles: every triangle gets a square of its own in a picture.
/// A point has the colour of the first region that holds it, and is clear outside them all.
/// </summary>
public sealed class RegionMap
{
    private const int LargestSide = 2048, SmallestCell = 4, LargestCell = 32;

    /// <summary>Distances are estimates, and may overstate the room around a point by this much.</summary>
    private const float Caution = 1.6f;

    private readonly IReadOnlyList<(Color Color, Form Form)> regions;
    private readonly int cell, columns;

    public RegionMap(Shape shape, IReadOnlyList<(Color Color, Form Form)> regions)
    {
        this.regions = regions;
        List<Triangle> triangles = shape.Surface.Triangles;
        columns = (int)MathF.Ceiling(MathF.Sqrt(triangles.Count));
        cell = Math.Clamp(LargestSide / columns, SmallestCell, LargestCell);
        Picture = new Picture(columns * cell, columns * cell);
        Parallel.For(0, triangles.Count, i => Paint(i, new Facet(shape.Surface, triangles[i])));

        var apart = new Surface();
        foreach ((int a, int b, int c) in triangles)
            apart.Triangles.Add(new Triangle(apart.Add(shape.Surface.Points[a]), apart.Add(shape.Surface.Points[b]),
                apart.Add(shape.Surface.Points[c])));
        Mesh = WorldFrame.ToMesh(shape.Part.Id, apart, UvOf);
    }

    public Picture Picture { get; }

    public Mesh Mesh { get; }

    /// <summary>A triangle keeps a texel and a half from the edge of its square, so that filtering never reaches a neighbour's.</summary>
    private float Span => cell - 3;

    private Vector2 Origin(int triangle) => new Vector2(triangle % columns, triangle / columns) * cell + new Vector2(1.5f);

    private Vector2 UvOf(int vertex)
    {
        Vector2 texel = Origin(vertex / 3) + (vertex % 3) switch { 0 => Vector2.Zero, 1 => Vector2.UnitX, _ => Vector2.UnitY } * Span;
        return new Vector2(texel.X / Picture.Width, 1 - texel.Y / Picture.Height);
    }

    private void Paint(int triangle, Facet facet)
    {
        float reach = (facet.U.Length() + facet.V.Length()) * Caution;
        var near = regions.Where(region => region.Form.Distance(facet.Corner) < reach).ToArray();
        (int left, int top) = (triangle % columns * cell, triangle / columns * cell);
        for (int y = top; y < top + cell; y++)
            for (int x = left; x < left + cell; x++)
            {
                Vector3 place = facet.At((new Vector2(x + 0.5f, y + 0.5f) - Origin(triangle)) / Span);
                Picture[x, y] = Array.Find(near, region => region.Form.Distance(place) <= 0).Color;
            }
    }
}
