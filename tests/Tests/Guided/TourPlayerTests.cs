/*
 * Plays tours in the running program and checks what the user then sees. A test builds a tour from
 * the helpers of TourTest, Open hands it to the player, and Step clicks a button by its label;
 * both then wait 1.5 seconds, so that the change of stops is over before anything is read.
 * Counter, Story and Shown read the result from the screen instead of from the tour. Tests about
 * the time during a change call the player or its control directly and choose shorter waits.
 */
namespace Tests.Guided;

public class TourPlayerTests : TourTest
{
    private static string Counter => ModelTourControl.Required.text.Text;

    /// <summary>
    /// Line breaks become spaces, so a comparison doesn't depend on where the shown text is broken.
    /// </summary>
    private static string Story => DefinitionsAndDiseasesControl.Required.definitionText.Text.ReplaceLineEndings(" ");

    /// <summary>
    /// Leaves of the other sex are left out even if they count as visible. The result is compared
    /// as a sequence, so it relies on Leaves and LeavesOf giving the same order.
    /// </summary>
    private static SceneObject[] Shown => [.. Leaves.Where(leaf => Looks.IsVisible(leaf) && !BodyState.IsOfOtherSex(leaf))];

    [Fact]
    public void TheButtonsGoRoundAtBothEndsAndEachStopStartsItsOwnHistory()
    {
        // Index 7 is past the end of three stops and opens the first one. A wrap would have given
        // 7 mod 3 = 1, which the counter shows as 2/3.
        Open(TourOf(Stop("a"), Stop("b", TibiaRight), Stop("c", FibulaLeft)), index: 7);
        Assert.Equal(("1/3", "Title a", "Story a"), (Counter, TopHeaderControl.Required.textObj.Text, Story));

        // Leaves a selection behind, so that the empty selection and history below are the work of
        // the step.
        Tap(TibiaLeft);
        Step("Previous Step");
        Assert.Equal(("3/3", "Story c"), (Counter, Story));
        Assert.Equal(LeavesOf(FibulaLeft), Shown);
        Assert.Empty(Selecting.SelectedObjects);
        Assert.False(HistoryManager.Required.ShouldUndoBeAvailable());

        Step("Next Step");
        Assert.Equal("1/3", Counter);
        Assert.Equal(LeavesOf(TibiaLeft), Shown);
    }

    [Fact]
    public void TheStoryComesBackFromADefinitionAndStaysWhenCalledTwice()
    {
        Open(TourOf(Stop("a")));
        Tap(TibiaLeft);
        Click("Definition");
        Seconds(0.6f);
        Assert.NotEqual("Story a", Story);

        // The second call finds the story already shown and must leave it there, not switch back
        // to the definition.
        for (int call = 0; call < 2; call++)
        {
            MainButtonsControl.Required.ShowInfoText();
            Seconds(0.6f);
            Assert.Equal("Story a", Story);
        }
    }

    [Fact]
    public void ASecondPressDuringTheFlightIsIgnored()
    {
        Open(TourOf(Stop("a"), Stop("b"), Stop("c")));
        // Step would wait until the flight is over, so the control is called directly. The second
        // press comes half a second into the flight; if it counted, the counter would end at 3/3.
        ModelTourControl.Required.NextStepButton();
        Seconds(0.5f);
        ModelTourControl.Required.NextStepButton();
        Seconds(2);

        Assert.Equal("2/3", Counter);
    }

