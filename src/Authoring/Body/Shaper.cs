/*
 * Gives each leaf a surface in stages that build on one another. Paths of tubes are first led
 * under the skins and written back to the tables, then skins and single leaves are meshed into one
 * dictionary by leaf id, where muscles and after them ligaments replace or add their entries.
 * Mirror images are derived from that dictionary, and the finished list is pressed under the
 * skins. ShapeAll runs all this and leaves behind the skins, the bones and the tuckings that
 * FineCastOf and Tucked read.
 */
using System.Collections.Concurrent;
using System.Text;

namespace Authoring.Body;

/// <summary>Gives every leaf of a model its surface, from the cache where nothing has changed.</summary>
public sealed class Shaper(BodyTables tables, BuildCache cache)
{
    public static readonly Type[] Makers = [typeof(Shaper)];

    /// <summary>In millimetres: bones farther than this from a ligament as it was drawn do not count.</summary>
    private const float LigamentReach = 12;

    /// <summary>
    /// By leaf id, as they are before TuckUnder: pressed shapes go only into the list that ShapeAll
    /// returns.
    /// </summary>
    private readonly ConcurrentDictionary<string, Shape> shapes = [];

    /// <summary>The skins that a leaf had to be pressed under.</summary>
    private readonly ConcurrentDictionary<BodyPart, Tucking> tuckings = [];

    /// <summary>
    /// Empty until ShapeAll fills it, and until then CoverOf finds no cover for any leaf.
    /// </summary>
    private (Form Skin, string Sex, string Key)[] skins = [];

    /// <summary>
    /// Null until LayLigaments has run, which FineCastOf relies on for ligaments.
    /// </summary>
    private Bedding? skeleton;

    /// <summary>In the order of the tree.</summary>
    public IReadOnlyList<Shape> ShapeAll(BuildContext build)
    {
        SkinRecipe[] recipes = [.. SkinRecipe.All(tables)];
        HashSet<string> regions = [.. recipes.SelectMany(skin => skin.LeafIds)];
        BodyPart[] leaves = [.. tables.Parts.Where(part => part.IsLeaf)];
        // A skin takes its sex from the leaf of its first region.
        skins = [.. recipes.Select(skin => (skin.Work, tables.ById[skin.LeafIds.First()].Sex, BuildCache.Hash(skin.ToString())))];
        // This must come before the jobs are listed, since each recipe copies its path text from
        // the tables at that moment.
        TuckTubes(leaves, build);
        // Skins come first, then leaves by falling effort, so that no long job is left to start at
        // the end.
        Action[] jobs =
        [
            .. recipes.Select(skin => (Action)(() => Blaming(skin.Name, () => ShapeSkin(skin)))),
            .. leaves.Where(part => part.MirrorOf == "" && !regions.Contains(part.Id) && !tables.IsOnlyFibres(part.Id))
                .Select(part => (Part: part, Recipe: ShapeRecipe.Of(part, tables, cache)))
                .OrderByDescending(job => job.Recipe.Effort)
                .Select(job => (Action)(() => Blaming($"{job.Part.Where}: {job.Part.ObjectName}", () => ShapeLeaf(job.Part, job.Recipe)))),
        ];
        build.InParallel("Shaping", jobs, job => job());
        // Leaves that are only fibres were passed over above, and need an entry before ShapeOf is
        // asked for every leaf.
        LayMuscles(leaves, build);
        LayLigaments(leaves, build);
        Shape[] all = [.. leaves.Select(ShapeOf)];
        TuckUnder(all, build);
        return all;
    }

