/*
 * Runs the list downloads against a small service and compares the files they write. Lists pairs a
 * file's path with the call that makes it and the text expected in it; the theories take their
 * paths from there and run the calls with all content present, with an empty service and with one
 * request failing. Fill supplies the content, so it has to run before a download that is to
 * succeed. The common rule is that a download that returns false leaves the files as they were.
 */
using ContentService.Downloads;

namespace Tests.ContentService;

public class ListDownloadTests : ServiceTest
{
    /// <summary>Each download for German, the file that it writes, and that file with ' for ".</summary>
    private static readonly Dictionary<string, (Func<ContentfulDownloader, Task<bool>> Run, string Text)> Lists = new()
    {
        ["quickviews/quickviews_lab_brain_de.txt"] = (tool => tool.DownloadAllQuickviewListsForLocale("de"),
            "{'sys':{'id':'quarrow_quickviews_lab_brain'},'fields':{'id':'quarrow_quickviews_lab_brain','uiText':'ok','quickviews':"
            + "[{'sys':{'id':'view'},'fields':{'id':'view','associatedStructures':[{'sys':{'id':'s'}}]}}]}}"),
        ["quizzes/quizzes_skeletal_de.txt"] = (tool => tool.DownloadAllQuizListsForLocale("de"),
            "{'sys':{'id':'quarrow_quizzes_skeletal'},'fields':{'id':'quarrow_quizzes_skeletal','uiText':'ok','quizzes':[{'sys':{'id':'bare'},'fields':"
            + "{'id':'bare','questions':[]}},{'sys':{'id':'quiz'},'fields':{'id':'quiz','questions':[{'sys':{'id':'q'},'fields':{'id':'q'}}]}}]}}"),
        ["uiText/uiText_de.txt"] = (tool => tool.DownloadUITextListButton(),
            "{'sys':{'id':'veltis_uitext_list'},'fields':{'id':'veltis_uitext_list','uiText':[{'fields':{'id':'ok','text':'Gut so'}}]}}"),
        ["muscle_actions/actions_de.txt"] = (tool => tool.DownloadMuscleActionsButton(),
            "{'sys':{'id':'veltis_muscle_action_list'},'fields':{'id':'veltis_muscle_action_list','muscleActions':"
            + "[{'sys':{'id':'flex'},'fields':{'id':'flex','thumbnail':{'sys':{'id':'i.png'}}}}]}}"),
        ["crossSections/crossSections_de.txt"] = (tool => tool.DownloadCrossSectionsButton(),
            "{'sys':{'id':'quarrow_cross_section_list'},'fields':{'id':'quarrow_cross_section_list','crossSections':"
            + "[{'sys':{'id':'head'},'fields':{'id':'head','slices':[{'sys':{'id':'top'},'fields':{'id':'top'}}]}}]}}"),
        ["animations/animations_de.txt"] = (tool => tool.DownloadAnimationPackListButton(),
            "{'sys':{'id':'quarrow_animation_pack_list'},'fields':{'id':'quarrow_animation_pack_list','packs':"
            + "[{'sys':{'id':'pack'},'fields':{'id':'pack','animations':[{'sys':{'id':'film'},'fields':{'id':'film'}}]}}]}}"),
        ["promotedApps/promotedApps_de.txt"] = (tool => tool.DownloadPromotedAppListButton(),
            "{'fields':{'id':'veltis_ios_promoted_app_list','promotedApps':[{'fields':{'id':'app','image':'i.png'}}]}}"),
        ["onboarding/help_de.txt"] = (tool => tool.DownloadOnboardingButton(),
            "{'fields':{'id':'help','slides':[{'fields':{'id':'slide','icon':{'sys':{'type':'Link','linkType':'Asset','id':'i.png'}},"
            + "'bullets':[{'fields':{'id':'bullet','icon':'i.png'}},{'fields':{'id':'plain'}}]}}],'helpTitle':'ok'}}"),
    };

    /// <summary>
    /// Hands out only the keys, because a test runner can show a string as a case but not a
    /// delegate; the tests look up the rest in Lists.
    /// </summary>
    public static TheoryData<string> Paths => [.. Lists.Keys];

    [Theory]
    [MemberData(nameof(Paths))]
    public async Task AListIsWrittenWithItsMembersInPlace(string path)
    {
        Fill();
        Assert.True(await Lists[path].Run(Downloader));
        // The expected texts use single quotes to stay readable, so none may contain a real
        // apostrophe: Replace would turn it into a double quote.
        Assert.Equal(Lists[path].Text.Replace('\'', '"'), Saved(path));
        Assert.Empty(Complaints);
    }

    [Theory]
    [MemberData(nameof(Paths))]
    public async Task AListThatTheServiceLacksWritesNothing(string path)
    {
        // Fill is left out here, so the service has no entries and the list itself can't be found.
        Assert.False(await Lists[path].Run(Downloader));
        Assert.Empty(Files);
        Assert.NotEmpty(Complaints);
    }

