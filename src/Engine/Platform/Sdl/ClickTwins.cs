namespace Engine.Platform.Sdl;

/// <summary>
/// Under a window manager that looks at each press first, SDL hears of it from the X server twice. It sees that by itself, unless the
/// click is over before the second message comes: touch pads and remote desktops send clicks of a millisecond. However late the twin
/// is, it bears the same time, for which <see cref="XClickTimes"/> cares.
/// </summary>
internal sealed class ClickTwins
{
    private (int Button, ulong Time) lastPress, lastRelease;

    /// <summary>Whether this press or release only repeats the one before it.</summary>
    public bool Contains(int button, bool down, ulong time)
    {
        ref var last = ref down ? ref lastPress : ref lastRelease;
        bool isTwin = last == (button, time);
        last = (button, time);
        return isTwin;
    }
}
