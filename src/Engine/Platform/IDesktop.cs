namespace Engine.Platform;

public enum CursorShape { Arrow, Hand, Text, Move }

/// <summary>What the surrounding system does for the program.</summary>
public interface IDesktop
{
    string Clipboard { get; set; }

    /// <summary>The user's language as a tag like "de" or "zh-CN".</summary>
    string Language { get; }

    int MemoryMegabytes { get; }

    /// <summary>Of the main display; null without one.</summary>
    (int Width, int Height)? Resolution { get; }

    /// <summary>The window covers its whole monitor, without a frame.</summary>
    bool FillsMonitor { get; set; }

    /// <summary>Brings the window back and to the front.</summary>
    void RaiseWindow();

    /// <summary>Where the user keeps pictures; it may not exist yet.</summary>
    string PicturesFolder { get; }

    void SetCursor(CursorShape shape);

    /// <summary>Starts or moves text input; an input method shows its candidates beside <paramref name="caret"/> (screen pixels).</summary>
    void StartTextInput(Rect caret);

    void StopTextInput();

    /// <summary>Use <see cref="Host.OpenAddress"/>, which checks the address first.</summary>
    bool Open(Uri address);

    /// <summary>Hands a file that the program has written to the desktop's program for its kind. False when none takes it.</summary>
    Task<bool> OpenFile(string path);
}
