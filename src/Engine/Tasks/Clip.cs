namespace Engine.Tasks;

public enum ClipWrap { Once, Loop, PingPong }

/// <summary>
/// Curves bound to setters, played together for as long as the longest lasts. A clip whose host becomes inactive jumps to its
/// end, so that nothing hidden stays half changed and nobody waits for it in vain; it dies silently with a destroyed host.
/// </summary>
public sealed class Clip(Component host)
{
    private const float Tolerance = 1e-5f;
    private static readonly List<Clip> listed = [];

    private readonly List<(Curve Curve, Action<float> Set)> tracks = [];
    private Action? onEnd;
    private bool playing, isListed;
    private int run;

    public ClipWrap Wrap { get; set; }

    /// <summary>True directly after <see cref="Play"/>, false once the end values are written.</summary>
    public bool IsPlaying => playing && host.Alive();

    public float Time { get; private set; }
    public float Length { get; private set; }

    /// <summary>Stops where it stands and forgets all curves.</summary>
    public Clip Clear()
    {
        Stop();
        tracks.Clear();
        Length = 0;
        return this;
    }

    public Clip Add(Curve curve, Action<float> set)
    {
        tracks.Add((curve, set));
        Length = Math.Max(Length, curve.EndTime);
        return this;
    }

    public Clip Add(float from, float to, float seconds, Action<float> set) => Add(new Curve(from, to, seconds), set);

    public Clip Add(Vector2 from, Vector2 to, float seconds, Action<Vector2> set) =>
        Add(0, 1, seconds, u => set(u >= 1 ? to : Vector2.Lerp(from, to, u)));

    public Clip Add(Vector3 from, Vector3 to, float seconds, Action<Vector3> set) =>
        Add(0, 1, seconds, u => set(u >= 1 ? to : Vector3.Lerp(from, to, u)));

    public Clip Add(Color from, Color to, float seconds, Action<Color> set) =>
        Add(0, 1, seconds, u => set(u >= 1 ? to : Color.Lerp(from, to, u)));

    /// <summary>Plays from the start. <paramref name="whenEnded"/> is not called for a run that is stopped or replaced.</summary>
    public Clip Play(Action? whenEnded = null)
    {
        Stop();
        (playing, Time, onEnd) = (true, 0, whenEnded);
        if (!isListed) listed.Add(this);
        isListed = true;
        return this;
    }

    /// <summary>Stops where it stands.</summary>
    public void Stop()
    {
        (playing, onEnd) = (false, null);
        run++;
    }

    /// <summary>Writes the end values now, and calls the end callback of a running play.</summary>
    public void Finish()
    {
        var ended = onEnd;
        Stop();
        Time = Length;
        Write(Length);
        ended?.Invoke();
    }

    internal static void AdvanceAll()
    {
        for (int i = 0, count = listed.Count; i < count; i++)
        {
            if (listed[i].IsPlaying) World.Guard(listed[i], static clip => clip.Advance());
        }
        listed.RemoveAll(static clip => !(clip.isListed = clip.IsPlaying));
    }

    private void Advance()
    {
        Time += Clock.Delta;
        bool over = Length <= 0 || (Wrap == ClipWrap.Once && Time + Tolerance >= Length);
        if (over || !host.Object.ActiveInHierarchy) Finish();
        else Write(Wrap == ClipWrap.PingPong ? Length - Math.Abs(Time % (2 * Length) - Length) : Time % Length);
    }

    private void Write(float time)
    {
        // A setter may rebuild this very clip.
        for (int i = 0, thisRun = run; i < tracks.Count && run == thisRun; i++) tracks[i].Set(tracks[i].Curve.At(time));
    }
}
