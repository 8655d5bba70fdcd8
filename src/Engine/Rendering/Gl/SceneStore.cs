namespace Engine.Rendering.Gl;

/// <summary>The graphics card's copy of the scene, which drawing and picking share: meshes, table, matcaps and maps.</summary>
internal sealed class SceneStore(GlDevice device) : IDisposable
{
    private readonly Dictionary<Look, GlTexture> matcaps = [];
    private readonly Dictionary<Picture, GlTexture> maps = [];
    private readonly RendererTable table = new(device);
    private readonly List<Renderer> deformed = [];

    private NearPlaces Near => field ??= new(Meshes);

    public MeshStore Meshes { get; } = new(device.Gl);

    /// <summary>
    /// Brings the meshes and table rows of everything in view up to date. Without a quality it is for a pick, which meets what was drawn.
    /// </summary>
    public void Prepare(DrawList list, DrawQuality? quality = null)
    {
        if (quality is not null)
            Near.Choose(list, quality.Value);
        Prepare(list, list.Solid);
        Prepare(list, list.Glass);
        Meshes.Upload();
        foreach (Renderer renderer in deformed)
            Meshes.Deform(renderer.Drawn!, renderer.Deformation!, renderer.Pose);
        deformed.Clear();
    }

    /// <summary>Starts drawing with a program built on "surface.vert".</summary>
    public void Begin(GlProgram program, DrawList list)
    {
        program.Use();
        program.Set("table", table.Texture, 0);
        program.Set("lens", list.Viewpoint.Lens);
        program.Set("depthRange", list.DepthRange);
        program.Set("isRoomClosed", list.IsRoomClosed ? 1f : 0f);
    }

    /// <summary>Draws the queued meshes, which all stand and face like <paramref name="item"/>.</summary>
    public void DrawQueued(GlProgram program, in DrawItem item, in Viewpoint viewpoint, DrawState state)
    {
        Matrix4x4 modelView = item.World * viewpoint.View;
        Matrix4x4.Invert(modelView, out Matrix4x4 inverse);
        program.Set("modelView", modelView);
        program.Set("normalView", Matrix4x4.Transpose(inverse));

        // Open pieces meet edge to edge, where a step in depth would show as a seam.
        program.Set("largestBias", item.TwoSided ? 0f : 0.0006f);
        device.Apply(state with { CullBackFaces = !item.TwoSided, Mirrored = modelView.GetDeterminant() < 0 });
        Meshes.DrawQueued();
    }

    public GlTexture MatcapOf(Look look)
    {
        if (!matcaps.TryGetValue(look, out GlTexture? texture))
        {
            matcaps[look] = texture = new GlTexture(device, Matcap.Size, Matcap.Size);
            texture.Upload<uint>(Matcap.Bake(look));
        }
        return texture;
    }

    public GlTexture TextureOf(Picture map)
    {
        if (maps.TryGetValue(map, out GlTexture? texture))
            return texture;
        ReleaseUnused();
        maps[map] = texture = new GlTexture(device, map.Width, map.Height);
        texture.UploadFlipped(map.Pixels);
        return texture;
    }

    /// <summary>Lets go of the maps that no renderer wears any more: they are large.</summary>
    public void ReleaseUnused()
    {
        HashSet<Picture?> worn = [.. Renderer.All.Select(renderer => renderer.Map), .. Renderer.All.Select(renderer => renderer.MapColors)];
        foreach ((Picture map, GlTexture texture) in maps)
        {
            if (worn.Contains(map))
                continue;
            texture.Dispose();
            maps.Remove(map);
        }
    }

    public void Dispose()
    {
        Meshes.Dispose();
        table.Dispose();
        Release(matcaps);
        Release(maps);
    }

    private void Prepare(DrawList list, ReadOnlySpan<int> order)
    {
        foreach (int index in order)
        {
            ref readonly DrawItem item = ref list[index];
            item.Renderer.Drawn = Near.PlaceOf(item.Renderer) ?? Meshes.Place(item.Renderer, item.Mesh);
            table.Set(item.Renderer.Drawn.Row, item.Tint, item.Renderer.PickColor ?? Rgb.White);
            if (item.Renderer.Deformation is not null)
                deformed.Add(item.Renderer);
        }
    }

    private static void Release<T>(Dictionary<T, GlTexture> textures) where T : notnull
    {
        foreach (GlTexture texture in textures.Values)
            texture.Dispose();
        textures.Clear();
    }
}
