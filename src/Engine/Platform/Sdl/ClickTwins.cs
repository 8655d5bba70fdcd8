namespace Engine.Platform.Sdl;

/// <summary>
/// Under a window manager that looks at each press first, SDL hears of it from the X server twice. It sees that by itself, unless the
/// click is over before the second message comes: touch pads and remote desktops send clicks of a millisecond.
/// </summary>
internal sealed class ClickTwins
{
    /// <summary>No finger lets go and presses again so soon.</summary>
    private const ulong LongestDelay = 5_000_000;

    private int? released;
    private ulong releaseTime;
    private bool isTwin;

    /// <summary>Whether this press or release only repeats the click before it. Each click has one twin at most.</summary>
    public bool Contains(int button, bool down, ulong nanoseconds)
    {
        if (down)
        {
            isTwin = button == released && nanoseconds - releaseTime < LongestDelay;
            return isTwin;
        }
        (released, releaseTime) = (isTwin ? null : button, nanoseconds);
        return isTwin;
    }
}
