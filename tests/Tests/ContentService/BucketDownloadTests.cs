/*
 * Checks that the downloader turns a tree of linked records into one file in which the links are
 * replaced by what they lead to. The constructor fills the simulated space with the renal unit,
 * whose single bucket holds items of different types and one link that leads nowhere. Tests add
 * records or make requests fail, run a download, and then read the saved file through SavedFields
 * and the log through Messages and Complaints.
 */
using ContentService;

namespace Tests.ContentService;

public class BucketDownloadTests : ServiceTest
{
    private const string UnitFile = "units/unit_renal_de.txt";

    public BucketDownloadTests()
    {
        // Several records share this picture, which has no German file. It shows that a German
        // download falls back to the English one.
        Json picture = Asset("t.png"), subtitles = Asset("film_en.json");
        // The subtitles do have a German file, so the same download must choose "film_de.json"
        // here.
        Space.Find("film_en.json")!.With("file", "de", Entry.AssetFile("film_de.json"));
        Space.Add(new Entry("uiText", "text").With("id", "text_id"));
        Add("modelTourStop", "stop").With("title", "en", "Stop").With("title", "de", "Halt");
        // Each type leaves out one of its thumbnails, here the female one, to show that a missing
        // field stays missing.
        Add("modelTour", "tour", ("stops", Links("stop")), ("thumbnail", picture), ("maleThumbnail", picture),
            ("healthKitThumbnail", picture));
        Add("multipleChoiceQuizQuestion", "question", ("prompt", "Why?"));
        Add("quiz", "quiz", ("questions", Links("question")), ("thumbnail", picture), ("femaleThumbnail", picture));
        Add("illustrationLabel", "label", ("text", "Leaflet"));
        Add("illustrationSlide", "slide", ("illustration", Asset("slide.png")), ("labels", Links("label")));
        Add("illustrationSlideshow", "slides", ("slides", Links("slide")), ("thumbnail", picture));
        // The film has a plain name and a link to a text; the link must win.
        Add("animation", "film", ("name", "Old"), ("nameLink", Link("text")), ("subtitleData", subtitles), ("thumbnail", picture),
            ("video", Asset("film.mp4")));
        Add("muscleAction", "action", ("thumbnail", picture));
        Add("contentBucket", "nested", ("content", Links("tour")));
        Add("podcast", "other");
        Add("riddle", "parted", ("parts", Links("question")));
        // No record "gone" exists, so this link cannot be resolved.
        Add("contentBucket", "bucket", ("titleLink", Link("text")),
            ("content", Links("tour", "gone", "quiz", "slides", "film", "action", "nested", "other", "parted")));
        // The unit is itself a bucket, found by its "id" field, with buckets as content.
        Add("contentBucket", "veltis_unit_renal", ("titleLink", Link("text")), ("content", Links("bucket")));
    }

    [Fact]
    public async Task EachEntryOfAUnitIsCompletedByItsType()
    {
        Assert.True(await Download());

        Json unit = SavedFields(UnitFile), bucket = unit["content"][0]["fields"];
        // ToDictionary throws on a repeated key, so an item written twice would fail here.
        var items = bucket["content"].Items.ToDictionary(item => item["sys"]["id"].Text, item => item["fields"]);
        // A title link is replaced by the "id" field of the text it leads to, not by the whole
        // record.
        Assert.Equal(("text_id", "text_id"), (unit["titleLink"].Text, bucket["titleLink"].Text));
        // The unresolved link is left out, while the others keep their order.
        Assert.Equal(["tour", "quiz", "slides", "film", "action", "nested", "other", "parted"], items.Keys);
        // The stop is written out in German, but its content type remains a link.
        Assert.Equal("""{"sys":{"id":"stop","contentType":{"sys":{"type":"Link","linkType":"ContentType","id":"modelTourStop"}}},"fields":{"id":"stop","title":"Halt"}}""",
            items["tour"]["stops"][0].ToString());
        // The tour has no female thumbnail, hence the empty name.
        Assert.Equal(["t.png", "t.png", "", "t.png"],
            FileNames(items["tour"], "thumbnail", "maleThumbnail", "femaleThumbnail", "healthKitThumbnail"));
        Assert.Equal("Why?", items["quiz"]["questions"][0]["fields"]["prompt"].Text);
        Assert.Equal(["t.png", ""], FileNames(items["quiz"], "thumbnail", "femaleThumbnail"));
        Assert.Equal(["slide.png"], FileNames(items["slides"]["slides"][0]["fields"], "illustration"));
        Assert.Equal("Leaflet", items["slides"]["slides"][0]["fields"]["labels"][0]["fields"]["text"].Text);
        // The text's ID takes the place of "Old", and the link itself is removed.
        Assert.Equal(("text_id", false), (items["film"]["name"].Text, items["film"].Has("nameLink")));
        Assert.Equal(["film_de.json", "film.mp4", "t.png"], FileNames(items["film"], "subtitleData", "video", "thumbnail"));
        Assert.Equal(["t.png"], FileNames(items["action"], "thumbnail"));
        Assert.Equal("Why?", items["parted"]["parts"][0]["fields"]["prompt"].Text);
        // The content of a nested bucket is not followed; its links stay as they were.
        Assert.Equal(Links("tour").ToString(), items["nested"]["content"].ToString());

        Assert.Empty(Complaints);
        // Entries that cannot be completed are logged as messages, not as complaints, and the
        // download still succeeds. The filter keeps only messages that contain a space.
        Assert.Equal(
            [
                "DownloadUnit - unit_renal_de.txt - Begin", "Could not resolve contentType of entry with ID: gone",
                "Nested content buckets have not been implemented yet.", "podcast content type has not been implemented yet.",
                "DownloadUnit - unit_renal_de.txt - End",
            ],
            Messages.Where(message => message.Contains(' ')));
    }

