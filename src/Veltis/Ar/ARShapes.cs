namespace Veltis.Ar;

/// <summary>The few shapes that stand in the room beside the body.</summary>
public static class ARShapes
{
    /// <summary>Is drawn also while the body is hidden.</summary>
    public const int ARLayer = 14;

    public const string DropShadowPath = "universal_assets/prefabs/ARStuff/Drop Shadow";
    public const string CullingCubePath = "universal_assets/ar_images/culling/CullingCube";

    private const float CubeMetres = 4;

    public static Look Mark => field ??= new("AR mark") { Color = Color.Parse("#1BA5B8"), Softness = 0.9f };

    /// <summary>Level, one unit wide, facing up.</summary>
    public static Mesh Square => field ??= Shapes.Grid("Square", 1, 1, (u, v) => new Vertex(new(u - 0.5f, 0, v - 0.5f), Vector3.UnitY));

    /// <summary>One unit high, standing on its tip.</summary>
    public static Mesh Arrow => field ??= Turned("Arrow", 4, [new(0, 0), new(0.38f, 0.45f), new(0.15f, 0.45f), new(0.15f, 1), new(0, 1)]);

    private static Look Shadow => field ??= new("AR shadow") { Color = Color.Black.WithAlpha(0.09f), Shine = 0 };

    /// <summary>Level, one unit across; its hole is a share of that.</summary>
    public static Mesh Ring(float hole, int sides) => Turned("Ring", sides, [new(0.5f, 0), new(hole / 2, 0)]);

    public static SceneObject AddTo(SceneObject parent, string name) => new(name, parent) { Layer = ARLayer };

    public static Renderer AddTo(SceneObject parent, string name, Mesh mesh, float metres)
    {
        var part = AddTo(parent, name);
        part.LocalScale = new(metres);
        return part.Add(new Renderer { Mesh = mesh, Look = Mark, TwoSided = true });
    }

    /// <summary>An outline of radii and heights, turned about the upright.</summary>
    private static Mesh Turned(string name, int sides, Vector2[] outline) => Shapes.Grid(name, sides, 2 * outline.Length - 3, (u, v) =>
    {
        // Each stretch has two rows of its own, so that its edges are sharp.
        int row = (int)MathF.Round(v * (2 * outline.Length - 3));
        Vector2 point = outline[(row + 1) / 2], along = outline[row / 2 + 1] - outline[row / 2];
        return new Vertex(Shapes.Around(u) * point.X + Vector3.UnitY * point.Y, Shapes.Around(u) * along.Y - Vector3.UnitY * along.X);
    });

    // Discs within discs, so that it is darkest in the middle.
    [Template(DropShadowPath)]
    private static SceneObject BuildDropShadow()
    {
        var shadow = new SceneObject("Drop Shadow");
        var (discs, disc) = (new SceneObject("Discs", shadow), Ring(hole: 0, sides: 32));
        for (float size = 1; size > 0.4f; size -= 0.125f)
            new SceneObject("Disc", discs) { LocalScale = new(size) }.Add(new Renderer { Mesh = disc, Look = Shadow, TwoSided = true });
        return shadow;
    }

    // The user looks down on the surface, so its top is all of the cube that is needed.
    [Template(CullingCubePath)]
    private static SceneObject BuildCullingCube()
    {
        var cube = new SceneObject("CullingCube") { LocalScale = new(CubeMetres) };
        new SceneObject("Top", cube) { LocalPosition = new(0, 0.499f, 0) }
            .Add(new Renderer { Mesh = Square, Look = new("AR cover") { OnlyHides = true }, TwoSided = true, Queue = Renderer.LastQueue });
        return cube;
    }
}
