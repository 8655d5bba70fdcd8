/*
 * Checks the row of related content: where its entries lead, when it closes, and how it follows
 * language and quiz. Tests select a structure with Describe and read the row's titles, or press an
 * entry and then ask the view loader and the menu what is open. Close-ups live in an extra scene,
 * so a piece of one is found by looking for a leaf under that scene's root.
 */
namespace Tests.Infobox;

public class RelatedContentTests : InfoBoxTest
{
    private static RelatedContentControl Row => RelatedContentControl.Required;

    private static string[] Titles => [.. Row.Items.Select(item => item.Title)];

    [Fact]
    public void TwoPressesLeadFromABoneIntoItsCloseUpAndTwoLeadBack()
    {
        var hits = new List<string>();
        Describe(FemurFemale);
        AnalyticsClient.Logged.Add(Row, hit => hits.Add(hit.ToString()));
        string title = Titles[0];

        Use("Related content");
        Use(title);
        Settle();

        Assert.Equal(title, ViewLoader.Required.quickviewsName);
        Assert.Equal("Content Box | Related Content Usage | RC: Related quickviews", hits[0]);
        Assert.True(guiMenu.Required.OpenQuickview("view_bone_close_up"));
        Settle();
        Describe(UtilityFunctions.getID(Leaves.First(leaf => leaf.IsWithin(ExtraScenes.Required.Root!))));
        // The view that is already open is not offered again.
        Assert.DoesNotContain(ViewLoader.Required.quickviewsName, Titles);

        Use("Related content");
        // Picks the body view that stands highest in the row. IndexOf gives -1 for a view that is
        // not listed, and as uint that becomes 4294967295, which sorts it last.
        Use(ViewLoader.Required.viewsByID.Values.Where(view => view.scene == "").Select(view => view.Title)
            .OrderBy(name => (uint)Titles.IndexOf(name)).First());
        Settle();
        Assert.Equal("", guiMenu.Required.currExtraScene);
        Assert.Empty(Complaints);
    }

    [Theory]
    [InlineData("a saved view")]
    [InlineData("the search")]
    public void ACloseUpLeadsBackToTheBodyWhicheverWayOneCameIntoIt(string way)
    {
        Assert.True(guiMenu.Required.OpenQuickview("view_bone_close_up"));
        Settle();
        string piece = UtilityFunctions.getID(Leaves.First(leaf => leaf.IsWithin(ExtraScenes.Required.Root!)));
        Describe(piece);
        // Titles and timeline are kept while the close-up is open, because the next step leaves it
        // for a view of the body.
        string[] before = Titles;
        string timeline = HistoryManager.Required.GetCurrentTimeline();
        Assert.True(guiMenu.Required.OpenQuickview("view_cadaver_face_up"));
        Settle();

        if (way == "the search") AssetFactory.GetContent(StructureContent.Type, "bone", piece)!.OnClick();
        else new ViewLibraryEntry("Mine", timeline, "female", "bone").Open();
        Settle();
        Describe(piece);

        Assert.Equal("bone", guiMenu.Required.currExtraScene);
        // The first argument is the larger set: each earlier title must be offered again, and
        // further ones are allowed.
        Assert.Subset(Titles.ToHashSet(), before.ToHashSet());
    }

    [Fact]
    public void ItClosesWithEachSelectionFollowsTheLanguageAndGivesNothingAwayInAQuiz()
    {
        Describe(FemurFemale);
        Use("Related content");
        Assert.True(Row.IsOn() && Card.TargetHeight <= Card.MaxHeight);

        Describe(TibiaLeft);
        Assert.False(Row.IsOn());
        Assert.Contains("Inside a long bone", Titles);
        int count = Titles.Length;

        Speak("de");
        Assert.DoesNotContain("Inside a long bone", Titles);
        // The titles are translated, but the number of entries stays the same.
        Assert.Equal(count, Titles.Length);

        Enter(new() { BoxTraits = InfoBoxTraits.HidesNames });
        Assert.Equal(0, RelatedContentButton.Required.GetDesiredHeight());
    }

    [Fact]
    public void TheOptionsOfSelectOthersCountOnlyWhileTheirTabIsShown()
    {
        // The toggle is on in both rounds. With the tab hidden it is ignored and the right tibia
        // gets selected; with the tab shown it counts and the right tibia is left out.
        foreach (bool isShown in (bool[])[false, true])
        {
            Describe(TibiaLeft);
            OptionsDropdownControl.Required.sameRegionToggle.TurnOn(force: true);
            if (isShown) OptionsDropdownTab.Required.Data.Show();

            Foot.SelectOthersButton();

            Assert.Equal(!isShown, Selecting.isSelected(Structure(TibiaRight)));
        }
    }
}
