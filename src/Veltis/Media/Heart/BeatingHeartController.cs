/*
 * Holds the switches of a beating heart stop and passes each change to its button and to the
 * player of the scene. Begin subscribes to the tour: a staged heart stop shows the panel and goes
 * through Configure, which hands the stop to the player and the dial and then sets the switches,
 * while a stop of another kind or the closing of the tour goes through ExitAndCleanUp. Calls for
 * the scene go through Player, so without a live one the switches still change but nothing reaches
 * the heart. CopySettingsTo is the way back, from the present settings into a stop.
 */
namespace Veltis.Media;

/// <summary>The controls of a beating heart stop: what is shown and heard, play and pause, the scrubbers and the dial.</summary>
public sealed partial class BeatingHeartController : Singleton<BeatingHeartController>
{
    /// <summary>
    /// ExitAndCleanUp does not clear this, so read it through Player.
    /// </summary>
    private PlayableSceneController? m_playableSceneController;
    /// <summary>
    /// The first two belong to one drag of a scrubber: pointer down sets them, pointer up clears
    /// them, and Configure clears them when a new stop cuts the drag short. The third falls once
    /// the orientation warning has been shown, and Configure does not raise it again.
    /// </summary>
    private bool m_shouldSeek, m_wasPlaying, m_shouldDisplayOrientationWarning = true;

    public bool IsActive { get; private set; }
    public bool BloodOn { get; private set; }
    public bool BloodArrowsOn { get; private set; }
    public bool ConductionOn { get; private set; }
    public bool HeartSoundsOn { get; private set; }
    public bool EKGOn { get; private set; }

    /// <summary>Whether the sounds are on offer at this stop.</summary>
    public bool HeartSoundsEnabled { get; private set; } = true;

    /// <summary>Null until the scene of a stop is there.</summary>
    public BeatingHeartTourStop? LoadedStop => Player?.LoadedStop;

    public int BPM => Dial.BPM;

    public bool IsPlaying => Player is { IsPlaying: true };

    /// <summary>
    /// -1 stands for a missing player. CopySettingsTo returns before it could store that value in a
    /// stop.
    /// </summary>
    public int CurrentFrame => Player?.GetCurrentFrame() ?? -1;

    public int StartFrame => Player?.GetStartFrame() ?? -1;

    /// <summary>
    /// Gives null for a player that is no longer alive as well as for one never set, so the null
    /// checks elsewhere cover both cases.
    /// </summary>
    private PlayableSceneController? Player => m_playableSceneController.Alive() ? m_playableSceneController : null;

    public static void Report(string action, string? label = null) =>
        PemrodAnalyticsWrapper.doEventHit("Beating Heart Controls", action, label);

    /// <summary>
    /// The player is stored first because the Set methods below reach it through Player. A note
    /// left from an unfinished drag is dropped with it, or releasing the finger would start the new
    /// stop.
    /// </summary>
    public void Configure(BeatingHeartTourStop stop, PlayableSceneController player)
    {
        (m_playableSceneController, m_shouldSeek, m_wasPlaying) = (player, false, false);
        player.Configure(stop);
        Dial.Configure(stop, player);
        ShowRate(player.BPM);
        // The user's own rate wins: with a reading of 72 the dial turns to 72 even if the stop
        // names 60. Only without one does the stop's rate go on the dial, at once and without a
        // heart.
        if (!ShowOwnHeartRate()) UpdateCurrentBPM(stop.BPM, animate: false, showHeartIcon: false);
        SetHeartSoundsAvailability(stop.HeartSoundsEnabled);
        SetHeartSoundsState(stop.HeartSoundsOn);
        SetConductionState(stop.ConductionOn);
        SetBloodArrowState(stop.BloodArrowsOn);
        SetBloodFlowState(stop.BloodOn);
        // This acts only on a change. EKGOn outlasts a stop, since HideUI does not reset it, so
        // two stops in a row with the wave open leave it open without a new move.
        SetEKGWaveState(stop.EKGOn);
    }

    /// <summary>Gives a stop that is about to be saved or shared the settings of this moment.</summary>
    public void CopySettingsTo(BeatingHeartTourStop stop)
    {
        // Without a player the stop keeps the settings it had. Otherwise a dial that reads 0 gives
        // way to the player's rate: 0 on the dial and 70 in the player stores 70.
        if (Player is not { } player) return;
        (stop.BloodOn, stop.BloodArrowsOn, stop.ConductionOn, stop.HeartSoundsOn) = (BloodOn, BloodArrowsOn, ConductionOn, HeartSoundsOn);
        (stop.EKGOn, stop.BPM, stop.SavedStartFrame) = (EKGOn, BPM > 0 ? BPM : player.BPM, CurrentFrame);
        stop.PlayOnStart = IsPlaying || player.IsAboutToPlay;
    }

