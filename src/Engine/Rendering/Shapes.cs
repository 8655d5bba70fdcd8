namespace Engine.Rendering;

/// <summary>Simple meshes made by formula.</summary>
public static class Shapes
{
    public static Mesh Sphere(float radius = 0.5f, int sides = 32, string name = "Sphere") =>
        Grid(name, sides, sides / 2, (u, v) => new Vertex(OnBall(u, v) * radius, OnBall(u, v)));

    /// <summary>An open tube along y, with its grain running along it.</summary>
    public static Mesh Tube(float radius, float length, int sides = 24, string name = "Tube") =>
        Grid(name, sides, 1, (u, v) =>
            new Vertex(Around(u) * radius + Vector3.UnitY * ((v - 0.5f) * length), Around(u)) { Grain = Vector3.UnitY });

    /// <summary>A rectangle that faces -z, as a camera without rotation sees it.</summary>
    public static Mesh Quad(float width = 1, float height = 1, string name = "Quad") =>
        Grid(name, 1, 1, (u, v) => new Vertex(new Vector3((u - 0.5f) * width, (v - 0.5f) * height, 0), -Vector3.UnitZ));

    /// <summary>A sheet of cells. Seen from its front, u runs to the right and v up, both from 0 to 1; they become the map coordinates.</summary>
    public static Mesh Grid(string name, int columns, int rows, Func<float, float, Vertex> pointAt)
    {
        var vertices = new List<Vertex>();
        var triangles = new List<int>();
        for (int row = 0; row <= rows; row++)
        {
            for (int column = 0; column <= columns; column++)
            {
                var uv = new Vector2((float)column / columns, (float)row / rows);
                int here = vertices.Count, above = here + columns + 1;
                vertices.Add(pointAt(uv.X, uv.Y) with { Uv = uv });
                if (row < rows && column < columns)
                    triangles.AddRange([here, above, here + 1, here + 1, above, above + 1]);
            }
        }
        return new Mesh(name, [.. vertices], [.. triangles]);
    }

    /// <summary>The point of a ball of radius 1 at a fraction of a turn about y and of the way from its bottom to its top.</summary>
    public static Vector3 OnBall(float turn, float rise) => Around(turn) * MathF.Sin(rise * MathF.PI) - Vector3.UnitY * MathF.Cos(rise * MathF.PI);

    /// <summary>The direction at a fraction of a turn about y. It starts at the back, so that the seam lies out of sight.</summary>
    public static Vector3 Around(float turn) => new(-MathF.Sin(turn * MathF.Tau), 0, MathF.Cos(turn * MathF.Tau));
}
