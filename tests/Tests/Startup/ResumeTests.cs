/*
 * Checks that the program comes back to where it was left, be it a view, a muscle, a quiz, a film
 * or the menu. Most tests call ResumeAlways, open a place, and let it rest or raise Host.Paused so
 * that its state is kept. After Restart they compare the new session with what they noted before.
 * The later tests cover the question at the start and records that are stale or damaged.
 */
namespace Tests.Startup;

public sealed class ResumeTests : UserSessionTest
{
    private const string Question = "Do you want to continue where you left off?";

    public static TheoryData<string> Kinds => [.. ResumablePlaces.Keys];

    [Theory, InlineData("landmark of a bone", false), InlineData("muscle", true), InlineData("muscle", false)]
    public void ADetailViewComesBackWithAnExitOnlyIfItHadOne(string kind, bool hasExit)
    {
        ResumeAlways();
        ResumablePlaces[kind]();
        Rest();
        // A detail view that was reached from the menu has no exit, so the flag is the opposite of
        // what the case expects.
        guiMenu.Required.SetCameToSubviewFromMenu(!hasExit);
        LookAround();
        Restart();
        Assert.Equal(hasExit, Shows("Exit"));
    }

    [Theory, MemberData(nameof(Kinds))]
    public void TheProgramComesBackToWhereItWasKilled(string kind)
    {
        ResumeAlways();
        ResumablePlaces[kind]();
        Rest();
        LookAround();
        string place = Place;
        // Without this check a session that ended at the menu both times would pass as well.
        Assert.StartsWith("model", place);

        Restart();
        Assert.Equal(place, Place);
        Assert.Null(LoadingScreen.instance);
        // The second restart resumes from what the resumed session wrote itself, so anything lost
        // in the first round shows here.
        Restart();
        Assert.Equal(place, Place);
    }

    [Theory, InlineData("view_cadaver_face_up"), InlineData("view_intestinal_wall_close_up")]
    public void AWideViewComesBackAsSmallAsAnUprightPhoneNeedsIt(string view)
    {
        // Measures the extra scene if one is open and otherwise one structure of the body, so that
        // the same measure serves both views.
        static float Width() => Outline(ExtraScenes.Required.Root ?? XMLFunctions.Required.Find("000755")!).Width;
        Screen.Set(390, 844);
        ResumeAlways();
        Open(view);
        float width = Width();

        // Two restarts show whether the fitting to the narrow screen is applied again to a size
        // that was already fitted.
        Restart();
        Restart();
        Assert.Equal(390, Screen.Width);
        Assert.Equal(width, Width(), 2f);
    }

    [Fact]
    public void AnIsolationComesBackWithTheWaysOutOfIt()
    {
        ResumeAlways();
        Open("view_spleen");
        string[] opened = Visible;
        Tap(opened[0]);
        // Hides the first structure before the isolation begins, so that there are two states to
        // return to: the view without it and, further back, the full view.
        VisibilityButtonsControl.Required.HideButton();
        string[] before = Visible;
        Tap(opened[^1]);
        IsolateStructureManager.ActivateIsolateMode();
        VisibilityButtonsControl.Required.HideButton();
        Rest();
        // The isolated structure is hidden too, so the session is left with an empty screen that
        // must not be mistaken for a failed resume.
        Assert.Empty(Visible);

        Restart();
        Assert.False(Menu.IsMainMenuOpen);
        Assert.Empty(Visible);
        IsolateStructureManager.DeactivateIsolateMode(resetHistory: true);
        Assert.Equal(before, Visible);
        Assert.False(IsolateStructureManager.IsIsolateModeOn());
        // One step out of the isolation gave the state just before it. This one has to reach the
        // view as it was opened, which needs the history from before the restart.
        HistoryManager.Required.Refresh();
        Assert.Equal(opened, Visible);
    }

    [Fact]
    public void ABodyThatWasTurningOverLiesOnTheSideThatWasAskedFor()
    {
        ResumeAlways();
        Open("view_cadaver_face_up");
        GrossAnatomyLabControl.Required.ProneButton();
        Seconds(1);
        // The body is still turning after one second, and the pause makes the program keep its
        // state in the middle of the movement.
        Host.Paused.Raise(true);

        Restart();
        // Rounding removes small errors of the angles. What counts is the side that was asked for,
        // not the angle at the pause.
        Assert.Equal(ObjectInspectionCamera.LabFaceDown, Vector3.Round(ObjectInspectionCamera.Required.GetParentRotation()));
        Assert.False(GrossAnatomyLabManager.Required.isFaceUp());
    }

