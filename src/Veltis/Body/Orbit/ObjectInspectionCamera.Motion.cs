namespace Veltis.Body;

// What the user's gestures do. There is no smoothing and no inertia: a change is whole in the frame it arrives in.
public sealed partial class ObjectInspectionCamera
{
    private const float DegreesPerRotateUnit = 5;

    /// <summary>By this share the body may lag behind the pointer or run ahead of it unnoticed.</summary>
    private const float PanTolerance = 0.05f;

    /// <summary>With the pivot behind the camera, a pan moves what lies at least this far ahead along with the pointer.</summary>
    private const float DepthPastPivot = 0.25f;

    /// <summary>So far before a surface, zooming in begins to slow down.</summary>
    private const float SlowZone = 0.4f;

    /// <summary>The pivot may be nearer or farther than what is looked at by this share of the way there, or the next turn would lose that.</summary>
    private const float PivotTolerance = 0.5f;

    /// <summary>Close up the pivot is within what is looked at, by this share of the way there: seen from the side it stays in the picture.</summary>
    private const float PivotWithin = 0.05f;

    /// <summary>Farther out what is looked at comes no nearer to the edge of the picture, when it is turned to the side, than half way.</summary>
    private const float PivotInPicture = 0.5f;

    /// <summary>So far around its middle, in shares of its shorter side, one looks at what fills the picture, and not through the gaps in it.</summary>
    private const float MiddleOfPicture = 0.12f;

    private Vector2 rotateVector;

    /// <summary>Where a gesture has led that may have taken the pivot away from what is looked at.</summary>
    private CameraPose? strayed;

    /// <summary>Where the turn under way has led, the distance that it would keep if nothing were in the way, and the room that it needs.</summary>
    private (CameraPose Pose, float Distance, float Clearance)? turning;

    private float ReachAround => MiddleOfPicture * MathF.Min(MainCamera.PixelRect.Width, MainCamera.PixelRect.Height);

    /// <summary>How far the nearer edges of the picture are from its middle, for each step ahead.</summary>
    private float NarrowestSlope
    {
        get
        {
            Vector2 across = MainCamera.SlopesAt(MainCamera.PixelRect.Max) - MainCamera.SlopesAt(MainCamera.PixelRect.Min);
            return MathF.Min(across.X, across.Y) / 2;
        }
    }

    /// <summary>Slows zoom and rotation near the pivot, where a small step changes much.</summary>
    public float GetZoomSpeedMod()
    {
        float fullSpeedDistance = MaxDistanceFromPivot / 2;
        float ease = 0.1f + 0.9f * MathF.Pow(2, 10 * (Math.Clamp(DistanceFromPivot / fullSpeedDistance, 0, 1) - 1));
        float device = UniversalAppMaster.IsIPad() ? 1 : Screen.IsLandscape ? 1.45f : 1.25f;
        return ease * device * 1.25f;
    }

    public void JoystickUpdate(float newX, float newY)
    {
        float divisor = (DistanceMax - DistanceFromPivot) * 17 / 55 + 10;
        Turn(newX / divisor, newY / divisor);
    }

    /// <summary>Moves the body with the pointer by so many pixels.</summary>
    public void Pan(float xChange, float yChange)
    {
        if (IsHeld) return;

        // Measured at depth 1 and scaled, because at a near plane of 0.01 a pixel is lost in rounding.
        Vector3 shift = MainCamera.ScreenToWorld(new(-xChange, -yChange, 1)) - MainCamera.ScreenToWorld(new(0, 0, 1));
        bool staysOut = IsInTheOpen(MainCamera.NearClip);
        UpdateCamera(PivotPosition + Rig.ToLocalVector(shift) * PanDepth(shift));
        if (staysOut) BackIntoTheOpen();
        strayed = Pose;
        CameraFunctions.instance?.CameraStop();
    }

    protected override void LateStep()
    {
        if (rotateVector != Vector2.Zero && Main_QX.SafeToHandleInput())
        {
            float stylus = Controls.StylusSlowdown;
            Vector2 degrees = rotateVector * stylus * MathF.Min(1, 2 * GetZoomSpeedMod()) * DegreesPerRotateUnit;
            Turn(degrees.X, -degrees.Y);
        }
        rotateVector = Vector2.Zero;
        MainCamera.NearClip = NearClipAt(DistanceFromPivot);
    }

    /// <summary>A tubercle of a few millimetres is looked at from so near that a fixed plane would cut its front off.</summary>
    private static float NearClipAt(float distance) => distance switch
    {
        > 20 => 1,
        > 10 => 0.25f,
        > 5 => 0.1f,
        > 0 => Math.Clamp(distance / 10, 0.001f, 0.01f),
        _ => 0.01f,
    };

    private void SubscribeToControls()
    {
        Controls.OnRotateStart.Add(this, () => turning = null);
        Controls.OnRotate.Add(this, OnRotate);
        Controls.OnPan.Add(this, OnPan);
        Controls.OnScrollZoom.Add(this, OnScrollZoom);
        Controls.OnPinchZoom.Add(this, OnPinchZoom);
        Controls.OnZoom.Add(this, OnZoom);
    }

