/*
 * Holds one slide and one dot for each slide of the open topic, and moves between them.
 * OpenWithTopic fills the screen; buttons, dots, keys and swipes then end in GoToSlide, whose
 * tween calls ShowAt to shift the row. Forward moves pass through GoToNextSlide, which hands a
 * slide's callback to OnboardingManager.PerformSlideAction; that closes the screen, starts a wait
 * or calls back to move on. Closing marks the greeting as finished, and Closed removes the slides.
 */
namespace Veltis.Services;

/// <summary>Shows a topic's slides side by side, one screen each. Buttons, dots, arrow keys and swipes turn them.</summary>
public sealed class OnboardingScreenController : SlidingScreen<OnboardingScreenController>
{
    public const string Path = "universal_assets/prefabs/CanvasPrefabs/Shared/Onboarding Screen";

    /// <summary>A platform that has asked the user something over a slide sets it to 1 when it has the answer.</summary>
    public const string AdvanceKey = "_advanceOnboardSlide";

    private const float slideChangeAnimationTime = 0.5f, DotSize = 18, DotRoom = 48;

    /// <summary>
    /// Shares its order with dots: the same index means the same slide in both.
    /// </summary>
    private readonly List<OnboardingSlideController> slideObjects = [];
    private readonly List<PemrodImageCS> dots = [];
    private readonly UiRect page, slidesArea, bottomArea, dotSpace, links;
    private readonly AnimatedButton exitButton, leftArrowButton, rightArrowButton, finishButton;
    private readonly Tween turn;
    /// <summary>
    /// The first decides whether exit button, back button and dots work; the second holds off keys
    /// and swipes while an answer is due.
    /// </summary>
    private bool isSkippable = true, waitingForCallback;

    // In slides, so that a turn survives a change of the window's size.
    private float shown;

    private OnboardingScreenController(UiRect root)
    {
        bool tablet = UniversalAppMaster.IsIPad();
        page = root.AddFill("Page", "page").Stretch().Column().Rect;
        var window = page.AddChild("Slides").GrowTall().Masked();
        slidesArea = window.AddChild("Slides Area").Stretch();
        exitButton = window.AddIconButton("close", ExitButton);
        links = window.AddChild("Links").Row(Space.XS).FitWidth().Tall(Metrics.Touch);
        if (OutsideLinks.HasSupportSite) links.AddIconButton("mail", OnboardingManager.linkToHelpSite, ButtonStyle.Link);
        if (OutsideLinks.Find(OutsideLinks.VideosSetting) != null)
            links.AddIconButton("play", OnboardingManager.linkToVideos, ButtonStyle.Link);

        page.AddDivider();
        bottomArea = page.AddFill("Bottom Area", "panel").Rect;
        leftArrowButton = tablet
            ? bottomArea.AddButton("back", GoToPreviousSlide, ButtonStyle.Quiet, "chevron_left")
            : bottomArea.AddIconButton("chevron_left", GoToPreviousSlide);
        bottomArea.AddSpacer();
        // This and finishButton do the same thing under different labels; UpdateArrowButtons shows
        // one of them at a time.
        rightArrowButton = bottomArea.AddButton("next", NextSlideButton, ButtonStyle.Primary).AtLeast(tablet ? 280 : 200);
        finishButton = bottomArea.AddButton("got_it", NextSlideButton, ButtonStyle.Primary).AtLeast(tablet ? 280 : 200);
        dotSpace = bottomArea.AddChild("Dots").Floating().Row().FitWidth().Tall(Metrics.Touch);
        // Starts from shown, so a turn begun during another goes on from where the slides stand.
        turn = new(this, () => shown, ShowAt);
    }

    /// <summary>
    /// The slide being turned to. It changes at once, while shown follows with the tween.
    /// </summary>
    public int currentSlide { get; private set; }

    public string topicName { get; private set; } = "";

    public bool IsScreenOpen => IsOpen();

    /// <summary>The slides of a start cannot be left by the back button, which then asks whether to quit.</summary>
    protected override string? BackButtonID => isSkippable ? "onboarding_screen" : null;

    protected override string ScreenName => "Onboarding";
    protected override bool CoversModel => true;

    private bool IsOnLastSlide => currentSlide == slideObjects.Count - 1;

    /// <summary>
    /// Asked for keys and swipes. With a popup in front, they must not turn the slides behind it.
    /// </summary>
    private bool TakesInput => IsUp && !waitingForCallback && Modals.Front == null;

    public static float SlideWidth() => ScalingManager.ScaledScreenWidth();

    public float SlideHeight() => ScalingManager.ScaledScreenHeight() - bottomArea.Height;