    [Fact]
    public void AStopTakesTheSexItNeedsAndTheShortWayRound()
    {
        Open(TourOf(Stop("a", FemurMale, ("gender", "male"), ("genderToggleEnabled", false)), Stop("b", FemurFemale)));
        Assert.Equal(("male", false), (Gender.getGender(), BarRules.Sex));

        var orbit = ObjectInspectionCamera.Required;
        // From 350 to the 10 of stop b the short way is 20 degrees through 0. IEEERemainder turns
        // 355 into -5 and 365 into 5, so a camera on that way stays within 10 of zero, while one
        // going back through 180 leaves the range.
        orbit.UpdateCamera(orbit.Pose with { X = 350 });
        Player.GoNext();
        Seconds(0.5f);
        Assert.InRange(MathF.IEEERemainder(orbit.X, 360), -10, 10);
        // Stop b asks for no sex, so male stays and the toggle is free again. Its timeline names
        // the female femur, yet the male one has to appear.
        Assert.Equal(("male", true), (Gender.getGender(), BarRules.Sex));
        Assert.Equal(LeavesOf(FemurMale), Shown);
    }

    [Fact]
    public void ASceneStaysForTheNextStopInItAndGoesWithTheTour()
    {
        Open(TourOf(InScene("a", "eye"), InScene("b", "eye"), Stop("c")));
        var eye = ExtraScenes.Required.Root;
        Step("Next Step");
        // The same root object shows that the scene was kept, not built again.
        Assert.Same(eye, ExtraScenes.Required.Root);
        Step("Next Step");
        Assert.Equal("", ExtraScenes.Required.Current);
        // The third step goes round from c to a, which needs the scene that c had put away.
        Step("Next Step");
        Assert.Equal(("eye", false), (ExtraScenes.Required.Current, Player.IsChangingStops));

        // Opening a structure ends the tour, and with it the scene, the counter, the height of the
        // tour box and the zoom made for it.
        guiMenu.Required.DoStructureViewStuff(TibiaLeft);
        Seconds(2);
        Assert.Equal((false, "", "-/-"), (Player.IsActive, ExtraScenes.Required.Current, Counter));
        Assert.Equal(0, ModelTourControl.Required.Data.TargetHeight);
        Assert.Equal(InfoBoxPositioner.Required.RestingZoom, ObjectInspectionCamera.Required.MainCamera.LensZoom);
    }

    [Theory]
    [InlineData("timeline", "{0|1|c|broken")]
    [InlineData("timeline", "")]
    [InlineData("scene", "../../nowhere")]
    public void ABadStopIsReportedShowsNothingOfTheLastAndCanBePassed(string field, string value)
    {
        // The first stop lies in a scene, so a leftover of it would show in Current. In the scene
        // row, stop b keeps its good timeline, and still nothing of the body may appear.
        Open(TourOf(InScene("a", "eye"), Stop("b", fields: [(field, value)]), Stop("c", FibulaLeft)));

        Step("Next Step");
        Assert.NotEmpty(Complaints);
        Assert.NotNull(SlidingAlertManager.Required.currentAlert);
        Assert.Equal(("2/3", "Story b", ""), (Counter, Story, ExtraScenes.Required.Current));
        Assert.Empty(Shown);

        Seconds(5);
        Step("Next Step");
        Assert.Equal(LeavesOf(FibulaLeft), Shown);
    }

    [Fact]
    public void ATourWithoutStopsLeavesWhatIsOpenAndOneOfOneStopHasNoButtons()
    {
        Open(TourOf(Stop("a")));

        // A tour without stops is refused with false, and the open one keeps its story. The height
        // of 0 belongs to that open tour, which has a single stop.
        Assert.False(Player.LoadModelTour(new ModelTour()));
        Seconds(1);
        Assert.Equal(("Story a", 0), (Story, ModelTourControl.Required.Data.TargetHeight));
    }

