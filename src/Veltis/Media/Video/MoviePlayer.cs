/*
 * Opens, plays and closes one film at a time over the whole screen. The overloads of Load work out
 * the paths and end in Open, which stops the film before, finds the clip and lets the player grow.
 * When it has grown, PreparePlayer hands the clip to the video player, whose Prepared event shows
 * the picture and starts it. Exit stops the video at once and shrinks the player, and PutAway
 * hides it at the end. IsActive guards against closing twice, and StopVideo clears what belongs to
 * one film.
 */
using Engine.Video;
using static Veltis.Media.AnimationHelper;

namespace Veltis.Media;

/// <summary>The one video player. It covers the whole screen, and leaves what lies beneath it as it is.</summary>
public sealed partial class MoviePlayer : Singleton<MoviePlayer>, IMode
{
    /// <summary>What the usage statistics call it.</summary>
    public const string ScreenView = "Animation View";

    private const string BackButtonID = "movie_player", Analytics = "Movie Player";

    private VideoPlayer m_videoPlayer = null!;
    private SubtitlesManager m_subtitleManager = null!;
    private UiRect? m_animationObjectRect;
    /// <summary>
    /// Outlives Exit, so that LoadLastAnimation can open the film again.
    /// </summary>
    private VeltisAnimation? m_lastAnimation;
    private string m_moviePath = "", m_movieTitle = "", m_subtitlePath = "";
    /// <summary>
    /// True from a seek until SeekCompleted; Step leaves the slider and the time alone meanwhile.
    /// </summary>
    private bool m_buffering;
    private VideoClip? clip;

    /// <summary>From the moment it is asked to open until it begins to close.</summary>
    public bool IsActive { get; private set; }

    /// <summary>
    /// 4:3 as long as the video player knows no ratio.
    /// </summary>
    public float AspectRatio => m_videoPlayer.AspectRatio ?? 4f / 3;

    public bool IsPlaying => m_videoPlayer.IsPlaying;

    // As a mode it is only there to be left when a link opens something else.
    bool IMode.IsOn => IsActive;
    ModeRank IMode.Rank => ModeRank.Story;
    ModeTraits IMode.Traits => ModeTraits.None;

    private static string Language => LocalizationManager.Required.getLanguage();

    /// <summary>Leaves all other content for a film. The menus stay open beneath it.</summary>
    public static void Launch(Action load, Action? report = null)
    {
        if (CanDecode()) ContentLauncher.Required.Open(new(load) { OverMenu = true, Report = report });
    }

    /// <param name="rect">What the player grows out of and shrinks back into; null for the middle of the screen.</param>
    public void Load(VeltisAnimation animation, UiRect? rect = null)
    {
        m_lastAnimation = animation;
        // The name is cut at its first dot: "film.mp4" becomes "film".
        Open("Contentful/animations/videos/" + animation.Filename.Split('.')[0], LocalizationManager.Text(animation.Title),
            SubtitlesOf(animation), rect);
    }

    public void Load(AnimationsObject animation, UiRect? rect = null) =>
        Load("moviePlayer/free_movies/" + animation.file.Split('.')[0], animation.fullName, "", rect);

    /// <summary>The paths are those of resources.</summary>
    public void Load(string fullMoviePath, string movieTitle, string subtitlePath, UiRect? rect = null)
    {
        // With the language "en", "moviePlayer/free_movies/whale" gives
        // "moviePlayer/srt_text/en/whale_en".
        if (subtitlePath == "") subtitlePath = $"moviePlayer/srt_text/{Language}/{fullMoviePath.Split('/')[^1]}_{Language}";
        Open(fullMoviePath, movieTitle, subtitlePath.Replace(".mp4", ""), rect);
    }

    public void LoadLastAnimation()
    {
        if (m_lastAnimation != null) Load(m_lastAnimation);
    }

