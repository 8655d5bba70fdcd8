/*
 * Drives the slideshow viewer as a user would, with clicks, keys and drags, and reads back the
 * slide index, zoom, pan and labels. Most steps go through After, which acts, lets 1.2 seconds
 * pass and returns the current index, so that animations are over before anything is asserted. The
 * later tests walk through the slideshows in each listed language and collect labels that are
 * cramped or overlap, and check the notes that the build leaves beside the pictures.
 */
using Tests.Library;

namespace Tests.Media;

public sealed class SlideshowTests : LibraryTest
{
    private const string Joints = "slides_kinds_of_joint";

    private static readonly Vector2 OnSlide = new(800, 400);

    private static Slideshow Viewer => Slideshow.Required;

    /// <summary>
    /// Looked up anew at each use, and only valid while a slideshow is open: once other content has
    /// taken over, CurrentView is null.
    /// </summary>
    private static IllustrationSlide View => Viewer.CurrentView!;

    [Fact]
    public void ButtonsKeysDotsAndSwipesTurnThePageAndStopAtTheEnds()
    {
        Open();
        // Open starts at slide 0, so there is no page to the left and the index stays.
        Assert.Equal(0, After(() => Press(Key.Left)));
        Assert.Equal(1, After(() => Click("Next Slide")));
        Assert.Equal(2, After(() => Drag(new(-300, 0))));
        // A drag that goes 10 sideways and 200 up or down is no swipe, so the page stays at 2.
        Assert.Equal(2, After(() => Drag(new(10, 200))));
        Assert.Equal(0, After(() => Click("Slide 1")));
        // Five presses from slide 0 would reach 5. The slideshow has four slides, so the last
        // index is 3 and the surplus presses do nothing.
        Assert.Equal(3, After(() => Array.ForEach([Key.Right, Key.Right, Key.Right, Key.Right, Key.Right], Press)));
        Assert.False(Viewer.IsFullscreen);
        Assert.Empty(Complaints);
    }

    [Fact]
    public void ATapFillsTheScreenWhereTwoZoomAndADragPansInsteadOfPaging()
    {
        Open();
        After(() => Click(OnSlide));
        Assert.True(Viewer.IsFullscreen && ToolBar.Current.isInFullScreenMode());

        After(DoubleClick);
        Assert.Equal(IllustrationSlide.MaximumZoom, View.Zoom);
        // Together the drags cover 2000 to the left, enough to meet the limit of the pan. Each
        // must return 0, since the same gesture would turn the page if the slide were not zoomed.
        for (int drag = 0; drag < 4; drag++) Assert.Equal(0, After(() => Drag(new(-500, 0))));
        // The limit is half the screen's width in the units of the content: a width of 1600 at a
        // content scale of 2 would give -400.
        Assert.Equal(-ScalingManager.ScaledScreenSize.X / Viewer.ContentScale / 2, View.Pan.X, 0.5);
        // While the slide is zoomed a single tap does not leave the full screen. The same tap does
        // so below, once the zoom is back at 1.
        After(() => Click(OnSlide));
        Assert.True(Viewer.IsFullscreen);

        After(DoubleClick);
        Assert.Equal((1, Vector2.Zero), (View.Zoom, View.Pan));
        After(() => Click(OnSlide));
        Assert.False(Viewer.IsFullscreen || ToolBar.Current.isInFullScreenMode());
    }

    [Fact]
    public void AnotherLanguageKeepsTheSlide()
    {
        Open(1);
        Assert.Equal(1, After(() => LocalizationManager.Required.ChangeLanguage("de")));
        Assert.Contains("Gelenkknorpel", View.Labels.Select(label => label.Text));
    }

    [Fact]
    public void ASavedSlideOpensAloneInTodaysLanguage()
    {
        Open(1);
        After(() => Library.StartMakeNewView("Joint"));
        // Opens the whole slideshow again at slide 0 and then switches the language, so that
        // neither the slide nor the words found at the end can be left over from the moment of
        // saving.
        Open();
        After(() => LocalizationManager.Required.ChangeLanguage("de"));
        ReadAnew();

        After(() => Assert.True(Assert.IsType<SlideLibraryEntry>(Assert.Single(Own)).Open()));
        Assert.Equal("slide_kinds_of_joint_synovial", Assert.Single(Viewer.CurrentSlideshow!.Slides).Id);
        Assert.NotNull(View.Image.Picture);
        Assert.Contains("Gelenkknorpel", View.Labels.Select(label => label.Text));
        Assert.Empty(Complaints);
    }

    /// <summary>
    /// Nothing at all, JSON that breaks off, and sound JSON whose fields have the wrong type: each
    /// has to give false and not throw.
    /// </summary>
    [Theory, InlineData(""), InlineData("[1"), InlineData("""{"fields":3}""")]
    public void ADamagedSavedSlideDoesNotOpen(string text) => Assert.False(new SlideLibraryEntry { slideJSON = text }.Open());

