namespace Veltis.Media;

// The text stands left of the slide on a wide screen and under it on a tall one. In full screen it slides away, and the slide grows.
public sealed partial class Slideshow
{
    /// <summary>The size of slide for which the sizes of the labels are given.</summary>
    public static readonly Vector2 ReferenceSize = new(1608, 1244);

    private const float TextPanelWidth = 440, DotsBarHeight = 70, SlideSpacing = 20, TitleGap = 20, DotSize = 16;

    private readonly UiRect containerParent, strip, dotsRow;
    private readonly SlideshowFullscreenAnimation container, center, leftBar, bottomBar;
    private readonly SlideshowFullscreenAnimation[] panels;
    private readonly Label title, caption;
    private readonly ScrollView captionScroll;
    private readonly AnimatedButton previousButton, nextButton;
    private readonly List<PemrodImageCS> dots = [];
    private readonly Tween paging;
    private (Vector2 Screen, Edges Taken, bool BarStays) laidOutFor;
    private Vector2 slideSize;
    private float fullScreenScale = 1, pagedShare;

    private Slideshow(UiRect root)
    {
        static SlideshowFullscreenAnimation Moving(UiComponent panel) => panel.Stretch().Object.Add<SlideshowFullscreenAnimation>();
        containerParent = root.AddFill("Container Parent", "page").Stretch().Blocking().Hidden().Rect;
        container = Moving(containerParent.AddChild("Container"));
        center = Moving(container.AddChild<SlideshowContainer>("Slide Area").Blocking().Masked());
        strip = center.AddChild("Slides").Stretch();

        leftBar = Moving(container.AddFill("Text Panel", "panel").Column(TitleGap, new Edges(Space.M, Space.M, 0, 0)));
        title = leftBar.AddChild("Title Row").Column(0, new Edges(0, 0, Space.M, 0)).AddWords("Title", TextStyle.Title).Verbatim();
        captionScroll = leftBar.AddList("Caption", padding: new Edges(0, 0, Space.M, Space.M)).GrowTall();
        caption = captionScroll.Content!.AddWords("Caption Text", InfoBoxRoom.BodyText).Verbatim();

        bottomBar = Moving(container.AddChild("Dots Bar").Row(Space.M, align: Align.Center));
        previousButton = AddPageButton("Previous Slide", "chevron_left", -1);
        dotsRow = bottomBar.AddChild("Dots").Row();
        nextButton = AddPageButton("Next Slide", "chevron_right", 1);
        panels = [container, center, leftBar, bottomBar];
        paging = new(this, () => pagedShare, share => pagedShare = share);
    }

    private static Vector2 ScreenSize => ScalingManager.ScaledScreenSize;

    /// <summary>1 beside the bars; in full screen, what makes the picture fill the screen.</summary>
    public float ContentScale => strip.LocalScale.X;

    /// <summary>Notes are made in full screen, with their tools on the bar.</summary>
    private bool BarStays => IsFullscreen && !ToolBar.Current.IsOffScreen;

    private Edges KeptInFullScreen
    {
        get
        {
            Edges notches = SetCanvasBounds.instance?.GetScaledSafeAreaOffsets() ?? default;
            return BarStays ? ScreenRoom.Taken with { Top = notches.Top } : notches;
        }
    }

    public void UpdateFromRotation(bool isLandscape)
    {
        if (!IsActive) return;
        StopAnimations();
        UpdateContainerBorders();
        UpdateAnimations(isLandscape);
        OnScreenSizeChange();
    }

    /// <summary>A page that is turning arrives, and the panels stand where they were going.</summary>
    public void StopAnimations()
    {
        paging.Finish();
        foreach (var panel in panels) panel.Rest(atEnd: IsFullscreen);
    }

    /// <summary>The container lies between the bars, and in full screen fills the safe area.</summary>
    public void UpdateContainerBorders()
    {
        static Offset Within(Edges borders) => new(borders.Left, borders.Bottom, -borders.Right, -borders.Top);
        laidOutFor = (ScreenSize, ScreenRoom.Taken, BarStays);
        (container.start, container.end) = (Within(ScreenRoom.Taken), Within(KeptInFullScreen));
    }

    /// <summary>Fits panels, slides and labels to the borders and the targets as they are now.</summary>
    public void OnScreenSizeChange()
    {
        if (CurrentView == null) return;
        slideSize = new(GetSlideViewportWidth(), GetSlideViewportHeight());
        fullScreenScale = MathF.Min(GetSlideWidthPercentage(), GetSlideHeightPercentage());
        foreach (var panel in panels) panel.Rest(atEnd: IsFullscreen);
        foreach (var view in views)
        {
            view.Resize(slideSize.X, slideSize.Y);
            view.ResetSlide();
        }
        CurrentView.IsActive = IsFullscreen;
        ReizeAllLabels();
        PlaceSlides();
    }

