namespace Veltis.Body;

/// <summary>The scene of the whole body, both sexes in one tree.</summary>
public static class BodyScene
{
    public const string Name = "full_body";

    [Scene(Name, 3)]
    public static void Build()
    {
        var body = new SceneObject("component");
        Models.Load(Name, body);
        body.Add<WomansFigure>();
        _ = new SceneObject("Animation");
        new SceneObject(ARConfigurationObject.ObjectName).Add(new ARConfigurationObject { isMainBody = true });
        TableObject.Build();
    }
}
