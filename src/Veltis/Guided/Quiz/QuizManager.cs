/*
 * Runs a quiz as a chain of states, from asking through a verdict to the next question or the
 * results. DoQuizStuff hands the quiz to the launcher, StartQuiz shuffles it and InitCurrQuestion
 * shows its view; SubmitAnswer, RetryQuestion, SelectCorrectAnswerButton and GoToNextQuestion then
 * move it on, each checking that the state allows the step. They pass through Enter, which stores
 * the state, decides whether taps count and raises changed. Since listeners read scores, tries and
 * the last answer on that signal, those fields have to be set before Enter is called.
 */
namespace Veltis.Guided;

/// <summary>
/// The order matters: IsQuestionSubmitted takes the values between AskingQuestion and
/// ShowingQuizResults, so a new verdict belongs between those two.
/// </summary>
public enum QuizState
{
    AskingQuestion, AnswerSubmittedIncorrect, AnswerSubmittedCorrect, AnswerSubmittedOutOfTries, ShowAnswerPressed, ShowingQuizResults,
    NoCurrentQuiz,
}

/// <summary>Runs the quiz in which the user finds structures on the model, with three tries for each.</summary>
[MainScenePart]
public sealed partial class QuizManager : Singleton<QuizManager>, IInfoBoxSource, IStagedMode, IChoiceMode
{
    /// <summary>Nothing that could give an answer away, or that would be lost with the next question.</summary>
    internal const ModeTraits QuizTraits = ModeTraits.OwnView | ModeTraits.NoHistory | ModeTraits.NoMultiSelect | ModeTraits.NoSharing
        | ModeTraits.NoSaving | ModeTraits.NoSexChange | ModeTraits.NoNotes | ModeTraits.NoFullScreen;

    private const int Tries = 3;

    /// <summary>
    /// questionIdx equals the number of questions while results are shown. remainingTries drops to
    /// 0 once a question is settled, which also keeps TakeNextGuess from reopening it.
    /// </summary>
    private int remainingTries, questionIdx = -1, correctQuestions;
    private bool lastAnswerCorrect;
    /// <summary>
    /// The quickviewsSelection from before the quiz, which ExitQuiz puts back.
    /// </summary>
    private string lastSystem = "";

    public QuizObject? chosenQuiz { get; private set; }
    public QuizState quizState { get; private set; } = QuizState.NoCurrentQuiz;

    /// <summary>The id of the structure that was submitted last.</summary>
    public string lastAnswer { get; private set; } = "";

    /// <summary>Raised after every step of the quiz.</summary>
    public Signal changed { get; } = new();

    public bool IsOn => IsQuizActive();
    public ModeRank Rank => ModeRank.Story;
    public ModeTraits Traits => QuizTraits;
    public string HelpTopic => "ob_quizzes";
    public string ScreenName => "Quiz View";
    public string ExitMode => "quiz";
    /// <summary>
    /// Needs a chosen quiz, so it may be read only while the mode is on.
    /// </summary>
    public Vector2 Stage => chosenQuiz!.stage;
    public string Title => GetQuizName();
    public InfoBoxTraits BoxTraits => InfoBoxTraits.HidesNames | InfoBoxTraits.HasControls;

    public VisibilityButtons? Buttons =>
        IsShowingResults() ? VisibilityButtons.Exit : VisibilityButtons.Fade | VisibilityButtons.Hide | VisibilityButtons.SelectOthers;

    /// <summary>What the quiz asks for, in the order of the picture, as that of the questions would tell which is right.</summary>
    public IReadOnlyList<SceneObject> Choices
    {
        // Offers one piece for each question of the quiz, not just the current one, so the answer
        // is mixed with others. A question with no visible piece adds nothing, and two questions
        // with the same piece add it once.
        get
        {
            if (!IsAskingQuestion()) return [];
            var camera = ObjectInspectionCamera.Required.MainCamera;
            return
            [
                .. chosenQuiz!.questions.Select(LargestPieceInView).OfType<SceneObject>().Distinct()
                    .OrderByDescending(piece => camera.WorldToScreen(piece.Get<Renderer>()!.Bounds.Center).Y),
            ];
        }
    }

