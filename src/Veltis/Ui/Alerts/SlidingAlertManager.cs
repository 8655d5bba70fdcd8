namespace Veltis.Ui;

/// <summary>Shows at most one alert; a new one takes the place of the old at once. Its layer lies above the popups.</summary>
public sealed partial class SlidingAlertManager : Singleton<SlidingAlertManager>
{
    public const string Path = "universal_assets/prefabs/CanvasPrefabs/Shared/SlidingAlertManager";

    public SlidingAlert? currentAlert { get; private set; }

    /// <summary>Raised with a hint that asks the user to move the device about.</summary>
    public static Signal ScanningHinted { get; } = new();

    public void Show(Alert alert)
    {
        DestroyCurrentAlert();
        currentAlert = SlidingAlert.Open(alert, Object.AsUi());
        currentAlert.Left.Add(DestroyCurrentAlert);
    }

    /// <summary>Without a slide.</summary>
    public void DestroyCurrentAlert()
    {
        currentAlert?.Left.Clear();
        currentAlert?.Object.SetActive(false);
        currentAlert?.Object.Destroy();
        currentAlert = null;
    }

    public void DestroyAlert(string alertID)
    {
        if (alertID != "" && currentAlert?.GetAlertID() == alertID) DestroyCurrentAlert();
    }

    /// <summary>Puts the alert in the middle, directly on the bar.</summary>
    public void ARScanningForPlanesRotate()
    {
        currentAlert?.InFromRightBottomCentered(ScreenRoom.Taken.Bottom, ScreenRoom.Taken.Bottom);
        currentAlert?.UpdateFromRotation();
    }

    /// <summary>The action runs when no alert is sliding any more.</summary>
    public void CloseCurrentAlertAndPerformAction(Action action) => StartTask(CloseThen(action));

    protected override void Wake()
    {
        // Its message was put together in the old language.
        LocalizationManager.instance?.languageChangeEvent.Add(this, DestroyCurrentAlert);
        OrientationManager.instance?.onOrientationChange.Add(this, _ => currentAlert?.UpdateFromRotation());
    }

    [Template(Path), CanvasPart(Order = CanvasOrder.Overlays)]
    private static SceneObject Build() =>
        new SceneObject("SlidingAlertManager").AsUi().Stretch().InLayer(UiLayers.Alerts).Object.Add<SlidingAlertManager>().Object;

    private IEnumerator<Wait> CloseThen(Action action)
    {
        currentAlert?.Close();
        yield return Wait.Until(() => currentAlert?.IsAnimating() != true);
        action();
    }
}
