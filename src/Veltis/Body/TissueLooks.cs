namespace Veltis.Body;

/// <summary>How each tissue looks, as the table of looks has it.</summary>
public static class TissueLooks
{
    private const float UnitsPerMillimetre = 6.4f / 1719;

    private static readonly Lazy<ILookup<string, Entry>> byTissue = new(Load);

    /// <summary>Kept, so that a model that is loaded again wears the looks that the renderer already knows.</summary>
    private static readonly Dictionary<string, ILookup<string, Entry>> byModel = [];

    public static IEnumerable<Look> All => byTissue.Value.SelectMany(entries => entries).Select(entry => entry.Look);

    /// <summary>The label chooses among the finer looks of a tissue: an eye has a clear cornea and a blue iris.</summary>
    public static Look For(string tissue, string label = "") => Choose(byTissue.Value[tissue], tissue, label);

    /// <summary>A model's own looks come before the body's.</summary>
    public static Look For(string tissue, string label, string model) =>
        Choose(OwnOf(model)[tissue].Concat(byTissue.Value[tissue]), tissue, label);

    /// <exception cref="FormatException">The model's table of looks is damaged.</exception>
    public static void Check(string model) => OwnOf(model);

    private static ILookup<string, Entry> OwnOf(string model)
    {
        string path = $"Models/{model}_looks";
        if (!byModel.TryGetValue(model, out var own))
            own = byModel[model] = Read(Resources.LoadTableIfAny(path, "tissue", "labels", "color")?.Rows ?? []);
        return own;
    }

    private static Look Choose(IEnumerable<Entry> entries, string tissue, string label)
    {
        Look? general = null;
        foreach (Entry entry in entries)
        {
            if (entry.Labels.Length == 0)
                general ??= entry.Look;
            else if (entry.Labels.Any(label.Contains))
                return entry.Look;
        }
        if (general is null)
            Log.Warning($"The tissue \"{tissue}\" has no look.");
        return general ?? Look.Plain;
    }

    private static ILookup<string, Entry> Load()
    {
        using var reader = new StreamReader(typeof(TissueLooks).Assembly.GetManifestResourceStream("looks.tsv")!);
        return Read(new Table(reader.ReadToEnd(), "looks.tsv").Rows);
    }

    private static ILookup<string, Entry> Read(IEnumerable<TableRow> rows) =>
        rows.ToLookup(row => row["tissue"], row => new Entry(row.List("labels"), Read(row)));

    private static Look Read(TableRow row) => new(row.List("labels") is [var first, ..] ? $"{row["tissue"]}: {first}" : row["tissue"])
    {
        Color = Color.Parse(row["color"]),
        SecondTone = row["second"] == "" ? null : Color.Parse(row["second"]),
        Shade = Color.Parse(row["shade"]),
        Shine = row.Float("shine"),
        Gloss = row.Float("gloss"),
        Softness = row.Float("softness"),
        Variation = row.Float("variation"),
        Detail = Enum.TryParse(row["detail"], out DetailKind detail)
            ? detail
            : throw new FormatException($"{row.Where}: \"{row["detail"]}\" is no detail."),
        DetailSize = row.Float("size_mm") * UnitsPerMillimetre,
        DetailContrast = row.Float("contrast"),
        DetailRelief = row.Float("relief"),
    };

    private sealed record Entry(string[] Labels, Look Look);
}
