/*
 * Drives the library's tabs in the main menu as a user would, with clicks, keys and typed names.
 * Most tests add entries, open a tab with Show, tap controls by their visible text or name, and
 * then look at the tiles, the open windows or the library itself. The private helpers let time
 * pass after each step, because windows and tiles need it before the next step can find them.
 * Where the result must have reached the disk, a test calls ReadAnew or starts the program again
 * before its last checks.
 */
namespace Tests.Library;

public sealed class LibraryTabTests : LibraryTest
{
    private static MainMenuScreen Menu => MainMenuScreen.Required;

    /// <summary>
    /// Titles begin with their number, so ordinal sorting gives the order on screen as long as
    /// there are fewer than ten tiles.
    /// </summary>
    private static string[] Tiles =>
        [.. Menu.elements.SelectMany(element => element.contents).Select(tile => tile.title.Text).Order(StringComparer.Ordinal)];

    [Fact]
    public void TilesAreSortedRenamedAndDeletedAndTheTabStaysInEditMode()
    {
        // The markup in "<b>A" must show as plain text. By name it comes first, since "<" sorts
        // before letters.
        foreach (string name in (string[])["C", "<b>A", "B"]) AddView(name);
        Show("favorites");
        Assert.Equal(["1. C", "2. <b>A", "3. B"], Tiles);
        Tap("Date");
        Assert.Equal(["1. <b>A", "2. B", "3. C"], Tiles);

        Tap("Edit");
        // While editing, a tap on a tile must not open its view, which would close the menu.
        Tap("2. B");
        Assert.True(Menu.IsMainMenuOpen);
        // "C" is already taken, so the rename is refused with a message that has to be closed
        // before the next attempt.
        Rename(0, "C");
        Tap("OK");
        // The 39 letters and the emoji make 41 UTF-16 units. The name is cut to 39, so the emoji
        // goes as a whole and no half of its pair stays behind.
        Rename(0, new string('D', 39) + "😀");
        Assert.Equal(["1. B", "2. C", "3. " + new string('D', 39)], Tiles);

        Tile(1).DeleteButton();
        Seconds(1);
        Tap("Yes");
        Assert.Equal(2, Tiles.Length);
        Assert.NotNull(UiFinder.Find("trash"));
        ReadAnew();
        Assert.Equal(["B", new string('D', 39)], Names);
    }

    [Fact]
    public void ByKeysOneIsDeletedAfterTheOther()
    {
        foreach (string name in (string[])["A", "B", "C"]) AddView(name);
        Show("favorites");
        Tap("Edit");
        TabTo("pencil");
        Press(Key.Tab);
        foreach (string left in (string[])["B C", "C", ""])
        {
            // After each deletion the focus must be on a trash button again, or the next Enter
            // would press something else.
            Assert.Equal("trash", World.Find("Focus Ring")?.Parent?.Name);
            // The first Enter presses the trash button, the second confirms the question.
            foreach (var key in (Key[])[Key.Enter, Key.Enter])
            {
                Press(key);
                Seconds(1);
            }
            Assert.Equal(left, string.Join(' ', Names));
        }
        Assert.NotNull(World.Find("Focus Ring"));
    }

    [Fact]
    public void ALibraryThatCannotBeReadIsNotCalledEmpty()
    {
        // A plain file in the folder's place makes reading fail on any system, without touching
        // access rights.
        Directory.Delete(LibraryFolder.Root, recursive: true);
        File.WriteAllText(LibraryFolder.Root, "in the way");
        Library.LoadLibrary();
        Seconds(1);
        Tap("OK");
        Show("favorites");

        Assert.Contains(UiFinder.VisibleTexts(), text => text.StartsWith("Veltis may not open the folder"));
        Assert.DoesNotContain("Nothing here yet.", UiFinder.VisibleTexts());
    }

