/*
 * Checks what a change of sex does to the visible body, the selection, the open view and the
 * timeline scripts. A test brings the program to some state, changes the sex through Gender, the
 * menu's button or the stored preference, and lets frames pass where the change needs them. It
 * then compares sets of structures, ids or scripts with those from before. The sessions begin with
 * the female body, so "male" is the first real change. OnScreen is the common measure of what can
 * be seen.
 */
namespace Tests.Startup;

public sealed class GenderTests : ProgramTest
{
    private const string Prostate = "486013", Uterus = "300030", FemaleIlium = "301818", MaleHipBone = "400497", Skin = "001540";

    private static Camera MainCamera => ObjectInspectionCamera.Required.MainCamera;

    [Fact]
    public void TheOtherSexHasItsOwnPelvisOrgansAndSkin()
    {
        Visibility.showObjectByID("001415");
        Visibility.showObjectByID(Skin);
        HistoryManager.Required.RecordEvent("", "", "", "", $"001415|{Skin}", "", false);
        var female = OnScreen();

        // Only the stored preference is written here, without a call to Gender, so the body has to
        // follow the preference by itself within the three frames.
        Preferences.SetString("_qx_gender", "male");
        Frames(3);
        var male = OnScreen();

        // Each pair reads (seen on the woman, seen on the man), so one comparison proves both that
        // a leaf was there and that it went.
        Assert.All(LeavesOf(Uterus, FemaleIlium), leaf => Assert.Equal((true, false), (female.Contains(leaf), male.Contains(leaf))));
        Assert.All(LeavesOf(Prostate, MaleHipBone), leaf => Assert.Equal((false, true), (female.Contains(leaf), male.Contains(leaf))));
        // One leaf of the man's own is enough, because the two skins may share the others.
        Assert.Contains(LeavesOf(Skin), leaf => male.Contains(leaf) && !female.Contains(leaf));
        Assert.Contains(Structure(TibiaLeft), male);
    }

    [Fact]
    public void TheWomanHasNarrowerShouldersAndTheSameShins()
    {
        const string HumerusLeft = "000796";
        static Bounds BoundsOf(string id) => Structure(id).Get<Renderer>()!.Bounds;
        (Bounds arm, Bounds shin) = (BoundsOf(HumerusLeft), BoundsOf(TibiaLeft));

        Gender.setGender("male");
        // The arm was measured on the woman. A quotient of 0.95 means that her humerus lies 5
        // percent nearer to X = 0 than his, and 0.88 means 12 percent.
        Assert.InRange(arm.Center.X / BoundsOf(HumerusLeft).Center.X, 0.88f, 0.95f);
        Assert.Equal(shin, BoundsOf(TibiaLeft));

        Gender.setGender("female");
        // The bounds must be exactly equal, so a change of shape that added up over several
        // switches would fail here.
        Assert.Equal(arm, BoundsOf(HumerusLeft));
    }

    [Fact]
    public void TheSelectionPassesToTheTwinsAndTheLastSelectedStaysLast()
    {
        // Without this the second tap would replace the first structure instead of joining it.
        Selecting.ForceMultiSelect = true;
        Tap(TibiaLeft);
        Tap(FemurFemale);
        string? heard = null;
        Gender.genderChangeEvent.Add(sex => heard = sex);

        Gender.setGender("male");
        Frames(2);

        // The tibia serves both sexes and keeps its id, while the femur is exchanged for its twin
        // in the same place of the list. The order matters, since the last entry is also the last
        // selected object.
        Assert.Equal([TibiaLeft, FemurMale], Ids(Selecting.SelectedObjects));
        Assert.Same(Structure(FemurMale), Selecting.LastSelectedObject);
        Assert.Equal(("male", "male"), (heard, Preferences.GetString("_qx_gender")));
    }

    [Fact]
    public void WhatTheOtherSexLacksIsLetGoWithAllItsPieces()
    {
        // The first hit of the search is opened, which may select several pieces. The check that
        // follows makes sure that there is a selection to lose.
        AnatomySearchElement.GoToFunctionality(AnatomySearch.Instance.PerformSearch("uterus", null, out _)[0].id, "", "female");
        Assert.NotEmpty(Selecting.SelectedObjects);
        Gender.setGender("male");
        Assert.Empty(Selecting.SelectedObjects);
    }

    [Fact]
    public void ContentThatIsMadeForOneSexLeavesTheUserTheirOwn()
    {
        // The two seconds let the content finish loading before the sex is read.
        void Open(Action content)
        {
            content();
            Seconds(2);
        }

        var menu = guiMenu.Required;
        Open(() => QuizManager.Required.DoQuizStuff(QuizManager.Required.quizzesByID.Values.First(quiz => quiz.gender == "male")));
        // The quiz turns the body male, but the stored preference stays female. The next view asks
        // for no sex, so the body goes back to the preference.
        Assert.Equal(("male", "female"), (Gender.getGender(), Preferences.GetString("_qx_gender")));
        Open(() => menu.OpenQuickview("view_skeleton"));
        Assert.Equal("female", Gender.getGender());

        // The button changes the user's own choice to male. The pelvis view then overrides it only
        // for as long as it is open.
        menu.genderButton();
        Open(() => menu.OpenQuickview("view_female_pelvis"));
        Assert.Equal("female", Gender.getGender());
        Open(() => menu.OpenQuickview("view_skeleton"));
        Assert.Equal("male", Gender.getGender());
    }

