/*
 * Turns elapsed time into the pose of the beating heart, its sound and its arrows. A new stop
 * enters through Configure, which checks its frame range, sets the rate and leaves the heart
 * waiting; Step starts it, and on later passes Advance moves the time on. Each change of time here
 * ends in Show, which poses the model and moves the slider, while SetTime also keeps the time
 * within the stop and cues the sound. Times are in seconds at the present rate, so only frames
 * keep their meaning when the BPM changes.
 */
namespace Veltis.Media;

/// <summary>
/// Plays the heart of a tour stop at a chosen rate. Its time runs over three beats, as the ECG strip and the scrubbers do; a stop plays
/// a range of their frames.
/// </summary>
public sealed partial class PlayableSceneController(HeartScene scene) : AnimationSceneController, ISequencer
{
    public const int BASE_BPM = 64, SlowestBPM = 1, FastestBPM = 400;
    public const int FramesInBeat = 84, TotalBeatCycles = 3, TotalFrames = FramesInBeat * TotalBeatCycles;

    private const float FadeSeconds = 0.35f;

    private static PlayableSceneController? current;

    /// <summary>
    /// In frames, so they hold at any rate. Configure keeps 0 &lt;= startFrame &lt; endFrame &lt;=
    /// TotalFrames, and the remainder in Advance relies on a range that is not empty.
    /// </summary>
    private float startFrame, endFrame = TotalFrames;
    /// <summary>
    /// At -1 it matches no frame, so the next Step sees a change and can bring the arrows up to
    /// date.
    /// </summary>
    private int m_currentFrame = -1;
    private bool m_hasReachedEnd, awaitsCamera, wasAnnotated;

    public static PlayableSceneController? instance => current.Alive() ? current : null;

    public BeatingHeartTourStop? LoadedStop { get; private set; }

    /// <summary>It waits for the camera, and will then set off by itself.</summary>
    public bool IsAboutToPlay => awaitsCamera && LoadedStop is { PlayOnStart: true };

    public int BPM { get; private set; } = BASE_BPM;

    public float ClipLength => scene.Beat.Length;

    public float TimeScale => (float)BPM / BASE_BPM;

    double ISequencer.Time => currentTime;

    private static BeatingHeartController? Panel => BeatingHeartController.instance;

    private float BeatSeconds => ClipLength / TimeScale;

    private float Duration => TotalBeatCycles * BeatSeconds;

    private float StartTime => TimeOf(startFrame);

    private float EndTime => TimeOf(endFrame);

    public override void Initialize()
    {
        animationLength = TotalBeatCycles * ClipLength;
        foreach (var fader in scene.Blood.Concat(scene.Conduction).Concat(scene.Arrows.Select(arrow => arrow.material))) fader.Initialize();
    }

    public override bool IsControlAllowed() => ModelTourManager.instance?.CurrentTourStop is BeatingHeartTourStop;

    /// <summary>Leaves the heart paused where the stop begins. It sets off when the camera has arrived, if the stop says so.</summary>
    public void Configure(BeatingHeartTourStop stop)
    {
        if (LoadedStop == null) Initialize();
        Pause();
        (LoadedStop, m_currentFrame, m_hasReachedEnd) = (stop, -1, false);
        // An end of 0 or less stands for one beat, which is frame 84. An end of 300 is cut to 252.
        endFrame = stop.EndFrame > 0 ? MathF.Min(stop.EndFrame, TotalFrames) : FramesInBeat;
        startFrame = stop.StartFrame > 0 && stop.StartFrame < endFrame ? stop.StartFrame : 0;
        SetBPM(stop.BPM);
        ResetAnimation();
        Panel?.SetHighlightSection(startFrame / TotalFrames, endFrame / TotalFrames);
        if (stop.SavedStartFrame >= startFrame && stop.SavedStartFrame <= endFrame) SetFrame((int)stop.SavedStartFrame);
        awaitsCamera = true;
    }

    /// <summary>The heart goes on from the same frame. A rate that no heart has, as a link may name, is brought within bounds.</summary>
    public void SetBPM(int bpm)
    {
        // Duration changes with BPM, so the place is kept as a share. ChooseSound needs the new
        // BPM and may cue at the old time, which SetTime then puts right.
        float share = currentTime / Duration;
        BPM = Math.Clamp(bpm, SlowestBPM, FastestBPM);
        ChooseSound();
        SetTime(share * Duration);
    }

    public void SetTime(float value)
    {
        Show(Math.Clamp(value, StartTime, EndTime));
        // A seek away from the end clears the mark, so that Play goes on from there and does not
        // start over.
        m_hasReachedEnd &= currentTime >= EndTime;
        CueSound();
    }

    public void SetFrame(int frame) => SetTime(TimeOf(frame));

    public int GetCurrentFrame() => (int)MathF.Round(currentTime / BeatSeconds * FramesInBeat);

    public int GetStartFrame() => (int?)LoadedStop?.StartFrame ?? -1;

    public void GoForwardCertainNumberOfFrames(int n) => SetFrame(GetCurrentFrame() + n);

