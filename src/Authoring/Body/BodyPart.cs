namespace Authoring.Body;

/// <summary>One row of body.tsv: a group of the tree, or a leaf that has a shape.</summary>
public sealed class BodyPart(TableRow row)
{
    public const string BothSexes = "both";

    public string Id { get; } = row["id"];
    public string Label { get; } = row["label"];
    public string Tag { get; } = row.Optional("tag");
    public string ParentId { get; } = row["parent"];
    public bool IsLeaf { get; } = row["kind"] == "leaf";
    public string Sex { get; } = row.Optional("sex") is { Length: > 0 } sex ? sex : BothSexes;
    public string Systems { get; } = row.Optional("systems");
    public string Regions { get; } = row.Optional("regions");
    public string Latin { get; } = row.Optional("latin");
    public string Words { get; } = row.Optional("words");
    public string Tissue { get; } = row["tissue"];
    public string MirrorOf { get; } = row.Optional("mirror_of");

    /// <summary>Of the part that is sculpted: itself, unless it is a mirror image.</summary>
    public string OriginalId => MirrorOf == "" ? Id : MirrorOf;

    /// <summary>The id of the structure whose name and definition it takes where it has none: as the row says, or its own without a suffix.</summary>
    public string SameAs => row.Optional("same_as") is { Length: > 0 } other ? other : Id.Split('_')[0];

    public string Where => row.Where;

    public string ObjectName => $"{Label}#{Tag}~{Id}";

    /// <summary>"L" or "R" when the label ends in its side, else empty.</summary>
    public string Side => Label.EndsWith(", L", StringComparison.Ordinal) || Label.EndsWith(", R", StringComparison.Ordinal) ? Label[^1..] : "";

    /// <summary>The label without its side and without the carets that hand a tap to the parent.</summary>
    public string PlainLabel => (Side == "" ? Label : Label[..^3]).TrimStart('^');

    /// <summary>Whether it may be seen beside the skin; all else is kept under it.</summary>
    public bool IsMeantToShow => Tissue is "skin" or "hair" or "nail" or "eye";

    /// <summary>Whether a body has both.</summary>
    public bool SharesABodyWith(BodyPart other) => Sex == other.Sex || Sex == BothSexes || other.Sex == BothSexes;

    /// <summary>Whether it is of a kind that branches and goes on as another: vessels, nerves and bronchi.</summary>
    public bool IsOfNetwork => Tissue is "artery" or "vein" or "nerve" or "lymph" or "airway";

    public float MirrorSum => row.Optional("mirror_x") == "" ? 0 : row.Float("mirror_x");
    public float Cell => row.Float("cell_mm");
    public int Triangles => row.Int("triangles");

    /// <summary>The box outside which the lumps do not count; none where the row leaves it open.</summary>
    public Bounds? Limits => row.Optional("min_x") == "" ? null : new Bounds(Corner("min"), Corner("max")).Grown(1);

    private Vector3 Corner(string which) => new(row.Float(which + "_x"), row.Float(which + "_y"), row.Float(which + "_z"));
}
