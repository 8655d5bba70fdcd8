/*
 * Plays the quizzes in which a structure of the body must be found, by tap, mouse, finger and
 * keys. DoQuizStuff begins a quiz, a selection is the answer, and submit, retry and next lead
 * through the states that the tests check. Open makes a small quiz with known answers, while the
 * longer tests use the shipped ones. Where a real pointer place is needed, AimAt searches the
 * drawn picture for a spot that hits the answer, which is why those tests run in an offscreen
 * session.
 */
using Tests.Toolbar;

namespace Tests.Guided;

public sealed class StructureQuizTests : BarTest
{
    private static QuizManager Quiz => QuizManager.Required;

    [Fact]
    public void ARunningQuizCanBeginAnewWithoutItsScore()
    {
        StartOn();
        Quiz.DoQuizStuff(Quiz.quizViews["skeletal"][0]);
        Seconds(2);
        // Nine questions leave a shipped quiz of ten unfinished, so the restart happens in the
        // middle of a run.
        for (int question = 0; question < 9; question++)
        {
            // Nothing has been selected, so this counts as a wrong try and gives the retry
            // something to undo.
            Quiz.SubmitAnswer();
            Assert.False(Quiz.WasLastQuestionCorrect());
            Quiz.RetryQuestion();
            Frames(3);
            TapTheAnswer();
            Quiz.SubmitAnswer();
            Assert.True(Quiz.WasLastQuestionCorrect(), Quiz.GetCurrentQuestion()!.id);
            Quiz.GoToNextQuestion();
            Frames(3);
        }
        Quiz.StartQuiz();
        // First question, no correct answers and all three tries, so nothing of the nine answered
        // questions remains.
        Assert.Equal((1, 0, 3), (Quiz.QuestionNumber(), Quiz.GetNumberOfCorrectQuestions(), Quiz.TriesRemaining()));
    }

    [Fact]
    public void EveryAnswerCanBeTappedInItsQuizsViewAndCountsAsRight()
    {
        // The session must exist before Start, as AimAt reads picking colours from what is drawn.
        using var session = new Session("Test", new StartOptions { Size = (1280, 800), DataFolder = Scratch }, offscreen: true);
        Start();
        Until(() => Quiz.doneLoading);
        Assert.All(Quiz.quizViews.Values, quizzes => Assert.Equal([10, 10], quizzes.Select(quiz => quiz.questions.Count)));

        var faults = new List<string>();
        var names = new Dictionary<string, string>();
        foreach (var quiz in Quiz.quizzesByID.Values)
        {
            Quiz.DoQuizStuff(quiz);
            Seconds(2);
            foreach (var question in quiz.questions)
            {
                names[question.id] = Quiz.NameOfAnswer;
                // An answer that cannot be hit is noted and the quiz goes on, so one run lists all
                // such questions.
                if (AimAt(question) is { } aim) Tap(aim.ID);
                else faults.Add(question.id);
                Quiz.SubmitAnswer();
                Quiz.SelectCorrectAnswerButton();
                Quiz.GoToNextQuestion();
                Frames(3);
            }
            // A missed answer lowers the score, so the full score is expected only as long as no
            // fault has been found.
            if (faults.Count == 0) Assert.Equal((true, 10), (Quiz.IsShowingResults(), Quiz.GetNumberOfCorrectQuestions()));
        }
        Assert.True(faults.Count == 0, string.Join('\n', faults));
        // One answer's name keeps its side and the other's has none.
        Assert.Equal(("Superior lobe of the lung, L", "Inferior lobe of the lung"), (names["find_lungs_left_upper"], names["find_lungs_lower"]));
    }

    [Theory, InlineData(1280, 800, false), InlineData(390, 844, true)]
    public void AQuizIsPlayedToItsScoreByMouseOrByFinger(int width, int height, bool byFinger)
    {
        void PressAt(Vector2 place)
        {
            if (byFinger) Send(new TouchEvent(1, TouchPhase.Began, place), new TouchEvent(1, TouchPhase.Ended, place));
            else Click(place);
            Seconds(1);
        }

        using var session = new Session("Test", new StartOptions { Size = (width, height), DataFolder = Scratch }, offscreen: true);
        Start();
        Until(() => Quiz.doneLoading);
        Quiz.DoQuizStuff(Quiz.quizzesByID["quiz_find_digestive_tract"]);
        Seconds(2);
        // Read after the quiz has begun, since the loop relies on this list having the order in
        // which the questions are asked.
        foreach (var question in Quiz.chosenQuiz!.questions)
        {
            PressAt(AimAt(question)!.Value.Point);
            PressAt(UiFinder.Find("submit")!.Value.Center);
            Assert.True(Quiz.IsQuestionSubmittedCorrect(), question.id);
            var answer = Selecting.LastSelectedObject;
            // Once the answer is submitted, a press on another structure must not change the
            // selection.
            PressAt(AimAt(Quiz.chosenQuiz.questions.First(other => other != question))!.Value.Point);
            Assert.Same(answer, Selecting.LastSelectedObject);
            PressAt(UiFinder.Find("next")!.Value.Center);
        }
        Assert.True(Shows("You got 10 out of 10 questions right!"));
    }

