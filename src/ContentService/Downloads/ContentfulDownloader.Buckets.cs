/*
 * Builds one text file per unit, per quiz bucket and for the sample tours, in each language. A run
 * starts from a bucket with a known id, fetches its linked entries in full, completes them
 * according to their content type and puts them where their links stood. The entries are changed
 * in place and the file is saved as the last step, so an exception on the way leaves an earlier
 * file as it was. CompleteBucket serves both the buckets inside a unit and the quiz buckets, each
 * caller handing it the method that completes an entry; the sample tours have a loop of their own.
 */
namespace ContentService.Downloads;

// Units, their quizzes and the sample tours: buckets whose entries are completed link by link. None of them fetches a media file.
public sealed partial class ContentfulDownloader
{
    public const string SampleToursID = "veltis_sample_tours";

    private const string BucketType = "contentBucket", TitleLink = "titleLink";

    public static IReadOnlyList<string> Units { get; } =
        ["respiratory", "renal", "cardiovascular", "nervous", "gastrointestinal", "musculoskeletal"];

    /// <summary>
    /// The unit "nervous" has no place here, so DownloadAllQuizzes asks for no quiz bucket for it.
    /// </summary>
    public static IReadOnlyList<string> UnitsWithQuizzes { get; } =
        ["cardiovascular", "respiratory", "renal", "musculoskeletal", "gastrointestinal"];

    public static string UnitID(string unit) => $"veltis_unit_{unit}";

    /// <summary>
    /// The system stands in the middle: "renal" gives "veltis_renal_system_quizzes", while UnitID
    /// gives "veltis_unit_renal".
    /// </summary>
    public static string UnitQuizzesID(string unit) => $"veltis_{unit}_system_quizzes";

    public Task<bool> DownloadUnitsButton(bool downloadFiles) => DownloadAllUnits(true, downloadFiles);

    public Task<bool> DownloadAllUnits(bool saveToDataPath, bool downloadFiles) =>
        ForAllLocales(locale => DownloadAllUnitsForLocale(locale, saveToDataPath, downloadFiles));

    public Task<bool> DownloadAllUnitsForLocale(string locale, bool saveToDataPath, bool downloadFiles) =>
        Each(Units, unit => DownloadUnit(UnitID(unit), locale, unit, saveToDataPath, downloadFiles));

    /// <summary>For the running program: into its storage folder.</summary>
    public Task<bool> DownloadUnitLocal(string contentfulUnitID, string system, string locale) =>
        Logged("DownloadUnitLocal", () => DownloadUnit(contentfulUnitID, locale, system, false, false));

    public Task<bool> DownloadUnit(string unitEntryID, string locale, string systemName, bool saveToDataPath, bool downloadFiles) =>
        Logged($"DownloadUnit - unit_{systemName}_{locale}.txt", async () =>
        {
            Json unit = await RequiredList(BucketType, unitEntryID, locale);
            await LinkTextId(unit, TitleLink, TitleLink, English, Plain);
            // A unit is a bucket of buckets. Each inner one is completed before it replaces its
            // link at the same index, so the unit keeps their order and number.
            for (int i = 0; i < unit["fields"]["content"].Items.Count; i++)
            {
                Json bucket = await RequiredEntry(unit["fields"]["content"][i], locale, Typed);
                await CompleteBucket(bucket, locale, CompleteUnitEntry);
                LinkJSON(unit, bucket, "content", i);
            }
            Save($"units/unit_{systemName}_{locale}.txt", unit.ToString(), saveToDataPath);
            return true;
        });

    /// <summary>
    /// Only the argument tells this from the overload without one, which fetches quiz lists by body
    /// system. Both use the quizzes folder, but this one names a file "renal_quizzes_{locale}.txt"
    /// and the other "quizzes_urinary_{locale}.txt".
    /// </summary>
    public Task<bool> DownloadQuizzesButton(bool downloadFiles) => DownloadAllQuizzes(true, downloadFiles);

    public Task<bool> DownloadAllQuizzes(bool saveToDataPath, bool downloadFiles) =>
        ForAllLocales(locale => DownloadAllQuizzesForLocale(locale, saveToDataPath, downloadFiles));

    public Task<bool> DownloadAllQuizzesForLocale(string locale, bool saveToDataPath, bool downloadFiles) =>
        Each(UnitsWithQuizzes, unit => DownloadQuizzes(UnitQuizzesID(unit), unit, locale, saveToDataPath, downloadFiles));

    public Task<bool> DownloadQuizzes(string quizBucketEntryID, string unitName, string locale, bool saveToDataPath, bool downloadFiles) =>
        Logged($"DownloadQuizzes - {unitName}_quizzes_{locale}.txt", async () =>
        {
            Json bucket = await RequiredList(BucketType, quizBucketEntryID, locale);
            // An entry that is no quiz draws a message but stays in the bucket as fetched, since
            // CompleteBucket adds it once this call returns.
            await CompleteBucket(bucket, locale, (entry, _) => TypeOf(entry) == "quiz"
                ? Complete(entry, "questions", locale, "maleThumbnail", "femaleThumbnail")
                : LeaveAsItIs($"{TypeOf(entry)} content type has"));
            Save($"quizzes/{unitName}_quizzes_{locale}.txt", bucket.ToString(), saveToDataPath);
            return true;
        });

    public Task<bool> DownloadSampleToursButton(bool downloadMedia) => DownloadSampleTours(downloadMedia);

    public Task<bool> DownloadSampleTours(bool downloadMedia) =>
        ForAllLocales(locale => DownloadSampleToursForLocale(locale, downloadMedia));

