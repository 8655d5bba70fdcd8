namespace Veltis.Timeline;

/// <summary>What an action of a timeline script does.</summary>
public enum TimelineCommand
{
    /// <summary>A word this version does not know. It is kept in the text and does nothing.</summary>
    Unknown,
    CameraMove,
    EnableRender,
    DisableRender,
    Transparent,
    Solid,
    Select,
    Deselect,
    Rotate,
    ArConfig,
    LimitCamera,
    EnableControls,
    EnableForShowAll,

    /// <summary>
    /// Showing and fading in this keyframe reach what they name and none of its companions. The capture
    /// writes it only while a set that usually goes together, such as the front of the heart, is split.
    /// </summary>
    Exact,
}

/// <summary>How the commands are spelt, and what they do to a structure.</summary>
public static class TimelineCommands
{
    private static readonly (TimelineCommand Command, string Word, string? Code)[] Spellings =
    [
        (TimelineCommand.CameraMove, "cameraMove", "c"),
        (TimelineCommand.EnableRender, "enableRender", "e"),
        (TimelineCommand.DisableRender, "disableRender", null),
        (TimelineCommand.Transparent, "transparent", "t"),
        (TimelineCommand.Solid, "solid", null),
        (TimelineCommand.Select, "select", "s"),
        (TimelineCommand.Deselect, "deselect", null),
        (TimelineCommand.Rotate, "rotate", "r"),
        (TimelineCommand.ArConfig, "arconfig", "a"),
        (TimelineCommand.LimitCamera, "limitcamera", "l"),
        (TimelineCommand.EnableControls, "enableControls", null),
        (TimelineCommand.EnableForShowAll, "enableForShowAll", null),
        (TimelineCommand.Exact, "exact", null),
    ];

    public static TimelineCommand Read(string text) =>
        Array.Find(Spellings, spelling => spelling.Word == text || spelling.Code == text).Command;

    public static string Word(this TimelineCommand command) => Spellings.First(spelling => spelling.Command == command).Word;

    /// <summary>The one-letter form, for the commands that have one.</summary>
    public static string? ShortCode(this TimelineCommand command) =>
        Array.Find(Spellings, spelling => spelling.Command == command).Code;

    /// <summary>Whether the command's argument names a structure or another scene object.</summary>
    public static bool NamesObject(this TimelineCommand command) => command.Look() is not null || command.Selects() is not null;

    /// <summary>The look that the command gives its structure; null when it leaves that alone.</summary>
    public static BodyAppearanceAlphaState? Look(this TimelineCommand command) => command switch
    {
        TimelineCommand.EnableRender or TimelineCommand.EnableForShowAll or TimelineCommand.Solid or TimelineCommand.Deselect
            => BodyAppearanceAlphaState.Shown,
        TimelineCommand.Transparent => BodyAppearanceAlphaState.Faded,
        TimelineCommand.DisableRender => BodyAppearanceAlphaState.Hidden,
        _ => null,
    };

    /// <summary>True when the command selects its structure, false when it deselects it, null when it does neither.</summary>
    public static bool? Selects(this TimelineCommand command) => command switch
    {
        TimelineCommand.Select => true,
        TimelineCommand.Deselect or TimelineCommand.Solid or TimelineCommand.DisableRender => false,
        _ => null,
    };
}
