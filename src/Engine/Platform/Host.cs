namespace Engine.Platform;

/// <summary>The program's surroundings: how it was started, the desktop, the user's folder.</summary>
public static class Host
{
    public static StartOptions Options { get; set; } = new();

    public static IDesktop Desktop { get; set; } = new MemoryDesktop();

    /// <summary>Where preferences and saved work live.</summary>
    public static string UserFolder { get; set; } = Path.GetTempPath();

    /// <summary>A tag like "de" or "zh-CN": the start option, else the desktop's.</summary>
    public static string SystemLanguage => Options.Language ?? Desktop.Language;

    /// <summary>Frames a second, at most.</summary>
    public static int TargetFrameRate { get; set => field = Math.Max(1, value); } = 60;

    /// <summary>The program ends after this frame.</summary>
    public static bool QuitRequested { get; set; }

    /// <summary>Raised with true when the window gets the keyboard, with false when it loses it.</summary>
    public static Signal<bool> FocusChanged { get; } = new();

    /// <summary>Raised with true when the window is minimised or the program ends; with false on return.</summary>
    public static Signal<bool> Paused { get; } = new();

    /// <summary>
    /// Raised when the user has closed the window. A listener with a question to ask takes <see cref="QuitRequested"/> back.
    /// </summary>
    public static Signal Closing { get; } = new();

    public static void Close()
    {
        Quit();
        Closing.Raise();
    }

    public static void Quit() => QuitRequested = true;

    /// <summary>Why the program cannot go on, for the user; null while it can.</summary>
    public static string? Failure { get; set; }

    /// <summary>Ends the program after this frame with a message of the system's own, for when its own cannot be shown.</summary>
    public static void GiveUp(string message)
    {
        Failure ??= message;
        Quit();
    }

    /// <summary>Opens a web page or a mail draft. Addresses come from content, so anything else is refused.</summary>
    public static bool OpenAddress(string? address)
    {
        if (string.IsNullOrWhiteSpace(address)) return false;
        if (Uri.TryCreate(address, UriKind.Absolute, out var uri) && uri.Scheme is "http" or "https" or "mailto") return Desktop.Open(uri);
        Log.Warning($"\"{address}\" is not opened: it is no web or mail address.");
        return false;
    }
}
