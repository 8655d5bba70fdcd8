/*
 * Checks saving from the user's side, and how a screenshot becomes a thumbnail. The first tests
 * set up a state, save it, change the program to something else, load the library anew and open
 * the entry, so a match can only come from what was stored. Two more deal with a disk that refuses
 * or is full. The rest paint single pixels on an empty picture and look for them in the thumbnail,
 * which shows where it was cut.
 */
namespace Tests.Library;

public sealed class SavingTests : LibraryTest
{
    [Fact]
    public void TheButtonSavesUnderTheNextFreeNameAndTheViewOpensAsItWas()
    {
        AddView("Saved View");
        guiMenu.Required.genderButton();
        Visibility.hideObjectByID(FibulaLeft);
        Tap(TibiaLeft);
        Seconds(1);
        string shown = TimelineLinkFunctions.GenerateTimeline(), sex = Gender.getGender();
        SaveWithTheButton();
        Assert.Equal(["Saved View", "Saved View 1"], Names);
        Assert.NotNull(UiFinder.Find("Saved View 1 saved"));

        // Changes the sex back and opens another scene, so that opening the saved view has
        // something to undo.
        guiMenu.Required.genderButton();
        guiMenu.Required.DoSensesStructureViewStuff(Skeleton, "eye");
        Seconds(1);
        ReadAnew();
        Own[1].Open();
        Seconds(2);
        Assert.Equal((shown, sex, ""), (TimelineLinkFunctions.GenerateTimeline(), Gender.getGender(), guiMenu.Required.currExtraScene));
    }

    [Fact]
    public void APictureThatTheSearchSlidAsideIsSavedSoAndNoOtherViewInheritsThat()
    {
        // On an upright screen the search shifts the camera's lens, and that shift is stored with
        // the view.
        Screen.Set(390, 844);
        Seconds(1);
        var camera = ObjectInspectionCamera.Required.MainCamera;
        AnatomySearchElement.GoToFunctionality(TibiaLeft, "", "");
        Seconds(1.5f);
        var slid = camera.LensShift;
        Library.StartMakeNewView("Tibia");
        Seconds(1);

        guiMenu.Required.OpenQuickview("view_cadaver_back");
        Seconds(2);
        // The view opened next must return to the resting shift, or the slid picture would have
        // been passed on.
        Assert.Equal(InfoBoxPositioner.Required.RestingShift, camera.LensShift);
        Assert.NotEqual(slid, camera.LensShift);

        ReadAnew();
        Own[0].Open();
        Seconds(2);
        Assert.Equal(slid, camera.LensShift);
    }

    [Fact]
    public void AStopKeepsTheUsersViewAndHeartAndTakesTheTextsOfTheLanguage()
    {
        var tours = ModelTourManager.Required;
        tours.OpenTour("tour_heartbeat", 1);
        Seconds(2);
        var heart = BeatingHeartController.Required;
        // The pulse and the camera are the user's own changes to the stop and must come back; the
        // texts must follow the language.
        heart.UpdateCurrentBPM(88, animate: false, showHeartIcon: false);
        ObjectInspectionCamera.Required.UpdateCamera(ObjectInspectionCamera.Required.Pose with { X = 33 });
        var (shipped, english) = (tours.CurrentTourStop!, tours.CurrentStoryText);
        SaveWithTheButton();
        guiMenu.Required.OpenQuickview("view_skeleton");
        LocalizationManager.Required.ChangeLanguage("de");
        ReadAnew();

        Assert.True(Assert.IsType<ModelTourStopLibraryEntry>(Assert.Single(Own)).Open());
        Seconds(2);
        Assert.Equal((1, 88, 33), (tours.TotalTourStops, heart.BPM, ObjectInspectionCamera.Required.Pose.X));
        // The story text is read from the shipped stop after the change of language, so both sides
        // should now be German.
        Assert.Equal((shipped.StoryText, shipped.AssociatedTour), (tours.CurrentStoryText, tours.CurrentTourStop!.AssociatedTour));
        Assert.NotEqual(english, tours.CurrentStoryText);
    }

