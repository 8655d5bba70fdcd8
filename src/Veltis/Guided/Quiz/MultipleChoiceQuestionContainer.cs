/*
 * Asks one multiple-choice question on a card with shuffled choices. DisplayContentForQuestion
 * draws the order, adds rows that are lacking and fills in the words; a click or a letter key sets
 * the selection, SubmitAnswer judges it and raises onQuestionAnswered, and ShowCorrectAnswer marks
 * the right row. Two kinds of index are in play: places on the card, which m_selectedAnswer and
 * m_correctAnswer hold, and places among the question's possible answers, which m_choiceOrder
 * gives for each place on the card. Reset has to come before a new question, and EnableAnswerInput
 * after it, as the rows are filled in disabled.
 */
namespace Veltis.Guided;

/// <summary>The card that asks one question, judges the choice and tells the result.</summary>
public sealed class MultipleChoiceQuestionContainer : UiComponent
{
    public const string Path = "universal_assets/prefabs/Quiz/MultipleChoiceQuestion";

    private const float m_buttonAnimationDuration = 0.5f;

    /// <summary>
    /// Rows and lines are kept from question to question and only added to; those that a shorter
    /// question leaves over are hidden.
    /// </summary>
    private readonly List<MultipleChoiceAnswer> choices = [];
    private readonly List<UiRect> lines = [];
    private readonly ScrollView answersScroll;
    private readonly PemrodTextCS feedback;
    private readonly UiRect progress, bottom;
    private readonly Tween nextSlide;

    // From a place on the card to the question's possible answer.
    private int[] m_choiceOrder = [];
    /// <summary>
    /// The question number counts from 0, and both answers are places on the card. -1 stands for
    /// none.
    /// </summary>
    private int m_currentQuestionNumber = -1, m_totalQuestionsNumber, m_selectedAnswer = -1, m_correctAnswer = -1;
    private VeltisMultipleChoiceQuestion? m_currentQuestion;
    /// <summary>
    /// The first lets a question be judged only once until Reset; the second is the layout that
    /// ArrangeChoices last made.
    /// </summary>
    private bool isAnswered, isPaired;

    private MultipleChoiceQuestionContainer(UiRect card)
    {
        var top = card.AddChild("Top").Row(Space.M).AtLeast(height: Space.XL);
        top.AddQuizText("Title", TextStyle.Section, () => m_currentQuestion?.Title ?? "");
        top.AddQuizText("Counter", TextStyle.Caption, Counter).Wide(200).Label.OneLine(TextAnchor.MiddleRight);
        var track = card.AddFill("Progress", "line").Tall(Space.XS).Rounded(Corners.Full);
        progress = track.AddFill("Done", "accent_fill").Stretch().Rounded(Corners.Full).Rect;

        // The prompt scrolls with the choices: on a low screen it would leave them no room.
        answersScroll = card.AddList("Answers", Space.S, new(0, Space.XS, 0, Space.XS));
        var promptRect = answersScroll.Content!.AddChild("Prompt").Row(0, new(0, 0, 0, Space.S));
        promptRect.AddQuizText("Text", InfoBoxRoom.Size(TextStyle.Title, TextStyle.Strong), () => m_currentQuestion?.Prompt ?? "");

        feedback = card.AddText("", TextStyle.Strong).Centered().Tall(Space.XL);
        bottom = card.AddChild("Bottom").Tall(Metrics.Touch);
        SubmitButton = bottom.AddButton("submit", null, ButtonStyle.Primary).Wide(ButtonWidth);
        ShowAnswerButton = bottom.AddButton("showanswer", null).Wide(ButtonWidth).At(Align.Center, -Aside);
        NextQuestionButton = bottom.AddButton("quiz_next_question", null, ButtonStyle.Primary).Wide(ButtonWidth);
        // No call of Offer shows these two together, so Enter has one taker at a time.
        foreach (var button in (AnimatedButton[])[SubmitButton, NextQuestionButton]) button.Object.Add<TakesEnter>();
        foreach (var row in bottom.Object.GetAllInChildren<LinearGroup>()) row.Padding = (Space.XS, 0);
        nextSlide = new(this, () => NextQuestionButton.Rect.X, x => NextQuestionButton.Rect.X = x);
    }

