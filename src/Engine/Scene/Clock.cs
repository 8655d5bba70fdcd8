namespace Engine.Scene;

/// <summary>Program time. It moves only through <see cref="World.Step"/>, never by itself.</summary>
public static class Clock
{
    public const float FrameSeconds = 1f / 60;
    private const float Smoothing = 0.2f;

    /// <summary>Seconds since the start.</summary>
    public static double Time { get; private set; }

    /// <summary>Seconds that the current frame stands for.</summary>
    public static float Delta { get; private set; } = FrameSeconds;

    /// <summary>The frame time with single slow frames evened out.</summary>
    public static float SmoothDelta { get; private set; } = FrameSeconds;

    public static long Frame { get; private set; }

    /// <summary>Whether the time given to the frames is the wall clock's, and not that of a test or a journey.</summary>
    public static bool IsReal { get; internal set; }

    /// <summary>Seconds of a stall that <see cref="Delta"/> leaves out, for what must keep to the wall clock.</summary>
    public static float Skipped { get; internal set; }

    internal static void Advance(float seconds)
    {
        Frame++;
        Time += seconds;
        Delta = seconds;
        SmoothDelta += (seconds - SmoothDelta) * Smoothing;
    }

    internal static void Reset() => (Time, Frame, Delta, SmoothDelta) = (0, 0, FrameSeconds, FrameSeconds);
}
