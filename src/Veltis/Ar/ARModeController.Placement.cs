namespace Veltis.Ar;

// Where the body stands before the user has touched it: the scene's configuration, and the views that override it.
public sealed partial class ARModeController
{
    private const float CloseUpMetres = 0.45f, LeastScale = 1e-4f;

    /// <summary>From the middle of a body that lies to its back or front, in the world's units.</summary>
    private const float LyingHeight = 0.6f;

    private static readonly ARDropShadow OverrideShadow = new(new(0.15f));

    private ARConfigurationObject? fullBodyConfig, subSceneConfig;
    private SceneObject dropShadow = null!;
    private Vector3 lastBottomPosition;
    private float initialYaw;
    private bool bottomPositionSet;

    /// <summary>From the world to the room.</summary>
    public Matrix4x4 BodyPose
    {
        get
        {
            // The lab turns the camera's rig to lay the body down; here the body is laid down by as much.
            var lying = Matrix4x4.CreateFromQuaternion(Quaternion.Inverse(Angles.FromEuler(Orbit.GetParentRotation())));
            Vector3 bottom = lying.IsIdentity || GetTargetConfig().overrideValues
                ? Vector3.Transform(GetTargetConfig().GetBottomCenter(), lying)
                : new(0, -LyingHeight, 0);
            return Matrix4x4.CreateRotationY(float.DegreesToRadians(totalSecondaryRotation), objectCenterOverride) * lying
                * Matrix4x4.CreateTranslation(-bottom) * Matrix4x4.CreateScale(scale)
                * Matrix4x4.CreateRotationY(float.DegreesToRadians(initialYaw + totalManualRotation))
                * Matrix4x4.CreateTranslation(lastBottomPosition + totalManualTranslation);
        }
    }

    private static ObjectInspectionCamera Orbit => ObjectInspectionCamera.Required;

    private float DeviceYaw => Angles.Towards(Vector3.Transform(Vector3.UnitZ, arCamera!.Device.Rotation)).Y;

    private float ConfiguredScale => GetTargetConfig().GetScale().X;

    /// <summary>The body's placement has registered; start-up waits for this.</summary>
    public bool ARConfigInitialized() => fullBodyConfig.Alive();

    public ARConfigurationObject GetTargetConfig() => subSceneConfig.Alive() ? subSceneConfig : fullBodyConfig!;

    public void SetFullBodyConfig(ARConfigurationObject newConfig) => fullBodyConfig = newConfig;

    public void SetSubSceneConfig(ARConfigurationObject? newConfig)
    {
        Log.Message("SetSubSceneConfig: " + (newConfig == null));
        subSceneConfig = newConfig;
        if (newConfig != null)
        {
            fullBodyConfig?.RestoreDefaultValues();
            (totalManualRotation, totalSecondaryRotation, totalManualScale) = (0, 0, 0);
        }
        UpdateBodyConfiguration();
    }

    public void DestroySubSceneConfig()
    {
        if (subSceneConfig == null) return;
        Log.Message("DestroySubSceneConfig");
        if (hasPreserved) RecallPreservedManualChanges();
        SetSubSceneConfig(null);
    }

    /// <summary>Stands the body on its place, turned to the device, and gives it the user's scale again.</summary>
    /// <param name="overrideARScale">Unless it is 0, it replaces the user's.</param>
    public void UpdateBodyConfiguration(float overrideARScale = 0)
    {
        if (!arModeOn) return;
        Log.Message("UpdateBodyConfiguration");
        if (overrideARScale != 0) totalManualScale = overrideARScale;
        var (config, device) = (GetTargetConfig(), arCamera!.Device);
        initialYaw = DeviceYaw - Angles.Towards(config.GetNormalizedLookAtVector()).Y;
        scale = ConfiguredScale;
        if (!bottomPositionSet)
        {
            Vector3 way = (config.GetBottomCenter() - config.GetCameraStart()) * scale;
            lastBottomPosition = device.Position + Vector3.Transform(way, Angles.FromEuler(0, initialYaw, 0));
        }
        UpdateScale(totalManualScale, force: true);
        UpdateDropShadow();
    }

    public void MoveBodyToNewBottomPosition(Vector3 newPos) =>
        (lastBottomPosition, totalManualTranslation, bottomPositionSet) = (newPos, default, true);

    public Vector3 GetAnchorPosition() => lastBottomPosition;

    // How the last placement has turned, scaled and moved the body, before the user touched it.
    public Vector3 GetInitialCameraRotationOffset() => new(0, initialYaw, 0);

    public float GetInitialScaleOffset() => ConfiguredScale;

    public Vector3 GetInitialPositionOffset() =>
        lastBottomPosition - Vector3.Transform(GetTargetConfig().GetBottomCenter() * ConfiguredScale, Angles.FromEuler(0, initialYaw, 0));

    /// <summary>Every generated script carries it, also where there is no augmented reality.</summary>
    public string GetLastConfigString() => Orbit.ArConfigAction?.ToString() ?? "";

