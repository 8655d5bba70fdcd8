namespace Veltis.Startup;

/// <summary>Everything that lives as long as the program. Features come in by their <see cref="MainScenePartAttribute"/>.</summary>
public static class MainScene
{
    public const string Name = "zandrel";

    [Scene(Name, 1)]
    private static void Build()
    {
        var body = new SceneObject(Main_QX.BodyName);
        _ = new SceneObject(Main_QX.AnatomyName, body);
        _ = new SceneObject(Main_QX.GuiName);
        CameraRig.Build();
        foreach (var part in Parts.All<MainScenePartAttribute>()) body.Add(part.Create<Component>());
    }
}
