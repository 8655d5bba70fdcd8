/*
 * Keeps the answers of a run and shows them as a score and a row for each answered question.
 * CreateQuestionResult adds rows while the card is hidden, and they get their words only in
 * UpdateText, which Show calls. A row stores places instead of texts and looks its question up by
 * ID in the presenter, so the same answer can be shown in another language. The score is counted
 * from the rows, so StartOver has to remove them between runs.
 */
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
    private const string Plain = "quiz_text_default", Right = "quiz_text_correct", Wrong = "quiz_text_incorrect";

    private readonly PemrodImageCS sign;
    private readonly PemrodTextCS selectedAnswerHeaderText, correctAnswerHeaderText;
    private readonly ComposedText questionText, selectedAnswerText, correctAnswerText;

    private MultipleChoiceQuestionResultContainer(UiRect row, MultipleChoiceQuestionResult result)
    {
        Result = result;
        sign = row.AddIcon(null, Plain);
        var words = row.AddChild("Words").Column(Space.XS / 2).GrowWide();
        questionText = words.AddQuizText("Question", TextStyle.Strong, () => "");
        selectedAnswerHeaderText = words.AddText("quiz_your_answer", TextStyle.Section with { ColorID = Wrong });
        selectedAnswerText = words.AddQuizText("Answer", TextStyle.Body with { ColorID = Wrong }, () => "");
        correctAnswerHeaderText = words.AddText("quiz_correct_answer", TextStyle.Section with { ColorID = result.Correct ? Right : Plain });
        correctAnswerText = words.AddQuizText("Answer", TextStyle.Body, () => "");
    }

    public MultipleChoiceQuestionResult Result { get; private set; }

    public static MultipleChoiceQuestionResultContainer AddTo(UiRect list, MultipleChoiceQuestionResult result)
    {
        var row = list.AddFill("Result", "page").Rounded(Metrics.Radius).Row(Space.S, Space.M, Align.TopLeft).Rect;
        return row.Object.Add(new MultipleChoiceQuestionResultContainer(row, result));
    }

    /// <summary>
    /// Changes only the stored result; the row shows it after the next UpdateDisplayContent.
    /// </summary>
    public void ConfigureResult(MultipleChoiceQuestionResult result) => Result = result;

    public float GetHeight() => Rect.Measure(1).Preferred;

    /// <summary>A question that the quiz no longer has keeps its words.</summary>
    public void UpdateDisplayContent()
    {
        if (MultipleChoiceQuizPresenter.Required.GetQuestionBasedOnID(Result.QuestionID) is not { } question) return;
        // The letter comes from the place on the card: place 1 puts "b." before the answer.
        string right = Alphabet.Lettered(Result.CorrectAnswerIndex, question.CorrectAnswer);
        // One index finds the words, the other the letter: possible answer 2 shown at place 0 gets
        // "a." before the third answer's words. -1 finds nothing, and the text stays empty.
        string chosen = question.PossibleAnswers.ElementAtOrDefault(Result.SelectedChoiceOrder) is { } choice
            ? Alphabet.Lettered(Result.SelectedAnswerIndex, choice)
            : "";
        if (Result.Correct) ConfigureForCorrectAnswer(Result.QuestionNumber, question.Prompt, right);
        else ConfigureForIncorrectAnswer(Result.QuestionNumber, question.Prompt, chosen, right);
    }

    /// <summary>
    /// The selected answer is not set, because ShowVerdict hides its text for a correct result.
    /// </summary>
    public void ConfigureForCorrectAnswer(int questionNumber, string questionString, string correctAnswerString)
    {
        ShowVerdict(wasCorrect: true);
        SetQuestion(questionNumber, questionString);
        SetCorrectAnswer(wasCorrect: true, correctAnswerString);
    }

    public void ConfigureForIncorrectAnswer(
        int questionNumber, string questionString, string selectedAnswerString, string correctAnswerString)
    {
        ShowVerdict(wasCorrect: false);
        SetQuestion(questionNumber, questionString);
        SetSelectedAnswer(selectedAnswerString);
        SetCorrectAnswer(wasCorrect: false, correctAnswerString);
    }

    /// <summary>
    /// Numbers count from 0, so question 0 is shown as "1."
    /// </summary>
    public void SetQuestion(int questionNumber, string questionString) =>
        questionText.Compose = () => $"{questionNumber + 1}.\u00A0{questionString}";

    public void SetSelectedAnswer(string answerString) => selectedAnswerText.Compose = () => answerString;

    public void SetCorrectAnswer(bool wasCorrect, string answerString)
    {
        correctAnswerHeaderText.colorID = ((PemrodTextCS)correctAnswerText.Label).colorID = wasCorrect ? Right : Plain;
        correctAnswerText.Compose = () => answerString;
    }

    private void ShowVerdict(bool wasCorrect)
    {
        (sign.Sprite, sign.colorID) = (Icons.Get(wasCorrect ? "check" : "close"), wasCorrect ? Right : Wrong);
        // After a correct answer the selected and the right one are the same, so only the right
        // one is shown.
        selectedAnswerHeaderText.Object.SetActive(!wasCorrect);
        selectedAnswerText.Object.SetActive(!wasCorrect);
    }
}

