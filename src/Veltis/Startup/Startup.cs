namespace Veltis.Startup;

/// <summary>The first scene and its only component: it hands over to the main scene.</summary>
public sealed class Startup : Component
{
    public void FinishLoading()
    {
        Log.Message("FinishLoading");
        Scenes.Load(MainScene.Name);
    }

    protected override void Begin() => FinishLoading();

    [Scene("bootstrap", 0)]
    private static void Build() => new SceneObject("Startup").Add<Startup>();
}
