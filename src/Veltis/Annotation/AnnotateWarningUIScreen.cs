namespace Veltis.Annotation;

/// <summary>The question about unsaved notes as a screen that is kept. The bars ask it with a popup, so the scene holds none.</summary>
public sealed class AnnotateWarningUIScreen : WarningUIScreen
{
    public const string Path = "universal_assets/prefabs/CanvasPrefabs/Shared/Annotate Warning";

    public static AnnotateWarningUIScreen? instance { get => field.Alive() ? field : null; private set; }

    public void YesButtonPressed()
    {
        AnnotateMode.Required.SaveNote();
        Close();
    }

    public void NoButtonPressed()
    {
        AnnotateMode.Required.Leave(replay: true);
        Close();
    }

    public void CancelButtonPressed() => Close();

    public void OutsideSpacePressed() => CancelButtonPressed();

    protected override void Wake()
    {
        instance = this;
        OnBack = CancelButtonPressed;
        Ask("annotate", "asksavenotes", OutsideSpacePressed);
        Card.AddBottomBarButton("no", false, NoButtonPressed);
        Card.AddBottomBarButton("yes", true, YesButtonPressed);
        Card.AddUpperRowBottomBarButton("cancel", false, CancelButtonPressed);
    }

    [Template(Path)]
    private static SceneObject Build() => Build<AnnotateWarningUIScreen>("Annotate Warning");
}
