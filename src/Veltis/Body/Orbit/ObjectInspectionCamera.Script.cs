namespace Veltis.Body;

// The camera as timeline scripts write it.
public sealed partial class ObjectInspectionCamera
{
    private const float ZoomUnits = 57;

    public static readonly Vector3 LabFaceUp = new(0, 90, 268);
    public static readonly Vector3 LabFaceDown = new(0, 270, 272);

    /// <summary>How the body lies on the dissection table. The lab keeps it; scripts that are written or replayed follow it.</summary>
    public bool IsLabTableFaceUp { get; set; } = true;

    /// <summary>How the view would stand in a room, where it says so. Scripts that are written carry it on.</summary>
    public TimelineAction? ArConfigAction { get; set; }

    public Vector3 LabFacing => IsLabTableFaceUp ? LabFaceUp : LabFaceDown;

    /// <summary>A distance in the zoom units of scripts; a difference of distances unless <paramref name="isFullDistance"/>.</summary>
    public float ModifyDistanceForOldFieldOfView(float val, bool isFullDistance = true) =>
        isFullDistance ? (val - DistanceMin) * ZoomUnits / DistanceMax + 1 : val * ZoomUnits / DistanceMax;

    /// <summary>Zoom units back to a distance.</summary>
    public float ModifyDistanceForNewFieldOfView(float val, bool isFullDistance = true) =>
        isFullDistance ? DistanceMin + (val - 1) * DistanceMax / ZoomUnits : DistanceMax * val / ZoomUnits;

    public string GetCameraString(bool fromGAL = false) =>
        GetCameraAction() + (fromGAL ? TimelineAction.Rotation(LabFacing).ToString() : "");

    public string GetLimitRotationString() => GetLimitAction()?.ToString() ?? "";

    public TimelineAction GetCameraAction() => ActionFor(Pose);

    /// <summary>Null while the rotation is free.</summary>
    public TimelineAction? GetLimitAction() =>
        limitRotation ? TimelineAction.WithValues(TimelineCommand.LimitCamera, xMin, xMax, yMin, yMax) : null;

    public TimelineAction ActionFor(CameraPose pose)
    {
        var pivot = new Vector3(ScriptNumber.Round(pose.Pivot.X), ScriptNumber.Round(pose.Pivot.Y), ScriptNumber.Round(pose.Pivot.Z));
        var rounded = new CameraPose(pivot, ScriptNumber.Round(pose.X), ScriptNumber.Round(pose.Y), pose.Distance);

        // Rounding the pivot moves the far wall a little. A zoom beyond it would come back as another number.
        float deepestZoom = MathF.Ceiling(ModifyDistanceForOldFieldOfView(-RoomPastPivot(rounded)) * 1000) / 1000;
        float zoom = MathF.Max(ScriptNumber.Round(ModifyDistanceForOldFieldOfView(pose.Distance)), deepestZoom);
        return TimelineAction.WithValues(TimelineCommand.CameraMove, pivot.X, pivot.Y, pivot.Z, rounded.X, rounded.Y, zoom);
    }

    public CameraPose PoseOf(TimelineAction cameraMove) =>
        new(cameraMove.Vector, cameraMove.Values[3], cameraMove.Values[4], ModifyDistanceForNewFieldOfView(cameraMove.Values[5]));

    /// <summary>
    /// A view of what was chosen on the dissection table: the body stays as it lies, and is seen from where the camera is now.
    /// </summary>
    /// <param name="centre">The middle of what the view shows, in the world.</param>
    /// <param name="keepsPose">The camera does not even move to that middle.</param>
    public TimelineScript AsLying(TimelineScript view, Vector3 centre, bool keepsPose = false)
    {
        if (view.FirstOrDefault(action => action.Command == TimelineCommand.CameraMove) is not { } own) return view;
        SetParentRotation(LabFacing);
        TimelineAction[] camera = keepsPose ? [] : [ActionFor(Pose with { Pivot = ToRigSpace(centre), Distance = PoseOf(own).Distance })];
        return new([TimelineAction.Rotation(LabFacing), .. camera, .. view.Without(TimelineCommand.CameraMove)]);
    }
}
