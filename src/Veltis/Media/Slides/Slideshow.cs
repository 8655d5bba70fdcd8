/*
 * Runs the slideshow from opening to exit. Open hands the loading to the content launcher;
 * LoadSlideshow then builds a view and a dot for each slide, and ShowSlide displays one and lays
 * out the panels. AdvanceSlide runs a tween between CurrentIndex and targetIndex and ends in
 * Display, which makes them equal again. Full screen goes through the toolbar, whose event comes
 * back to AnimateUI and moves the panels. ExitAndCleanUp destroys the views and gives up the
 * slideshow.
 */
namespace Veltis.Media;

/// <summary>Shows a slideshow over the model, one slide at a time, with its title and caption.</summary>
public sealed partial class Slideshow : Singleton<Slideshow>, ISavedMode
{
    public const string Path = "universal_assets/prefabs/CanvasPrefabs/Shared/Slideshow";

    private const string Category = "Slideshow";
    private const float Seconds = 0.35f;

    /// <summary>
    /// Runs parallel to the dots and to the slides of CurrentSlideshow: one index serves all three,
    /// so they must be filled and cleared together.
    /// </summary>
    private readonly List<IllustrationSlide> views = [];
    /// <summary>
    /// Equals CurrentIndex except while a page turns. PlaceSlides takes the direction of the
    /// movement from the difference.
    /// </summary>
    private int targetIndex;

    public bool IsActive { get; private set; }

    /// <summary>
    /// The state that the panels are heading for, set as soon as they start to move; center.Share
    /// tells how far they are.
    /// </summary>
    public bool IsFullscreen { get; private set; }

    public IllustrationSlideshow? CurrentSlideshow { get; private set; }

    public int CurrentIndex { get; private set; }

    public IllustrationSlideData? CurrentSlide => CurrentSlideshow?.Slides.ElementAtOrDefault(CurrentIndex);

    public IllustrationSlide? CurrentView => views.ElementAtOrDefault(CurrentIndex);

    /// <summary>
    /// The centre stands for all the panels, since AnimateUI starts them together with the same
    /// duration.
    /// </summary>
    public bool IsAnimating => center.IsPlaying;

    public bool IsPaging => paging.IsPlaying;

    /// <summary>Notes and strokes belong to the picture as it stands.</summary>
    public bool SafeToHandleInput => !Main_QX.IsAnnotating() && Modals.Front == null && SlidingScreens.Front == null && !IsAnimating;

    bool IMode.IsOn => IsActive;
    ModeRank IMode.Rank => ModeRank.Story;

    ModeTraits IMode.Traits =>
        ModeTraits.ZoomsPicture | ModeTraits.OwnView | ModeTraits.NoHistory | ModeTraits.NoMultiSelect | ModeTraits.NoSexChange;

    Picture? ISavedMode.Thumbnail => CurrentView?.Image.Picture;

    private static IllustrationSlideshowLoader Registry => IllustrationSlideshowLoader.instance!;

    /// <summary>Leaves all other content and shows a slide. False, and nothing happens, for a slideshow without slides.</summary>
    /// <param name="startingIndex">One that the slideshow does not have opens its first slide.</param>
    /// <param name="report">Tells the usage statistics how the user came to it.</param>
    public bool Open(IllustrationSlideshow slideshow, int startingIndex = 0, Action? report = null)
    {
        if (slideshow.Slides.Count == 0) return false;
        int index = startingIndex >= 0 && startingIndex < slideshow.Slides.Count ? startingIndex : 0;
        // True means only that the loading was handed to the launcher along with a valid index.
        ContentLauncher.Required.Open(new(() => LoadSlideshow(slideshow, index)) { Report = report });
        return true;
    }

    /// <summary>Builds the slides without showing them.</summary>
    public void LoadSlideshow(IllustrationSlideshow slideshow)
    {
        // Views and dots are appended below, so the old ones must be gone first or the indexes
        // would no longer match.
        DropSlides();
        // What the registry returns is shown, not the argument, so the code after this must read
        // CurrentSlideshow.
        CurrentSlideshow = Registry.GetUpdatedContent(slideshow);
        foreach (var (index, slide) in CurrentSlideshow!.Slides.Index())
        {
            views.Add(IllustrationSlide.Create(strip, slide));
            AddDot(index);
        }
        bottomBar.Object.SetActive(views.Count > 1);
    }

    public void LoadSlideshow(IllustrationSlideshow slideshow, int startingIndex)
    {
        LoadSlideshow(slideshow);
        ShowSlide(startingIndex);
    }

    /// <summary>
    /// Needs the views that LoadSlideshow builds. An index outside them is logged and leaves the
    /// state as it was.
    /// </summary>
    public void ShowSlide(int slideIndex)
    {
        if (slideIndex < 0 || slideIndex >= views.Count)
        {
            Log.Warning("Trying to access a slide that doesn't exist.");
            return;
        }
        SelectionFunctions.Required.deselectAll(SelectionFunctions.DoNotUpdateContentBox, force: true);
        InfoBoxPositioner.Required.HideBox(force: true);
        (IsActive, Controls.EventProcessOverUI, IsFullscreen) = (true, true, ToolBar.Current.isInFullScreenMode());
        containerParent.Object.SetActive(true);
        // Display must choose the current view first, because the layout measures it.
        // UpdateFromRotation also does nothing until IsActive is set.
        Display(slideIndex);
        UpdateFromRotation(Screen.IsLandscape);
    }