    /// <summary>A pair goes by one name, without its sides.</summary>
    public string NameOfAnswer
    {
        // Suppose WithoutSide turns "Left Femur" and "Right Femur" into "Femur". If the names are
        // these two and "Femur", the plain name is dropped, two remain, and both shrink to a
        // single "Femur". If they are only "Left Femur" and "Femur", one remains and keeps its
        // side. Different names are joined with semicolons.
        get
        {
            var names = GetCurrentQuestion()!.answers.Select(StructureManager.GetStructureName).OfType<string>().Distinct().ToArray();
            // The only piece of a group bears the group's name, but no side.
            string[] sided = [.. names.Where(name => !names.Any(other => other != name && StructureTexts.WithoutSide(other) == name))];
            return string.Join("; ", sided.Length > 1 ? sided.Select(StructureTexts.WithoutSide).Distinct() : sided);
        }
    }

    private static SelectionFunctions Selection => SelectionFunctions.Required;

    public InfoBoxState NewState() => new InfoBoxQuizState();

    public bool IsQuizActive() => quizState != QuizState.NoCurrentQuiz;

    public bool IsAskingQuestion() => quizState == QuizState.AskingQuestion;

    public bool IsQuestionSubmittedCorrect() => quizState == QuizState.AnswerSubmittedCorrect;

    public bool IsQuestionSubmittedIncorrect() => quizState == QuizState.AnswerSubmittedIncorrect;

    public bool IsQuestionSubmittedOutOfTries() => quizState == QuizState.AnswerSubmittedOutOfTries;

    public bool IsShowAnswerPressed() => quizState == QuizState.ShowAnswerPressed;

    public bool IsQuestionSubmitted() => quizState is > QuizState.AskingQuestion and < QuizState.ShowingQuizResults;

    public bool IsShowingResults() => quizState == QuizState.ShowingQuizResults;

    public bool WasLastQuestionCorrect() => lastAnswerCorrect;

    public int TriesRemaining() => remainingTries;

    public int QuestionNumber() => questionIdx + 1;

    public int GetCurrentQuizQuestionCount() => chosenQuiz?.questions.Count ?? 0;

    public int GetNumberOfCorrectQuestions() => correctQuestions;

    /// <summary>
    /// Gives null without a quiz and also for an index before the first or past the last question,
    /// as during the results.
    /// </summary>
    public QuizQuestionObject? GetCurrentQuestion() => chosenQuiz?.questions.ElementAtOrDefault(questionIdx);

    public string GetQuizName() => chosenQuiz?.name ?? "";

    /// <summary>The way in for the user. A quiz without questions does not open, and all stays as it is.</summary>
    public bool DoQuizStuff(QuizObject displayObj, Action? report = null)
    {
        if (displayObj.questions.Count == 0) return false;
        // Starting is left to the launcher, so true means that the quiz was handed over.
        ContentLauncher.Required.Open(new(() => StartQuiz(displayObj))
        {
            Report = () =>
            {
                report?.Invoke();
                guiMenu.Required.GoToScreenAnalytics();
            },
        });
        return true;
    }

    /// <summary>The running quiz begins anew.</summary>
    public void StartQuiz()
    {
        // chosenQuiz is still set while results are shown, so a finished quiz can be repeated
        // until it is left. The questions are shuffled again.
        if (chosenQuiz != null) StartQuiz(chosenQuiz);
    }

