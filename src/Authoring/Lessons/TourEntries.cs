/*
 * Turns tour blocks and the stops grouped under them into linked entries. ReadTour merges each
 * stop with what the tour says for all, makes an ordinary or a beating stop of it, and remembers
 * its block as a possible thumbnail. The tour entry comes after the stops, since it links to them,
 * and is then listed in its buckets, among the samples or in both.
 */
using Authoring.Heart;
using Authoring.Views;

namespace Authoring.Lessons;

/// <summary>The tours of the units and the sample tours of the library.</summary>
public sealed class TourEntries() : LessonEntries("tours")
{
    private const string StopForm = "title | story | search words?";

    /// <summary>What a tour says for all its stops that do not say it themselves.</summary>
    private static readonly string[] Shared = ["scene", "sex", "show", "system", "dial"];

    /// <summary>
    /// A tour's first bucket picks the default system through this table, so a unit that buckets
    /// can name must have a key here, or the lookup throws.
    /// </summary>
    private static readonly Dictionary<string, string> SystemOfUnit = new()
    {
        ["cardiovascular"] = "circulatory",
        ["respiratory"] = "respiratory",
        ["renal"] = "urinary",
        ["nervous"] = "nervous",
        ["gastrointestinal"] = "digestive",
        ["musculoskeletal"] = "skeletal",
    };

    protected override int Rank => 20;

    protected override IEnumerable<Entry> Read(List<Block> blocks, LessonContext lessons) =>
        Block.Grouped(blocks, "tour", "stop").SelectMany(tour => ReadTour(tour.Head, tour.Members, lessons));

    private static IEnumerable<Entry> ReadTour(Block block, List<Block> stopBlocks, LessonContext lessons)
    {
        block.Expect("tour", ["sample", "thumbnail", .. Buckets.Settings, .. Shared]);
        Bucket[] buckets = lessons.Buckets.Of(block);
        bool isSample = block.Choice("sample", "no", "yes") == "yes";
        if (buckets.Length == 0 && !isSample)
            throw block.Fault("needs \"in: unit/bucket\" or \"sample: yes\", or nobody will find it");

        string category = lessons.Buckets.CategoryOf(block), system = buckets.Length > 0 ? SystemOfUnit[buckets[0].Unit] : "";
        var stills = new OrderedDictionary<string, Block>();
        var stops = new List<Entry>();
        foreach (Block own in stopBlocks)
        {
            // What the tour shows are structures of its own scene.
            Block whole = own.Inheriting(block, own.Line("scene") is null ? Shared : ["sex", "system"]);
            // Asked of the merged block, so a scene that only the tour names makes its stops beat
            // too.
            bool beats = whole["scene"] == HeartStep.Scene;
            own.Expect("stop", ["system", .. ViewReader.Settings, .. beats ? BeatingStop.Settings : []]);
            Entry stop = lessons.EntryOf(own, beats ? BeatingStop.ContentType : "modelTourStop", $"stop_{block.Key}_{own.Key}");
            (beats ? stop.Beating(whole) : stop).With("category", category);
            // Kept in the order of the stops, because the first is the thumbnail when the tour
            // names none. A repeated key cannot overwrite one here, as EntryOf has already refused
            // its id.
            stills[own.Key] = beats ? whole.AsSwitched() : whole;
            // The system is the stop's or the tour's own line, else that of the first bucket's
            // unit, else empty, as for a sample tour in no bucket.
            stops.Add(WithStory(stop, whole, lessons.Views.Read(whole)).With("system", whole.Line("system")?.Value ?? system));
        }

        Block pictured = block.Line("thumbnail") is not { } named ? stills.GetAt(0).Value
            : stills.GetValueOrDefault(named.Value) ?? throw named.Fault("names no stop of this tour");
        Entry tour = Titled(lessons.EntryOf(block, "modelTour", "tour_" + block.Key), block)
            .With("category", category)
            .With("stops", stops.Links());
        tour.With("thumbnail", lessons.Thumbnail(lessons.Views.Read(pictured), "modelTours", tour));
        Entry[] asSample = isSample ? [Buckets.Listing(ContentfulDownloader.SampleToursID, tour)] : [];
        return [tour, .. stops, .. lessons.Buckets.FurtherListings(block, tour), .. asSample];
    }

    private static Entry WithStory(Entry stop, Block block, StagedView view) => OnStageOfItsOwn(stop, view)
        .WithEach("title", language => block.Parts(language, StopForm)[0])
        .WithEach("storyText", language => block.Parts(language, StopForm)[1])
        .WithEach("associatedWords", language => SearchWords(block.Parts(language, StopForm)[2]))
        .With("genderToggleEnabled", view is { Sex: "", Scene: "" });
}