    /// <summary>Beyond either end nothing happens.</summary>
    public void AdvanceSlide(int direction, bool fromSwipe = false)
    {
        // A second press while the first still turns the page counts too.
        paging.Finish();
        // Read only after Finish has let the running turn arrive: a second press during the turn
        // from 2 to 3 counts from 3 and gives 4.
        int target = CurrentIndex + direction;
        if (!IsActive || direction == 0 || target < 0 || target >= views.Count) return;
        PemrodAnalyticsWrapper.doEventHit(Category, "Slideshow: Advance Slide: " + title.Text,
            $"From Swipe: {fromSwipe}, direction: {direction}");
        CurrentView!.IsActive = false;
        // Display has switched off the views that are not shown, so the coming one needs its
        // object and picture back before it can slide in.
        BringIntoSight(views[targetIndex = target]);
        // The tween takes pagedShare from 0 to 1. Display then makes the target current and sets
        // the share back to 0, which leaves the slide where it arrived.
        paging.To(1, Seconds, () => Display(target));
    }

    /// <summary>The bars take the slideshow along, whoever sends them away.</summary>
    public void ToggleFullscreen()
    {
        PemrodAnalyticsWrapper.doEventHit(Category, "Slideshow: Fullscreen", IsFullscreen ? "Off" : "On");
        // IsFullscreen is not set here. It changes when the toolbar's fullScreenChanged event
        // reaches AnimateUI.
        ToolBar.Current.SetFullScreen(!IsFullscreen);
    }

    public void AnimateOutUI() => AnimateUI(toFullscreen: true);

    public void AnimateInUI() => AnimateUI(toFullscreen: false);

    public void ExitAndCleanUp()
    {
        if (!IsActive) return;
        (IsActive, Controls.EventProcessOverUI, CurrentSlideshow) = (false, false, null);
        // A tap still waiting for its second must not act after the slideshow has closed.
        StopAllTasks();
        DropSlides();
        containerParent.Object.SetActive(false);
        if (!IsFullscreen) InfoBoxPositioner.Required.UnhideBox();
    }

    void IMode.Leave(bool replay) => ExitAndCleanUp();

    LibraryEntry ISavedMode.NewEntry(string name, string timeline) => new SlideLibraryEntry(name, CurrentSlide!);

    protected override void Wake()
    {
        ContentModes.Register(this);
        // The condition is a lambda over IsActive, so opening and closing the slideshow need no
        // further call to the gate.
        InputGate.Close(this, "a slideshow covers the model", InputKinds.Model, when: () => IsActive);
    }

    protected override void Begin()
    {
        ToolBar.Current.fullScreenChanged.Add(this, AnimateUI);

        // The button that brings back the bars is the viewer's close button too.
        ToolBar.Current.showBarsPressed.Add(this, () =>
        {
            if (IsActive) PemrodAnalyticsWrapper.doEventHit(Category, "Slideshow: Close");
        });
        // Display tests IsAnimating and this tests IsPaging, so when a page turn and a panel
        // movement overlap, the one that ends last activates the view.
        center.onAnimationComplete.Add(this, _ => CurrentView?.IsActive = IsFullscreen && !IsPaging);
        Registry.onContentLoaderUpdateComplete.Add(this, () =>
        {
            // CurrentIndex is passed by value before DropSlides sets it to 0, so the same place is
            // shown after the reload.
            if (IsActive) LoadSlideshow(CurrentSlideshow!, CurrentIndex);
        });
    }

    private static void BringIntoSight(IllustrationSlide view)
    {
        view.Object.SetActive(true);
        view.SetImage(view.Data!.Illustration);
    }

    private void DropSlides()
    {
        // A running turn would end in Display with an index into the old views, so the tween is
        // reset before they go.
        paging.Jump(0);
        // The list holds the inner dot, while its parent is the area that takes the click;
        // destroying the parent removes both.
        foreach (var part in views.Concat<Component>(dots.Select(dot => dot.Rect.Parent!))) part.Object.DestroyNow();
        views.Clear();
        dots.Clear();
        CurrentIndex = targetIndex = 0;
    }

    /// <summary>
    /// Expects a valid index. It serves both the first showing and the end of a page turn, and so
    /// resets each view and dot, not just the two involved.
    /// </summary>
    private void Display(int index)
    {
        (CurrentIndex, targetIndex, pagedShare) = (index, index, 0);
        foreach (var (place, view) in views.Index())
        {
            view.ResetSlide();
            view.IsActive = place == index && IsFullscreen && !IsAnimating;
            if (place == index) BringIntoSight(view);
            else view.Object.SetActive(false);
            dots[place].colorID = place == index ? "accent" : "ink_disabled";
        }
        previousButton.Reflect(isOn: false, isOffered: index > 0);
        nextButton.Reflect(isOn: false, isOffered: index + 1 < views.Count);
        RepositionTitleAndCaption();
        // With both indexes equal the step is 0, so the slide lies in the middle.
        PlaceSlides();
    }

    private void AnimateUI(bool toFullscreen)
    {
        // The toolbar's event also comes while no slideshow is open, and a repeated state must not
        // start the panels again.
        if (!IsActive || toFullscreen == IsFullscreen) return;
        IsFullscreen = toFullscreen;
        CurrentView!.ResetSlide();
        // The view stays inactive while the panels move; onAnimationComplete activates it again if
        // they end in full screen.
        CurrentView.IsActive = false;
        foreach (var panel in panels)
        {
            if (toFullscreen) panel.PlayForward(Seconds);
            else panel.PlayReverse(Seconds);
        }
    }
}
