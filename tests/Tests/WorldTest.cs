using Engine.Audio;

// There is one world in a process.
[assembly: CollectionBehavior(DisableTestParallelization = true)]

namespace Tests;

/// <summary>
/// Gives each test an empty world without a window: 1280x800, English, no preferences, a user folder of its own, faults thrown.
/// Make scene objects in the constructor: field initialisers run before the world is emptied.
/// </summary>
public abstract class WorldTest : IDisposable
{
    private readonly string userFolder;
    private string? scratch;

    protected WorldTest()
    {
        World.Reset();
        World.ThrowsFaults = true;
        Host.Options = new();
        Host.Desktop = Desktop;
        Host.UserFolder = userFolder = Directory.CreateTempSubdirectory("veltis-user").FullName;
        (Host.QuitRequested, Host.Failure) = (false, null);
        Screen.Set(1280, 800);
        Preferences.Open(null);
        (SoundPlayer.OpenVoice, Graphics.FixedQuality) = (null, null);
        Log.Clear();
    }

    /// <summary>The checkout that the tests were built in.</summary>
    public static string ProjectRoot { get; } = Path.GetFullPath(Path.Combine(AppContext.BaseDirectory, "../../../.."));

    protected MemoryDesktop Desktop { get; } = new();

    /// <summary>An empty folder that is removed after the test.</summary>
    protected string Scratch => scratch ??= Directory.CreateTempSubdirectory("veltis-test").FullName;

    /// <summary>The warnings and errors logged so far.</summary>
    protected static string[] Complaints => [.. Log.Recent.Where(line => line.Level != LogLevel.Message).Select(line => line.Text)];

    public virtual void Dispose()
    {
        World.Reset();
        Preferences.Open(null);
        Directory.Delete(userFolder, recursive: true);
        if (scratch != null)
        {
            // Resources of a test's own lie there.
            Resources.Open(null);
            Directory.Delete(scratch, recursive: true);
        }
        GC.SuppressFinalize(this);
    }

    protected static void Frames(int count = 1)
    {
        for (int i = 0; i < count; i++) World.Step();
    }

    protected static void Seconds(float seconds) => Frames((int)MathF.Round(seconds / Clock.FrameSeconds));

    protected static void Until(Func<bool> condition, float mostSeconds = 10)
    {
        for (double end = Clock.Time + mostSeconds; !condition(); Frames()) Assert.True(Clock.Time < end, "The condition never held.");
    }

    /// <summary>Steps frames while real time passes, for what comes over the network or from another process.</summary>
    protected static void Await(Func<bool> condition) => Assert.True(SpinWait.SpinUntil(() =>
    {
        Frames();
        return condition();
    }, TimeSpan.FromSeconds(60)));

    /// <summary>
    /// Holds that what stands still allocates nothing. What still arrives from another thread, a picture say, may cost one stretch
    /// of frames something; a frame that allocates by itself costs each.
    /// </summary>
    protected static void AllocatesNothing(Action frames)
    {
        long least = long.MaxValue;
        for (int stretch = 0; stretch < 5 && least > 0; stretch++)
        {
            long before = GC.GetAllocatedBytesForCurrentThread();
            frames();
            least = Math.Min(least, GC.GetAllocatedBytesForCurrentThread() - before);
        }
        Assert.Equal(0, least);
    }

    /// <summary>A point cache in which a mesh has one pose: its own shape.</summary>
    protected static byte[] PoseOf(Mesh mesh) =>
        PointCache.Entry(mesh.Name, [[.. mesh.Vertices.ToArray().Select(point => new Vertex(point.Position, point.Normal))]]);

    /// <summary>Posts the events and steps until the last of them has had its frame.</summary>
    protected static void Send(params InputEvent[] events)
    {
        foreach (var e in events) Inputs.Post(e);
        do Frames();
        while (Inputs.HasBacklog);
    }

    /// <summary>A left click at a screen point (pixels from the bottom left).</summary>
    protected static void Click(Vector2 point) =>
        Send(new MouseMoveEvent(point), new MouseButtonEvent(MouseButton.Left, true), new MouseButtonEvent(MouseButton.Left, false));

    /// <summary>A left click on what shows this text or has this name.</summary>
    protected static void Click(string textOrName) =>
        Click(UiFinder.Find(textOrName)?.Center ?? throw new ArgumentException($"\"{textOrName}\" is not on screen."));

    /// <summary>Presses and moves in so many frames, and keeps the button down.</summary>
    protected static void PressAndMove(Vector2 from, Vector2 to, int steps = 10, MouseButton button = MouseButton.Left)
    {
        Send(new MouseMoveEvent(from), new MouseButtonEvent(button, true));
        for (int step = 1; step <= steps; step++) Send(new MouseMoveEvent(Vector2.Lerp(from, to, (float)step / steps)));
    }

    protected static void Release(MouseButton button = MouseButton.Left) => Send(new MouseButtonEvent(button, false));

    protected static bool Shows(string textOrName) => UiFinder.Find(textOrName) != null;

    protected static void Press(Key key) => Send(new KeyEvent(key, true), new KeyEvent(key, false));
}
