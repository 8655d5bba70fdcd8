/*
 * Brings up SDL's video, one window and one OpenGL 3.3 core context, and takes them down again.
 * The constructor sets hints and context attributes first, because SDL reads them when it starts
 * and when it makes the window. It then creates the window and context, fits the size and reports
 * it to Screen. SdlEvents calls ReportSize again when size or scale changes. Failures on the way
 * become a NoWindowException, which Launcher shows to the user.
 */
using SDL;
using static SDL.SDL3;

namespace Engine.Platform.Sdl;

/// <summary>No window or no OpenGL 3.3 could be had; the message is for the user.</summary>
public sealed class NoWindowException(string message) : Exception(message);

/// <summary>The window and its OpenGL context. Without a display the context draws into memory.</summary>
internal sealed unsafe class SdlWindow : IDisposable
{
    /// <summary>
    /// LeastWidth and LeastHeight bound a window whose size the program chose, LeastWhenSized one
    /// whose size came from the options.
    /// </summary>
    private const int LeastWidth = 900, LeastHeight = 720, LeastWhenSized = 320, RoomForFrame = 40;
    private const SDL_WindowFlags Flags = SDL_WindowFlags.SDL_WINDOW_OPENGL | SDL_WindowFlags.SDL_WINDOW_RESIZABLE
                                          | SDL_WindowFlags.SDL_WINDOW_HIGH_PIXEL_DENSITY;

    private readonly string title;
    private StartOptions options;
    /// <summary>
    /// Outlives the window it was made with: Replace carries it over to the next.
    /// </summary>
    private readonly SDL_GLContextState* context;

    public SdlWindow(string title, StartOptions options, bool offscreen)
    {
        (this.title, this.options) = (title, options);
        StartVideo(title, offscreen);
        Handle = Create(options.Size ?? (offscreen ? (1280, 800) : ComfortableSize()));
        context = SDL_GL_CreateContext(Handle);
        if (context == null)
        {
            // The fault is built before the window goes, so that its text holds the error of the
            // failed context. Nobody can dispose an object whose constructor threw, so the window
            // is destroyed here.
            NoWindowException fault = NoOpenGl();
            SDL_DestroyWindow(Handle);
            throw fault;
        }
        // Present then waits for the display's refresh, where the driver allows it.
        SDL_GL_SetSwapInterval(1);
        if (!offscreen) FitToOptions();
        ReportSize();
    }

    public SDL_Window* Handle { get; private set; }

    /// <summary>Framebuffer pixels for one unit of the window system.</summary>
    public float PixelDensity => Math.Max(SDL_GetWindowPixelDensity(Handle), 0.1f);

    public bool IsMinimized => SDL_GetWindowFlags(Handle).HasFlag(SDL_WindowFlags.SDL_WINDOW_MINIMIZED);

    public static nint GetGlFunction(string name) => SDL_GL_GetProcAddress(name);

    public static void ShowError(string title, string message) =>
        SDL_ShowSimpleMessageBox(SDL_MessageBoxFlags.SDL_MESSAGEBOX_ERROR, title, message, null);

    public void Present() => SDL_GL_SwapWindow(Handle);

    public void ReportSize()
    {
        int width, height;
        SDL_GetWindowSizeInPixels(Handle, &width, &height);
        // A scale of 1.5 gives 144. SDL answers 0 when it fails, which counts as 1, and a dpi from
        // the options overrules both.
        float dpi = options.Dpi ?? Screen.PlainDpi * Math.Max(SDL_GetWindowDisplayScale(Handle), 1);
        Screen.Set(width, height, dpi, options.Insets);
    }

    /// <summary>For a run without a display, whose surface cannot change its size: the context moves to a new one.</summary>
    public void Replace(int width, int height, float? dpi)
    {
        // Without a new dpi the earlier one stays in force.
        options = options with { Dpi = dpi ?? options.Dpi };
        var old = Handle;
        Handle = Create((width, height));
        // The context moves before the old window is destroyed, so textures and buffers live on.
        SDL_GL_MakeCurrent(Handle, context);
        SDL_DestroyWindow(old);
        ReportSize();
    }

    public void SetIcon(Picture icon)
    {
        fixed (byte* pixels = icon.Pixels)
        {
            // The surface borrows the pixels, four bytes each, so it must be destroyed while they
            // are still pinned.
            var surface = SDL_CreateSurfaceFrom(icon.Width, icon.Height, SDL_PixelFormat.SDL_PIXELFORMAT_ABGR8888, (nint)pixels, icon.Width * 4);
            SDL_SetWindowIcon(Handle, surface);
            SDL_DestroySurface(surface);
        }
    }

