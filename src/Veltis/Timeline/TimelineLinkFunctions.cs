namespace Veltis.Timeline;

/// <summary>What a walk over a part of the body found, with groups standing for their members wherever they can.</summary>
public sealed class ObjectStatusResult
{
    public List<SceneObject> enabledObjects { get; set; } = [];

    public List<SceneObject> transparentObjects { get; set; } = [];

    /// <summary>The walked object can be written as shown by itself.</summary>
    public bool allEnabled { get; set; }

    public bool allTransparent { get; set; }
}

/// <summary>Writes down what is on screen as a timeline script that brings it back exactly.</summary>
public static partial class TimelineLinkFunctions
{
    private static BodyHighlightManager Looks => BodyHighlightManager.Required;

    public static string GenerateTimeline() => Capture().Shortened().ToString();

    public static string GenerateRestingTimeline() => CaptureAtRest().Shortened().ToString();

    /// <summary>The view with the camera where it is going, and the body on the side that it is turning to, should they be under way.</summary>
    public static TimelineScript CaptureAtRest()
    {
        TimelineScript now = new([ObjectInspectionCamera.Required.ActionFor(CameraFunctions.Required.Destination), .. Capture().Skip(1)]);
        return TableObject.instance is { } table && table.IsFlipping()
            ? new(now.Select(action => action.Command == TimelineCommand.Rotate
                ? TimelineAction.Rotation(ObjectInspectionCamera.Required.LabFacing)
                : action))
            : now;
    }

    /// <summary>In this order: camera, rig, placement in a room, limits, what is shown, what of that is faded, what is selected.</summary>
    public static TimelineScript Capture()
    {
        ObjectInspectionCamera camera = ObjectInspectionCamera.Required;
        List<TimelineAction> actions = [camera.GetCameraAction()];
        if (Vector3.Round(camera.GetParentRotation()) is var rotation && rotation != Vector3.Zero)
            actions.Add(TimelineAction.Rotation(rotation));
        if (camera.ArConfigAction is { } placing)
            actions.Add(placing);
        if (camera.GetLimitAction() is { } limit)
            actions.Add(limit);
        if (World.Find(Main_QX.ComponentName) is not { } body)
            return new(actions);

        ObjectStatusResult status = CheckChildrenStatus(body);
        if (WidensBeyond(status.enabledObjects, Looks.IsVisible) || WidensBeyond(status.transparentObjects, Looks.IsFaded))
            actions.Add(TimelineAction.WithValues(TimelineCommand.Exact));
        actions.AddRange(TimelineAction.OnEach(TimelineCommand.EnableRender, status.enabledObjects));
        actions.AddRange(TimelineAction.OnEach(TimelineCommand.Transparent, status.transparentObjects));
        actions.AddRange(TimelineAction.OnEach(TimelineCommand.Select, SelectionRoots()));
        return new(actions);
    }

    /// <summary>The fewest objects that, selected in this order, give the present selection and the same last selected one.</summary>
    public static List<SceneObject> SelectionRoots()
    {
        SelectionFunctions selection = SelectionFunctions.Required;
        List<SceneObject> whole = [.. selection.SelectionOrder()
            .Where(entry => entry.Alive() && !BodyState.IsOfOtherSex(entry) && IsWhollySelected(entry))];
        HashSet<SceneObject> groups = [.. whole.Where(entry => !entry.HasRenderer())];
        bool IsInSelectedGroup(SceneObject? entry) => entry?.Parent is { } parent && (groups.Contains(parent) || IsInSelectedGroup(parent));

        // A copy that stands in for a member of a group goes first, or the group would take its own.
        SystemLoader loader = SystemLoader.Required;
        List<SceneObject> standIns =
            [.. loader.DuplicateStructures.Values.Where(copy => Looks.IsSelected(copy) && IsInSelectedGroup(loader.DuplicateOf(copy)))];
        return
        [
            .. standIns,
            .. whole.Where(entry => entry == selection.LastSelectedObject || !(IsInSelectedGroup(entry) || standIns.Contains(entry))),
        ];
    }

    public static bool IsStructure(SceneObject obj) =>
        obj.Name.Contains('#') && !obj.Name.Contains("PinOrigin") && !obj.Name.Contains("PinInsertion");

    public static ObjectStatusResult CheckChildrenStatus(SceneObject obj)
    {
        var result = new ObjectStatusResult();
        if (!obj.ActiveSelf)
            return result;

        // The other sex is left out altogether: what cannot be seen must not decide whether a group is whole.
        bool hasLook = obj.HasRenderer();
        bool isShown = !hasLook || Looks.IsVisible(obj), isFaded = !hasLook || Looks.IsFaded(obj);
        foreach (ObjectStatusResult child in obj.Children.Where(HoldsSomethingToSee).Select(CheckChildrenStatus))
        {
            result.enabledObjects.AddRange(child.enabledObjects);
            result.transparentObjects.AddRange(child.transparentObjects);
            isShown &= child.allEnabled;
            isFaded &= child.allTransparent;
        }

        (result.allEnabled, result.allTransparent) = (isShown && IsStructure(obj), isFaded && IsStructure(obj));
        if (result.allEnabled)
            result.enabledObjects = [obj];
        if (result.allTransparent)
            result.transparentObjects = [obj];
        return result;
    }

    private static bool HoldsSomethingToSee(SceneObject obj) => LeavesOf(obj).Any();

    internal static IEnumerable<SceneObject> LeavesOf(SceneObject obj) =>
        BodyState.IsOfOtherSex(obj) ? [] : obj.HasRenderer() ? [obj] : obj.Children.SelectMany(LeavesOf);

    private static bool IsWhollySelected(SceneObject entry) =>
        LeavesOf(entry).All(leaf => Looks.IsSelected(SystemLoader.Required.CopyInUse(leaf)));

    /// <summary>Whether a command on these would also reach companions that do not share their look just now.</summary>
    private static bool WidensBeyond(List<SceneObject> written, Func<SceneObject, bool> sharesLook) =>
        !written.SelectMany(VisibilityFunctions.Reach).Distinct().SelectMany(LeavesOf).All(sharesLook);
}
