namespace Authoring.Body;

/// <summary>A whole skin, meshed in one piece with its face and hands and then cut into regions that meet without a crack.</summary>
public sealed class SkinRecipe
{
    /// <summary>The left half is meshed, with this much beyond the midplane so that its closing wall can be cut away.</summary>
    private const float Overhang = 4;

    private const float CoarseCell = 10;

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

    public Sculpture Work => tables.Works[rows["mesh"].Single()["subject"]];

    public string RegionText => string.Join('\n', rows["region"].Select(row =>
        row["subject"] + row["value"] + string.Concat(Numbers.Parts(row["value"], ';').Select(border => tables.Works.TextOf(border)))));

    /// <summary>All that decides the uncut surface.</summary>
    public override string ToString() => string.Join('\n', rows["mesh"].Concat(rows["magnify"]).Concat(rows["focus"])
        .Select(row => $"{row["what"]} {row["subject"]} {row["value"]} {tables.Works.TextOf(row["subject"])}"));

    public Surface Build()
    {
        float[] cellAndTriangles = Numbers.Group(rows["mesh"].Single()["value"], 2);
        Magnifier magnifier = rows["magnify"].Select(row => new Magnifier(Numbers.Triple(row["value"]), Numbers.Single(row["subject"])))
            .SingleOrDefault(Magnifier.None);
        Sculpture work = Work;
        Bounds box = SurfaceNets.Extract(new Casting(work, CoarseCell, magnifier), magnifier.RoomFor(work.Extent), CoarseCell).Extent().Grown(2 * CoarseCell);
        Surface half = new Casting(work, cellAndTriangles[0], magnifier)
            .Cast(box with { Min = box.Min with { X = -Overhang * magnifier.Factor } }, (int)cellAndTriangles[1] / 2, Importance());
        Zone.Parse("1,0,0,0").CutInto(half);
        Surface whole = half.Subset(half.Triangles.Where(triangle => half.Centre(triangle).X > 0));
        foreach (ref SurfacePoint point in whole.PointSpan)
        {
            if (point.Position.X > 0.01f)
                continue;
            point.Position = point.Position with { X = 0 };
            point.Normal = (work.Slope(point.Position) with { X = 0 }).Unit();
        }
        Painter.Colour(whole, work);
        whole.Append(whole.Mirror(0));
        return whole;
    }

    /// <summary>The regions by leaf id. A triangle goes to the first zone that holds it.</summary>
    public Dictionary<string, Surface> Cut(Surface whole)
    {
        (string Id, Zone Zone)[] regions = [.. rows["region"].Select(row => (row["subject"], Zone.Parse(row["value"], name => tables.Works[name].Distance)))];
        for (int i = 0; i < regions.Length; i++)
            regions[i].Zone.CutInto(whole, regions[..i].Select(region => region.Zone).ToArray());
        return whole.Triangles
            .GroupBy(triangle => Array.Find(regions, region => region.Zone.Depth(whole.Centre(triangle)) >= 0).Id)
            .ToDictionary(region => region.Key ?? throw new FormatException($"A piece of {Name} lies in no region."), whole.Subset);
    }

    private Func<Vector3, float> Importance()
    {
        // The cost of an edge grows with the fifth power of its length, which turns a density of triangles into this weight.
        (float Weight, Zone Zone)[] foci = [.. rows["focus"].Select(row => (MathF.Pow(Numbers.Single(row["subject"]), 5), Zone.Parse(row["value"])))];
        return point =>
        {
            // The closing wall needs few triangles, but must weigh enough to keep its rim from wandering over the midplane.
            if (point.X < -Overhang)
                return 0.3f;
            foreach ((float weight, Zone zone) in foci)
                if (zone.Depth(point) >= 0)
                    return weight;
            return 1;
        };
    }
}