    public void GoBackCertainNumberOfFrames(int n) => SetFrame(GetCurrentFrame() - n);

    /// <summary>
    /// IsPlaying is set first, as PlayAudio does nothing without it. Clearing awaitsCamera keeps
    /// the camera's arrival from starting the heart a second time.
    /// </summary>
    public override void Play()
    {
        (IsPlaying, awaitsCamera) = (true, false);
        if (m_hasReachedEnd) ResetAnimation();
        SetPlayState(true);
        PlayAudio();
    }

    public override void Pause()
    {
        (IsPlaying, awaitsCamera) = (false, false);
        SetPlayState(false);
        StopAudio();
    }

    public override void TogglePlayState()
    {
        if (IsPlaying) Pause();
        else Play();
    }

    public void Loop()
    {
        ResetAnimation();
        Play();
    }

    public override void SetPlayState(bool down) => Panel?.SetPlayPauseState(down);

    public override void SeekAnimation(float seekTime)
    {
        // The share is of all three beats: 0.5 is frame 126, which SetTime brings back to 84 in a
        // stop that ends there. NaN would pass through the clamp.
        if (float.IsFinite(seekTime)) SetTime(Duration * seekTime);
    }

    public override void ResetAnimation() => SetTime(StartTime);

    public void SetConduction(bool isOn, bool animate)
    {
        Fade(scene.Conduction, isOn, animate);
        // The glows have no fade and switch at once, even when animate is set.
        foreach (var glow in scene.MuscleGlows) glow.Enabled = isOn;
    }

    public void SetBloodFlow(bool isOn, bool animate) => Fade(scene.Blood, isOn, animate);

    public void SetBloodArrows(bool isOn, bool animate) => Fade(scene.Arrows.Select(arrow => arrow.material), isOn, animate);

    public void CameraAnimationEndedCallback()
    {
        awaitsCamera = false;
        if (LoadedStop is { PlayOnStart: true }) Play();
    }

    protected override void Wake() => current = this;

    protected override void Removed() => scene.LetGo();

    // Nothing happens before a stop is handed in.
    protected override void Begin() { }

    protected override void Step()
    {
        if (LoadedStop is not { } stop) return;
        ScreenOverlayHandler();

        // Not on the camera's signal: a reset has no flight, and one that is stopped never arrives.
        bool hasArrived = ModelTourManager.instance is not { IsChangingStops: true } && CameraFunctions.instance is not { animating: true };
        // Only the step in which annotating begins pauses the heart, so it can be started again in
        // that mode. The pause also drops a start that waits for the camera.
        if (ContentModes.Has(ModeTraits.Annotates) && (IsPlaying || awaitsCamera) && !wasAnnotated) Pause();
        else if (IsPlaying) Advance(stop);
        else if (awaitsCamera && hasArrived) CameraAnimationEndedCallback();
        wasAnnotated = ContentModes.Has(ModeTraits.Annotates);

        int previousFrame = m_currentFrame;
        m_currentFrame = GetCurrentFrame();
        if (m_currentFrame != previousFrame && Panel is { BloodArrowsOn: true }) HideIdleArrows();
    }

    private static void Fade(IEnumerable<MaterialFade> faders, bool isOn, bool animate)
    {
        foreach (var fader in faders)
        {
            if (isOn) fader.Show(animate ? FadeSeconds : 0);
            else fader.Hide(animate ? FadeSeconds : 0);
        }
    }

    private float TimeOf(float frame) => frame / FramesInBeat * BeatSeconds;

    private void Advance(BeatingHeartTourStop stop)
    {
        float time = MathF.Max(StartTime, InStepWithSound(currentTime + Clock.Delta));
        if (time < EndTime) Show(time);
        else if (stop.LoopWhenDone)
        {
            // What is over counts toward the next round, or the heart would beat more slowly than the dial says.
            Show(StartTime + (time - EndTime) % (EndTime - StartTime));
            // After whole beats the sound is in step already. A range of 100 frames ends 16 frames
            // into a beat, so there the sound has to jump as well.
            if ((endFrame - startFrame) % FramesInBeat != 0) CueSound();
        }
        else
        {
            Show(EndTime);
            Pause();
            m_hasReachedEnd = true;
        }
    }

    private void Show(float seconds)
    {
        currentTime = seconds;
        // Converts back to the clip's own time, in which a beat lasts ClipLength at any rate. The
        // remainder turns the end of one beat into the first pose of the next.
        scene.Beat.Show(seconds * TimeScale % ClipLength);
        Panel?.UpdateSlider(seconds / Duration);
    }

    private void HideIdleArrows()
    {
        foreach (var (fader, range) in scene.Arrows)
        {
            // With a range of 70 to 90, frame 6 lies 6 - 70 + 84 = 20 frames in, which is within
            // 90 - 70, so the arrow is hidden; frame 7 gives 21, and it shows.
            bool hidden = range.Holds(m_currentFrame, FramesInBeat);
            if (hidden && fader.IsEnabled) fader.Hide(0);
            else if (!hidden && !fader.IsEnabled) fader.Show(0);
        }
    }
}
