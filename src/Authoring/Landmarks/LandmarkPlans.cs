namespace Authoring.Landmarks;

/// <summary>A landmark of one view. In a tooth's view it belongs to one of the subviews, which is "" elsewhere.</summary>
public sealed record Landmark(Block Term, string Subview, int Parcel)
{
    private const string Form = "name | text";

    public string Latin => Term["latin"];

    public string Name(Language language) => Term.Parts(language, Form)[0];

    public string Text(Language language) => Term.Parts(language, Form)[1];
}

/// <summary>One line that says where a landmark lies: all of its conditions hold there.</summary>
public sealed record Region(Landmark Landmark, string[] Conditions, BlockLine Line);

/// <summary>The authored landmark views, with the structures that lead to them.</summary>
public sealed class LandmarkPlans
{
    public const string Folder = "landmarks";

    public LandmarkPlans(BuildContext build, Structures structures)
    {
        var terms = Block.Unique(Block.Read(build.Files($"{Folder}/terms", "*.txt"))).ToDictionary(term => term.Key);
        foreach (Block term in terms.Values)
            term.Expect("", "latin");
        All = [.. Block.Unique(Block.Read(build.Files($"{Folder}/views", "*.txt")))
            .Select(view => new LandmarkPlan(view, terms, structures))];
        if (terms.Values.Except(All.SelectMany(plan => plan.Landmarks, (_, landmark) => landmark.Term)).FirstOrDefault() is { } idle)
            throw idle.Fault("lies in no view");
    }

    public IReadOnlyList<LandmarkPlan> All { get; }

    /// <summary>By the id of the bone.</summary>
    public ILookup<string, Landmark> OnBones() => All.Where(plan => plan.Kind == LandmarkPlan.Bone)
        .SelectMany(plan => plan.Owners.SelectMany(plan.LandmarksOf, (bone, landmark) => (bone.Id, Landmark: landmark)))
        .ToLookup(pair => pair.Id, pair => pair.Landmark);
}

/// <summary>One view: a bone, a hemisphere, a skin or a tooth, and where its landmarks lie.</summary>
public sealed class LandmarkPlan
{
    public const string Bone = "bone", Tooth = "tooth";

    private static readonly string[] Kinds = [Bone, "brain", "dermatome", Tooth], Subviews = ["standard", "cusps", "fossae", "surfaces"];

    internal LandmarkPlan(Block block, IReadOnlyDictionary<string, Block> terms, Structures structures)
    {
        Block = block;
        string[] lineNames = Kind == Tooth ? Subviews : ["region"];
        block.Expect(Kinds.Contains(Kind) ? Kind : Bone, ["of", "scene", "hide", "from", "zoom", .. lineNames]);
        BlockLine of = block.Line("of") ?? throw block.Fault("needs \"of:\"");
        Owners = [.. of.Items().SelectMany(item =>
            structures.Body.Parts.Where(part => part.Id == item || part.PlainLabel == item).ToArray() is [_, ..] parts
                ? parts
                : throw of.Fault($"names \"{item}\", and nothing is called so"))];
        if (Owners.Count(owner => owner.Side == "L") != Owners.Count(owner => owner.Side == "R"))
            throw of.Fault("names one side only");
        foreach (BlockLine line in lineNames.SelectMany(block.Lines))
        {
            if (line.Value.Split('|', 2, StringSplitOptions.TrimEntries) is not [string key, string where] || !terms.ContainsKey(key))
                throw line.Fault("needs \"term | where\", with a term of the folder terms");
            Regions.Add(new Region(LandmarkFor(terms[key], Kind == Tooth ? line.Name : "", line), Numbers.Parts(where, '&'), line));
        }
    }

    public Block Block { get; }

    public string Kind => Block.Kind;

    /// <summary>The close-up in which it is shown; "" for the body.</summary>
    public string Scene => Block["scene"];

    /// <summary>The structures of the body that lead to it: both sides, and both sexes.</summary>
    public BodyPart[] Owners { get; }

    public List<Landmark> Landmarks { get; } = [];

    /// <summary>In the order in which they claim a place.</summary>
    public List<Region> Regions { get; } = [];

    /// <summary>The conditions "left" and "right" keep a landmark from the other side's view.</summary>
    public IEnumerable<Landmark> LandmarksOf(BodyPart owner) => Regions
        .Where(region => !region.Conditions.Contains(owner.Side switch { "L" => "right", "R" => "left", _ => "" }))
        .Select(region => region.Landmark).Distinct();

    private Landmark LandmarkFor(Block term, string subview, BlockLine line)
    {
        if (Landmarks.Find(landmark => landmark.Term == term && landmark.Subview == subview) is { } known)
            return known;
        int parcel = 1 + Landmarks.Count(landmark => landmark.Subview == subview);
        Landmarks.Add(parcel < Rainbow.Count
            ? new Landmark(term, subview, parcel)
            : throw line.Fault("is one landmark too many for a view"));
        return Landmarks[^1];
    }
}
