namespace Veltis.Timeline;

/// <summary>What sets one load of a script apart. Everything is off by default.</summary>
public sealed record TimelineOptions
{
    public static TimelineOptions None { get; } = new();

    /// <summary>The script is the present view again, for the other sex.</summary>
    public bool IsGenderSwap { get; init; }

    /// <summary>Coming back from a landmark or muscle view: a lab script does not enter the lab anew.</summary>
    public bool IsReturnFromDetails { get; init; }

    /// <summary>The rig is not turned back before the script is played.</summary>
    public bool KeepsRigRotation { get; init; }

    /// <summary>The script's lab facing gives way to the side that the table lies on now.</summary>
    public bool FollowsLabTable { get; init; }

    /// <summary>Put in place right after the script, for states that its commands can only come close to.</summary>
    public BodyState? ExactState { get; init; }

    /// <summary>Runs one frame later, after the timeline-ready event.</summary>
    public Action? OnCompletion { get; init; }
}
