namespace Veltis.Ar;

/// <summary>
/// Augmented reality: the body stands on a surface in the user's room. The body itself never moves. The room, with the camera in it, is
/// put round the body instead, so picking, labels and scripts need not know of it, and there is nothing to put back.
/// </summary>
[MainScenePart]
public sealed partial class ARModeController : Singleton<ARModeController>, IMode
{
    public float timeBetweenLightChecks = 1, minimumColorValue = 0.5f;

    private const ModeTraits NeedABody = ModeTraits.NoHistory | ModeTraits.NoMultiSelect | ModeTraits.NoNotes | ModeTraits.NoSexChange;

    private readonly HashSet<Renderer> dimmed = [];
    private bool arModeOn, arPaused, isAppPaused;
    private float savedLightValue = 1;
    private double lastTimeLightCheck;

    public IARRuntime Runtime
    {
        get;
        set
        {
            ChangeARMode(false);
            field = value;
            ContentModes.Changed.Raise();
        }
    } = new NoARRuntime();

    /// <summary>From the moment that the mode is asked for until it ends.</summary>
    public ARCameraController? arCamera { get; private set; }

    /// <summary>The room, for as long as there is <see cref="arCamera"/>. What lies below it is placed in the room's metres.</summary>
    public SceneObject? arRoot { get; private set; }

    bool IMode.IsOn => arCamera != null;

    ModeRank IMode.Rank => ModeRank.Setting;

    // What the bars offer needs a body to act on.
    ModeTraits IMode.Traits => ModeTraits.Augmented | ModeTraits.Stays
        | (IsBodyInvisible() ? NeedABody : ModeTraits.None);

    public static bool IsARModeAvailable() => instance is { Runtime.IsSupported: true };

    /// <summary>Not before the device knows where it is.</summary>
    public static bool IsARModeOn() => instance is { arModeOn: true };

    /// <summary>Stories, quizzes, stacks of slices and flat pictures are for the screen alone.</summary>
    public bool CurrentViewIsCorrectTypeForAR() => !ContentModes.Has(ModeTraits.ShowsSlices | ModeTraits.ZoomsPicture)
        && ContentModes.Active.All(mode => mode.Rank is not (ModeRank.Story or ModeRank.Sequence));

    public void CheckViewType()
    {
        if (arCamera != null && !CurrentViewIsCorrectTypeForAR()) TurnARModeOff();
    }

    public void ToggleARMode() => ChangeARMode(arCamera == null);

    public void ChangeARMode(bool newOnValue)
    {
        if (newOnValue) TurnARModeOn();
        else TurnARModeOff();
    }

    /// <summary>Hides the body and starts the runtime. The mode is on once that tracks.</summary>
    public void TurnARModeOn()
    {
        if (arCamera != null || !Runtime.IsSupported || !CurrentViewIsCorrectTypeForAR()) return;
        Log.Message("TurnARModeOn");
        ARButton.instance?.ARModeOn();
        arCamera = new SceneObject("AR Camera").Add(new ARCameraController(this));
        arRoot = new SceneObject("AR Root");
        arRoot.SetActive(false);
        AddVisuals(arRoot);
        if (ExtraScenes.Required.Root is { } scene) Configure(scene);
        (bottomPositionSet, noPlanesFoundYet, bodyHasBeenPlaced, Runtime.IsRunning) = (false, true, false, true);
        MakeBodyInvisible();
    }

    public void FinishTurnOnAR()
    {
        (arModeOn, lastTimeLightCheck) = (true, double.NegativeInfinity);
        arRoot!.SetActive(true);
        UpdateBodyConfiguration();
        StartScanning();
        GrossAnatomyLabManager.Required.UpdateVisibility();
        ContentModes.Changed.Raise();
    }

    public void TurnARModeOff()
    {
        if (arCamera == null) return;
        Log.Message("TurnARModeOff");
        ARButton.instance?.ARModeOff();
        EndLabActivities();
        StopScanning();
        if (repositionModeOn) DeactivatePositioningMode(fromLabActivity: false);
        arCamera.Object.DestroyNow();
        arRoot!.DestroyNow();
        (arCamera, arRoot, arModeOn, arPaused, Runtime.IsRunning) = (null, null, false, false, false);
        (skipNextReset, hasPreserved) = (false, false);
        ResetManualRotation();
        SlidingAlertManager.instance?.DestroyCurrentAlert();
        SkinOutlineController.instance?.Object.DestroyNow();
        UpdateRenderersWithLightData(1);
        GrossAnatomyLabManager.Required.UpdateVisibility();
        ContentModes.Changed.Raise();
    }

