using static Veltis.Selection.BodyAppearanceAlphaState;

namespace Veltis.Selection;

/// <summary>Shows, hides and fades the selection, or all but the selection. The callers record the history step.</summary>
[MainScenePart]
public sealed class GUIFunctions : Singleton<GUIFunctions>
{
    /// <summary>Tells <see cref="showAll"/> that a script is starting, not that the user asked.</summary>
    public const string InitTimeline = "initTimeline";

    /// <summary>Whether the user may hide anything now; the info box knows.</summary>
    public Func<bool> MayHide { get; set; } = () => true;

    private static VisibilityFunctions Visibility => VisibilityFunctions.Required;
    private static XMLFunctions Index => XMLFunctions.Required;
    private static IReadOnlyList<SceneObject> Selection => SelectionFunctions.Required.SelectedObjects;

    /// <summary>What the running script must know of the user's changes, as the numbers of the alpha states.</summary>
    private static Dictionary<string, int> Codes => TimelineManagerFunctions.Required.visibilityHash;

    /// <summary>Asked by the user, it keeps hidden what the current script hides, and is a step of the history.</summary>
    public void showAll(string inValue = "")
    {
        foreach (var renderer in Main_QX.Required.AllRenderers) Set(renderer.Object, Shown);
        ForgetAlwaysTransparent();
        if (inValue == InitTimeline) return;
        HideDisabledAgain();
        HistoryManager.Required.RecordShowAll();
    }

    public void ShowAllHandler() => showAll();

    public void HideOthersHandler()
    {
        if (MayHide()) hideOthers();
    }

    /// <summary>Does nothing while nothing is selected.</summary>
    public bool hideOthers(string inValue = "")
    {
        if (Selection.Count > 0) SetOthers(Hidden);
        return true;
    }

    public void showOthers(string inValue = "") => SetOthers(Shown);

    public void transparentOthers(string inValue = "") => SetOthers(Faded);

    /// <summary>Shows all that belongs to the current view or was added to it.</summary>
    public void showAllActive(string inValue = "")
    {
        var added = Visibility.addedObjects;
        ViewLoader.Required.showAllCurrentView();
        Visibility.addedObjects = added;
        ForgetAlwaysTransparent();
        HideDisabledAgain();
        ShowCompanions();
    }

    /// <summary>Puts the camera back where the current script began.</summary>
    public void resetView(string inValue = "")
    {
        CameraFunctions.Required.CameraStop();
        TimelineManagerFunctions.Required.executeKeyframeCamera(0);
    }

    public void hideSelectedObjects()
    {
        foreach (var obj in Selection.Where(obj => obj.HasRenderer())) Visibility.hideObjectByID(UtilityFunctions.getID(obj));
        ForCompanions(id => Visibility.hideObjectByID(id));
    }

    public void showSelectedObjects() => SetSelected(Shown, id => Visibility.showObjectByID(id));

    public void solidSelectedObjects() => showSelectedObjects();

    public void transparentSelectedObjects() => SetSelected(Faded, id => Visibility.transparentObjectByID(id));

    /// <summary>Calls back with the id of the object's exception group and with those of all members of its exception lists.</summary>
    public void CheckExceptions(SceneObject? selectedObject, Action<string> callback)
    {
        if (!selectedObject.Alive()) return;
        var groups = Index.AllExceptionGroups.Where(group => group == selectedObject.Parent);
        foreach (var companion in groups.Concat(Index.ListMatesOf(selectedObject))) callback(UtilityFunctions.getID(companion));
    }

    /// <summary>Moves the model across the screen by so many pixels.</summary>
    public void dragBody(float xChange, float yChange) => ObjectInspectionCamera.Required.Pan(xChange, yChange);

    private static void Set(SceneObject obj, BodyAppearanceAlphaState state)
    {
        // A structure that two systems hold is drawn once.
        if (state != Hidden && SystemLoader.Required.CopyInUse(obj) != obj) return;
        BodyHighlightManager.Required.SetAlphaState(obj, state);
        Codes[UtilityFunctions.getID(obj)] = (int)state;
    }

    private static void ForgetAlwaysTransparent()
    {
        foreach (string id in Index.Body.TransparentIds.Concat(Index.Extra.TransparentIds)) Codes.Remove(id);
    }

    private static void HideDisabledAgain()
    {
        foreach (string id in TimelineManagerFunctions.Required.disabledObjects.Keys)
        {
            Visibility.hideObjectByID(id);
            Codes.Remove(id);
        }
    }

    private void SetOthers(BodyAppearanceAlphaState state)
    {
        foreach (var renderer in Main_QX.Required.AllRenderers)
            Set(renderer.Object, BodyHighlightManager.Required.IsSelected(renderer.Object) ? Shown : state);
        ShowCompanions();
    }

    private void ShowCompanions() => ForCompanions(id => Visibility.showObjectByID(id));

    private void SetSelected(BodyAppearanceAlphaState state, Action<string> setCompanion)
    {
        foreach (var obj in Selection.Where(obj => obj.HasRenderer())) Set(obj, state);
        ForCompanions(setCompanion);
    }

    // Once each: with a cerebrum selected, every one of its sixty parts names all the others.
    private void ForCompanions(Action<string> change)
    {
        var ids = new List<string>();
        foreach (var obj in Selection) CheckExceptions(obj, ids.Add);
        foreach (string id in ids.Distinct()) change(id);
    }
}