    /// <summary>
    /// After <see cref="ShapeAll"/>: a leaf that is cast and nothing else, or swept, also with its nodes or ganglia, with several times its
    /// triangles and shaded by itself alone. Null for any other.
    /// </summary>
    public Shape? FineCastOf(BodyPart part)
    {
        BodyPart original = tables.ById.GetValueOrDefault(part.MirrorOf, part);
        bool isSculpted = tables.Works.Has(original.Id), isSwept = tables.PathsOf(original.Id) != "";
        // A swept leaf may have lumps beside its paths but no sculpture; one without paths needs a
        // sculpture or lumps.
        bool isFine = isSwept ? !isSculpted : isSculpted || tables.LumpsOf(original.Id) != "";
        if (!isFine || tables.Muscles.Has(original.Id))
            return null;
        ShapeRecipe recipe = ShapeRecipe.Of(original, tables, cache);
        (string bedKey, Func<Bed>? bed) = ("", null);
        // The stored shape has been laid on its bed by now, so the bed is looked for from there.
        if (isSwept && original.Tissue == "ligament")
            (bedKey, bed) = skeleton!.BedOf(shapes[original.Id], LigamentReach);
        // The coarse recipe is enough for the key, because Finest derives everything from it,
        // FineTriangles included.
        Shape fine = Shape.Cached(cache, original, $"fine {recipe} on {bedKey}", () =>
        {
            Surface surface = recipe.Finest().Build(bed?.Invoke());
            var tree = new RayTree(surface);
            return Openness.Apply(surface, Openness.Measure(surface, tree, null, evenOut: true));
        });
        // Mirroring comes before tucking, since tuckings are kept by part and an image has its
        // own.
        return Tucked(part == original ? fine : fine.MirroredAs(part));
    }

    /// <summary>After <see cref="ShapeAll"/>: another shape of a leaf, pressed under the same skins as that from afar.</summary>
    public Shape Tucked(Shape shape) => tuckings.TryGetValue(shape.Part, out Tucking? tucking)
        ? Shape.Cached(cache, shape.Part, $"{shape.Key} under {CoverOf(shape.Part).Key}", () => tucking.Tuck(shape.Surface) ?? shape.Surface)
        : shape;

    /// <summary>The skins that a leaf stays under: none, if it may show beside them.</summary>
    private (string Key, Cover? Cover) CoverOf(BodyPart part)
    {
        // A leaf of both sexes must stay under every skin, one of a single sex only under skins of
        // that sex.
        var own = part.IsMeantToShow || tables.Covers.Contains(part.Id) ? []
            : Array.FindAll(skins, skin => part.Sex == skin.Sex || part.Sex == BodyPart.BothSexes);
        return (string.Concat(own.Select(skin => skin.Key)), own.Length > 0 ? new Cover([.. own.Select(skin => skin.Skin)]) : null);
    }

    /// <summary>From here on the tables tell where vessels and nerves truly run.</summary>
    private void TuckTubes(BodyPart[] leaves, BuildContext build)
    {
        BodyPart[] tubes = Array.FindAll(leaves, part => TubeTucking.IsFor(part) && tables.PathsOf(part.Id) != "" && CoverOf(part).Cover is not null);
        string[] paths = new string[tubes.Length];
        build.InParallel("Tucking tubes", [.. Enumerable.Range(0, tubes.Length)], i =>
            Blaming(tubes[i].Where, () => paths[i] = SinkPaths(tubes[i], tables.PathsOf(tubes[i].Id))));
        // Written back only after the parallel run, so no job reads the tables while they change.
        foreach ((BodyPart tube, string path) in tubes.Zip(paths))
            tables.Redraw(tube.Id, path);
    }

    /// <summary>Leads paths of a leaf, written as in tubes.tsv, under the skins that cover it.</summary>
    public string SinkPaths(BodyPart part, string drawn)
    {
        (string key, Cover? cover) = CoverOf(part);
        return cover is null ? drawn
            : Encoding.UTF8.GetString(cache.Get($"{drawn} led under {key}", () => Encoding.UTF8.GetBytes(new TubeTucking(cover).Tuck(drawn))));
    }

    /// <summary>
    /// Open shapes are left out, being regions of the skins themselves. Each job writes only its
    /// own place in the list.
    /// </summary>
    private void TuckUnder(Shape[] all, BuildContext build) =>
        build.InParallel("Tucking", [.. Enumerable.Range(0, all.Length).Where(i => !all[i].IsOpen)], i =>
        {
            Shape shape = all[i];
            (string coverKey, Cover? cover) = CoverOf(shape.Part);
            if (cover is null)
                return;
            // Paths are listed under the original's id, so a mirrored tube also counts as already
            // led under the skin.
            bool isLaid = TubeTucking.IsFor(shape.Part) && tables.PathsOf(shape.Part.OriginalId) != "";
            string key = BuildCache.Hash($"{shape.Key} under {coverKey}");
            var tucking = new Tucking(cover, isLaid);
            // No bytes stand for "nothing to press", so that this answer is cached too. Such a
            // leaf keeps its shape and gets no tucking.
            byte[] pressed = cache.Get(key, () => tucking.Tuck(shape.Surface)?.ToBytes() ?? []);
            if (pressed.Length > 0)
                (all[i], tuckings[shape.Part]) = (new Shape(shape.Part, Surface.FromBytes(pressed), key), tucking);
        });