    /// <param name="skippable">False for the slides of a start, which are there at once and can be left only at their end.</param>
    public void OpenWithTopic(OnboardTopic newTopic, bool skippable)
    {
        // Set before InitTopic, which reads it for the dots and the exit button. The topic needs
        // at least one slide, since slideObjects[currentSlide] is read without a check; ReadTopic
        // gives null rather than an empty topic.
        isSkippable = skippable;
        Open();
        if (!skippable) FinishSlide();
        InitTopic(newTopic);
    }

    /// <summary>
    /// Does not check val: callers keep it from 0 to the last index. currentSlide is set first
    /// because UpdateArrowButtons reads it.
    /// </summary>
    public void GoToSlide(int val)
    {
        currentSlide = val;
        turn.To(val, slideChangeAnimationTime);
        foreach (var (index, dot) in dots.Index()) dot.colorID = index == val ? "accent" : "ink_disabled";
        UpdateArrowButtons();
    }

    public void GoToNextSlide(bool ignoreCallback = false)
    {
        // Closed clears waitingForCallback, which lets a pending sign-up wait run on to here; this
        // stops it when the screen is no longer up.
        if (!IsUp) return;
        // PerformSlideAction calls back with ignoreCallback set, or the same callback would come
        // round again without end. With three slides, an unknown callback on slide 1 leads to
        // slide 2; on slide 2, the last, the ignored callback becomes "end" and the screen closes.
        string callback = ignoreCallback ? "" : slideObjects[currentSlide].GetContinueCallback();
        if (callback == "" && !IsOnLastSlide) GoToSlide(currentSlide + 1);
        else OnboardingManager.Required.PerformSlideAction(callback == "" ? "end" : callback);
    }

    public void NextSlideButton()
    {
        GoToNextSlide();
        OnboardingManager.Report("Next Slide");
    }

    public void GoToPreviousSlide()
    {
        // The left key and a swipe reach this on the first slide too, where the button is hidden.
        if (currentSlide > 0) GoToSlide(currentSlide - 1);
        OnboardingManager.Report("Previous Slide");
    }

    public void DotTapped(int val)
    {
        GoToSlide(val);
        OnboardingManager.Report("Dot Selected");
    }

    public void ExitButton()
    {
        OnboardingManager.Report("Exit (Onboarding)");
        Close();
    }

    /// <summary>Moves on when the sign-up has been answered.</summary>
    public void StartWaitingForRegistrationCallback()
    {
        Log.Message("Start Waiting for registration callback");
        // Works because MoveOnWhen raises the flag before it first waits;
        // StopWaitingForRegistrationCallback lowers it again.
        StartTask(MoveOnWhen(() => !waitingForCallback));
    }

    public void StopWaitingForRegistrationCallback() => waitingForCallback = false;

    /// <summary>Moves on when <see cref="AdvanceKey"/> has been set.</summary>
    public void StartWaitingForICloudCallback() => StartTask(MoveOnWhen(() =>
    {
        bool isAnswered = Preferences.GetInt(AdvanceKey) == 1;
        // Reset at once, or the next wait would take this old answer for its own.
        if (isAnswered) Preferences.SetInt(AdvanceKey, 0);
        return isAnswered;
    }));

    // The root stays and takes presses, or the second half of a double click on "Got it" would reach the menu's buttons.
    protected override void Place(float place) => page.X = place * SlideWidth();

    /// <summary>
    /// Also runs for topics opened from the help, not just for those of a start.
    /// </summary>
    protected override void Closing() => OnboardingManager.FinishGreeting();

    protected override void Closed()
    {
        // A wait left unanswered would otherwise keep keys and swipes blocked in the next topic.
        waitingForCallback = false;
        RemoveSlides();
    }

    protected override void GoBack() => ExitButton();

    protected override void Wake()
    {
        OrientationManager.Required.onOrientationChange.Add(this, _ => UpdateFromRotation());
        Controls.OnSwipe.Add(this, SwipeHandler);
    }

    protected override void Step()
    {
        if (!TakesInput) return;
        if (Inputs.WentDown(Key.Left)) GoToPreviousSlide();
        else if (Inputs.WentDown(Key.Right) || Inputs.WentDown(Key.Enter) || Inputs.WentDown(Key.Space)) NextSlideButton();
        else if (Inputs.WentDown(Key.Down)) slideObjects[currentSlide].scrollArea.VerticalPosition = 0;
        else if (Inputs.WentDown(Key.Up)) slideObjects[currentSlide].scrollArea.VerticalPosition = 1;
    }