    /// <summary>
    /// The second value is a piece of the address whose request is to fail. The pieces lie behind
    /// the list itself, such as its members, its title, an asset or a nested bullet, so a file may
    /// be written only once these have arrived too.
    /// </summary>
    [Theory]
    [InlineData("quickviews/quickviews_lab_brain_de.txt", "content_type=quickview&")]
    [InlineData("quickviews/quickviews_lab_brain_de.txt", "sys.id=ok")]
    [InlineData("quizzes/quizzes_skeletal_de.txt", "QuizQuestion")]
    [InlineData("uiText/uiText_de.txt", "content_type=uiText&")]
    [InlineData("promotedApps/promotedApps_de.txt", "assets")]
    [InlineData("onboarding/help_de.txt", "sys.id=bullet")]
    [InlineData("onboarding/help_de.txt", "assets")]
    public async Task AFailedRequestLeavesTheGoodFile(string path, string request)
    {
        Fill();
        // Plays the result of an earlier successful run, which the failed one must not overwrite
        // or empty.
        Downloader.Save(path, "good", true);
        FailOn(request);
        Assert.False(await Lists[path].Run(Downloader));
        Assert.Equal("good", Saved(path));
    }

    [Fact]
    public async Task AMissingQuestionEvenOfAnUnlistedQuizEndsTheQuizLists()
    {
        Fill();
        // No list names this quiz, but its missing question still stops the download before a
        // single file is written, including those of the lists that are complete.
        Add("quarrowSelectionQuiz", "unlisted", ("questions", Links("gone")));
        Assert.False(await Downloader.DownloadQuizzesButton());
        Assert.Empty(Files);
    }

    [Fact]
    public async Task TheOnboardingListKeepsItsLinksAndASlideThatIsGoneStaysOne()
    {
        Fill();
        // Replaces the slides of the update slideshow with a link that leads nowhere. Unlike a
        // missing quiz question, this does not fail the download.
        Space.Find("update")!.With("slides", Links("gone"));
        Assert.True(await Downloader.DownloadOnboardingListForLocale("en"));
        Assert.Equal("""[{"sys":{"id":"help"}}]""", SavedFields("onboarding/onboardingList.txt")["slideshows"].ToString());
        // The dead link is written just as it stands, and the one complaint below is its only
        // other trace.
        Assert.Equal(Links("gone").ToString(), SavedFields("onboarding/update_en.txt")["slides"].ToString());
        Assert.Equal(["LinkJSON - Failed: Link JSON is null."], Complaints);
    }

    private void Fill()
    {
        // The title is a link, which the lists write as the bare id ok. Its German text has a
        // no-break space that the uiText file shows as a plain one.
        Json title = Add("uiText", "ok").With("text", "en", "OK").With("text", "de", "Gut\u00A0so").Link, image = Asset("i.png");
        Add("uiTextList", "veltis_uitext_list", ("uiText", Links("ok")));
        Add("quickview", "view", ("associatedStructures", Links("s")));
        // One call downloads the lists of all systems for a locale, so each system needs its list,
        // even though only lab_brain is compared.
        foreach (string system in ContentfulDownloader.QuickviewSystems)
            Add("quickviewList", $"quarrow_quickviews_{system}", ("uiText", title), ("quickviews", Links("view")));
        Add("quarrowSelectionQuizQuestion", "q");
        Add("quarrowSelectionQuiz", "quiz", ("questions", Links("q")));
        // This quiz has no questions field at all and must come out with an empty array, ahead of
        // quiz as in the links below.
        Add("quarrowSelectionQuiz", "bare");
        foreach (string system in ContentfulDownloader.QuizSystems)
            Add("quarrowSelectionQuizList", $"quarrow_quizzes_{system}", ("uiText", title), ("quizzes", Links("bare", "quiz")));
        Add("muscleActionList", "veltis_muscle_action_list",
            ("muscleActions", Links(Add("muscleAction", "flex", ("thumbnail", image)).Id)));
        // Belongs to no list, so it must not turn up in the cross-section file.
        Add("crossSection", "unlisted section");
        Add("crossSection", "head", ("slices", Links(Add("crossSectionSlice", "top").Id)));
        Add("crossSectionList", "quarrow_cross_section_list", ("crossSections", Links("head")));
        Add("animationPack", "pack", ("animations", Links(Add("animation", "film").Id)));
        Add("animationPackList", "quarrow_animation_pack_list", ("packs", Links("pack")));
        Add("promotedAppList", "veltis_ios_promoted_app_list", ("promotedApps", Links(Add("promotedApp", "app", ("image", image)).Id)));
        // The same asset is written in two ways: the slide keeps the full link, while the bullet
        // gets only the id i.png. The bullet named plain has no icon and must come out without
        // that field.
        Add("slide", "slide", ("icon", image), ("bullets", Links(Add("bullet", "bullet", ("icon", image)).Id, Add("bullet", "plain").Id)));
        // The text behind helpTitleLink wins over the stored title, so the file has ok instead of
        // old and no link field.
        Add("slideshow", "help", ("helpTitle", "old"), ("helpTitleLink", title), ("slides", Links("slide")));
        // The update slideshow hangs on a field of its own beside the list and starts without
        // slides.
        Add("onboardingList", "veltis_android_onboarding_list", ("slideshows", Links("help")),
            ("appUpdateSlideshow", Add("slideshow", "update").Link));
    }
}
