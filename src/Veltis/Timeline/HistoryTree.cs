/*
 * Replays steps in order onto nodes keyed by id, each tied to its group's node. A node holds only
 * what was set on it and takes the rest from above, so Actions emits just the differences: showing
 * a group, then fading one member, gives EnableRender for the group and Transparent for the
 * member. AlphaOf reads a single look from the same nodes.
 */
using AlphaState = Veltis.Selection.BodyAppearanceAlphaState;

namespace Veltis.Timeline;

/// <summary>Adds up steps into the shortest list of actions that shows their result.</summary>
internal sealed class HistoryTree
{
    // Groups come before their members, because a node enters its ancestors first.
    private readonly OrderedDictionary<string, HistoryStructure> nodes = [];

    public HistoryTree(IEnumerable<HistoryStep> steps)
    {
        foreach (HistoryStep step in steps)
        {
            if (step.DeselectsAll)
            {
                // Null, not false: with every node cleared nothing is inherited either, so no
                // Deselect is emitted.
                foreach (HistoryStructure node in nodes.Values)
                    node.selected = null;
            }
            foreach (HistoryAction action in step.Actions.Values)
                NodeOf(action.actionID).UpdateWithAction(action);
        }
    }

    public IEnumerable<TimelineAction> Actions(bool shouldIgnoreSelection) =>
        nodes.Values.SelectMany(node => node.GetTimelineActions(shouldIgnoreSelection));

    /// <summary>
    /// Climbs to the nearest group that has a node; with none, the answer is Hidden.
    /// </summary>
    public AlphaState AlphaOf(SceneObject? structure) =>
        structure is null
            ? AlphaState.Hidden
            : nodes.GetValueOrDefault(UtilityFunctions.getID(structure))?.EffectiveAlpha ?? AlphaOf(structure.Parent);

    private HistoryStructure NodeOf(string id)
    {
        if (nodes.TryGetValue(id, out HistoryStructure? node))
            return node;

        SceneObject? structure = XMLFunctions.Required.Find(id);
        if (structure is null)
            Log.Message($"Object {id} not found");
        // An id that is not found still gets a node, without a parent, so its actions are kept.
        return Enter(id, structure?.Parent);
    }

    private HistoryStructure Enter(string id, SceneObject? group)
    {
        HistoryStructure? parent = null;
        if (group is { Name: not Main_QX.ComponentName })
            parent = nodes.GetValueOrDefault(UtilityFunctions.getID(group)) ?? Enter(UtilityFunctions.getID(group), group.Parent);

        var node = new HistoryStructure(id, parent);
        parent?.childStructures.Add(node);
        return nodes[id] = node;
    }
}
