/*
 * Plays multiple-choice quizzes through the interface and checks answers, score, layout and what
 * is left behind on leaving. Most tests call Open, which starts the program and shows a made-up
 * quiz, then pick rows with Choose, press buttons by their text key and go on with Next. Others
 * run the shipped quizzes, two of them through the automatic taker. The waits between steps
 * matter, since questions and results take time to come and a click in between may be ignored.
 */
using Tests.Toolbar;

namespace Tests.Guided;

public sealed class MultipleChoiceTests : BarTest
{
    private static MultipleChoiceQuizPresenter Presenter => MultipleChoiceQuizPresenter.Required;
    private static MultipleChoiceQuizTaker Taker => MultipleChoiceQuizTaker.Required;
    private static List<MultipleChoiceQuiz> Shipped => MultipleChoiceQuizLoader.Required.GetAllContent();

    [Fact]
    public void TheChosenAnswerAloneIsBoldButNotInJapanese()
    {
        // Counts the answer rows whose label has any weight but regular.
        static int Bold() => Presenter.Object.GetAllInChildren<MultipleChoiceAnswer>()
            .Count(row => row.Object.GetInChildren<Label>()!.Font.Weight != FontWeight.Regular);
        Open(1);
        Assert.Equal(0, Bold());
        // Choosing a second answer must take the bold from the first, so the count stays at one.
        Choose("wrong");
        Choose("right");
        Assert.Equal(1, Bold());
        LocalizationManager.Required.ChangeLanguage("ja");
        Seconds(0.5f);
        Assert.Equal(0, Bold());
    }

    [Theory]
    [InlineData(true, "100%")]
    [InlineData(false, "0%")]
    public void TheTakerPlaysEveryShippedQuizToItsResults(bool answersRight, string score)
    {
        StartOn();
        Assert.NotEmpty(Shipped);
        Taker.SelectCorrectAnswers = answersRight;
        Taker.TakeAllQuizzes();
        // The taker does not begin within the call, so the test first waits for it to start and
        // then steps the world until it is done.
        Until(() => Taker.IsTaking);
        while (Taker.IsTaking) World.Step(0.2f);
        // Comparing the whole sequence also proves that the quizzes are played in their shipped
        // order, each once.
        Assert.Equal(Shipped.Select(quiz => $"Quiz | Results: {quiz.Title} | {score}"), Hits.Where(hit => hit.Contains("| Results: ")));
        Assert.True(MainMenuScreen.Required.IsOpen());
    }

    [Fact]
    public void TheTakerWaitsAfterEachAnswerAndAtTheResultsIfAsked()
    {
        StartOn();
        (Taker.PauseOnQuestion, Taker.PauseOnResults) = (true, true);
        Taker.TakeSingleQuiz(MadeUp(3));
        // The first pause of the first run passes at once.
        foreach (var (goOn, shown) in ((Action, string)[])
            [(() => { }, "2 of 3"), (Taker.ContinueToNextQuestion, "3 of 3"), (Taker.ContinueToNextQuestion, "100%")])
        {
            goOn();
            Seconds(6);
            Assert.True(Shows(shown), shown);
        }
        // With PauseOnResults the results stay until this call, which ends the run as there is no
        // further quiz.
        Taker.ContinueToNextQuiz();
        Seconds(1);
        Assert.False(Taker.IsTaking || Shows("100%"));
    }

    [Fact]
    public void TheRightAnswerOfAShippedQuestionIsNotItsLongest()
    {
        StartOn();
        // The last of the possible answers is left out as the correct one. A question is reported
        // when each wrong answer is strictly shorter, so one of equal length is enough to pass.
        Assert.Empty(from quiz in Shipped
                     from VeltisMultipleChoiceQuestion question in quiz.Quiz.Questions
                     where question.PossibleAnswers.SkipLast(1).All(wrong => wrong.Length < question.CorrectAnswer.Length)
                     select question.ID);
    }

