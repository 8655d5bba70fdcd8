/*
 * Checks how UnitLoader turns unit files into buckets and passes their entries to the
 * ContentLoader for their type, here Notes. The constructor ships an empty file for every unit in
 * two languages, a test overwrites those it needs, and Start then opens the folder and lets frames
 * run, which loads them. Results are read from two sides that can differ: the buckets in units and
 * the registered records in notes.
 */
namespace Tests.Content;

public class UnitLoaderTests : WorldTest
{
    /// <summary>
    /// Only the beginning of the complaint. Details follow it, so the tests compare with
    /// StartsWith.
    /// </summary>
    private const string LoadWarning = "Something went wrong when loading a unit.\n";

    private readonly UnitLoader units;
    private readonly Notes notes;

    public UnitLoaderTests()
    {
        // The folder for downloaded copies lies in the scratch folder and stays empty until a test
        // writes to it.
        Host.UserFolder = Path.Combine(Scratch, "user");
        foreach (string language in new[] { "en", "de" })
        {
            Ship($"uiText/uiText_{language}", """{"fields":{}}""");
            // Unit() without arguments is a valid unit without buckets, so units that a test does
            // not care about load without a complaint.
            foreach (string unit in UnitLoader.Units) Ship($"units/unit_{unit}_{language}", Unit());
        }
        // Adding the components loads nothing yet. Files that a test ships afterwards are still
        // seen, because loading waits for the frames in Start.
        var host = new SceneObject("host");
        host.Add<LocalizationManager>();
        (units, notes) = (host.Add<UnitLoader>(), host.Add(new Notes()));
    }

    [Fact]
    public void EntriesGoToTheirRegistryAndTheirBucketAndOneOfAnUnknownTypeIsSkipped()
    {
        Ship("units/unit_renal_en", Unit(Bucket("b", Note("x", "First"), Entry("contentBucket", "nested"), Note("y", "Other"))));
        // The ID "x" is taken by the first unit, so this entry becomes an update and not a second
        // registration.
        Ship("units/unit_nervous_en", Unit(Bucket("c", Note("x", "Second"))));
        var (registered, updated) = (new List<string>(), new List<string>());
        notes.onContentRegistered.Add(note => registered.Add(note.Id));
        notes.onContentUpdated.Add(note => updated.Add(note.Title));
        Start();

        var bucket = Assert.Single(units.GetBucketsForUnit("renal"));
        // The bucket's SysId stays empty although the file has "e_b" there; Id comes from the
        // fields.
        Assert.Equal(("", "b", "title_b"), (bucket.SysId, bucket.Id, bucket.TitleID));
        Assert.Equal([("modelTour", "x", ""), ("modelTour", "y", "")], bucket.Assets.Select(hit => (hit.type!, hit.id!, hit.system!)));
        Assert.Equal(["Unsupported content type. Need to implement loading for \"contentBucket\" content type."], Complaints);

        Assert.Equal(["x", "y"], registered);
        Assert.Equal(["Second"], updated);
        // The first bucket holds the registered record itself, which the second unit updated in
        // place, so it now reads "Second". The second bucket keeps an object of its own with the
        // same ID.
        Assert.Same(bucket.Assets[0].data, notes.GetContentWithID("x"));
        Assert.NotSame(notes.GetContentWithID("x"), units.GetBucketsForUnit("nervous")[0].Assets[0].data);
        Assert.Equal(["Second", "Other"], notes.GetAllContentAsPemrodAssets().Select(hit => hit.data!.Title));
        // An unknown unit gives an empty list and no exception.
        Assert.Empty(units.GetBucketsForUnit("dental"));
    }

    [Fact]
    public void AnEntryThatCannotBeReadStopsItsUnitOnly()
    {
        // Notes returns null for the title "broken", which ends the unit in the middle of its
        // second bucket.
        Ship("units/unit_renal_en",
            Unit(Bucket("a", Note("1", "One")), Bucket("b", Note("2", "Two"), Note("3", "broken"), Note("4", "Four"))));
        Ship("units/unit_nervous_en", Unit(Bucket("c", Note("5", "Five"))));
        Start();

        // The bucket that was cut short is dropped, but its entry "2" had been registered before
        // the failure and stays. Entry "4" is never reached, and the next unit loads as usual.
        Assert.Equal(["a"], units.GetBucketsForUnit("renal").Select(bucket => bucket.Id));
        Assert.Equal(["1", "2", "5"], notes.GetAllContent().Select(note => note.Id));
        Assert.StartsWith(LoadWarning, Assert.Single(Complaints));
    }

