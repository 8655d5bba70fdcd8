namespace Veltis.Core;

/// <summary>Chooses the tablet or the phone layout. Also hosts tasks that must outlive whoever starts them.</summary>
[Order(WakeOrder.DeviceClass), MainScenePart]
public sealed class UniversalAppMaster : Singleton<UniversalAppMaster>
{
    public const string Tablet = "IPAD", Phone = "IPHONE";

    private const int LeastTabletPixels = 719;
    private const double LeastTabletInches = 6.9;

    private string activeVersion = Tablet;
    private SceneObject? canvasObject;

    public static bool IsIPad() => !IsIPhone();

    public static bool IsIPhone() => instance?.activeVersion == Phone;

    /// <summary>Such a one has little height to spare.</summary>
    public static bool IsSidewaysPhone() => IsIPhone() && Screen.IsLandscape;

    /// <summary>The device class. It stays for the whole run, however the window is resized.</summary>
    public string getActiveVersion() => activeVersion;

    public SceneObject? GetCanvasObject() => canvasObject;

    public void SetCanvasObject(SceneObject? canvas) => canvasObject = canvas;

    protected override void Wake()
    {
        float diagonal = (Screen.Size / Screen.Dpi).Length();
        long memory = GC.GetGCMemoryInfo().TotalAvailableMemoryBytes >> 20;
        Log.Message(FormattableString.Invariant($"DPIs x: {Screen.Dpi} y {Screen.Dpi}"));
        // OpenGL has no portable way to ask for the graphics memory.
        Log.Message(FormattableString.Invariant($"SCREEN SIZE: {diagonal}, graphics memory: 0, device memory: {memory}"));
        Log.Message($"PIXEL SIZE: {Screen.Height} x {Screen.Width}");

        // A window that had to make room for its frame on a small monitor is no phone for that.
        var (width, height) = (Host.Options.Size == null ? Host.Desktop.Resolution : null) ?? (Screen.Width, Screen.Height);
        bool large = Math.Max(Math.Min(width, height), Math.Min(Screen.Width, Screen.Height)) >= LeastTabletPixels
            && diagonal >= LeastTabletInches;
        activeVersion = Host.Options.Device ?? (large ? Tablet : Phone);
        Preferences.SetInt("deviceType", activeVersion == Tablet ? 0 : 1);
    }
}
