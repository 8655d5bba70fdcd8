/*
 * Assembles the top of the content tree: the units, their buckets, the quiz lists of units and the
 * sample tours, with the titles of the buckets. It needs the other entry steps to have run,
 * because Read looks at what they have listed and keeps a bucket only if an entry with its id is
 * found there. So a bucket that no item names is left out of its unit.
 */
using ContentService.Local;

namespace Authoring.Lessons;

/// <summary>The units with those of their buckets that hold something, and the buckets of their quizzes and of the sample tours.</summary>
public sealed class UnitEntries : EntryStep
{
    public override IEnumerable<string> Inputs => [Buckets.Source];

    public override bool Needs(IBuildStep other) => other is EntryStep;

    public override bool Uses(string result) => Holds(result, Buckets.ContentType);

    protected override int Rank => 0;

    protected override IEnumerable<Entry> Read(BuildContext build)
    {
        ContentSpace listed = Received(build);
        var buckets = new Buckets(build).All
            .Select(bucket => (Bucket: bucket, Title: TitleOf(bucket)))
            .Where(each => listed.Find(each.Bucket.Id) != null)
            .ToList();
        // The first bucket of each unit has no title block and borrows the shared "explore" text,
        // which is therefore not among the titles made here.
        Entry[] titles = [.. buckets.Where(each => each.Bucket.Title != null).Select(each => each.Title)];
        return
        [
            .. ContentfulDownloader.Units.Select(unit => Named(ContentfulDownloader.UnitID(unit))
                .With("content", Entry.LinksTo(buckets.Where(each => each.Bucket.Unit == unit).Select(each => each.Bucket.Id)))),
            .. buckets.Select(each => Named(each.Bucket.Id).With("titleLink", each.Title.Link)),
            .. ContentfulDownloader.UnitsWithQuizzes.Select(unit => Named(ContentfulDownloader.UnitQuizzesID(unit))),
            Named(ContentfulDownloader.SampleToursID),
            .. titles,
            Entries.UiTextList(titles),
        ];
    }

    /// <summary>
    /// Starts with empty content, which the units then set to the links of their kept buckets.
    /// </summary>
    private static Entry Named(string id) => Entries.Named(Buckets.ContentType, id).With("content", Json.Array());

    private static Entry TitleOf(Bucket bucket) => bucket.Title is { } block
        ? Entries.UiText(bucket.Id).With("id", bucket.Id).WithEach("text", language => block.Parts(language, "title")[0])
        : Entries.UiText(Buckets.Explore);
}