    [Fact]
    public void AChangeOfLanguageBringsNewTextsButNoNewItemsOrBuckets()
    {
        Ship("units/unit_renal_en", Unit(Bucket("b", Note("x", "Kidney"))));
        // The German file has a bucket and an entry that the English one lacks, and lists the new
        // bucket first, so buckets must be matched by ID and not by position.
        Ship("units/unit_renal_de", Unit(Bucket("new", Note("z", "Neu")), Bucket("b", Note("x", "Niere"), Note("y", "Auch neu"))));
        // Cut off on purpose: the failure must be reported without stopping the update of the
        // other units.
        Ship("units/unit_nervous_de", "{\"fields\":");
        Start();
        var (bucket, first) = (units.GetBucketsForUnit("renal")[0], notes.GetContentWithID("x")!);
        var events = new List<string>();
        bucket.onContentBucketUpdated.Add(() => events.Add("bucket"));
        notes.onContentLoaderUpdateComplete.Add(() => events.Add("complete"));

        LocalizationManager.Required.ChangeLanguage("de");

        var item = Assert.Single(Assert.Single(units.GetBucketsForUnit("renal")).Assets).data!;
        // The bucket now holds a new object, while the registered record was updated in place.
        // Both read "Niere", and GetUpdatedContent leads from one to the other by ID.
        Assert.Equal(("Niere", "Niere"), (item.Title, first.Title));
        Assert.NotSame(first, item);
        Assert.Same(first, notes.GetUpdatedContent(item));
        // Content of the new bucket is registered even though the bucket itself is not added.
        Assert.NotNull(notes.GetContentWithID("z"));
        // Buckets report first, and completion is reported once, after all units.
        Assert.Equal(["bucket", "complete"], events);
        Assert.StartsWith("Something went wrong while updating the \"nervous\" unit.\n", Assert.Single(Complaints));

        units.UpdateUnit("dental", "de", fromResources: true);
        Assert.Equal("Attempting to update a unit that does not exist - dental", Complaints[^1]);
    }

    [Fact]
    public void ADownloadedCopyReplacesTheBucketsAndAMissingOneLeavesNone()
    {
        Ship("units/unit_renal_en", Unit(Bucket("shipped", Note("x", "Kidney"))));
        Start();
        // No copy has been downloaded yet. The failed load also removes the buckets that came from
        // the shipped file.
        Assert.False(units.LoadUnit("renal", "en", fromResources: false));
        Assert.Empty(units.GetBucketsForUnit("renal"));
        Assert.StartsWith(LoadWarning, Assert.Single(Complaints));

        SafeFile.Write(Path.Combine(Host.UserFolder, "Contentful/units/unit_renal_en.txt"), Unit(Bucket("fresh", Note("x", "Kidneys"))));
        Assert.True(units.LoadUnit("renal", "en", fromResources: false));
        // The ID "x" was registered at the start, so the new title arrives in the existing record.
        Assert.Equal(("fresh", "Kidneys"), (units.GetBucketsForUnit("renal").Single().Id, notes.GetContentWithID("x")!.Title));
    }

    [Fact]
    public void ARecordThatIsNotRegisteredHasNoUpdateUnlessItHasNoId()
    {
        // Without an ID there is nothing to look up, so the record itself is returned; an ID that
        // is not registered gives null.
        var nameless = new ContentfulContent { Id = "" };
        Assert.Same(nameless, notes.GetUpdatedContent(nameless));
        Assert.Null(notes.GetUpdatedContent(new ContentfulContent { Id = "stranger" }));
    }

    /// <summary>
    /// The ID in "sys" gets the prefix "e_" and the one in "fields" does not, so a mix-up of the
    /// two shows in the results.
    /// </summary>
    private static Json Entry(string type, string id, params ReadOnlySpan<(string, Json)> fields) => Json.Object(
        ("sys", Json.Object(("id", "e_" + id), ("contentType", Json.Object(("sys", Json.Object(("id", type))))))),
        ("fields", Json.Object([("id", id), .. fields])));

    private static Json Note(string id, string title) => Entry("modelTour", id, ("title", title));

    private static Json Bucket(string id, params Json[] items) =>
        Entry("contentBucket", id, ("titleLink", "title_" + id), ("content", Json.Array(items)));

    /// <summary>
    /// A unit file has the form of a bucket whose content is buckets.
    /// </summary>
    private static string Unit(params Json[] buckets) => Bucket("unit", buckets).ToString();

    private void Ship(string path, string text) => SafeFile.Write(Path.Combine(Scratch, "shipped/Contentful", path + ".txt"), text);

    private void Start()
    {
        Resources.Open(Path.Combine(Scratch, "shipped"));
        Frames();
    }

    /// <summary>
    /// The type name passed to the base decides which entries arrive here. A text containing
    /// "broken" gives null, which lets a test cause a failure at a chosen entry.
    /// </summary>
    private sealed class Notes() : ContentLoader<ContentfulContent>("modelTour")
    {
        public override ContentfulContent? ParseJSON(string json) => json.Contains("broken") ? null : new(Json.Parse(json)!);
    }
}
