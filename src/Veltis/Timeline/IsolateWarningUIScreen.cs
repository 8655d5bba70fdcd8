namespace Veltis.Timeline;

/// <summary>The question before isolation ends as a screen that is kept. The box asks it with a popup, so the scene holds none.</summary>
public sealed class IsolateWarningUIScreen : WarningUIScreen
{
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
        Card.SetBackground("popup_fade_bg", OutsideSpacePressed);
        Card.SetTitleText("isolatemode");
        Card.AddTextElement("exitisolatewarning");
        Card.AddBottomBarButton("cancel", false, CancelButtonPressed);
        Card.AddBottomBarButton("ok", true, OkayButtonPressed);
    }
}
