/*
 * Looks at the touches in each step and writes the pen's state and pressure to the preferences for
 * others to read. Apart from that, it keeps one chosen tool out of three, which callers query
 * through the Allow methods. Build makes the row of buttons, Choose brings them in line with the
 * choice and with whether the row is unfolded, and Step decides whether the row shows at all.
 */
namespace Veltis.Annotation;

/// <summary>
/// Notes in the preferences when a pen touches the screen and how hard. It also holds the choice of what a pen's drag is for, which is
/// on screen only where the platform reports a pen as connected.
/// </summary>
[Order(Controls.StepOrder - 1)]
public sealed class PencilManager : Singleton<PencilManager>
{
    public const string ForceKey = "currentForce", ConnectedKey = "_pencilConnected", ForcedKey = "_usePencil";

    private const string Path = "universal_assets/prefabs/CanvasPrefabs/Shared/Pencil Tools";

    private readonly Dictionary<Tool, AnimatedButton> toolButtons = [];
    private AnimatedButton pencilButton = null!;
    private SceneObject panel = null!;
    private Tool chosen;
    private bool isOpen, penIsDown;

    private enum Tool { Rotate, Pan, Zoom }

    /// <summary>
    /// Holds in either orientation, as the longer side is compared first: 2048 by 1536 fails, 2048
    /// by 1962 passes, and so does anything longer than 2048. The preference overrides the size.
    /// </summary>
    public static bool isIpadPro() => (Math.Max(Screen.Size.X, Screen.Size.Y), Math.Min(Screen.Size.X, Screen.Size.Y))
        is ( > 2048, _) or (2048, 750 or 1356 or 1962) || Preferences.GetInt(ForcedKey) == 1;

    public bool AllowPan() => chosen == Tool.Pan;

    public bool AllowZoom() => chosen == Tool.Zoom;

    public bool AllowRotate() => chosen == Tool.Rotate;

    public void PanButton() => Choose(Tool.Pan);

    public void ZoomButton() => Choose(Tool.Zoom);

    public void RotateButton() => Choose(Tool.Rotate);

    public void PencilButton()
    {
        // Must change before RotateButton, which shows or hides the tool buttons by it. Folding
        // and unfolding both return the choice to Rotate.
        pencilButton.Reflect(isOpen = !isOpen);
        RotateButton();
    }

    protected override void Wake() => Preferences.KeepInMemory(Constants.UsingStylusPlayerPref, ForceKey);

    /// <summary>
    /// Also hides the three tool buttons, since the row starts folded.
    /// </summary>
    protected override void Begin() => RotateButton();

    protected override void Step()
    {
        FollowPen();
        // Hiding the panel leaves the chosen tool as it is, so the Allow methods go on answering
        // for it. Without a ShareArea the last condition holds.
        panel.SetActive(Preferences.GetInt(ConnectedKey) == 1 && isIpadPro() && !ContentModes.Has(ModeTraits.Annotates)
            && !ToolBar.Current.isInFullScreenMode() && ShareArea.instance?.IsOpen() != true);
        if (panel.ActiveSelf) panel.AsUi().At(Align.BottomLeft, ScreenRoom.Taken.Left + Space.M, ScreenRoom.Taken.Bottom + Space.M);
    }

    [Template(Path), CanvasPart(Order = CanvasOrder.Stage + 1)]
    private static SceneObject Build()
    {
        var root = new SceneObject("Pencil Tools").AsUi().Stretch();
        var self = root.Object.Add<PencilManager>();
        var row = root.AddPanel("Tools").Row().Hidden()
            .With((PemrodContentSizeFitter fitter) => fitter.Horizontal = fitter.Vertical = FitMode.Preferred);
        (self.panel, self.pencilButton) = (row.Object, row.AddIconButton("pencil", self.PencilButton).Reflecting());
        self.toolButtons[Tool.Pan] = row.AddIconButton("help_move", self.PanButton).Reflecting();
        self.toolButtons[Tool.Zoom] = row.AddIconButton("zoom_in", self.ZoomButton).Reflecting();
        self.toolButtons[Tool.Rotate] = row.AddIconButton("help_turn", self.RotateButton).Reflecting();
        return root.Object;
    }

    private void Choose(Tool tool)
    {
        chosen = tool;
        foreach (var (each, button) in toolButtons)
        {
            button.Object.SetActive(isOpen);
            button.Reflect(each == tool);
        }
    }

    private void FollowPen()
    {
        var pen = Inputs.Touches.FirstOrDefault(touch => touch is { IsPen: true, IsLifted: false });
        // With no pen down this is a default touch. The step after the pen lifts still gets past
        // this check because penIsDown is true, writes 0 once, and later steps return here.
        if (!pen.IsPen && !penIsDown) return;
        penIsDown = pen.IsPen;
        Preferences.SetInt(Constants.UsingStylusPlayerPref, penIsDown ? 1 : 0);
        Preferences.SetFloat(ForceKey, pen.Pressure);
    }
}