    /// <summary>Turns the dial to the user's own rate, and marks it. False when there is none for this stop.</summary>
    public bool ShowOwnHeartRate()
    {
        if (HealthDataManager.instance is not { HasHeartRateForCurrentType: true, CurrentHealthData: { } data } health) return false;
        // A workout with both ends of its range known gets three hearts below; any other reading
        // gets one, at its single rate.
        if (health.CurrentHealthDataType != HealthDataType.WorkoutHeartRate || !data.HasRange)
        {
            UpdateCurrentBPM(health.GetCurrentHeartRateValue(), animate: true, showHeartIcon: true);
            return true;
        }
        // Hearts of an earlier reading go first, since the next three are added one at a time. A
        // workout from 95 to 170 with a mean of 130 gets an empty heart at 95, a half one at 130
        // and a full one at 170.
        ClearHealthData();
        SetHeartIconStyleForBPM(data.heartRateMin, HeartIconStyle.Empty);
        SetHeartIconStyleForBPM(data.heartRate, HeartIconStyle.Half);
        SetHeartIconStyleForBPM(data.heartRateMax, HeartIconStyle.Full);
        // The full heart is already set at this rate, so none is asked for here.
        UpdateCurrentBPM(data.heartRateMax, animate: true, showHeartIcon: false);
        return true;
    }

    public void UpdateCurrentBPM(int bpm, bool animate, bool showHeartIcon) => Dial.UpdateCurrentBPM(bpm, animate, showHeartIcon);

    public void SetHeartIconStyleForBPM(int bpm, HeartIconStyle style) => Dial.SetHeartIconStyleForBPM(bpm, style);

    public void ExpandBPMDial() => Dial.ExpandBPMDial();

    public void ClearHealthData() => Dial.ClearHeartIcons();

    public void ShowUI()
    {
        // IsActive has to be true before DisplayOrientationWarning runs, which returns at once for
        // a panel that is not active.
        container.Object.SetActive(IsActive = true);
        UpdateUI();
        DisplayOrientationWarning();
    }

    public void HideUI()
    {
        container.Object.SetActive(IsActive = false);
        Covered = default;
    }

    public void ExitAndCleanUp()
    {
        HideUI();
        Player?.ExitAndCleanUp();
    }

    public void SetConductionState(bool isOn)
    {
        conductionButton.SetButtonState(ConductionOn = isOn);
        Player?.SetConduction(isOn, animate: true);
    }

    public void SetBloodFlowState(bool isOn)
    {
        bloodButton.SetButtonState(BloodOn = isOn);
        Player?.SetBloodFlow(isOn, animate: true);
    }

    public void SetBloodArrowState(bool isOn)
    {
        bloodArrowButton.SetButtonState(BloodArrowsOn = isOn);
        Player?.SetBloodArrows(isOn, animate: true);
    }

    public void SetHeartSoundsState(bool isOn)
    {
        heartSoundsButton.SetButtonState(HeartSoundsOn = isOn);
        Player?.Muted = !isOn;
    }

    /// <summary>
    /// This leaves HeartSoundsOn and the player's muting alone, which is why Configure sets the
    /// state separately.
    /// </summary>
    public void SetHeartSoundsAvailability(bool isEnabled) => heartSoundsButton.SetButtonAvailability(HeartSoundsEnabled = isEnabled);

    public void SetEKGWaveState(bool isOn)
    {
        if (isOn) ExpandEKGWave();
        else CollapseEKGWave();
    }

    public void ExpandEKGWave()
    {
        // A repeated call would start the moves of the dial and the opening again.
        if (EKGOn) return;
        ekgWaveButton.SetButtonState(EKGOn = true);
        Dial.ExpandDialFromECG();
        ekgOpening.To(1, BPMDial.Seconds);
    }

    public void CollapseEKGWave()
    {
        if (!EKGOn) return;
        ekgWaveButton.SetButtonState(EKGOn = false);
        Dial.CollapseDialFromECG();
        ekgOpening.To(0, BPMDial.Seconds);
    }

    public void EnableConduction() => SetConductionState(true);

    public void DisableConduction() => SetConductionState(false);

    public void EnableBloodFlow() => SetBloodFlowState(true);

    public void DisableBloodFlow() => SetBloodFlowState(false);

    public void EnableBloodArrows() => SetBloodArrowState(true);

    public void DisableBloodArrows() => SetBloodArrowState(false);

    public void EnableHeartSounds() => SetHeartSoundsState(true);

    public void DisableHeartSounds() => SetHeartSoundsState(false);

    public void ToggleConduction() => Toggle(ConductionOn, EnableConduction, DisableConduction, "Conduction Toggle");

