namespace Engine.Rendering;

/// <summary>Draws the frame: the cameras, then the canvas. Until it is started, all of rendering is plain data.</summary>
public static class Graphics
{
    private static readonly FrameMark Mark = new();

    private static GlDevice? device;
    private static FrameDrawer? drawer;

    public static bool IsRunning => device is not null;

    public static GlDevice Device => device ?? throw new InvalidOperationException("Graphics has not been started.");

    /// <summary>Draws every picture in this quality, in place of a quick one while it moves and a fine one at rest.</summary>
    public static DrawQuality? FixedQuality { get; set; }

    /// <summary>How often cameras have drawn their view since the start.</summary>
    public static int ViewsDrawn { get; internal set; }

    /// <summary>How many frames have been drawn into the window since the start.</summary>
    public static int FramesDrawn { get; internal set; }

    internal static FrameDrawer Drawer => drawer ?? throw new InvalidOperationException("Graphics has not been started.");

    /// <summary>Takes over the GL context that is current on this thread.</summary>
    public static void Start(Func<string, nint> getProcAddress)
    {
        Stop();
        device = new GlDevice(getProcAddress);
        drawer = new FrameDrawer(device, [new CanvasPass()]);
    }

    /// <summary>Draws into the window. False, unless forced, when it already shows this very frame and nothing was drawn.</summary>
    public static bool DrawFrame(bool force = false) => drawer?.DrawFrame(Screen.Width, Screen.Height, force) ?? false;

    /// <summary>The frame as it looks once it has come to rest.</summary>
    public static Picture Capture() => Drawer.Capture(Screen.Width, Screen.Height);

    /// <summary>Stays the same for as long as <see cref="Capture"/> would draw the same.</summary>
    public static string MarkOfFrame() => Mark.Take();

    public static void Stop()
    {
        drawer?.Dispose();
        device?.Dispose();
        (drawer, device) = (null, null);
    }
}