    /// <summary>
    /// The three buttons are made without an action; the presenter adds its own to their clicks.
    /// </summary>
    public AnimatedButton SubmitButton { get; }
    public AnimatedButton ShowAnswerButton { get; }
    public AnimatedButton NextQuestionButton { get; }

    /// <summary>Raised once for each question.</summary>
    public Signal<MultipleChoiceQuestionResult> onQuestionAnswered { get; } = new();

    private static float ButtonWidth => InfoBoxRoom.Size(316, 268);

    /// <summary>
    /// Half of a button and a gap: with their centres at -Aside and Aside, two buttons lie Space.S
    /// apart.
    /// </summary>
    private static float Aside => (ButtonWidth + Space.S) / 2;

    private IEnumerable<MultipleChoiceAnswer> m_activeChoices => choices.Take(m_choiceOrder.Length);

    /// <summary>
    /// Null when nothing is selected, since ElementAtOrDefault finds nothing at -1.
    /// </summary>
    private MultipleChoiceAnswer? SelectedRow => m_activeChoices.ElementAtOrDefault(m_selectedAnswer);

    /// <summary>
    /// The selection is cleared before OfferSubmit, which reads it to turn the button off. The rows
    /// are left alone here; DisplayContentForQuestion resets them.
    /// </summary>
    public void Reset()
    {
        (m_currentQuestion, m_currentQuestionNumber, m_selectedAnswer, m_correctAnswer, isAnswered) = (null, -1, -1, -1, false);
        Offer(SubmitButton);
        OfferSubmit();
        nextSlide.Jump(0);
        SetFeedback("", correct: false);
    }

    public void DisplayContentForQuestion(int questionNumber, int totalQuestions, VeltisMultipleChoiceQuestion question)
    {
        SetCounter(questionNumber, totalQuestions);
        // Comes before the rows are handled, because the length of the new order decides how many
        // are needed and shown.
        RandomizeQuestionChoiceOrder(question);
        // With 4 rows at hand and 6 choices this yields 4 and 5; with 3 choices Math.Max gives 0,
        // where a negative count would make Range throw. Each click handler keeps its place, so a
        // row must never change its index in the list.
        foreach (int place in Enumerable.Range(choices.Count, Math.Max(0, m_choiceOrder.Length - choices.Count)))
        {
            lines.Add(answersScroll.Content!.AddChild("Line").Row(Space.S).With((LinearGroup line) => line.ExpandHeight = true));
            choices.Add(MultipleChoiceAnswer.AddTo(lines[^1], () => OnAnswerSelected(place)).GrowWide());
        }
        foreach (var (place, row) in choices.Index())
        {
            row.Reset();
            row.Object.SetActive(place < m_choiceOrder.Length);
        }
        ArrangeChoices();

        // Numbers count from 0: of 5 questions, number 3 still offers the next one (4 < 5), and
        // number 4 offers "done".
        SetNextButtonText(questionNumber + 1 < totalQuestions ? "quiz_next_question" : "done");
        UpdateQuestionContent(question);
        answersScroll.Content!.Y = 0;
    }

    /// <summary>The same question in another language: order, selection and marks stay.</summary>
    public void UpdateQuestionContent(VeltisMultipleChoiceQuestion updatedQuestion)
    {
        m_currentQuestion = updatedQuestion;
        // An updated question with fewer answers leaves a choice without words instead of
        // throwing.
        foreach (var (place, row) in m_activeChoices.Index())
            row.SetText(Alphabet.Lettered(place, updatedQuestion.PossibleAnswers.ElementAtOrDefault(m_choiceOrder[place]) ?? ""));
        // Title, counter and prompt read the fields only when composed, so they are asked again
        // once m_currentQuestion is set.
        this.Recompose();
    }