    public void Dispose()
    {
        // The context goes before its window, and SDL itself last.
        SDL_GL_DestroyContext(context);
        SDL_DestroyWindow(Handle);
        SDL_Quit();
    }

    private static void StartVideo(string title, bool offscreen)
    {
        // The override priority wins over a driver named in the environment.
        if (offscreen) SDL_SetHintWithPriority(SDL_HINT_VIDEO_DRIVER, "offscreen"u8, SDL_HintPriority.SDL_HINT_OVERRIDE);

        // A finger, a pen and a mouse each mean something of their own.
        SDL_SetHint(SDL_HINT_TOUCH_MOUSE_EVENTS, "0"u8);
        SDL_SetHint(SDL_HINT_MOUSE_TOUCH_EVENTS, "0"u8);
        SDL_SetHint(SDL_HINT_PEN_MOUSE_EVENTS, "0"u8);
        SDL_SetHint(SDL_HINT_PEN_TOUCH_EVENTS, "0"u8);
        // Tells SDL that the program draws unfinished text itself, while the system still shows
        // the candidates.
        SDL_SetHint(SDL_HINT_IME_IMPLEMENTED_UI, "composition"u8);
        SDL_SetHint(SDL_HINT_VIDEO_ALLOW_SCREENSAVER, "1"u8);
        SDL_SetHint(SDL_HINT_APP_NAME, title);
        // Must precede SDL_Init, so that requests failing during the start are covered too.
        if (!offscreen) XErrors.Survive();
        if (!SDL_Init(SDL_InitFlags.SDL_INIT_VIDEO)) throw new NoWindowException($"{title} found no display: {SDL_GetError()}");
        // SDL can start with a driver that shows nothing, so its success alone does not prove a
        // display.
        if (!offscreen && SDL_GetCurrentVideoDriver() is "offscreen" or "dummy") throw new NoWindowException($"{title} found no display.");
        XClickTimes.Keep();

        SDL_GL_SetAttribute(SDL_GLAttr.SDL_GL_CONTEXT_MAJOR_VERSION, 3);
        SDL_GL_SetAttribute(SDL_GLAttr.SDL_GL_CONTEXT_MINOR_VERSION, 3);
        SDL_GL_SetAttribute(SDL_GLAttr.SDL_GL_CONTEXT_PROFILE_MASK, (int)SDL_GLProfile.SDL_GL_CONTEXT_PROFILE_CORE);
        SDL_GL_SetAttribute(SDL_GLAttr.SDL_GL_CONTEXT_FLAGS, (int)SDL_GLContextFlag.SDL_GL_CONTEXT_FORWARD_COMPATIBLE_FLAG);
        SDL_GL_SetAttribute(SDL_GLAttr.SDL_GL_ALPHA_SIZE, 0);
        SDL_GL_SetAttribute(SDL_GLAttr.SDL_GL_DEPTH_SIZE, 0);
    }

    private static (int Width, int Height) ComfortableSize()
    {
        SDL_Rect usable;
        if (!SDL_GetDisplayUsableBounds(SDL_GetPrimaryDisplay(), &usable)) return (1280, 800);
        // A usable area of 1920 by 1040 gives 1638 by 910. On 1024 by 600 the upper limits win
        // over the least size: 960 by 560.
        int height = Math.Min(Math.Max(LeastHeight, usable.h * 7 / 8), usable.h - RoomForFrame);
        return (Math.Min(Math.Max(LeastWidth, height * 9 / 5), usable.w * 15 / 16), height);
    }

    private SDL_Window* Create((int Width, int Height) size)
    {
        var window = SDL_CreateWindow(title, size.Width, size.Height, Flags);
        return window != null ? window : throw NoOpenGl();
    }

    private NoWindowException NoOpenGl() =>
        new($"{title} needs OpenGL 3.3. Please install or update the driver of your graphics card.\n\n({SDL_GetError()})");

    private void FitToOptions()
    {
        if (options.Size is not var (width, height))
        {
            var comfortable = ComfortableSize();
            // Capped by the comfortable size, so that a small display is not asked for more than
            // it holds: 900 by 560 in the case of 1024 by 600.
            SDL_SetWindowMinimumSize(Handle, Math.Min(LeastWidth, comfortable.Width), Math.Min(LeastHeight, comfortable.Height));
            return;
        }
        SDL_SetWindowMinimumSize(Handle, LeastWhenSized, LeastWhenSized);
        // The options count framebuffer pixels but SDL window units: 1600 at a density of 2 asks
        // for 800. The density is known only once the window exists, hence the second sizing.
        SDL_SetWindowSize(Handle, (int)(width / PixelDensity), (int)(height / PixelDensity));
        // Window systems may resize later, so this waits for it; ReportSize reads the size next.
        SDL_SyncWindow(Handle);
    }
}
