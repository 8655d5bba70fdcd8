using AlphaState = Veltis.Selection.BodyAppearanceAlphaState;

namespace Veltis.Timeline;

/// <summary>A structure or group while steps are added up. What it leaves unset, the group above it decides.</summary>
internal sealed class HistoryStructure(string objectID, HistoryStructure? parentStructure)
{
    private AlphaState? alpha;

    public List<HistoryStructure> childStructures { get; } = [];

    public bool? selected { get; set; }

    public AlphaState EffectiveAlpha => alpha ?? InheritedAlpha;

    // A script that shows anything starts from an empty scene.
    private AlphaState InheritedAlpha => parentStructure?.EffectiveAlpha ?? AlphaState.Hidden;

    private bool IsSelected => selected ?? HasSelectedParent;

    private bool HasSelectedParent => parentStructure?.IsSelected ?? false;

    /// <summary>A change of a group wipes out the same kind of change on everything below it.</summary>
    public void UpdateWithAction(HistoryAction action)
    {
        ResetChildren(action);
        alpha = action.Alpha ?? alpha;
        selected = action.selected ?? selected;
    }

    /// <summary>What must follow the actions of the groups above for this one to look right.</summary>
    public IEnumerable<TimelineAction> GetTimelineActions(bool shouldIgnoreSelection)
    {
        bool isSelected = !shouldIgnoreSelection && IsSelected;
        bool isSelectedNow = !shouldIgnoreSelection && HasSelectedParent;
        AlphaState alphaNow = InheritedAlpha;

        // Deselecting also shows a structure, and hiding or making solid also deselects it.
        List<TimelineCommand> commands = [];
        if (isSelectedNow && !isSelected)
        {
            commands.Add(TimelineCommand.Deselect);
            (isSelectedNow, alphaNow) = (false, AlphaState.Shown);
        }
        commands.AddRange(CommandsBetween(alphaNow, EffectiveAlpha));
        isSelectedNow &= !commands.Exists(command => command.Selects() == false);
        if (isSelected && !isSelectedNow)
            commands.Add(TimelineCommand.Select);
        return commands.Select(command => TimelineAction.On(command, objectID));
    }

    private static TimelineCommand[] CommandsBetween(AlphaState from, AlphaState to) => (from, to) switch
    {
        _ when from == to => [],
        (_, AlphaState.Hidden) => [TimelineCommand.DisableRender],
        (AlphaState.Hidden, AlphaState.Shown) => [TimelineCommand.EnableRender],
        (AlphaState.Hidden, AlphaState.Faded) => [TimelineCommand.EnableRender, TimelineCommand.Transparent],
        (_, AlphaState.Faded) => [TimelineCommand.Transparent],
        _ => [TimelineCommand.Solid],
    };

    private void ResetChildren(HistoryAction action)
    {
        foreach (HistoryStructure child in childStructures)
        {
            if (action.Alpha is not null)
                child.alpha = null;
            if (action.selected is not null)
                child.selected = null;
            child.ResetChildren(action);
        }
    }
}
