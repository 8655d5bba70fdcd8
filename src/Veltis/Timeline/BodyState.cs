using AlphaState = Veltis.Selection.BodyAppearanceAlphaState;

namespace Veltis.Timeline;

/// <summary>The look of every structure and the selection at one moment, exactly: one byte a structure.</summary>
public sealed class BodyState
{
    private readonly AlphaState[] alphas;
    private readonly string[] selectedIds;
    private readonly string lastSelectedId;

    private BodyState()
    {
        Gender = GenderController.Required.getGender();
        alphas = [.. Structures().Select(BodyHighlightManager.Required.AlphaState)];
        selectedIds = [.. SelectionFunctions.Required.SelectedObjects.Select(UtilityFunctions.getID)];
        lastSelectedId = UtilityFunctions.getID(SelectionFunctions.Required.LastSelectedObject);
    }

    public string Gender { get; }

    public static BodyState Take() => new();

    /// <summary>Everything that can be shown, of both sexes and of a loaded extra scene, in the order of the tree.</summary>
    public static List<SceneObject> Structures() =>
        World.Find(Main_QX.ComponentName)?.SelfAndDescendants().FindAll(part => part.Get<BodyAppearanceController>() is not null) ?? [];

    public static bool IsOfOtherSex(SceneObject obj) =>
        obj.Layer is BodyLayers.Male or BodyLayers.Female && obj.Layer != GenderController.Required.Layer;

    /// <summary>Does nothing for the other sex or with another scene loaded: there the script has to serve.</summary>
    public void Restore()
    {
        List<SceneObject> structures = Structures();
        if (structures.Count != alphas.Length || Gender != GenderController.Required.getGender())
            return;

        for (int i = 0; i < alphas.Length; i++)
            BodyHighlightManager.Required.SetAlphaState(structures[i], alphas[i], force: true);
        SelectionFunctions.Required.Restore(selectedIds.Select(XMLFunctions.Required.Find).OfType<SceneObject>(),
            XMLFunctions.Required.Find(lastSelectedId));
    }
}