    public Task<bool> DownloadSampleToursForLocale(string locale, bool downloadMedia) =>
        Logged($"DownloadSampleToursForLocale - {locale}", async () =>
        {
            Json bucket = await RequiredList(BucketType, SampleToursID, locale);
            for (int i = 0; i < bucket["fields"]["content"].Items.Count; i++)
            {
                Json entry = await RequiredEntry(bucket["fields"]["content"][i], locale, Typed);
                Say(TypeOf(entry));
                // Only a tour has its stops and thumbnails filled in; an entry of another type
                // still takes its link's place, just as it was fetched.
                if (TypeOf(entry) == "modelTour")
                    await Complete(entry, "stops", locale, "maleThumbnail", "femaleThumbnail");
                LinkJSON(bucket, entry, "content", i);
            }
            Save($"sample_tours/sample_tours_{locale}.txt", bucket.ToString(), saveToDataPath: true);
            return true;
        });

    private static string TypeOf(Json entry) => entry["sys"]["contentType"]["sys"]["id"].Text;

    /// <summary>
    /// The callback returns no value, so it must make its changes on the very entry that it is
    /// given; that object is what goes into the bucket.
    /// </summary>
    private async Task CompleteBucket(Json bucket, string locale, Func<Json, string, Task> complete)
    {
        await LinkTextId(bucket, TitleLink, TitleLink, English, Plain);
        // Without a list of links only the title is done, and the content field is left as it
        // came.
        if (bucket["fields"]["content"].Kind != JsonKind.Array)
            return;

        // Entries without a content type are dropped, so the list is built anew instead of being
        // replaced index by index: with links a, b and c, and no type for b, it ends as a, c. The
        // index -1 below then swaps the whole field at once.
        var content = Json.Array();
        foreach (string id in bucket["fields"]["content"].Items.Select(IdOf))
        {
            // An entry that cannot be fetched ends the download here, unlike in LinkEntries, where
            // such a link is left standing.
            Json entry = await GetEntry(id, locale, Typed) ?? throw new DownloadFailure($"The entry \"{id}\" could not be fetched.");
            if (TypeOf(entry) == "")
            {
                Say($"Could not resolve contentType of entry with ID: {id}");
                continue;
            }
            Say(TypeOf(entry));
            await complete(entry, locale);
            content.Add(entry);
        }
        LinkJSON(bucket, content, "content", -1);
    }

    /// <summary>
    /// A type without an arm of its own falls to the last one. A quiz gets only its questions and
    /// main thumbnail here, whereas DownloadQuizzes also asks for the male and female ones.
    /// </summary>
    private Task CompleteUnitEntry(Json entry, string locale) => TypeOf(entry) switch
    {
        "quiz" => Complete(entry, "questions", locale),
        "modelTour" => Complete(entry, "stops", locale, "maleThumbnail", "femaleThumbnail", "healthKitThumbnail"),
        "illustrationSlideshow" => CompleteSlideshow(entry, locale),
        "animation" => CompleteAnimation(entry, locale),
        "crossSectionVeltis" or "muscleAction" => LinkAsset(entry, "thumbnail"),
        BucketType => LeaveAsItIs("Nested content buckets have"),
        string type => CompleteOther(entry, type, locale),
    };

    /// <summary>A kind that is not known here needs no more than to call its picture and the entries that it is made of so.</summary>
    private async Task CompleteOther(Json entry, string type, string locale)
    {
        bool hasThumbnail = entry["fields"]["thumbnail"].Exists, hasParts = entry["fields"]["parts"].Exists;
        // With neither field there is only the message, and the two steps below do nothing.
        if (!hasThumbnail && !hasParts)
            await LeaveAsItIs($"{type} content type has");
        if (hasParts)
            await LinkEntries(entry, "parts", locale);
        if (hasThumbnail)
            await LinkAsset(entry, "thumbnail");
    }

    /// <summary>
    /// The main thumbnail is asked for whether or not the entry has one, and LinkJSON reports an
    /// error if the field is absent. The optional ones are checked first, so an entry without them
    /// passes silently.
    /// </summary>
    private async Task Complete(Json entry, string listField, string locale, params string[] optionalThumbnails)
    {
        await LinkEntries(entry, listField, locale);
        await LinkAsset(entry, "thumbnail");
        foreach (string thumbnail in optionalThumbnails.Where(field => entry["fields"][field].Exists))
            await LinkAsset(entry, thumbnail);
    }

    private async Task CompleteSlideshow(Json slideshow, string locale)
    {
        for (int i = 0; i < slideshow["fields"]["slides"].Items.Count; i++)
        {
            // A slide has links of its own, so it is given its picture and labels before it takes
            // the place of its link.
            Json slide = await RequiredEntry(slideshow["fields"]["slides"][i], locale, Typed);
            await LinkAsset(slide, "illustration");
            await LinkEntries(slide, "labels", locale);
            LinkJSON(slideshow, slide, "slides", i);
        }
        await LinkAsset(slideshow, "thumbnail");
    }

    private async Task CompleteAnimation(Json animation, string locale)
    {
        // The two names differ here, so LinkTextId removes "nameLink" and any "name" that the
        // entry had, then writes the id of the linked text as "name".
        await LinkTextId(animation, "nameLink", "name", locale, Typed);
        // Subtitles are asked for in the language of the run; the thumbnail and the video use
        // LinkAsset's default, English.
        await LinkAsset(animation, "subtitleData", locale);
        await LinkAsset(animation, "thumbnail");
        await LinkAsset(animation, "video");
    }

    private Task LeaveAsItIs(string subject)
    {
        Say($"{subject} not been implemented yet.");
        return Task.CompletedTask;
    }
}
