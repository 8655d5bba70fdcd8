/*
 * Shows the current state of the quiz in the info box and offers the buttons that fit it. Build
 * makes the words, a submit/next row and a show/try row once; afterwards QuizManager's changed
 * signal and changes of selection lead to DetermineActiveState, which refreshes the words and then
 * enters a nested state that says which parts are open. A button press reports to analytics and
 * calls QuizManager, whose changed signal brings the block up to date again. The block keeps no
 * quiz data itself and reads it from QuizManager each time.
 */
namespace Veltis.Guided;

/// <summary>The info box's section for a structure quiz: the question or the verdict, and the buttons that apply now.</summary>
[InfoBoxPart("Quiz Block", Order = InfoBoxPartAttribute.Header + 5)]
public sealed class QuizBlockControl : InfoBoxSection<QuizBlockControl>
{
    private QuizInfoControl info = null!;
    private QuizSubmitOrNextControl submitOrNext = null!;
    private QuizShowAndTryControl showAndTry = null!;

    private static QuizManager Quiz => QuizManager.Required;

    /// <summary>
    /// Works only once Build has forced the first state, because the height is asked of the current
    /// state.
    /// </summary>
    public override float GetDesiredHeight() => ((QuizBlockState)CurrentState!).GetQuizBlockPreferredHeight();

    public override void UpdateFromSelectionChange() => DetermineActiveState(force: false);

    public override void DetermineActiveState(bool force)
    {
        // Selection changes arrive here when no quiz runs too, so a block that is already folded
        // is left alone, even if force is true.
        if (!Quiz.IsQuizActive() && CurrentState is QuizBlockQuizInactiveState) return;
        // The words must be set before the new state is used, since its height is measured from
        // them.
        info.UpdateText();
        submitOrNext.UpdateText();
        QuizBlockState state = Quiz.quizState switch
        {
            QuizState.AskingQuestion => new QuizBlockQueryState(this),
            QuizState.AnswerSubmittedCorrect => new QuizBlockAnsweredCorrectlyState(this),
            QuizState.AnswerSubmittedIncorrect => new QuizBlockAnsweredIncorrectlyState(this),
            QuizState.AnswerSubmittedOutOfTries or QuizState.ShowAnswerPressed => new QuizBlockAnsweredIncorrectlyOutOfTriesState(this),
            QuizState.ShowingQuizResults => new QuizBlockQuizResultsState(this),
            _ => new QuizBlockQuizInactiveState(this),
        };
        // skipIfSame is false because two states of one type can differ: a query state opens the
        // submit row only with a selection, and the height of the info part changes with its
        // words.
        if (force) ForceState(state);
        else ChangeState(state, skipIfSame: false, simultaneous: true);
    }

    protected override void Build()
    {
        // One guard is shared by the four buttons. Submit gives way to next in the same row, so
        // the second half of a double click would otherwise meet a button that has only just
        // appeared.
        var guard = new DoubleClickGuard();
        var stack = this.AddFill("Stack", "content_box_bg_normal").Stretch().Column();
        info = stack.AddChild<QuizInfoControl>("Quiz Info");
        submitOrNext = stack.AddChild("Submit Or Next").Object.Add(new QuizSubmitOrNextControl(guard));
        showAndTry = stack.AddChild("Show And Try").Object.Add(new QuizShowAndTryControl(guard));
        // Comes after the three children, because a state reaches for them, and gives
        // GetDesiredHeight a state to ask.
        ForceState(new QuizBlockQuizInactiveState(this));
        ToolBar.Current.Drawers.Add(new(Quiz.IsQuestionSubmittedIncorrect, showAndTry));
        Quiz.changed.Add(this, () =>
        {
            DetermineActiveState(force: false);
            VisibilityButtonsControl.Required.DetermineActiveState(force: false);
        });
    }

    /// <summary>Which of the three parts are open.</summary>
    private abstract class QuizBlockState(QuizBlockControl block, bool showsInfo = true, bool submitOrNext = false, bool showAndTry = false)
        : InfoBoxSectionState(block)
    {
        public float GetQuizInfoDesiredHeight() => showsInfo ? block.info.GetDesiredHeight() : 0;

        /// <summary>
        /// The parameter submitOrNext is the flag for the row, whereas block.submitOrNext is the
        /// row itself; showAndTry is doubled in the same way.
        /// </summary>
        public float GetQuizSubmitOrNextDesiredHeight() => submitOrNext ? QuizButtons.Height : 0;

        public float GetQuizShowAnswerAndTryDesiredHeight() => showAndTry ? QuizButtons.Height : 0;

        /// <summary>
        /// With a selection in the query state this is the info height plus one QuizButtons.Height;
        /// while results are shown it is the info height alone, and with no quiz it is 0.
        /// </summary>
        public float GetQuizBlockPreferredHeight() =>
            GetQuizInfoDesiredHeight() + GetQuizSubmitOrNextDesiredHeight() + GetQuizShowAnswerAndTryDesiredHeight();

        protected override void Fill()
        {
            // What leaves keeps its words while the block folds away.
            if (showsInfo) block.info.Tall(GetQuizInfoDesiredHeight());
            block.submitOrNext.Object.SetActive(submitOrNext);
            block.showAndTry.Object.SetActive(showAndTry);
        }
    }

