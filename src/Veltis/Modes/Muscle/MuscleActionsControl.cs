/*
 * Swaps the body for the model of one muscle action, and puts the body back on leaving.
 * loadAnimation unloads what was there, switches the body off, loads the model, applies the first
 * subview's fades and starts the clip. unloadAnimation undoes this, and the exits build on it,
 * differing in what they do with history and the muscle view. While an action is on,
 * switchToSubview and DoActionTimeline change camera, fades and selection in its model. Begin ties
 * the mode to language changes, view starts and script replays.
 */
namespace Veltis.Modes;

/// <summary>Shows one muscle action at a time in place of the body.</summary>
[MainScenePart]
public sealed partial class MuscleActionsControl : Singleton<MuscleActionsControl>, IInfoBoxSource, ITimelinePlayer, IStagedMode
{
    private const string ParentName = "Animation";

    /// <summary>
    /// The structures that the present subview made transparent, kept so that switchToSubview can
    /// show them again.
    /// </summary>
    private readonly List<SceneObject> currentFades = [];
    private ActionAnimationObject? currentAction;
    private ActionModel? loadedAnimation;

    /// <summary>The body while it is switched off. Its structures have the ids of the action's, and would answer for them.</summary>
    private SceneObject? anatomyComponent;

    public int currentSubIndex { get; private set; } = -1;
    public string currentSubName { get; private set; } = "";

    public bool IsOn { get; private set; }
    public ModeRank Rank => ModeRank.Movement;

    public ModeTraits Traits => ModeTraits.OwnView | ModeTraits.OwnObjects | ModeTraits.IgnoresSex | ModeTraits.NoSexChange
        | ModeTraits.NoHistory | ModeTraits.NoSaving | ModeTraits.NoSharing | ModeTraits.MultiSelectOnPhone;

    public string ScreenName => "Actions View";
    public string ExitMode => "action";
    public string HelpTopic => "ob_actions";
    public string? Title => currentAction?.Title;
    public Vector2 Stage => currentAction?.Stage ?? StageData.Usual;
    public InfoBoxTraits BoxTraits =>
        InfoBoxTraits.HasControls | InfoBoxTraits.NoTrail | InfoBoxTraits.NoDiseases | InfoBoxTraits.NoDetails;

    /// <summary>
    /// With the muscle view open beneath, the way out is an Exit button, and otherwise the usual
    /// way back.
    /// </summary>
    public VisibilityButtons? Buttons =>
        VisibilityButtons.Fade | (MuscleDetailsManager.IsInMuscleView() ? VisibilityButtons.Exit : IInfoBoxSource.WayBack);

    private static VisibilityFunctions Visibility => VisibilityFunctions.Required;

    public InfoBoxState NewState() => new InfoBoxMuscleActionsState();

    public bool animationModeIsOn() => IsOn;

    /// <summary>An action is unloaded within the call.</summary>
    public bool IsUnloading() => false;

    public bool IsControlAllowed() => true;

    public SceneObject? GetLoadedAnimationObject() => loadedAnimation?.Object;

    public string GetCurrentActionName() => currentAction?.name ?? "";

    public ActionAnimationObject? getCurrentActionAnimationObject() => currentAction;

    public string GetAnimationPath() => ActionModel.Folder;

    /// <summary>
    /// Opens an action as content, from a tile or a link. An empty <paramref name="timeline"/> is the action's own opening.
    /// </summary>
    public void Open(ActionAnimationObject action, string timeline = "", bool fromMenu = true, Action? report = null) =>
        ContentLauncher.Required.Open(new(() =>
        {
            guiMenu.Required.SetCameToSubviewFromMenu(fromMenu);
            ViewLoader.Required.executeAction(action, timeline);
        })
        {
            Report = report,
        });

    /// <summary>Holds an action still at a share of its way, for a picture.</summary>
    public void Pose(string id, string timeline, float share)
    {
        ViewLoader.Required.executeCustomAction(id, timeline);
        // Pausing comes before the pose is set, since a running clip would soon put its own share
        // in its place.
        pauseAnimation();
        loadedAnimation?.Show(share);
    }

