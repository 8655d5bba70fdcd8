namespace Veltis.Ar;

// What the user does to the body: scale, turn and move it. The sums outlast every new placement.
public sealed partial class ARModeController
{
    private const float NearestClip = 0.0125f, UsualClip = 0.04f, LabActivityClipShare = 0.35f;

    public float minScaleModifier = 0.1f, maxScaleModifier = 2;

    private float scale = 1, totalManualScale, totalManualRotation, totalSecondaryRotation;
    private Vector3 totalManualTranslation, objectCenterOverride;
    private Vector2 screenPanFingerCoord;
    private (float Scale, float Rotation, Vector3 Translation) preserved;
    private bool skipNextReset, hasPreserved;

    private bool TakesGestures => arModeOn && !arPaused && !repositionModeOn && !IsBodyInvisible() && !IsFlippingBody() && !IsGrowing;

    /// <summary>A detail view turns about its subject, on which it has set the camera's pivot.</summary>
    private Vector3? IsolatedCenter => !subSceneConfig.Alive() && ContentModes.Active.FirstOrDefault()?.Rank == ModeRank.Detail
        ? Orbit.Object.Parent!.ToWorldPoint(CameraFunctions.Required.Destination.Pivot)
        : null;

    public bool IsFlippingBody() => TableObject.instance?.IsFlipping() == true;

    public Vector3 GetScale() => new(scale);

    public Vector3 GetMaxScale() => GetTargetConfig().GetScale() * maxScaleModifier;

    public Vector3 GetMinScale() => GetTargetConfig().GetScale() * minScaleModifier;

    public float GetManualScale() => totalManualScale;

    public float GetScaleSpeedMod() => 0.25f;

    public Vector3 GetManualRotation() => new(0, totalManualRotation, 0);

    public Vector3 GetSecondaryRotation() => new(0, totalSecondaryRotation, 0);

    public Vector3 GetObjectCenterOverride() => objectCenterOverride;

    /// <summary>How far the user has moved it, in the room.</summary>
    public Vector3 GetPosition() => totalManualTranslation;

    /// <summary>The bottom point stays where it stands.</summary>
    /// <param name="force">Replays the user's sum, and does not add to it.</param>
    public void UpdateScale(float newDeltaValue, bool force)
    {
        if (!force && !TakesGestures) return;
        float wanted = scale + newDeltaValue, min = GetMinScale().X, max = GetMaxScale().X;
        scale = Math.Clamp(wanted, min, max);
        if (scale != wanted) totalManualScale = MathF.Sign(wanted - scale) * (max - min) / 2;
        else if (!force) totalManualScale += newDeltaValue;
    }

    /// <summary>In metres: a smaller body may be come closer to.</summary>
    public float GetNearClipPlane()
    {
        float min = GetMinScale().X, share = Math.Clamp((ConfiguredScale + totalManualScale - min) / (ConfiguredScale - min), 0, 1);
        return float.Lerp(NearestClip, UsualClip, share) * (currentLabActivity == "" ? 1 : LabActivityClipShare);
    }

    /// <summary>By so many degrees about the upright through its bottom point, or through the subject of a detail view.</summary>
    public void UpdateRotationFromFingerGesture(float newDeltaAngle)
    {
        if (TakesGestures) UpdateRotationBase(newDeltaAngle);
    }

    /// <summary>Both turns at once, as another device of a shared session would send them.</summary>
    public void UpdateRotationClient(float manualAngle, float secondaryAngle, bool force)
    {
        if (!force && !TakesGestures) return;
        UpdateManualRotation(manualAngle);
        UpdateSecondaryRotation(secondaryAngle);
    }

    public void UpdateRotationBase(float newDeltaAngle)
    {
        if (IsolatedCenter != null) UpdateSecondaryRotation(newDeltaAngle);
        else UpdateManualRotation(newDeltaAngle);
    }

    public void UpdateManualRotation(float newDeltaAngle) => totalManualRotation += newDeltaAngle;

    public void UpdateSecondaryRotation(float newDeltaAngle)
    {
        if (IsolatedCenter is not { } center) return;

        // The whole sum turns about one point, so another centre in the middle of it would make the body jump.
        if (totalSecondaryRotation == 0) objectCenterOverride = center;
        totalSecondaryRotation += newDeltaAngle;
    }

    public void UpdatePanningPoint() => screenPanFingerCoord = Inputs.MousePosition;

    public Vector2 GetPanningPoint() => screenPanFingerCoord;

    /// <param name="newTranslation">In the room, as measured just before the lens.</param>
    public void UpdatePan(Vector3 newTranslation)
    {
        if (TakesGestures) totalManualTranslation += newTranslation * GetPanSpeedMod();
    }

    /// <summary>Grows with the distance, so that the body keeps pace with the finger.</summary>
    public float GetPanSpeedMod()
    {
        float distance = Vector3.Distance(lastBottomPosition + totalManualTranslation, arCamera?.Device.Position ?? default);
        return float.Lerp(7, 175, Math.Clamp((distance - 0.5f) / 9.5f, 0, 1));
    }

    public void ResetManualRotation()
    {
        Log.Message("ResetManualRotation");
        if (!skipNextReset) (totalManualScale, totalManualRotation, totalSecondaryRotation, totalManualTranslation) = (0, 0, 0, default);
        skipNextReset = false;
    }

    /// <summary>For the way back from a close-up that was entered from the body.</summary>
    public void PreserveManualChanges() =>
        (preserved, hasPreserved) = ((totalManualScale, totalManualRotation, totalManualTranslation), true);

    public void RecallPreservedManualChanges()
    {
        (totalManualScale, totalManualRotation, totalManualTranslation) = preserved;
        (skipNextReset, hasPreserved) = (true, false);
    }
}
