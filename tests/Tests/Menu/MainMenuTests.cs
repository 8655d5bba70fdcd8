/*
 * Drives the whole program through its menu and looks at where it ends: which view is open, which
 * place of the menu is current, what was logged and what is still selected. A test opens the menu
 * with OpenOn, or starts at the body with StartOn where the user's own work matters, then presses
 * named buttons or keys and lets time pass. The waits are part of the tests, as the menu slides
 * and builds its pages over several frames. Hits gathers the log lines and is emptied where only
 * later ones count.
 */
namespace Tests.Menu;

public sealed class MainMenuTests : MenuTest
{
    private static bool ModelIsDrawn => ObjectInspectionCamera.Required.MainCamera.Enabled;

    /// <summary>
    /// Null when the first group is not a thumb grid or has no bucket. With no groups the index
    /// throws, so there has to be one.
    /// </summary>
    private static string? FirstBucket => (Main.elements[0].container as MainThumbGridAssetContainer)?.ContentBucket?.Id;

    [Theory]
    [InlineData("laptop")]
    [InlineData("small phone")]
    public void ATileOpensItsViewAndEscapeLeadsBack(string screen)
    {
        OpenOn(screen);
        int uses = 0;
        guiMenu.Required.contentUsed.Add(() => uses++);
        Assert.False(ModelIsDrawn || InputGate.Lets(InputKinds.Gestures));

        Use("2. Heart from the front");
        Assert.Equal(("Heart from the front", "main", 1), (ViewLoader.Required.quickviewsName, guiMenu.Required.GetLastMenuScreen(), uses));
        Seconds(1);
        Assert.Empty(InputGate.Reasons);
        Assert.True(ModelIsDrawn && !Main.IsOpen());
        // An opened tile leaves the closed menu without groups, so they cannot be read by index
        // from here on.
        Assert.Empty(Main.elements);
        Assert.StartsWith("Views via Menu | System: circulatory, ID: view_", Hits[0]);

        Use("systems");
        // The first Escape closes the menu over the open view, the second leaves the view and
        // brings the menu back.
        Escape();
        Assert.False(Main.IsOpen());
        Escape();
        Assert.True(Shows("2. Heart from the front"));
        Assert.Empty(Complaints);
    }

    [Theory]
    [InlineData("laptop")]
    [InlineData("small phone")]
    public void TheWayToTheBodyKeepsTheUsersWorkAndIsAnotherThanTheWayBackToContent(string screen)
    {
        StartOn(screen);
        Tap(TibiaLeft);
        Use("menu");
        // Only the body was open, so there is no content to resume.
        Assert.False(Shows("resume"));
        Use("menu_to_body");
        Assert.Equal(Structure(TibiaLeft), Selecting.LastSelectedObject);

        guiMenu.Required.OpenQuickview("view_kidney_section_close_up");
        Seconds(1);
        // resume goes back to the view as it was. menu_to_body further down leaves its scene,
        // shows the skeleton and takes resume away.
        Use("menu", "resume");
        Assert.Equal(("kidney_section", false), (guiMenu.Required.currExtraScene, Main.IsOpen()));
        Use("menu");
        Assert.Empty(LayoutWalk.Faults(() => Main.bottomBar));
        Use("menu_to_body");
        Assert.Equal("", guiMenu.Required.currExtraScene);
        Assert.Equal(SystemAndRegionManager.On, SystemAndRegionManager.Required.GetSystemStatus("skeletal", "full_body"));
        Use("menu");
        Assert.False(Shows("resume"));
    }

    [Fact]
    public void ATileDoesNothingWhileTheMenuSlides()
    {
        StartOn();
        Main.AnimateIn();
        // Still within the slide. The click must be dropped, not kept for later, hence the full
        // second after it.
        Seconds(0.45f);
        Click("2. Heart from the front");
        Seconds(1);
        Assert.True(Main.IsMainMenuOpen);
    }

    [Fact]
    public void EachPlaceKeepsItsScrollPositionAndOnlyTheLastChoiceIsBuilt()
    {
        OpenOn();
        Use("Musculoskeletal");
        // The group is unfolded so that the page is long enough to be scrolled by 500.
        if (!Main.elements[0].IsExpanded()) Main.elements[0].ExpandButton();
        Main.Scrolled = 500;
        Frames(2);
        Hits.Clear();

        List<string> built = [];
        Main.menuStateChanged.Add(state => built.Add(state.ID));
        Click("Renal");
        Use("Respiratory", "Respiratory", "Units Button");
        // Renal is overtaken before its page is built, though both choices are logged. Choosing
        // Respiratory again adds neither a page nor a log line.
        Assert.Equal(["respiratory"], built);
        Assert.Equal(("bucket_respiratory_explore", 0), (FirstBucket, MathF.Round(Main.Scrolled)));
        Assert.Equal(["Menu | Subsection | Renal", "Menu | Subsection | Respiratory"], Hits);

        Use("Musculoskeletal", "menu_to_body", "menu");
        Assert.Equal(500, Main.Scrolled, 1f);
    }

    [Theory]
    [InlineData("renal", "renal", "")]
    [InlineData("respiratory_quizzes", "respiratory_quizzes", "screen | Quizzes Menu")]
    [InlineData("assets", "modelTour", "screen | Assets Menu")]
    [InlineData("notecards", "notecards", "screen | Notecards Menu")]
    [InlineData("nervous", "cardiovascular", "")]
    public void TheMenuOpensAtAnyStateOfItsTree(string asked, string reached, string reported)
    {
        OpenOn();
        Main.OpenToMenuState(asked, animate: true);
        Seconds(0.6f);
        // Joined without a separator, the log must be exactly the one expected line, or empty.
        // Asking for a branch ends at a place below it: assets leads to modelTour.
        Assert.Equal((reached, reported), (Place, string.Concat(Hits)));
        // Two truths are compared: the explore bucket comes first for renal and for no other case.
        // The count is asked first, as a page may have no groups.
        Assert.Equal(reached == "renal", Main.elements.Count > 0 && FirstBucket == "bucket_renal_explore");
    }