    [Fact]
    public void ThreeTriesThenTheAnswerAndNothingGivesItAwayBefore()
    {
        // The tibia is asked first. The submit button is missing until something is selected.
        Open(FemurMale, TibiaLeft);
        Assert.False(Shows("submit"));
        Tap(FibulaLeft);
        Seconds(0.5f);
        // Searched without its first letter, so that neither a capital nor a small one escapes.
        // The name would tell the player what was tapped.
        Assert.DoesNotContain(UiFinder.VisibleTexts(), text => text.Contains("ibula"));
        Assert.All((string[])["search", "systems", "history", "bar_notes"], name => Assert.False(ButtonNamed(name).IsActive()));

        Use("submit");
        Assert.Contains(UiFinder.VisibleTexts(), text => text.StartsWith("Incorrect. You selected: Fibula"));
        // The wrong selection survives a retry, so it can be submitted again without a new tap.
        // Two of the three tries are then spent.
        Use("tryagain", "submit", "tryagain");
        Assert.True(Shows("Question 1 of 2 · Attempts left: 1"));
        Use("submit");
        // The third wrong try ends the question, and the quiz itself selects the right structure.
        Assert.Equal((QuizState.AnswerSubmittedOutOfTries, true), (Quiz.quizState, Looks.IsSelected(Structure(TibiaLeft))));
        Assert.Contains(UiFinder.VisibleTexts(), text => text.Contains("The correct answer is") && text.Contains("Tibia (shinbone), L"));

        // The answer is the man's femur, and the body a woman's.
        Use("next");
        Tap(FemurFemale);
        Seconds(0.5f);
        Use("submit", "next");
        Assert.True(Shows("You got 1 out of 2 questions right!"));
        // One of two is exactly 50%, which still falls in the lower group.
        Assert.Contains("Quiz Controls | Quiz: Completed with score | Scored <= 50%", Hits);
        Use("exit");
        Assert.True(!Quiz.IsQuizActive() && MainMenuScreen.Required.IsOpen());
    }

    [Fact]
    public void ADoubleClickNeitherSkipsTheVerdictNorSpendsASecondTry()
    {
        void DoubleClick(string button)
        {
            Seconds(0.5f);
            // The place is looked up once, so the second click lands on whatever has replaced the
            // button by then.
            var place = UiFinder.Find(button)!.Value.Center;
            Click(place);
            Seconds(0.15f);
            Click(place);
            Seconds(0.5f);
        }

        Open(FemurMale, TibiaLeft);
        Tap(FibulaLeft);
        DoubleClick("submit");
        DoubleClick("tryagain");
        // Two tries left means that one was spent; a second click that got through would have
        // submitted again.
        Assert.Equal((QuizState.AskingQuestion, 2), (Quiz.quizState, Quiz.TriesRemaining()));
        Tap(TibiaLeft);
        DoubleClick("submit");
        // Still on question 1, so the second click did not press the button that leads on.
        Assert.Equal((QuizState.AnswerSubmittedCorrect, 1), (Quiz.quizState, Quiz.QuestionNumber()));
    }

    [Fact]
    public void TheQuizzesTabListsEveryQuizOfTheUnits()
    {
        StartOn();
        var quizzes = MenuStateManager.Instance.GetMenuStateBasedOnID("quizzes")!;
        for (int i = 0; i < quizzes.Substates.Count; i++)
        {
            quizzes.SetSubstate(i);
            string[] listed = [.. MainMenuScreen.GetContainersBasedOnMenuState(quizzes).SelectMany(group => group.contents).Select(tile => tile.id)];
            var taught = UnitLoader.Required.GetBucketsForUnit(quizzes.Leaf.DisplayTitleID).SelectMany(topic => topic.Assets)
                .Where(asset => asset.type is QuizManager.AssetType or MultipleChoiceQuiz.ContentType).Select(asset => asset.id!);
            // The listed tiles must include each quiz taught in the unit, and may include more.
            Assert.Superset(taught.ToHashSet(), listed.ToHashSet());
            // At least one tile must be a quiz of this kind, or an empty unit would pass the check
            // above.
            Assert.Contains(listed, QuizManager.Required.quizzesByID.ContainsKey);
        }
    }

    [Fact]
    public void AQuizIsPlayedToItsScoreByKeysAlone()
    {
        StartOn();
        Quiz.DoQuizStuff(Quiz.quizzesByID["quiz_find_heart"]);
        Seconds(2);
        void PressAndWait(Key key)
        {
            Press(key);
            Seconds(1);
        }

        foreach (var question in Quiz.chosenQuiz!.questions)
        {
            // An answer id may stand for a group, so a selected part within it counts.
            bool IsChosen() => Selecting.LastSelectedObject is { } chosen && question.answers.Exists(id => chosen.IsWithin(Structure(id)));
            // Tab moves through the structures on offer. After ten presses without a hit the loop
            // gives up, and the assertion below names the question.
            for (int i = 0; i < 10 && !IsChosen(); i++) PressAndWait(Key.Tab);
            PressAndWait(Key.Enter);
            Assert.True(Quiz.IsQuestionSubmittedCorrect(), question.id);
            // The first Enter submitted; this one goes to the next question.
            PressAndWait(Key.Enter);
        }
        Assert.Equal((true, 10), (Quiz.IsShowingResults(), Quiz.GetNumberOfCorrectQuestions()));
    }

