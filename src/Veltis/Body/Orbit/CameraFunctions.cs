namespace Veltis.Body;

/// <summary>Moves the orbit camera evenly from where it is to another pose. The user's gestures are ignored meanwhile.</summary>
public sealed partial class CameraFunctions : Singleton<CameraFunctions>
{
    /// <summary>Input waits for a move, and its length may come from a link.</summary>
    private const float LongestSeconds = 10;

    /// <summary>On a slice, whose picture is shrunk to fit beside its panel, a speck is nothing without its neighbours.</summary>
    private const float LeastDistanceOnSlice = 1.2f;

    private CameraPose from;
    private double animationStartTime;
    private bool isCentering;

    /// <summary>Where the last double tap led, and from where.</summary>
    private (SceneObject Structure, CameraPose Pose, (CameraPose Pose, Framing Framing) Before)? closeUp;

    public bool animating { get; private set; }

    public float defaultDuration { get; set; } = 1;

    public float animationDuration { get; set; }

    // The pose that the next or running animation goes to.
    public Vector3 aniPivotPosition { get; set; }
    public float aniX { get; set; }
    public float aniY { get; set; }
    public float aniDistance { get; set; }

    // The box that VisibilityFunctions.calculateGroupCenter widens.
    public Vector3 groupMin { get; set; } = new(100);
    public Vector3 groupMax { get; set; }

    /// <summary>Raised when an animation reaches its target, not when it is stopped.</summary>
    public Signal onAnimationComplete { get; } = new();

    /// <summary>
    /// Raised at the end of a double tap's move with the poses before and after it, which makes it a step of the
    /// history.
    /// </summary>
    public Signal<CameraPose, CameraPose> onStructureCentered { get; } = new();

    /// <summary>Raised when the picture is to slide into another <see cref="Framing"/>.</summary>
    public Signal reframed { get; } = new();

    public Framing Framing
    {
        get;
        set
        {
            if (value == field) return;
            field = value;
            reframed.Raise();
        }
    } = Framing.None;

    /// <summary>Where the camera will be when it has come to rest.</summary>
    public CameraPose Destination => animating ? Target : Orbit.Pose;

    private static ObjectInspectionCamera Orbit => ObjectInspectionCamera.Required;

    /// <summary>What a double tap has brought close. Null once the user has moved on.</summary>
    public SceneObject? CloseUpOn => BeforeCloseUp != null && closeUp?.Structure is { } structure && structure.Alive() ? structure : null;

    /// <summary>Null once the user has moved on.</summary>
    private (CameraPose Pose, Framing Framing)? BeforeCloseUp => closeUp is { } last && last.Pose.IsAt(Destination) ? last.Before : null;

    private CameraPose Target
    {
        get => new(aniPivotPosition, aniX, aniY, MathF.Min(aniDistance, Orbit.DistanceMax));
        set => (aniPivotPosition, aniX, aniY, aniDistance) = value;
    }

    /// <summary>Replaces a running animation. With no time to take, the camera is there before the call returns.</summary>
    public void AnimateTo(CameraPose pose, float seconds)
    {
        (Target, animationDuration) = (pose, MathF.Min(seconds, LongestSeconds));
        AnimateCamera();
    }

    /// <summary>Sets off from the present pose towards the prepared one.</summary>
    public void AnimateCamera()
    {
        (from, animationStartTime) = (Orbit.Pose, Clock.Time);
        (animating, isCentering) = (true, false);
        if (animationDuration <= 0 || from.IsAt(Target))
            FinishAnimation();
    }

    /// <summary>Goes to the prepared pose in <paramref name="t"/> seconds, and says so in the log.</summary>
    public void DoAnimation(float t) => DoAnimation(Target, t);

    public void DoAnimation(CameraPose pose, float t)
    {
        Log.Message("DoAnimation: " + ScriptNumber.Write(t));
        AnimateTo(pose, t);
    }

    /// <param name="camDist">In the zoom units of scripts.</param>
    public void DoCameraAnimation(float xRot, float yRot, float camDist, Vector3 pivPos, float time) =>
        AnimateTo(new(pivPos, xRot, yRot, Orbit.ModifyDistanceForNewFieldOfView(camDist)), time);

    /// <summary>
    /// The double tap: brings a structure close, and from there leads back, for not every view offers a history or a reset.
    /// </summary>
    public void CenterOnStructure(SceneObject structure)
    {
        if (VisibilityFunctions.BoundsOf(structure).IsEmpty)
            return;

        CameraPose pose = PoseToFrame(structure, Orbit.X, Orbit.Y);
        if (ContentModes.Has(ModeTraits.ShowsSlices)) pose = pose with { Distance = MathF.Max(pose.Distance, LeastDistanceOnSlice) };
        PemrodAnalyticsWrapper.doEventHit("Gestures", "Double tap");
        if (pose.IsAt(Destination)) LeaveCloseUp();
        else
        {
            closeUp = (structure, pose, BeforeCloseUp ?? (Destination, Framing));
            AnimateTo(pose, defaultDuration);
        }
        isCentering = true;
    }

    /// <summary>Frames a box in the world from the present angles.</summary>
    public void CenterOnStructure(Vector3 bounds, Vector3 center) =>
        AnimateTo(PoseToFrame(Bounds.Around(center, bounds), Orbit.X, Orbit.Y), defaultDuration);

    /// <summary>Goes back to where the double tap came from, unless the user has moved on since.</summary>
    public void LeaveCloseUp()
    {
        if (BeforeCloseUp is not { } before) return;
        Framing = before.Framing;
        AnimateTo(before.Pose, defaultDuration);
    }

    /// <summary>Makes a double tap's move a step of the history now, although it is still under way.</summary>
    public void ReportCentering()
    {
        if (!animating || !isCentering)
            return;
        isCentering = false;
        onStructureCentered.Raise(from, Target);
    }

    /// <summary>Leaves the camera where it is.</summary>
    public void CameraStop() => animating = false;

    protected override void Wake() => InputGate.Close(this, "camera animation", InputKinds.Model, when: () => animating);

    protected override void Step()
    {
        if (!animating)
            return;

        float t = (float)(Clock.Time - animationStartTime) / animationDuration;
        if (t >= 1 || Orbit.Pose.IsAt(Target))
            FinishAnimation();
        else
            Orbit.UpdateCamera(CameraPose.Lerp(from, Target, t));
    }

    private void FinishAnimation()
    {
        Orbit.UpdateCamera(Target);
        animating = false;
        if (isCentering)
            onStructureCentered.Raise(from, Orbit.Pose);
        onAnimationComplete.Raise();
    }
}
