/*
 * Handles play, scrubbing, mute and captions, and decides when the controls appear and fade. Step
 * calls StepControls once per frame while the picture is on; it reads keys and counts idle time,
 * which ShowUI sets back to 0 and which leads to HideUI when it runs out. Changes of play state go
 * through SetPlaying, so that the button's icon and the room for the picture stay in step with the
 * video.
 */
using static Veltis.Media.AnimationHelper;

namespace Veltis.Media;

// What the buttons and the scrubber do, and when they show.
public sealed partial class MoviePlayer
{
    /// <summary>
    /// While the controls are shown, the picture shrinks until it is whole between them. Only for a mouse that passes over a playing film
    /// it stays as large as it is.
    /// </summary>
    private readonly Tween clearing;

    /// <summary>
    /// From 0, the picture at full size, to 1, the picture between the bars; FitScreen multiplies
    /// the bars' heights by it.
    /// </summary>
    private float clearedShare;
    private bool m_dragging, wokenByKey;
    private float m_timeSinceLastInput;
    /// <summary>
    /// Starts at a time no film can have, so that the first ShowTime writes the label.
    /// </summary>
    private (int Second, int Length) shownTime = (-1, -1);

    public MoviePlayer() => clearing = new(this, () => clearedShare, share =>
    {
        clearedShare = share;
        FitScreen();
    });

    public bool Muted
    {
        get => m_videoPlayer.Mute;
        set
        {
            Log.Message($"MoviePlayer - Muted: {value}");
            m_videoPlayer.Mute = value;
            muteButton.ShowIcon(value ? "mute" : "speaker");
        }
    }

    /// <summary>While the controls fade or are hidden, a tap goes through them to the video.</summary>
    public bool Interactable
    {
        // Reads the state of the fade, while the setter changes just the blocking of the pointer;
        // setting it true does not make the controls visible.
        get => !m_uiFadeAnimation.IsPlaying && ui.Alpha == 1;
        set => ui.BlocksPointer = value;
    }

    public void TogglePlayState(bool fromButton)
    {
        Log.Message("TogglePlayState");
        // A tap on the picture while the controls are hidden or half faded must not pause the
        // film. Taps are also ignored for the half second in which the last symbol fades, but the
        // button is not.
        if (ui.Alpha != 1 || !screen.Enabled || (!fromButton && playStateFade.IsPlaying)) return;
        if (!fromButton)
        {
            // Chosen before SetPlaying, so the symbol names what is about to happen: "pause" over
            // a film that still plays.
            playStateDisplayImage.Sprite = Icons.Get(IsPlaying ? "pause" : "play");
            playStateFade.Hide(1, 0, moviePlayerPlayStateAnimationDuration);
            playStateScale.Show(1, 1.5f, moviePlayerPlayStateAnimationDuration);
        }
        SetPlaying(!IsPlaying);
        Report("Play/Pause", IsPlaying ? "Play" : "Pause");
    }

    public void Restart()
    {
        Rewind();
        Report("Restart");
    }

    public void StartDrag()
    {
        Log.Message("Begin dragging");
        m_dragging = true;
        Pause();
    }

    public void EndDrag()
    {
        // StopVideo ends a drag by clearing the flag, so a release after the player has closed
        // seeks nothing.
        if (!m_dragging) return;
        m_dragging = false;
        Log.Message(slider.Value == 0 ? "Done dragging, restart." : "Done dragging, need to wait for buffering...");
        if (slider.Value == 0) Rewind();
        else
        {
            // Playing goes on in PlayWhenBufferingComplete, once the seek is done. A slider at
            // 0.25 of a 120-second film seeks to 30.
            m_buffering = true;
            m_videoPlayer.Seek(slider.Value * m_videoPlayer.Seconds);
        }
        Report("Scrubber");
    }

    public void ToggleMuteState()
    {
        Muted = !Muted;
        Report("Mute", Muted ? "On" : "Off");
    }

    public void ToggleClosedCaptions()
    {
        Log.Message("ToggleClosedCaptions");
        LocalizationManager.ClosedCaptions = !LocalizationManager.ClosedCaptions;
        Report("Closed Captioning", LocalizationManager.ClosedCaptions ? "On" : "Off");
        ShowCaptionState();
        ShowSubtitle();
    }

    /// <summary>
    /// Minutes do not roll over into hours: second 75 of 3725 gives "1:15 / 62:05".
    /// </summary>
    public string GetCurrentTimestamp() =>
        $"{shownTime.Second / 60}:{shownTime.Second % 60:D2} / {shownTime.Length / 60}:{shownTime.Length % 60:D2}";

