/*
 * Local records, keyed by id and then by language, are held against the entries fetched from the
 * service. Verify and StartVerifyingQuizzes walk the ids, Compare goes through the languages of an
 * entry, and Difference words what is wrong with one field. Compare logs the mismatches and
 * returns their number, which Summarize reports at the end.
 */
namespace ContentService.Tools.Uploads;

// After an upload: does the service hold what the files say? One error for each entry and language that differs.
public sealed partial class ContentfulUploader
{
    /// <summary>
    /// Run turns an unusable input file into a logged error; StartVerifyingQuizzes, called
    /// directly, lets that exception reach its caller.
    /// </summary>
    public Task VerifyQuizzes() => Run(StartVerifyingQuizzes);

    public Task VerifyModelTourUpload() => Run(StartVerifyModelTourUpload);

    public Task StartVerifyModelTourUpload() => Verify(ReadTourStops(), StopTypes, "id");

    public Task VerifyStructureNames() => Run(() => Verify(ReadStructureNames(), ["structure"], "objectId"));

    public Task VerifyStructureDefinitions() => Run(() => Verify(ReadStructureDefinitions(), ["definition"], "id"));

    public async Task StartVerifyingQuizzes()
    {
        var quizzes = ReadQuizzes();
        int errors = 0;
        Say("----- VERIFY FROM CONTENTFUL BEGIN -----");
        foreach ((string id, var texts) in Counted(quizzes))
        {
            if (await Fetch(["quiz"], "id", id, () => Error("what do"), Plain) is not { } quiz)
                continue;
            errors += Compare(quiz, texts);
            foreach (Json question in await QuestionsOf(quiz))
                errors += Compare(question, TextsOf(question, texts));
        }
        Say("----- VERIFY FROM CONTENTFUL END -----");
        Summarize(errors);
    }

    /// <summary>
    /// Gives "" for no difference. An empty local text counts as none, because UpdateJSON doesn't
    /// write one either. Otherwise local "a" and remote "b" in distractors give "local distractors
    /// a do not match remote distractors b; ", ready to be joined with the next field's.
    /// </summary>
    private static string Difference(ContentfulContent record, string field, string local, string remote)
    {
        // A stop is compared as the record that its entry would make.
        if (record is ModelTourStopData)
            remote = field == "associatedWords" ? new ModelTourStopData("", "", "", remote).associatedWords : remote.Trim();
        bool areQuizWords = record is MCQuiz && field == "associatedWords";
        string name = areQuizWords ? "associated words" : field, verb = areQuizWords || field == "distractors" ? "do" : "does";
        return local == "" || local == remote ? "" : $"local {name} {local} {verb} not match remote {name} {remote}; ";
    }

    private async Task Verify<T>(OrderedDictionary<string, OrderedDictionary<string, T>> records, string[] contentTypes, string idField)
        where T : ContentfulContent
    {
        int errors = 0;
        foreach ((string id, var texts) in Counted(records))
            if (await Fetch(contentTypes, idField, id) is { } entry)
                errors += Compare(entry, texts);
        Summarize(errors);
    }

    private int Compare<T>(Json entry, OrderedDictionary<string, T> texts) where T : ContentfulContent
    {
        int errors = 0;
        foreach ((string language, T record) in texts)
        {
            // A field or language that the entry lacks reads as "", so a local text for it shows
            // up as a difference instead of failing.
            string differences = string.Concat(record.TextsFor(entry)
                .Select(text => Difference(record, text.Field, text.Text, entry.Field(text.Field, language).Text)));
            if (differences == "")
                continue;
            Error($"{record.id} has a matching error: {differences}");
            // Counts languages, not fields: three wrong fields in one language make one error here
            // and one in Tally.Failed.
            errors++;
        }
        return errors;
    }

    private void Summarize(int errors) =>
        Say("Test complete, " + errors switch { 0 => "no errors", 1 => "1 error", _ => $"{errors} errors" });
}
