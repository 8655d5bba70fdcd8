namespace Authoring.Body;

/// <summary>The authored tables of one model. Shapes stay text until they are needed, since most come from the cache.</summary>
public sealed class BodyTables
{
    private readonly string folder;
    private readonly Dictionary<string, TableRow> figures, paths, fibres;

    /// <summary>Its strokes may use the works of <paramref name="borrowed"/> as well as its own.</summary>
    public BodyTables(string folder, SculptTable? borrowed = null)
    {
        this.folder = folder;
        IsCloseUp = borrowed is not null;
        ById = Keyed("body", "id").ToDictionary(pair => pair.Key, pair => new BodyPart(pair.Value));
        Parts = [.. ById.Values];
        figures = Keyed("figures", "id");
        paths = Keyed("tubes", "id");
        fibres = Keyed("fibres", "label");
        Muscles = new MuscleTable(Rows("muscles"));
        Covers = Rows("skin").Where(row => row["what"] == "cover").ToLookup(row => row["value"], row => row["subject"]);
        Regions = Rows("regions").ToLookup(row => row["id"]);
        Works = SculptTable.Read(Path.Combine(folder, "sculpt"), borrowed);
    }

    /// <summary>Every group and leaf, parents before their children.</summary>
    public IReadOnlyList<BodyPart> Parts { get; }

    /// <summary>Whether the model is only ever looked at from near.</summary>
    public bool IsCloseUp { get; }

    public IReadOnlyDictionary<string, BodyPart> ById { get; }

    public SculptTable Works { get; }

    /// <summary>The rows of regions.tsv by the leaf that they are painted on.</summary>
    public ILookup<string, TableRow> Regions { get; }

    public MuscleTable Muscles { get; }

    /// <summary>The regions of the skins that stand for a leaf: it may reach through them, and shows only without them.</summary>
    public ILookup<string, string> Covers { get; }

    /// <summary>Whether muscles.tsv alone gives a leaf its shape.</summary>
    public bool IsOnlyFibres(string id) => Muscles.Has(id) && !figures.ContainsKey(id) && !paths.ContainsKey(id) && !Works.Has(id);

    /// <summary>The rows of one of the model's tables; a model leaves out the tables that it has no use for.</summary>
    public IReadOnlyList<TableRow> Rows(string table)
    {
        string path = Path.Combine(folder, table + ".tsv");
        return File.Exists(path) ? Table.Read(path).Rows : [];
    }

    public string LumpsOf(string id) => figures.GetValueOrDefault(id)?["lumps"] ?? "";

    public string PathsOf(string id) => paths.GetValueOrDefault(id)?["paths"] ?? "";

    /// <summary>From here on a leaf has other paths than its table gives it.</summary>
    public void Redraw(string id, string text) => paths[id] = new Table($"id\tpaths\n{id}\t{text}").Rows[0];

    public FibrePlan? FibresOf(BodyPart part) =>
        fibres.TryGetValue(part.PlainLabel, out TableRow? row) ? new FibrePlan(row["course"], row["tendon"])
        : part.Tissue == "muscle" ? new FibrePlan("", "")
        : part.Tissue is "tendon" or "ligament" or "nerve" or "hair" ? new FibrePlan("", FibrePlan.NoTendon)
        : null;

    private Dictionary<string, TableRow> Keyed(string table, string column)
    {
        var rows = new Dictionary<string, TableRow>();
        foreach (TableRow row in Rows(table))
            if (!rows.TryAdd(row[column], row))
                throw new FormatException($"{row.Where}: {row[column]} stands in the table twice.");
        return rows;
    }
}