    private void ShapeLeaf(BodyPart part, ShapeRecipe recipe) => shapes[part.Id] = Shape.Cached(cache, part, recipe.ToString(), recipe.Build);

    /// <summary>Ligaments are made a second time, now that the bones under them are known.</summary>
    private void LayLigaments(BodyPart[] leaves, BuildContext build)
    {
        skeleton = new Bedding(leaves.Select(ShapeOf), "bone", "cartilage");
        BodyPart[] ligaments = [.. leaves.Where(part => part is { Tissue: "ligament", MirrorOf: "" } && tables.PathsOf(part.Id) != "")];
        build.InParallel("Laying ligaments", ligaments, part =>
        {
            (string bedKey, Func<Bed> bed) = skeleton.BedOf(shapes[part.Id], LigamentReach);
            // The first shape's key already stands for the recipe, so only the bed has to be
            // added.
            shapes[part.Id] = Shape.Cached(cache, part, $"{shapes[part.Id].Key} on {bedKey}", () => ShapeRecipe.Of(part, tables, cache).Build(bed()));
        });
    }

    private void LayMuscles(BodyPart[] leaves, BuildContext build)
    {
        // A copy, so that each muscle sees the shapes as they were before this stage, whichever
        // job ends first.
        var layering = new Layering(tables, new Dictionary<string, Shape>(shapes), cache);
        build.InParallel("Laying muscles", Array.FindAll(leaves, part => tables.Muscles.Has(part.Id)), part =>
            Blaming($"muscles.tsv: {part.ObjectName}", () => shapes[part.Id] = layering.Of(part)));
    }

    private void ShapeSkin(SkinRecipe skin)
    {
        // The uncut skin is cached by the recipe alone: moving a region's border cuts it anew
        // without meshing it again.
        string recipe = skin.ToString(), key = BuildCache.Hash(recipe + skin.RegionText);
        // Lazy, so nothing is loaded or cut when all regions come from the cache.
        var regions = new Lazy<Dictionary<string, Surface>>(() => skin.Cut(Surface.FromBytes(cache.Get(recipe, () => skin.Build().ToBytes()))));
        foreach (string id in skin.LeafIds)
        {
            BodyPart part = tables.ById.GetValueOrDefault(id) ?? throw new FormatException($"There is no leaf {id}.");
            FibrePlan? fibres = tables.FibresOf(part);
            shapes[id] = Shape.Cached(cache, part, $"{key} {id} {fibres}", Region, isOpen: true);

            Surface Region()
            {
                // Cut returns no entry for a region that received no triangle.
                Surface region = regions.Value.GetValueOrDefault(id) ?? throw new FormatException($"The region of {id} holds no skin.");
                fibres?.Apply(region);
                return region;
            }
        }
    }

    /// <summary>
    /// Images are mirrored afresh at each call, and so follow whatever stage last replaced the
    /// original.
    /// </summary>
    private Shape ShapeOf(BodyPart part) => part.MirrorOf == "" ? shapes[part.Id]
        : shapes.TryGetValue(part.MirrorOf, out Shape? original) ? original.MirroredAs(part)
        : throw new FormatException($"{part.Where}: {part.MirrorOf} has no shape of its own to mirror.");

    /// <summary>
    /// Puts the name of the leaf or skin before the message of a FormatException; other exceptions
    /// pass unchanged.
    /// </summary>
    private static void Blaming(string culprit, Action work)
    {
        try
        {
            work();
        }
        catch (FormatException fault)
        {
            throw new FormatException($"{culprit}: {fault.Message}", fault);
        }
    }
}