    [Fact]
    public void AWrongAnswerStaysWrongAndTheResultsTellWhatWasChosen()
    {
        Open(3);
        Choose("right");
        Use("submit");
        Assert.True(Shows("Correct!") && !Shows("showanswer"));
        Next();
        Choose("wrong");
        Use("submit");
        // The verdict has been given, so this choice must not change it. The score of 33% below
        // would be 67% if it did.
        Choose("right");
        Use("showanswer");
        Next();
        Choose("other");
        Use("submit");
        Next();

        Assert.True(Shows("33%") && Shows("1 out of 3 correct"));
        // The third question was answered with "other", so just the second shows "wrong" as the
        // chosen answer.
        Assert.Single(UiFinder.VisibleTexts(), text => text.EndsWith(". wrong"));
        // The prompts end in 0, 1 and 2, so three different last characters mean that each
        // question is listed, in whatever order.
        Assert.Equal(3, UiFinder.VisibleTexts().Where(text => text.Contains("Prompt")).Select(text => text[^1]).Distinct().Count());
        Press(Key.Enter);
        Seconds(1);
        Assert.True(MainMenuScreen.Required.IsOpen());
    }

    [Fact]
    public void SubmitWaitsForAChoiceWhichIsTakenAsSoonAsTheQuestionComes()
    {
        Open(2);
        Use("submit");
        Choose("wrong");
        // Choosing the same answer again takes the choice back, so the submit that follows has
        // nothing to submit.
        Choose("wrong");
        Use("submit");
        Assert.False(Shows("quiz_next_question"));
        Choose("right");
        Use("submit");

        Click("quiz_next_question");
        // Shorter than the wait in Next, as the choice must be accepted soon after the question
        // appears.
        Seconds(0.9f);
        Choose("right");
        Use("submit");
        Next();
        Assert.True(Shows("100%"));
    }

    [Fact]
    public void AQuestionThatIsAskedAgainCountsWithItsFirstAnswer()
    {
        Open(2);
        Presenter.TEST_AnswerCurrentQuestionIncorrect();
        Presenter.ShowNextQuestion();
        Seconds(1.5f);
        // Going back asks the first question again. It is now answered correctly, yet its earlier
        // wrong answer counts, which leaves one of two.
        Presenter.ShowPreviousQuestion();
        foreach (string counter in (string[])["1 of 2", "2 of 2"])
        {
            Seconds(1.5f);
            Assert.True(Shows(counter));
            Presenter.TEST_AnswerCurrentQuestionCorrect();
            Presenter.ShowNextQuestion();
        }
        Seconds(1.5f);
        Assert.True(Shows("50%"));
    }

    [Fact]
    public void ADoubleClickNeitherAnswersNorSkipsTwice()
    {
        Open(2);
        foreach (string counter in (string[])["1 of 2", "2 of 2"])
        {
            Choose("right");
            // The place is kept because the button that leads on appears where submit was. The
            // second click of a pair would hit it if it were not held off.
            var place = UiFinder.Find("submit")!.Value.Center;
            // The first pair submits and must leave the verdict standing. The second pair goes on
            // and must not act on what comes next.
            foreach (bool showsVerdict in (bool[])[true, false])
            {
                Click(place);
                Seconds(0.15f);
                Click(place);
                Seconds(1.5f);
                Assert.Equal(showsVerdict, Shows(counter) && Shows("Correct!"));
            }
        }
        Assert.True(Shows("100%"));
        Assert.Single(Hits, "Quiz | Done |");
    }

    [Theory]
    [InlineData(0.3f)]
    [InlineData(0.8f)]
    public void LeavingWhileTheResultsComeLeavesNothingForTheNextQuiz(float seconds)
    {
        Open(1);
        Choose("wrong");
        Use("submit");
        Click("quiz_next_question");
        // The two durations leave the quiz at an earlier and a later moment of the change to its
        // results.
        Seconds(seconds);
        Presenter.Open(MadeUp(2));
        Seconds(2);
        Assert.True(Shows("1 of 2") && Shows("submit") && !Shows("0%"));

        guiMenu.Required.OpenQuickview("view_skeleton");
        Seconds(1);
        // A quiz without questions must not open, so the ordinary bar stays and the model still
        // takes input.
        Presenter.Open(MadeUp(0));
        Seconds(1);
        Assert.True(!Shows("submit") && Shows("systems") && InputGate.Lets(InputKinds.Model));
    }