    /// <summary>Seven numbers parted by "|", or nine. Anything else changes nothing.</summary>
    public void UpdateConfigValues(string str, bool addShadow)
    {
        Log.Message("UpdateConfigValues: " + str);
        string[] fields = str.Split('|');
        var values = new float[Math.Min(fields.Length, 9)];
        if (values.Length is 7 or 9 && Enumerable.Range(0, values.Length).All(i => ScriptNumber.TryRead(fields[i], out values[i])))
            UpdateConfigValues(values, addShadow);
    }

    /// <param name="time">How long a lab activity takes to grow, and <paramref name="distance"/> how deep below the surface it
    /// begins.</param>
    public void UpdateConfigValues(ARPlacement placement, float time, float distance, bool addShadow, float overrideARScale = 0)
    {
        Log.Message("UpdateConfigValues - overrideARScale: " + ScriptNumber.Write(overrideARScale));
        var (from, bottom) = (placement.CameraStart, placement.Bottom);
        Orbit.ArConfigAction =
            TimelineAction.WithValues(TimelineCommand.ArConfig, from.X, from.Y, from.Z, bottom.X, bottom.Y, bottom.Z, placement.Scale);

        // A link may name a size at which nothing could be seen, or computed.
        if (placement.Scale >= LeastScale) Override(placement, time, distance, addShadow ? OverrideShadow : null);
        UpdateBodyConfiguration(overrideARScale);
    }

    /// <summary>Applies the script's own placement, if it has one.</summary>
    public void TakePlacement(TimelineScript script)
    {
        if (script.LastOrDefault(action => action.Command == TimelineCommand.ArConfig) is { } placing)
            UpdateConfigValues([.. placing.Values], addShadow: guiMenu.Required.inLabActivity);
    }

    public void RestoreDefaultValues(bool shouldUpdate)
    {
        Orbit.ArConfigAction = null;
        fullBodyConfig?.RestoreDefaultValues();
        subSceneConfig?.RestoreDefaultValues();
        if (shouldUpdate) UpdateBodyConfiguration();
    }

    public void AddDropShadowToConfig(float xScale, float yScale, float xPos, float yPos, float zPos)
    {
        fullBodyConfig?.AddDropShadow(new(new(xScale, yScale), new(xPos, yPos, zPos)));
        UpdateDropShadow();
    }

    /// <summary>Puts the room round the body, and the shadow under it.</summary>
    internal void PlaceRoom()
    {
        if (!arModeOn) return;
        Matrix4x4.Invert(BodyPose, out var toWorld);
        Matrix4x4.Decompose(toWorld, out _, out var rotation, out var position);
        (arRoot!.LocalPosition, arRoot.LocalRotation, arRoot.LocalScale) = (position, rotation, new(1 / scale));
        (dropShadow.LocalPosition, dropShadow.LocalScale) = (lastBottomPosition + totalManualTranslation, new(scale));
        dropShadow.LocalEuler = new(0, initialYaw + totalManualRotation, 0);
    }

    private void UpdateConfigValues(float[] values, bool addShadow) => UpdateConfigValues(
        new(new(values), new(values.AsSpan(3)), values[6]), values.ElementAtOrDefault(7), values.ElementAtOrDefault(8), addShadow);

    private void Override(ARPlacement placement, float time, float distance, ARDropShadow? shadow)
    {
        if (!ARConfigInitialized()) return;
        GetTargetConfig().OverrideValues(placement, shadow);
        (currentLabActivityAnimationTime, currentLabActivityAnimationDist) =
            (time, minScaleModifier * distance * placement.Scale + LeastDrop);
    }

    private void UpdateDropShadow()
    {
        if (!arModeOn) return;
        var shadow = GetTargetConfig().GetDropShadow(ownFits: ShouldSkinOutlineBeOn());
        dropShadow.SetActive(shadow != null);
        if (shadow == null) return;
        (dropShadow.Children[0].LocalScale, dropShadow.Children[0].LocalPosition) = (new(shadow.Size.X, 1, shadow.Size.Y), shadow.Offset);
    }

    /// <summary>A close-up that brings no configuration of its own gets one that fits on a table.</summary>
    private void Configure(SceneObject scene)
    {
        Bounds box = VisibilityFunctions.BoundsOf(scene);
        subSceneConfig = scene.Get<ARConfigurationObject>() ?? scene.Add(new ARConfigurationObject
        {
            Desired = ARPlacement.Around(box, CloseUpMetres),
            dropShadow = new(new(box.Size.X, box.Size.Z)),
        });
    }

    private void FollowViews()
    {
        ViewLoader.Required.viewStarting.Add(this, () => RestoreDefaultValues(shouldUpdate: true));
        ViewLoader.Required.viewChanged.Add(this, FollowModes);
        TimelineManagerFunctions.Required.scriptStarted.Add(this, TakePlacement);
        ExtraScenes.Required.Unloaded.Add(this, DestroySubSceneConfig);
        ExtraScenes.Required.Attached.Add(this, scene =>
        {
            if (arCamera == null) return;
            PreserveManualChanges();
            Configure(scene);
            SetSubSceneConfig(subSceneConfig);
        });
        ContentLauncher.Required.Opening.Add(this, () =>
        {
            if (arCamera == null) return;
            if (!isOpeningLabActivity) ResetCurrentLabActivity();
            hasPreserved = skipNextReset = false;
            ResetManualRotation();
        });
    }
}
