using System.IO.Enumeration;

namespace Authoring.Myology;

/// <summary>Bones that move as one in an action. Without a joint they stand still.</summary>
internal readonly record struct Segment(Joint? Joint, bool IsRight);

/// <summary>What is bent as one piece: some muscles that share a tendon, or, without muscles, something that only goes along.</summary>
internal sealed record SoftPart(string[] Leaves, Muscle[] Muscles, string Side);

/// <summary>A block of content/actions: which joints turn how far, and what is shown. All actions are made on the man's body.</summary>
internal sealed class ActionPlan
{
    public const string Source = "actions", Sex = "male";

    /// <summary>Between two poses a muscle moves on straight lines, so no joint may turn far meanwhile.</summary>
    private const float DegreesInStep = 10;

    private const int FewestSteps = 6;

    private static readonly string[] Sides = [Specimen.Left, Specimen.Right];

    private readonly Specimen body;
    private readonly Dictionary<Joint, Vector2> ranges = [];
    private readonly Dictionary<string, Joint> jointOf = [];
    private readonly bool onBothSides;

    public ActionPlan(Block block, Specimen body, List<Joint> joints, List<Muscle> muscles)
    {
        block.Expect("action", ["turn", "muscles", "follows", "show", "sides", "frame", "from", "zoom", .. Lessons.Buckets.Settings]);
        (Block, this.body, onBothSides) = (block, body, block.Choice("sides", "left", "both") == "both");
        foreach (BlockLine line in block.Lines("turn"))
            foreach (string turn in line.Items())
                ReadTurn(line, turn, joints);
        if (ranges.Count == 0)
            throw block.Fault("turns nothing");
        foreach (Joint joint in joints)
            foreach (string leaf in body.Leaves([joint.Bones], "", Sex))
                jointOf[leaf] = joint;

        SoftParts =
        [
            .. block.Lines("muscles").SelectMany(line => line.Items().SelectMany(item => ReadMuscles(line, item, muscles))),
            .. body.Leaves(block.Lines("follows"), Side, Sex).Select(leaf => new SoftPart([leaf], [], Side)),
        ];
        Bones = [.. body.Around(block.Lines("show"), Side, Sex).Except(SoftParts.SelectMany(part => part.Leaves))];
    }

    public Block Block { get; }
    public SoftPart[] SoftParts { get; }

    /// <summary>The leaves that are shown and keep their shape.</summary>
    public string[] Bones { get; }

    public string Side => onBothSides ? "" : Specimen.Left;

    /// <summary>From the first pose to the last.</summary>
    public int Steps => StepsFor(ranges.Values.Max(range => MathF.Abs(range.Y - range.X)));

    public static string IdOf(string key) => "action_" + key;

    public static IEnumerable<string> MuscleKeys(Block block) =>
        block.Lines("muscles").SelectMany(line => line.Items()).SelectMany(Words).Except(Sides);

    /// <summary>How far the posture at a share of the action is from that in which the body was modelled.</summary>
    public float Departure(float share) => ranges.Values.Max(range => MathF.Abs(float.Lerp(range.X, range.Y, share)));

    public int StepsTo(float share) => Departure(share) == 0 ? 0 : StepsFor(Departure(share));

    public Segment SegmentOf(string leaf) => SegmentOf(jointOf.GetValueOrDefault(leaf), body.Cast.SideOf(leaf) == Specimen.Right);

    public Segment ParentOf(Segment segment) => SegmentOf(segment.Joint?.Parent, segment.IsRight);

    /// <param name="share">Of the action.</param>
    /// <param name="reached">Of the way from the modelled posture to that.</param>
    public Placement PlaceOf(Segment segment, float share, float reached = 1) =>
        (segment.Joint?.Chain ?? []).Reverse().Aggregate(Placement.Still, (carried, joint) => joint.Place(carried,
            Turns(joint, segment.IsRight) ? float.Lerp(ranges[joint].X, ranges[joint].Y, share) * reached : 0,
            segment.IsRight && joint.IsPaired));

    private static int StepsFor(float degrees) => Math.Max(FewestSteps, (int)MathF.Ceiling(degrees / DegreesInStep));

    private static string[] Words(string item) => item.Split([' ', '+'], StringSplitOptions.RemoveEmptyEntries);

    private bool Turns(Joint joint, bool isRight) => ranges.ContainsKey(joint) && (onBothSides || !isRight || !joint.IsPaired);

    private Segment SegmentOf(Joint? joint, bool isRight) =>
        joint?.Chain.FirstOrDefault(link =>
            Turns(link, isRight) || link.Floats && link.Chain.Any(above => Turns(above, isRight))) is { } moving
            ? new Segment(moving, isRight && moving.IsPaired)
            : default;

    private void ReadTurn(BlockLine line, string turn, List<Joint> joints)
    {
        string[] words = Numbers.Parts(turn, ' ');
        if (words.Length is not (2 or 3) || !float.TryParse(words[1], out float from) || !float.TryParse(words[^1], out float to))
            throw line.Fault($"has \"{turn}\" in place of \"joint from to\"");
        List<Joint> named = joints.FindAll(joint => FileSystemName.MatchesSimpleExpression(words[0], joint.Name));
        foreach (Joint joint in named.Count > 0 ? named : throw line.Fault($"names {words[0]}, which is no joint of {Joint.Table}"))
            ranges[joint] = new Vector2(from, to);
    }

    private IEnumerable<SoftPart> ReadMuscles(BlockLine line, string item, List<Muscle> known)
    {
        Muscle[] muscles = [.. Words(item).Except(Sides).Select(key =>
            known.Find(muscle => muscle.Key == key) ?? throw line.Fault($"names {key}, which is no muscle of content/{Muscle.Source}"))];
        string[] sides = Words(item).Intersect(Sides).ToArray() is [_] said ? said
            : onBothSides || muscles[0].IsUnpaired ? muscles[0].Sides
            : [Specimen.Left];
        return sides.Select(side => new SoftPart([.. muscles.SelectMany(muscle => muscle.Flesh(body, side)).Distinct()], muscles, side));
    }
}
