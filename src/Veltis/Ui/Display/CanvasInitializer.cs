namespace Veltis.Ui;

/// <summary>Fills a canvas with its screens and bars.</summary>
public sealed class CanvasInitializer(SceneObject parent, IReadOnlyList<string> templates) : Singleton<CanvasInitializer>
{
    /// <summary>The rectangle below which everything is placed.</summary>
    public SceneObject parentObject => parent;

    public bool initialized { get; private set; }

    protected override void Begin()
    {
        foreach (string path in templates.Where(path => path != ""))
        {
            if (Templates.Instantiate(path, parent) == null) Log.Error($"{path} was not found!");
        }
        initialized = true;
    }
}
