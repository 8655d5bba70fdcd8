using AlphaState = Veltis.Selection.BodyAppearanceAlphaState;

namespace Veltis.Timeline;

/// <summary>What one deed of the user changed.</summary>
public sealed class HistoryStep
{
    /// <summary>By structure id, in the order in which the ids were first named.</summary>
    public OrderedDictionary<string, HistoryAction> Actions { get; } = [];

    /// <summary>Everything selected before this step is let go first.</summary>
    public bool DeselectsAll { get; init; }

    public bool SwapsGender { get; init; }

    /// <summary>Only the step of a double tap or of the search's flight moves the camera when it is undone or redone.</summary>
    public (CameraPose From, CameraPose To)? CameraMove { get; init; }

    /// <summary>What was on screen when the step was recorded.</summary>
    public BodyState? State { get; set; }

    public SharedStructure[] SharedStructures { get; set; } = [];

    public Framing Framing { get; set; } = Framing.None;

    /// <summary>The start of a script that shows everything: all of the extra scene if there is one, else all of the body.</summary>
    public static HistoryStep ShowingAll()
    {
        var step = new HistoryStep();
        var stage = SceneParent.instance?.Object ?? World.Find(Main_QX.ComponentName);
        foreach (SceneObject system in stage?.Children.Where(TimelineLinkFunctions.IsStructure) ?? [])
            step.Set(UtilityFunctions.getID(system), AlphaState.Shown);
        return step;
    }

    /// <summary>Later calls for the same id overwrite the side that they give.</summary>
    public void Set(string id, AlphaState? alpha = null, bool? selected = null)
    {
        HistoryAction? earlier = Actions.GetValueOrDefault(id);
        Actions[id] = new(id, alpha ?? earlier?.Alpha, selected ?? earlier?.selected);
    }
}