    [Fact]
    public void ViewsBecomeATourInTheOrderInWhichTheyWerePicked()
    {
        AddView("Bones");
        AddView("Left out");
        AddView("Shin", "{0|0|c|0|0|0|0|0|60}{0||e|~000923}{0||s|~000923}", "female");
        var eye = ViewLoader.Required.viewsByID["view_eye_cut_open"];
        AddView("Eye", eye.timeline, "male", eye.scene);
        Show("tours");
        Tap("Create Tour");
        Tap("3. Shin");
        // One picked view does not make a tour, so no window may open yet.
        Tap("Save Tour");
        Assert.False(PopupManager.Required.HasActiveWindow());
        // "2. Left out" is tapped twice, which picks it and drops it again. With Shin picked
        // before, the order left is Shin, Eye, Bones.
        foreach (string tile in (string[])["2. Left out", "4. Eye", "1. Bones", "2. Left out", "Save Tour", "Save"]) Tap(tile);
        Assert.Equal(MainMenuTab.Tours, Menu.GetCurrentTab());

        ReadAnew();
        Seconds(1);
        Tap(Tiles.Single(title => title.EndsWith("New Tour")));
        var player = ModelTourManager.Required;
        // Each stop differs from the one before in sex, scene or selection, so anything carried
        // over from the previous stop would show.
        foreach (var expected in new[] { ("Shin", "female", "", 1), ("Eye", "male", "eye", 0), ("Bones", "male", "", 0) })
        {
            Seconds(1.5f);
            int selected = Ids(Selecting.SelectedObjects).Count(id => id == TibiaLeft);
            Assert.Equal(expected, (player.CurrentTitle, Gender.getGender(), guiMenu.Required.currExtraScene, selected));
            Click("Next Step");
        }
    }

    [Fact]
    public void ASampleTourFollowsTheLanguageCannotBeRenamedAndStaysDeleted()
    {
        AddView("Mine");
        Show("tours");
        Assert.Equal(3, Tiles.Length);
        // The ID is kept to show at the end that deleting a sample takes away its entry but not
        // the tour, which can still be opened.
        string english = Tiles[0], id = ((ModelTourLibraryEntry)Library.entryList[0]).CreateModelTour()!.Id;
        LocalizationManager.Required.ChangeLanguage("de");
        Seconds(1);
        Assert.NotEqual(english, Tiles[0]);
        Assert.NotNull(Tile(0).image.Picture);
        Tap("edit");
        Assert.Null(UiFinder.Find("pencil"));
        Tile(0).DeleteButton();
        Seconds(1);
        Tap("yes");

        // Starts the program anew on the same disk: the deleted sample must not return, and the
        // user's own view must still have number 0.
        World.Reset();
        Start();
        Assert.Equal((2, 0), (Library.GetTourAssets().Count, Assert.Single(Own).creationOrder));
        Assert.True(ModelTourManager.Required.OpenTour(id));
    }

    [Theory]
    [InlineData("Notecards")]
    [InlineData("menu_to_body")]
    public void NoWayOutOfMakingATourLeavesItsChoiceOrItsBackStepBehind(string wayOut)
    {
        var view = AddView("A");
        AddView("B");
        Show("tours");
        foreach (string control in (string[])["Create Tour", "1. A", wayOut]) Tap(control);
        // An index of -1 means that the view is no longer picked.
        Assert.Equal(-1, Menu.TourIndexOf(view));
        var tab = Menu.GetCurrentTab();
        // A back step left over from making the tour would catch this Escape and lead to another
        // tab.
        Press(Key.Escape);
        Seconds(1);
        Assert.Equal((tab, true), (Menu.GetCurrentTab(), Menu.IsMainMenuOpen));
    }

    [Fact]
    public void EscapeFirstEndsTheEditing()
    {
        AddView("A");
        Show("favorites");
        Tap("edit");
        Press(Key.Escape);
        Seconds(1);
        // Escape ends the editing and is used up by that, so the menu stays open.
        Assert.Equal((false, true, false), (Menu.IsEditingFavorites(), Menu.IsMainMenuOpen, PopupManager.Required.HasActiveWindow()));
        Tap("edit");
        Tap("menu_to_body");
        Assert.False(Menu.IsEditingFavorites());
    }

    [Fact]
    public void WhatCannotBeShownSaysSoAndLeavesTheMenuOpen()
    {
        // Five entries that load but cannot be shown: a script cut short, a notecard without its
        // picture, a tour with empty JSON, a stop with broken JSON, and a tour without steps.
        AddView("Cut", SkeletonScript[..^3]);
        File.Delete(AddNotecard("Blank").GetTargetImgPath());
        Put("a.modelTour", "<a><name>Empty</name><modelTourJSON>{}</modelTourJSON></a>");
        Put("b.modelTourStop", "<a><name>Odd</name><modelTourStopJSON>[1</modelTourStopJSON></a>");
        Put("c.tour", "<a><name>None</name></a>");
        Library.LoadLibrary();
        foreach (var entry in Own)
        {
            // The shelf's name in lower case is also the ID of its tab.
            Show(entry.Shelf.ToString().ToLowerInvariant());
            Tap(Tiles.Single(title => title.EndsWith(entry.name)));
            Assert.NotNull(UiFinder.Find("This item cannot be opened"));
            Tap("OK");
            Assert.True(Menu.IsMainMenuOpen);
        }
    }

