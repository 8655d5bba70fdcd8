namespace Veltis.Timeline;

/// <summary>One "{start|duration|command|arguments…}" of a script. It remembers its spelling, so it is written as it was read.</summary>
public sealed class TimelineAction
{
    private const int DurationField = 1;
    private const int CommandField = 2;
    private const int FirstArgument = 3;

    private readonly string[] fields;
    private readonly float[] values;

    private TimelineAction(string[] fields)
    {
        this.fields = fields;
        Command = TimelineCommands.Read(fields[CommandField]);
        StartTime = Number(0);
        Duration = Command == TimelineCommand.CameraMove ? Number(DurationField) : 0;
        Reference = Command.NamesObject() ? Field(FirstArgument) : null;
        values = [.. Enumerable.Range(FirstArgument, ValueCount()).Select(Number)];
    }

    public TimelineCommand Command { get; }

    public float StartTime { get; }

    /// <summary>Seconds that a camera move takes; 0 for every other command.</summary>
    public float Duration { get; }

    /// <summary>"~" and a structure id, or the name of a scene object; null for commands that name nothing.</summary>
    public string? Reference { get; }

    /// <summary>Everything after the first "~" of the reference; null when it has none.</summary>
    public string? StructureId => Reference?.IndexOf('~') is int tilde and >= 0 ? Reference[(tilde + 1)..] : null;

    /// <summary>The arguments of the commands that take numbers.</summary>
    public IReadOnlyList<float> Values => values;

    /// <summary>The first three numbers: a camera move's pivot or a rotation's angles.</summary>
    public Vector3 Vector => new(values);

    /// <summary>A command on the structure with this id.</summary>
    public static TimelineAction On(TimelineCommand command, string structureId) => new(["0", "", command.Word(), "~" + structureId]);

    public static IEnumerable<TimelineAction> OnEach(TimelineCommand command, IEnumerable<SceneObject> structures) =>
        structures.Select(structure => On(command, UtilityFunctions.getID(structure)));

    public static TimelineAction WithValues(TimelineCommand command, params float[] values) =>
        new(["0", command == TimelineCommand.CameraMove ? "1" : "", command.Word(), .. values.Select(ScriptNumber.Write)]);

    public static TimelineAction Rotation(Vector3 angles) => WithValues(TimelineCommand.Rotate, angles.X, angles.Y, angles.Z);

    /// <summary>Reads the text between an action's braces.</summary>
    /// <exception cref="FormatException">A field is missing or is not the number it must be.</exception>
    internal static TimelineAction Read(string text)
    {
        string[] fields = text.Split('|');
        return fields.Length > CommandField ? new(fields) : throw new FormatException($"{{{text}}} has no command");
    }

    /// <summary>The same command, spelt the same way, on another structure and at start time 0.</summary>
    public TimelineAction WithStructure(string structureId) => new(["0", "", fields[CommandField], "~" + structureId]);

    /// <summary>The same command at the same time on another structure.</summary>
    public TimelineAction Naming(string structureId) => new([.. fields[..FirstArgument], "~" + structureId]);

    public TimelineAction WithCommand(TimelineCommand command) => Spelt(command.Word());

    public TimelineAction Shortened() => Command.ShortCode() is { } code ? Spelt(code) : this;

    public override string ToString() => "{" + string.Join('|', fields) + "}";

    private TimelineAction Spelt(string word) => new([.. fields[..CommandField], word, .. fields[FirstArgument..]]);

    private int ValueCount() => Command switch
    {
        TimelineCommand.CameraMove => 6,
        TimelineCommand.Rotate => 3,
        TimelineCommand.LimitCamera => 4,
        TimelineCommand.ArConfig => fields.Length == FirstArgument + 7 ? 7 : 9,
        _ => 0,
    };

    private string Field(int index) => index < fields.Length ? fields[index] : throw new FormatException($"{this} lacks an argument");

    private float Number(int index) =>
        ScriptNumber.TryRead(Field(index), out float value)
            ? value
            : throw new FormatException($"\"{fields[index]}\" in {this} is not a number");
}