    public void StartQuiz(QuizObject quiz)
    {
        if (quiz.questions.Count == 0) return;
        Selection.deselectAll();
        // A gender other than Male, an empty one included, is shown on the female body.
        GenderController.Required.Borrow(quiz.gender == GenderController.Male ? GenderController.Male : GenderController.Female);
        ToolBar.Current.SetExitMode(ExitMode);
        HistoryManager.Required.HaltHistory(false);

        // Sattolo's shuffle: no question keeps its place.
        var questions = quiz.questions;
        for (int i = questions.Count - 1; i > 0; i--)
        {
            // j is always below i, so the question at i has to move. With A, B, C and j = 0 both
            // times, the order becomes C, B, A and then B, C, A. The quiz's own list is reordered,
            // and a single question stays where it is.
            int j = Random.Shared.Next(i);
            (questions[i], questions[j]) = (questions[j], questions[i]);
        }
        // Must come before InitCurrQuestion, since PlayView empties quickviewsSelection. On a
        // restart the value is already empty, so the one saved at the first start is kept.
        if (!IsQuizActive()) lastSystem = ViewLoader.Required.quickviewsSelection;
        (chosenQuiz, questionIdx, correctQuestions) = (quiz, 0, 0);
        // The state has to be AskingQuestion before the modes are told, as IsOn depends on it.
        InitCurrQuestion();
        ContentModes.Changed.Raise();
    }

    public void Choose(SceneObject choice)
    {
        // Only selects the piece; it counts as an answer when SubmitAnswer is called.
        Selection.deselectAll(SelectionFunctions.DoNotUpdateContentBox);
        Selection.selectObject(choice);
    }

    public void SubmitAnswer()
    {
        if (!IsAskingQuestion()) return;
        var selected = Selection.LastSelectedObject;
        // Submitting with nothing selected stores an empty id and counts as a wrong answer, so it
        // costs a try.
        lastAnswer = selected == null ? "" : UtilityFunctions.getID(selected);
        lastAnswerCorrect = selected != null && IsAnswer(selected);
        // From three tries, the first and second wrong answers leave 2 and 1 and allow another go;
        // the third leaves 0 and reveals the answer. A right answer sets the tries to 0 at once.
        if (lastAnswerCorrect)
        {
            (correctQuestions, remainingTries) = (correctQuestions + 1, 0);
            Enter(QuizState.AnswerSubmittedCorrect);
        }
        else if (--remainingTries > 0) Enter(QuizState.AnswerSubmittedIncorrect);
        else SelectCorrectAnswer(QuizState.AnswerSubmittedOutOfTries);
    }

    public void RetryQuestion()
    {
        // The tries already used stay used, and the view and selection are left as they are.
        if (IsQuestionSubmittedIncorrect()) Enter(QuizState.AskingQuestion);
    }

    public void SelectCorrectAnswerButton()
    {
        // Gives up the tries that are left; the question does not add to the correct ones.
        if (IsQuestionSubmittedIncorrect()) SelectCorrectAnswer(QuizState.ShowAnswerPressed);
    }

    public void GoToNextQuestion()
    {
        if (!IsQuestionSubmitted()) return;
        // After the last question the index stays one past the end until the quiz is left or
        // restarted.
        if (++questionIdx < GetCurrentQuizQuestionCount())
        {
            InitCurrQuestion();
            return;
        }
        // StartQuiz turns away a quiz without questions, so the count is not 0. The score is
        // rounded before it is sorted: 3 of 4 gives 75, which is not below 75 and so falls in the
        // band up to 90%.
        int score = (int)Math.Round(100.0 * correctQuestions / GetCurrentQuizQuestionCount());
        PemrodAnalyticsWrapper.doEventHit("Quiz Controls", "Quiz: Completed with score", score switch
        {
            <= 50 => "Scored <= 50%",
            < 75 => "Scored between 50% and 75%",
            < 90 => "Scored between 75% and 90%",
            _ => "Scored >= 90%",
        });
        Enter(QuizState.ShowingQuizResults);
    }

    public void Leave(bool replay)
    {
        if (replay) ExitQuizAndGoToMenu();
        else ExitQuiz();
    }

