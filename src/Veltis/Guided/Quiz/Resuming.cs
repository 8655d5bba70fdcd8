/*
 * Lets both kinds of quiz be saved and taken up again. Remember stores which quiz is open and, as
 * JSON, the order of its questions by id together with the score or the answers. Resume finds the
 * quiz, opens it in the usual way and passes a callback that puts the saved run in place of the
 * fresh one. That callback needs the quiz to be open already, because it works on the current
 * quiz.
 */
namespace Veltis.Guided;

// A quiz goes on at the first question that has not been settled, in the same order and with the score so far. One whose questions
// have changed meanwhile begins anew.
public sealed partial class QuizManager : IResumedMode
{
    private const string ResumedAs = "structureQuiz";

    /// <summary>
    /// At index 3, a question answered correctly gives 4, while one still open or answered wrongly
    /// gives 3 and is asked again.
    /// </summary>
    public int Place => questionIdx + (IsQuestionSubmitted() && !IsQuestionSubmittedIncorrect() ? 1 : 0);

    void IResumedMode.Remember(SaveState state)
    {
        state.SaveQuizChange(ResumedAs, chosenQuiz!.system, chosenQuiz.id);
        state.SaveStopChange(Place);
        var order = Json.Array(chosenQuiz.questions.Select(question => (Json)question.id));
        state.contentSettings = Json.Object(("correct", correctQuestions), ("order", order)).ToString();
    }

    [ResumeStep(ResumedAs)]
    private static bool Resume(SaveState state) => Required.quizzesByID.GetValueOrDefault(state.quizID.ToLowerInvariant()) is { } quiz
        && Required.DoQuizStuff(quiz, () => Required.GoOnAt(state.stopIndex, Json.Parse(state.contentSettings) ?? Json.None));

    private void GoOnAt(int place, Json run)
    {
        var (questions, order) = (chosenQuiz!.questions, run["order"].Items.Select(id => id.Text).ToList());
        // A place equal to the number of questions is allowed and means that all are settled. When
        // the check fails, the quiz simply stays as it was just begun.
        if (place < 0 || place > questions.Count || !questions.TrueForAll(question => order.Contains(question.id))) return;
        // Sorts the quiz's own list in place: with the saved order c, a, b, question c comes
        // first.
        questions.Sort((one, other) => order.IndexOf(one.id) - order.IndexOf(other.id));
        (questionIdx, correctQuestions) = (place, Math.Clamp(run["correct"].Int, 0, place));
        // The score was limited to the settled questions: a saved 9 at place 4 becomes 4.
        Enter(place < questions.Count ? QuizState.AskingQuestion : QuizState.ShowingQuizResults);
    }
}

public sealed partial class MultipleChoiceQuizPresenter : IResumedMode
{
    public int Place => resultsScreen.AnswerCount;

    void IResumedMode.Remember(SaveState state)
    {
        state.SaveContentChange(CurrentQuiz!);
        // The order holds indices into the quiz; ids are saved instead, so the run can be matched
        // even if the questions have since moved.
        var order = Json.Array(m_questionOrder.Select(number => (Json)CurrentQuiz!.Quiz[number].ID));
        var answers = Json.Array(resultsScreen.Answers.Select(answer =>
            Json.Array(answer.SelectedAnswerIndex, answer.SelectedChoiceOrder, answer.CorrectAnswerIndex)));
        state.contentSettings = Json.Object(("order", order), ("answers", answers)).ToString();
    }

    [ResumeStep(MultipleChoiceQuiz.ContentType)]
    private static bool Resume(SaveState state)
    {
        if (MultipleChoiceQuizLoader.Required.GetContentWithID(state.ContentID) is not { Quiz.Questions.Count: > 0 } quiz) return false;
        Required.Open(quiz, () => Required.GoOnAfter(Json.Parse(state.contentSettings) ?? Json.None));
        return true;
    }

    private void GoOnAfter(Json run)
    {
        var (quiz, order) = (CurrentQuiz!.Quiz, run["order"].Items.Select(id => id.Text).ToList());
        if (!m_questionOrder.All(number => order.Contains(quiz[number].ID))) return;
        m_questionOrder = [.. m_questionOrder.OrderBy(number => order.IndexOf(quiz[number].ID))];
        // Takes no more answers than there are questions, so place stays a valid index.
        foreach (var (place, answer) in run["answers"].Items.Take(QuestionCount).Index())
        {
            var question = quiz[m_questionOrder[place]];
            // Brings a saved index into range: with four answers, 7 becomes 3 and, where -1 is the
            // least, -5 becomes -1. The lower bound is applied last, so it wins even when there
            // are no answers, where Math.Clamp would throw.
            int Choice(int field, int least) => Math.Max(least, Math.Min(answer[field].Int, question.PossibleAnswers.Count - 1));
            var (selected, chosen, right) = (Choice(0, least: -1), Choice(1, least: -1), Choice(2, least: 0));
            // A selection of -1 means no answer, so the choice order becomes -1 too. Whether the
            // answer was right is worked out again; -1 can't match, as the right index is at least
            // 0.
            resultsScreen.CreateQuestionResult(new(question.ID, place, selected, selected < 0 ? -1 : chosen, right, selected == right));
        }
        // With all five questions answered, Place is 5, so the question at index 4 is shown and
        // the results follow. Place has to be read after the loop, which restores the answers it
        // counts.
        ShowQuestion(Math.Min(Place, QuestionCount - 1));
        if (Place == QuestionCount) ShowResults();
    }
}