    public void ToggleBloodFlow() => Toggle(BloodOn, EnableBloodFlow, DisableBloodFlow, "Blood Toggle");

    public void ToggleBloodArrows() => Toggle(BloodArrowsOn, EnableBloodArrows, DisableBloodArrows, "Arrows Toggle");

    public void ToggleHeartSounds()
    {
        // While the sounds are not on offer a press changes nothing and is not reported.
        if (HeartSoundsEnabled) Toggle(HeartSoundsOn, EnableHeartSounds, DisableHeartSounds, "Sounds");
    }

    public void ToggleEKGWave()
    {
        SetEKGWaveState(!EKGOn);
        // On a phone the heart moves to where an alert would lie.
        if (EKGOn && UniversalAppMaster.IsIPhone()) SlidingAlertManager.instance?.currentAlert?.Close();
        // EKGOn is read after the change, so the report names the new state.
        Report("ECG Toggle", EKGOn ? "Expand" : "Collapse");
    }

    public void TogglePlayState()
    {
        if (Player is not { } player) return;
        player.TogglePlayState();
        Report("Play Toggle", player.IsPlaying ? "Play" : "Pause");
    }

    public void GoFowardCertainNumberOfFrames(int n) => Player?.GoForwardCertainNumberOfFrames(n);

    public void GoBackCertainNumberOfFrames(int n) => Player?.GoBackCertainNumberOfFrames(n);

    /// <summary>The player answers with where it has come to, so a slider does not leave the stop's range.</summary>
    public void OnScrubberValueChanged(float value)
    {
        // Only a value that arrives between pointer down and pointer up seeks. One set by code
        // while the heart beats is ignored, or it would pause the animation.
        if (!m_shouldSeek || Player is not { } player) return;
        player.Pause();
        player.SeekAnimation(value);
    }

    protected override void Begin()
    {
        var tour = ModelTourManager.Required;
        tour.StopStarting.Add(this, stop =>
        {
            // From one heart stop to the next the panel stays, and Configure overwrites its
            // settings.
            if (stop is not BeatingHeartTourStop) ExitAndCleanUp();
        });
        tour.StopStaged.Add(this, Stage);
        tour.Closed.Add(this, ExitAndCleanUp);

        // A stop that cannot be shown leaves no heart to control.
        ExtraScenes.Required.Unloaded.Add(this, HideUI);
        FollowScreen();
    }

    private static void Toggle(bool wasOn, Action enable, Action disable, string action)
    {
        if (wasOn) disable();
        else enable();
        // wasOn was taken before the change, so its opposite is the new state: a switch that was
        // on is reported as off.
        Report(action, PemrodAnalyticsWrapper.OnOrOff(!wasOn));
    }

    private void Stage(ModelTourStop staged)
    {
        // A stop of another kind, or one staged with no player there, leaves the panel as it is.
        if (staged is not BeatingHeartTourStop stop || PlayableSceneController.instance is not { } player) return;
        ShowUI();
        Configure(stop, player);
        // Both ends of the range count as playable. A rate outside it has been passed to Configure
        // all the same; what follows only logs it and tells the user.
        if (stop.BPM is >= PlayableSceneController.SlowestBPM and <= PlayableSceneController.FastestBPM) return;
        Log.Warning($"The stop \"{stop.Id}\" names a heart rate that cannot be played.");
        SlidingAlertManager.instance?.Show(new(LocalizationManager.Text("heart_rate_unplayable"), "alert_select_others"));
    }

    // It pauses before it moves, or the handle would run from under the finger.
    private void ScrubberPointerDownHandler()
    {
        (m_shouldSeek, m_wasPlaying) = (true, m_wasPlaying || IsPlaying);
        // Playing is noted before this pause, since IsPlaying no longer tells afterwards. The ||
        // keeps an earlier note, so a second pointer down within one drag still ends in play.
        Player?.Pause();
    }

    private void ScrubberPointerUpHandler()
    {
        // If Configure ran during the drag, m_wasPlaying is false by now and this release does not
        // start the new stop.
        if (m_wasPlaying) Player?.Play();
        m_shouldSeek = m_wasPlaying = false;
        Report("Seek");
    }

    private void DisplayOrientationWarning()
    {
        if (!IsActive || !UniversalAppMaster.IsIPhone()) return;
        // Upright, the alert is taken down. In landscape it waits while a modal is in front: the
        // flag stays up then, so a later call can still warn.
        if (!Screen.IsLandscape) SlidingAlertManager.instance?.RemoveChangeOrientationAlert();
        else if (m_shouldDisplayOrientationWarning && Modals.Front == null)
        {
            m_shouldDisplayOrientationWarning = false;
            SlidingAlertManager.Required.DisplayChangeOrientationAlert();
        }
    }
}