    /// <summary>
    /// The id of the view has to outlast two interruptions: a change of sex, and a muscle's detail
    /// view that is entered and left again with a replay.
    /// </summary>
    [Fact]
    public void AViewStaysTheSameInTheOtherSexAndAfterADetailView()
    {
        guiMenu.Required.OpenQuickview("view_muscles_of_the_thigh");
        Seconds(2);
        string id = ViewLoader.Required.quickviewsID;
        Assert.NotEqual("", id);
        guiMenu.Required.genderButton();
        Seconds(1);
        Assert.Equal(id, ViewLoader.Required.quickviewsID);
        MuscleDetailsManager.EnterMuscleView("attachments", "400863", false, fromMuscleActions: false);
        Seconds(1);
        MuscleDetailsManager.Required.Leave(replay: true);
        Seconds(1);
        Assert.Equal(id, ViewLoader.Required.quickviewsID);
    }

    [Fact]
    public void WhatAViewLeavesOutOfASystemStaysOutThereAndBack()
    {
        const string Cremaster = "530013";
        Gender.setGender("male");
        guiMenu.Required.OpenQuickview("view_cadaver_face_up");
        Seconds(2);
        var before = OnScreen();

        // Both switches come without a frame between them, so the way there and back must not
        // depend on the program having drawn the woman.
        Gender.setGender("female");
        Gender.setGender("male");
        Frames(2);

        // The cremaster has to be missing from the start, or the equality below would prove
        // nothing about it.
        Assert.DoesNotContain(Structure(Cremaster), before);
        Assert.Equal(before, OnScreen());
    }

    [Fact]
    public void AMemberThatWasLetGoStaysOutOfItsGroupsSelection()
    {
        (Selecting.ForceMultiSelect, Selecting.ParentSelect) = (true, true);
        // With ParentSelect on, the tap takes the whole group, the fibula included. The second
        // tap, with it off, lets only the tibia go, and the switch must not select it again
        // through its group.
        Tap(TibiaLeft);
        Selecting.ParentSelect = false;
        Tap(TibiaLeft);

        Gender.setGender("male");

        Assert.Equal((false, true), (Looks.IsSelected(Structure(TibiaLeft)), Looks.IsSelected(Structure(FibulaLeft))));
    }

    [Fact]
    public void AModelThatIsSwitchedOffStaysOff()
    {
        MainCamera.CullingMask = 0;
        Gender.setGender("male", skipGenderTimelineSwitch: true);
        Frames(2);

        // The camera keeps its mask of 0, while the mask for later is brought up to date. 9217 is
        // 8192 + 1024 + 1, so it holds the layers 13, 10 and 0.
        Assert.Equal((0, 9217), (MainCamera.CullingMask, guiMenu.Required.getLastCullingMask()));
    }

    /// <summary>
    /// In turn: an id is exchanged for its twin while one without a twin and the camera stay; one
    /// hip bone becomes three commands of the same kind; the prostate is dropped for the woman; and
    /// commands that carry no id pass unchanged.
    /// </summary>
    [Theory]
    [InlineData("{0|1|c|0|0|0|0|0|57}{0||e|~000923}{0||s|~301849}", "male", "{0|1|c|0|0|0|0|0|57}{0||e|~000923}{0||s|~000854}")]
    [InlineData("{0||select|~400497}", "female", "{0||select|~301818}{0||select|~301806}{0||select|~301807}")]
    [InlineData("{0||e|~486013}{0||e|~301849}", "female", "{0||e|~301849}")]
    [InlineData("{0||enableControls}{0||e|component}", "male", "{0||enableControls}{0||e|component}")]
    public void AScriptIsRewrittenForASex(string script, string sex, string expected) =>
        Assert.Equal(expected, Gender.ConvertTimelineToGender(script, sex));

    /// <summary>
    /// Unlike ConvertTimelineToGender, this conversion drops the camera command and keeps 486013,
    /// although the woman lacks it. 000854 still becomes 301849.
    /// </summary>
    [Fact]
    public void AReducedScriptLosesItsCameraAndKeepsWhatHasNoTwin() => Assert.Equal(
        "{0||e|~301849}{0||e|~486013}{0||r|0|90|268}",
        Gender.convertTimeline(TimelineScript.Parse("{0|1|c|0|0|0|0|0|57}{0||e|~000854}{0||e|~486013}{0||r|0|90|268}")).ToString());

    [Fact]
    public void TheButtonsRestForHalfASecondAfterAPressButNotAtTheStart()
    {
        Assert.False(Gender.IsButtonTimerActive());
        Gender.StartButtonTimer();
        // The looks at 0.3 and 0.6 seconds lie on either side of the half second.
        Seconds(0.3f);
        Assert.True(Gender.IsButtonTimerActive());
        Seconds(0.3f);
        Assert.False(Gender.IsButtonTimerActive());
    }

    /// <summary>
    /// A leaf counts if its renderer is visible and the camera's mask has the bit of its layer;
    /// where the camera points plays no part. With the mask 9217, layer 10 gives 9217 &gt;&gt; 10 =
    /// 9, whose last bit is 1, and layer 11 gives 4, whose last bit is 0.
    /// </summary>
    private static HashSet<SceneObject> OnScreen() =>
        [.. Leaves.Where(leaf => leaf.Get<Renderer>()!.Visible && (MainCamera.CullingMask >> leaf.Layer & 1) == 1)];
}
