/*
 * Loads the structure quizzes of the current language and makes them available to menus, search,
 * unit files and deep links. Begin and each change of language start LoadData, which waits for the
 * structures, reads one file per body system through AddQuizzes and then sets doneLoading. The
 * quizzes are held twice, by system in quizViews and by id in quizzesByID, and each is entered in
 * the app's search. Outside this class they mostly travel as PemrodAsset hits that carry only
 * system and id.
 */
namespace Veltis.Guided;

// The quizzes of the current language.
public sealed partial class QuizManager : IUnitEntryReader
{
    /// <summary>The content type of its entries, and the type of a search hit or a bucket's item that stands for one.</summary>
    public const string AssetType = "quarrowSelectionQuiz";

    private static readonly string[] Systems =
        ["skeletal", "digestive", "circulatory", "nervous", "muscular", "reproductive", "respiratory", "urinary"];

    /// <summary>
    /// Kept so that a later change of language can stop a load that is still waiting.
    /// </summary>
    private TaskHandle? loading;

    public OrderedDictionary<string, List<QuizObject>> quizViews { get; } = [];

    /// <summary>By their ids in small letters.</summary>
    public Dictionary<string, QuizObject> quizzesByID { get; } = [];

    /// <summary>
    /// Goes false as soon as a change of language is announced, and true again when LoadData has
    /// been through the systems, even if no quizzes were found.
    /// </summary>
    public bool doneLoading { get; private set; }

    /// <summary>From 0, in its system's list.</summary>
    public int GetQuizIndex(QuizObject quiz) => quizViews.GetValueOrDefault(quiz.system)?.FindIndex(listed => listed.id == quiz.id) ?? -1;

    public void LanguageChange()
    {
        doneLoading = false;
        // Without the stop, two quick changes of language would leave two loads waiting for the
        // structures.
        loading?.Stop();
        loading = StartTask(LoadData());
    }

    /// <summary>A file that is missing or damaged gives no quizzes.</summary>
    public void AddQuizzes(string system)
    {
        // For the urinary system in "it" this is Contentful/quizzes/quizzes_urinary_it.
        string path = $"Contentful/quizzes/quizzes_{system}_{LocalizationManager.Required.currentLanguage}";
        var list = new QuizListJSON(Resources.LoadJsonIfAny(path));
        quizViews[system] = [.. list.quizzes.Select(entry => Read(entry.fields))];
        foreach (var quiz in quizViews[system])
        {
            // If two quizzes share an id, the one read later takes the place.
            quizzesByID[quiz.id] = quiz;
            foreach (string word in quiz.associatedWords.Prepend(quiz.name))
                AppSearchManager.Instance().AddWord(word, AssetType, system, quiz.id);
            foreach (string id in quiz.associatedStructures) AppSearchManager.Instance().AddID(id, AssetType, system, quiz.id);
        }
    }

    /// <summary>By name, without the number that may lead it.</summary>
    public List<PemrodAsset> Search(string searchVal) =>
    [
        .. from quiz in quizViews.Values.SelectMany(quizzes => quizzes)
           let priority = ViewLoader.MatchOfName(quiz.name, searchVal)
           where priority != AppSearchPriority.None
           select Hit(quiz.system, quiz.id, priority),
    ];

    public List<PemrodAsset> GetAssetsForSystem(string system) =>
        [.. (quizViews.GetValueOrDefault(system) ?? []).Select(quiz => Hit(quiz.system, quiz.id))];

    /// <summary>
    /// An entry with an empty id gives null. The id is put in small letters to match the keys of
    /// quizzesByID.
    /// </summary>
    PemrodAsset? IUnitEntryReader.Read(Json entry) =>
        new QuizJSON(entry).fields is { id.Length: > 0 } quiz ? Hit(quiz.system, quiz.id.ToLowerInvariant()) : null;

    protected override void Wake()
    {
        ContentModes.Register(this);
        UnitLoader.Route(AssetType, this);
    }

    protected override void Begin()
    {
        LocalizationManager.Required.languageChanging.Add(this, _ => doneLoading = false);
        LocalizationManager.Required.languageChangeEvent.Add(this, LanguageChange);
        Selection.selectionEdited.Add(this, TakeNextGuess);
        // The first load takes the same way as a change of language.
        LanguageChange();
    }

    [DeepLinkTarget("quiz")]
    private static bool CalledQuiz(string id)
    {
        if (Required.quizzesByID.GetValueOrDefault(id) is { } quiz)
        {
            // The event is handed over as an action, to be sent when the launcher reports the
            // opening. The result is false here too if the quiz has no questions.
            return Required.DoQuizStuff(quiz,
                () => PemrodAnalyticsWrapper.doEventHit("Quizzes via Link", $"System: {quiz.system}, ID: {quiz.id}", quiz.name));
        }
        Log.Message("quiz id is invalid");
        return false;
    }

    private static PemrodAsset Hit(string system, string id, AppSearchPriority priority = AppSearchPriority.None) =>
        new() { type = AssetType, system = system, id = id, priority = priority };

    /// <summary>
    /// Turns the id of a content entry into the id of a structure on the model. A failure is logged
    /// and gives null, which the callers filter out with OfType.
    /// </summary>
    private static string? StructureOf(string entryID, string complaint)
    {
        if (StructureManager.getStructureJSONByEntryID(entryID) is { } record) return record.fields.objectId;
        Log.Error(complaint);
        return null;
    }

    private static QuizObject Read(QuizJSONFields fields)
    {
        // The name is also filed with the translations, under the system and id, as each
        // question's prompt is below.
        LocalizationManager.Required.SetQuizPrompt(fields.system, fields.id, fields.name);
        return new()
        {
            system = fields.system,
            _id = fields.id,
            _name = fields.name,
            gender = fields.gender,
            timeline = fields.timeline,
            stage = fields.stage,
            questions = [.. fields.questions.Select(question => Read(question, fields.system))],
            associatedWords = fields.SearchWords,
            associatedStructures =
            [
                .. fields.getAssociatedStructureContentfulEntryIDs()
                    .Select(id => StructureOf(id, $"Something went wrong when assigning associated structure for quiz.\n{id}"))
                    .OfType<string>(),
            ],
        };
    }

    private static QuizQuestionObject Read(QuizQuestionJSON question, string system)
    {
        LocalizationManager.Required.SetQuizPrompt(system, question.id, question.question);
        var answers = ContentfulReferenceLinkJSON.EntryIds(question.answers)
            .Select(id => StructureOf(id, $"Warning! No answer found for entry: {id} on question: {question.id}"));
        // An answer without a structure is dropped, but the question stays in the quiz.
        return new() { id = question.id, system = system, answers = [.. answers.OfType<string>()] };
    }

    private IEnumerator<Wait> LoadData()
    {
        // Answers are resolved against the structure records while the files are read, so those
        // must be complete first. After this wait there is no further yield, so the lists are
        // rebuilt in one go and no frame sees them half filled.
        yield return Wait.Until(() => StructureManager.doneLoading);
        quizzesByID.Clear();

        // Without the structures no question has an answer, and their loader has said why.
        if (StructureManager.structureList.Count > 0) Array.ForEach(Systems, AddQuizzes);
        doneLoading = true;
        FinishReloading();
    }

    /// <summary>A quiz that is running goes on in the new words.</summary>
    private void FinishReloading()
    {
        // chosenQuiz remains the object the quiz was started with, so its shuffled order and the
        // user's place survive the reload; the signals only make the listeners read the texts
        // again.
        if (!IsQuizActive()) return;
        changed.Raise();
        ContentModes.Changed.Raise();
    }
}
