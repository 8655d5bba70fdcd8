using AlphaState = Veltis.Selection.BodyAppearanceAlphaState;

namespace Veltis.Timeline;

/// <summary>A base of the history: the script that a run of changes started from, and the steps recorded since.</summary>
public sealed class HistoryObject
{
    private readonly TimelineScript originalTimeline;
    private readonly TimelineAction? originalCameraAction;

    /// <summary>What the steps never change: the rig's rotation, the limits.</summary>
    private readonly TimelineAction[] baseTimeline;
    private readonly List<HistoryStep> baseSteps;

    /// <summary>The same as they are in the other sex, in which the view may show other organs.</summary>
    private readonly List<HistoryStep> baseStepsOfOtherSex;
    private readonly List<HistoryStep> historyActionList = [];

    private readonly Framing originalFraming = CameraFunctions.Required.Framing;
    private readonly QuickviewObject view = ViewLoader.Required.CurrentView;

    /// <summary>Where the camera stood when the base was left, for coming back to it.</summary>
    private TimelineAction? savedCamera;

    public HistoryObject(TimelineScript timeline, bool goTo = false)
    {
        TimelineScript forOtherSex = WithExtraScene(NamedObjects.Resolve(ForOtherSex(timeline)));
        originalTimeline = timeline = WithExtraScene(NamedObjects.Resolve(timeline));
        originalCameraAction = timeline.LastOrDefault(action => action is { Command: TimelineCommand.CameraMove, StartTime: 0 });
        baseTimeline = [.. timeline.Where(action => action.Command != TimelineCommand.CameraMove && action.Reference is null)];
        (baseSteps, baseStepsOfOtherSex) = (StepsOf(timeline), StepsOf(forOtherSex));
        IsFromGoTo = goTo;
    }

    public bool IsFromGoTo { get; }

    /// <summary>The view that the isolation was made in; null for any other base.</summary>
    public TimelineScript? IsolatedFrom { get; init; }

    public bool IsFromIsolate => IsolatedFrom != null;

    /// <summary>What Reset view leads back to, once there are steps.</summary>
    public TimelineScript? Opening => currentAction < 0 ? null : originalTimeline;

    public string baseGender { get; } = GenderController.Required.getGender();

    /// <summary>The extra scene that was loaded when the base was made; "" for none.</summary>
    public string baseScene { get; } = guiMenu.Required.GetCurrExtraScene();

    /// <summary>The step that is shown; -1 is the base itself.</summary>
    public int currentAction { get; private set; } = -1;

    private static ObjectInspectionCamera Orbit => ObjectInspectionCamera.Required;

    public bool ShouldUndoBeAvailable() => currentAction >= 0 || IsFromGoTo;

    public bool ShouldRedoBeAvailable() => currentAction < historyActionList.Count - 1;

    /// <summary>Appends a step for what has just happened on screen, and drops what could have been redone.</summary>
    public void RecordAction(HistoryStep step)
    {
        currentAction++;
        historyActionList.RemoveRange(currentAction, historyActionList.Count - currentAction);
        historyActionList.Add(step);
        savedCamera = null;
        (step.State, step.SharedStructures) = (BodyState.Take(), SharedStructure.OnScreen());
        step.Framing = CameraFunctions.Required.Framing;
        AddSideEffects(step);
    }

    public void Clear()
    {
        historyActionList.Clear();
        currentAction = -1;
    }

    public bool HasGenderBeenToggled(int actionIndex) => historyActionList.Take(actionIndex + 1).Count(step => step.SwapsGender) % 2 == 1;

    /// <summary>The camera is the present one, except at the base itself when the original is asked for.</summary>
    public TimelineScript GenerateTimelineAtAction(int actionIndex, bool requireOriginalCameraAction = false,
        bool shouldIgnoreSelection = false)
    {
        // The order of the tree is not the order of selecting, and what is selected last is what the info box describes.
        string? describedId = actionIndex < 0
            ? originalTimeline.LastOrDefault(action => action.Command == TimelineCommand.Select)?.StructureId
            : null;
        TimelineAction[] actions = [.. TreeAt(actionIndex).Actions(shouldIgnoreSelection)];
        var shared = SharedStructuresAt(actionIndex).Select(one => one with { IsSelected = one.IsSelected && !shouldIgnoreSelection });
        return new([
            CameraAt(actionIndex, requireOriginalCameraAction),
            .. baseTimeline,
            .. actions,
            .. SharedStructure.Corrections(actions, shared),
            .. describedId is null ? Array.Empty<TimelineAction>() : [TimelineAction.On(TimelineCommand.Select, describedId)],
        ]);
    }

    public TimelineScript GenerateCurrentTimeline(bool shouldIgnoreSelection = false, bool useOriginalCameraAngle = false) =>
        GenerateTimelineAtAction(currentAction, useOriginalCameraAngle, shouldIgnoreSelection);

    /// <summary>Appends a step for each deed of somebody else. They show when the current step is next played.</summary>
    public void AddActionsFromNetwork(IEnumerable<HistoryAction> actions)
    {
        historyActionList.RemoveRange(currentAction + 1, historyActionList.Count - currentAction - 1);
        historyActionList.AddRange(actions.Select(action => new HistoryStep { Actions = { [action.actionID] = action } }));
        currentAction = historyActionList.Count - 1;
    }

    /// <summary>Remembers the camera, so that the next replay of this step looks exactly like now.</summary>
    public TimelineScript SaveCurrentActionTimelineForEasyLoad()
    {
        savedCamera = Orbit.GetCameraAction();
        return GenerateCurrentTimeline();
    }

    public void GoToPreviousAction() => GoToAction(currentAction - 1, CameraFor(historyActionList[currentAction].CameraMove?.From));