/// <summary>The card with the score, and a row for each question.</summary>
public sealed class MultipleChoiceResults : UiComponent
{
    private readonly List<MultipleChoiceQuestionResultContainer> m_resultContainers = [];
    private readonly ScrollView resultsScroll;
    /// <summary>
    /// Null while no quiz is loaded; the title is then empty and the count 0.
    /// </summary>
    private MultipleChoiceQuiz? quiz;

    private MultipleChoiceResults(UiRect card, Action done)
    {
        var top = card.AddChild("Score").Row(Space.M, (0, Space.XS));
        // Percentage is read each time the text is composed, so UpdateText is enough to bring the
        // score up to date.
        top.AddQuizText("Percent", TextStyle.Display with { ColorID = "accent" }, () => Percentage).Wide(210).Label.OneLine();
        var words = top.AddChild("Words").Column().GrowWide();
        words.AddQuizText("Title", TextStyle.Strong, () => quiz?.Quiz.Title ?? "");
        // {0} takes the number of right answers and {1} that of the quiz's questions, answered or
        // not.
        words.AddQuizText("Out Of", TextStyle.Soft, () =>
            LocalizationManager.Text("quiz_out_of_correct").Replace("{0}", $"{CorrectAnswers}").Replace("{1}", $"{QuestionCount}"));
        resultsScroll = card.AddList("Results", Space.S);
        card.AddChild("Bottom").Tall(Metrics.Touch + Space.XS).AddButton("done", done, ButtonStyle.Primary).Wide(316).At(Align.Bottom)
            .Object.Add<TakesEnter>();
    }

    public IEnumerable<MultipleChoiceQuestionResult> Answers => m_resultContainers.Select(row => row.Result);

    public int AnswerCount => m_resultContainers.Count;

    public int CorrectAnswers => m_resultContainers.Count(row => row.Result.Correct);

    /// <summary>
    /// Multiplied before dividing, as these are whole numbers: 2 of 3 gives 200 / 3, shown as 66%,
    /// while 2 / 3 would be 0. Questions without an answer lower the score, and Math.Max keeps an
    /// empty quiz from dividing by zero.
    /// </summary>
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
        // Rows left in the list would count in the next score and keep CreateQuestionResult from
        // adding answers with the same numbers.
        m_resultContainers.Clear();
        Object.SetActive(false);
    }

    public void CreateQuestionResult(MultipleChoiceQuestionResult result)
    {
        // The first answer to a place in the run stays: a question that ShowPreviousQuestion
        // brings back can be answered again, but that result is dropped.
        if (!Answers.Any(earlier => earlier.QuestionNumber == result.QuestionNumber))
            m_resultContainers.Add(MultipleChoiceQuestionResultContainer.AddTo(resultsScroll.Content!, result));
    }

    /// <summary>Score and rows take the words that the quiz has now.</summary>
    public void UpdateText()
    {
        m_resultContainers.ForEach(row => row.UpdateDisplayContent());
        // The rows above set their own texts; this is for the score and the title, which read the
        // quiz when composed.
        this.Recompose();
    }

    public void Show()
    {
        Object.SetActive(true);
        UpdateText();
        resultsScroll.Content!.Y = 0;
    }

    /// <summary>
    /// Measured again in each late step, so the card follows changes in the room, the words and the
    /// number of rows.
    /// </summary>
    protected override void LateStep() => QuizCard.Resize(Rect, resultsScroll);
}
