/*
 * Rewrites text fields across the entries of a content type. A tool names the type, fields and
 * languages, a rule from Rewrites and a function that decides on saving, and hands them to Fix.
 * Fix applies the rule in place, asks that function for a log line, and saves the entry or counts
 * it as skipped. Always and WhenChanged supply the two usual decisions, and Shown wraps a rule so
 * that its effect is logged. The methods that call Run start the same work from outside.
 */
namespace ContentService.Tools.Uploads;

// Tools that rewrite a field in every entry of a content type.
public sealed partial class ContentfulUploader
{
    /// <summary>
    /// Passed to WithoutNumber for quiz names; quickview names go through that rule without this
    /// argument.
    /// </summary>
    private const int LastQuizNumberPosition = 5;
    private const string FingerBones = "FixFingerBonesCoroutine";

    public Task FixDefinitionLineBreaks() => Run(FixDefinitionLineBreaksCoroutine);

    public Task RemoveHTMLEntitiesFromDefinitionsButton() => Run(RemoveHTMLEntitiesFromDefinitions);

    public Task RemoveHTMLEntitiesFromNIHButton() => Run(RemoveHTMLEntitiesFromNIH);

    public Task RemoveQuickviewNumbersButton() => Run(RemoveQuickviewNumbers);

    public Task RemoveQuizNumbersButton() => Run(RemoveQuizNumbers);

    public Task ReplaceLatinAbbreviationsButton() => Run(ReplaceLatinAbbreviations);

    public Task FixFingerBones() => Run(FixFingerBonesCoroutine);

    public Task UpdateContentfulEntriesWithExtraSpacesButton() => Run(UpdateContentfulEntriesWithExtraSpaces);

    public Task FixDefinitionLineBreaksCoroutine() => Logged("FixDefinitionLineBreaksCoroutine", () =>
        Fix("definition", ["text"], Entry.Locales, Rewrites.LineBreaks, WhenChanged("Saving entry: ")));

    public Task RemoveHTMLEntitiesFromDefinitions() => Logged("RemoveHTMLEntitiesFromDefinitions", () =>
        Fix("definition", ["text"], Entry.Locales, Shown("Definition Text", Rewrites.Quotes), Always("Definition")));

    /// <summary>
    /// The check for "[br]" only logs, and it must come before the rule, which may change the text.
    /// </summary>
    public Task RemoveHTMLEntitiesFromNIH() => Logged("RemoveHTMLEntitiesFromNIH", () =>
        Fix("nihDisease", ["text"], Entry.Locales, Shown("Disease Text", text =>
        {
            if (text.Contains("[br]"))
                Say("Found [br] in text!!!");
            return Rewrites.BreakMarkers(text);
        }), Always("Disease")));

    public Task RemoveQuickviewNumbers() => Logged("RemoveQuickviewNumbers", () =>
        Fix("quickview", ["name"], Entry.Locales, name => Rewrites.WithoutNumber(name), Always("Quickview")));

    public Task RemoveQuizNumbers() => Logged("RemoveQuizNumbers", () => Fix("quarrowSelectionQuiz", ["name"], Entry.Locales,
        Shown("Quiz Name", name => Rewrites.WithoutNumber(name, LastQuizNumberPosition)), Always("Quiz")));

    public Task ReplaceLatinAbbreviations() => Logged("Update Latin Abbreviations", async () =>
    {
        // When the entries can't be fetched, the list is empty and the tool ends with counts of
        // zero.
        IReadOnlyList<Json> terms = await GetAllEntriesWithContentType("latinName") ?? [];
        Say($"Size: {terms.Count}");
        // Chosen before any rewriting, so the count logged at the end is of names that had a dot,
        // not of names that the rule altered. The saving function below ignores the change flag,
        // so these entries are saved either way. It runs after the rule and therefore logs the new
        // name.
        Json[] abbreviated = [.. terms.Where(term => term.Field("name").Text.Contains('.'))];
        await Fix(abbreviated, ["name"], [English], name =>
        {
            Say("Found: " + name);
            return Rewrites.Latin(name);
        }, (term, _) => "Edited Entry Name: " + term.Field("name").Text);
        Say($"Number of Abbreviated Latin Terms: {abbreviated.Length}");
    });

