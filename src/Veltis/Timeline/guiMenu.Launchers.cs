namespace Veltis.Timeline;

// Opens the content that needs nothing but the model: predefined views, saved views and single structures.
public sealed partial class guiMenu
{
    private const string TipsShownKey = "_everShownTips_v5013";

    /// <summary>The tips for a first view are due.</summary>
    public bool tipsFlag { get; set; }

    /// <summary>The view that was opened last is an activity for augmented reality.</summary>
    public bool inLabActivity { get; private set; }

    /// <summary>Raised with a view that has been opened and that the next start should come back to.</summary>
    public Signal<CustomView> viewOpened { get; } = new();

    /// <param name="system">The list that it was chosen from.</param>
    /// <param name="report">Tells the usage statistics how the user came to it.</param>
    public void DoQuickviewStuff(string system, QuickviewObject displayObj, Action? report = null) => Launch(displayObj.scene, report, () =>
    {
        if (Preferences.GetInt(TipsShownKey) != 1)
        {
            tipsFlag = true;
            Preferences.SetInt(TipsShownKey, 1);
        }
        GenderController.Required.Borrow(displayObj.gender);
        inLabActivity = displayObj.labActivity;
        ViewLoader.Required.quickviewsSelection = system;
        if (ViewLoader.Required.executeView(ViewFitting.ForThisScreen(displayObj)))
            viewOpened.Raise(new(displayObj.name, displayObj.timeline, -1, displayObj.gender, displayObj.scene));
    });

    /// <summary>False when no view has this id.</summary>
    public bool OpenQuickview(string id)
    {
        if (ViewLoader.Required.viewsByID.GetValueOrDefault(id) is not { } view) return false;
        DoQuickviewStuff(view.System, view);
        return true;
    }

    /// <summary>Runs a view that the user saved, and starts the history from it.</summary>
    public void ConvertAndRunCustomView(CustomView view, Action? report = null) => Launch(view.scene, report, () =>
    {
        GenderController.Required.Borrow(view.gender);
        if (!ViewLoader.Required.executeCustomView(view)) return;
        HistoryManager.Required.TrackHistoryFromView(TimelineScript.Parse(view.timeline));
        if (Extra.Root is { } root) onReparentComplete.Raise(root);
    });

    public void DoStructureViewStuff(string id, Action? report = null) => DoSensesStructureViewStuff(id, "", report);

    /// <param name="sceneToLoad">"" for the body.</param>
    /// <param name="frame">Is handed the id that it has in its scene, for a caller who knows a better side to see it from.</param>
    public void DoSensesStructureViewStuff(string id, string sceneToLoad, Action? report = null, Action<string>? frame = null) =>
        Launch(sceneToLoad, report, () => ShowStructure(id, sceneToLoad, frame));

    private void ShowStructure(string id, string sceneToLoad, Action<string>? frame)
    {
        ObjectInspectionCamera.Required.ResetParentRotation();
        ViewLoader.Required.CurrentView = ViewLoader.NoView;
        if (sceneToLoad == "")
        {
            // The picture does not depend on the side from which something else was seen before.
            ObjectInspectionCamera.Required.resetCamera();
            GenderController.Required.Borrow(GenderController.Required.SexToShow(id));
        }
        CompleteStructuresViewStuff(id, frame);
    }

    /// <summary>Shows, selects and frames one structure of the scene that is there, and starts the history from that.</summary>
    public void CompleteStructuresViewStuff(string id, Action<string>? frame = null)
    {
        var (selection, visibility) = (SelectionFunctions.Required, VisibilityFunctions.Required);
        id = RetrieveSpecialID(id);
        selection.deselectAll(SelectionFunctions.DoNotUpdateContentBox);
        if (currExtraScene is "" or DentalScene) visibility.hideAllSystems();
        visibility.showObjectByID(id);
        selection.selectObjectByID(id, SelectionFunctions.FromSearch);
        RadiusBlaster.ResetRadiusBlast();
        if (currExtraScene == "" && !RadiusBlaster.ParentSearchException(id)
            && RadiusBlaster.HasRadiusBlastAvailable(selection.LastSelectedObject))
            RadiusBlaster.RevealSetting();
        (frame ?? visibility.zoomObjectByID)(id);

        // Already while the camera flies, Isolate and Details need something to come back to.
        HistoryManager.Required.TrackHistoryFromView(TimelineLinkFunctions.CaptureAtRest());
        finishingStructuresView?.Stop();
        finishingStructuresView = StartTask(FinishLoadingStructuresView(currExtraScene, HistoryManager.Required.currentHistory));
    }

    private void Launch(string scene, Action? report, Action open) => ContentLauncher.Required.Open(new(() =>
    {
        SelectionFunctions.Required.deselectAll(SelectionFunctions.DoNotUpdateContentBox, force: true);
        HistoryManager.Required.HaltHistory(false);
        open();
    })
    {
        Scene = scene,
        Report = () =>
        {
            report?.Invoke();
            GoToScreenAnalytics();
        },
    });

    private IEnumerator<Wait> FinishLoadingStructuresView(string scene, HistoryObject? begun)
    {
        yield return Wait.Until(() => !CameraFunctions.Required.animating);
        var history = HistoryManager.Required;
        // Other content may have opened while the camera flew.
        if (scene != currExtraScene || history.currentHistory != begun) yield break;
        if (!InStandardViewOrHideableMicroanatomy()) history.HaltHistory(true);
        if (history.IsHistoryHalted()) yield break;
        var view = TimelineLinkFunctions.Capture();
        history.TrackHistoryFromView(view);
        viewOpened.Raise(new("", view.ToString(), -1, GenderController.Required.getGender(), scene));
    }
}
