using AlphaState = Veltis.Selection.BodyAppearanceAlphaState;

namespace Veltis.Timeline;

/// <summary>
/// How a structure that two systems hold stands at one moment. Commands on either system reach it, in the order in which they
/// came; the history's tree keeps the systems apart and forgets that order, so its script may have to put the structure right.
/// </summary>
/// <param name="Copy">The one of its two copies that is in use.</param>
public sealed record SharedStructure(SceneObject Copy, AlphaState Alpha = AlphaState.Hidden, bool IsSelected = false)
{
    private static SystemLoader Loader => SystemLoader.Required;

    /// <summary>One copy of each.</summary>
    private static IEnumerable<SceneObject> All =>
        Loader.DuplicateStructures.Values.Where(copy => string.CompareOrdinal(copy.Name, Loader.DuplicateOf(copy)!.Name) < 0);

    private bool IsUnused => Alpha == AlphaState.Hidden && !IsSelected;

    public static SharedStructure[] OnScreen() =>
    [
        .. All.Select(Loader.CopyInUse).Select(copy =>
            new SharedStructure(copy, BodyHighlightManager.Required.AlphaState(copy), BodyHighlightManager.Required.IsSelected(copy))),
    ];

    /// <summary>As these actions leave them, played on an empty scene.</summary>
    public static SharedStructure[] After(IReadOnlyList<TimelineAction> actions) =>
        [.. All.Select(copy => actions.Aggregate(new SharedStructure(copy), (state, action) => state.After(action)))];

    /// <summary>What must follow these actions for all to stand as wanted; mostly nothing.</summary>
    public static TimelineAction[] Corrections(IReadOnlyList<TimelineAction> actions, IEnumerable<SharedStructure> wanted) =>
    [
        .. After(actions).Zip(wanted).Where(pair => pair.First != pair.Second && !(pair.First.IsUnused && pair.Second.IsUnused))
            .SelectMany(pair => pair.Second.Actions()),
    ];

    private SharedStructure After(TimelineAction action)
    {
        if (action.StructureId is not { } id || XMLFunctions.Required.Find(id) is not { } target) return this;
        var named = Copy.IsWithin(target) ? Copy : Loader.DuplicateOf(Copy)!;
        if (!named.IsWithin(target)) return this;

        var state = (IsUnused ? new(named) : this) with { IsSelected = action.Command.Selects() ?? IsSelected };
        return (state.IsUnused ? new(named) : state) with { Alpha = action.Command.Look() ?? Alpha };
    }

    // Hiding comes first, because only then is there a choice between the copies.
    private IEnumerable<TimelineAction> Actions()
    {
        string id = UtilityFunctions.getID(Copy);
        yield return TimelineAction.On(TimelineCommand.DisableRender, id);
        if (Alpha != AlphaState.Hidden) yield return TimelineAction.On(TimelineCommand.EnableRender, id);
        if (Alpha == AlphaState.Faded) yield return TimelineAction.On(TimelineCommand.Transparent, id);
        if (IsSelected) yield return TimelineAction.On(TimelineCommand.Select, id);
    }
}