    /// <summary>
    /// Runs two passes, one after the other, under a common outer log. The first covers four
    /// timeline fields of the muscle views, the second the single timeline of the quizzes. Only the
    /// English texts are rewritten, and unchanged entries are not saved.
    /// </summary>
    public Task FixFingerBonesCoroutine() => Logged(FingerBones, async () =>
    {
        string[] timelines = ["attachmentsTimeline", "bloodSupplyTimeline", "innervationTimeline", "detailsTimeline"];
        await Logged($"{FingerBones} - Muscle Details", () =>
            Fix("muscleDetailsView", timelines, [English], Rewrites.FingerBones, WhenChanged("Updating Muscle Details View: ")));
        await Logged($"{FingerBones} - Quizzes", () =>
            Fix("quarrowSelectionQuiz", ["timeline"], [English], Rewrites.FingerBones, WhenChanged("Updating Quiz: ")));
    });

    /// <summary>Changes nothing; <see cref="CheckAndReplaceFieldForContentType"/> does that work for one field.</summary>
    public Task UpdateContentfulEntriesWithExtraSpaces() => Logged("UpdateContentfulEntriesWithExtraSpaces", () => Task.CompletedTask);

    public Task CheckAndReplaceFieldForContentType(string contentType, string field, string language) =>
        Logged($"CheckAndReplaceFieldForContentType - {contentType} - {field} - {language}", async () =>
        {
            Json? listing =
                await GetAllEntriesOfType(contentType, "", "", language, "sys.id,fields,sys.contentType", ListingDepth, ListingPage);
            // The listing only picks candidates, those whose text the rule would change. The entry
            // is then fetched by its ID, and that fetched one is what Fix rewrites and saves. The
            // rule thus runs twice; if the fetched text turns out to need no change, Fix skips the
            // entry.
            foreach (Json item in Counted(listing?["items"].Items ?? []))
                if (item.Listed(field, language) is { } text && Rewrites.Spacing(text, language) != text
                    && await GetEntry(item.SysID()) is { } entry)
                    await Fix([entry], [field], [language], value => Rewrites.Spacing(value, language),
                        (fixedEntry, changed) => changed ? fixedEntry["fields"]["id"].ToString() : null);
        });

    /// <summary>
    /// Gives a line whether or not the entry changed, so Fix saves all entries it is used for.
    /// </summary>
    private static Func<Json, bool, string?> Always(string kind) => (entry, _) => $"{kind} JSON:\n{entry}";

    /// <summary>
    /// Answers null for an unchanged entry, which makes Fix skip it and spares a request.
    /// </summary>
    private static Func<Json, bool, string?> WhenChanged(string prefix) => (entry, changed) => changed ? prefix + entry.ContentID() : null;

    /// <summary>
    /// The wrapped rule returns just what the inner one does; only the two log lines are added.
    /// </summary>
    private Func<string, string> Shown(string what, Func<string, string> rule) => before =>
    {
        Say($"{what} Before: {before}");
        string after = rule(before);
        Say($"{what} After: {after}");
        return after;
    };

    /// <summary>
    /// A failed fetch is treated as an empty list, so nothing is rewritten or saved.
    /// </summary>
    private async Task Fix(string contentType, string[] fields, IEnumerable<string> languages, Func<string, string> rule,
        Func<Json, bool, string?> saving) =>
        await Fix(await GetAllEntriesWithContentType(contentType) ?? [], fields, languages, rule, saving);

    /// <summary><paramref name="saving"/> is told whether an entry changed, and answers the line to log if it is to be saved.</summary>
    private async Task Fix(
        IReadOnlyList<Json> entries, string[] fields, IEnumerable<string> languages, Func<string, string> rule,
            Func<Json, bool, string?> saving)
    {
        foreach (Json entry in Counted(entries))
        {
            // The rule's results are set on the entry itself, so its serialized form is kept here
            // to tell afterwards whether anything changed.
            string before = entry.ToString();
            // A field that has no text in a language is passed over, so the rule can't add a
            // translation that was not there.
            foreach (string field in fields)
                foreach (string language in languages)
                    if (entry.Field(field, language).TextOrNull is { } text)
                        entry.Set(field, language, rule(text));
            // Asked once per entry, after all its fields and languages are done, so several
            // changes lead to a single save.
            if (saving(entry, entry.ToString() != before) is not { } line)
            {
                Tally.Skipped++;
                continue;
            }
            Say(line);
            await SaveEntry(entry);
        }
    }
}
