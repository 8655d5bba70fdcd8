namespace Veltis.Startup;

/// <summary>
/// Everything that lives as long as the program: one line a feature. What has a rectangle goes into <see cref="CanvasTemplates"/>.
/// </summary>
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

        body.Add<LocalizationManager>();
        body.Add<UniversalAppMaster>();
        body.Add<OrientationManager>();
        body.Add<SetCanvasBounds>();
        body.Add<FrameRateCapper>();
        body.Add<Main_QX>();
        body.Add<XMLFunctions>();
        body.Add<GenderController>();
        body.Add<VisibilityFunctions>();
        body.Add<SystemAndRegionManager>();
        body.Add<SystemLoader>();
        body.Add<SelectionFunctions>();
        body.Add<BodyHighlightManager>();
        body.Add<GUIFunctions>();
        body.Add<PronunciationManager>();
        body.Add<ARModeController>();
        body.Add<TimelineManagerFunctions>();
        body.Add<HistoryManager>();
        body.Add<ViewLoader>();
        body.Add<guiMenu>();
    }
}
