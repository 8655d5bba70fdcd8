namespace Veltis.Body;

/// <summary>
/// The camera that orbits the body. Its pose lives in the space of its parent, the rig; turning the rig
/// lays the body on the dissection table without moving a single structure.
/// </summary>
[Order(Controls.StepOrder + 2)]
public sealed partial class ObjectInspectionCamera : Singleton<ObjectInspectionCamera>
{
    private const float OutsideRadius = 12.5f;
    private const float DefaultLimit = 75;

    private bool limitRotation;
    private float xMin = -DefaultLimit, xMax = DefaultLimit, yMin = -DefaultLimit, yMax = DefaultLimit;
    private float initialDistance;
    private TaskHandle? rigTurn;

    /// <summary>Raised after a placement with the zoom slider's value: 0 at the far limit, 1 at the deepest point.</summary>
    public Signal<float> zoomChanged { get; } = new();

    public Camera MainCamera { get; private set; } = null!;
    public Light MainLight { get; private set; } = null!;
    public Camera GlassBodyCamera { get; private set; } = null!;
    public Bloom BloomComponent => MainCamera.Bloom;

    // Setting one of these stores it; only UpdateCamera moves the camera.
    public Vector3 PivotPosition { get; set; }
    public float X { get; set; }
    public float Y { get; set; }
    public float Z { get; set; }
    public float DistanceFromPivot { get; set; }

    /// <summary>Somebody else places the camera's object and answers the gestures. The pose is kept for when they let go.</summary>
    public bool IsHeld { get; set; }

    public CameraPose Pose => new(PivotPosition, X, Y, DistanceFromPivot);

    /// <summary>With <see cref="DistanceMax"/> it defines the zoom units of scripts; it does not stop the camera.</summary>
    public float DistanceMin => 0.1f;
    public float DistanceMax => 12.5f;
    public float MaxDistanceFromPivot => OutsideRadius;
    public float MaxDistancePastPivot { get; private set; }

    // The capsule around the body whose far wall stops the zoom. In the lab the body lies.
    public float InsideRadius => ContentModes.Has(ModeTraits.LiesOnTable) ? 3.25f : 1.5f;
    public float InsideHeight => ContentModes.Has(ModeTraits.LiesOnTable) ? 1.5f : 3.25f;

    private SceneObject Rig => Object.Parent!;

    public void UpdateCamera(CameraPose pose, bool ignoreJoystickUpdate = false)
    {
        PivotPosition = pose.Pivot;
        X = Limited(pose.X, xMin, xMax);
        Y = Limited(pose.Y, yMin, yMax);
        MaxDistancePastPivot = RoomPastPivot(Pose);
        DistanceFromPivot = ClampDistance(pose.Distance);

        if (IsHeld) return;
        Object.LocalEuler = new(Y, X, Z);
        Object.LocalPosition = PivotPosition - Vector3.Transform(Vector3.UnitZ, Object.LocalRotation) * DistanceFromPivot;
        if (!ignoreJoystickUpdate)
            zoomChanged.Raise(1 - (DistanceFromPivot + MaxDistancePastPivot) / (MaxDistancePastPivot + MaxDistanceFromPivot));
    }

    public void UpdateCamera(float dist, Vector3 newPivot, float xAngle, float yAngle, bool ignoreJoystickUpdate = false) =>
        UpdateCamera(new CameraPose(newPivot, xAngle, yAngle, dist), ignoreJoystickUpdate);

    public void UpdateCamera(float dist, Vector3 newPivot, bool ignoreJoystickUpdate = false) =>
        UpdateCamera(dist, newPivot, X, Y, ignoreJoystickUpdate);

    public void UpdateCamera(float dist, bool ignoreJoystickUpdate = false) => UpdateCamera(dist, PivotPosition, ignoreJoystickUpdate);

    public void UpdateCamera(Vector3 newPivot, bool ignoreJoystickUpdate = false) =>
        UpdateCamera(DistanceFromPivot, newPivot, ignoreJoystickUpdate);

    public void resetCamera()
    {
        Z = 0;
        UpdateCamera(initialDistance, Vector3.Zero, 0, 0);
    }

    /// <summary>Takes effect at the next placement. An axis whose bounds are both 0 stays free.</summary>
    public void LimitRotation(bool val, float xMin = -DefaultLimit, float xMax = DefaultLimit, float yMin = -DefaultLimit,
        float yMax = DefaultLimit) =>
        (limitRotation, this.xMin, this.xMax, this.yMin, this.yMax) = (val, xMin, xMax, yMin, yMax);

    /// <summary>A world point as a pivot.</summary>
    public Vector3 ToRigSpace(Vector3 worldPoint) => Rig.ToLocalPoint(worldPoint);

    public Vector3 GetParentRotation() => Rig.Euler;

    public void SetParentRotation(Vector3 rot)
    {
        rigTurn?.Stop();
        Rig.Euler = rot;
    }

    public void ResetParentRotation() => SetParentRotation(Vector3.Zero);

    /// <summary>Turns the rig in one second, each angle as a plain number.</summary>
    public void AnimateParentRotation(Vector3 rot)
    {
        rigTurn?.Stop();
        rigTurn = StartTask(TurnRig(GetParentRotation(), rot));
    }

    protected override void Wake()
    {
        MainCamera = Get<Camera>()!;
        MainLight = Object.Child(CameraRig.KeyLightName)!.Get<Light>()!;
        GlassBodyCamera = Object.Child(CameraRig.GlassBodyCameraName)!.Get<Camera>()!;

        Vector3 angles = Object.LocalEuler;
        Z = angles.Z;
        initialDistance = OutsideRadius - InsideRadius;
        UpdateCamera(initialDistance, Vector3.Zero, angles.Y, angles.X);

        // Nothing is drawn until the first view has been loaded.
        MainCamera.CullingMask = 0;
        SubscribeToControls();
    }

    private IEnumerator<Wait> TurnRig(Vector3 from, Vector3 to)
    {
        for (float t = 0; t < 1; t += Clock.Delta)
        {
            Rig.Euler = Vector3.Lerp(from, to, t);
            yield return Wait.NextFrame;
        }
        Rig.Euler = to;
    }

    private float Limited(float angle, float min, float max) =>
        !limitRotation || (min == 0 && max == 0) ? angle : angle > max ? max : MathF.Max(angle, min);

    private float ClampDistance(float distance) => Math.Clamp(distance, -MaxDistancePastPivot, MaxDistanceFromPivot);

    private float RoomPastPivot(CameraPose pose)
    {
        Vector3 forward = Vector3.Transform(Vector3.UnitZ, Angles.FromEuler(pose.Y, pose.X, Z));
        Vector3 wall = PemrodCapsuleMath.FindIntersectionPointsInCapsule(pose.Pivot, forward, InsideRadius, InsideHeight);
        if (wall == Vector3.Zero)
            wall = PemrodCapsuleMath.GetIntersectionBetweenLineAndSphere(pose.Pivot, pose.Pivot + forward * OutsideRadius * 2, Vector3.Zero,
                OutsideRadius);

        // A pivot that a link put absurdly far away leaves no direction to measure in.
        float room = Vector3.Distance(pose.Pivot, wall);
        return float.IsFinite(room) ? room : 0;
    }
}
