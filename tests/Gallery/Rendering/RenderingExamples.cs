using static Gallery.Rendering.Studio;

namespace Gallery.Rendering;

public static class RenderingExamples
{
    /// <summary>Every row of the table of looks, in its order.</summary>
    [Example("render-looks", Height = 1000)]
    private static void Looks()
    {
        const int Columns = 17;
        string[] fibrous = ["muscle", "tendon", "ligament", "nerve", "hair", "heart"];
        AddCamera(1.81f, Slate);
        foreach ((int i, Look look) in TissueLooks.All.Index())
            Show(Spindle(0.058f, 0.18f, fibrous.Contains(look.Name)), look, new Vector3((i % Columns - 8) * 0.133f, 0.8f - i / Columns * 0.2f, 0));
    }

    /// <summary>The muscle plain, selected, suppressed, faded, and both faded and selected; one view rectangle for each theme.</summary>
    [Example("render-states", Width = 960, Height = 960)]
    private static void States()
    {
        foreach ((int i, Color tint) in new[] { Color.White, Selected, Suppressed, Faded, Selected.WithAlpha(0.5f) }.Index())
            Limb(new Vector3((i - 2) * 0.38f, 0, 0)).Muscle.Tint = tint;
        foreach ((int i, Color background) in new[] { Color.Black, Slate, Paper }.Index())
            AddCamera(0.7f, background).ViewRect = new Rect(0, i / 3f, 1, 1 / 3f);
    }

    [Example("render-bloom", Width = 640, Height = 400)]
    private static void Glow()
    {
        Limb(new Vector3(-0.25f, 0, 0));
        Limb(new Vector3(0.25f, 0, 0)).Muscle.Tint = Selected;
        Bloom bloom = AddCamera(0.8f, Color.Black).Bloom;
        (bloom.Enabled, bloom.Intensity, bloom.SoftKnee) = (true, 120, 0.6f);
    }

    /// <summary>The later camera's limb stands inside the earlier one's ball and is drawn over it. The light skips the right limb.</summary>
    [Example("render-camera-stack", Width = 640, Height = 400)]
    private static void Stack()
    {
        Show(Shapes.Sphere(0.25f, 64), TissueLooks.For("cartilage"), new Vector3(-0.25f, 0, 0), layer: 1);
        Limb(new Vector3(-0.25f, 0, 0), layer: 2);
        Limb(new Vector3(0.3f, 0, 0), layer: 3);
        Camera over = AddCamera(0.8f, Color.Black);
        (over.Depth, over.Clear, over.CullingMask) = (1, ClearMode.DepthOnly, 1 << 2 | 1 << 3);
        AddCamera(0.8f, Paper).CullingMask = 1 << 1;
        over.Object.Add(new Light { CullingMask = ~(1 << 3) });
    }

    /// <summary>A limb drawn into a texture, and that shown on a turned board.</summary>
    [Example("render-to-texture", Width = 640, Height = 400)]
    private static void ToTexture()
    {
        Limb(Vector3.Zero, layer: 1);
        using var texture = new RenderTexture(256, 256);
        Camera source = AddCamera(0.7f, Paper);
        (source.Target, source.CullingMask, source.Enabled) = (texture, 1 << 1, false);
        source.Render();

        Renderer board = Show(Shapes.Quad(), Look.Plain, Vector3.Zero);
        (board.Map, board.ShowsMap, board.Object.Euler) = (texture.Read(), true, new Vector3(15, 30, 0));
        AddCamera(1.4f, Slate).CullingMask = 1;
    }

    /// <summary>A scene (left), and a mosaic of what picks on it answer by object (middle) and by map (right).</summary>
    [Example("render-picking", Width = 640, Height = 240)]
    private static void Picking()
    {
        const int Cells = 48;
        (Renderer bone, Renderer muscle) = Limb(Vector3.Zero, layer: 1);
        (bone.PickColor, bone.Tint, muscle.PickColor) = (new Rgb(0, 100, 250), Faded, new Rgb(250, 150, 0));
        muscle.Map = Paint(2, 4, (x, y) => new Color(x, y / 3f, 1 - y / 3f));
        Camera camera = AddCamera(0.7f, Paper);
        (camera.CullingMask, camera.ViewRect) = (1 << 1, new Rect(0, 0, 1 / 3f, 1));

        foreach (PickMode mode in Enum.GetValues<PickMode>())
        {
            Renderer board = Show(Shapes.Quad(0.9f, 1), Look.Plain, new Vector3((int)mode - 0.5f, 0, 0));
            board.ShowsMap = true;
            board.Map = Paint(Cells, Cells, (x, y) => camera.Pick(new Vector2(x + 0.5f, Cells - y - 0.5f) / Cells * camera.PixelRect.Size, mode).ToColor());
        }
        Camera boards = AddCamera(1.15f, Slate);
        (boards.CullingMask, boards.ViewRect) = (1, new Rect(1 / 3f, 0, 2 / 3f, 1));
    }
}
