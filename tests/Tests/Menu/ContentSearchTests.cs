/*
 * Tests the search from the query down to the opened hit. Some tests call AppSearchManager
 * directly and look at its hits, which come grouped by kind of content. Others type into the
 * search screen, Finder, and check which groups and tiles it shows, how the keys move between
 * field and hits, and where the way back leads. Registry stands in for loaded records, where a
 * test needs to know exactly what can be found.
 */
namespace Tests.Menu;

public sealed class ContentSearchTests : MenuTest
{
    /// <summary>
    /// The title ids of the groups on the screen, from top to bottom of the list.
    /// </summary>
    private static string[] Groups => [.. Finder.elements.Select(element => element.container.titleID)];

    /// <summary>
    /// Keeps the order of the hits, which lets a test ask for the best one with [0]. Hits of
    /// another type in the same group are dropped, as their ids are not keys of viewsByID.
    /// </summary>
    private static string[] ViewsFor(string query) =>
    [
        .. AppSearchManager.Instance().PerformSearch(query)[AssetContainerType.Views].Where(hit => hit.type == ViewLoader.AssetType)
            .Select(hit => ViewLoader.Required.viewsByID[hit.id!].name),
    ];

    [Fact]
    public void ViewsAreFoundByNameWordAndStructureInTheCurrentLanguage()
    {
        Start();
        // Neither capitals nor the space at the end may matter.
        Assert.Contains("heart", ViewsFor("HEART ")[0].ToLowerInvariant());
        Assert.Contains("The ventricles, opened", ViewsFor("heart"));
        // The letters of "ear" stand inside "Heart", but not at the start of a word.
        Assert.DoesNotContain("Heart from the front", ViewsFor("ear"));
        // The name of this view does not hold the query, so it has to be found by a structure.
        Assert.Contains("Inside a long bone", ViewsFor("femur"));

        LocalizationManager.Required.ChangeLanguage("de");
        Frames(5);
        Assert.Contains("Herz von vorn", ViewsFor("herz"));
        // Typed without the umlaut, the word still finds "eröffnet".
        Assert.Contains("Die Herzkammern, eröffnet", ViewsFor("eroffnet"));
        // After the switch the English names no longer count.
        Assert.DoesNotContain("Herz von vorn", ViewsFor("from the front"));
        Assert.Empty(ViewsFor("opened"));
    }

    [Fact]
    public void RecordsAreGroupedByCategoryInTheOrderOfTheirRegistries()
    {
        Start();
        // Routed first but with the higher order, so its hits come second. "Xyz lost" has a
        // capital in its category, matches no group and must not turn up anywhere.
        UnitLoader.Route("quiz", new Registry(2, ("Xyz", "physiology"), ("Xyz too", "pathology"), ("Xyz lost", "Physiology")));
        UnitLoader.Route("modelTour", new Registry(1, ("About xyz", "physiology"), ("Other", "physiology")));

        var groups = AppSearchManager.Instance().PerformSearch("XYZ");
        // Physiology takes one hit from each registry, pathology one, and the remaining two groups
        // stay in the result although they are empty.
        Assert.Equal(["About xyz|Xyz", "Xyz too", "", ""],
            groups.Values.Select(hits => string.Join('|', hits.Select(hit => hit.data?.Title))));
    }

    [Fact]
    public void WhatACloseUpRepeatsOfTheBodyIsNoRowOfItsOwn()
    {
        OpenOn();

        var structures = AssetFactory.MakeContentFromList(AppSearchManager.Instance().PerformSearch("temporal bone")[AssetContainerType.Structures]);

        Assert.Equal(["Temporal bone, L", "Temporal bone, R"], structures.Take(2).Select(row => row.Title));
        // The name without a side is the close-up's copy, and only the two sided rows of the body
        // may stand for the bone.
        Assert.DoesNotContain("Temporal bone", structures.Select(row => row.Title));
    }

    [Fact]
    public void WhatHoldsTheLettersOnlyByChanceFollowsWhatIsMeant()
    {
        OpenOn();
        LocalizationManager.Required.ChangeLanguage("es");
        Frames(5);

        var groups = AppSearchManager.Instance().PerformSearch("asma");

        // "Asma" is Spanish for asthma, so pathology has to be the first group that holds
        // anything. The physiology title below does not contain the letters itself, but stays as a
        // later hit.
        Assert.Equal(AssetContainerType.Pathology, groups.First(group => group.Value.Count > 0).Key);
        Assert.Contains("La sangre y sus dos circuitos", groups[AssetContainerType.Physiology].Select(hit => hit.data?.Title));
    }

