/*
 * Reads quizzes and their multiple-choice questions from files for each language and writes them
 * into Contentful, making a quiz that is not there yet. StartUploadingQuizzes takes the records of
 * ReadQuizzes, lets CreateQuiz make a new quiz, then saves the quiz and the questions that
 * QuestionsOf finds behind its links, with TextsOf picking the texts of one question.
 * QuizQuestionFix is a separate tool: it makes selection questions from a folder and appends them
 * to quizzes that exist.
 */
namespace ContentService.Tools.Uploads;

public sealed partial class ContentfulUploader
{
    private const string Plain = "sys.id,fields", QuestionType = "multipleChoiceQuizQuestion",
        SelectionQuestionType = "quarrowSelectionQuizQuestion";
    private const string QuizFault = "Something went wrong when parsing the quizzes.";

    public Task UploadQuizzes() => Run(StartUploadingQuizzes);

    public Task DoQuizFix()
    {
        Say("DoQuizFix");
        return Run(QuizQuestionFix);
    }

    /// <summary>A quiz that exists keeps its list of questions; only a new one gets those of the English file.</summary>
    public async Task StartUploadingQuizzes()
    {
        var quizzes = ReadQuizzes();
        Say("----- UPLOAD TO CONTENTFUL BEGIN -----");
        foreach ((string id, var texts) in Counted(quizzes))
        {
            bool isNew = false;
            // Fetch gives null both for a failed request and for a quiz that is not published, so
            // isNew, set by the callback, tells them apart. A failure skips the quiz instead of
            // making a second one.
            Json? quiz = await Fetch(["quiz"], "id", id, () => isNew = true, Plain);
            if ((isNew ? await CreateQuiz(id, texts.GetValueOrDefault(English)) : quiz) is not { } working)
                continue;

            List<Json> questions = await QuestionsOf(working);
            Say("saving quiz");
            await SaveEntry(Translated(working, texts));
            foreach (Json question in questions)
            {
                Say("saving question");
                await SaveEntry(Translated(question, TextsOf(question, texts)));
            }
        }
        Say("----- UPLOAD TO CONTENTFUL END -----");
    }

    public async Task QuizQuestionFix()
    {
        string folder = Input("Editor/ContentfulConverters/quizfix");
        var loader = new FakeQuizLoader(folder);
        if (loader.questions.Count == 0)
            throw new FormatException($"There are no questions in {folder}.");
        foreach (FakeQuizQuestionToUpload question in Counted(loader.questions.Values))
        {
            if (await FindByID("quarrowSelectionQuiz", question.quizID) is not { } quiz
                || await LinksTo("structure", "objectId", question.answers, "Structure missing: ") is not { } answers)
                continue;
            Json body = question.prompt.Aggregate(EntryFields.Body().Set("id", question.id), (sofar, text) =>
                sofar.Set("question", text.Key, text.Value));
            // The entry just made is looked up again through the management interface, which also
            // holds unpublished entries.
            if (await CreateEntry(SelectionQuestionType, answers.Count > 0 ? body.Set("answers", answers) : body) != null
                && await Find(SelectionQuestionType, "id", question.id, () => Tally.Skipped++) is { } created)
                await SaveEntry(quiz.Set("questions", Json.Array([.. quiz.Field("questions").Items, MakeEntryLink(created)])));
        }
    }

    /// <summary>
    /// Takes from each language the first question with this id; a language without one is left
    /// out, so Translated has no step for it.
    /// </summary>
    private static OrderedDictionary<string, MCQuizQuestion> TextsOf(Json question, OrderedDictionary<string, MCQuiz> quiz) => new(
        from text in quiz
        from found in text.Value.questions.Where(record => record.id == question.ContentID()).Take(1)
        select KeyValuePair.Create(text.Key, found));

    private OrderedDictionary<string, OrderedDictionary<string, MCQuiz>> ReadQuizzes()
    {
        // Questions come first because each quiz record picks its own out of them by
        // quizContentfulID. English files have 11 columns and the others 12, so in a pair such as
        // 10, 11 the first index is the last English cell and the second the last cell elsewhere.
        var questions = new Dictionary<string, List<MCQuizQuestion>>();
        ReadLanguages(m_quizQuestionFileLocation, 11, 12, QuizFault, (language, rows) => questions[language] = rows.ConvertAll(row =>
            new MCQuizQuestion(row[1], row[0], row.In(language, 2, 3), row.In(language, 4, 5),
                string.Join('|', row.In(language, 6, 7), row.In(language, 8, 9), row.In(language, 10, 11)))), "QUIZ QUESTION ");
        // ConvertAll ends before its result is stored, so a bad question file leaves no
        // half-filled list; the quizzes of that language then get an empty one.
        return ReadRecords(m_quizFileLocation, 4, 5, QuizFault, (row, language) =>
            new MCQuiz(row[0], row.In(language, 1, 2), row.In(language, 3, 4),
            questions.GetValueOrDefault(language, []).FindAll(question => question.quizContentfulID == row[0])), "QUIZ ");
    }

    /// <summary>Null unless all its questions could be made: the list is never added to later.</summary>
    private async Task<Json?> CreateQuiz(string id, MCQuiz? english)
    {
        Say(id);
        if (english is not { questions.Count: > 0 })
        {
            Error($"The new quiz {id} needs its row and its questions in the English files.");
            return null;
        }
        var links = Json.Array();
        foreach (MCQuizQuestion question in english.questions.DistinctBy(question => question.id))
        {
            // Stopping here leaves the questions made so far in the service, where a later run
            // finds them by id and uses them again.
            if (await FindOrCreate(QuestionType, EntryFields.Body().Set("id", question.id)) is not { } entry)
                return null;
            links.Add(MakeEntryLink(entry));
        }
        // The test respects case and looks anywhere in the id: "heart_physiology_1" becomes
        // physiology, and an id without that word becomes pathology.
        return await FindOrCreate("quiz", EntryFields.Body().Set("id", id)
            .Set("category", id.Contains("physiology") ? "physiology" : "pathology").Set("type", "multiple choice")
            .Set("questions", links));
    }

    private async Task<List<Json>> QuestionsOf(Json quiz)
    {
        var questions = new List<Json>();
        // An id that is linked twice is read once, as saving a second copy would send an outdated
        // version. A question that cannot be read is left out and the others go on.
        foreach (string id in quiz.Field("questions").Items.Select(link => link.SysID()).Distinct())
            if (await GetEntry(id) is { } question)
                questions.Add(question);
        return questions;
    }
}
