namespace Veltis.Timeline;

/// <summary>A mode that the next start comes back to. Of several that are on, the first by rank is asked.</summary>
public interface IResumedMode : IMode
{
    /// <summary>
    /// Any number that changes when there is something new to remember, such as the stop. It is asked every frame. Camera, selection,
    /// history and presses are watched anyway.
    /// </summary>
    int Place => 0;

    /// <summary>Fills a fresh record, through the hook that fits.</summary>
    void Remember(SaveState state);
}

/// <summary>
/// Marks the <c>static bool Resume(SaveState state)</c> that opens what its mode remembered, through the <see cref="ContentLauncher"/>.
/// The record may be stale or damaged: answer false for what is no longer there, and the program starts at the menu.
/// </summary>
/// <param name="viewType">The record's <see cref="SaveState.viewType"/>.</param>
[AttributeUsage(AttributeTargets.Method, AllowMultiple = true)]
public sealed class ResumeStepAttribute(string viewType) : KeyedPartAttribute(viewType);
