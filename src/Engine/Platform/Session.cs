using System.Diagnostics;
using Engine.Audio;
using Engine.Platform.Sdl;

namespace Engine.Platform;

/// <summary>One run of a program: the window, the renderer, the preferences, and the loop that joins them to the world.</summary>
public sealed class Session : IDisposable
{
    public const string PreferencesFile = "preferences.json";

    // After a stall the program goes on where it was, and does not leap.
    private const float LongestFrame = 0.1f;

    private readonly SdlWindow window;
    private readonly SdlEvents events;
    private readonly Action draw;
    private readonly Tidying tidying = new();
    private bool exposed = true, drawn;

    /// <param name="offscreen">Draws into memory and touches neither clipboard, browser nor sound device.</param>
    /// <exception cref="NoWindowException">There is no display or no OpenGL 3.3.</exception>
    public Session(string name, StartOptions options, bool offscreen = false)
    {
        Host.Options = options;
        Host.UserFolder = UserFolderFor(name, options);
        Preferences.Open(Path.Combine(Host.UserFolder, PreferencesFile));
        window = new SdlWindow(name, options, offscreen);
        events = new SdlEvents(window);
        draw = () => drawn = Host.Failure == null && Graphics.DrawFrame(force: exposed);
        Host.Desktop = offscreen ? new MemoryDesktop() : new SdlDesktop(window);
        SoundPlayer.OpenVoice = offscreen ? null : SdlVoice.Open;
        Graphics.Start(SdlWindow.GetGlFunction);
    }

    /// <summary>The system's place for application data, unless a start option names another.</summary>
    public static string UserFolderFor(string name, StartOptions options) => Path.GetFullPath(options.DataFolder ?? Path.Combine(
        Environment.GetFolderPath(Environment.SpecialFolder.LocalApplicationData, Environment.SpecialFolderOption.DoNotVerify), name));

    public void SetIcon(Picture icon) => window.SetIcon(icon);

    /// <summary>Gives an offscreen session another size.</summary>
    public void Resize(int width, int height, float? dpi = null) => window.Replace(width, height, dpi);

    /// <summary>Real time, at most <see cref="Host.TargetFrameRate"/> frames a second, until the program is asked to quit.</summary>
    public void Run(Action? afterFrame = null)
    {
        var watch = Stopwatch.StartNew();
        double last = -Clock.FrameSeconds, due = 0;
        Clock.IsReal = true;
        while (!Host.QuitRequested)
        {
            double now = watch.Elapsed.TotalSeconds;
            Clock.Skipped = Math.Max(0, (float)(now - last) - LongestFrame);
            Frame(Math.Min((float)(now - last), LongestFrame));
            afterFrame?.Invoke();
            last = now;

            // Counted from when the frame was due, so that oversleeping does not add up.
            due = Math.Max(due + 1.0 / Host.TargetFrameRate, now);
            double rest = due - watch.Elapsed.TotalSeconds;
            if (rest > 0) Thread.Sleep(TimeSpan.FromSeconds(rest));
        }
        (Clock.IsReal, Clock.Skipped) = (false, 0);
    }

    public void Frame(float seconds = Clock.FrameSeconds, bool drawing = true)
    {
        World.Guard(this, static session => session.exposed |= session.events.Pump());
        drawn = false;
        World.Step(seconds, drawing && !window.IsMinimized ? draw : null);
        if (drawn)
        {
            window.Present();
            exposed = false;
        }
        if (drawing) tidying.AfterFrame(seconds, drawn);
        Preferences.WriteBehind();
    }

    public void Dispose()
    {
        try
        {
            Host.Paused.Raise(true);
            World.Reset();
        }
        finally
        {
            Preferences.Flush();
            Graphics.Stop();
            window.Dispose();
        }
    }
}
