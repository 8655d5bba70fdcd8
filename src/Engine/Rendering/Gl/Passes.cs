namespace Engine.Rendering.Gl;

/// <summary>The passes that all pictures share. Each compiles its shaders when first needed, which keeps the start short.</summary>
internal sealed class Passes : IDisposable
{
    private readonly GlDevice device;
    private PickPass? pick;
    private ObscurancePass? obscurance;
    private ComposePass? compose;

    public Passes(GlDevice device)
    {
        this.device = device;
        Store = new SceneStore(device);
        Surfaces = new SurfacePass(device, Store);
    }

    public SceneStore Store { get; }

    public SurfacePass Surfaces { get; }

    public PickPass Pick => pick ??= new PickPass(device, Store);

    public ObscurancePass Obscurance => obscurance ??= new ObscurancePass(device);

    public ComposePass Compose => compose ??= new ComposePass(device);

    public void Dispose()
    {
        pick?.Dispose();
        obscurance?.Dispose();
        compose?.Dispose();
        Surfaces.Dispose();
        Store.Dispose();
    }
}