    /// <summary>The mode is on even when the model is missing, so that there is a way out of it.</summary>
    public void loadAnimation(ActionAnimationObject action)
    {
        // Also turns IsOn off and clears the old model, so the new state can only be set after it.
        unloadAnimation("loading");
        (currentAction, IsOn) = (action, true);
        HistoryManager.Required.HaltHistory(true);
        // From one action to the next the body stays off and the reference from the first load is
        // kept.
        anatomyComponent ??= World.Find(Main_QX.ComponentName);
        anatomyComponent?.SetActive(false);

        loadedAnimation = ActionModel.Load(action.fileName, action.pointcache, World.Find(ParentName));
        if (loadedAnimation != null)
        {
            // Registers the model's ids. TakeFades looks structures up among them, so it has to
            // come later.
            XMLFunctions.Required.addExtraObjectData(loadedAnimation.Object);
            BodyHighlightManager.Required.AttachBACs("Action: ");
            // Only the fades and the index are taken from the first subview here, and its camera
            // position is not applied.
            if (action.subviews is [var first, ..]) TakeFades(0, first, force: true);
        }
        AddDropShadow(action);
        // Without a model the clip gets length 0, as there is nothing to move.
        clip.Start(loadedAnimation == null ? 0 : ClipLength);
        ContentModes.Changed.Raise();
    }

    /// <param name="val">With "loading" the body stays off, since another action follows.</param>
    public void unloadAnimation(string val = "")
    {
        if (loadedAnimation != null)
        {
            // Selection, script and registered ids refer to objects of the model, so they are
            // cleared before it is destroyed.
            SelectionFunctions.Required.deselectAll(SelectionFunctions.DoNotUpdateContentBox, force: true);
            SelectionFunctions.Required.CurrentSecretColor = PickingColor.None;
            TimelineManagerFunctions.Required.ForgetScript();
            XMLFunctions.Required.destroyExtraObjects();
            loadedAnimation.Object.DestroyNow();
        }
        (IsOn, loadedAnimation) = (false, null);
        clip.End();
        currentFades.Clear();
        // Stops here too when no body was switched off, which makes a call without a running
        // action harmless to the body's visibility.
        if (val == "loading" || !anatomyComponent.Alive()) return;

        // What was shown or faded in the action has also reached its twin in the woman's body.
        anatomyComponent.SetActive(true);
        // Forgetting the body marks it as restored, and the next load looks it up again.
        anatomyComponent = null;
        Visibility.hideAllSystems();
    }

    public void ExitAction()
    {
        unloadAnimation();
        HistoryManager.Required.HaltHistory(true);
    }

    public void ExitActionAndGoToMuscleDetails()
    {
        // The action has to be gone first, so that the body is back when the muscle view sets
        // itself up.
        ExitAction();
        MuscleDetailsManager.EnterMuscleView(fromMuscleActions: true);
    }

    public void Leave(bool replay)
    {
        // With replay and a muscle view beneath, the user returns to that view. Otherwise the
        // action is unloaded, history stays halted only if a muscle view is still open, and replay
        // goes to the current history step.
        bool hasMuscle = MuscleDetailsManager.IsInMuscleView();
        if (replay && hasMuscle)
        {
            ExitActionAndGoToMuscleDetails();
            return;
        }
        unloadAnimation();
        HistoryManager.Required.HaltHistory(hasMuscle);
        if (replay) HistoryManager.Required.GoToCurrentAction();
    }

    public void switchToSubview(int i)
    {
        // An index outside the list, or no action at all, changes nothing.
        if (currentAction?.subviews.ElementAtOrDefault(i) is not { } subview) return;
        // The old fades are undone and the list emptied before TakeFades adds to it, or structures
        // of both subviews would end up transparent.
        foreach (var faded in currentFades) Visibility.showObjectByID(UtilityFunctions.getID(faded));
        currentFades.Clear();
        if (subview.cameraPos != "") CameraFunctions.Required.CameraMove(subview.cameraPos + "|1");
        if (subview.arConfig != "") ARModeController.instance?.UpdateConfigValues(subview.arConfig, addShadow: true);
        TakeFades(i, subview, force: false);
    }

