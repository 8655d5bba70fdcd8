namespace Veltis.Timeline;

// What can be done in an extra scene once it has come in. Each loader answers false, with an alert, for a scene that cannot be shown.
public sealed partial class guiMenu
{
    /// <summary>In place of a structure id: the go-to plays its timeline.</summary>
    public const string FromHistory = "fromHistory";

    private TaskHandle? finishingStructuresView;

    /// <summary>Raised when a go-to has been carried out.</summary>
    public Signal onLoadExtraSceneGoTo { get; } = new();

    /// <summary>Raised with the root of a freshly loaded scene, when a saved view has run on it.</summary>
    public Signal<SceneObject> onReparentComplete { get; } = new();

    /// <summary>"" for none.</summary>
    public string currExtraScene { get => Extra.Current; set => Extra.Current = value; }

    private static ExtraScenes Extra => ExtraScenes.Required;

    public static bool isSense(string inValue) => CloseUp.Of(inValue).IsSense;

    public static string GetSceneName(string scene) => scene;

    public string GetCurrExtraScene() => currExtraScene;

    public string getExtraScene() => currExtraScene;

    public bool IsLoadingExtraScene() => Extra.IsLoading;

    public bool loadExtraScene(string scene, QuickviewObject view) => Extra.Load(scene, () => ViewLoader.Required.executeView(view));

    /// <param name="scene">The cross section's id, with or without the ending of a sex.</param>
    public bool loadCrossSectionScene(string scene, Action showSlice) => Extra.Load(scene, showSlice);

    public bool loadExtraSceneSearch(string scene, string id) => Extra.Load(scene, () => CompleteStructuresViewStuff(id));

    public bool loadExtraSceneGoTo(string scene, string id, string timeline = "") => Extra.Load(scene, () =>
    {
        if (id == FromHistory) TimelineManagerFunctions.Required.initTimeline(timeline);
        else GoTo(id);
        onLoadExtraSceneGoTo.Raise();
    });

    public bool loadExtraSceneCustom(string scene, CustomView view, bool returnFromLandmarks = false, bool keepsRigRotation = false) =>
        Extra.Load(scene, () =>
        {
            var root = Extra.Root!;
            if (returnFromLandmarks) ViewLoader.Required.executeCustomViewForReturnFromLandmarks(view, keepsRigRotation);
            else ViewLoader.Required.executeCustomView(view, keepsRigRotation: keepsRigRotation);
            onReparentComplete.Raise(root);
        });

    // Both returns run as any saved view does.
    public bool loadExtraSceneCustomForReturnFromLandmarks(string scene, CustomView view) => loadExtraSceneCustom(scene, view);

    public bool loadExtraSceneCustomForReturnFromDental(string scene, CustomView view) => loadExtraSceneCustom(scene, view);

    public void destroyExtraScenes() => Extra.Unload();

    public void UnloadExtraScene() => Extra.Unload();

    /// <summary>True when the structure can be gone to now; false when its scene has to come in first, which then goes to it.</summary>
    public bool UpdateSearchLoadExtraScene(string scene, string id)
    {
        if (!isSense(scene)) scene = "";
        if (scene == currExtraScene) return true;
        if (scene == "")
        {
            destroyExtraScenes();
            return true;
        }
        if (loadExtraSceneGoTo(scene, id))
        {
            ContentModes.Leave(ModeTraits.LiesOnTable);
            ObjectInspectionCamera.Required.ResetParentRotation();
        }
        return false;
    }

    /// <summary>The name of the body system that an object lies in; for any other object, or none, the scene.</summary>
    public static string UpdateSearchSystemName(SceneObject? resultsObj, string scene) =>
        UtilityFunctions.findSystem(resultsObj)?.Name.Split(' ') is [var system, _, ..]
            ? LocalizationManager.Text(system.ToLowerInvariant())
            : scene;

    public bool UpdateSearchSystemNameIsRightScene(string sysName) => currExtraScene == (isSense(sysName) ? sysName : "");

    private static void GoTo(string id)
    {
        var (selection, visibility) = (SelectionFunctions.Required, VisibilityFunctions.Required);
        selection.selectObjectByID(id);
        visibility.hideAllSystems();
        visibility.showObjectByID(id);
        visibility.zoomObjectByID(id);
        if (XMLFunctions.Required.extraObjectIDHash.TryGetValue(id, out var structure)) selection.setLastSelectedObject(structure, "");
        HistoryManager.Required.TrackHistoryFromGoTo(id);
    }
}