    public void ExitQuiz()
    {
        // Makes a second call harmless, which would otherwise reset the exit mode and selection of
        // whatever is open.
        if (!IsQuizActive()) return;
        (chosenQuiz, questionIdx, correctQuestions) = (null, 0, 0);
        Selection.deselectAll();
        ViewLoader.Required.quickviewsSelection = lastSystem;
        ToolBar.Current.SetExitMode("view");
        // Comes last, so that listeners find the quiz already cleared; it also lets taps count
        // again.
        Enter(QuizState.NoCurrentQuiz);
    }

    public void ExitQuizAndGoToMenu()
    {
        // Does nothing if no quiz runs, but the return to the menu still follows.
        ExitQuiz();
        guiMenu.Required.ReturnToLastMenuScreen();
    }

    private void Enter(QuizState state)
    {
        // The state is set first because the next step reads it. Taps are ignored after a right
        // answer, a shown answer or the last try, but not after a wrong answer with tries left, as
        // TakeNextGuess waits for a tap then.
        quizState = state;
        // What the verdict speaks of stays lit.
        Selection.IgnoresTaps = IsQuestionSubmitted() && !IsQuestionSubmittedIncorrect();
        changed.Raise();
    }

    /// <summary>Whoever taps something else after a wrong answer is trying again.</summary>
    private void TakeNextGuess()
    {
        // Runs at each edit of the selection, with or without a quiz; RetryQuestion's own check
        // lets it act only after a wrong answer. Selecting the same structure again is not a new
        // guess.
        if (remainingTries > 0 && Selection.LastSelectedObject is { } guess && UtilityFunctions.getID(guess) != lastAnswer) RetryQuestion();
    }

    private void PlayView()
    {
        ViewLoader.Required.quickviewsSelection = "";
        ViewLoader.Required.executeView(new(chosenQuiz!.timeline, chosenQuiz.id, chosenQuiz.name) { gender = chosenQuiz.gender });
    }

    private void InitCurrQuestion()
    {
        // The view is played afresh for each question, so what the user did to the last one does
        // not carry over.
        PlayView();
        remainingTries = Tries;
        Enter(QuizState.AskingQuestion);
    }

    /// <summary>The question's answers, and their twins in the body of the other sex.</summary>
    private static string[] AnswersTo(QuizQuestionObject question) =>
        [.. question.answers.SelectMany(id => GenderController.TwinsOf(id).Prepend(id))];

    /// <summary>
    /// Size is the diagonal of the piece's bounds. An id that is not found adds no pieces, and the
    /// result is null if none is visible.
    /// </summary>
    private static SceneObject? LargestPieceInView(QuizQuestionObject question) => AnswersTo(question)
        .SelectMany(id => XMLFunctions.Required.Find(id)?.GetAllInChildren<Renderer>() ?? [])
        .Where(piece => BodyHighlightManager.Required.IsVisible(piece.Object))
        .MaxBy(piece => piece.Bounds.Size.Length())?.Object;

    /// <summary>
    /// Compares the ids of the selected object's whole lineage, so a piece is right as well if the
    /// answer is a group it belongs to.
    /// </summary>
    private bool IsAnswer(SceneObject selected) =>
        UtilityFunctions.Lineage(selected).Select(obj => UtilityFunctions.getID(obj)).Intersect(AnswersTo(GetCurrentQuestion()!)).Any();

    private void SelectCorrectAnswer(QuizState then)
    {
        Log.Message("SelectCorrectAnswer");
        // Must be 0 before anything is selected below. Selecting sets off TakeNextGuess, and after
        // "Show answer" there are still tries left and the state is still the wrong-answer one, so
        // it would take the answer for a new guess and return to asking.
        remainingTries = 0;

        // The user may have hidden the answer, or turned it away.
        PlayView();
        // The list includes the twins from the other sex's body, which are skipped here, as that
        // body is not the one shown.
        foreach (string id in AnswersTo(GetCurrentQuestion()!).Where(id => !GenderController.Required.IsObjectsGenderMismatchedWithCurrentGender(id)))
            Selection.selectObjectByID(id);
        Log.Message("SelectCorrectAnswer Done");
        Enter(then);
    }
}
