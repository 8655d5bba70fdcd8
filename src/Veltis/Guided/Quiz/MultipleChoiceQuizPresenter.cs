/*
 * Runs a multiple-choice quiz from its first question to the results. LoadQuiz clears the last
 * run, draws the order and empties the results; ShowQuestion then fills the one panel that all
 * questions share. The panel's buttons lead back to SubmitAnswer, ShowAnswer and ShowNextQuestion,
 * and its verdicts go to resultsScreen. Moves between cards are tasks held in m_currentAnimation,
 * which Play replaces and StopAnimating brings to their end state. The quiz counts as active while
 * CurrentQuiz is set, and m_currentQuestionIndex is a place in m_questionOrder, not in the quiz.
 */
namespace Veltis.Guided;

public interface IQuizPresenter
{
    void LoadQuiz(MultipleChoiceQuiz quiz);
    void ShowQuestion(int questionNumber);
    void ExitAndCleanUp();
    void ShowNextQuestion();
    void ShowPreviousQuestion();
    void SubmitAnswer();
    void ShowAnswer();
    void ShowResults();
}

/// <summary>Plays a multiple-choice quiz on a page of its own: the questions in a new order each time, then the results.</summary>
public sealed partial class MultipleChoiceQuizPresenter : Singleton<MultipleChoiceQuizPresenter>, IQuizPresenter, IMode
{
    public const string Path = "universal_assets/prefabs/Quiz/Presenter";

    private const float m_animationDuration = 0.55f, SlideShare = 1.25f;

    private readonly UiRect container, contentContainer;
    private readonly Clip slide;
    private MultipleChoiceQuestionContainer? m_questionContentContainer;
    /// <summary>
    /// Set while cards move. AnimateToQuestion clears it on arrival, which tells StopAnimating that
    /// nothing is left to finish.
    /// </summary>
    private TaskHandle? m_currentAnimation;
    private int[] m_questionOrder = [];
    private int m_currentQuestionIndex = -1;
    private bool m_showingResults;

    private MultipleChoiceQuizPresenter(UiRect root)
    {
        container = root.AddFill("Page", "page").Stretch().Hidden().Rect;
        contentContainer = container.AddChild("Room").Stretch().Masked();
        resultsScreen = MultipleChoiceResults.AddTo(contentContainer, DoneButtonHandler);
        slide = new(this);
    }

    public MultipleChoiceQuiz? CurrentQuiz { get; private set; }
    public MultipleChoiceResults resultsScreen { get; }

    public bool IsActive => CurrentQuiz != null;
    public bool IsOn => IsActive;
    public ModeRank Rank => ModeRank.Story;
    public ModeTraits Traits => QuizManager.QuizTraits | ModeTraits.NoToolBar;
    public string HelpTopic => "ob_quizzes";

    private int QuestionCount => m_questionOrder.Length;

    /// <summary>
    /// With the order [2, 0, 1], index 0 is the quiz's question 2. Needs a loaded quiz and an index
    /// that is not -1.
    /// </summary>
    private VeltisMultipleChoiceQuestion CurrentQuestion => CurrentQuiz!.Quiz[m_questionOrder[m_currentQuestionIndex]];

    /// <summary>
    /// Made on first use and then kept, so its callbacks are attached only once.
    /// </summary>
    private MultipleChoiceQuestionContainer Panel => m_questionContentContainer ??= NewPanel();

    /// <summary>The way in for the user. A quiz without questions does not open, and all stays as it is.</summary>
    public void Open(MultipleChoiceQuiz quiz, Action? report = null)
    {
        if (quiz.Quiz.Questions.Count > 0) ContentLauncher.Required.Open(new(() => LoadQuiz(quiz, 0)) { Report = report });
    }

    /// <summary>
    /// Shows no question by itself. The last run is cleared before the check, so a quiz without
    /// questions leaves the presenter inactive.
    /// </summary>
    public void LoadQuiz(MultipleChoiceQuiz quiz)
    {
        ExitAndCleanUp();
        if (quiz.Quiz.Questions.Count == 0) return;
        // The registered record is the one that follows the language.
        CurrentQuiz = MultipleChoiceQuizLoader.Required.GetUpdatedContent(quiz) ?? quiz;
        // Drawn from the record just registered as CurrentQuiz, since CurrentQuestion uses these
        // numbers to look into that one.
        DetermineQuestionOrder(CurrentQuiz.Quiz);
        resultsScreen.StartOver(CurrentQuiz);
        SelectionFunctions.Required.deselectAll();
    }

    public void LoadQuiz(MultipleChoiceQuiz quiz, int startingQuestionIndex)
    {
        LoadQuiz(quiz);
        // Does nothing if the quiz was empty, because ShowQuestion returns when none is active.
        ShowQuestion(startingQuestionIndex);
    }

