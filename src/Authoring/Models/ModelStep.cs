using System.Collections.Concurrent;

namespace Authoring.Models;

/// <summary>
/// Ships the model whose tables lie in a folder: "Models/name_tree" and "_meshes", and where it has them "_motion", "_poses" and the
/// pictures in "_maps/".
/// </summary>
public abstract class ModelStep(string folder, string name) : IBuildStep
{
    private static readonly string[] Tables = ["body", "figures", "tubes", "skin", "fibres", "muscles", "motion", "regions"];

    public string Name => name;

    public virtual IEnumerable<string> Inputs => Tables.Select(table => $"{folder}/{table}.tsv").Append($"{folder}/sculpt");

    /// <summary>The engine packs the vertices.</summary>
    public virtual string Circumstances => typeof(Mesh).Module.ModuleVersionId.ToString();

    public bool Needs(IBuildStep other) => other is ModelTablesCheck;

    public virtual void Run(BuildContext build)
    {
        BodyTables tables = ReadTables(build.Content(folder));
        var shaper = new Shaper(tables, build.Cache("shapes", Shaper.Makers));
        IReadOnlyList<Shape> shapes = shaper.ShapeAll(build);
        var shading = new Shading(shapes, tables.Works, build.Cache("shapes", Shading.Makers));
        BuildCache cache = build.Cache("shapes", Thinning.Makers);
        var thinning = new Thinning(shapes, tables.Works, cache);
        var motion = new MotionTable(tables);
        var finished = new ConcurrentDictionary<string, (Shape Shaded, (Mesh, Vertex[][]) Leaf)>();
        build.InParallel("Finishing", shapes, shape =>
        {
            Shape shaded = shading.Of(shape, fromNear: tables.IsCloseUp), thinned = thinning.Of(shaded);
            Vertex[][] poses = [.. motion.PosesOf(thinned)];
            Mesh mesh = Mapped(build, tables, thinned) ?? (poses.Length > 0 ? WorldFrame.ToMesh(thinned) : MeshOf(thinned, tables));
            if (Array.Exists(poses, pose => pose.Length != mesh.Vertices.Length))
                throw new FormatException($"{shape.Part.Where}: a leaf that is bent can't have regions.");
            finished[shape.Part.Id] = (shaded, (mesh, poses));
        });
        cache.Sweep();

        Ship(build, tables, shapes, [.. shapes.Select(shape => finished[shape.Part.Id].Leaf)]);
        if (!motion.IsEmpty)
            build.Write($"Models/{name}_motion.tsv", motion.Shipped());
        ShipMore(build, tables, shaper, shading, [.. shapes.Select(shape => finished[shape.Part.Id].Shaded)]);
    }

    protected virtual BodyTables ReadTables(string path) => new(path);

    protected virtual Mesh MeshOf(Shape shape, BodyTables tables) => WorldFrame.ToMesh(shape, tables.FibresOf(shape.Part));

    /// <summary>"x,y,z,scale" for the topmost objects of a model of this extent; "" leaves them where they were drawn.</summary>
    protected virtual string PlaceOfRoots(Bounds extent) => "";

    /// <summary><paramref name="shaded"/> are the leaves before they were thinned.</summary>
    protected virtual void ShipMore(
        BuildContext build, BodyTables tables, Shaper shaper, Shading shading, IReadOnlyList<Shape> shaded)
    {
    }

    private Mesh? Mapped(BuildContext build, BodyTables tables, Shape shape)
    {
        (Color, Form)[] regions = [.. tables.Regions[shape.Part.Id].Select(row => (Color.Parse(row["color"]), tables.Works[row["work"]]))];
        if (regions.Length == 0)
            return null;
        var map = new RegionMap(shape, regions);
        build.Write($"Models/{name}_maps/{shape.Part.Id}.png", map.Picture.EncodePng());
        return map.Mesh;
    }

    protected void Ship(BuildContext build, BodyTables tables, IReadOnlyList<Shape> shapes, IReadOnlyList<(Mesh Mesh, Vertex[][] Poses)> leaves)
    {
        build.Write($"Models/{name}_meshes.bin", MeshPack.Encode([.. leaves.Select(leaf => leaf.Mesh)]));
        byte[] poses = [.. leaves.Where(leaf => leaf.Poses.Length > 0).SelectMany(leaf => PointCache.Entry(leaf.Mesh.Name, leaf.Poses))];
        if (poses.Length > 0)
            build.Write($"Models/{name}_poses.bin", poses);
        Bounds extent = leaves.Aggregate(Bounds.Empty, (box, leaf) => leaf.Poses.SelectMany(pose => pose)
            .Aggregate(box.Including(leaf.Mesh.Bounds), (all, vertex) => all.Including(vertex.Position)));
        build.Write($"Models/{name}_tree.tsv", Tree(tables, shapes, PlaceOfRoots(extent)));
    }

    private static string Tree(BodyTables tables, IReadOnlyList<Shape> shapes, string rootPlace)
    {
        HashSet<string> open = [.. shapes.Where(shape => shape.IsOpen).Select(shape => shape.Part.Id)];
        var rows = tables.Parts.Select(part => string.Join('\t',
            part.Id, part.ParentId, part.ObjectName, part.Tissue, part.Label, open.Contains(part.Id) ? 2 : 1,
                part.ParentId == "" ? rootPlace : "", string.Join('|', tables.Covers[part.Id]), WholeOf(part, tables, open.Contains(part.Id))));
        return string.Join('\n', rows.Prepend("id\tparent\tname\ttissue\tlabel\tsides\tplace\tcovers\twhole"));
    }

