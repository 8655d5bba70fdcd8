namespace Authoring.Body;

/// <summary>A whole skin, meshed in one piece with its face and hands and then cut into regions that meet without a crack.</summary>
public sealed class SkinRecipe
{
    /// <summary>The left half is meshed, with this much beyond the midplane so that its closing wall can be cut away.</summary>
    private const float Overhang = 14;

    private const float CoarseCell = 6;

    private readonly BodyTables tables;
    private readonly ILookup<string, TableRow> rows;

    private SkinRecipe(BodyTables tables, IGrouping<string, TableRow> skin)
    {
        this.tables = tables;
        Name = skin.Key;
        rows = skin.ToLookup(row => row["what"]);
    }

    public static IEnumerable<SkinRecipe> All(BodyTables tables) =>
        tables.Rows("skin").GroupBy(row => row["skin"]).Select(skin => new SkinRecipe(tables, skin));

    public string Name { get; }

    public IEnumerable<string> LeafIds => rows["region"].Select(row => row["subject"]).Distinct();

    public string RegionText => string.Join('\n', rows["region"].Select(row => row["subject"] + row["value"]));

    /// <summary>All that decides the uncut surface.</summary>
    public override string ToString() => string.Join('\n', rows["mesh"].Concat(rows["graft"]).Concat(rows["focus"])
        .Select(row => $"{row["what"]} {row["subject"]} {row["value"]} {tables.FigureOf(row["subject"])}"));

    public Surface Build()
    {
        TableRow mesh = rows["mesh"].Single();
        float[] cellAndTriangles = Numbers.Group(mesh["value"], 2);
        Figure trunk = FigureIn(mesh);
        Field field = rows["graft"].Aggregate((Field)trunk, (stock, row) => new GraftedField(stock, FigureIn(row), Zone.Parse(row["value"])));
        Bounds box = rows["graft"].Aggregate(trunk.Extent, (sum, row) => sum.Including(FigureIn(row).Extent));

        // Large lumps reach far beyond the skin, so a coarse look first finds the room that it really takes.
        box = SurfaceNets.Extract(field, box, CoarseCell).Extent().Grown(2 * CoarseCell);
        Surface half = field.ToSurface(box with { Min = box.Min with { X = -Overhang } }, cellAndTriangles[0], (int)cellAndTriangles[1] / 2, Importance());
        Zone.Parse("1,0,0,0").CutInto(half);
        Surface whole = half.Subset(half.Triangles.Where(triangle => half.Centre(triangle).X > 0));
        foreach (ref SurfacePoint point in whole.PointSpan)
        {
            if (point.Position.X > 0.01f)
                continue;
            point.Position = point.Position with { X = 0 };
            point.Normal = field.NormalNear(point.Position, cellAndTriangles[0]);
        }
        whole.Append(whole.Mirror(0));
        return whole;
    }

    /// <summary>The regions by leaf id. A triangle goes to the first zone that holds it.</summary>
    public Dictionary<string, Surface> Cut(Surface whole)
    {
        (string Id, Zone Zone)[] regions = [.. rows["region"].Select(row => (row["subject"], Zone.Parse(row["value"])))];
        for (int i = 0; i < regions.Length; i++)
            regions[i].Zone.CutInto(whole, regions[..i].Select(region => region.Zone).ToArray());
        return whole.Triangles
            .GroupBy(triangle => Array.Find(regions, region => region.Zone.Depth(whole.Centre(triangle)) >= 0).Id)
            .ToDictionary(region => region.Key ?? throw new FormatException($"A piece of {Name} lies in no region."), whole.Subset);
    }

    private Figure FigureIn(TableRow row) =>
        tables.FigureOf(row["subject"])?.Parse() ?? throw new FormatException($"There is no figure {row["subject"]}.");

    private Func<Vector3, float> Importance()
    {
        // The cost of an edge grows with the fifth power of its length, which turns a density of triangles into this weight.
        (float Weight, Zone Zone)[] foci = [.. rows["focus"].Select(row => (MathF.Pow(Numbers.Single(row["subject"]), 5), Zone.Parse(row["value"])))];
        return point =>
        {
            // The closing wall needs few triangles, but must weigh enough to keep its rim from wandering over the midplane.
            if (point.X < -Overhang)
                return 0.05f;
            foreach ((float weight, Zone zone) in foci)
                if (zone.Depth(point) >= 0)
                    return weight;
            return 1;
        };
    }
}
