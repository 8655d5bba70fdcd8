/*
 * Supplies the menu tiles for two kinds of quiz and the menu page that lists them. A
 * multiple-choice tile carries its content record and opens it in MultipleChoiceQuizPresenter,
 * while a structure-quiz tile has just an id and looks its quiz up in QuizManager each time. Page
 * puts both kinds together for one unit.
 */
namespace Veltis.Guided;

[TileKind(MultipleChoiceQuiz.ContentType)]
public sealed class MultipleChoiceQuizContent(string s, string i, ContentfulContent? d) : AssetContainerContent(s, i, d)
{
    public override TileBadge Badge => TileBadge.Quiz;

    public override void OnClick()
    {
        if (data is MultipleChoiceQuiz quiz)
        {
            // The analytics report is handed over as a callback, so Open decides when it is sent.
            MultipleChoiceQuizPresenter.Required.Open(quiz,
                () => PemrodAnalyticsWrapper.doEventHit("Assets via Menu", "Multiple Choice Quiz: " + quiz.Id, quiz.Title));
        }
        else if (data == null) Log.Error("No data has been set for this MultipleChoiceQuizContent.");
        else Log.Error($"Loading the wrong type ({data.GetType().Name}) of data as MultipleChoiceQuizContent.");
    }

    /// <summary>After the quizzes of the unit's own file come the structure quizzes that its topics list.</summary>
    [MenuPage("quizzes")]
    private static List<AssetContainer> Page(MenuState state)
    {
        var topics = UnitLoader.Required.GetBucketsForUnit(state.Leaf.DisplayTitleID);
        // Gathers the structure quizzes of all the topics into one untitled bucket, in the order
        // of the topics.
        ContentBucket onTheModel =
            new("", "", "", [.. topics.SelectMany(topic => topic.Assets).Where(asset => asset.type == QuizManager.AssetType)]);
        // Empty buckets are dropped, so a unit without structure quizzes gets no empty section.
        return MainMenuScreen.ContainersOf(QuizLoader.Required.GetBucketsBasedOnID(state.Leaf.ID).Append(onTheModel)
            .Where(bucket => bucket.Assets.Count > 0));
    }
}

/// <summary>The tile of a structure quiz.</summary>
[TileKind(QuizManager.AssetType)]
public sealed class QuizContent(string s, string i) : AssetContainerContent(s, i)
{
    public override string Title => Quiz?.name ?? "";

    public override TileBadge Badge => TileBadge.Quiz;

    /// <summary>
    /// File names count from 1: the quiz at index 0 of system "x" looks for "quiz_x_1".
    /// </summary>
    public override Sprite? Thumbnail =>
        Quiz is { } quiz
            ? Sprite.Find($"universal_assets/thumbs/quiz/quiz_{quiz.system}_{QuizManager.Required.GetQuizIndex(quiz) + 1}")
            : null;

    /// <summary>
    /// The id is lowered to match the lower-case ids of QuizObject. If none is found, the title is
    /// empty, there is no thumbnail and a click does nothing.
    /// </summary>
    private QuizObject? Quiz => QuizManager.Required.quizzesByID.GetValueOrDefault(id.ToLowerInvariant());

    public override void OnClick()
    {
        if (Quiz is not { } quiz) return;
        PemrodAnalyticsWrapper.doEventHit("Quizzes via Menu", $"System: {system}, ID: {quiz.id}", quiz.name);
        ReportSearchHit("Search: Quizzes");
        QuizManager.Required.DoQuizStuff(quiz);
    }
}
