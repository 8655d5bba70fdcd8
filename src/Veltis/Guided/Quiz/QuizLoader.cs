/*
 * Loads the multiple-choice quizzes of the units and keeps them in buckets that are looked up by
 * file id. QuizLoader reads a file for each id and language and passes its entries to
 * MultipleChoiceQuizLoader, which parses them and acts as their registry. The first load creates
 * the buckets; a change of language refills those same buckets and then tells the registry that
 * the update is complete.
 */
namespace Veltis.Guided;

/// <summary>The registry of the multiple-choice quizzes, which come from the unit files and from the units' quiz files.</summary>
[MainScenePart]
public sealed class MultipleChoiceQuizLoader() : ContentLoader<MultipleChoiceQuiz>(MultipleChoiceQuiz.ContentType, searchOrder: 60)
{
    private const string Thumbnails = "Contentful/quizzes/thumbnails/";

    public override MultipleChoiceQuiz? ParseJSON(string json)
    {
        // An entry that ParseEntry does not accept gives null, which QuizLoader.Read turns into a
        // fault for the whole file.
        if (ParseEntry(json, "multiple choice quize") is not { } entry) return null;
        // Only the bare file name is kept, without folder or extension, as the sprite is looked up
        // in the thumbnails folder.
        Sprite? OfSex(string field) => Sprite.Find(Thumbnails + Path.GetFileNameWithoutExtension(FileName(entry, field)));

        var fields = entry["fields"];
        string title = fields["title"].Text;
        List<QuizQuestion> questions =
        [
            .. fields["questions"].Items.Select(question => question["fields"]).Select(question => new VeltisMultipleChoiceQuestion(
                question["id"].Text, title, question["prompt"].Text, question["answer"].Text, question["distractors"].Text)),
        ];
        return new(entry["sys"]["id"].Text, fields["id"].Text, title, fields["category"].Text, fields["associatedWords"].Text, questions,
            fields["thumbnail"].Exists ? FindThumbnail(entry, Thumbnails, title, "quiz") : null,
            OfSex("maleThumbnail"), OfSex("femaleThumbnail"));
    }

    /// <summary>The quiz files come after the units, and <see cref="QuizLoader"/> tells when they have been read.</summary>
    protected override void UnitsUpdated() { }
}

/// <summary>Reads the units' quiz files, each of which is one page of the menu's Quizzes tab.</summary>
[MainScenePart]
public sealed class QuizLoader : Singleton<QuizLoader>
{
    private static readonly string[] FileIDs =
        ["cardiovascular_quizzes", "respiratory_quizzes", "renal_quizzes", "gastrointestinal_quizzes", "musculoskeletal_quizzes"];

    /// <summary>
    /// Filled by LoadQuizzes, while UpdateQuizzes only changes the buckets already in it.
    /// </summary>
    private readonly Dictionary<string, List<ContentBucket>> m_idToContent = [];

    private static ContentLoader<MultipleChoiceQuiz> Registry => MultipleChoiceQuizLoader.Required;

    /// <summary>
    /// A known id gives the stored list itself, not a copy; an unknown id gives a new empty list.
    /// </summary>
    public List<ContentBucket> GetBucketsBasedOnID(string id) => m_idToContent.GetValueOrDefault(id) ?? [];

    public void LoadAllQuizzes(string locale, bool fromResources)
    {
        foreach (string id in FileIDs) LoadQuizzes(id, locale, fromResources);
    }

    /// <param name="fromResources">False reads the copy that a download has left in the storage folder.</param>
    public void LoadQuizzes(string id, string locale, bool fromResources)
    {
        // The empty list is stored before reading, so a file that fails still leaves its id known,
        // with no buckets.
        var buckets = m_idToContent[id] = [];
        Read(id, locale, fromResources, (bucketID, hits) => buckets.Add(new("", bucketID, "", hits)));
    }

    public void UpdateAllQuizzes(string locale)
    {
        foreach (string id in FileIDs) UpdateQuizzes(id, locale, fromResources: true);
    }

    public void UpdateQuizzes(string id, string locale, bool fromResources)
    {
        if (!m_idToContent.TryGetValue(id, out var buckets)) Log.Warning($"Attempting to update a unit that does not exist - {id}");
        else
        {
            // The bucket objects are kept and only their content is exchanged, so whoever holds
            // one sees the new language. A bucket id that was not loaded before is passed over.
            Read(id, locale, fromResources, (bucketID, hits) =>
                buckets.Find(bucket => bucket.Id == bucketID)?.UpdateContent(hits.Select(hit => hit.data!)));
        }
    }

    public void LanguageChangeHandler(string newLang)
    {
        // The buckets must be refilled before the registry announces that it is complete.
        UpdateAllQuizzes(newLang);
        Registry.LoaderUpdateComplete();
    }

    protected override void Begin()
    {
        LocalizationManager.Required.onLanguageChange.Add(this, LanguageChangeHandler);
        LoadAllQuizzes(LocalizationManager.Required.currentLanguage, fromResources: true);
    }

    private static void Read(string id, string locale, bool fromResources, Action<string, List<PemrodAsset>> take)
    {
        string file = $"quizzes/{id}_{locale}";
        try
        {
            var fields = UnitLoader.ReadFile(file, fromResources)["fields"];
            // The list is finished before take is called, so one unreadable quiz throws first and
            // the buckets stay as they were. Entries of another type are merely left out.
            take(fields["id"].Text, [.. fields["content"].Items.Where(IsMultipleChoice).Select(entry =>
                ((IUnitEntryReader)Registry).Read(entry) ?? throw new FormatException("A quiz cannot be read."))]);
        }
        catch (Exception fault) when (fault is FormatException || SafeFile.IsDiskFault(fault))
        {
            UnitLoader.ReportFault($"Something went wrong when loading quizzes.\n{fault.Message}\n{file}", fromResources);
        }
    }

    private static bool IsMultipleChoice(Json entry)
    {
        // Filters by the entry's own type field, with a warning for each entry it drops, so that
        // one foreign type does not cost the file its other quizzes.
        string type = entry["fields"]["type"].Text;
        if (type != "multiple choice") Log.Warning($"\"{type}\" quiz types have not been implemented.");
        return type == "multiple choice";
    }
}
