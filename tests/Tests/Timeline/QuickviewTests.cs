/*
 * Follows views from loading to display: ViewLoader reads the lists and answers lookups and
 * searches, and guiMenu opens a view on the body. The constructor waits for doneLoading, so each
 * test starts with filled lists. Opening a view goes on over several frames, so the tests let time
 * pass with Until or Seconds before they look at the screen, the sex or the history.
 */
namespace Tests.Timeline;

public class QuickviewTests : TimelineTest
{
    public QuickviewTests() => Until(() => Views.doneLoading);

    private static ViewLoader Views => ViewLoader.Required;
    private static guiMenu Menu => guiMenu.Required;

    [Fact]
    public void AChangeOfLanguageBringsTheSameViewsUnderOtherNames()
    {
        // The keys are copied into an array, so that the comparison after the reload is not made
        // against a live collection. The comparison covers their order too.
        var (before, english) = (Views.viewsByID.Keys.ToArray(), Views.viewsByID["view_kidney_section_close_up"]);
        bool? wasLoaded = null;
        // The listener has to find doneLoading already false during the change; otherwise the wait
        // below could end at once with the old lists. If it were never called, wasLoaded would
        // stay null, which Assert.False rejects as well.
        LocalizationManager.Required.languageChanging.Add(_ => wasLoaded = Views.doneLoading);

        LocalizationManager.Required.ChangeLanguage("de");
        Until(() => Views.doneLoading);

        Assert.False(wasLoaded);
        Assert.Equal(before, Views.viewsByID.Keys);
        var german = Views.GetQuickviewObjectByContentfulEntryID(english.id)!;
        Assert.Contains("Niere", german.name);
        // The reload makes new view objects: the German one has the old position, while the
        // English one is no longer in any list and gives -1.
        Assert.Equal((english.index, -1), (Views.GetViewIndex(german), Views.GetViewIndex(english)));
        Assert.Equal(german.name, LocalizationManager.Required.viewNameHash["microanatomy"][german.id]);
    }

    /// <summary>
    /// One or two digits with a point are skipped, so "12. Heart" counts as a match of the whole
    /// name. Three digits are not skipped, so "123. Heart" only matches somewhere inside. A name
    /// that is just a point must give no hit.
    /// </summary>
    [Theory]
    [InlineData("12. Heart", AppSearchPriority.AssetNameMatching)]
    [InlineData("1. Heart", AppSearchPriority.AssetNameMatching)]
    [InlineData("123. Heart", AppSearchPriority.AssetNameSomewhere)]
    [InlineData("Heart valves", AppSearchPriority.AssetNameBeginning)]
    [InlineData(".", null)]
    public void TheSearchPassesOverALeadingNumber(string name, AppSearchPriority? priority)
    {
        Views.viewList["skeletal"].Add(new(Front, "made_up", name) { category = "qv_skeletal" });

        var hit = Views.Search("HEART").Find(hit => hit.id == "made_up");

        Assert.Equal(priority, hit?.priority);
        Assert.True(hit is null or { type: "view", system: "skeletal" });
    }

    [Fact]
    public void ListsOfEveryFormAreReadAndDamagedOnesAddNothing()
    {
        // One entry carries several conversions: [hyphenbr] becomes a hyphen and a line break, the
        // scene "none" becomes empty, and " a ||b" gives the words a and b without blanks or empty
        // parts. Of the two associated structures, "gone" costs a complaint and is left out, while
        // s_000923 is kept as 000923.
        File.WriteAllText(Path.Combine(Scratch, "lab.txt"), """
            {"fields":{"quickviews":[{"sys":{"id":"e1"},"fields":{"id":"v1","name":"A[hyphenbr]B","system":"lab_activity","scene":"none",
              "associatedWords":" a ||b","associatedStructures":[{"sys":{"id":"gone"}},{"sys":{"id":"s_000923"}}]}}]}}
            """);
        File.WriteAllText(Path.Combine(Scratch, "damaged.txt"), "{\"fields\":");
        File.WriteAllText(Path.Combine(Scratch, "old.txt"), """<views><view id="v2" gender="male">{0||e|~000923}</view></views>""");
        // In this raw literal the backslash and the n are two characters of the file. The loader
        // has to turn them into a real line break, which is what the expected id holds.
        File.WriteAllText(Path.Combine(Scratch, "muscles.txt"), """<a><b id="7" short="x\ny" full="X" size="9.5" type="blood">{}</b></a>""");
        int before = Views.viewsByID.Count;
        Resources.Open(Scratch);

        foreach (string file in (string[])["missing", "damaged", "lab"]) Views.readJSONQuickviews(file, "lab_brain");
        Views.readQuickviews("old", "older");
        Views.readMuscleQuickviews("muscles");

        // Two more means one view from lab and one from old. The missing and the damaged file add
        // nothing, and the muscle views go to iapMuscleViews instead.
        Assert.Equal(before + 2, Views.viewsByID.Count);
        var view = Views.viewList["lab_brain"][^1];
        Assert.Equal(("A-\nB", "", true, "a b", "000923"),
            (view.Title, view.scene, view.labActivity, string.Join(' ', view.associatedWords), view.associatedStructures.Single()));
        Assert.Contains(Complaints, line => line.StartsWith("Something went wrong when assigning associated structure"));
        Assert.True(Views.viewList["older"] is [{ id: "v2", gender: "male", timeline: "{0||e|~000923}", index: 0 }]);
        Assert.True(Views.iapMuscleViews["7"] is { all: null, blood: { id: "x\ny", originalSize: 9.5f } });
    }

