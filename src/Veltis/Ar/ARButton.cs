namespace Veltis.Ar;

/// <summary>
/// The button on the picture that starts augmented reality, and there opens its options. Where that is not available it is never seen.
/// </summary>
public sealed class ARButton : Singleton<ARButton>
{
    /// <summary>The platform's answer about the camera: 0 or 2 while it has none, 1 for yes, anything else for no.</summary>
    public const string CameraPermissionKey = "_cameraAuthorizedStatus";

    public const string Icon = "universal_assets/sprites/popup_sprites/ar_button_white_android";

    private PemrodImageCS card = null!;
    private AnimatedButton button = null!;
    private bool inArMode;

    /// <summary>For what lies on the picture of the room.</summary>
    public UiRect Marks => Object.AsUi();

    public bool isActive() => card.Object.ActiveSelf;

    public bool IsInARMode() => inArMode;

    public bool ShouldBeActive() => ARModeController.IsARModeAvailable() && ARModeController.Required.CurrentViewIsCorrectTypeForAR()
        && !ToolBar.Current.isInFullScreenMode() && !ContentModes.Has(ModeTraits.Annotates);

    public float GetARButtonCurrentRightEdgePosition() => card.Rect.X + card.Rect.Width;

    /// <summary>It stands clear of the bars and the tray, and above the place where alerts come in.</summary>
    public void UpdateFromRotation()
    {
        card.Object.SetActive(ShouldBeActive());
        if (!isActive()) return;
        float left = MathF.Max(ScreenRoom.Taken.Left, SystemsTray.Required.GetSystemTrayRightmostEdgePosition());
        card.At(Align.BottomLeft, left + Space.M, ScreenRoom.Taken.Bottom + (UniversalAppMaster.IsIPhone() ? 2 * Metrics.Touch : Space.M));
    }

    public void ARModeOn()
    {
        Log.Message("ARButton - ARModeOn");
        button.Reflect(inArMode = true);
    }

    public void ARModeOff()
    {
        Log.Message("ARButton - ARModeOff");
        button.Reflect(inArMode = false);
    }

    public void ARButtonPressed()
    {
        ToolBar.Report(inArMode ? "AR Options button" : "AR Mode button");
        if (inArMode) OpenOptions();
        else FinishPressingARButton();
    }

    public void ToggleARMode() => FinishPressingARButton();

    public void FinishPressingARButton() => Switch(nameof(ARButton));

    public void ResyncButtonPressed() => ToolBar.Report("Sync to Host button");

    /// <summary>For a platform that must ask before it uses the camera.</summary>
    public IEnumerator<Wait> WaitToCompleteARButton() => OnceTheCameraIsAllowed(FinishPressingARButton);

    internal static IEnumerator<Wait> OnceTheCameraIsAllowed(Action proceed)
    {
        yield return Wait.Until(() => Preferences.GetInt(CameraPermissionKey) is not (0 or 2));
        if (Preferences.GetInt(CameraPermissionKey) == 1) proceed();
        else PopupManager.Required.OpenARCameraRequiredPopupWindow();
    }

    /// <summary>Notes that are drawn on the old picture would make no sense on the new one.</summary>
    internal static void Switch(string pressed) => ContentModes.WhenNothingIsLost(() =>
    {
        Log.Message(pressed + " - FinishPressingARButton Begin");
        PemrodAnalyticsWrapper.doEventHit("Augmented Reality", ContentModes.Has(ModeTraits.Augmented) ? "AR Mode Off" : "AR Mode On");
        ContentModes.Leave(ModeTraits.Annotates);
        ARModeController.Required.ToggleARMode();
        Log.Message(pressed + " - FinishPressingARButton End");
    });

    protected override void Begin()
    {
        ContentModes.Changed.Add(this, UpdateFromRotation);
        ToolBar.Current.fullScreenChanged.Add(this, _ => UpdateFromRotation());
        ToolBar.Current.hiddenForCapture.Add(this, hidden => Marks.Faded(hidden ? 0 : 1));
        UpdateFromRotation();
    }

    // The tray slides without telling anybody.
    protected override void LateStep()
    {
        if (isActive()) UpdateFromRotation();
    }

    [Template("universal_assets/prefabs/ARStuff/ARButton"), CanvasPart(Order = CanvasOrder.Stage + 1)]
    private static SceneObject Build()
    {
        var self = new SceneObject("AR Button").AsUi().Stretch().Object.Add<ARButton>();
        self.card = self.Marks.AddPanel("Card").Sized(Metrics.Touch).Rounded(Metrics.Radius).Raised(4).Hidden();
        self.button = self.card.AddIconButton(Icon, self.ARButtonPressed).Reflecting();
        self.button.Object.Name = "AR Mode";
        return self.Object;
    }

    private void OpenOptions()
    {
        var mode = ARModeController.Required;
        mode.PauseTimer();
        PopupManager.Required.OpenARSettingsPopupWindow(exit: ToggleARMode, mode.Reposition, closed: mode.ResumeTimer);
    }
}
