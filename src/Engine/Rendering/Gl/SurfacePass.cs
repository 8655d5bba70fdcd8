namespace Engine.Rendering.Gl;

/// <summary>Draws renderers in their looks, solid or as glass, in as few calls as their order allows.</summary>
internal sealed class SurfacePass(GlDevice device, SceneStore store) : IDisposable
{
    private readonly Dictionary<(bool Glass, bool Map), GlProgram> programs = [];

    public void Draw(Shot shot, ReadOnlySpan<int> order, DrawQuality quality)
    {
        DrawList list = shot.Items;
        GlProgram? current = null;
        for (int i = 0; i < order.Length; i++)
        {
            ref readonly DrawItem item = ref list[order[i]];
            store.Meshes.Queue(item.Renderer.Place!);
            if (i + 1 < order.Length && item.BatchesWith(list[order[i + 1]]))
                continue;

            GlProgram program = ProgramFor(item.IsGlass, item.ShownMap is not null);
            if (program != current)
                store.Begin(current = program, list, shot.Viewpoint);
            Dress(program, item, quality);
            store.DrawQueued(program, item, shot.Viewpoint, new DrawState(
                item.IsGlass ? BlendMode.Premultiplied : BlendMode.Replace,
                item.WritesDepth ? DepthMode.TestAndWrite : DepthMode.Test));
        }
    }

    public void Dispose()
    {
        foreach (GlProgram program in programs.Values)
            program.Dispose();
    }

    private GlProgram ProgramFor(bool glass, bool map)
    {
        if (!programs.TryGetValue((glass, map), out GlProgram? program))
            programs[(glass, map)] = program = new GlProgram(device, "surface.vert", "surface.frag", glass ? "GLASS" : "SOLID", map ? "MAP" : "NO_MAP");
        return program;
    }

    private void Dress(GlProgram program, in DrawItem item, DrawQuality quality)
    {
        Look look = item.Look;
        program.Set("matcap", store.MatcapOf(look), 1);
        if (item.ShownMap is { } map)
            program.Set("map", store.TextureOf(map), 2);
        program.Set("firstTone", look.Color);
        program.Set("secondTone", (look.SecondTone ?? look.Color).Rgb);
        program.Set("shade", look.Shade.Rgb);
        program.Set("finish", new Vector3(look.DetailContrast, look.DetailRelief, look.Variation));
        program.Set("lighting", item.Lighting);

        (float ridges, float finerLayers) = look.Detail switch
        {
            DetailKind.Ridges => (1f, 0.68f),
            DetailKind.Grain => (0f, 0.95f),
            _ => (0f, 0.5f),
        };
        program.Set("pattern", new Vector4(PackedVertex.DetailRange / look.DetailSize, ridges, finerLayers, 0));
        program.Set("layers", look.Detail == DetailKind.None ? 0 : quality.DetailLayers);
    }
}