    [Theory]
    [InlineData("male", "male")]
    [InlineData("", "female")]
    public void AViewTakesItsSexLeavesTheCloseUpAndStartsTheHistory(string sex, string shown)
    {
        Assert.True(Menu.OpenQuickview("view_kidney_section_close_up"));
        // The close-up scene is not there as soon as the view is opened, so the test waits for it;
        // otherwise there would be nothing to leave.
        Until(() => Menu.currExtraScene == "kidney_section");
        Seconds(0.5f);
        // Halting the history first lets the later check prove that opening a view sets it going
        // again.
        History.HaltHistory(true);

        Menu.DoQuickviewStuff("skeletal", new(Front + "{0||e|~000854}{0||e|~301849}", "femur", "Femur") { gender = sex });
        Seconds(0.5f);

        Assert.Equal(("", shown, "skeletal"), (Menu.currExtraScene, Gender.getGender(), Views.lastQuickviewsSelection));
        Assert.True(Looks.IsVisible(Structure(shown == "male" ? FemurMale : FemurFemale)));
        Assert.False(Looks.IsVisible(Structure(TibiaLeft)) || History.IsHistoryHalted());
        Assert.Empty(Complaints);
    }

    [Fact]
    public void AViewOpenedWhileTheCameraFliesToAStructureKeepsItsOwnHistory()
    {
        var remembered = new List<string>();
        Menu.viewOpened.Add(view => remembered.Add(view.name));
        Menu.DoStructureViewStuff(FemurMale);
        // The wait is short, so that the next view is opened while the camera is still on its way.
        // The sex has already changed by then, because the structure asked for is a male one.
        Seconds(0.3f);
        Assert.Equal("male", Gender.getGender());

        Menu.DoQuickviewStuff("skeletal", new(Front + "{0||e|~001160}", "cage", "Cage"));
        // Two seconds give anything still pending from the first flight time to fire. If it did,
        // viewOpened would be heard for more than the one view.
        Seconds(2);

        Assert.Equal(["Cage"], remembered);
    }

    [Theory]
    [InlineData("view_bony_pelvis", "001000")]
    [InlineData("view_knee_joint", "000967")]
    public void OnANarrowScreenTheSubjectFitsAndIsStillLarge(string id, string subject)
    {
        Screen.Set(390, 844);
        Seconds(1);

        Assert.True(Menu.OpenQuickview(id));
        Seconds(1.5f);

        // On a screen 390 wide this allows 195 to 429 pixels, so the subject may stand out a
        // little at the sides but may not shrink to less than half.
        Assert.InRange(Outline(Structure(subject)).Width, 0.5f * Screen.Width, 1.1f * Screen.Width);
    }

    [Fact]
    public void TheBodyOnTheTableIsWholeOnAnUprightPhoneAndTheNextViewIsNotShrunk()
    {
        Screen.Set(390, 844);
        Seconds(1);
        Menu.OpenQuickview("view_knee_joint");
        Seconds(1.5f);
        // The width is taken before the table view is opened, as the measure for the same view
        // afterwards. A framing left over from the table view would show as a difference of more
        // than one pixel.
        float knee = Outline(Structure("000967")).Width;

        Menu.OpenQuickview("view_cadaver_face_up");
        Seconds(1.5f);
        var body = Outline(Structure("000755"));
        Assert.True(body.Min.X > 0 && body.Max.X < Screen.Width && body.Width > 0.7f * Screen.Width, $"{body}");

        Menu.OpenQuickview("view_knee_joint");
        Seconds(1.5f);
        Assert.Equal(knee, Outline(Structure("000967")).Width, 1f);
    }

    [Fact]
    public void ASavedViewOfTheOtherSexRunsAsItWasSaved()
    {
        Menu.ConvertAndRunCustomView(new("Mine", Front + "{0||e|~000854}", -1, "male", ""));
        Seconds(0.5f);
        // Showing by id writes no step into the history, so going to the current action has to
        // take the tibia away again and leave the view as it was saved.
        Visibility.showObjectByID(TibiaLeft);
        History.GoToCurrentAction();

        Assert.Equal(("male", "Mine"), (Gender.getGender(), Views.quickviewsName));
        Assert.True(Looks.IsVisible(Structure(FemurMale)) && !Looks.IsVisible(Structure(TibiaLeft)));
    }
}
