namespace Authoring.Sections;

/// <summary>What is done with a structure beyond what the other columns say.</summary>
public enum Treatment { None, Omit, Skin, Scalp, Muscle, Cortex, Island, Folia, Bridge, Joint, Shaft, Disc, Room, Lumen }

/// <summary>How the structures of one kind appear in a section: a row of tissues.tsv.</summary>
public sealed record TissueRule(string Tissue, string[] Labels, Matter Matter, Treatment Treatment)
{
    /// <summary>Structures that give the same name have no border between them; "" for one that stands alone.</summary>
    public required string Organ { get; init; }

    /// <summary>Parts of the label of a group above it, by whose name it goes.</summary>
    public string[] GoesBy { get; init; } = [];

    public int Layer { get; init; }
    public Matter? Rim { get; init; }
    public float RimMm { get; init; }
    public Matter? Lumen { get; init; }
    public float SpanMm { get; init; }
    public float SwellMm { get; init; }
    public float GrowMm { get; init; }

    /// <summary>It is all blood. The large ones have a wall, and their lumen is filled as that of other organs.</summary>
    public bool IsSmallVessel => Tissue is "artery" or "vein" && Lumen is null;

    public bool IsSkin => Treatment is Treatment.Skin or Treatment.Scalp;

    /// <summary>Part of the hemispheres: cortex, or the white matter beneath it, which does not grow.</summary>
    public bool IsCerebrum => Treatment is Treatment.Cortex or Treatment.Island;

    public bool IsGyrus => IsCerebrum && GrowMm > 0;
}

/// <summary>The two tables that say what the body is made of.</summary>
public sealed class TissueTable
{
    private readonly Dictionary<string, Matter> matters;
    private readonly ILookup<string, TissueRule> rules;
    private readonly string source;

    public TissueTable(Table matter, Table tissues)
    {
        source = tissues.Source;
        matters = matter.Rows.Select(row => new Matter(row)).ToDictionary(each => each.Name);
        foreach (TableRow row in matter.Rows)
            this[row["matter"]].Second = Named(row, "second") ?? this[row["matter"]];
        rules = tissues.Rows.Select(RuleOf).ToLookup(rule => rule.Tissue);
    }

    public Matter this[string name] => matters.GetValueOrDefault(name) ?? throw new FormatException($"There is no matter \"{name}\".");

    /// <summary>The first row of its tissue that names a part of its label, or else the row that names none.</summary>
    public TissueRule For(Leaf leaf) => rules[leaf.Tissue].FirstOrDefault(rule => rule.Labels.Any(leaf.Label.Contains))
        ?? rules[leaf.Tissue].FirstOrDefault(rule => rule.Labels.Length == 0)
        ?? throw new FormatException($"{source} has no row for the tissue \"{leaf.Tissue}\".");

    internal static T Choice<T>(TableRow row, string column) where T : struct, Enum =>
        Enum.TryParse(row[column], ignoreCase: true, out T choice)
            ? choice
            : throw new FormatException($"{row.Where}: {column} must be one of {string.Join(", ", Enum.GetNames<T>())}.");

    private Matter? Named(TableRow row, string column) => row[column] == ""
        ? null
        : matters.GetValueOrDefault(row[column]) ?? throw new FormatException($"{row.Where}: there is no matter \"{row[column]}\".");

    private TissueRule RuleOf(TableRow row) => new(row["tissue"], row.List("labels"), Named(row, "matter") ?? this["fat"],
        row["treatment"] == "" ? Treatment.None : Choice<Treatment>(row, "treatment"))
    {
        Organ = row["organ"],
        GoesBy = row.List("goes_by"),
        Layer = row.Int("layer"),
        Rim = Named(row, "rim"),
        RimMm = row.Float("rim_mm"),
        Lumen = Named(row, "lumen"),
        SpanMm = row.Float("span_mm"),
        SwellMm = row.Float("swell_mm"),
        GrowMm = row.Float("grow_mm"),
    };
}