    [Template(Path), CanvasPart(Order = CanvasOrder.Overlays)]
    private static SceneObject Build()
    {
        var root = new SceneObject("Onboarding Screen").AsUi().Stretch().Blocking().InLayer(UiLayers.Onboarding).Hidden();
        return root.Object.Add(new OnboardingScreenController(root)).Object;
    }

    /// <summary>
    /// Slides and dots must exist before GoToSlide colours the dots. Finish skips the animation
    /// from wherever the last topic stood, and UpdateFromRotation comes last because new slides
    /// have no sizes until then.
    /// </summary>
    private void InitTopic(OnboardTopic newTopic)
    {
        RemoveSlides();
        topicName = newTopic.id;
        foreach (var (index, slide) in newTopic.slides.Index())
        {
            slideObjects.Add(OnboardingSlideController.AddTo(slidesArea, slide, index));
            CreateDot(index);
        }
        dotSpace.Object.SetActive(dots.Count > 1);
        GoToSlide(0);
        turn.Finish();
        UpdateFromRotation();
    }

    /// <summary>
    /// For three slides of a start, slide 0 shows only "next", slide 1 adds "back", and slide 2
    /// shows "back", "got it" and the exit button.
    /// </summary>
    private void UpdateArrowButtons()
    {
        leftArrowButton.Object.SetActive(currentSlide > 0);
        rightArrowButton.Object.SetActive(!IsOnLastSlide);
        finishButton.Object.SetActive(IsOnLastSlide);
        exitButton.Object.SetActive(isSkippable || IsOnLastSlide);
    }

    private IEnumerator<Wait> MoveOnWhen(Func<bool> isAnswered)
    {
        waitingForCallback = true;
        Log.Message("Waiting for callback, var: " + waitingForCallback);
        yield return Wait.Until(isAnswered);
        waitingForCallback = false;
        // The callback has been dealt with by now; without ignoreCallback it would be performed a
        // second time.
        GoToNextSlide(ignoreCallback: true);
    }

    private void SwipeHandler(InputEventData swipe)
    {
        // Swipes during a turn are dropped, so that one hasty gesture does not skip a slide.
        if (!TakesInput || IsAnimating() || turn.IsPlaying) return;
        if (swipe.SwipeDirection == SwipeDirection.Left) GoToNextSlide();
        else if (swipe.SwipeDirection == SwipeDirection.Right) GoToPreviousSlide();
    }

    private void CreateDot(int val)
    {
        // The room takes the press, as the mark of 18 would be hard to hit.
        var room = dotSpace.AddChild("Dot").Sized(DotRoom, Metrics.Touch);
        dots.Add(room.AddFill("Mark", "ink_disabled").Sized(DotSize).Rounded(Corners.Full).Passive());
        // In a start the dots only show the place: a tap could jump past a slide's callback.
        if (isSkippable) room.OnClick(() => DotTapped(val));
    }

    private void RemoveSlides()
    {
        // Copied to an array first, because destroying a part changes the children being walked
        // through.
        foreach (var part in slidesArea.Children.Concat(dotSpace.Children).ToArray()) part.Object.DestroyNow();
        slideObjects.Clear();
        dots.Clear();
    }

    /// <summary>
    /// At slide 1.25 and a width of 1000, the area stands at -1250 and slides 1 and 2 are active.
    /// At exactly 1 only slide 1 is, since its neighbours are a full 1 away.
    /// </summary>
    private void ShowAt(float slide)
    {
        shown = slide;
        slidesArea.X = -slide * SlideWidth();
        foreach (var (index, each) in slideObjects.Index()) each.Object.SetActive(Math.Abs(index - slide) < 1);
    }

    private void UpdateFromRotation()
    {
        var insets = SetCanvasBounds.Required.GetScaledSafeAreaOffsets();
        // Keeps the buttons in line with the widest content: a width of 2400 gives (2400 - 1920) /
        // 2 = 240, unless Space.M is larger.
        float side = Math.Max(Space.M, (SlideWidth() - OnboardingSlideController.WidestContent) / 2);
        float air = UniversalAppMaster.IsIPad() ? Space.M : Space.XS + 4;
        bottomArea.Row(0, new(insets.Left + side, air, insets.Right + side, insets.Bottom + air));
        dotSpace.At(Align.Top, 0, -air);
        exitButton.At(Align.TopRight, -insets.Right - air, -insets.Top - air);
        // Measured from the exit button, which must therefore be placed first.
        links.At(Align.TopRight, exitButton.Rect.X - Metrics.Touch - Space.XS, exitButton.Rect.Y);
        foreach (var slide in slideObjects) slide.UpdateDimensions(insets);
        // The offset depends on the width: with shown at 2, going from 1000 to 600 moves the area
        // from -2000 to -1200.
        ShowAt(shown);
    }
}
