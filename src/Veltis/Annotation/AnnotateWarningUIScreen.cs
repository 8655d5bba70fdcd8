/*
 * Asks on a card with three buttons what to do with unsaved notes, and passes yes and no on to
 * AnnotateMode before closing itself.
 */
namespace Veltis.Annotation;

/// <summary>The question about unsaved notes.</summary>
public sealed class AnnotateWarningUIScreen() : LeaveWarningUIScreen<AnnotateWarningUIScreen>("annotate", "asksavenotes")
{
    public const string Path = "universal_assets/prefabs/CanvasPrefabs/Shared/Annotate Warning";

    public void YesButtonPressed()
    {
        // The mode ends only in the callback that follows saving, so it can still be on when this
        // card closes.
        AnnotateMode.Required.SaveNote();
        Close();
    }

    public void NoButtonPressed()
    {
        AnnotateMode.Required.Leave(replay: true);
        Close();
    }

    protected override void Wake()
    {
        base.Wake();
        Card.AddBottomBarButton("no", false, NoButtonPressed);
        Card.AddBottomBarButton("yes", true, YesButtonPressed);
        Card.AddUpperRowBottomBarButton("cancel", false, CancelButtonPressed);
    }

    [Template(Path)]
    private static SceneObject Build() => Build<AnnotateWarningUIScreen>("Annotate Warning");
}