    [Fact]
    public void ATourOfPlainViewsOpensFromItsTileAndGoesRoundPastADamagedStep()
    {
        // The second of three steps is damaged. Its "{0|" is passed in as a string because a bare
        // brace would open an interpolation.
        Put("old.tour", $"""
            <TourLibraryEntry><name>Old</name><sample>2</sample><creationOrder>0</creationOrder>
            <timelineList><string>{SkeletonScript}</string><string>{"{0|"}</string><string>{SkeletonScript}</string></timelineList>
            <genderList><string>male</string><string>male</string><string>female</string></genderList></TourLibraryEntry>
            """);
        Library.LoadLibrary();
        Show("tours");
        Tap(Tiles.Single(title => title.EndsWith("Old")));
        // Next goes from step 1 to 3 past the damaged one, then round to 1, and Previous goes from
        // there back to 3.
        foreach (var (button, counter, sex) in new[] { ("Next", "3/3", "female"), ("Next", "1/3", "male"), ("Previous", "3/3", "female") })
        {
            Tap(button + " Step");
            Assert.Equal((counter, sex), (ToursControl.Required.text.Text, Gender.getGender()));
        }
        Assert.NotNull(UiFinder.Find("Old"));
        guiMenu.Required.OpenQuickview("view_skeleton");
        Assert.False(ToursManager.IsInTour());
    }

    [Fact]
    public void TheNamingScreensSaveRenameAndMakeATour()
    {
        static T Screen<T>(string path) where T : Component =>
            Templates.Instantiate(path, UniversalAppMaster.Required.GetCanvasObject())!.Get<T>()!;
        static void Answer(LibraryCreationUIScreen screen, string name, string button)
        {
            // The rename screen has already been opened with its content and must not be opened a
            // second time.
            if (!screen.IsOpen()) screen.Open();
            Seconds(1);
            screen.inputField.Text = name;
            Tap(button);
            Assert.False(screen.IsOpen());
        }

        var view = Screen<FavoriteCreationUIScreen>(FavoriteCreationUIScreen.Path);
        // Blanks around a name are trimmed, and an empty name gives way to the default of its
        // kind, such as "Saved View" or "New Tour". Cancel stores nothing.
        Answer(view, " A ", "Save");
        Answer(view, "Not this", "Cancel");
        Answer(view, "", "Save");
        Answer(Screen<NotecardCreationUIScreen>(NotecardCreationUIScreen.Path), "", "Save");
        Assert.Equal(["A", "Saved View", "Notecard"], Names);

        Show("favorites");
        var rename = Screen<RenameFavoriteUIScreen>(RenameFavoriteUIScreen.Path);
        rename.OpenWithContent((LibraryContent)Tile(1).content!);
        Answer(rename, "B", "Save");
        Show("tours");
        foreach (string control in (string[])["Create Tour", "2. B", "1. A"]) Tap(control);
        Answer(Screen<TourCreationUIScreen>(TourCreationUIScreen.Path), " ", "Save");
        ReadAnew();
        Assert.Equal(["A", "B", "Notecard", "New Tour"], Names);
    }

    [Fact]
    public void TheCreateTourTileAsksForAName()
    {
        AddView("A");
        AddView("B");
        Show("favorites");
        // Fills the menu with this one container, so the tile is tested apart from any tab.
        Menu.SetWithContents([new TourStarter()]);
        Seconds(1);
        Assert.NotNull(Menu.elements.Single().contents.Single().image.Picture);
        Tap(Assert.Single(Tiles));
        Seconds(1);
        Assert.NotNull(UiFinder.Find("Save"));
    }

    private sealed class TourStarter() : ThumbGridAssetContainer([new CreateTourContent()], "")
    {
        public override AssetContainerContentElement NewTile() => new CreateTourContentElement();
    }

    private static void Show(string tab)
    {
        Menu.SwitchToMenuBasedOnID(tab);
        Seconds(1);
    }

    /// <summary>
    /// Hides the inherited Tap: here it clicks a control by name and waits for what follows.
    /// </summary>
    private static new void Tap(string control)
    {
        Click(control);
        Seconds(1);
    }

    /// <summary>
    /// Counts from 0 within the first element, so Tile(1) is the tile whose title begins with "2.".
    /// </summary>
    private static LibraryContentElement Tile(int place) => (LibraryContentElement)Menu.elements[0].container.contents[place].myElement!;

    private static void Rename(int place, string name)
    {
        Tile(place).RenameButton();
        Seconds(1);
        PopupManager.Required.Object.GetAllInChildren<InputField>().Single().Text = name;
        Tap("Save");
        Seconds(1);
    }
}
