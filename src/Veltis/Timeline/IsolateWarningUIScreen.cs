namespace Veltis.Timeline;

/// <summary>The question before isolation ends. The isolate button follows the mode by itself, and so stays lit on Cancel.</summary>
public sealed class IsolateWarningUIScreen() : LeaveWarningUIScreen<IsolateWarningUIScreen>("isolatemode", "exitisolatewarning")
{
    public const string Path = "universal_assets/prefabs/CanvasPrefabs/Shared/Isolate Warning";

    public void OkayButtonPressed()
    {
        IsolateStructureManager.DeactivateIsolateMode(resetHistory: true);
        Close();
    }

    protected override void Wake()
    {
        base.Wake();
        Card.AddBottomBarButton("cancel", false, CancelButtonPressed);
        Card.AddBottomBarButton("ok", true, OkayButtonPressed);
    }

    [Template(Path)]
    private static SceneObject Build() => Build<IsolateWarningUIScreen>("Isolate Warning");
}
