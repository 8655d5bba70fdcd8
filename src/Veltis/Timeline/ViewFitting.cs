namespace Veltis.Timeline;

/// <summary>Views are framed for a wide screen. On a narrower one the camera steps back until the subject fits.</summary>
public static class ViewFitting
{
    /// <summary>From this ratio of its sides on, a screen has room for every view.</summary>
    private const float Wide = 1.45f;

    /// <summary>Of half the screen's width.</summary>
    private const float Filled = 0.96f;

    /// <summary>From nearer than it should stand, the camera sees the near side of things larger.</summary>
    private const float NearSideLooms = 0.95f;

    /// <summary>
    /// The view's scene must be there. A script cannot send the camera farther than so far; where that is not enough, the lens has to
    /// shrink the picture by the zoom of the view's framing.
    /// </summary>
    public static QuickviewObject ForThisScreen(QuickviewObject view)
    {
        if (Screen.Width >= Wide * Screen.Height || !TimelineScript.TryParse(view.timeline, out var script)) return view;
        var index = view.scene == "" ? XMLFunctions.Required.objectIDHash : XMLFunctions.Required.extraObjectIDHash;
        HashSet<string?> shown =
            [.. script.Where(action => action.Command == TimelineCommand.EnableRender).Select(action => action.StructureId)];
        Bounds[] subject =
        [
            .. view.associatedStructures.Select(index.GetValueOrDefault).OfType<SceneObject>()
                .SelectMany(structure => structure.SelfAndDescendants())
                .Where(leaf => leaf.HasRenderer() && UtilityFunctions.Lineage(leaf).Any(obj => shown.Contains(UtilityFunctions.getID(obj))))
                .Select(VisibilityFunctions.BoundsOf),
        ];
        var rig = script.LastOrDefault(action => action.Command == TimelineCommand.Rotate)?.Vector ?? default;
        float zoom = 1;
        var fitted = new TimelineScript(
            script.Select(action => action.Command == TimelineCommand.CameraMove ? SteppedBack(action, rig, subject, ref zoom) : action));
        return view with { timeline = fitted.ToString(), framing = new(Zoom: zoom) };
    }

    private static TimelineAction SteppedBack(TimelineAction move, Vector3 rigAngles, Bounds[] subject, ref float zoom)
    {
        var orbit = ObjectInspectionCamera.Required;
        var pose = orbit.PoseOf(move);
        var toEye = Matrix4x4.CreateFromQuaternion(Quaternion.Inverse(Angles.FromEuler(rigAngles)))
            * Matrix4x4.CreateTranslation(-pose.Pivot)
            * Matrix4x4.CreateFromQuaternion(Quaternion.Inverse(Angles.FromEuler(pose.Y, pose.X, 0)));
        float slope = Filled * MathF.Tan(float.DegreesToRadians(orbit.MainCamera.FieldOfView / 2)) * Screen.Width / Screen.Height;
        float needed = subject.Select(box => box.Transformed(toEye))
            .Aggregate(0f, (most, box) => MathF.Max(most, MathF.Max(box.Max.X, -box.Min.X) / slope - box.Center.Z));

        // What the author left outside a wide picture need not come into this one.
        needed = MathF.Min(needed, pose.Distance * Wide * Screen.Height / Screen.Width);
        if (needed <= pose.Distance) return move;

        float distance = MathF.Min(needed, orbit.DistanceMax);
        zoom = distance / needed * (needed > distance ? NearSideLooms : 1);
        return orbit.ActionFor(pose with { Distance = distance });
    }
}
