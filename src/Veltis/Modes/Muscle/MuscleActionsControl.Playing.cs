/*
 * Plays the loaded action as a clip of five seconds. A ClipClock keeps time, play state and
 * looping, Step advances it, and it calls Show with the seconds to pose the model. The public
 * methods mostly pass straight on to that clock.
 */
namespace Veltis.Modes;

// The clip: the muscles work, hold, and let the joint go back.
public sealed partial class MuscleActionsControl
{
    /// <summary>In seconds.</summary>
    private const float RestUntil = 0.4f, WorkUntil = 2.6f, HoldUntil = 3.2f, ClipLength = 5;

    private readonly ClipClock clip;

    /// <summary>
    /// Created in the constructor because a field initializer could not refer to this or Show.
    /// </summary>
    public MuscleActionsControl() => clip = new(this, Show) { ResumesAfterNotes = true };

    public bool IsPlaying => clip.IsPlaying;
    public string playState => IsPlaying ? "PLAY" : "PAUSE";
    public float animationLength => clip.Length;
    public float currentTime => clip.Time;

    public EventHit PlayPauseHit => new("Actions Controls", IsPlaying ? "Actions: Pause" : "Actions: Play");
    public EventHit ScrubHit => new("Muscle Action Controls", "Muscle Action: Scrubber");

    public bool isPlaying() => IsPlaying;

    public void playOrPauseAnimation() => clip.Toggle();

    public void playAnimation() => clip.Play();

    public void pauseAnimation() => clip.Pause();

    public void togglePlayPauseButton(bool down) => clip.ShowPlayState(down);

    public void setWasPlaying(bool value) => clip.WasPlaying = value;

    public void resumePlay() => clip.Resume();

    /// <param name="time">From 0 to 1.</param>
    public void seekAnimation(float time) => clip.Seek(time);

    public float GetNormalizedCurrentTime() => ClipClock.ShareOf(currentTime, animationLength);

    public bool isLoopModeOn() => clip.Loops;

    public void enableLoopMode(bool setting) => clip.Loops = setting;

    public void ToggleLoopMode() => enableLoopMode(!isLoopModeOn());

    void ITimelinePlayer.TogglePlayState() => playOrPauseAnimation();

    void ITimelinePlayer.SeekAnimation(float seekTime) => seekAnimation(seekTime);

    protected override void Step() => clip.Step();

    /// <summary>
    /// Runs from 0 at from to 1 at to, slow at both ends, and the clamp holds it flat outside.
    /// Halfway, at 1.5 s between 0.4 and 2.6, it is 0.5.
    /// </summary>
    private static float Eased(float from, float to, float seconds) =>
        (1 - MathF.Cos(Math.Clamp((seconds - from) / (to - from), 0, 1) * MathF.PI)) / 2;

    /// <summary>
    /// The rise minus the return: 0 until 0.4 s, 1 from 2.6 to 3.2 s, 0.5 at 4.1 s and 0 again at 5
    /// s, so a loop joins without a jump.
    /// </summary>
    private void Show(float seconds) =>
        loadedAnimation?.Show(Eased(RestUntil, WorkUntil, seconds) - Eased(HoldUntil, ClipLength, seconds));
}
