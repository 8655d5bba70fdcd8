using Authoring.Views;

namespace Authoring.Lessons;

/// <summary>
/// The predefined views. Each file of content/views is one of the program's lists; a close-up's folder may hold its own views too.
/// </summary>
public sealed class ViewEntries() : LessonEntries([.. Sources])
{
    private const string OfCloseUps = CloseUpStep.Folder + "/*/views.txt", ListOfCloseUps = "microanatomy", Tile = "tile";

    /// <summary>
    /// A bucket leads from the whole system to its parts, the fine structure and the table. Lists not named stand at the gap.
    /// </summary>
    private static readonly string[] BucketOrder =
    [
        "skeletal", "muscular", "circulatory", "respiratory", "digestive", "urinary", "nervous", "",
        "reproductive", "endocrine", "lymphatic", "microanatomy", "cadaver",
    ];

    /// <summary>Where the views are written.</summary>
    public static IEnumerable<string> Sources => ["views", OfCloseUps];

    protected override int Rank => 10;

    public static IEnumerable<string> AllIDs(BuildContext build) =>
        Block.Read(Sources.SelectMany(source => build.Files(source, "*.txt"))).Select(IDOf);

    protected override IEnumerable<Entry> Read(List<Block> blocks, LessonContext lessons)
    {
        var lists = ContentfulDownloader.QuickviewSystems.ToDictionary(system => system, _ => new List<Entry>());
        List<(int Place, Entry Listing)> listings = [];
        foreach (Block authored in blocks)
        {
            authored.Expect("view", ["in", "about", Tile, .. ViewReader.Settings]);
            bool isOfCloseUp = Path.GetFileName(Path.GetDirectoryName(authored.File)) is var folder && folder != "views";
            string system = isOfCloseUp ? ListOfCloseUps : authored.FileName(ContentfulDownloader.QuickviewSystems);
            Block block = isOfCloseUp ? authored.Adding("scene", folder!) : authored;
            StagedView view = lessons.Views.Read(block);

            string[] subjects = [.. view.Subjects.Union(lessons.Views.InBody(block, "about"))];
            Entry entry = Titled(lessons.EntryOf(block, "quickview", IDOf(block)), block, "name");

            // A close-up is there to be tapped, so the box will come.
            Staged(entry, view, besideInfoBox: view.Scene != "")
                .With("system", system)
                .With("associatedStructures", Entries.StructureLinks(subjects));
            lists[system].Add(entry);

            // The program looks a view's thumbnail up by its place in the list.
            StagedView pictured = block.Line(Tile) is null ? view : lessons.Views.Read(block, Tile);
            lessons.Photos.Add(pictured.Photo($"universal_assets/thumbs/view/qv_{system}_{lists[system].Count}.png"));
            var backLinks = subjects.Select(of => Entries.Structure(of).With("relatedContent", Json.Array(entry.Link)));
            foreach (Entry made in backLinks.Prepend(entry))
                yield return made;
            int place = Array.IndexOf(BucketOrder, BucketOrder.Contains(system) ? system : "");
            listings.AddRange(lessons.Buckets.FurtherListings(block, entry).Select(listing => (place, listing)));
        }
        foreach (var (_, listing) in listings.OrderBy(each => each.Place))
            yield return listing;
        foreach ((string system, List<Entry> views) in lists)
            yield return Entries.Named("quickviewList", ContentfulDownloader.QuickviewListID(system))
                .With("uiText", Entries.UiText(system).Link)
                .With("quickviews", views.Links());
    }

    /// <summary>The program asks for a few views by a fixed id.</summary>
    private static string IDOf(Block view) => view.Key.StartsWith("qv_", StringComparison.Ordinal) ? view.Key : "view_" + view.Key;
}