    /// <param name="questionNumber">A place in this run's order.</param>
    public void ShowQuestion(int questionNumber)
    {
        if (!IsActive || questionNumber < 0 || questionNumber >= QuestionCount) return;
        container.Object.SetActive(true);
        // Undoes what a slide that was cut short has done to opacity and position.
        Panel.Faded(1).Rect.X = 0;
        Panel.Object.SetActive(true);
        Fill(questionNumber);
        // Comes after Fill, which leaves the rows disabled.
        TakeInput();
    }

    /// <summary>
    /// Uses the field and not Panel, so that a call before the first question does not build one.
    /// </summary>
    public void SubmitAnswer() => m_questionContentContainer?.SubmitAnswer();

    public void ShowAnswer() => m_questionContentContainer?.ShowCorrectAnswer();

    public void ShowNextQuestion()
    {
        // The new card takes answers while it still slides in, so a press on its next button can
        // come before the move has ended; it is ignored.
        if (!IsActive || m_showingResults || m_currentAnimation is { IsRunning: true }) return;
        PemrodAnalyticsWrapper.doEventHit("Quiz", m_currentQuestionIndex + 1 < QuestionCount ? "Next Question" : "Done");
        GoOn();
    }

    /// <summary>Asks the question before once more. Only the first answer to it counts.</summary>
    public void ShowPreviousQuestion()
    {
        if (m_currentQuestionIndex > 0 && !m_showingResults) Play(AnimateToQuestion(-1));
    }

    public void ShowResults()
    {
        if (IsActive && !m_showingResults) Play(StartShowingResults());
    }

    public VeltisMultipleChoiceQuestion? GetQuestionBasedOnID(string questionID) => CurrentQuiz?.GetQuestionWithID(questionID);

    /// <summary>The quiz stays behind the menu until other content opens.</summary>
    public void DoneButtonHandler() => MainMenuScreen.Required.MenuButton();

    public void Leave(bool replay) => ExitAndCleanUp();

    public void ExitAndCleanUp()
    {
        // Comes first, while the quiz is still set: once CurrentQuiz is null, StopAnimating
        // returns early and keeps the old handle.
        StopAnimating();
        (CurrentQuiz, m_questionOrder, m_currentQuestionIndex, m_showingResults) = (null, [], -1, false);
        resultsScreen.StartOver(null);
        container.Object.SetActive(false);
    }

    /// <summary>Leaves a card that is on its way where it would have ended.</summary>
    public void StopAnimating()
    {
        m_currentAnimation?.Stop();
        slide.Clear();
        if (!IsActive || m_currentAnimation == null) return;
        m_currentAnimation = null;
        // AnimateToQuestion changes the index before the card moves, so this shows the question
        // that was on its way. It is filled afresh, with a new order of choices and no answer.
        if (!m_showingResults) ShowQuestion(m_currentQuestionIndex);
        else
        {
            Panel.Object.SetActive(false);
            resultsScreen.Faded(1).Show();
        }
    }

    public void TEST_AnswerCurrentQuestionCorrect()
    {
        Panel.TEST_SelectCorrectAnswer();
        SubmitAnswer();
    }

    public void TEST_AnswerCurrentQuestionIncorrect()
    {
        Panel.TEST_SelectIncorrectAnswer();
        SubmitAnswer();
    }

    public void TEST_ShowCorrectAnswer() => ShowAnswer();

    /// <summary>
    /// Goes on without the checks and the analytics of ShowNextQuestion, and ends when the move has
    /// ended.
    /// </summary>
    public IEnumerator<Wait> TEST_ShowNextQuestion()
    {
        if (!IsActive) yield break;
        GoOn();
        yield return Wait.For(m_currentAnimation!);
    }

    /// <summary>
    /// Empties and hides the results, but CurrentQuiz stays set, so the mode remains active.
    /// </summary>
    public void TEST_CloseResults() => resultsScreen.StartOver(CurrentQuiz);

    protected override void Wake() => ContentModes.Register(this);

    protected override void Begin()
    {
        InputGate.Close(this, "a quiz covers the model", InputKinds.Model, when: () => IsActive);
        MultipleChoiceQuizLoader.Required.onContentLoaderUpdateComplete.Add(this, LanguageChangeHandler);
        ToolBar.Current.Drawers.Add(new(() => IsActive, control => control.Object.IsWithin(Object)));
    }

    protected override void Step()
    {
        if (IsActive) contentContainer.Stretch(ScreenRoom.Taken);
    }

