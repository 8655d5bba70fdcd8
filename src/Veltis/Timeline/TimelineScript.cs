using System.Collections;
using System.Diagnostics.CodeAnalysis;

namespace Veltis.Timeline;

/// <summary>
/// A view of the body as a list of actions: the camera, and what is shown, faded and selected.
/// Views are stored and shared as its text, for example "{0|1|c|0|0|0|0|0|57}{0||e|~000755}{0||s|~000923}".
/// </summary>
public sealed class TimelineScript(IEnumerable<TimelineAction> actions) : IReadOnlyList<TimelineAction>
{
    // Scripts come from links too. All three are far above what a view needs, and keep the longest from holding the program up.
    private const int MostActions = 20_000, MostKeyframes = 100, MostRepeats = 16;

    /// <summary>The body's reach to the sides, up and down, and some room: a camera that turns about a place far off sees nothing.</summary>
    private static readonly Vector3 FurthestPivot = new(2.5f, 3.5f, 2.5f);

    private readonly TimelineAction[] actions = [.. actions];

    public static TimelineScript Empty { get; } = new([]);

    public int Count => actions.Length;

    public TimelineAction this[int index] => actions[index];

    /// <summary>For scripts that the program wrote itself. Text from outside goes through <see cref="TryParse"/>.</summary>
    /// <exception cref="FormatException">The text is not a script, or an absurdly long one.</exception>
    public static TimelineScript Parse(string text)
    {
        string[] pieces = text.Split('}');
        if (pieces[^1].Length > 0)
            throw new FormatException($"\"{pieces[^1]}\" is not a whole action");

        if (pieces.Length > MostActions)
            throw new FormatException($"it has more than {MostActions} actions");

        // Empty pieces are let through: stored views can end in "}}".
        var script = new TimelineScript(pieces.Where(piece => piece.Length > 0).Select(piece =>
            piece.LastIndexOf('{') == 0 ? TimelineAction.Read(piece[1..]) : throw new FormatException($"\"{piece}}}\" is not an action")));
        if (script.DistinctBy(action => action.StartTime).Count() > MostKeyframes)
            throw new FormatException($"it has more than {MostKeyframes} keyframes");
        var repeats = script.Where(action => action.Reference != null)
            .CountBy(action => (action.StartTime, action.Command, action.StructureId ?? action.Reference));
        if (repeats.Any(repeat => repeat.Value > MostRepeats))
            throw new FormatException($"it repeats an action more than {MostRepeats} times");
        return script;
    }

    /// <summary>Reads the whole text or nothing; what is wrong with it goes to the log.</summary>
    public static bool TryParse(string text, [NotNullWhen(true)] out TimelineScript? script)
    {
        try
        {
            script = Parse(text);
            return true;
        }
        catch (FormatException problem)
        {
            Log.Error("Malformed timeline script: " + problem.Message);
            script = null;
            return false;
        }
    }

    /// <summary>
    /// For a stranger's text: the view at its first moment, with nothing that could hold the camera or name an object that is no
    /// structure. Null for a text that is no script, or shows nothing where it must.
    /// </summary>
    public static TimelineScript? StillOf(string text, bool mayBeEmpty = false)
    {
        if (!TryParse(text, out var script)) return null;
        var still = new TimelineScript(script.Where(action => action.StartTime == 0 && action.Command switch
        {
            TimelineCommand.CameraMove or TimelineCommand.Rotate or TimelineCommand.Exact => true,
            _ => action.StructureId != null,
        }).Select(WithinSight));
        return mayBeEmpty || still.Has(TimelineCommand.EnableRender) ? still : null;
    }

    /// <summary>Whether it shows any structure that there is in a scene; "" is the body.</summary>
    public bool ShowsAnythingIn(string scene)
    {
        IEnumerable<string> shown = actions.Where(action => action.Command == TimelineCommand.EnableRender).Select(action => action.StructureId!);
        if (scene == "") return shown.Any(id => XMLFunctions.Required.Body.ById.ContainsKey(id));
        if (Models.IdsIn(scene) is not { } ids) return true;
        string ending = CloseUp.Of(scene).IdEnding;
        return shown.Any(id => ids.Contains(id) || ids.Contains(id + ending));
    }

    private static TimelineAction WithinSight(TimelineAction action)
    {
        if (action.Command != TimelineCommand.CameraMove) return action;
        Vector3 pivot = Vector3.Clamp(action.Vector, -FurthestPivot, FurthestPivot);
        return pivot == action.Vector && action.Duration is >= 0 and <= 1 ? action
            : TimelineAction.WithValues(action.Command, [pivot.X, pivot.Y, pivot.Z, .. action.Values.Skip(3)]);
    }

    public bool Has(TimelineCommand command) => actions.Any(action => action.Command == command);

    public TimelineScript Without(TimelineCommand command) => new(actions.Where(action => action.Command != command));

    /// <summary>The same script with one-letter command codes wherever there is one.</summary>
    public TimelineScript Shortened() => new(actions.Select(action => action.Shortened()));

    public override string ToString() => string.Concat<TimelineAction>(actions);

    public IEnumerator<TimelineAction> GetEnumerator() => actions.AsEnumerable().GetEnumerator();

    IEnumerator IEnumerable.GetEnumerator() => GetEnumerator();
}