    [Theory, InlineData(false), InlineData(true)]
    public void OtherContentFindsNothingOfIt(bool fromFullScreen)
    {
        Open();
        if (fromFullScreen) After(Viewer.ToggleFullscreen);
        // Called without After, so the other content is asked for while the page has only begun to
        // turn.
        Viewer.AdvanceSlide(1);
        After(() => guiMenu.Required.OpenQuickview("view_skeleton"));
        Until(() => InputGate.Lets(InputKinds.Model));
        Assert.False(Viewer.IsActive || Controls.EventProcessOverUI);
        Assert.Null(Viewer.CurrentView);
        Assert.Empty(Complaints);
    }

    [Theory, InlineData("en"), InlineData("de"), InlineData("es"), InlineData("fr"), InlineData("it"), InlineData("ja")]
    [InlineData("zh-Hans")]
    public void EveryLabelCanBeReadAndLiesClearOfTheOthers(string language)
    {
        After(() => LocalizationManager.Required.ChangeLanguage(language));
        var faults = new List<string>();
        foreach (var slideshow in IllustrationSlideshowLoader.instance!.GetAllContent())
        {
            Viewer.LoadSlideshow(slideshow);
            foreach (var (index, slide) in slideshow.Slides.Index())
            {
                Viewer.ShowSlide(index);
                Frames();
                // A JPEG is decoded in eighths of its size.
                float zoomed = IllustrationSlide.MaximumZoom * View.Image.Rect.ScreenArea.Size.X;
                // The decoded picture needs nine tenths of the pixels that the largest zoom would
                // show. A picture 800 wide on the screen at a zoom of 2 would need 1440.
                Assert.True(View.Image.Picture?.Width >= 0.9f * zoomed, slide.Id);
                // The file itself is measured in the English run alone, and must be at least twice
                // as wide as the reference size.
                if (language == "en")
                    Assert.True(Resources.LoadPicture(slide.Illustration!.Path)?.Width >= 2 * Slideshow.ReferenceSize.X, slide.Id);
                // Faults are gathered and asserted after the loops, so one failure lists the bad
                // labels of the whole language.
                faults.AddRange(FaultsOf([.. View.Labels]).Select(fault => $"{slide.Id}: {fault}"));
            }
        }
        Assert.True(faults.Count == 0, string.Join('\n', faults));
    }

    /// <summary>The build notes where each lies on its picture, and nothing for what it does not find.</summary>
    [Fact]
    public void EveryStructureThatALabelNamesIsInSight()
    {
        string[] notes = Directory.GetFiles(Path.Combine(Resources.Folder, "Contentful/illustrationSlideshows/views"), "*.spots");
        Assert.NotEmpty(notes);
        // A structure that was not found leaves an empty line: "a\n\nb" splits into "a", "" and
        // "b". A file that is empty or ends in a line break counts as faulty too.
        Assert.Empty(notes.Where(file => File.ReadAllText(file).Split('\n').Contains("")).Select(Path.GetFileName));
    }

    private static IEnumerable<string> FaultsOf(Label[] labels)
    {
        foreach (var (index, label) in labels.Index())
        {
            // Text may shrink to fit its box, but not below 72 percent: a label set at 20 must
            // come out at 14.4 or more.
            if (label.IsCutOff || label.Layout.FontSize < 0.72f * label.FontSize) yield return $"'{label.Text}' has too little room";
            // Looks only at the labels before this one, so each pair is compared once.
            foreach (var other in labels[..index].Where(other => InkOf(other).Overlaps(InkOf(label))))
                yield return $"'{label.Text}' lies on '{other.Text}'";
        }
    }

    /// <summary>The part of a label's box that its words take, on the screen.</summary>
    private static Rect InkOf(Label label)
    {
        Rect box = label.Rect.ScreenArea;
        // The layout is measured in the label's own units, and the ratio of the widths turns it
        // into screen units: words 100 wide in a label of 200 that covers 300 on the screen take
        // 150.
        Vector2 size = new Vector2(label.Layout.Width, label.Layout.Height) * box.Width / label.Rect.Width;
        // The anchor counts from 0 in rows of three. Anchor 5 is column 2 and row 1, which gives
        // (2, 1) / 2 = (1, 0.5): the words touch the right edge and sit halfway up. Subtracting
        // the row from 2 puts row 0 at the largest y.
        Vector2 corner = box.Min + (box.Size - size) * new Vector2((int)label.Anchor % 3, 2 - (int)label.Anchor / 3) / 2;
        return new(corner.X, corner.Y, size.X, size.Y);
    }

    private static void Open(int index = 0) => After(() => Assert.True(Viewer.OpenByID(Joints, index)));

    /// <summary>The index of the slide, once all has come to rest.</summary>
    private static int After(Action action)
    {
        action();
        Seconds(1.2f);
        return Viewer.CurrentIndex;
    }

    private static void DoubleClick()
    {
        // No time passes in After between the two clicks, which is what makes them a double click
        // and not two taps.
        Click(OnSlide);
        Click(OnSlide);
    }

    private static void Drag(Vector2 way)
    {
        PressAndMove(OnSlide, OnSlide + way, steps: 5);
        Release();
    }
}