    public void SubmitAnswer()
    {
        // With nothing selected the code goes on and judges the answer wrong, as -1 cannot equal a
        // right place of 0 or more.
        if (m_currentQuestion is not { } question || m_correctAnswer < 0 || isAnswered) return;
        isAnswered = true;
        bool correct = m_selectedAnswer == m_correctAnswer;
        if (question.FeedbackEnabled) SetFeedback(correct ? question.CorrectFeedback : question.IncorrectFeedback, correct);
        if (correct)
        {
            // The row exists: a correct selection equals m_correctAnswer, which is not negative
            // here.
            SelectedRow!.MarkCorrect();
            Offer(NextQuestionButton);
        }
        else
        {
            SelectedRow?.MarkIncorrect();
            if (SelectedRow is { } row) answersScroll.Reveal(row.Rect);
            Offer(ShowAnswerButton, NextQuestionButton);
            // Moves aside from the middle to make room for the button that shows the answer.
            nextSlide.To(Aside, m_buttonAnimationDuration);
        }

        // Turns the place on the card into the possible answer: with the order [2, 0, 1] and place
        // 0 selected, chosen is 2. The check keeps -1 from being used as an index.
        int chosen = SelectedRow == null ? -1 : m_choiceOrder[m_selectedAnswer];
        onQuestionAnswered.Raise(new(question.ID, m_currentQuestionNumber, m_selectedAnswer, chosen, m_correctAnswer, correct));
        Report(correct ? "Submit Correct" : "Submit Incorrect");
        DisableAnswerInput();
    }

    public void ShowCorrectAnswer()
    {
        // SubmitAnswer sets isAnswered only when a right place is known, so m_correctAnswer can be
        // used as an index below.
        if (!isAnswered) return;
        SelectedRow?.Deselect();
        choices[m_correctAnswer].MarkCorrect();
        answersScroll.Reveal(choices[m_correctAnswer].Rect);
        SetFeedback("", correct: false);
        Report("Show Answer");
        Offer(NextQuestionButton);
        nextSlide.To(0, m_buttonAnimationDuration);
    }

    public void EnableAnswerInput() => choices.ForEach(row => row.EnableInput());

    public void DisableAnswerInput() => choices.ForEach(row => row.DisableInput());

    /// <summary>
    /// Acts on the FadeGroup of the whole card, and so is separate from the switch that each row
    /// has.
    /// </summary>
    public void EnableButtonInput() => this.With((FadeGroup card) => card.Interactable = true);

    public void DisableButtonInput() => this.With((FadeGroup card) => card.Interactable = false);

    /// <summary>
    /// Sets the selection alone: no row is coloured and the submit button stays as it is.
    /// </summary>
    public void TEST_SelectCorrectAnswer() => m_selectedAnswer = m_correctAnswer;

    /// <summary>
    /// Gives -1 when there is no wrong place to pick.
    /// </summary>
    public void TEST_SelectIncorrectAnswer() =>
        m_selectedAnswer = Enumerable.Range(0, m_choiceOrder.Length).Where(place => place != m_correctAnswer).Shuffle().FirstOrDefault(-1);

    // An answer can be chosen by its letter.
    protected override void Step()
    {
        if (!Controls.AreControlsEnabled() || Inputs.TextFocus) return;
        for (int place = 0; place < m_choiceOrder.Length; place++)
        {
            // The cast needs Key to have the character codes of the small letters. Rows that take
            // no input, as after submitting, are passed over.
            if (!Inputs.WentDown((Key)Alphabet.GetLetterAtIndex(place)) || !choices[place].Button.AcceptsInput) continue;
            OnAnswerSelected(place);
            ToolBar.Current.Keys.LetGo();
        }
    }

    protected override void LateStep()
    {
        if (isPaired != InfoBoxRoom.IsLow) ArrangeChoices();
        QuizCard.Resize(Rect, answersScroll);
    }

    [Template(Path)]
    private static SceneObject Build()
    {
        var card = QuizCard.New("Question");
        return card.Object.Add(new MultipleChoiceQuestionContainer(card)).Object;
    }

    private static void Say(Graphic label, string textID)
    {
        var words = label.Get<UITextCS>()!;
        words.upTextID = words.downTextID = textID;
        words.SetText(down: false, ignoreColorChange: true);
    }

    /// <summary>
    /// Number 0 of 5 reads "1 of 5" when the texts have no entry for "quizof".
    /// </summary>
    private string Counter() =>
        $"{m_currentQuestionNumber + 1} {LocalizationManager.Required.uiTextHash.Find("quizof") ?? "of"} {m_totalQuestionsNumber}";

    private void SetCounter(int currentQuestion, int totalQuestions)
    {
        (m_currentQuestionNumber, m_totalQuestionsNumber) = (currentQuestion, totalQuestions);
        // The question being asked counts as done, so the first of 4 fills a quarter. 1f keeps
        // this from being a division of whole numbers.
        progress.Span(0, 0, (currentQuestion + 1f) / totalQuestions);
    }

