namespace Veltis.Timeline;

/// <summary>The question before isolation ends as a screen that is kept. The box asks it with a popup, so the scene holds none.</summary>
public sealed class IsolateWarningUIScreen : WarningUIScreen
{
    public const string Path = "universal_assets/prefabs/CanvasPrefabs/Shared/Isolate Warning";

    public static IsolateWarningUIScreen? instance { get => field.Alive() ? field : null; private set; }

    public void OkayButtonPressed()
    {
        IsolateStructureManager.DeactivateIsolateMode(resetHistory: true);
        Close();
    }

    /// <summary>The isolate button follows the mode by itself, and so stays lit.</summary>
    public void CancelButtonPressed() => Close();

    public void OutsideSpacePressed() => CancelButtonPressed();

    protected override void Wake()
    {
        instance = this;
        OnBack = CancelButtonPressed;
        Ask("isolatemode", "exitisolatewarning", OutsideSpacePressed);
        Card.AddBottomBarButton("cancel", false, CancelButtonPressed);
        Card.AddBottomBarButton("ok", true, OkayButtonPressed);
    }

    [Template(Path)]
    private static SceneObject Build() => Build<IsolateWarningUIScreen>("Isolate Warning");
}