    [Fact]
    public void WhatWasHiddenIsThereForTheNextQuestion()
    {
        StartOn();
        Quiz.DoQuizStuff(Quiz.quizzesByID["quiz_find_heart"]);
        Seconds(2);
        Tap("000705");
        Seconds(1);
        Press(Key.H);
        Seconds(1);
        Assert.True(Looks.IsHidden(Structure("000705")));
        TapTheAnswer();
        Seconds(1);
        Use("submit", "next");
        // Going on must undo the hiding, as a later answer could otherwise be the hidden
        // structure.
        Assert.False(Looks.IsHidden(Structure("000705")));
    }

    [Fact]
    public void AQuizFollowsTheLanguageAndLeavesNothingBehind()
    {
        StartOn();
        // A quiz without content is refused, and the result says so.
        Assert.False(Quiz.DoQuizStuff(new()));
        Quiz.DoQuizStuff(Quiz.quizzesByID["quiz_find_skull"]);
        Seconds(1);
        string english = Quiz.GetCurrentQuestion()!.prompt;
        LocalizationManager.Required.ChangeLanguage("de");
        Seconds(1);
        Assert.True(Shows("Knochen des Schädels finden") && !Shows(english));
        Assert.Contains(UiFinder.VisibleTexts(), text => text.StartsWith("Wählen Sie"));

        guiMenu.Required.OpenQuickview("view_skeleton");
        Seconds(2);
        // A tap after leaving must not bring the prompt back, which would happen if the quiz still
        // listened to selections.
        Tap(TibiaLeft);
        Seconds(1);
        Assert.DoesNotContain(UiFinder.VisibleTexts(), text => text.StartsWith("Wählen Sie"));
        Assert.Empty(ContentModes.Active);
    }

    /// <summary>Two questions, of which the second is asked first.</summary>
    private void Open(params string[] answers)
    {
        StartOn();
        // Each id serves as both the question's id and its single accepted answer. The body is
        // female, which lets a test ask for a male structure and tap its counterpart.
        Quiz.DoQuizStuff(new()
        {
            gender = GenderController.Female,
            timeline = "{0|0|c|0|0|0|0|0|60}{0||e|~000755}",
            questions = [.. answers.Select(id => new QuizQuestionObject { id = id, answers = [id] })],
        });
        Seconds(1.5f);
    }

    /// <summary>
    /// What a tap finds that aims at the answer, beside the info box. The answer must be large enough for one that misses by two pixels.
    /// </summary>
    private static (Vector2 Point, string ID)? AimAt(QuizQuestionObject question)
    {
        const int Aims = 60, Miss = 2;
        var camera = ObjectInspectionCamera.Required.MainCamera;
        // A point counts if it lies in the safe area, no interface element covers it, and the
        // colour picked there belongs to a structure within one of the answers.
        SceneObject? AnswerAt(Vector2 point) => Screen.SafeArea.Contains(point) && UiPointers.HitTest(point) == null
            && Selecting.SecretColorToStructure.GetValueOrDefault(PickingColor.Quantise(camera.Pick(point))) is { } hit
            && question.answers.Exists(id => hit.IsWithin(Structure(id))) ? hit : null;

        var pieces = question.answers.SelectMany(id => Structure(id).GetAllInChildren<Renderer>()).Distinct()
            .Where(piece => Looks.IsVisible(piece.Object));
        // Corners of the visible meshes, projected to the screen, give points on the answer
        // itself. Those behind other structures drop out later in AnswerAt.
        Vector2[] points =
        [
            .. pieces.SelectMany(piece => piece.Mesh!.Vertices.ToArray(),
                (piece, vertex) => camera.WorldToScreen(piece.Object.ToWorldPoint(vertex.Position)).AsVector2()),
        ];
        Vector2[] misses = [new(Miss, 0), new(-Miss, 0), new(0, Miss), new(0, -Miss)];
        // Takes at most 60 points spread over the meshes: 600 points give a step of 600 / 60 + 1 =
        // 11 and so 55 aims. The first whose four neighbours at two pixels also hit an answer is
        // returned, and null if there is none.
        return points.Where((_, i) => i % (points.Length / Aims + 1) == 0).Select(point => Vector2.Round(point))
            .Where(point => misses.All(miss => AnswerAt(point + miss) != null)).Select(point => (point, hit: AnswerAt(point)))
            .FirstOrDefault(aim => aim.hit != null) is (var place, { } hit) ? (place, UtilityFunctions.getID(hit)) : null;
    }
}
