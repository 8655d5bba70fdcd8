namespace Veltis.Timeline;

/// <summary>Views are framed for a screen that is wider than high. On a narrow one the camera steps back until the subject fits.</summary>
public static class ViewFitting
{
    /// <summary>Of half the screen's width.</summary>
    private const float Filled = 0.96f;

    /// <summary>The view's scene must be there.</summary>
    public static QuickviewObject ForThisScreen(QuickviewObject view)
    {
        if (Screen.IsLandscape || !TimelineScript.TryParse(view.timeline, out var script)) return view;
        var index = view.scene == "" ? XMLFunctions.Required.objectIDHash : XMLFunctions.Required.extraObjectIDHash;
        Bounds[] subject = [.. view.associatedStructures.Select(index.GetValueOrDefault).OfType<SceneObject>()
            .SelectMany(structure => structure.SelfAndDescendants()).Where(UtilityFunctions.HasRenderer)
            .Select(VisibilityFunctions.BoundsOf)];
        var rig = script.LastOrDefault(action => action.Command == TimelineCommand.Rotate)?.Vector ?? default;
        var fitted = script.Select(action => action.Command == TimelineCommand.CameraMove ? SteppedBack(action, rig, subject) : action);
        return view with { timeline = new TimelineScript(fitted).ToString() };
    }

    private static TimelineAction SteppedBack(TimelineAction move, Vector3 rigAngles, Bounds[] subject)
    {
        var orbit = ObjectInspectionCamera.Required;
        var pose = orbit.PoseOf(move);
        var toEye = Matrix4x4.CreateFromQuaternion(Quaternion.Inverse(Angles.FromEuler(rigAngles.X, rigAngles.Y, rigAngles.Z)))
            * Matrix4x4.CreateTranslation(-pose.Pivot) * Matrix4x4.CreateFromQuaternion(Quaternion.Inverse(Angles.FromEuler(pose.Y,
                pose.X, 0)));
        float slope = Filled * MathF.Tan(float.DegreesToRadians(orbit.MainCamera.FieldOfView / 2)) * Screen.Width / Screen.Height;
        float needed = subject.Select(box => box.Transformed(toEye))
            .Aggregate(0f, (most, box) => MathF.Max(most, MathF.Max(box.Max.X, -box.Min.X) / slope - box.Center.Z));
        return needed > pose.Distance ? orbit.ActionFor(pose with { Distance = MathF.Min(needed, orbit.MaxDistanceFromPivot) }) : move;
    }
}
