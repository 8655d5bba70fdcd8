/*
 * Translates the heartbeat settings of a tour stop's block into fields of its entry, and into
 * hidden groups for a still picture. Beating and AsSwitched both read the "with" line, so the
 * player and the photograph agree on what is switched off. A value outside its rules throws a
 * fault on its own line.
 */
namespace Authoring.Heart;

/// <summary>What a tour stop in the beating heart says besides its view.</summary>
public static class BeatingStop
{
    public const string ContentType = "beatingHeartTourStop";

    public static readonly string[] Settings = ["bpm", "dial", "with", "frames", "asks"];

    /// <summary>
    /// MiddleBeat relies on there being a beat before and after the one it plays.
    /// </summary>
    private const int Beats = 3, FastestBpm = 400;

    private static readonly Dictionary<string, string> Switches = new()
    {
        ["blood"] = "blood",
        ["arrows"] = "bloodArrows",
        ["conduction"] = "conduction",
        ["sounds"] = "heartSounds",
        ["ecg"] = "ekg",
    };

    /// <summary>
    /// Sounds and ecg have no group here, so switching them off hides nothing in a photograph. A
    /// stop with only blood on hides the other two groups.
    /// </summary>
    private static readonly Dictionary<string, string> GroupOfSwitch = new()
    {
        ["blood"] = "Blood",
        ["arrows"] = "Direction of flow",
        ["conduction"] = "Conduction system",
    };

    /// <summary>The stop for a photograph, which is taken without the player that hides what is switched off.</summary>
    public static Block AsSwitched(this Block block) => GroupOfSwitch.Keys.Except(block.Line("with")?.Items() ?? [])
        .Aggregate(block, (still, off) => still.Adding("hide", GroupOfSwitch[off]));

    public static Entry Beating(this Entry stop, Block block)
    {
        // Without a "with" line the list is empty, so the check below passes and every switch is
        // written as false.
        string[] on = block.Line("with")?.Items() ?? [];
        if (on.Except(Switches.Keys).Any())
            throw block.Line("with")!.Fault($"may list {string.Join(", ", Switches.Keys)}");
        foreach ((string word, string field) in Switches)
            stop.With(field, on.Contains(word));

        // A part of a beat is played in the middle one, where the ECG has its letters.
        (int start, int end) = block.Line("frames") is { } frames ? MiddleBeat(frames) : (0, Beats * Heartbeat.Frames);
        // A missing bpm or dial is still passed on, as Json.None or null.
        return stop.With("animationStart", start).With("animationEnd", end)
            .With("bpm", block.Line("bpm") is { } bpm ? Rate(bpm) : Json.None)
            .With("bpmDialRange", block.Line("dial") is { } dial ? string.Join('|', dial.Items()) : null)
            .With("healthDataType", block.Choice("asks", "none", "heart_rate", "resting_heart_rate", "workout_heart_rate"));
    }

    private static int Rate(BlockLine line) => int.TryParse(line.Value, out int bpm) && bpm is > 0 and <= FastestBpm
        ? bpm
        : throw line.Fault($"must be a whole number from 1 to {FastestBpm}");

    /// <summary>
    /// Shifts both frames by one beat: 24-51 becomes Frames + 24 to Frames + 51. The last may run
    /// on into the following beat, up to 2 * Frames, which ends exactly where the three beats do.
    /// </summary>
    private static (int, int) MiddleBeat(BlockLine line) =>
        line.Items('-') is [string first, string last] && int.TryParse(first, out int from) && int.TryParse(last, out int to)
            && from < to && to <= 2 * Heartbeat.Frames
            ? (Heartbeat.Frames + from, Heartbeat.Frames + to)
            : throw line.Fault("must be two frames of phases.tsv, such as 24-51");
}
