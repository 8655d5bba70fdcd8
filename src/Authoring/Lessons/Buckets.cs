namespace Authoring.Lessons;

/// <summary>A topic of a unit. <c>Title</c> is null for the first one, which every unit has.</summary>
public sealed record Bucket(string Unit, string Key, string Category, Block? Title)
{
    public string Id => $"bucket_{Unit}_{Key}";
}

/// <summary>The buckets of content/units. An item names its own, so that adding it touches only its file.</summary>
public sealed class Buckets
{
    public const string Source = "units", ContentType = "contentBucket", Explore = "explore";

    /// <summary>The settings of an item that say where it is listed and found.</summary>
    public static readonly string[] Settings = ["in", "category"];

    private static readonly string[] Categories = ["physiology", "pathology"];

    private readonly List<Bucket> all = [.. ContentfulDownloader.Units.Select(unit => new Bucket(unit, Explore, Categories[0], null))];

    public Buckets(BuildContext build)
    {
        foreach (Block block in Block.Read(build.Files(Source, "*.txt")))
        {
            block.Expect("bucket", "category");
            string unit = block.FileName(ContentfulDownloader.Units);
            if (all.Exists(bucket => bucket.Unit == unit && bucket.Key == block.Key))
                throw block.Fault("is a bucket of this unit already");
            all.Add(new Bucket(unit, block.Key, block.Choice("category", Categories), block));
        }
    }

    public IReadOnlyList<Bucket> All => all;

    /// <summary>What lists an entry in a bucket.</summary>
    public static Entry Listing(string bucketId, Entry item) => new Entry(ContentType, bucketId).With("content", Json.Array(item.Link));

    /// <summary>The buckets that an item names in its "in:" lines, as "unit/bucket".</summary>
    public Bucket[] Of(Block item) =>
    [
        .. item.Lines("in").SelectMany(line => line.Items().Select(name => all.Find(bucket => $"{bucket.Unit}/{bucket.Key}" == name)
            ?? throw line.Fault($"names {name}, which is no bucket of content/{Source}"))).Distinct(),
    ];

    /// <summary>The group in which the search shows an item: its own word on it, else that of its first bucket.</summary>
    public string CategoryOf(Block item) =>
        item.Line("category") is null && Of(item) is [Bucket first, ..] ? first.Category : item.Choice("category", Categories);

    /// <summary>What lists an item in its buckets, without which it would not ship.</summary>
    public Entry[] Listings(Block block, Entry item) => FurtherListings(block, item) is [_, ..] listings
        ? listings
        : throw block.Fault("needs \"in: unit/bucket\", or nobody will find it");

    /// <summary>The same for an item that also ships in a list of its kind, and may be in no bucket.</summary>
    public Entry[] FurtherListings(Block block, Entry item) => [.. Of(block).Select(bucket => Listing(bucket.Id, item))];
}