    public void Exit()
    {
        // The film's end, the back button, a failure and a change of mode all lead here, and may
        // do so while the player is already shrinking.
        if (!IsActive) return;
        IsActive = false;
        StopVideo();
        scaleAnimation.Hide(Rect.LocalScale, Vector2.Zero, moviePlayerAnimationDuration);
        CoverScreen(false);
        // Has to run before the rectangle is cleared below, or the player would shrink towards the
        // middle.
        translateAnimation.Hide(Vector2.Zero, SourcePosition(), moviePlayerAnimationDuration, 0, useAnchors: true);
        (m_animationObjectRect, m_moviePath, m_subtitlePath) = (null, "", "");
        Report("Exit");
    }

    void IMode.Leave(bool replay) => Exit();

    protected override void Wake()
    {
        m_videoPlayer = Object.Add<VideoPlayer>();
        m_subtitleManager = Object.Add<SubtitlesManager>();
        // Creates scaleAnimation and the controls, so it must precede the handlers that use them.
        Build();
        m_videoPlayer.Prepared.Add(PlayWhenLoadingComplete);
        m_videoPlayer.SeekCompleted.Add(PlayWhenBufferingComplete);
        m_videoPlayer.Ended.Add(Exit);
        m_videoPlayer.Failed.Add(VideoPlayerError);
        // Growing ends in PreparePlayer, shrinking in PutAway.
        scaleAnimation.onAnimationComplete.Add(grown => (grown ? PreparePlayer : (Action)PutAway)());
        WakeControls();
        ContentModes.Register(this);
        MainMenuScreen.Required.reloadLastAnimation.Add(this, LoadLastAnimation);
        AnimationLoader.Required.onContentLoaderUpdateComplete.Add(this, FollowLanguage);
    }

    protected override void Step()
    {
        if (!screen.Enabled) return;
        if (IsPlaying && !m_buffering) ShowProgress();
        StepControls();
    }

    private static void Report(string action, string? label = null) =>
        PemrodAnalyticsWrapper.doEventHit(Analytics, $"{Analytics}: {action}", label);

    private static void Alert(string textID) =>
        SlidingAlertManager.instance?.Show(new(LocalizationManager.Text(textID), "alert_select_others", "warning") { OnScreenTime = 6 });

    /// <summary>Tells the user if not.</summary>
    private static bool CanDecode()
    {
        if (!Ffmpeg.IsInstalled) Alert("film_needs_ffmpeg");
        return Ffmpeg.IsInstalled;
    }

    private static string SubtitlesOf(VeltisAnimation animation)
    {
        string name = animation.SubtitleFilename;
        // Swaps the language at the end of the name: "whale_en" becomes "whale_fr" when the
        // language is "fr". A name without an underscore is kept whole.
        if (name.LastIndexOf('_') is var cut and >= 0) name = name[..cut];
        return $"Contentful/animations/subtitles/{Language}/{name}_{Language}";
    }

    private static void CoverScreen(bool covering)
    {
        ScalingManager.Required.MoviePlayerIsOpen = SlidingScreens.AreCovered = covering;
        ScalingManager.UpdateScaling();
    }

    private void Open(string moviePath, string movieTitle, string subtitlePath, UiRect? rect)
    {
        // Checked here as well as in Launch, because LoadLastAnimation opens a film without it.
        if (!CanDecode()) return;
        StopVideo();
        (m_moviePath, m_movieTitle, m_subtitlePath, m_animationObjectRect) = (moviePath, movieTitle, subtitlePath, rect);
        clip = VideoClip.Find(moviePath);
        // Reading starts while the player still grows. A clip that was not found is reported
        // later, by PreparePlayer.
        clip?.ReadAhead();
        AnimateIn();
    }

    private void AnimateIn()
    {
        IsActive = true;
        Object.SetActive(true);
        // Paired with EnableControls in PutAway, so the controls come back after the shrinking,
        // not at its start.
        Controls.DisableControls(this);
        UiFocus.Clear();
        scaleAnimation.Show(Rect.LocalScale, Vector2.One, moviePlayerAnimationDuration);
        translateAnimation.Show(SourcePosition(), Vector2.Zero, moviePlayerAnimationDuration, 0, useAnchors: true);

        // The entry stays until the player has shrunk, so that a second press does not close what lies beneath.
        AndroidBackButtonStack.Instance.Remove(BackButtonID);
        AndroidBackButtonStack.Instance.PushCallback(BackButtonID, Exit, () => !scaleAnimation.IsPlaying && IsActive, () =>
            !Object.ActiveSelf);
    }

