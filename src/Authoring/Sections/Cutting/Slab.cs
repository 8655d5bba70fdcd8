namespace Authoring.Sections;

/// <summary>
/// A section as a solid: every structure is a prism over its outline, so the slab agrees with its pictures to the pixel. All of
/// them wear the cadaver picture as their map.
/// </summary>
public sealed class Slab(SectionMap map, Matrix4x4 worldToScene)
{
    /// <summary>The name of the mesh of all that lies between the structures.</summary>
    public const string Filling = "filling";

    /// <summary>In pixels.</summary>
    public const float Thickness = 18;

    /// <summary>A wall takes its colour from so many pixels within, clear of its neighbour's.</summary>
    private const float WallInset = 1.8f;

    public Mesh Prism(string name, List<int> pixels)
    {
        bool[] mask = Masks.Of(pixels);
        List<Vector2[]> loops = Outlines.Around(pixels, pixel => mask[pixel]);
        var numbers = new OrderedDictionary<Vertex, int>();
        var triangles = new List<int>();
        void AddQuad(params ReadOnlySpan<Vertex> corners)
        {
            foreach (Vertex corner in corners)
                numbers.TryAdd(corner, numbers.Count);
            for (int i = 1; i <= 2; i++)
                if (corners[i] != corners[0] && corners[i] != corners[i + 1] && corners[0] != corners[i + 1])
                    triangles.AddRange(numbers[corners[0]], numbers[corners[i]], numbers[corners[i + 1]]);
        }

        foreach (Vector2[] corners in Outlines.Trapezoids(loops))
        {
            AddQuad([.. corners.Select(corner => At(corner, 0, -Vector3.UnitZ, corner))]);
            AddQuad([.. Enumerable.Reverse(corners).Select(corner => At(corner, Thickness, Vector3.UnitZ, corner))]);
        }
        foreach (Vector2[] loop in loops)
        {
            Vertex Wall(int i, float depth) =>
                At(loop[i], depth, new Vector3(Outlines.Outward(loop, i), 0), loop[i] - WallInset * Outlines.Outward(loop, i));
            foreach ((int i, int next) in loop.Select((_, i) => (i, (i + 1) % loop.Length)))
                AddQuad(Wall(i, 0), Wall(i, Thickness), Wall(next, Thickness), Wall(next, 0));
        }
        return new Mesh(name, [.. numbers.Keys], [.. triangles]);
    }

    private Vertex At(Vector2 place, float depth, Vector3 facing, Vector2 colorFrom)
    {
        Orientation turn = map.Plane.Orientation;
        Vector3 normal = turn.Right * facing.X - turn.Up * facing.Y + turn.Away * facing.Z;
        return new Vertex(Vector3.Transform(map.Plane.ToWorld(new Vector3(place, depth)), worldToScene),
            Vector3.TransformNormal(normal, worldToScene))
        {
            Uv = new Vector2(colorFrom.X, Masks.Side - colorFrom.Y) / Masks.Side,
        };
    }
}