    [Fact]
    public void AChangeOfLanguageKeepsOrderAndSelection()
    {
        StartOn();
        var quiz = Shipped[0];
        Presenter.Open(quiz);
        Seconds(1);
        // The order of questions is not known here, so the one on screen is found by its prompt.
        var question = quiz.Quiz.Questions.Cast<VeltisMultipleChoiceQuestion>().Single(each => Shows(each.Prompt));
        char letter = Choose(question.CorrectAnswer);
        string english = question.Prompt;

        LocalizationManager.Required.ChangeLanguage("de");
        Use("submit");
        Assert.NotEqual(english, question.Prompt);
        // The question now reads in German, while the letter is the one noted before. A new
        // shuffle or a lost selection would fail here or at the submit.
        Assert.True(Shows(question.Prompt) && Shows($"{letter}. {question.CorrectAnswer}"));
        Assert.Contains(Hits, hit => hit.StartsWith("Quiz | Submit Correct"));
    }

    [Theory]
    [InlineData("small phone")]
    [InlineData("small phone, landscape")]
    public void TheLongestQuestionCanBeReadWhole(string screen)
    {
        StartOn(screen);
        Assert.Empty(LayoutWalk.Faults(() =>
        {
            // Length is the characters of the prompt and of all its answers together. The question
            // is made the only one of a quiz and submitted, so the layout is judged with the
            // verdict in place.
            var longest = Shipped.SelectMany(quiz => quiz.Quiz.Questions).Cast<VeltisMultipleChoiceQuestion>()
                .MaxBy(question => question.Prompt.Length + question.PossibleAnswers.Sum(answer => answer.Length))!;
            Presenter.LoadQuiz(new("", "longest", longest.Title, "", "", [longest]), 0);
            Presenter.SubmitAnswer();
            Seconds(0.6f);
            return Presenter.Object.AsUi();
        }));
    }

    [Fact]
    public void EnterSubmitsTheAnswerThatALetterHasChosenWhereverTabWas()
    {
        Open(1);
        string right = UiFinder.VisibleTexts().Single(text => text.EndsWith(". right"));
        Press(Key.Tab);
        // If the right answer is row a, Tab is pressed once more to move the focus on, so that
        // Enter has to follow the chosen letter and not the focus.
        if (right[0] == 'a') Press(Key.Tab);
        Assert.NotNull(World.Find("Focus Ring"));
        // The cast relies on letter keys having the codes of small letters.
        Press((Key)right[0]);
        Press(Key.Enter);
        Seconds(0.5f);
        Assert.True(Shows("Correct!"));
    }

    [Fact]
    public void TheResultsAreScrolledByKeys()
    {
        // Enough questions to make the results longer than their view, without which the keys
        // would have nothing to scroll.
        const int Questions = 12;
        Open(Questions);
        for (int i = 0; i < Questions; i++)
        {
            Presenter.TEST_AnswerCurrentQuestionIncorrect();
            Presenter.ShowNextQuestion();
            Seconds(1.5f);
        }
        Press(Key.Tab);
        var list = Presenter.resultsScreen.Object.GetInChildren<ScrollView>()!;
        var places = new List<float> { list.VerticalPosition };
        foreach (var key in (Key[])[Key.PageDown, Key.End, Key.PageUp, Key.Home])
        {
            Press(key);
            places.Add(list.VerticalPosition);
        }
        // Position 1 is the top and 0 the bottom. The list holds the start, then the place after
        // PageDown, End, PageUp and Home, so the odd entries lie in between.
        Assert.Equal((1, 0, 1), (places[0], places[2], places[4]));
        Assert.All([places[1], places[3]], place => Assert.InRange(place, 0.01f, 0.99f));
    }

    /// <summary>
    /// The bar separates the wrong answers, so each question has three rows: right, wrong and
    /// other. Zero questions give an empty quiz.
    /// </summary>
    private static MultipleChoiceQuiz MadeUp(int questions) => new("", "made_up", "Made up", "", "",
        [.. Enumerable.Range(0, questions)
            .Select(i => new VeltisMultipleChoiceQuestion($"q{i}", "Made up", $"Prompt {i}", "right", "wrong|other"))]);

    /// <summary>
    /// Rows read like "b. right" and their letters vary, so the row is found by its ending. Returns
    /// the letter; no match or more than one throws.
    /// </summary>
    private static char Choose(string answer)
    {
        string row = UiFinder.VisibleTexts().Single(text => text.EndsWith(". " + answer));
        Use(row);
        return row[0];
    }

    private static void Next()
    {
        Click("quiz_next_question");
        Seconds(1.5f);
    }

    private void Open(int questions)
    {
        StartOn();
        Presenter.Open(MadeUp(questions));
        Seconds(0.5f);
    }
}
