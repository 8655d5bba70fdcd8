/*
 * Carries out the engine's desktop requests through SDL, on the window that SdlWindow owns. The
 * handle is read from there at each call, so a replaced window is followed. Text input converts
 * from the engine's pixels, with y upwards, to SDL's window units, with y downwards. Files go
 * through the system's shell on a worker thread, because waiting for the opener's verdict can take
 * seconds.
 */
using System.ComponentModel;
using System.Diagnostics;
using System.Globalization;
using SDL;
using static SDL.SDL3;

namespace Engine.Platform.Sdl;

internal sealed unsafe class SdlDesktop(SdlWindow window) : IDesktop
{
    // An opener that still runs after this has become the program itself.
    private static readonly TimeSpan OpenerPatience = TimeSpan.FromSeconds(3);

    /// <summary>
    /// Filled on first use of a shape and kept, so switching back and forth makes no new system
    /// cursors.
    /// </summary>
    private readonly Dictionary<CursorShape, nint> cursors = [];
    /// <summary>
    /// Starts as Arrow, the enum's zero value, so asking for Arrow first does nothing and leaves
    /// the system's default.
    /// </summary>
    private CursorShape cursor;

    public string Clipboard
    {
        get => SDL_GetClipboardText() ?? "";
        set => SDL_SetClipboardText(value);
    }

    public string Language { get; } = CultureInfo.CurrentUICulture.Name;

    public int MemoryMegabytes => SDL_GetSystemRAM();

    public (int Width, int Height)? Resolution =>
        SDL_GetDesktopDisplayMode(SDL_GetPrimaryDisplay()) is var mode && mode != null ? (mode->w, mode->h) : null;

    public bool FillsMonitor
    {
        get => SDL_GetWindowFlags(window.Handle).HasFlag(SDL_WindowFlags.SDL_WINDOW_FULLSCREEN);
        set => SDL_SetWindowFullscreen(window.Handle, value);
    }

    public void RaiseWindow()
    {
        // Raising changes only the stacking and focus, so a minimized window must be restored
        // first.
        if (window.IsMinimized) SDL_RestoreWindow(window.Handle);
        SDL_RaiseWindow(window.Handle);
    }

    public string PicturesFolder =>
        Environment.GetFolderPath(Environment.SpecialFolder.MyPictures, Environment.SpecialFolderOption.DoNotVerify);

    public void SetCursor(CursorShape shape)
    {
        if (shape == cursor) return;
        cursor = shape;
        if (!cursors.TryGetValue(shape, out nint made)) cursors[shape] = made = (nint)SDL_CreateSystemCursor(SystemCursor(shape));
        SDL_SetCursor((SDL_Cursor*)made);
    }

    public void StartTextInput(Rect caret)
    {
        // The caret's top edge is its Max.Y. With a screen height of 1600 and a density of 2, a
        // top at 1000 becomes (1600 - 1000) / 2 = 300.
        var corner = Screen.FlipY(new(caret.X, caret.Max.Y)) / window.PixelDensity;
        var size = caret.Size / window.PixelDensity;
        // A thin caret would be cut to a width of 0 by the cast, hence at least 1.
        var area = new SDL_Rect { x = (int)corner.X, y = (int)corner.Y, w = Math.Max(1, (int)size.X), h = (int)size.Y };
        SDL_SetTextInputArea(window.Handle, &area, 0);
        // While input is active, setting the area above is enough to move it.
        if (!SDL_TextInputActive(window.Handle)) SDL_StartTextInput(window.Handle);
    }

    public void StopTextInput() => SDL_StopTextInput(window.Handle);

    public bool Open(Uri address)
    {
        if (SDL_OpenURL(address.AbsoluteUri)) return true;
        Log.Warning($"The address could not be opened: {SDL_GetError()}");
        return false;
    }

    // SDL reports success as soon as the desktop's opener has started, also when that then finds no program.
    public Task<bool> OpenFile(string path) => Task.Run(() =>
    {
        try
        {
            using var opener = Process.Start(new ProcessStartInfo(path) { UseShellExecute = true });
            // Null means that no new process was started, as when a running program took the file;
            // that counts as opened. An opener that ends in time is judged by its exit code.
            return opener == null || !opener.WaitForExit(OpenerPatience) || opener.ExitCode == 0;
        }
        catch (Win32Exception)
        {
            return false;
        }
    });

    private static SDL_SystemCursor SystemCursor(CursorShape shape) => shape switch
    {
        CursorShape.Hand => SDL_SystemCursor.SDL_SYSTEM_CURSOR_POINTER,
        CursorShape.Text => SDL_SystemCursor.SDL_SYSTEM_CURSOR_TEXT,
        CursorShape.Move => SDL_SystemCursor.SDL_SYSTEM_CURSOR_MOVE,
        _ => SDL_SystemCursor.SDL_SYSTEM_CURSOR_DEFAULT,
    };
}