    /// <summary>
    /// Each row lets one request fail, from the unit down to a slide inside an item. The "&amp;"
    /// ends the ID, so that "slide" does not also match "slides".
    /// </summary>
    [Theory]
    [InlineData("fields.id=veltis_unit_renal")]
    [InlineData("sys.id=text")]
    [InlineData("sys.id=bucket")]
    [InlineData("sys.id=quiz")]
    [InlineData("sys.id=slide&")]
    public async Task WithoutWhatItIsBuiltFromTheGoodFileStays(string request)
    {
        // A file from an earlier download is in place, so the test can see that a failed one
        // neither empties nor replaces it.
        Downloader.Save(UnitFile, "good", true);
        FailOn(request);
        Assert.False(await Download());
        Assert.Equal("good", Saved(UnitFile));
    }

    [Fact]
    public async Task AStopThatCannotBeFetchedStaysALinkAndIsCounted()
    {
        // Unlike the records in the test above, a stop is not essential: the unit is written, with
        // the link left in place.
        FailOn("sys.id=stop");
        Assert.True(await Download());
        Assert.Equal(Links("stop").ToString(), SavedFields(UnitFile)["content"][0]["fields"]["content"][0]["fields"]["stops"].ToString());
        // One failed request gives two complaints, the second because the missing result is then
        // passed on to LinkJSON. Both are counted.
        Assert.Equal(["GetEntry - Failed: 500 Internal Server Error", "LinkJSON - Failed: Link JSON is null."], Complaints);
        Assert.Equal(2, Downloader.ErrorCount);
    }

    [Fact]
    public async Task ADriverGoesOnAfterAFailureAndReportsIt()
    {
        // The space holds only the renal unit, so the result is false, yet its files are written
        // for every locale.
        Assert.False(await Downloader.DownloadUnitsButton(false));
        Assert.Equal(Entry.Locales.Select(locale => $"data/units/unit_renal_{locale}.txt").Order(), Files);
        Assert.Equal(("DownloadAllUnits - Begin", "DownloadAllUnits - End"), (Messages[0], Messages[^1]));
    }

    [Fact]
    public async Task QuizFilesAndSampleToursCompleteOnlyTheirOwnKind()
    {
        // Both buckets hold the same quiz and tour, so the two files differ only in what each
        // download completes.
        Add("contentBucket", "quizzes", ("titleLink", Link("text")), ("content", Links("quiz", "tour")));
        Add("contentBucket", "veltis_sample_tours", ("titleLink", Link("text")), ("content", Links("quiz", "tour")));
        Assert.True(await Downloader.DownloadQuizzes("quizzes", "renal", "en", true, false));
        Assert.True(await Downloader.DownloadSampleToursButton(false));

        Json quizzes = SavedFields("quizzes/renal_quizzes_en.txt"), samples = SavedFields("sample_tours/sample_tours_it.txt");
        // The quiz file gets the text's ID as its title, while the sample tours keep the link.
        Assert.Equal(("text_id", "text"), (quizzes["titleLink"].Text, samples["titleLink"]["sys"]["id"].Text));
        Assert.Equal(["t.png", "t.png"], FileNames(quizzes["content"][0]["fields"], "thumbnail", "femaleThumbnail"));
        // In the quiz file the tour keeps its links. A link has no "fields", so its file name
        // reads as empty.
        Assert.Equal([""], FileNames(quizzes["content"][1]["fields"], "thumbnail"));
        Assert.Equal([""], FileNames(samples["content"][0]["fields"], "thumbnail"));
        // The tour does have a health kit thumbnail, but sample tours do not complete it.
        Assert.Equal(
            ["t.png", "t.png", ""], FileNames(samples["content"][1]["fields"], "thumbnail", "maleThumbnail", "healthKitThumbnail"));
    }

    /// <summary>
    /// Looking up a field that is missing gives an empty text and no exception, so "" stands both
    /// for an absent field and for a link left unresolved.
    /// </summary>
    private static IEnumerable<string> FileNames(Json fields, params string[] names) =>
        names.Select(name => fields[name]["fields"]["file"]["fileName"].Text);

    private Task<bool> Download() => Downloader.DownloadUnit("veltis_unit_renal", "de", "renal", true, false);
}