    [Template(Path), CanvasPart(Order = CanvasOrder.InfoBox + 50)]
    private static SceneObject Build()
    {
        var root = new SceneObject("Multiple Choice Quiz").AsUi().Stretch();
        return root.Object.Add(new MultipleChoiceQuizPresenter(root)).Object;
    }

    private MultipleChoiceQuestionContainer NewPanel()
    {
        var panel = Templates.Instantiate(MultipleChoiceQuestionContainer.Path,
            contentContainer.Object)!.Get<MultipleChoiceQuestionContainer>()!;
        ConfigureQuestionCallbacks(panel);
        return panel;
    }

    private void ConfigureQuestionCallbacks(MultipleChoiceQuestionContainer panel)
    {
        // One guard serves all three buttons, since they replace each other: after a press on
        // submit at 10.0 s, a press on next at 10.3 s is dropped.
        var guard = new DoubleClickGuard();
        panel.SubmitButton.button.Clicked.Add(guard.Around(SubmitAnswer));
        panel.ShowAnswerButton.button.Clicked.Add(guard.Around(ShowAnswer));
        panel.NextQuestionButton.button.Clicked.Add(guard.Around(ShowNextQuestion));
        panel.onQuestionAnswered.Add(this, resultsScreen.CreateQuestionResult);
    }

    private void DetermineQuestionOrder(Quiz quiz)
    {
        var numbers = Enumerable.Range(0, quiz.Questions.Count);
        m_questionOrder = [.. quiz.Randomized ? numbers.Shuffle() : numbers];
    }

    private void LanguageChangeHandler()
    {
        // The index is -1 until a question is shown, and CurrentQuestion cannot be read before
        // that.
        if (m_currentQuestionIndex < 0) return;
        Panel.UpdateQuestionContent(CurrentQuestion);
        resultsScreen.UpdateText();
    }

    /// <summary>
    /// Of 5 questions, index 3 leads to question 4, and index 4 leads to the results.
    /// </summary>
    private void GoOn() => Play(m_currentQuestionIndex + 1 < QuestionCount ? AnimateToQuestion(1) : StartShowingResults());

    private void Play(IEnumerator<Wait> animation)
    {
        // Two tasks at once would both move the same panel.
        m_currentAnimation?.Stop();
        m_currentAnimation = StartTask(animation);
    }

    private void Fill(int questionNumber)
    {
        m_currentQuestionIndex = questionNumber;
        // Clears the old selection and verdict, which DisplayContentForQuestion does not touch.
        // The index is set before, as CurrentQuestion reads it.
        Panel.Reset();
        Panel.DisplayContentForQuestion(questionNumber, QuestionCount, CurrentQuestion);
    }

    private void TakeInput()
    {
        Panel.EnableAnswerInput();
        Panel.EnableButtonInput();
    }

    /// <summary>From and to -1, left of the screen, 0, in its place, and 1, right of it.</summary>
    private Wait Slide(float from, float to)
    {
        // Input stays off until TakeInput is called, so an old card cannot be used on its way out.
        Panel.DisableButtonInput();
        // At place -0.5 a panel 1000 wide stands at -625 with half its opacity; at -1 it is at
        // -1250 and invisible.
        return Wait.For(slide.Clear()
            .Add(from, to, m_animationDuration, place => Panel.Faded(1 - Math.Abs(place)).Rect.X = place * SlideShare * Panel.Rect.Width)
            .Play());
    }

    private IEnumerator<Wait> AnimateToQuestion(int direction)
    {
        m_currentQuestionIndex += direction;
        // Forward, the old card leaves to the left and the new one comes from the right; a
        // direction of -1 turns both around.
        yield return Slide(0, -direction);
        Fill(m_currentQuestionIndex);

        // Who reads fast answers while the card still comes to rest.
        var arrival = Slide(direction, 0);
        // Has to follow the call of Slide, which switches the input off.
        TakeInput();
        yield return arrival;
        m_currentAnimation = null;
    }

    private IEnumerator<Wait> StartShowingResults()
    {
        // Set before the first wait, so that next, previous and a second call for the results are
        // refused from here on, and StopAnimating knows which card to end with.
        m_showingResults = true;
        yield return Slide(0, -1);
        Panel.Object.SetActive(false);
        // The results can be neither seen nor pressed until they have faded in.
        resultsScreen.Faded(0).With((FadeGroup card) => card.Interactable = false).Show();
        yield return Wait.For(slide.Clear().Add(0, 1, m_animationDuration, alpha => resultsScreen.Faded(alpha)).Play());
        resultsScreen.With((FadeGroup card) => card.Interactable = true);
        PemrodAnalyticsWrapper.doEventHit("Quiz", "Results: " + CurrentQuiz!.Quiz.Title, resultsScreen.Percentage);
    }
}