    private void SetNextButtonText(string textID) => Say(NextQuestionButton.text!, textID);

    private void RandomizeQuestionChoiceOrder(VeltisMultipleChoiceQuestion question)
    {
        m_choiceOrder = [.. Enumerable.Range(0, question.PossibleAnswers.Count).Shuffle()];
        // If the order is [2, 0, 1] and possible answer 0 is the right one, its place on the card
        // is 1. Without a text equal to CorrectAnswer the result is -1, and SubmitAnswer then does
        // nothing.
        m_correctAnswer = Array.FindLastIndex(m_choiceOrder, choice => question.PossibleAnswers[choice] == question.CorrectAnswer);
    }

    /// <summary>
    /// On a phone that lies on its side two beside each other, and the verdict beside the buttons, so that all of them are in view.
    /// </summary>
    private void ArrangeChoices()
    {
        int inLine = (isPaired = InfoBoxRoom.IsLow) ? 2 : 1;
        foreach (var (place, row) in choices.Index()) row.Object.SetParent(lines[place / inLine].Object);
        foreach (var (number, line) in lines.Index()) line.Object.SetActive(number * inLine < m_choiceOrder.Length);

        var home = isPaired ? bottom : Rect;
        if (feedback.Rect.Parent == home) return;
        feedback.Object.SetParent(home.Object);
        // The left half, less a button and a gap. The button that shows the answer reaches
        // ButtonWidth + Space.S / 2 left of the middle, so half a gap stays free.
        if (isPaired) feedback.Stretch().Span(0, 0, 0.5f).Rect.SetOffsets(default, new(-ButtonWidth - Space.S, 0));
        else feedback.Object.SiblingIndex = bottom.Object.SiblingIndex;
    }

    private void OnAnswerSelected(int index)
    {
        // The old row must be found before m_selectedAnswer changes. Choosing the selected row
        // again takes the selection back to -1.
        SelectedRow?.Deselect();
        m_selectedAnswer = index == m_selectedAnswer ? -1 : index;
        SelectedRow?.Select();
        OfferSubmit();
    }

    private void OfferSubmit()
    {
        if (m_selectedAnswer < 0) SubmitButton.Disable(force: true);
        else SubmitButton.TurnOn(force: true);
    }

    private void SetFeedback(string textID, bool correct)
    {
        Say(feedback, textID);
        feedback.colorID = correct ? "quiz_text_correct" : "quiz_text_incorrect";
    }

    /// <summary>
    /// Shows the buttons given and hides the others of the three.
    /// </summary>
    private void Offer(params AnimatedButton[] offered)
    {
        foreach (var button in (AnimatedButton[])[SubmitButton, ShowAnswerButton, NextQuestionButton])
            button.Object.SetActive(offered.Contains(button));
    }

    private void Report(string action) =>
        PemrodAnalyticsWrapper.doEventHit("Quiz", action, $"Question ID: {m_currentQuestion!.ID}, Answer Index: {m_selectedAnswer}");
}

/// <summary>What the cards of a question and of the results share: a column whose list takes the room that the rest leaves.</summary>
internal static class QuizCard
{
    private const float Widest = 1400;

    private static float Margin => InfoBoxRoom.Size(Space.XL, Space.S);

    public static UiRect New(string name) => new SceneObject(name).AsUi().Object.Add<PemrodImageCS>().Set(card => card.colorID = "panel")
        .Rounded(Metrics.PanelRadius).Outlined().Raised(4).Column(InfoBoxRoom.Size(Space.S, Space.XS), InfoBoxRoom.Size(Space.XL, Space.M))
        .Rect;

    public static void Resize(UiRect card, ScrollView list)
    {
        var room = card.Parent!.Size - new Vector2(2 * Margin);
        card.Width = Math.Min(Widest, room.X);
        // A new width can break the words into other lines, so the layout is brought up to date
        // before heights are measured.
        UiCanvas.UpdateLayout();
        float rest = card.Measure(1).Preferred - list.Rect.Measure(1).Preferred;
        // With a room of 900 and a rest of 300, contents of 450 get a list of 451, while contents
        // of 800 get 600 and scroll. A rest greater than the room gives 0.
        float listHeight = MathF.Floor(Math.Clamp(room.Y - rest, 0, list.Content!.Height + 1));
        list.Prefer(height: listHeight);
        card.Height = rest + listHeight;
    }
}