    [Fact]
    public void TilesThatStayFromOneLetterToTheNextShowWhatFreshOnesWould()
    {
        OpenOn();
        Use("Menu Bar/search");
        static AssetContainerContentElement[] Tiles() =>
            [.. Finder.elements.SelectMany(group => group.contents).Where(tile => tile.IsRunning)];
        // Sorted, so that only texts and places are compared and not the order in which the tiles
        // are held.
        static string[] Shown() => [.. Tiles().Select(tile => $"{tile.title.Text} {tile.Rect.ScreenArea}").Order()];
        Send(new TextEvent("ki"));
        var before = Tiles();
        Send(new TextEvent("dney"));
        string[] typed = Shown();
        // At least one tile must have lived on from "ki" to "kidney". Otherwise the comparison
        // below would set fresh tiles against fresh ones and prove nothing.
        Assert.NotEmpty(Tiles().Intersect(before));

        // Emptying the search first makes the tiles for the whole word start from nothing.
        Finder.ClearSearch();
        Finder.queryField.Text = "kidney";
        Frames(2);
        Assert.Equal(Shown(), typed);
    }

    [Fact]
    public void TheScreenFollowsWhatIsTypedAndKeepsItsQuery()
    {
        OpenOn();
        Use("Menu Bar/search");
        Send(new TextEvent("h"));
        // One letter does not start a search yet, so the offer to browse is still there.
        Assert.True(Shows("Or browse"));
        Send(new TextEvent("eart"));
        Assert.Equal(["structures", "explore"], Groups[^2..]);
        Assert.False(Shows("Or browse"));

        var shown = Finder.elements[0];
        Send(new TextEvent(" "));
        // A space at the end changes nothing in the query, so the very same element has to remain
        // and not an equal one built anew.
        Assert.Same(shown, Finder.elements[0]);

        Escape();
        Assert.Equal(["Search | Cancel search |", "screen | Views Menu"], Hits[^2..]);
        Use("Menu Bar/search");
        // The field was not typed into again, so these groups come from the query that was kept.
        Assert.Equal("explore", Groups[^1]);

        Finder.queryField.Text = "qqqq";
        Assert.True(Groups is [] && Shows("Nothing was found. Try another word, or a shorter one."));
        Use("Search Area/clear", "Menu Selector/favorites");
        Assert.True(Place == "favorites" && Main.IsMainMenuOpen && !Finder.IsOpen());
    }

    /// <summary>Some hits fill a row that scrolls, and has arrows for the mouse.</summary>
    [Theory]
    [InlineData("heart from the front", Key.Down)]
    [InlineData("heart", Key.Down)]
    [InlineData("heart", Key.Tab)]
    [InlineData("heart", Key.Enter)]
    public void TheFirstHitOpensByKeys(string query, Key leave)
    {
        OpenOn();
        Use("Menu Bar/search");
        Send(new TextEvent(query));
        Seconds(0.5f);
        // Noted before a key is pressed, to be compared with the title that is reported on
        // opening.
        string first = Finder.elements[0].container.contents[0].Title;
        Press(leave);
        AskForSearch();
        Assert.True(Finder.queryField.HasFocus);
        // The first press left the field and AskForSearch went back to it. Leaving a second time
        // must lead to the first hit again, which Enter then opens. For the case of Enter itself,
        // one press leaves and the next opens.
        Press(leave);
        Press(Key.Enter);
        Seconds(1);
        Assert.Null(SlidingScreens.Front);
        Assert.Contains(Hits, hit => hit.EndsWith("| " + first));
    }

    [Fact]
    public void ByKeysTheSearchGoesOnFromTheHitThatWasOpenedUntilItIsEdited()
    {
        // Leaves the field downwards and returns the title of the tile that has the ring, or null
        // if none has it.
        static string? GoToHits()
        {
            Press(Key.Down);
            Frames(2);
            return RingedTile;
        }

        OpenOn();
        Use("Menu Bar/search");
        Send(new TextEvent("heart"));
        Seconds(0.5f);
        string? first = GoToHits();
        Press(Key.Right);
        string? opened = RingedTile;
        Assert.True(first != null && opened != null && opened != first);
        Press(Key.Enter);
        Until(() => !Finder.IsOpen());
        Seconds(2);
        Escape();
        AskForSearch();
        Seconds(1);
        // Down now leads to the second tile, the one that was opened, and not to the first.
        Assert.Equal(opened, GoToHits());

        AskForSearch();
        // Even a space counts as an edit here and sends the keys back to the first hit, although
        // the words searched for are the same.
        Finder.queryField.Text = "heart ";
        Assert.Equal(first, GoToHits());
    }