    [Fact]
    public void AStructureQuizGoesOnAtItsQuestionWithItsScore()
    {
        // Asked for anew at each use, so that it also gives the right object after a restart.
        static QuizManager Quiz() => QuizManager.Required;
        ResumeAlways();
        Quiz().DoQuizStuff(Quiz().quizViews["skeletal"][0]);
        Rest();
        TapTheAnswer();
        Quiz().SubmitAnswer();
        string next = Quiz().chosenQuiz!.questions[1].id;
        Rest();

        Restart();
        // Question numbers count from 1 and the list from 0, so number 2 is the entry at index 1.
        // Its id shows that the order of the questions was kept too.
        Assert.Equal((2, 1, next), (Quiz().QuestionNumber(), Quiz().GetNumberOfCorrectQuestions(), Quiz().GetCurrentQuestion()!.id));
    }

    [Fact]
    public void AMultipleChoiceQuizGoesOnWithTheAnswersGivenUpToItsResults()
    {
        static MultipleChoiceQuizPresenter Quiz() => MultipleChoiceQuizPresenter.Required;
        ResumeAlways();
        var quiz = MultipleChoiceQuizLoader.Required.GetAllContent()[0];
        Quiz().Open(quiz);
        // The quiz is interrupted twice, once after two questions and once when its results are
        // showing. The second pass goes on from the resumed state.
        foreach (int answered in (int[])[2, quiz.Quiz.Questions.Count])
        {
            for (Rest(); Quiz().Place < answered; Seconds(1.5f))
            {
                // Only the second question is answered wrongly, so the mistake lies before the
                // first restart and has to be carried over to the final score.
                if (Quiz().Place == 1) Quiz().TEST_AnswerCurrentQuestionIncorrect();
                else Quiz().TEST_AnswerCurrentQuestionCorrect();
                Quiz().ShowNextQuestion();
            }
            var given = Quiz().resultsScreen.Answers.ToList();
            Restart();
            Assert.Equal(given, Quiz().resultsScreen.Answers);
            // Counts questions and not answers, since a question may have more than one entry.
            Assert.Equal(answered, given.DistinctBy(answer => answer.QuestionID).Count());
        }
        Assert.NotNull(UiFinder.Find("90%"));
    }

    [Fact]
    public void AFilmGoesOnAtItsSecond()
    {
        ResumeAlways();
        new VeltisAnimationContent(data: AnimationLoader.instance!.GetAllContent()[0]).OnClick();
        Await(() => MoviePlayer.Required.IsPlaying);
        var decoder = MoviePlayer.Required.Get<global::Engine.Video.VideoPlayer>()!;
        decoder.Seek(30);
        Await(() => MoviePlayer.Required.Place >= 30);
        Host.Paused.Raise(true);

        Restart();
        // Playing alone is not enough, because the place may still be at zero until the film has
        // moved to its second.
        Await(() => MoviePlayer.Required.IsPlaying && MoviePlayer.Required.Place > 0);
        // The three seconds of room allow for what plays before the place is read.
        Assert.InRange(MoviePlayer.Required.Place, 30, 33);
    }

    [Fact]
    public void AMuscleComesBackWithItsPinAndExitStillLeadsToTheViewBeforeIt()
    {
        ResumeAlways();
        Open("view_spleen");
        Rest();
        string[] before = Visible;
        MuscleDetailsManager.EnterMuscleView("details", "400863", inGALView: false, fromMuscleActions: false);
        MusclePinsControl.Required.setSelectedPin(MusclePinsControl.Required.allPins[1]);
        Rest();

        Restart();
        Restart();
        // The muscle was entered as 400863, but the view keeps it as 400862. The pin's name
        // belongs to the second pin, which was chosen above.
        Assert.Equal(("400862", true, "PinOrigin 2_000982"),
            (MuscleDetailsManager.Required.MuscleID, MuscleDetailsManager.IsDetails(), MusclePinsControl.Required.GetSelectedPinName()));
        VisibilityButtonsControl.Required.ExitButton();
        Rest();
        Assert.Equal(before, Visible);
    }

    [Fact]
    public void QuittingInTheMiddleOfAFlightKeepsWhereItWasGoing()
    {
        ResumeAlways();
        Open("view_spleen");
        // The view is opened once in peace to learn what its place looks like at rest. The later
        // flight, cut off after five frames, has to lead to the same place.
        string place = Place;
        Open("view_skeleton");
        guiMenu.Required.OpenQuickview("view_spleen");
        Frames(5);
        Host.Paused.Raise(true);
        Restart();
        Assert.Equal(place, Place);
    }

