namespace Gallery.Rendering;

/// <summary>Props for the examples of rendering.</summary>
internal static class Studio
{
    public static readonly Color Paper = new(0.97f, 0.97f, 0.98f), Slate = new(0.42f, 0.44f, 0.47f);
    public static readonly Color Selected = new(0, 0.878f, 1), Suppressed = new(0.5f, 0.939f, 1), Faded = new(1, 1, 1, 0.5f);

    /// <summary>A camera in front of the origin that takes in <paramref name="height"/> units there.</summary>
    public static Camera AddCamera(float height, Color background)
    {
        Camera camera = new SceneObject("Camera").Add(new Camera { Background = background });
        camera.Object.Position = new Vector3(0, 0, -height / 2 / MathF.Tan(float.DegreesToRadians(camera.FieldOfView / 2)));
        return camera;
    }

    public static Renderer Show(Mesh mesh, Look look, Vector3 position, int layer = 0) =>
        new SceneObject(mesh.Name) { Position = position, Layer = layer }.Add(new Renderer { Mesh = mesh, Look = look });

    /// <summary>A belly along y whose ends blend to the second tone.</summary>
    public static Mesh Spindle(float radius, float length, bool fibrous) => Shapes.Grid("Spindle", 40, 32, (u, v) =>
    {
        var size = new Vector3(radius, length / 2, radius);
        Vector3 onBall = Shapes.OnBall(u, v);
        return new Vertex(onBall * size, onBall / size)
        {
            Grain = fibrous ? Vector3.Normalize((Shapes.OnBall(u, v + 0.01f) - onBall) * size) : default,
            Blend = Math.Clamp(MathF.Abs(onBall.Y) * 4 - 2.6f, 0, 1),
        };
    });

    /// <summary>A piece of a limb, 0.6 units tall: bone, muscle and, in front of them, artery, vein and nerve.</summary>
    public static (Renderer Bone, Renderer Muscle) Limb(Vector3 at, int layer = 0)
    {
        foreach ((string tissue, float x) in (ReadOnlySpan<(string, float)>)[("artery", -0.06f), ("vein", -0.035f), ("nerve", -0.012f)])
            Show(Shapes.Tube(0.01f, 0.5f), TissueLooks.For(tissue), at + new Vector3(x, 0, -0.075f), layer).Object.Euler = new Vector3(0, 0, 8);
        return (Show(Spindle(0.05f, 0.6f, false), TissueLooks.For("bone"), at + new Vector3(-0.05f, 0, 0.01f), layer),
            Show(Spindle(0.085f, 0.55f, true), TissueLooks.For("muscle"), at + new Vector3(0.04f, 0, 0), layer));
    }

    public static Picture Paint(int width, int height, Func<int, int, Color> colorAt)
    {
        var picture = new Picture(width, height);
        for (int i = 0; i < width * height; i++)
            picture[i % width, i / width] = colorAt(i % width, i / width);
        return picture;
    }
}
