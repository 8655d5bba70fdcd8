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
}

/// <summary>How the commands are spelt in a script.</summary>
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
    ];

    public static TimelineCommand Read(string text) =>
        Array.Find(Spellings, spelling => spelling.Word == text || spelling.Code == text).Command;

    public static string Word(this TimelineCommand command) => Spellings.First(spelling => spelling.Command == command).Word;

    /// <summary>The one-letter form, for the commands that have one.</summary>
    public static string? ShortCode(this TimelineCommand command) =>
        Array.Find(Spellings, spelling => spelling.Command == command).Code;

    /// <summary>Whether the command's argument names a structure or another scene object.</summary>
    public static bool NamesObject(this TimelineCommand command) =>
        command is TimelineCommand.EnableRender or TimelineCommand.DisableRender or TimelineCommand.Transparent
            or TimelineCommand.Solid or TimelineCommand.Select or TimelineCommand.Deselect or TimelineCommand.EnableForShowAll;
}
