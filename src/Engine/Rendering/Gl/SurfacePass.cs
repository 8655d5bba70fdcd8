using Silk.NET.OpenGL;

namespace Engine.Rendering.Gl;

/// <summary>Draws renderers in their looks, solid or as glass, in as few calls as their order allows.</summary>
internal sealed class SurfacePass(GlDevice device, SceneStore store) : IDisposable
{
    /// <summary>
    /// Software GL works out vertices on this thread and fills pixels on the others, but only once it is told to.
    /// Handing over after this many triangles keeps both at work at the same time.
    /// </summary>
    private const int TrianglesPerHandOver = 80_000;

    /// <summary>How many of those may wait for their pixels: software GL keeps the memory of as many as ever waited together.</summary>
    private const int MostHandedOver = 2;

    private readonly Dictionary<(bool Glass, bool Decorated), GlProgram> programs = [];
    private readonly Sieve sieve = new(store.Meshes);
    private readonly Queue<nint> handedOver = [];

    /// <summary><paramref name="backdrop"/> is the colour behind everything, against which glass must stand out.</summary>
    public void Draw(DrawList list, ReadOnlySpan<int> order, DrawQuality quality, PixelBox view, Color backdrop,
        BlendMode solidBlend = BlendMode.Replace)
    {
        sieve.Sift(list, order, device.IsSoftware && quality.Samples == 0 ? new Vector2(view.Width, view.Height) : null);
        GlProgram? current = null;
        int waiting = 0;
        for (int i = 0; i < order.Length; i++)
        {
            ref readonly DrawItem item = ref list[order[i]];
            store.Meshes.Queue(sieve[i].First, sieve[i].Count);
            waiting += sieve[i].Count / 3;
            bool handsOver = device.IsSoftware && waiting >= TrianglesPerHandOver;
            if (!handsOver && i + 1 < order.Length && item.BatchesWith(list[order[i + 1]]))
                continue;

            GlProgram program = ProgramFor(item.IsGlass, item.IsDecorated);
            if (program != current)
            {
                store.Begin(current = program, list);
                program.Set("backdrop", backdrop.Rgb);
            }
            Dress(program, item, quality);
            store.DrawQueued(program, item, list.Viewpoint, new DrawState(
                item.Look.OnlyHides ? BlendMode.Keep : item.IsGlass ? BlendMode.Premultiplied : solidBlend,
                item.WritesDepth ? DepthMode.TestAndWrite : DepthMode.Test));
            if (handsOver)
            {
                HandOver();
                waiting = 0;
            }
        }
    }

    public void Dispose()
    {
        foreach (nint fence in handedOver)
            device.Gl.DeleteSync(fence);
        foreach (GlProgram program in programs.Values)
            program.Dispose();
    }

    private void HandOver()
    {
        GL gl = device.Gl;
        handedOver.Enqueue(gl.FenceSync(SyncCondition.SyncGpuCommandsComplete, SyncBehaviorFlags.None));
        gl.Flush();
        if (handedOver.Count <= MostHandedOver)
            return;
        gl.ClientWaitSync(handedOver.Peek(), SyncObjectMask.Bit, ulong.MaxValue);
        gl.DeleteSync(handedOver.Dequeue());
    }

    private GlProgram ProgramFor(bool glass, bool decorated)
    {
        if (!programs.TryGetValue((glass, decorated), out GlProgram? program))
        {
            program = new GlProgram(device, "surface.vert", "surface.frag", glass ? "GLASS" : "SOLID", decorated ? "DECORATED" : "BARE");
            programs[(glass, decorated)] = program;
        }
        return program;
    }

    private void Dress(GlProgram program, in DrawItem item, DrawQuality quality)
    {
        Look look = item.Look;
        program.Set("matcap", store.MatcapOf(look), 1);
        if (item.ShownMap is { } map)
            program.Set("map", store.TextureOf(map), 2);
        program.Set("showsMap", item.ShownMap is null ? 0f : 1f);
        program.Set("firstTone", look.Color);
        program.Set("secondTone", (look.SecondTone ?? look.Color).Rgb);
        program.Set("shade", look.Shade.Rgb);
        program.Set("finish", new Vector3(look.DetailContrast, look.DetailRelief, look.Variation));
        program.Set("lighting", item.Lighting);

        (float ridges, float finerLayers) = look.Detail switch
        {
            DetailKind.Ridges => (1f, 0.72f),
            DetailKind.Lobules or DetailKind.Strata => (1f, 0.3f),
            DetailKind.Grain => (0f, 1.2f),
            _ => (0f, 0.5f),
        };
        Vector3 stretch = look.Detail == DetailKind.Strata ? new Vector3(0.1f, 1, 0.1f) : Vector3.One;
        program.Set("density", stretch * (PackedVertex.DetailRange / look.DetailSize));
        program.Set("slide", item.DetailOffset);
        program.Set("pattern", new Vector2(ridges, finerLayers));
        program.Set("layers", look.Detail == DetailKind.None ? 0 : quality.DetailLayers);
    }
}