    /// <summary>
    /// The offset of the rectangle's centre from the middle of the screen, in canvas units: a
    /// centre at 1500, 500 on 2000 by 1000 pixels with a scale of 2 gives 250, 0. Without a living
    /// rectangle it is the middle itself.
    /// </summary>
    private Vector2 SourcePosition() => m_animationObjectRect.Alive()
        ? (m_animationObjectRect.ScreenArea.Center - Screen.Size / 2) / ScalingManager.GetModifiedScaleFactor()
        : Vector2.Zero;

    private void PreparePlayer()
    {
        // Comes before FitSafeArea, which divides by the scale that this updates.
        CoverScreen(true);
        FitSafeArea();
        Log.Message("PreparePlayer");
        if (clip == null)
        {
            Fail("Failed to load movie.\n" + m_moviePath);
            return;
        }
        ShowTexts();
        PronunciationManager.soundSource?.Enabled = false;
        spinner.Object.SetActive(true);
        Log.Message("Movie Location : " + m_moviePath);
        Log.Message("Subtitle Location : " + m_subtitlePath);
        m_videoPlayer.Prepare(clip);
    }

    private void ShowTexts()
    {
        title.Text = RichText.Escape(m_movieTitle.Replace("[br]", "").Replace("[hyphenbr]", ""));
        if (Resources.Exists(m_subtitlePath) && Resources.LoadText(m_subtitlePath) is { } json) m_subtitleManager.ReadSubtitles(json);
        else Log.Message("Failed to load subtitle data.");
        // StopVideo cleared the last film's data, so the button is hidden when this film brings no
        // subtitles.
        captionButton.Object.SetActive(m_subtitleManager.SubtitleData != null);
        ShowCaptionState();
    }

    /// <summary>
    /// A change of language during a film replaces its title and subtitles while the video runs on.
    /// </summary>
    private void FollowLanguage()
    {
        if (!IsActive || m_lastAnimation is not { } film) return;
        (m_movieTitle, m_subtitlePath) = (LocalizationManager.Text(film.Title), SubtitlesOf(film));
        ShowTexts();
        ShowProgress();
    }

    private void PlayWhenLoadingComplete()
    {
        Log.Message("MoviePlayer - PlayWhenLoadingComplete");
        Muted = false;
        // Must precede ShowUI, which does nothing while the screen is off.
        ToggleScreen(on: true);
        ShowProgress();
        ShowUI(animate: false);
        clearing.Jump(1);
        Play();
    }

    private void PlayWhenBufferingComplete()
    {
        Log.Message("MoviePlayer - PlayWhenBufferingComplete");
        m_buffering = false;
        // If the user has grabbed the slider again before the seek was done, the film waits for
        // the release.
        if (!m_dragging) Play();
    }

    private void VideoPlayerError(string message) => Fail("VideoPlayerError: " + message);

    private void Fail(string message)
    {
        Log.Error(message);
        Exit();
        Alert("film_cannot_play");
    }

    /// <summary>
    /// Used by Open as well as Exit, so a new film never starts with the old one's drag, seek or
    /// subtitles. It also gives back the pronunciation sound that PreparePlayer turned off.
    /// </summary>
    private void StopVideo()
    {
        m_videoPlayer.Stop();
        PronunciationManager.soundSource?.Enabled = true;
        m_buffering = m_dragging = false;
        ToggleScreen(on: false);
        m_subtitleManager.ClearData();
        subtitle.SetSubtitle("");
        subtitle.ResetPosition();
    }

    private void ToggleScreen(bool on)
    {
        (screen.Moving, screen.Enabled) = (on ? m_videoPlayer.Picture : null, on);
        ui.Object.SetActive(on);
        // The spinner goes in both cases: the film is ready, or it was stopped while loading.
        spinner.Object.SetActive(false);
    }

    /// <summary>
    /// Undoes AnimateIn once the player has shrunk to nothing.
    /// </summary>
    private void PutAway()
    {
        Object.SetActive(false);
        Controls.EnableControls(this);
        AndroidBackButtonStack.Instance.Remove(BackButtonID);
    }
}