    private void OnRotate(Vector2 position, Vector2 amount) => rotateVector = amount;

    private void OnPan(Vector2 position, Vector2 pan)
    {
        if (Main_QX.SafeToHandleInput())
            Pan(pan.X, pan.Y);
    }

    private void OnScrollZoom(Vector2 position, float value)
    {
        bool isOnScreen = Vector2.Clamp(position, Vector2.Zero, Screen.Size) == position;
        if (isOnScreen && Main_QX.SafeToHandleScroll())
            UpdateZoom(position, ControlValues.MouseWheelScrollSpeed * value * GetZoomSpeedMod(), ReachOfPointer);
    }

    private void OnPinchZoom(Vector2 position, float value)
    {
        if (Main_QX.SafeToHandleInput())
            UpdateZoom(position, value * GetZoomSpeedMod(), ReachOfFingers, Controls.PinchSpread);
    }

    private void OnZoom(float value)
    {
        if (Main_QX.SafeToHandleInput())
            UpdateZoom(MainCamera.AxisPoint, value, ReachOfFingers);
    }

    /// <summary>
    /// The depth at which things keep pace with the pointer: that of the body's middle, from the near plane's corner. Close up on
    /// head or feet the middle is many times farther than what is looked at, and the pivot's depth takes its place.
    /// </summary>
    private float PanDepth(Vector3 shift)
    {
        float near = MainCamera.NearClip;
        if (DistanceFromPivot <= near) return MathF.Max(-DistanceFromPivot, DepthPastPivot);

        Vector3 corner = MainCamera.ScreenToWorld(new(0, 0, near)) - shift * near;
        float toMiddle = corner.Length(), toPivot = Vector3.Distance(corner, Rig.ToWorldPoint(PivotPosition));
        return MathF.Abs(toMiddle - toPivot) <= PanTolerance * toPivot ? toMiddle : DistanceFromPivot;
    }

    /// <summary>
    /// Turns about what is looked at. Where that would lead into something, the camera goes round it farther out, and comes back on the way back.
    /// </summary>
    private void Turn(float yaw, float pitch)
    {
        if (IsHeld) return;
        if (turning?.Pose != Pose) turning = StartTurn();
        var (_, distance, clearance) = turning!.Value;
        UpdateCamera(distance, PivotPosition, (X + yaw) % 360, (Y + pitch) % 360);
        if (clearance > 0 && MainCamera.WayToOpen(distance / 2, clearance) is not 0 and var way)
        {
            UpdateCamera(distance - way);
            if (NearClipAt(DistanceFromPivot) > clearance) BackIntoTheOpen();
        }
        turning = (Pose, distance, clearance);
    }

    private (CameraPose Pose, float Distance, float Clearance) StartTurn()
    {
        if ((Pose == strayed || DistanceFromPivot <= 0) && FindMiddle() is { } middle)
        {
            float halfThrough = MainCamera.ThicknessAt(middle) / 2;
            float beside = PivotInPicture * middle.Z * NarrowestSlope;
            SetPivotDepth(middle.Z < SlowZone
                ? middle.Z + MathF.Min(halfThrough, middle.Z * PivotWithin)
                : Math.Clamp(DistanceFromPivot, middle.Z - beside, middle.Z + MathF.Max(halfThrough, beside)));
        }

        // What is close already may stay so. A view may also begin within something on purpose.
        float near = MainCamera.NearClip, clearance = MathF.Max(DistanceFromPivot / 4, near);
        while (clearance > 0 && !IsInTheOpen(clearance))
            clearance = clearance > near ? MathF.Max(clearance * 0.8f, near) : 0;
        return (Pose, DistanceFromPivot, clearance);
    }

    /// <summary>What one looks at: what is selected, if that is in the middle of the picture, or else what fills it there.</summary>
    private Vector3? FindMiddle()
    {
        Vector2 middle = MainCamera.AxisPoint;
        return SelectionFunctions.instance?.LastSelectedObject is { } selection
            && MainCamera.FindSurface(middle, SolidPartsOf(selection)) is { } selected
            && Vector2.Distance(selected.AsVector2(), middle) <= ReachAround
            ? selected
            : MainCamera.FindSurfaceAround(middle, ReachAround) ?? MainCamera.FindSurface(middle);
    }

    /// <summary>A little less than the clearance will do: the way out of something ends at that very distance, but for rounding.</summary>
    private bool IsInTheOpen(float clearance) => MainCamera.WayToOpen(0, clearance * 0.95f) == 0;

    private void BackIntoTheOpen() => UpdateCamera(DistanceFromPivot - MainCamera.WayToOpen(0, NearClipAt(DistanceFromPivot)));

    /// <summary>Moves the pivot to this depth if it is far from there. The camera stays where it is.</summary>
    private void BringPivotTo(float depth)
    {
        if (MathF.Abs(DistanceFromPivot - depth) > depth * PivotTolerance)
            SetPivotDepth(depth);
    }

    private void SetPivotDepth(float depth) =>
        UpdateCamera(depth, ToRigSpace(MainCamera.ScreenToWorld(new(MainCamera.AxisPoint, depth))));
}
