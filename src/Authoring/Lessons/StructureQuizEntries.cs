/*
 * Builds the find-the-structure quizzes, their questions and one list entry per quiz system. Read
 * goes through the quizzes in order, collects each in the list of the system that its file is
 * named for, and yields the lists only after the last quiz, when they are complete. Answers
 * resolves the structures of a question, both for ReadQuestion and for the picture on the
 * thumbnail.
 */
using Authoring.Views;

namespace Authoring.Lessons;

/// <summary>The quizzes in which structures are to be found on the model. Each file of their folder is one system's list.</summary>
public sealed class StructureQuizEntries() : LessonEntries("structure_quizzes")
{
    protected override int Rank => 30;

    protected override IEnumerable<Entry> Read(List<Block> blocks, LessonContext lessons)
    {
        // Each system has a list from the start, so one without quizzes still gets its list entry,
        // with no links.
        var lists = ContentfulDownloader.QuizSystems.ToDictionary(system => system, _ => new List<Entry>());
        foreach (var (block, questionBlocks) in Block.Grouped(blocks, "quiz", "question"))
        {
            block.Expect("quiz", ["in", "thumbnail", .. ViewReader.Settings.Except(["scene", "select", "table"])]);
            string system = block.FileName(ContentfulDownloader.QuizSystems);
            StagedView view = lessons.Views.Read(block);
            // Answers are looked up by the view's sex, so a quiz cannot leave it open.
            if (view.Sex == "")
                throw block.Fault("needs \"sex:\"");

            Entry[] questions = [.. questionBlocks.Select(question => ReadQuestion(question, block, view, lessons))];

            // A link tells a quiz by the first word of its id.
            Entry quiz = Titled(lessons.EntryOf(block, "quarrowSelectionQuiz", "quiz_find_" + block.Key), block, "name");
            OnStageOfItsOwn(quiz, view)
                .With("system", system)
                .With("questions", questions.Links())
                .With("associatedStructures", Entries.StructureLinks(view.Subjects));
            // Comes before the photo is named, since the count is then the quiz's place, from 1:
            // the first quiz of a system gets the picture ending in _1.png.
            lists[system].Add(quiz);

            // The program looks a quiz's thumbnail up by its place in the list. The plain view has a tile on the same page already.
            Block pictured = block.Line("thumbnail") is not { } key ? questionBlocks.First()
                : questionBlocks.FirstOrDefault(question => question.Key == key.Value) ?? throw key.Fault("names no question of this quiz");
            lessons.Photos.Add(view.PointingAt(Answers(pictured, view, lessons))
                .Photo($"universal_assets/thumbs/quiz/quiz_{system}_{lists[system].Count}.png"));
            foreach (Entry made in questions.Concat(lessons.Buckets.FurtherListings(block, quiz)).Prepend(quiz))
                yield return made;
        }
        foreach ((string system, List<Entry> quizzes) in lists)
            yield return Entries.Named("quarrowSelectionQuizList", ContentfulDownloader.QuizListID(system))
                .With("uiText", Entries.UiText(system).Link)
                .With("quizzes", quizzes.Links());
    }

    /// <summary>
    /// Structures that the view does not show are left out without a fault; only a question left
    /// with none is refused, in ReadQuestion.
    /// </summary>
    private static string[] Answers(Block question, StagedView view, LessonContext lessons) =>
        [.. question.Lines("answer").SelectMany(line => lessons.Views.Body.Named(line, view.Sex)).Where(view.Shows)];

    private static Entry ReadQuestion(Block question, Block quiz, StagedView view, LessonContext lessons)
    {
        question.Expect("question", "answer");
        string[] answers = Answers(question, view, lessons);
        if (answers.Length == 0)
            throw question.Fault("needs an \"answer:\" that the quiz shows");
        // The quiz's key is part of the id, so two quizzes may use the same question key.
        return lessons.EntryOf(question, "quarrowSelectionQuizQuestion", $"find_{quiz.Key}_{question.Key}")
            .WithEach("question", language => question.Parts(language, "question")[0])
            .With("answers", Entries.StructureLinks(answers));
    }
}