    /// <summary>The picture stands still, as it must while the user draws on it.</summary>
    public void PauseAR() => SetPaused(true);

    public void ResumeAR() => SetPaused(false);

    public bool IsBodyInvisible() => arCamera is { HidesBody: true };

    public void MakeBodyInvisible() => arCamera?.HidesBody = true;

    public void MakeBodyVisible()
    {
        if (!IsBodyInvisible()) return;
        arCamera!.HidesBody = false;
        UpdateBodyConfiguration();
    }

    public int GetARCullingMask() => arCamera?.CullingMask ?? GetARBodyCamera().CullingMask;

    /// <summary>While the body is hidden it waits until that is shown again.</summary>
    public void SetARCullingMask(int val) => arCamera?.CullingMask = val;

    public Camera GetARBodyCamera() => ObjectInspectionCamera.Required.MainCamera;

    public bool ShouldSkinOutlineBeOn() => arModeOn && !guiMenu.Required.inLabActivity && ExtraScenes.Required.Root == null
        && !ContentModes.Has(ModeTraits.LiesOnTable) && ContentModes.Active.All(mode => mode.Rank != ModeRank.Movement);

    public void CheckShouldSkinOutlineBeOn()
    {
        if (ShouldSkinOutlineBeOn()) SkinOutlineController.instance?.ShowSkinOutline();
        else SkinOutlineController.instance?.HideSkinOutline();
    }

    public Color GetColorBasedOnLight(Color inputColor) =>
        new(new Vector4(new Vector3(arModeOn ? float.Lerp(minimumColorValue, 1, savedLightValue) : 1), inputColor.A));

    /// <summary>Dims the look, whatever tint it has; full light leaves it as it is.</summary>
    public void AdjustMaterialForLight(Renderer renderer)
    {
        renderer.Brightness = GetColorBasedOnLight(Color.White).R;
        if (arModeOn) dimmed.Add(renderer);
    }

    public void UpdateRenderersWithLightData(float lightValue)
    {
        savedLightValue = float.IsNaN(lightValue) ? 1 : Math.Clamp(lightValue, 0, 1);

        // Those of the body are not on the list while a close-up stands in for it.
        Renderer[] renderers = [.. dimmed.Where(renderer => renderer.Alive()).Union(Main_QX.Required.AllRenderers)];
        dimmed.Clear();
        Array.ForEach(renderers, AdjustMaterialForLight);
    }

    void IMode.Leave(bool replay) => TurnARModeOff();

    /// <summary>One frame of the runtime, which only the camera's rig asks for: without the mode nothing runs.</summary>
    internal void Track()
    {
        if (arPaused || Runtime.Device is not { } device) return;
        arCamera!.UpdateCameraWithARMovementData(device);
        if (!arModeOn) FinishTurnOnAR();
        Scan();
        if (Clock.Time - lastTimeLightCheck < timeBetweenLightChecks) return;
        lastTimeLightCheck = Clock.Time;
        UpdateRenderersWithLightData(Runtime.Light);
    }

    protected override void Wake()
    {
        ContentModes.Register(this);
        SystemLoader.Required.WaitsFor.Add(ARConfigInitialized);
        ARConfigurationObject.Appeared.Add(this, config =>
        {
            if (config.isMainBody) SetFullBodyConfig(config);
        });
        Augmentation.TrySwitch = on =>
        {
            ChangeARMode(on);
            return Runtime.IsSupported;
        };
    }

    protected override void Begin()
    {
        FollowViews();
        SlidingAlertManager.ScanningHinted.Add(this, ARScanningImage.Show);
        Controls.OnClick.Add(this, PlaceAtFocus);
        ContentModes.Changed.Add(this, FollowModes);
        GenderController.Required.genderChangeEvent.Add(this, _ => FollowModes());
        Host.Paused.Add(this, paused =>
        {
            isAppPaused = paused;
            FollowModes();
        });
    }

    private void FollowModes()
    {
        CheckViewType();
        if (!arModeOn) return;
        SetPaused(isAppPaused || ContentModes.Has(ModeTraits.Annotates));

        // A turn about the subject of a detail view ends with that view; the body then stands on its place again.
        if (IsolatedCenter == null) totalSecondaryRotation = 0;
        CheckShouldSkinOutlineBeOn();
        UpdateRenderersWithLightData(savedLightValue);
        UpdateDropShadow();
    }

    private void SetPaused(bool paused)
    {
        if (!arModeOn || paused == arPaused) return;
        (arPaused, Runtime.IsRunning, lastTimeLightCheck) = (paused, !paused, Clock.Time);
        arRoot!.SetActive(!paused);
    }
}
