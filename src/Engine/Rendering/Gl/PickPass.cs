namespace Engine.Rendering.Gl;

/// <summary>
/// Draws flat colours into a picture of one pixel and reads it back. The view is narrowed to that pixel first,
/// which leaves only the few renderers whose bounds lie under it to be drawn.
/// </summary>
internal sealed class PickPass(GlDevice device, SceneStore store) : IDisposable
{
    private const int PickColorSource = 0, MapSource = 1, BlackSource = 2;

    private readonly GlProgram program = new(device, "surface.vert", "pick.frag");
    private readonly GlTarget pixel = new(device, 1, 1, hasDepth: true);
    private readonly DrawList list = new();

    public Rgb Pick(in Viewpoint viewpoint, int layerMask, PickMode mode, Rgb nothing)
    {
        list.Gather(layerMask);
        list.Arrange(viewpoint);
        store.Prepare(list);

        pixel.Bind();
        device.Clear(nothing.ToColor());
        store.Begin(program, list);
        Draw(list.Solid, mode);
        Draw(list.Glass, mode);

        // Or the scene of the last pick would stay in memory after it has gone.
        list.Gather(layerMask: 0);
        return pixel.ReadPixel(0, 0);
    }

    public void Dispose()
    {
        program.Dispose();
        pixel.Dispose();
    }

    private void Draw(ReadOnlySpan<int> order, PickMode mode)
    {
        foreach (int index in order)
        {
            ref readonly DrawItem item = ref list[index];
            Picture? map = mode == PickMode.Map ? item.Renderer.Map : null;
            if (map is null && item.Renderer.PickColor is null)
                continue;

            if (map is not null)
                program.Set("map", store.TextureOf(map), 2);
            program.Set("source", mode == PickMode.Objects ? PickColorSource : map is null ? BlackSource : MapSource);
            store.Meshes.Queue(item.Renderer.Drawn!);
            store.DrawQueued(program, item, list.Viewpoint, new DrawState(Depth: DepthMode.TestAndWrite));
        }
    }
}
