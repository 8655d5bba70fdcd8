namespace Veltis.Timeline;

/// <summary>
/// Plays timeline scripts. A load clears what the last view left and applies the script's first keyframe
/// within the call; the camera goes on moving, and the ready event follows one frame later.
/// </summary>
[MainScenePart]
public sealed partial class TimelineManagerFunctions : Singleton<TimelineManagerFunctions>
{
    /// <summary>The timeline-ready event, once for every load. Listen with <c>Once</c>.</summary>
    public Signal onInitTimeline { get; } = new();

    /// <summary>The same, last of all, and not for a change of sex.</summary>
    public Signal onTimelineInitComplete { get; } = new();

    /// <summary>Raised before a script that turns the rig is played: such a script is a view of the dissection lab.</summary>
    public Signal<TimelineScript> onLabScript { get; } = new();

    /// <summary>Raised with a script whose camera has been set up, before its first keyframe is played.</summary>
    public Signal<TimelineScript> scriptStarted { get; } = new();

    /// <summary>False until the first load is complete.</summary>
    public bool initialized { get; set; }

    /// <summary>Scripts loaded since the start, or since the last empty one.</summary>
    public int setLayer { get; private set; }

    public List<Keyframe> keyframes { get; private set; } = [];

    public int lastExecutedFrame { get; private set; }

    /// <summary>What is selected or shown meanwhile is the script's choice, and not the user's.</summary>
    public bool IsSettingUp { get; private set; }

    /// <summary>What the keyframe played last has switched off, by structure id.</summary>
    public IReadOnlyDictionary<string, SceneObject> disabledObjects => keyframes.ElementAtOrDefault(lastExecutedFrame)?.Disabled ?? [];

    /// <summary>What the user changed since the load, so that a later keyframe respects it: 0 shown, 1 faded, 2 hidden.</summary>
    public Dictionary<string, int> visibilityHash { get; } = [];

    /// <summary>The same for the selection: 1 selected, 0 deselected.</summary>
    public Dictionary<string, int> selectionHash { get; } = [];

    private static ObjectInspectionCamera Orbit => ObjectInspectionCamera.Required;

    /// <summary>False when the text is not a script: then the error is in the log and nothing has changed.</summary>
    public bool initTimeline(string script, TimelineOptions? options = null)
    {
        if (!TimelineScript.TryParse(script, out TimelineScript? parsed))
            return false;

        Play(parsed, options);
        return true;
    }

    public void Play(TimelineScript script, TimelineOptions? options = null)
    {
        options ??= TimelineOptions.None;
        script = NamedObjects.Resolve(script);
        if (options.FollowsLabTable)
            script = FacingLikeTheLabTable(script);
        if (script.Has(TimelineCommand.Rotate) && !options.IsReturnFromDetails)
            onLabScript.Raise(script);

        IsSettingUp = true;
        ClearScene(script);
        SetUpCamera(script, keepsRigRotation: options.KeepsRigRotation);
        scriptStarted.Raise(script);
        keyframes = Keyframe.Of(script);
        setLayer = script.Count == 0 ? 0 : setLayer + 1;
        executeKeyframe(0);
        options.ExactState?.Restore();
        IsSettingUp = false;
        StartTask(Complete(options, isFirst: setLayer == 1));
    }

    /// <summary>Plays a script over what is shown and selected now, and tells nobody.</summary>
    public IEnumerator<Wait> initOthersTimeline(TimelineScript script)
    {
        initialized = false;
        if (script.Has(TimelineCommand.Rotate))
            onLabScript.Raise(script);

        ForgetScript();
        SetUpCamera(script, keepsRigRotation: false);
        keyframes = Keyframe.Of(NamedObjects.Resolve(script));
        executeKeyframe(0);
        yield return Wait.NextFrame;
        initialized = true;
    }

    /// <summary>Lets go of the last script and of the objects that it named. What is on screen stays.</summary>
    public void ForgetScript()
    {
        keyframes = [];
        VisibilityFunctions.Required.addedObjects = [];
        visibilityHash.Clear();
        selectionHash.Clear();
    }

    /// <summary>The script with the body lying the way the dissection table lies now.</summary>
    public static TimelineScript FacingLikeTheLabTable(TimelineScript script) => new(script.Select(action =>
        action.Command == TimelineCommand.Rotate && IsLabFacing(action.Vector) && action.Vector != Orbit.LabFacing
            ? TimelineAction.Rotation(Orbit.LabFacing)
            : action));

    private static bool IsLabFacing(Vector3 angles) =>
        angles == ObjectInspectionCamera.LabFaceUp || angles == ObjectInspectionCamera.LabFaceDown;

    private static void SetUpCamera(TimelineScript script, bool keepsRigRotation)
    {
        if (!ContentModes.Has(ModeTraits.ShowsSlices))
            Orbit.LimitRotation(false);
        if (!keepsRigRotation)
            Orbit.ResetParentRotation();

        foreach (TimelineAction action in script)
        {
            if (action.Command == TimelineCommand.Rotate)
                Orbit.SetParentRotation(action.Vector);
            else if (action is { Command: TimelineCommand.LimitCamera, Values: [var xMin, var xMax, var yMin, var yMax] })
                Orbit.LimitRotation(true, xMin, xMax, yMin, yMax);
        }
    }

    /// <summary>A script that shows things starts from nothing, one that only hides things from everything.</summary>
    private void ClearScene(TimelineScript script)
    {
        SelectionFunctions.Required.deselectAll(SelectionFunctions.DoNotUpdateContentBox, force: true);
        if (script.Has(TimelineCommand.EnableRender))
            VisibilityFunctions.Required.hideAllSystems();
        else if (script.Has(TimelineCommand.DisableRender))
            GUIFunctions.Required.showAll(GUIFunctions.InitTimeline);
        else
            VisibilityFunctions.Required.hideAllSystems(VisibilityFunctions.KeepExtraScene);

        ForgetScript();
    }

    private IEnumerator<Wait> Complete(TimelineOptions options, bool isFirst)
    {
        yield return Wait.NextFrame;
        if (isFirst)
            GenderController.Required.ApplyMasks();

        initialized = true;
        onInitTimeline.Raise();
        SelectionFunctions.Required.selectionChanged.Raise();
        options.OnCompletion?.Invoke();
        if (!options.IsGenderSwap)
            onTimelineInitComplete.Raise();
    }
}