    [Fact]
    public void ADiskThatRefusesIsToldAndLeavesTheProgramUsableAndTheNotesUnsaved()
    {
        // A file in the folder's place makes each write below it fail.
        Directory.Delete(LibraryFolder.Root, recursive: true);
        File.WriteAllText(LibraryFolder.Root, "in the way");
        List<string> heard = [];
        Library.StartMakeNewNotecard("", "", () => heard.Add("saved"), () => heard.Add("failed"));
        Seconds(1);
        Assert.NotNull(UiFinder.Find("Not saved"));
        Assert.NotNull(UiFinder.Find("Veltis cannot write to the folder “ViewsAndNotecards”."));
        Click("OK");
        Seconds(1);

        // Only the failure callback may run, since the caller keeps its notes on the strength of
        // it. What saving had locked or faded must be back as well.
        Assert.Equal(["failed"], heard);
        Assert.Empty(Own);
        Assert.Empty(InputGate.Reasons);
        Assert.False(Library.IsSaving);
        Assert.Equal(1, ToolBar.Current.Get<FadeGroup>()!.Alpha);
    }

    [Fact]
    public void AFullDiskIsCalledFull()
    {
        if (!OperatingSystem.IsLinux()) return;
        // On Linux, writing to this device fails as on a disk without free space.
        var fault = Assert.Throws<IOException>(() => File.WriteAllText("/dev/full", "a view"));
        Assert.Equal("There is not enough free space.", DiskTrouble.Reason(fault, LibraryFolder.Root));
    }

    [Theory]
    [InlineData(2048, 1536, 166, 0)]
    [InlineData(1536, 2048, 0, 337)]
    [InlineData(1000, 900, 0, 3)]
    public void AThumbnailIsCutFromTheMiddleAndNeverBeyondTheEdge(int width, int height, int left, int top)
    {
        var screen = new Picture(width, height);
        // The first pixel is the mean of four, two of them white, which gives 0.5. A cut one
        // column or row off would meet only one white pixel and give 0.25.
        screen[left, top] = screen[left + 1, top + 1] = new(1, 1, 1);
        var thumbnail = Thumbnails.CutFrom(screen);
        Assert.Equal((380, 340, 1f), (thumbnail.Width, thumbnail.Height, thumbnail[379, 339].A));
        Assert.Equal(0.5f, thumbnail[0, 0].R, 0.01f);
    }

    [Fact]
    public void AThumbnailGoesAsideForANoteAtTheEdge()
    {
        var screen = new Picture(2048, 1536);
        screen[0, 0] = screen[1, 1] = new(1, 1, 1);
        // The middle cut would start at column 166 and lose part of the note, so it moves to
        // column 0, where the white pixels are.
        Assert.Equal(0.5f, Thumbnails.CutFrom(screen, kept: new(0, 1200, 300, 336))[0, 0].R, 0.01f);
    }

    [Fact]
    public void NotesAtBothEndsOfTheScreenAreBothInItsThumbnail()
    {
        // A cut of full height would be 872 columns wide and could not hold both ends of 1688, so
        // the whole width has to be fitted in. The painted rows and the notes' rectangle count
        // from opposite edges: 780 - 380 - 100 = 300.
        var screen = new Picture(1688, 780);
        foreach (int row in Enumerable.Range(300, 100))
        {
            for (int column = 0; column < 20; column++) screen[column, row] = screen[1687 - column, row] = new(1, 1, 1);
        }
        var thumbnail = Thumbnails.CutFromScreen(screen, notes: new(0, 380, 1688, 100))!;
        int line = thumbnail.Height / 2 - 10;
        Assert.Equal((1, 1), (thumbnail[1, line].R, thumbnail[thumbnail.Width - 2, line].R));
    }

    [Theory]
    [InlineData(8, true)]
    [InlineData(0, false)]
    public void ABodyThatStandsFreeOnAnUprightScreenKeepsHeadAndFeet(int gap, bool isWhole)
    {
        var screen = new Picture(390, 844);
        // With a gap of 8 the body ends inside the screen and is kept whole, so the top row of the
        // thumbnail is empty. With 0 it runs off the screen, and the usual cut of about 349 rows
        // from the middle shows it up to the edge.
        for (int row = gap; row < 844 - gap; row++) screen[195, row] = screen[196, row] = new(1, 1, 1);
        var thumbnail = Thumbnails.CutFromScreen(screen)!;
        Assert.Equal(isWhole ? 0 : 1, thumbnail[thumbnail.Width / 2, 0].R, 0.01f);
        Assert.True(thumbnail[thumbnail.Width / 2, thumbnail.Height / 2].R > 0);
    }

    private static void SaveWithTheButton()
    {
        Click("bar_save_view");
        Seconds(1);
        Click("save");
        Seconds(1.5f);
    }
}