    /// <summary>
    /// Wraps round: with 3 subviews, index 2 leads to 3 % 3 = 0, and the initial -1 leads to 0 as
    /// well. Math.Max avoids a remainder by zero when there are no subviews.
    /// </summary>
    public void cycleSubview() => switchToSubview((currentSubIndex + 1) % Math.Max(1, currentAction?.subviews.Count ?? 0));

    /// <summary>Plays a script in the action's model, which is always there whole. A text that is no script changes nothing.</summary>
    public void DoActionTimeline(string timeline)
    {
        Log.Message("DoActionTimeline: " + timeline);
        if (!TimelineScript.TryParse(timeline, out var script)) return;
        var orbit = ObjectInspectionCamera.Required;
        orbit.ResetParentRotation();
        orbit.LimitRotation(false, -75, 75, -75, 75);
        // The old selection and rotation are reset and the whole model shown before the steps run,
        // so a script gives the same view whatever came before it.
        SelectionFunctions.Required.deselectAll();
        if (loadedAnimation != null) Visibility.showChildren(loadedAnimation.Object);
        foreach (var step in script) Execute(step, orbit);
        // The rest concerns AR alone. Defaults come first, then the script's placement, then the
        // shadow, because restoring later would undo the other two.
        if (ARModeController.instance is not { } room || currentAction is not { } action) return;
        room.RestoreDefaultValues(shouldUpdate: true);
        room.TakePlacement(script);
        AddDropShadow(action);
    }

    protected override void Wake() => ContentModes.Register(this);

    protected override void Begin()
    {
        LoadAnimations(fromStartup: true);
        LocalizationManager.Required.languageChangeEvent.Add(this, LanguageChange);
        ContentModes.Changed.Add(this, clip.FollowModes);
        // Any view that starts ends the running action and brings the body back.
        ViewLoader.Required.viewStarting.Add(this, () => unloadAnimation());
        // The handler returns whether the mode is on, and passes the script on as text only in
        // that case.
        guiMenu.Required.ReplayHandlers.Add((script, _) =>
        {
            if (IsOn) DoActionTimeline(script.ToString());
            return IsOn;
        });
    }

    /// <summary>
    /// Does nothing when there is no AR controller.
    /// </summary>
    private static void AddDropShadow(ActionAnimationObject action) => ARModeController.instance?.AddDropShadowToConfig(
        action.dropShadowXScale, action.dropShadowYScale, action.dropShadowXPos, action.dropShadowYPos, action.dropShadowZPos);

    private static void Execute(TimelineAction step, ObjectInspectionCamera orbit)
    {
        // Ids that the model does not hold become null, so a step that fades or selects such a
        // structure matches no case and is skipped.
        string? id = step.StructureId is { } named && XMLFunctions.Required.extraObjectIDHash.ContainsKey(named) ? named : null;
        switch (step)
        {
            case { Command: TimelineCommand.Transparent } when id != null:
                Visibility.transparentObjectByID(id);
                break;
            case { Command: TimelineCommand.Select } when id != null:
                SelectionFunctions.Required.selectObjectByID(id);
                break;
            case { Command: TimelineCommand.CameraMove }:
                CameraFunctions.Required.DoAnimation(orbit.PoseOf(step), step.Duration);
                break;
            case { Command: TimelineCommand.Rotate }:
                orbit.SetParentRotation(step.Vector);
                break;
            // Matches only with exactly four values, in the order x minimum, x maximum, y minimum,
            // y maximum.
            case { Command: TimelineCommand.LimitCamera, Values: [var xMin, var xMax, var yMin, var yMax] }:
                orbit.LimitRotation(true, xMin, xMax, yMin, yMax);
                break;
        }
    }

    private void TakeFades(int index, ActionSubview subview, bool force)
    {
        // Looks up each id between the bars. One that the model lacks comes back as null, and
        // OfType drops it, so "a|b" with only b known adds one structure.
        currentFades.AddRange(subview.fadedAnatomy.Split('|').Select(XMLFunctions.Required.extraObjectIDHash.GetValueOrDefault)
            .OfType<SceneObject>());
        // Walks the whole list and not just the new entries, which is why callers empty it
        // beforehand.
        foreach (var structure in currentFades) Visibility.transparentObjectByID(UtilityFunctions.getID(structure), force);
        (currentSubIndex, currentSubName) = (index, subview.subviewName);
    }
}