    [Fact]
    public void WildSteppingEndsOnOneWholeStop()
    {
        Open(TourOf(Stop("a"), InScene("b", "eye"), InScene("c", "ear"), Stop("d", FibulaLeft), InScene("e", "ear")));
        // The fixed seed repeats the same presses in every run, so a failure can be reproduced.
        var random = new Random(17);
        for (int burst = 0; burst < 12; burst++)
        {
            // The upper bound is exclusive, so a burst has one to five presses. About one in three
            // goes back, and zero to two frames pass between them, far less than a flight takes.
            for (int press = random.Next(1, 6); press > 0; press--)
            {
                Player.Advance(random.Next(3) == 0 ? -1 : 1);
                Frames(random.Next(3));
            }
            Seconds(1.2f);

            // Where a burst ends is left to the player; story, scene and body must then all belong
            // to that one stop.
            var stop = Player.CurrentTourStop!;
            // A stop without a scene says "none", while Current is empty.
            Assert.Equal((stop.StoryText, stop.Scene.Replace("none", "")), (Story, ExtraScenes.Required.Current));
            // Stops in a scene have a timeline with nothing but the camera, so no leaf outside the
            // scene may be visible.
            Assert.Equal(stop.Id switch { "a" => LeavesOf(TibiaLeft), "d" => LeavesOf(FibulaLeft), _ => [] },
                Shown.Where(leaf => ExtraScenes.Required.Root is not { } root || !leaf.IsWithin(root)));
            Assert.False(Player.IsChangingStops);
        }
    }

    [Fact]
    public void ASharedStopStandsInUntilItIsResetOrLeft()
    {
        var tour = TourOf(Stop("a"), Stop("b", TibiaRight), Stop("c"));
        var shared = ((ModelTourStop)tour.Stops[1]).Copy();
        // Doubled braces are literal ones. The copy shows the left fibula where the tour's own
        // stop b shows the right tibia, which tells the two apart.
        shared.Timeline = $"{Camera}{{0||e|~{FibulaLeft}}}";
        Player.LoadModelTour(tour, 1, shared);
        Seconds(1.5f);
        Assert.Equal(LeavesOf(FibulaLeft), Shown);

        guiMenu.Required.refreshButton();
        Seconds(1.5f);
        Assert.Equal(LeavesOf(TibiaRight), Shown);

        Step("Next Step");
        Assert.Same(tour.Stops[2], Player.CurrentTourStop);
    }

    [Fact]
    public void AFoundStopOpensItsTourThereAndFollowsTheLanguageWithoutAReplay()
    {
        // Single fails unless the search finds exactly one stop.
        var hit = Loader.Search("the cap tears").Single();
        new ModelTourContent("", hit.id!, hit.data).OnClick();
        Seconds(1.5f);
        Assert.Equal(("tour_atherosclerosis", "5/6"), (Player.CurrentModelTour!.Id, Counter));
        var scene = ExtraScenes.Required.Root;

        LocalizationManager.Required.ChangeLanguage("de");
        Seconds(2);
        Assert.Equal("Die Kappe reißt", TopHeaderControl.Required.textObj.Text);
        Assert.Contains("Blutplättchen", Story);
        // The texts change under the same scene root, so the stop was not played again.
        Assert.Same(scene, ExtraScenes.Required.Root);
    }

    [Fact]
    public void ScenesThatAreBuiltAheadStayHiddenUntilTheyAreShown()
    {
        Open(TourOf(Stop("a"), InScene("b", "eye"), InScene("c", "eye"), InScene("d", "nowhere")));
        var ahead = AdditionalSceneManager.Required;
        // Builds the scenes of the open tour ahead. Stop d names one that doesn't exist, and
        // showing it must leave no root.
        Player.HandleAdditionalScenes();
        ahead.Show("nowhere");
        Assert.Null(ahead.SceneRoot);

        ahead.Show("eye");
        var eye = ahead.SceneRoot!;
        Assert.True(eye.ActiveSelf);
        ahead.HideAll();
        Assert.False(eye.ActiveSelf);
        ahead.UnloadAdditionalScenes();
        Frames();
        Assert.False(eye.Alive());
    }

    private static void Open(ModelTour tour, int index = 0)
    {
        Assert.True(Player.LoadModelTour(tour, index));
        Seconds(1.5f);
    }

    private static void Step(string button)
    {
        Click(button);
        Seconds(1.5f);
    }
}
