namespace Veltis.Guided;

/// <param name="QuestionNumber">The question's place in this run, from 0.</param>
/// <param name="SelectedAnswerIndex">The choice's place on the card; -1 for none.</param>
/// <param name="SelectedChoiceOrder">Its place among the question's possible answers; -1 for none.</param>
/// <param name="CorrectAnswerIndex">The right choice's place on the card.</param>
public sealed record MultipleChoiceQuestionResult(
    string QuestionID, int QuestionNumber, int SelectedAnswerIndex, int SelectedChoiceOrder, int CorrectAnswerIndex, bool Correct);

/// <summary>One question on the results screen, with the letters that the user saw and the words of the current language.</summary>
public sealed class MultipleChoiceQuestionResultContainer : UiComponent
{
    private MultipleChoiceQuestionResultContainer(UiRect row, MultipleChoiceQuestionResult result, VeltisMultipleChoiceQuestion question)
    {
        Result = result;
        row.AddIcon(result.Correct ? "check" : "close", result.Correct ? "quiz_text_correct" : "quiz_text_incorrect");
        var words = row.AddChild("Words").Column(Space.XS / 2).GrowWide();
        words.AddQuizText("Question", TextStyle.Strong, () => $"{result.QuestionNumber + 1}.\u00A0{question.Prompt}");

        void AddAnswer(string headerID, string colorID, Func<string> answer)
        {
            words.AddText(headerID, TextStyle.Section with { ColorID = colorID });
            words.AddQuizText("Answer", TextStyle.Body with { ColorID = colorID }, answer);
        }

        if (!result.Correct)
        {
            AddAnswer("quiz_your_answer", "quiz_text_incorrect", () =>
                question.PossibleAnswers.ElementAtOrDefault(result.SelectedChoiceOrder) is { } chosen
                    ? Alphabet.Lettered(result.SelectedAnswerIndex, chosen)
                    : "");
        }
        AddAnswer("quiz_correct_answer", result.Correct ? "quiz_text_correct" : "quiz_text_default",
            () => Alphabet.Lettered(result.CorrectAnswerIndex, question.CorrectAnswer));
    }

    public MultipleChoiceQuestionResult Result { get; }

    public static MultipleChoiceQuestionResultContainer AddTo(
        UiRect list, MultipleChoiceQuestionResult result, VeltisMultipleChoiceQuestion question)
    {
        var row = list.AddFill("Result", "page").Rounded(Metrics.Radius).Row(Space.S, Space.M, Align.TopLeft).Rect;
        return row.Object.Add(new MultipleChoiceQuestionResultContainer(row, result, question));
    }
}

/// <summary>The card with the score, and a row for each question.</summary>
public sealed class MultipleChoiceResults : UiComponent
{
    private readonly List<MultipleChoiceQuestionResultContainer> m_resultContainers = [];
    private readonly ScrollView resultsScroll;
    private MultipleChoiceQuiz? quiz;

    private MultipleChoiceResults(UiRect card, Action done)
    {
        var top = card.AddChild("Score").Row(Space.M, (0, Space.XS));
        top.AddQuizText("Percent", TextStyle.Display with { ColorID = "accent" }, () => Percentage).Wide(210).Label.OneLine();
        var words = top.AddChild("Words").Column().GrowWide();
        words.AddQuizText("Title", TextStyle.Strong, () => quiz?.Quiz.Title ?? "");
        words.AddQuizText("Out Of", TextStyle.Soft, () =>
            LocalizationManager.Text("quiz_out_of_correct").Replace("{0}", $"{CorrectAnswers}").Replace("{1}", $"{QuestionCount}"));
        resultsScroll = card.AddList("Results", Space.S);
        card.AddChild("Bottom").Tall(Metrics.Touch + Space.XS).AddButton("done", done, ButtonStyle.Primary).Wide(316).At(Align.Bottom);
    }

    public IEnumerable<MultipleChoiceQuestionResult> Answers => m_resultContainers.Select(row => row.Result);

    public int AnswerCount => m_resultContainers.Count;

    public int CorrectAnswers => m_resultContainers.Count(row => row.Result.Correct);

    public string Percentage => $"{100 * CorrectAnswers / Math.Max(1, QuestionCount)}%";

    private int QuestionCount => quiz?.Quiz.Questions.Count ?? 0;

    public static MultipleChoiceResults AddTo(UiRect parent, Action done)
    {
        var card = QuizCard.New("Results");
        card.Object.SetParent(parent.Object);
        return card.Object.Add(new MultipleChoiceResults(card, done)).Hidden();
    }

    /// <summary>Goes out of sight, and forgets the answers so far.</summary>
    public void StartOver(MultipleChoiceQuiz? next)
    {
        quiz = next;
        m_resultContainers.ForEach(row => row.Object.DestroyNow());
        m_resultContainers.Clear();
        Object.SetActive(false);
    }

    public void CreateQuestionResult(MultipleChoiceQuestionResult result)
    {
        if (quiz?.GetQuestionWithID(result.QuestionID) is { } question)
            m_resultContainers.Add(MultipleChoiceQuestionResultContainer.AddTo(resultsScroll.Content!, result, question));
    }

    public void Show()
    {
        Object.SetActive(true);
        this.Recompose();
        resultsScroll.Content!.Y = 0;
    }

    protected override void LateStep() => QuizCard.Resize(Rect, resultsScroll);
}