    /// <summary>
    /// Selected is read once, when the state is made, so a new selection needs a new state, which
    /// UpdateFromSelectionChange brings about.
    /// </summary>
    private sealed class QuizBlockQueryState(QuizBlockControl block) : QuizBlockState(block, submitOrNext: Selected != null);

    private sealed class QuizBlockAnsweredCorrectlyState(QuizBlockControl block) : QuizBlockState(block, submitOrNext: true);

    private sealed class QuizBlockAnsweredIncorrectlyState(QuizBlockControl block) : QuizBlockState(block, showAndTry: true);

    private sealed class QuizBlockAnsweredIncorrectlyOutOfTriesState(QuizBlockControl block) : QuizBlockState(block, submitOrNext: true);

    private sealed class QuizBlockQuizResultsState(QuizBlockControl block) : QuizBlockState(block);

    private sealed class QuizBlockQuizInactiveState(QuizBlockControl block) : QuizBlockState(block, showsInfo: false);
}

/// <summary>A row of buttons in the quiz block.</summary>
public abstract class QuizButtons : UiComponent
{
    /// <summary>
    /// The states reserve this height for an open row, and Wake gives the row the same, so both
    /// have to change together.
    /// </summary>
    public const float Height = Metrics.Touch + Space.M;

    protected static QuizManager Quiz => QuizManager.Required;

    protected static void Report(string action) => PemrodAnalyticsWrapper.doEventHit("Quiz controls", action);

    protected override void Wake() => this.Tall(Height).Row(Space.S, new(Space.L, 0, Space.L, Space.M));
}

public sealed class QuizSubmitOrNextControl : QuizButtons
{
    private readonly DoubleClickGuard guard;
    private AnimatedButton submit = null!, next = null!;

    internal QuizSubmitOrNextControl(DoubleClickGuard guard) => this.guard = guard;

    public void UpdateText()
    {
        // While results are shown, submit counts as the active button, but the block's state keeps
        // the whole row closed then.
        submit.Object.SetActive(!Quiz.IsQuestionSubmitted());
        next.Object.SetActive(Quiz.IsQuestionSubmitted());
    }

    public void submitOrNextButtonPressed()
    {
        // Both buttons of the row call this, and the state of the quiz, not the button, decides
        // what a press does. In a state that is neither asking nor submitted, nothing is reported
        // or changed.
        if (Quiz.IsAskingQuestion())
        {
            Report("Submit");
            Quiz.SubmitAnswer();
        }
        else if (Quiz.IsQuestionSubmitted())
        {
            Report("Next");
            Quiz.GoToNextQuestion();
        }
    }

    protected override void Wake()
    {
        base.Wake();
        submit = this.AddButton("submit", guard.Around(submitOrNextButtonPressed), ButtonStyle.Primary).GrowWide();
        next = this.AddButton("next", guard.Around(submitOrNextButtonPressed), ButtonStyle.Primary).GrowWide();
        foreach (var button in (AnimatedButton[])[submit, next]) button.Object.Add<TakesEnter>();
    }
}

public sealed class QuizShowAndTryControl : QuizButtons
{
    private readonly DoubleClickGuard guard;

    internal QuizShowAndTryControl(DoubleClickGuard guard) => this.guard = guard;

    public void tryAgainOrNextButtonPressed()
    {
        // In spite of the method's name, this only goes back to the same question; moving on
        // belongs to QuizSubmitOrNextControl.
        Report("Try again");
        Quiz.RetryQuestion();
    }

    public void showAnswerButtonPressed()
    {
        Report("Show answer");
        Quiz.SelectCorrectAnswerButton();
    }

    protected override void Wake()
    {
        base.Wake();
        Add("showanswer", showAnswerButtonPressed, ButtonStyle.Secondary);
        Add("tryagain", tryAgainOrNextButtonPressed, ButtonStyle.Primary).Object.Add<TakesEnter>();
    }

    private AnimatedButton Add(string textID, Action press, ButtonStyle style) =>
        this.AddButton(textID, guard.Around(press), style).GrowWide().With((LinearGroup row) => row.Padding = (Space.XS, 0));
}