    /// <summary>
    /// What a leaf is only a piece of: the sculpted organ, or the structure to which it hands a tap on. Vessels and nerves go on as one another,
    /// as do the regions of a skin, which are open.
    /// </summary>
    private static string WholeOf(BodyPart part, BodyTables tables, bool isOpen) =>
        tables.Works.WholeOf(part.OriginalId) ?? (part.Label.StartsWith('^') ? part.ParentId
            : part.IsOfNetwork || isOpen ? part.Tissue : "");
}

/// <summary>Also ships "_near": a finer mesh of every leaf, and "_woman": the warp that gives the woman her build.</summary>
public sealed class BodyStep() : ModelStep("body", "full_body")
{
    private const string Woman = "body/woman.tsv", Near = "body/near.tsv";

    public override IEnumerable<string> Inputs => [.. base.Inputs, Woman, Near];

    protected override Mesh MeshOf(Shape shape, BodyTables tables) => new ClosedRoom(tables.Works).Mark(base.MeshOf(shape, tables), shape.Part);

    protected override void ShipMore(
        BuildContext build, BodyTables tables, Shaper shaper, Shading shading, IReadOnlyList<Shape> shaded)
    {
        build.Write($"Models/{Name}_woman.tsv", WarpTable.InWorld(build.ReadTable(Woman)));
        BuildCache cache = build.Cache("near", [typeof(NearMeshes), .. Shading.Makers]);
        var room = new ClosedRoom(tables.Works);
        var casts = new NearCasts(tables, shaper, build.Cache("near", [typeof(NearCasts), .. Shading.Makers]));
        CastBeforehand(build, tables, shaper, casts, shaded);
        var trunks = new Trunks(shaded, part => tables.Works.Has(part.OriginalId), shaper.FineCastOf);
        Dictionary<string, string> branching = Redraw(build, tables, shaper, shaded, trunks);
        var forks = new Forks(tables, trunks);
        var borders = new Borders(tables, shaded);
        var welds = new Welds(tables, shaded, shaper.FineCastOf, borders, forks);
        var near = new NearMeshes(tables, casts, shading, forks, cache);
        var skeleton = new Bedding(shaded, "bone", "cartilage");
        var ligaments = new NearLigaments(tables, shaper, casts, shaded, build.Cache("near", [typeof(NearLigaments), .. Shading.Makers]));
        var muscles = new NearMuscles(tables, shaper, shading, skeleton, build.Cache("near", [typeof(NearMuscles), .. Shading.Makers]));
        var vessels = new NearVessels(tables, shaper, forks, borders, welds, build.Cache("near", [typeof(NearVessels), .. Shading.Makers]));
        var nerves = new NearNerves(tables, shaper, forks, borders, welds, build.Cache("near", [typeof(NearNerves), .. Shading.Makers]));
        var skins = new NearSkins(tables, build.Cache("near", [typeof(NearSkins), .. Shading.Makers]));
        var entries = new ConcurrentDictionary<Shape, byte[]>();

        // Mirror images come last, when the cache has what they are images of: side by side with it each would make it anew. What is sculpted for the
        // view from near comes first: a furrow of few triangles takes half a minute, for which the whole build would wait at the end.
        build.InParallel("Refining", [.. shaded.OrderBy(shape => shape.Part.MirrorOf != "")
            .ThenByDescending(shape => tables.Works.Has(shape.Part.Id + NearMeshes.OfNear)).ThenByDescending(shape => shape.Surface.Triangles.Count)], shape =>
        {
            Shape branched = shape with { Key = shape.Key + branching.GetValueOrDefault(shape.Part.OriginalId) };
            entries[shape] = ligaments.Of(branched) ?? muscles.Of(branched) ?? vessels.Of(branched) ?? nerves.Of(branched) ?? skins.Of(branched) ?? room.Mark(near.Of(branched), shape.Part);
        });
        cache.Sweep();
        build.Write($"Models/{Name}_near.bin", MeshPack.Join([.. shaded.Select(shape => entries[shape])]));
    }

    /// <summary>What ligaments lie on and branches grow out of. Made when the first of them asks for it, it would keep all others waiting.</summary>
    private static void CastBeforehand(BuildContext build, BodyTables tables, Shaper shaper, NearCasts casts, IReadOnlyList<Shape> shapes) => build.InParallel(
        "Casting",
        [.. shapes.Where(shape => shape.Part.MirrorOf == "" && (shape.Part.Tissue is "bone" or "cartilage" || shape.Part.IsOfNetwork && tables.Works.Has(shape.Part.Id)))
            .OrderByDescending(shape => shape.Surface.Triangles.Count)],
        shape => _ = shape.Part.IsOfNetwork ? shaper.FineCastOf(shape.Part) : casts.Of(shape.Part));

    /// <summary>Has vessels and nerves branch as they do from near, and returns their new paths.</summary>
    private static Dictionary<string, string> Redraw(BuildContext build, BodyTables tables, Shaper shaper, IReadOnlyList<Shape> shapes, Trunks trunks)
    {
        var branching = new Branching(tables, shaper.SinkPaths, new Barriers(shapes).Stop, trunks.Root);
        var drawn = new ConcurrentDictionary<string, string>();
        build.InParallel("Branching", tables.Parts, part =>
        {
            if (branching.PathsOf(part) is { } text)
                drawn[part.Id] = text;
        });
        Dictionary<string, string> paths = new(drawn);
        Borders.Agree(tables, paths);
        foreach ((string id, string text) in paths)
            tables.Redraw(id, text);
        return paths;
    }
}

public sealed class LabTableStep() : ModelStep("props/lab_table", "lab_table");