    [Fact]
    public void AfterAClickOnATabTheWheelScrollsItsPage()
    {
        OpenOn();
        foreach (string tab in (string[])["Musculoskeletal", "Units Button"])
        {
            Use(tab);
            string before = Place;
            Main.Scrolled = 0;
            // The pointer rests on the tab, not on the page, yet one notch must move the page by
            // 150 and leave the tab alone.
            Send(new MouseMoveEvent(UiFinder.Find(tab)!.Value.Center), new WheelEvent(new(0, -1)));
            Seconds(0.6f);
            Assert.Equal((before, 150), (Place, Main.Scrolled));
        }
    }

    [Fact]
    public void KeysReachTabsStripAndTiles()
    {
        OpenOn();
        Use("Respiratory");
        var group = ShowGroups(100)[0];
        foreach (var key in (Key[])[Key.Down, Key.Right, Key.Down, Key.Down, Key.Down, Key.Down, Key.Up, Key.Right, Key.Right, Key.Left, Key.Enter]) Press(key);
        // Seven tiles make a row. If the first Down lands on tile 0, four more less one Up give
        // row 3, and three Rights less one Left give column 2: 3 * 7 + 2 = 23.
        Assert.Equal(2 + 3 * 7, group.contents.FindIndex(content => ((MadeUpTile)content).Clicks == 1));

        foreach (var key in (Key[])[Key.Home, Key.Down, Key.Up, Key.Enter]) Press(key);
        Assert.Equal("cardiovascular", Place);
    }

    [Theory]
    [InlineData("modelTour")]
    [InlineData("illustrationSlideshow")]
    [InlineData("crossSection")]
    [InlineData("respiratory")]
    [InlineData("respiratory_quizzes")]
    public void ByKeysTheWayBackLeadsToTheTileThatWasOpened(string page)
    {
        OpenOn();
        Main.OpenToMenuState(page, animate: true);
        Seconds(0.6f);
        // What lies above the tiles differs from page to page, so Down is pressed until a tile has
        // the ring, at most five times.
        for (int i = 0; i < 5 && RingedTile == null; i++) Press(Key.Down);
        Press(Key.Right);
        Press(Key.Right);
        string? opened = RingedTile;
        Assert.NotNull(opened);
        Press(Key.Enter);
        Until(() => !Main.IsOpen());
        Seconds(2);
        // Content may take more than one step to leave, so up to three Escapes are allowed.
        for (int i = 0; i < 3 && !Main.IsMainMenuOpen; i++) Escape();
        Seconds(1);
        Assert.Equal(opened, RingedTile);
        // A step aside and back shows that the keys go on from this tile, not just that the ring
        // is drawn there.
        Press(Key.Left);
        Press(Key.Right);
        Assert.Equal(opened, RingedTile);
    }

    [Fact]
    public void AfterAFilmTheMenuStaysAndItsButtonLeadsBackToTheFilm()
    {
        OpenOn();
        int reloads = 0;
        Main.reloadLastAnimation.Add(() => reloads++);
        // The action plays no film but sets the flag that makes resume ask for a replay. OverMenu
        // keeps the menu open meanwhile.
        ContentLauncher.Required.Open(new(() => Main.LastAssetIsAnimation = true) { OverMenu = true });
        Seconds(0.6f);
        Assert.True(Main.IsMainMenuOpen);
        Use("resume");
        Assert.Equal((1, true), (reloads, Main.IsMainMenuOpen));

        Use("2. Heart from the front");
        Assert.False(Main.LastAssetIsAnimation);
    }

    [Fact]
    public void AFilmLeavesTheBodyAsTheUserHadIt()
    {
        StartOn();
        Tap(TibiaLeft);
        Use("menu");
        // Going to the body must not replay anything, so the listener itself fails the test.
        Main.reloadLastAnimation.Add(() => Assert.Fail("The film was played again."));
        ContentLauncher.Required.Open(new(() => Main.LastAssetIsAnimation = true) { OverMenu = true });
        Use("menu_to_body");
        Assert.Equal((false, Structure(TibiaLeft)), (Main.IsOpen(), Selecting.LastSelectedObject));
    }

    [Fact]
    public void ClosingTheMenuReportsTheScreenOfWhatIsOpenNowOnce()
    {
        StartOn();
        Bar.SetExitMode("tour");
        guiMenu.Required.OpenQuickview("view_eye_cut_open");
        Seconds(1);
        Use("menu");
        Hits.Clear();
        Use("resume");
        Assert.Equal(["screen | Microanatomy View", "Main screen controls | Menu |"], Hits);
    }

    [Theory]
    [InlineData("laptop")]
    [InlineData("small phone")]
    public void EveryPageReadsWell(string screen)
    {
        OpenOn(screen);
        // Select is lazy: a page opens only when its component is asked for, so it has to be
        // examined before the next one is taken.
        Assert.Empty(LayoutWalk.FaultsOfEach(() =>
            ((string[])["cardiovascular", "crossSection", "tours", "favorites", "notecards"]).Select(id =>
        {
            Main.OpenToMenuState(id, animate: true);
            Seconds(0.55f);
            return (UiComponent)Main.Object.Parent!.AsUi();
        })));
    }

    [Fact]
    public void AnOpenMenuAllocatesNothingWhileNothingHappens()
    {
        OpenOn();
        // Lets the opening come to rest, so that its own allocations are not counted.
        Seconds(0.5f);
        AllocatesNothing(() => Frames(30));
    }
}
