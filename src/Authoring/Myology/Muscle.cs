namespace Authoring.Myology;

/// <summary>What keeps a muscle in its place between its attachments while the bones move.</summary>
internal enum Course
{
    /// <summary>Nothing but the bones in its way.</summary>
    Free,

    /// <summary>Its tendons run in sheaths and under retinacula, which hold them to the bones.</summary>
    Sheathed,

    /// <summary>It is part of a wall, and keeps the wall's curve.</summary>
    Sheet,
}

/// <summary>A block of content/muscles, with what its region says for it.</summary>
internal sealed class Muscle
{
    public const string Source = "muscles", Origin = "origin", Insertion = "insertion", Sling = "sling", Fascia = "fascia";

    /// <summary>A muscle's lines of these names add to its region's.</summary>
    private static readonly string[] Surroundings = ["with", "arteries", "nerves"];

    private static readonly string[] Inherited = ["hide", "fade", "from", "zoom"];

    private readonly Block region;

    private Muscle(Block region, Block block)
    {
        region.Expect("region", [.. Surroundings, .. Inherited]);
        block.Expect("muscle",
            ["is", "through", "course", Sling, Fascia, "sides", Origin, Insertion, "artery", "nerve", .. Surroundings, .. Inherited]);
        if (Array.Find(["is", Origin, Insertion, "artery", "nerve"], name => !block.Lines(name).Any()) is { } missing)
            throw block.Fault($"has no \"{missing}:\"");
        (this.region, Block) = (region, block.Inheriting(region, Inherited));
        Course = Enum.Parse<Course>(block.Choice("course", "free", "sheathed", "sheet"), ignoreCase: true);
        IsUnpaired = block.Choice("sides", "each", "both") == "both";
    }

    public Block Block { get; }
    public string Key => Block.Key;
    public Course Course { get; }

    /// <summary>One muscle spans both sides, and has its attachments on each.</summary>
    public bool IsUnpaired { get; }

    public string[] Sides => IsUnpaired ? [""] : [Specimen.Left, Specimen.Right];

    public static List<Muscle> ReadAll(BuildContext build)
    {
        var regions = Block.Grouped(Block.Read(build.Files(Source, "*.txt")), "region", "muscle");
        Block.Unique([.. regions.SelectMany(region => region.Members)]);
        return [.. regions.SelectMany(region => region.Members.Select(block => new Muscle(region.Head, block)))];
    }

    public IEnumerable<BlockLine> Around(string setting) => region.Lines(setting).Concat(Block.Lines(setting));

    /// <summary>Its leaves, with the tendons that are structures of their own.</summary>
    public string[] Flesh(Specimen body, string side) => body.Leaves([.. Block.Lines("is"), .. Block.Lines("through")], side, "");

    public Attachment[] Attachments(Specimen body, string side, string sex) =>
    [
        .. from line in Block.Lines(Origin).Concat(Block.Lines(Insertion))
           let attachment = Attachment.Read(line, body, IsUnpaired ? Specimen.Left : side, sex)
           from each in IsUnpaired && attachment.Pin.Place.X > Attachment.Midline
               ? [attachment, Attachment.Read(line, body, Specimen.Right, sex)]
               : new[] { attachment }
           select each,
    ];
}
