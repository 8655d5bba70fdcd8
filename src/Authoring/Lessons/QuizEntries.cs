/*
 * Turns quiz blocks and the question blocks grouped under them into linked entries. ReadQuiz
 * builds the questions first, because the quiz entry holds links to them, then adds the thumbnail
 * and the listings that lead to the quiz. WithChoices checks and fills one question in all
 * languages.
 */
using Authoring.Views;

namespace Authoring.Lessons;

/// <summary>The multiple-choice quizzes. Each stands in its buckets, and among the quizzes of their units.</summary>
public sealed class QuizEntries() : LessonEntries("quizzes")
{
    private const string QuestionForm = "question | right answer | wrong answer | wrong answer? | wrong answer? | wrong answer?";

    protected override int Rank => 90;

    protected override IEnumerable<Entry> Read(List<Block> blocks, LessonContext lessons) =>
        Block.Grouped(blocks, "quiz", "question").SelectMany(quiz => ReadQuiz(quiz.Head, quiz.Members, lessons));

    private static IEnumerable<Entry> ReadQuiz(Block block, List<Block> questionBlocks, LessonContext lessons)
    {
        block.Expect("quiz", [.. Buckets.Settings, .. ViewReader.Settings]);
        Entry[] questions = [.. questionBlocks.Select(question =>
            WithChoices(lessons.EntryOf(question, "multipleChoiceQuizQuestion", $"question_{block.Key}_{question.Key}"), question))];
        Entry quiz = Titled(lessons.EntryOf(block, "quiz", "quiz_" + block.Key), block)
            .With("type", "multiple choice")
            .With("category", lessons.Buckets.CategoryOf(block))
            .With("questions", questions.Links());
        quiz.With("thumbnail", lessons.Thumbnail(lessons.Views.Read(block), "quizzes", quiz));
        // Intersect also drops repeats, so a quiz in two buckets of one unit is listed once among
        // that unit's quizzes, and units without such a list are passed over.
        var inQuizTabs = lessons.Buckets.Of(block).Select(bucket => bucket.Unit).Intersect(ContentfulDownloader.UnitsWithQuizzes)
            .Select(unit => Buckets.Listing(ContentfulDownloader.UnitQuizzesID(unit), quiz));
        return [quiz, .. questions, .. lessons.Buckets.Listings(block, quiz), .. inQuizTabs];
    }

    private static Entry WithChoices(Entry question, Block block)
    {
        block.Expect("question");
        // Empty parts are removed, so "Q | A | B | | C" becomes Q, A, B, C, which makes A the
        // right answer and "B|C" the distractors.
        var parts = Language.All.ToDictionary(language => language, language =>
            Array.FindAll(block.Parts(language, QuestionForm), part => part != ""));
        foreach ((Language language, string[] each) in parts)
        {
            if (each.Length != parts[Language.English].Length)
                throw block.Text(language).Fault("has another number of answers than the English line");
            // The question itself is among the parts, so an answer that repeats it is refused too.
            if (each.Distinct().Count() < each.Length)
                throw block.Text(language).Fault("has the same answer twice");
        }
        return question
            .WithEach("prompt", language => parts[language][0])
            .WithEach("answer", language => parts[language][1])
            .WithEach("distractors", language => string.Join('|', parts[language][2..]));
    }
}
