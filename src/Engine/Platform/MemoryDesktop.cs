/*
 * Answers the desktop's questions from plain properties and fixed values instead of a window
 * system, and keeps the cursor, caret and addresses it was given so that they can be read back.
 */
namespace Engine.Platform;

/// <summary>The desktop of a run without a display: it only remembers what it was asked.</summary>
public sealed class MemoryDesktop : IDesktop
{
    public string Clipboard { get; set; } = "";
    public string Language { get; set; } = "en";
    public (int Width, int Height)? Resolution => null;
    /// <summary>
    /// Shifting right by 20 bits turns bytes into mebibytes: 8589934592 becomes 8192.
    /// </summary>
    public int MemoryMegabytes => (int)(GC.GetGCMemoryInfo().TotalAvailableMemoryBytes >> 20);
    public bool FillsMonitor { get; set; }
    public CursorShape Cursor { get; private set; }
    public Rect? TextCaret { get; private set; }
    public List<Uri> Opened { get; } = [];
    public string PicturesFolder => Path.Combine(Host.UserFolder, "Pictures");
    public bool OpensFiles { get; set; } = true;

    /// <summary>
    /// The path must be absolute, since the Uri constructor throws on a relative one; while
    /// OpensFiles is false no Uri is made or recorded.
    /// </summary>
    public Task<bool> OpenFile(string path) => Task.FromResult(OpensFiles && Open(new(path)));

    public void RaiseWindow() { }
    public void SetCursor(CursorShape shape) => Cursor = shape;
    public void StartTextInput(Rect caret) => TextCaret = caret;
    public void StopTextInput() => TextCaret = null;

    public bool Open(Uri address)
    {
        Opened.Add(address);
        return true;
    }
}