    [Fact]
    public void TheMenuAndTheSearchComeBackAndAMenuThatWasClosedAgainDoesNot()
    {
        ResumeAlways();
        Menu.SwitchToMenuBasedOnID("musculoskeletal");
        Rest();
        Menu.Scrolled = 200;
        Rest();
        Restart();
        Assert.Equal("musculoskeletal", MenuStateManager.Instance.CurrentMenuState.ID);
        Assert.Equal(200, Menu.Scrolled, 1f);

        Menu.SearchButton();
        SearchScreen.Required.queryField.Text = "heart";
        Rest();
        Restart();
        Assert.Equal("heart", SearchScreen.Required.queryField.Text);
        Assert.NotEmpty(SearchScreen.Required.elements);

        Open("view_spleen");
        string place = Place;
        // The first press opens the menu and the second closes it, so the record of the open menu
        // must have been replaced by then.
        for (int press = 0; press < 2; press++)
        {
            Menu.MenuButton();
            Rest();
        }
        Restart();
        Assert.Equal(place, Place);
    }

    [Theory]
    [InlineData("Yes", false), InlineData("Yes", true), InlineData("No", false), InlineData("No", true)]
    public void TheQuestionComesFromTheSecondStartOnUntilAnAnswerIsRemembered(string answer, bool remembered)
    {
        Restart();
        // At the first start there is nothing to continue, so nothing is asked.
        Assert.Null(UiFinder.Find(Question));
        Open("view_spleen");
        Restart();
        if (remembered)
        {
            // Ticking the box without an answer must not be remembered. The question comes back
            // after the restart with the box clear, so it is ticked again.
            Click("Remember my choice");
            Restart();
            Assert.NotNull(UiFinder.Find(Question));
            Click("Remember my choice");
        }
        Click(answer);
        Rest();
        Assert.Equal(answer == "No", Menu.IsMainMenuOpen);
        Assert.Null(LoadingScreen.instance);

        Open("view_spleen");
        Restart();
        Assert.Equal(remembered, UiFinder.Find(Question) == null);
        // The menu is open while the question waits for an answer and also after a remembered No.
        // Only a remembered Yes leads straight back to the view.
        Assert.Equal(!remembered || answer == "No", Menu.IsMainMenuOpen);
    }

    [Theory]
    [InlineData("savedState_view_scene", "../full_body")]
    [InlineData("savedState_view_timeline_veltis_android", "{0|0|c|0")]
    [InlineData("savedState_view_type_veltis_android", "hologram")]
    public void AStaleRecordEndsAtTheMenuAndIsNotMetAgain(string key, string value)
    {
        ResumeAlways();
        Open("view_spleen");
        // The record is spoilt after the view was stored, one key for each case. The two lines
        // below add a menu that does not exist and a number far out of range.
        Preferences.SetString(key, value);
        Preferences.SetString(Constants.SavedMenuStatePlayerPref, "gone");
        Preferences.SetInt("savedState_tour_screens", int.MaxValue);
        Restart();
        Assert.True(Menu.IsMainMenuOpen && LoadingScreen.instance == null && Modals.Front == null);
        // The first restart may complain. The log is emptied, so that a complaint found afterwards
        // proves that the bad record was kept.
        Log.Clear();
        Restart();
        Assert.DoesNotContain(Complaints, line => line.Contains("resume"));
    }

    [Fact]
    public void NoMutationOfAGoodRecordKeepsTheUserFromTheProgram()
    {
        const int MutationsOfEach = 8;
        var (random, manager) = (new Random(23), ResumeAlways());
        foreach (var open in ResumablePlaces.Values)
        {
            open();
            Rest();
            var good = manager.state;
            // Only the text fields that hold something in this place are candidates, since an
            // empty one has nothing to damage.
            var texts = typeof(SaveState).GetFields().Where(field => !field.IsStatic && field.GetValue(good) is string and not "").ToList();
            for (int round = 0; round < MutationsOfEach; round++)
            {
                Menu.AnimateIn();
                Rest();
                // Opening the menu is itself a change of place, so the good record is stored and
                // read back before it is damaged.
                good.Save();
                var record = manager.state;
                record.Load();
                var damaged = texts[random.Next(texts.Count)];
                damaged.SetValue(record, Mutated((string)damaged.GetValue(record)!, random));
                // In about one round of four the tour's numbers are replaced too, by one value
                // from -99 to 98.
                if (random.Next(4) == 0) record.stopIndex = record.tourStep = random.Next(-99, 99);
                manager.Load();
                Rest();
                // Either the menu or free input is enough, as both let the user carry on.
                Assert.True(Menu.IsMainMenuOpen || InputGate.Lets(InputKinds.Commands), string.Join(", ", InputGate.Reasons));
                Assert.True(float.IsFinite(ObjectInspectionCamera.Required.MainCamera.Object.Position.Length()));
            }
        }
    }

    /// <summary>
    /// Sets the program to resume without asking. The settings are written before the restart, and
    /// the manager that is returned belongs to the new session.
    /// </summary>
    private static SaveStateManager ResumeAlways()
    {
        Preferences.SetInt(Constants.ResumeAskAtStartupPlayerPref, 0);
        Preferences.SetInt(Constants.ResumeLastSessionPlayerPref, 1);
        Restart();
        return SaveStateManager.Required;
    }
}
