/*
 * Plays quizzes unattended by calling the presenter's TEST_ methods in place of clicks. TakeEach
 * goes through the quizzes one after another; for each, BeginTakingSingleQuiz answers the
 * questions, moves on and waits at the results. The two m_continue fields are gates that the pause
 * options shut and the Continue methods open.
 */
namespace Veltis.Guided;

/// <summary>For developers and tests: plays multiple-choice quizzes to their results without a user.</summary>
[MainScenePart]
public sealed class MultipleChoiceQuizTaker : Singleton<MultipleChoiceQuizTaker>
{
    private const float ReadingSeconds = 0.5f, SecondsBeforeAnswer = 0.25f;

    private TaskHandle? run;
    private bool m_continueToNextQuestion = true, m_continueToNextQuiz = true;

    public bool SelectCorrectAnswers { get; set; } = true;

    /// <summary>After a wrong answer.</summary>
    public bool ShowCorrectAnswer { get; set; } = true;

    public bool PauseOnResults { get; set; }
    public bool PauseOnQuestion { get; set; }

    public bool IsTaking => run != null;

    private static MultipleChoiceQuizPresenter Presenter => MultipleChoiceQuizPresenter.Required;

    public void TakeAllQuizzes() => Take(MultipleChoiceQuizLoader.Required.GetAllContent());

    public void TakeSingleQuiz(MultipleChoiceQuiz quiz) => Take([quiz]);

    /// <summary>
    /// Opens the gate only during a run; otherwise the field keeps its value.
    /// </summary>
    public void ContinueToNextQuestion() => m_continueToNextQuestion |= IsTaking;

    public void ContinueToNextQuiz() => m_continueToNextQuiz |= IsTaking;

    /// <summary>The quiz stays as far as it has come, behind the menu.</summary>
    public void Stop()
    {
        if (run == null) return;
        run.Stop();
        // The presenter's moves are tasks of its own, which stopping this run does not end.
        Presenter.StopAnimating();
        (run, m_continueToNextQuestion, m_continueToNextQuiz) = (null, false, false);
        MainMenuScreen.Required.AnimateIn();
    }

    private void Take(List<MultipleChoiceQuiz> quizzes) => ContentLauncher.Required.Open(new(() =>
    {
        run?.Stop();
        run = StartTask(TakeEach(quizzes));
    }));

    private IEnumerator<Wait> TakeEach(List<MultipleChoiceQuiz> quizzes)
    {
        foreach (var quiz in quizzes) yield return Wait.For(BeginTakingSingleQuiz(quiz));
        // By the next frame run has been set, even if the list was empty; while it is null, Stop
        // does nothing.
        yield return Wait.NextFrame;
        Stop();
    }

    private IEnumerator<Wait> BeginTakingSingleQuiz(MultipleChoiceQuiz quiz)
    {
        Presenter.LoadQuiz(quiz, 0);
        if (!Presenter.IsActive) yield break;
        yield return Wait.Seconds(ReadingSeconds);
        // If the quiz is closed meanwhile, the count is null, and the comparison is false and ends
        // the loop.
        for (int i = 0; i < Presenter.CurrentQuiz?.Quiz.Questions.Count; i++)
        {
            yield return Wait.For(Answer());
            if (PauseOnQuestion) yield return Wait.Until(() => m_continueToNextQuestion);
            // Shuts the gate behind each question while pausing, so one call lets one question
            // through.
            m_continueToNextQuestion &= !PauseOnQuestion;
            // After the last question this leads to the results.
            yield return Wait.For(Presenter.TEST_ShowNextQuestion());
        }
        m_continueToNextQuiz = !PauseOnResults;
        yield return Wait.Until(() => m_continueToNextQuiz);
        Presenter.TEST_CloseResults();
    }

    private IEnumerator<Wait> Answer()
    {
        if (SelectCorrectAnswers)
        {
            Presenter.TEST_AnswerCurrentQuestionCorrect();
            yield break;
        }
        Presenter.TEST_AnswerCurrentQuestionIncorrect();
        if (!ShowCorrectAnswer) yield break;
        yield return Wait.Seconds(SecondsBeforeAnswer);
        Presenter.TEST_ShowCorrectAnswer();
    }
}