    /// <summary>The room for a slide beside the text and the dots, also while those are away.</summary>
    public float GetSlideViewportWidth() => SizeWithin(container.start).X - center.start.min.X;

    public float GetSlideViewportHeight() => SizeWithin(container.start).Y - center.start.min.Y;

    /// <summary>The factor by which the picture must grow to be as wide as the full screen.</summary>
    public float GetSlideWidthPercentage() => SizeWithin(container.end).X / CurrentView!.PictureSizeIn(slideSize).X;

    public float GetSlideHeightPercentage() => SizeWithin(container.end).Y / CurrentView!.PictureSizeIn(slideSize).Y;

    /// <summary>By the picture, not by the room for it: a label must keep its size among what is drawn.</summary>
    public void ReizeAllLabels()
    {
        foreach (var view in views) view.ScaleLabels(view.PictureSizeIn(slideSize).Y / ReferenceSize.Y);
    }

    public void RepositionTitleAndCaption()
    {
        title.Text = CurrentSlide!.Title;
        caption.Text = CurrentSlide.Caption == ContentfulContent.Absent ? "" : CurrentSlide.Caption;
        UpdateCaptionScroll();
    }

    public void UpdateCaptionScroll()
    {
        captionScroll.StopMovement();
        captionScroll.Content!.Y = 0;
    }

    protected override void LateStep()
    {
        if (!IsActive) return;

        // The bars give up their room and take it back while the panels are still on their way.
        bool barsHaveMoved = laidOutFor.Taken != ScreenRoom.Taken && !IsFullscreen && !IsAnimating;
        if (laidOutFor.Screen != ScreenSize || barsHaveMoved || (laidOutFor.BarStays != BarStays && !IsAnimating))
            UpdateFromRotation(Screen.IsLandscape);
        PlaceSlides();
    }

    [Template(Path), CanvasPart(Order = CanvasOrder.InfoBox - 20)]
    private static SceneObject Build()
    {
        var root = new SceneObject("Slideshow").AsUi().Stretch();
        return root.Object.Add(new Slideshow(root)).Object;
    }

    private static Vector2 SizeWithin(Offset borders) => ScreenSize - borders.min + borders.max;

    private AnimatedButton AddPageButton(string name, string icon, int direction)
    {
        var button = bottomBar.AddIconButton(icon, () => TurnPage(direction, fromSwipe: false))
            .Sized(1.5f * Metrics.Touch, DotsBarHeight - 6);
        button.Object.Name = name;
        return button;
    }

    private void AddDot(int index) => dots.Add(dotsRow.AddChild($"Slide {index + 1}").Sized(3 * DotSize, DotsBarHeight)
        .OnClick(() => TurnPage(index - targetIndex, fromSwipe: false))
        .AddFill("Dot", "ink_disabled").Sized(DotSize).Rounded(Corners.Full).Passive());

    private void UpdateAnimations(bool landscape)
    {
        var (room, kept) = (SizeWithin(container.start), KeptInFullScreen);
        float pictureHeight = MathF.Min(room.X / CurrentView!.AspectRatio + SlideSpacing, 0.7f * room.Y);
        float left = landscape ? TextPanelWidth : 0, below = landscape ? 0 : room.Y - pictureHeight - DotsBarHeight;
        center.start = new(left, below + DotsBarHeight, 0, 0);
        bottomBar.Rect.AnchorMax = new(1, 0);
        bottomBar.start = new(left, below, 0, below + DotsBarHeight);
        bottomBar.end = new(0, -DotsBarHeight - kept.Bottom, 0, -kept.Bottom);
        leftBar.Rect.AnchorMax = landscape ? new(0, 1) : new(1, 0);
        leftBar.start = new(0, 0, left, below);
        leftBar.end = landscape ? new(-left - kept.Left, 0, -kept.Left, 0) : new(0, -below - kept.Bottom, 0, -kept.Bottom);
    }

    /// <summary>The slide that comes lies beside the one that goes, however many are between them.</summary>
    private void PlaceSlides()
    {
        strip.LocalScale = new(float.Lerp(1, fullScreenScale, center.Share));
        float step = Math.Sign(targetIndex - CurrentIndex) * float.Lerp(slideSize.X, ScreenSize.X / fullScreenScale, center.Share);
        views[targetIndex].Reposition(step * (1 - pagedShare), 0);
        views[CurrentIndex].Reposition(-step * pagedShare, 0);
    }
}