    [Fact]
    public void AStructureFromTheLongListOpensAndTheWayBackLeadsToTheSearch()
    {
        OpenOn();
        Use("Menu Bar/search");
        Send(new TextEvent("tibia"));
        // These keys go to the search before the long list is opened, and must not keep the clicks
        // below from reaching their targets.
        Press(Key.PageDown);
        Press(Key.End);
        Use("show_more_structures", StructureManager.GetStructureName(TibiaLeft)!);
        Seconds(1);
        Assert.Equal(Structure(TibiaLeft), Selecting.LastSelectedObject);
        Assert.Null(SlidingScreens.Front);

        guiMenu.Required.ReturnToLastMenuScreen();
        Seconds(0.8f);
        // The way back has to restore the search with its results, not just the menu.
        Assert.True(Main.IsMainMenuOpen && SlidingScreens.Front == Finder && Groups.Contains("structures"));
    }

    [Fact]
    public void StructuresAreFoundWhateverIsLoaded()
    {
        static List<PemrodAsset> Found(string query) => AppSearchManager.Instance().PerformSearch(query)[AssetContainerType.Structures];

        OpenOn();
        Assert.Contains("nephron", Found("glomerulus")[0].system);
        // With the eye set as the extra scene, a bone of the body must still be found, and as a
        // plain structure.
        guiMenu.Required.currExtraScene = "eye";
        Assert.Equal(StructureContent.Type, Found("femur")[0].type);
    }

    [Theory]
    [InlineData("tuber", typeof(BonyLandmarksContent))]
    [InlineData("glomerulus", typeof(SensesStructureContent))]
    public void TheLongListKeepsEachHitsKindNameAndDefinition(string query, Type kind)
    {
        OpenOn();
        Use("Menu Bar/search");
        Send(new TextEvent(query));
        Seconds(1);
        // Single also asserts that the structures fill exactly one group.
        var found = Finder.elements.OfType<StructureContainerElement>().Single();
        found.ExpandButton();
        Seconds(1);

        var listed = StructureSearchScreen.Required.elements[0].container.contents;
        // Same titles in the same order as in the short row.
        Assert.Equal(found.container.contents.Select(hit => hit.Title), listed.Select(hit => hit.Title));
        // Takes the first row of the expected kind, as a definition could get lost for one kind
        // and not for others.
        Assert.NotEmpty(((StructureContentElement)listed.First(kind.IsInstanceOfType).myElement!).definitionText.Text);
    }

    /// <summary>
    /// A full stop ends a sentence only before a space or a line break, so the one in "2.5" does
    /// not. The Asian full stop needs no space after it.
    /// </summary>
    [Theory]
    [InlineData("One. Two.\nThree.", false, "One.")]
    [InlineData("One.\nTwo. Three.", false, "One.")]
    [InlineData("About 2.5 cm long", false, "About 2.5 cm long")]
    [InlineData("一。二。", true, "一。")]
    public void ATileShowsTheFirstSentenceOfADefinition(string definition, bool asian, string shown) =>
        Assert.Equal(shown, StructureContent.FirstSentence(definition, asian));

    private sealed class Registry(int order, params (string Title, string Category)[] items) : IUnitEntryReader, IContentRegistry
    {
        private readonly ContentfulContent[] records =
            [.. items.Select(item => new ContentfulContent("", "", "", item.Title, item.Category, "", null))];

        /// <summary>
        /// Decides the place of these hits among those of other registries, the lower number first.
        /// </summary>
        public int SearchOrder => order;

        /// <summary>
        /// The records are given to the constructor, so there is nothing to read from an entry.
        /// </summary>
        public PemrodAsset? Read(Json entry) => null;

        public List<PemrodAsset> GetAllContentAsPemrodAssets() => Search("");

        public List<PemrodAsset> Search(string searchValue) =>
            [.. records.Where(record => record.SearchAgainstValue(searchValue)).Select(record => record.PemrodAsset)];
    }
}
