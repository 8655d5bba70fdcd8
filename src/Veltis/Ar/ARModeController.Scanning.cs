/*
 * Each tracked frame runs Scan until the runtime reports a surface, which ends the search and
 * turns on positioning mode with the body hidden. A tap on a found plane then places the body,
 * shows it again and lays out the arrows. Two flags steer this: noPlanesFoundYet keeps the search
 * going, and repositionModeOn, set only in SetRepositioning, lets a tap place the body. AddVisuals
 * has to run first, since the other steps use the focus square and point cloud it creates.
 */
namespace Veltis.Ar;

// Looking for a surface, and letting the user choose the place on it.
public sealed partial class ARModeController
{
    /// <summary>Seconds without a surface until the user gets advice, and from then until they get it again.</summary>
    private const float timeLimit = 10, warningTimeLimit = 15;

    private bool repositionModeOn, noPlanesFoundYet = true, bodyHasBeenPlaced, ignoreTimer;
    /// <summary>
    /// Counts down only while no surface is found, the timer is not paused and the advice window is
    /// closed: 10 s to the first advice, then 15 s to each repeat.
    /// </summary>
    private float secondsToAdvice;
    private PemrodPointcloudVisualizer pointCloud = null!;

    public PemrodARFocusSquare arFocusSquare { get; private set; } = null!;

    private static SlidingAlertManager Alerts => SlidingAlertManager.Required;

    public bool IsRepositionModeOn() => repositionModeOn;

    public bool HasBodyBeenPlaced() => bodyHasBeenPlaced;

    /// <summary>
    /// Also true after a lab activity has opened or the mode has been turned off, because both call
    /// StopScanning.
    /// </summary>
    public bool HasDetectedPlanes() => !noPlanesFoundYet;

    public void PauseTimer() => ignoreTimer = true;

    public void ResumeTimer() => ignoreTimer = false;

    public void ShowScanningParticles() => pointCloud.Enabled = true;

    public void HideScanningParticles() => pointCloud.Enabled = false;

    public void FoundPlaneCheck()
    {
        Log.Message("FoundPlaneCheck 1");
        if (!noPlanesFoundYet) return;
        Log.Message("FoundPlaneCheck 2");
        StopScanning();
        ActivatePositioningMode();
    }

    public void ActivatePositioningMode()
    {
        if (!arModeOn) return;
        // The flag is read when the action runs, so one that runs after the mode has ended shows
        // no alert.
        Alerts.CloseCurrentAlertAndPerformAction(() =>
        {
            if (repositionModeOn) Alerts.ARFirstPlaneFound();
        });
        MakeBodyInvisible();
        SetRepositioning(true);
        Log.Message("ActivatePositioningMode - repositionModeOn: " + repositionModeOn);
    }

    /// <param name="fromLabActivity">That shows the body itself, when it lets it grow.</param>
    public void DeactivatePositioningMode(bool fromLabActivity)
    {
        Log.Message("DeactivatePositioningMode");
        if (!fromLabActivity) MakeBodyVisible();
        SetRepositioning(false);
    }

    public void OnRepositionModeChanged(bool newValue)
    {
        SetRepositioning(newValue);
        Log.Message("OnRepositionModeChanged - repositionModeOn: " + newValue);
        if (!newValue) Alerts.currentAlert?.Close();
    }

    /// <summary>What the reposition buttons do, once there is something to move.</summary>
    public void Reposition()
    {
        if (!arModeOn || repositionModeOn || !bodyHasBeenPlaced) return;
        PemrodAnalyticsWrapper.doEventHit("Augmented Reality", "Reposition");
        ShowScanningParticles();
        ActivatePositioningMode();
    }

    private void AddVisuals(SceneObject room)
    {
        arFocusSquare = ARShapes.AddTo(room, "Focus Square").Add(new PemrodARFocusSquare(this));
        pointCloud = ARShapes.AddTo(room, "Point Cloud").Add(new PemrodPointcloudVisualizer(Runtime));
        ARShapes.AddTo(room, "Planes").Add(new PemrodTrackedPlaneVisualizer(this));
        dropShadow = Templates.Instantiate(ARShapes.DropShadowPath, room)!;
        // Stands outside the room, so destroying the room does not remove it; TurnARModeOff
        // destroys it separately.
        new SceneObject("Skin Outline").Add<SkinOutlineController>();
    }

    private void StartScanning()
    {
        (secondsToAdvice, ignoreTimer) = (timeLimit, false);
        arFocusSquare.ActivateScanning(true);
        arFocusSquare.ActivateFocusSquare(true);
        Alerts.ARScanningForPlanes();
    }

    private void StopScanning()
    {
        noPlanesFoundYet = false;
        ARScanningImage.instance?.Object.Parent!.DestroyNow();
        PopupManager.Required.CloseWindow(PopupID.ARPlaneDetection, forceClose: false);
    }

    private void Scan()
    {
        if (!noPlanesFoundYet) return;
        if (Runtime.Surfaces.Count > 0) FoundPlaneCheck();
        else if (!ignoreTimer && !PopupManager.Required.IsOpen(PopupID.ARPlaneDetection)) secondsToAdvice -= Clock.Delta;
        // After a surface is found the count is still above zero, so this also keeps the advice
        // from opening then.
        if (secondsToAdvice > 0) return;
        secondsToAdvice = warningTimeLimit;
        PopupManager.Required.OpenARPlaneDetectionPopupWindow();
    }

    private void SetRepositioning(bool isOn)
    {
        SelectionFunctions.Required.IgnoresTaps = repositionModeOn = isOn;
        arFocusSquare.ActivateScanning(isOn);
        arFocusSquare.ActivateFocusSquare(isOn);
        if (!isOn) HideScanningParticles();
        // Has to follow the change of repositionModeOn, from which the arrows' layer is chosen.
        UpdateArrowLayers();
    }

    private void PlaceAtFocus(Vector2 tap)
    {
        if (!repositionModeOn || arPaused || UIDetection.InputOverUI || !arFocusSquare.IsTargetingFoundPlane()) return;
        // Comes before the body is shown, because showing it recomputes the placement, which keeps
        // this point only once it is set. PlaceArrows measures from the same point.
        MoveBodyToNewBottomPosition(arFocusSquare.GetFocusSquarePosition());
        bodyHasBeenPlaced = true;
        DeactivatePositioningMode(fromLabActivity: false);
        Alerts.currentAlert?.Close();
        PlaceArrows();
    }
}
