namespace Veltis.Ar;

/// <summary>
/// For as long as it lives it holds the program's cameras where the device is, and turns the gestures that would move them into moves of
/// the body. It steps after all that would slide or shrink the picture.
/// </summary>
[Order(int.MaxValue)]
public sealed class ARCameraController(ARModeController mode) : Component
{
    /// <summary>In metres.</summary>
    private const float PanDepth = 0.075f, FarClip = 50;

    private const float m_xSpeedModifier = 5;
    private const int ARMask = 1 << ARShapes.ARLayer;

    private readonly Lens[] lenses = [new(Orbit.MainCamera), new(Orbit.GlassBodyCamera)];
    private readonly int outlineMask = Orbit.GlassBodyCamera.CullingMask;
    private int visibleCullingMask, maskAsSet = -1;
    private Vector2 m_rotateVector;

    public ARDevicePose Device { get; private set; } = new(default, Quaternion.Identity, Orbit.MainCamera.FieldOfView);

    /// <summary>Only the room's own marks are drawn.</summary>
    public bool HidesBody
    {
        get;
        set
        {
            field = value;
            ApplyMask(CullingMask);
        }
    }

    /// <summary>Of the body, also while it is hidden. A change of sex sets the camera's own, which is then taken over.</summary>
    public int CullingMask
    {
        get => Orbit.MainCamera.CullingMask == maskAsSet ? visibleCullingMask : Orbit.MainCamera.CullingMask & ~ARMask;
        set => ApplyMask(value);
    }

    private static ObjectInspectionCamera Orbit => ObjectInspectionCamera.Required;

    public void UpdateCameraWithARMovementData(ARDevicePose device) => Device = device;

    public void RotationHandler(Vector2 inputPos, Vector2 rotateVector) => m_rotateVector = rotateVector;

    public void PanHandler(Vector2 inputPos, Vector2 panVector)
    {
        if (!Main_QX.SafeToHandleInput()) return;
        float metresInPixel = 2 * PanDepth * MathF.Tan(float.DegreesToRadians(Device.FieldOfView / 2)) / Screen.Height;
        mode.UpdatePan(Vector3.Transform(new Vector3(panVector * metresInPixel, 0), Device.Rotation));
    }

    protected override void Wake()
    {
        Orbit.IsHeld = true;
        Controls.OnRotate.Add(this, RotationHandler);
        Controls.OnPan.Add(this, PanHandler);
        Controls.OnPinchZoom.Add(this, (_, value) => Scale(value));
        Controls.OnZoom.Add(this, value => Scale(Main_QX.SafeToHandleInput() ? value : 0));

        // A notch counts as a share of the model's own size: taken as it is, one notch would shrink the body to a sixth.
        Controls.OnScrollZoom.Add(this, (_, value) =>
            Scale(Main_QX.SafeToHandleScroll() ? ControlValues.MouseWheelScrollSpeed * value * mode.GetInitialScaleOffset() : 0));
    }

    protected override void LateStep()
    {
        // The body turns with the finger, where the camera would have turned against it.
        float stylus = Controls.StylusSlowdown;
        if (m_rotateVector.X != 0
            && Main_QX.SafeToHandleInput()) mode.UpdateRotationFromFingerGesture(-m_rotateVector.X * stylus * m_xSpeedModifier);
        m_rotateVector = default;

        mode.Track();
        if (mode.arRoot is not { } room) return;
        mode.PlaceRoom();
        ApplyMask(CullingMask);
        (Orbit.Object.Position, Orbit.Object.Rotation) = (room.ToWorldPoint(Device.Position), room.Rotation * Device.Rotation);
        foreach (var lens in lenses)
            lens.Hold(Device.FieldOfView, mode.GetNearClipPlane() * room.LocalScale.X, FarClip * room.LocalScale.X);
    }

    protected override void Removed()
    {
        if (ObjectInspectionCamera.instance is not { } orbit) return;
        (orbit.MainCamera.CullingMask, orbit.GlassBodyCamera.CullingMask, orbit.IsHeld) = (CullingMask, outlineMask, false);
        orbit.UpdateCamera(orbit.Pose);
        foreach (var lens in lenses) lens.Release();
        InfoBoxPositioner.instance?.ShiftBody();
    }

    private void Scale(float amount) => mode.UpdateScale(mode.GetScaleSpeedMod() * amount, force: false);

    private void ApplyMask(int ofBody)
    {
        visibleCullingMask = ofBody;
        Orbit.MainCamera.CullingMask = maskAsSet = ARMask | (HidesBody ? 0 : ofBody);
        Orbit.GlassBodyCamera.CullingMask = HidesBody ? 0 : outlineMask;
    }

    /// <summary>Remembers a camera's own settings.</summary>
    private sealed class Lens(Camera camera)
    {
        private readonly (float FieldOfView, float Near, float Far) own = (camera.FieldOfView, camera.NearClip, camera.FarClip);

        public void Hold(float fieldOfView, float near, float far) =>
            (camera.FieldOfView, camera.NearClip, camera.FarClip, camera.LensShift, camera.LensZoom) = (fieldOfView, near, far, default, 1);

        public void Release() => (camera.FieldOfView, camera.NearClip, camera.FarClip) = own;
    }
}
