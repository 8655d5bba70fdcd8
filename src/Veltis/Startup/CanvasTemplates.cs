namespace Veltis.Startup;

/// <summary>What the canvas of each layout holds, by template path, from the back to the front.</summary>
public static class CanvasTemplates
{
    public const string TabletPath = "universal_assets/prefabs/CanvasPrefabs/iPadCanvas/iPad Canvas";
    public const string PhonePath = "universal_assets/prefabs/CanvasPrefabs/iPhoneCanvas/iPhone Canvas";

    /// <summary>What both layouts have, in front of their own parts.</summary>
    private static readonly string[] Shared =
    [
        InfoBox.Path,
        StageButtons.Path,
        IsolateExitButton.Path,
        AnatomySearchScreen.Path,
        LoadingScreen.Path,
        PopupManager.Path,
        SlidingAlertManager.Path,
    ];

    [Template(TabletPath)]
    private static SceneObject Tablet() => Build("iPad Canvas", []);

    [Template(PhonePath)]
    private static SceneObject Phone() => Build("iPhone Canvas", []);

    private static SceneObject Build(string name, string[] own)
    {
        var canvas = new SceneObject(name).Add<UiCanvas>();
        canvas.Object.Add<ScalingManager>();
        var parent = canvas.AddChild("ParentObject").Stretch();
        canvas.Object.Add(new CanvasInitializer(parent.Object, [.. own, .. Shared]));
        return canvas.Object;
    }
}
