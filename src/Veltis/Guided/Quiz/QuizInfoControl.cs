/*
 * Writes the two texts of the quiz block, a prompt and a smaller feedback line, and measures how
 * high they need to be. UpdateText picks both texts and the prompt's colour from QuizManager's
 * state; QuizBlockControl calls it before it asks for GetDesiredHeight, which depends on the words
 * just set. Colours are written into the text as tags, so a change of theme runs UpdateText again.
 */
namespace Veltis.Guided;

/// <summary>The words of a structure quiz: the question or the verdict, and below it the tries left or what to do next.</summary>
public sealed class QuizInfoControl : UiComponent
{
    private const float desiredSpacing = 15, Inset = Space.L;
    private const string Asking = "quiz_question_text", Wrong = "quiz_incorrect_text", Plain = "button_text";

    public PemrodTextCS promptText { get; private set; } = null!;
    public PemrodTextCS feedbackText { get; private set; } = null!;

    private static QuizManager Quiz => QuizManager.Required;

    /// <summary>
    /// Measuring and the language endings both use this width, so that they reckon with the same
    /// line breaks.
    /// </summary>
    private static float TextWidth => InfoBoxRoom.Width - 2 * InfoBoxRoom.Margin - 2 * Inset;

    /// <summary>
    /// The name is escaped because the labels read rich text tags; a structure without a name gives
    /// an empty text.
    /// </summary>
    private static string Submitted => RichText.Escape(StructureManager.GetStructureName(Quiz.lastAnswer) ?? "");

    private static string AnswerIsShown => T("quiz_show_answer_1") + Coloured(Asking, T("quiz_show_answer_2")) + T("quiz_show_answer_3")
        + "\n" + Coloured(Asking, RichText.Escape(Quiz.NameOfAnswer));

    /// <summary>
    /// The 3.5 spacings are what Wake lays out: 22.5 above, 22.5 below and a gap of 7.5 make 52.5.
    /// A change to the column there must be repeated here.
    /// </summary>
    public float GetDesiredHeight() =>
        3.5f * desiredSpacing + promptText.PreferredHeightAt(TextWidth)
            + (feedbackText.Text == "" ? 0 : feedbackText.PreferredHeightAt(TextWidth));

    public void UpdateText()
    {
        // The old words stay while the block folds away, and without a quiz there is no question
        // to read.
        if (!Quiz.IsQuizActive()) return;
        // The last arm of the switch below is reached only for the results. By then the question
        // index is past the end, so that arm must not ask for the current question.
        string moveOn = T("pleasemoveontonextquestion");
        (promptText.colorID, string prompt, string feedback) = Quiz.quizState switch
        {
            QuizState.AskingQuestion => (Asking, RichText.Escape(Quiz.GetCurrentQuestion()!.prompt), Attempts()),
            QuizState.AnswerSubmittedCorrect => ("quiz_correct_text", $"{T("quiz_correct")} {Submitted}", moveOn),
            QuizState.AnswerSubmittedIncorrect => (Wrong, $"{T("quiz_incorrect_selected")} {Submitted}", T("pleasetryagainorshowanswer")),
            QuizState.ShowAnswerPressed => (Plain, AnswerIsShown, moveOn),
            QuizState.AnswerSubmittedOutOfTries => (Plain, $"{Coloured(Wrong, T("quiz_incorrect_no_attempts"))}\n{AnswerIsShown}", moveOn),
            _ => (Asking, Results(), ""),
        };
        Put(promptText, prompt);
        Put(feedbackText.Aligned(Quiz.IsAskingQuestion() ? TextAnchor.LowerRight : TextAnchor.LowerLeft), feedback);
    }

    protected override void Wake()
    {
        this.Column(desiredSpacing / 2, (Inset, 1.5f * desiredSpacing));
        promptText = this.AddWords("Prompt", InfoBoxRoom.BodyText with { Weight = FontWeight.SemiBold });
        feedbackText = this.AddWords("Feedback", TextStyle.Caption);
        Theme.Changed.Add(this, _ => UpdateText());
    }

    private static string T(string textID) => LocalizationManager.Text(textID);

    private static void Put(Label label, string words) =>
        label.Text = LocalizationManager.Required.ModifyLanguageEndings(words, label.SettingsFor(TextWidth)) ?? words;

    private static string Coloured(string colorID, string words)
    {
        var (r, g, b, _) = ColorManager.GetColor(colorID).ToBytes();
        return $"<color=#{r:X2}{g:X2}{b:X2}>{words}</color>";
    }

    /// <summary>
    /// On the third of five questions with two tries left, |x becomes 2, |y becomes 3 and |z
    /// becomes 5.
    /// </summary>
    private static string Attempts() => T("quiz_attempts")
        .Replace("|x", $"{Quiz.TriesRemaining()}").Replace("|y", $"{Quiz.QuestionNumber()}")
        .Replace("|z", $"{Quiz.GetCurrentQuizQuestionCount()}");

    private static string Results()
    {
        var (texts, right, all) = (LocalizationManager.Required, Quiz.GetNumberOfCorrectQuestions(), Quiz.GetCurrentQuizQuestionCount());
        // Asian languages name the total first: 7 right out of 10 is given as 10 and then 7,
        // elsewhere as 7 and then 10.
        var (first, second) = texts.UsingAsianLanguage() ? (all, right) : (right, all);
        string outOf = T(texts.currentLanguage == "it" && right == 1 ? "quizoutof_singlular" : "quizoutof");
        return $"{T("quizyougot")} {first} {outOf} {second} {T("quizquestionscorrect")}{T("exclamationpoint")}";
    }
}
