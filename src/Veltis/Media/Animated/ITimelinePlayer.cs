namespace Veltis.Media;

/// <summary>
/// A mode that <see cref="TimelineControl"/> steers while it is the first such by rank. Its info-box state names the section
/// <see cref="ModeSections.Timeline"/>, and it tells the transport of its progress and of each change of its play state.
/// </summary>
public interface ITimelinePlayer : IMode
{
    bool IsPlaying { get; }

    /// <summary>What analytics is told of a press, before the player is.</summary>
    EventHit PlayPauseHit { get; }

    /// <summary>What analytics is told when a scrub ends.</summary>
    EventHit ScrubHit { get; }

    void TogglePlayState();

    /// <summary>Also comes as the answer to the player's own <see cref="TimelineControl.UpdateSlider"/>.</summary>
    /// <param name="seekTime">From 0 to 1.</param>
    void SeekAnimation(float seekTime);

    float GetNormalizedCurrentTime();
}
