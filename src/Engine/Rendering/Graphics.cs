namespace Engine.Rendering;

/// <summary>The renderer as the window sees it.</summary>
public static class Graphics
{
    public static void Start(Func<string, nint> getProcAddress) { }

    /// <summary>Draws into the window's framebuffer. False when nothing changed and nothing was drawn, unless forced.</summary>
    public static bool DrawFrame(bool force = false) => true;

    /// <summary>The frame as it stands now, at its best quality.</summary>
    public static Picture Capture() => new(Screen.Width, Screen.Height);

    public static void Stop() { }
}
