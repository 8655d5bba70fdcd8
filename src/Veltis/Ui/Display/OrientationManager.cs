namespace Veltis.Ui;

public enum ScreenOrientation { Unknown, Portrait, LandscapeLeft }

/// <summary>Rescales the UI and has the screens lay themselves out again whenever the window turns or changes its size.</summary>
[Order(WakeOrder.Scaling), MainScenePart]
public sealed class OrientationManager : Singleton<OrientationManager>
{
    private Vector2 announcedSize;
    private bool awaitsSafeArea;

    public static OrientationManager? Instance => instance;

    public static ScreenOrientation Current => Screen.IsLandscape ? ScreenOrientation.LandscapeLeft : ScreenOrientation.Portrait;

    /// <summary>Raised with true for landscape: once when the canvas is ready, then after every change of size.</summary>
    public Signal<bool> onOrientationChange { get; } = new();

    public ScreenOrientation LastScreenOrientation { get; set; }

    protected override void Begin() => SetCanvasBounds.instance?.onSafeAreaChanged.Add(this, OnSafeAreaChanged);

    protected override void LateStep()
    {
        if (CanvasInitializer.instance is not { initialized: true } || announcedSize == Screen.Size) return;

        announcedSize = Screen.Size;
        Announce();
        awaitsSafeArea = true;
        if (LastScreenOrientation == Current) return;
        LastScreenOrientation = Current;
        Log.Message("ORIENTATION UPDATE!");
    }

    private void OnSafeAreaChanged()
    {
        if (!awaitsSafeArea) return;
        awaitsSafeArea = false;
        Announce();
        Log.Message("INVOKING ORIENTATION CHANGE DUE TO SAFE AREA!");
    }

    private void Announce()
    {
        ScalingManager.UpdateScaling();
        onOrientationChange.Raise(Screen.IsLandscape);
    }
}
