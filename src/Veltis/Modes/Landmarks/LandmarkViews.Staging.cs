namespace Veltis.Modes;

// The structure stays clear of the info box, and a landmark that was chosen from a list is turned toward the eye.
public abstract partial class LandmarkViews<TSelf, TView> : IStagedMode
{
    /// <summary>The view's own side is left only for one that shows so many times as much of the landmark.</summary>
    private const float WorthTurning = 2.5f;

    /// <summary>What reaches farther toward the eye as it turns, is counted as if it reached so far.</summary>
    private const float MostOfDistance = 0.9f;

    private TaskHandle? staging;
    private Color? presented;

    public Vector2 Stage { get; private set; } = StageData.Usual;

    // The box grows and shrinks with each landmark's text, and the bone must not move from under the finger.
    float IStagedMode.LeastBoxHeight => 330;

    private static Quaternion RotationOf(Vector2 angles) =>
        ObjectInspectionCamera.Required.Object.Parent!.Rotation * Angles.FromEuler(angles.Y, angles.X, 0);

    /// <summary>Selects a landmark of the view that is opening, and sees to it that it is not on the far side.</summary>
    protected void Present(Color color)
    {
        presented = color;
        SelectFromSearch(color);
    }

    private IEnumerator<Wait> TakeStage(bool inLab)
    {
        yield return Wait.NextFrame;
        if (Paint is not { IsEmpty: false } paint || ContentModes.Has(ModeTraits.Augmented)) yield break;
        var camera = CameraFunctions.Required;
        CameraPose pose = camera.Destination;
        Vector2 angles = presented is { } color ? BestSide(paint, color, pose.Distance) : new(pose.X, pose.Y);
        if (angles != new Vector2(pose.X, pose.Y)) camera.AnimateTo(pose with { X = angles.X, Y = angles.Y }, camera.defaultDuration);

        // A resumed view may be close up, and is staged as it was when it opened.
        var orbit = ObjectInspectionCamera.Required;
        CameraPose own = inLab ? pose : TimelineScript.Parse(currentView!.fields.timeline)
            .Where(action => action.Command == TimelineCommand.CameraMove).Select(orbit.PoseOf).FirstOrDefault(pose);
        Stage = StageOf(paint, own);
    }

    private Vector2 BestSide(LandmarkPaint paint, Color color, float distance)
    {
        (Sight.Placed[] landmark, Sight.Placed[] rest) = (paint.Faces(other => other == color), paint.Faces(other => other != color));
        Vector3 centre = Centre;
        var sides = Vantage.Candidates().Select((side, index) =>
            (side.Angles, Rotation: RotationOf(side.Angles), Liking: index == 0 ? WorthTurning : side.Liking)).ToArray();
        return sides.AsParallel().AsOrdered().Select(side =>
        {
            var sight = new Sight(centre - Vector3.Transform(Vector3.UnitZ, side.Rotation) * distance, side.Rotation, landmark, rest);
            return (side.Angles, Worth: sight.Area * sight.Uncovered * side.Liking);
        }).ToArray().MaxBy(side => side.Worth).Angles;
    }

    /// <summary>The room in which the structure can be turned any way about the pivot.</summary>
    private static Vector2 StageOf(LandmarkPaint paint, CameraPose pose)
    {
        SceneObject rig = ObjectInspectionCamera.Required.Object.Parent!;
        Vector3 pivot = rig.ToWorldPoint(pose.Pivot), upright = rig.ToWorldVector(Vector3.UnitY);
        float most = pose.Distance * MostOfDistance;
        Vector2 reach = new(float.Epsilon);
        foreach (Renderer leaf in paint.Renderers)
        {
            foreach (PackedVertex vertex in leaf.Mesh!.Vertices)
            {
                // The eye stays upright: nothing comes farther to its side than it is from the upright axis.
                Vector3 place = leaf.Object.ToWorldPoint(vertex.Position) - pivot;
                float aside = Vector3.Cross(place, upright).Length(), radius = MathF.Min(place.Length(), most);
                reach = Vector2.Max(reach, new(LargestSlope(aside, radius, pose.Distance), LargestSlope(radius, radius, pose.Distance)));
            }
        }
        return reach / MathF.Tan(float.DegreesToRadians(ObjectInspectionCamera.Required.MainCamera.FieldOfView / 2));
    }

    /// <summary>How far beside the view axis, for each step ahead, a place is seen at most while it turns about the pivot.</summary>
    /// <param name="aside">It comes no farther from the axis than this.</param>
    private static float LargestSlope(float aside, float radius, float distance)
    {
        // Seen farthest out is where a line of sight touches the sphere on which the place moves.
        float touching = radius * MathF.Sqrt(1 - radius * radius / (distance * distance));
        float beside = MathF.Min(aside, touching);
        return beside / (distance - MathF.Sqrt(radius * radius - beside * beside));
    }
}
