namespace Tests.Engine.Rendering;

/// <summary>A world with a real GL context of 200 x 100 pixels, and a camera five units in front of the origin.</summary>
public abstract class GraphicsTest : WorldTest
{
    protected static readonly Vector2 Middle = new(100, 50);
    protected static readonly Color Backdrop = Color.FromBytes(10, 20, 30), Red = new(1, 0, 0), Green = new(0, 1, 0);

    private readonly Session session;

    protected GraphicsTest()
    {
        session = new Session("Test", new StartOptions { Size = (200, 100), DataFolder = Scratch }, offscreen: true);
        Camera = AddCamera();
    }

    protected Camera Camera { get; }

    public override void Dispose()
    {
        var error = Graphics.Device.Gl.GetError();
        session.Dispose();
        base.Dispose();
        Assert.Equal(Silk.NET.OpenGL.GLEnum.NoError, error);
    }

    protected static Camera AddCamera() => new SceneObject("Camera") { Position = new Vector3(0, 0, -5) }.Add(new Camera { Background = Backdrop });

    /// <summary>A matt square, one unit wide, that faces the camera and whose picking colour is its own.</summary>
    protected static Renderer Square(Color color, float x = 0, float y = 0, float z = 0) =>
        new SceneObject("Square") { Position = new Vector3(x, y, z) }.Add(new Renderer
        {
            Mesh = Shapes.Quad(),
            Look = new Look("Matt") { Color = color, Shine = 0 },
            PickColor = Rgb.From(color),
        });

    protected static Color Seen(Vector2 point) => Graphics.Capture()[(int)point.X, Screen.Height - 1 - (int)point.Y];

    protected static void AssertMostly(Color expected, Color seen) =>
        Assert.True(Vector3.Dot(Vector3.Normalize(expected.Rgb), Vector3.Normalize(seen.Rgb)) > 0.95f, $"Expected about {expected}, saw {seen}.");

    protected Vector2 Over(float x, float y = 0, float z = 0) => Camera.WorldToScreen(new Vector3(x, y, z)).AsVector2();
}