    public void GoToNextAction() => GoToAction(currentAction + 1, CameraFor(historyActionList[currentAction + 1].CameraMove?.To));

    public void GoToOriginalAction() => GoToAction(-1, CameraAt(-1, useOriginal: true));

    public TimelineScript GoToCurrentAction(bool useOriginalCameraAngle = false, TimelineOptions? options = null) =>
        GoToAction(currentAction, savedCamera ?? CameraAt(currentAction, useOriginalCameraAngle), options);

    internal static void ToggleGender() => GenderController.Required.setGender(
        GenderController.Required.IsGenderMale() ? GenderController.Female : GenderController.Male, skipGenderTimelineSwitch: true);

    // A camera in flight goes on to where it was heading.
    private static TimelineAction CameraFor(CameraPose? pose) => Orbit.ActionFor(pose ?? CameraFunctions.Required.Destination);

    /// <summary>
    /// A script that neither shows nor hides is made for an extra scene as it ships, and could not take back what is done to that.
    /// </summary>
    private static TimelineScript WithExtraScene(TimelineScript script)
    {
        bool saysWhatIsShown = script.Has(TimelineCommand.EnableRender) || script.Has(TimelineCommand.DisableRender);
        if (saysWhatIsShown || ExtraScenes.Required.Root is not { } root) return script;
        return new([.. TimelineAction.OnEach(TimelineCommand.EnableRender, root.Children.Where(TimelineLinkFunctions.IsStructure)), .. script]);
    }

    /// <summary>A view was rewritten for one sex when it was opened, and only its own words tell what it shows in the other.</summary>
    private TimelineScript ForOtherSex(TimelineScript timeline)
    {
        GenderController sex = GenderController.Required;
        string other = sex.IsGenderMale() ? GenderController.Female : GenderController.Male;
        return sex.ConvertTimelineToGender(view.timeline, baseGender) == timeline.ToString()
            ? sex.ConvertTimelineToGender(TimelineScript.Parse(view.timeline), other)
            : timeline;
    }

    private static List<HistoryStep> StepsOf(TimelineScript timeline)
    {
        bool startsFromAll = !timeline.Has(TimelineCommand.EnableRender) && timeline.Has(TimelineCommand.DisableRender);
        return
        [
            .. startsFromAll ? [HistoryStep.ShowingAll()] : Array.Empty<HistoryStep>(),
            .. timeline.Where(action => action is { Reference: not null, StartTime: 0 }).Select(StepOf),
        ];
    }

    private static HistoryStep StepOf(TimelineAction action)
    {
        var step = new HistoryStep();
        step.Set(action.StructureId ?? action.Reference!, action.Command.Look(), action.Command.Selects());
        return step;
    }

    private TimelineScript GoToAction(int actionIndex, TimelineAction camera, TimelineOptions? options = null)
    {
        GenderController sex = GenderController.Required;
        if (HasGenderBeenToggled(currentAction) != HasGenderBeenToggled(actionIndex))
            ToggleGender();

        TimelineScript state = actionIndex < 0 ? originalTimeline : GenerateTimelineAtAction(actionIndex);
        var script = new TimelineScript([camera, .. state.Without(TimelineCommand.CameraMove)]);
        if (ContentModes.Has(ModeTraits.LiesOnTable))
            script = TimelineManagerFunctions.FacingLikeTheLabTable(script);

        (currentAction, savedCamera) = (actionIndex, null);
        CameraFunctions.Required.Framing = historyActionList.ElementAtOrDefault(actionIndex)?.Framing ?? originalFraming;
        ViewLoader.Required.CurrentView = view;
        BodyState? exactState = historyActionList.ElementAtOrDefault(actionIndex)?.State;
        bool isForOtherSex = (exactState?.Gender ?? baseGender) != sex.getGender();
        guiMenu.Required.ReloadSceneFromPreviousView(baseScene, isForOtherSex
            ? sex.ConvertTimelineToGender(script, sex.getGender())
            : script,
            (options ?? TimelineOptions.None) with { ExactState = exactState });
        return script;
    }

    private TimelineAction CameraAt(int actionIndex, bool useOriginal) =>
        (actionIndex < 0 && useOriginal ? originalCameraAction : null) ?? Orbit.GetCameraAction();

    private SharedStructure[] SharedStructuresAt(int actionIndex) =>
        actionIndex >= 0 ? historyActionList[actionIndex].SharedStructures
        : originalTimeline.Has(TimelineCommand.EnableRender) ? SharedStructure.After(originalTimeline)
        : [];

    private HistoryTree TreeAt(int actionIndex)
    {
        bool isInOtherSex = GenderController.Required.getGender() != baseGender;
        return new((isInOtherSex ? baseStepsOfOtherSex : baseSteps).Concat(historyActionList.Take(actionIndex + 1)));
    }

    /// <summary>A deed can change more or less than it names: sets show and hide as one. What is on screen has the last word.</summary>
    private void AddSideEffects(HistoryStep step)
    {
        HistoryTree tree = TreeAt(currentAction);

        // A command on the hidden copy of a shared structure would reach the other; those are put right after the tree.
        foreach (SceneObject structure in BodyState.Structures().Where(part =>
            !BodyState.IsOfOtherSex(part) && SystemLoader.Required.DuplicateOf(part) is null))
        {
            AlphaState alpha = BodyHighlightManager.Required.AlphaState(structure);
            if (tree.AlphaOf(structure) == alpha)
                continue;

            // Moved to the end, where no group named by the same step can overrule it.
            string id = UtilityFunctions.getID(structure);
            step.Actions.Remove(id, out HistoryAction? named);
            step.Set(id, alpha, named?.selected);
        }
    }
}