    private void WakeControls()
    {
        m_uiFadeAnimation.onAnimationStart.Add(_ => Interactable = false);
        m_uiFadeAnimation.onAnimationComplete.Add(shown => Interactable = shown);
        Controls.OnClickPersistent.Add(this, _ =>
        {
            ShowUI(animate: true);
            if (Controls.IsInputTypeTouch()) clearing.To(1, moviePlayerUIfadeDuration);
        });
        Controls.OnMouseMove.Add(this, MouseMoveHandler);
        Screen.Changed.Add(this, FitSafeArea);
    }

    private void MouseMoveHandler()
    {
        // A position that clamping to the screen would change lies outside it, and does not wake
        // the controls.
        if (Vector2.Clamp(Inputs.MousePosition, Vector2.Zero, Screen.Size) != Inputs.MousePosition) return;
        wokenByKey = false;
        ShowUI(animate: true);
    }

    private void StepControls()
    {
        // During a drag the label follows the slider, not the video; keys are not read and the
        // idle time stands still.
        if (m_dragging)
        {
            ShowTime(slider.Value * m_videoPlayer.Seconds);
            return;
        }
        if (Inputs.WentDown(Key.Space) && Modals.Front == null)
        {
            // Must come first, since TogglePlayState does nothing until the controls are fully
            // opaque.
            ShowUI(animate: false);
            TogglePlayState(fromButton: false);
        }
        if (Inputs.WentDown(Key.Tab) || Inputs.WentDown(Key.Enter))
        {
            wokenByKey = true;
            ShowUI(animate: false);
        }
        // Keeps the controls up for as long as the film is paused.
        if (!IsPlaying) m_timeSinceLastInput = 0;
        float patience = wokenByKey || Controls.IsInputTypeTouch() ? moviePlayerHandIdleDuration : moviePlayerMouseIdleDuration;
        if (m_timeSinceLastInput >= patience) HideUI();
        else if (!m_uiFadeAnimation.IsPlaying) m_timeSinceLastInput += Clock.Delta;
    }

    private void Play() => SetPlaying(true);

    private void Pause() => SetPlaying(false);

    private void SetPlaying(bool playing)
    {
        if (playing) m_videoPlayer.Play();
        else m_videoPlayer.Pause();
        playPauseButton.ShowIcon(playing ? "pause" : "play");
        // Resuming does not undo this; the picture grows again in HideUI.
        if (!playing) clearing.To(1, moviePlayerUIfadeDuration);
    }

    private void Rewind()
    {
        m_videoPlayer.Seek(0);
        ShowProgress();
        Play();
    }

    private void ShowProgress()
    {
        slider.SetWithoutNotify((float)(m_videoPlayer.Time / m_videoPlayer.Seconds));
        ShowTime(m_videoPlayer.Time);
        ShowSubtitle();
    }

    private void ShowTime(double seconds)
    {
        var time = ((int)seconds, (int)m_videoPlayer.Seconds);
        if (time == shownTime) return;
        shownTime = time;
        timestamp.Text = GetCurrentTimestamp();
    }

    private void ShowSubtitle() =>
        subtitle.SetSubtitle(LocalizationManager.ClosedCaptions ? m_subtitleManager.GetCurrentSubtitle((float)m_videoPlayer.Time) : "");

    private void ShowCaptionState() => captionButton.ShowIcon(LocalizationManager.ClosedCaptions ? "captions_on" : "captions");

    private void ShowUI(bool animate)
    {
        if (!screen.Enabled) return;
        // Set back before the early return below, so that a moving mouse keeps the controls awake
        // without starting their fade again.
        m_timeSinceLastInput = 0;
        if (!animate)
        {
            // A fade still running would go on changing the alpha set next.
            m_uiFadeAnimation.Stop();
            (ui.Alpha, Interactable) = (1, true);
        }
        else if (Interactable || m_uiFadeAnimation is { IsPlaying: true, IsAnimatingIn: true }) return;
        else m_uiFadeAnimation.Show(ui.Alpha, 1, moviePlayerUIfadeDuration, ui.Alpha * moviePlayerUIfadeDuration);
        subtitle.ShiftUp(animate);
    }

    private void HideUI()
    {
        if (m_uiFadeAnimation.IsPlaying || ui.Alpha == 0) return;
        m_uiFadeAnimation.Hide(ui.Alpha, 0, moviePlayerUIfadeDuration);
        clearing.To(0, moviePlayerUIfadeDuration);
        subtitle.ShiftDown(StripBelowFilm(), animate: true);
    }
}
