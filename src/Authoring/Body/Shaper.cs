using System.Collections.Concurrent;

namespace Authoring.Body;

/// <summary>The surface of a leaf. <c>Key</c> changes whenever the surface does; an open one is a region of a skin.</summary>
public sealed record Shape(BodyPart Part, Surface Surface, string Key, bool IsOpen = false)
{
    public Bounds Extent { get; } = Surface.Extent();

    public Shape MirroredAs(BodyPart image) => new(image, Surface.Mirror(image.MirrorSum), $"{Key} mirrored at {image.MirrorSum}");
}

/// <summary>Gives every leaf of a model its surface, from the cache where nothing has changed.</summary>
public sealed class Shaper(BodyTables tables, BuildCache cache)
{
    private static readonly string MesherSource = ReadMesherSource();

    private readonly ConcurrentDictionary<string, Shape> shapes = [];

    /// <summary>In the order of the tree.</summary>
    public IReadOnlyList<Shape> ShapeAll(BuildContext build)
    {
        SkinRecipe[] skins = [.. SkinRecipe.All(tables)];
        HashSet<string> regions = [.. skins.SelectMany(skin => skin.LeafIds)];
        BodyPart[] leaves = [.. tables.Parts.Where(part => part.IsLeaf)];
        Action[] jobs =
        [
            .. skins.Select(skin => (Action)(() => Blaming(skin.Name, () => ShapeSkin(skin)))),
            .. leaves.Where(part => part.MirrorOf == "" && !regions.Contains(part.Id) && !tables.IsOnlyFibres(part.Id))
                .Select(part => (Part: part, Recipe: ShapeRecipe.Of(part, tables)))
                .OrderByDescending(job => job.Recipe.Effort)
                .Select(job => (Action)(() => Blaming($"{job.Part.Where}: {job.Part.ObjectName}", () => ShapeLeaf(job.Part, job.Recipe)))),
        ];
        build.InParallel("Shaping", jobs, job => job());
        LayMuscles(leaves, build);
        LayLigaments(leaves, build);
        Shape[] all = [.. leaves.Select(part => part.MirrorOf == "" ? shapes[part.Id] : Mirror(part))];
        TuckUnder(skins, all, build);
        return all;
    }

    private void TuckUnder(SkinRecipe[] skins, Shape[] all, BuildContext build)
    {
        var covers = skins.Select(skin => (Skin: skin, tables.ById[skin.LeafIds.First()].Sex, Key: BuildCache.Hash(MesherSource + skin))).ToArray();
        build.InParallel("Tucking", [.. Enumerable.Range(0, all.Length).Where(i => !all[i].IsOpen && !all[i].Part.IsMeantToShow)], i =>
        {
            Shape shape = all[i];
            var own = Array.FindAll(covers, cover => shape.Part.Sex == cover.Sex || shape.Part.Sex == BodyPart.BothSexes);
            if (own.Length == 0)
                return;
            string key = BuildCache.Hash($"{shape.Key} under {string.Concat(own.Select(cover => cover.Key))}");
            byte[] pressed = cache.Get(key, () => new Tucking([.. own.Select(cover => cover.Skin.Work)]).Tuck(shape.Surface)?.ToBytes() ?? []);
            if (pressed.Length > 0)
                all[i] = new Shape(shape.Part, Surface.FromBytes(pressed), key);
        });
    }

    private void ShapeLeaf(BodyPart part, ShapeRecipe recipe)
    {
        string key = BuildCache.Hash(MesherSource + recipe);
        shapes[part.Id] = new Shape(part, Cached(key, recipe.Build), key);
    }

    /// <summary>Ligaments are made a second time, now that the bones under them are known.</summary>
    private void LayLigaments(BodyPart[] leaves, BuildContext build)
    {
        var skeleton = new Skeleton(leaves.Select(part => part.MirrorOf == "" ? shapes[part.Id] : Mirror(part)));
        BodyPart[] ligaments = [.. leaves.Where(part => part is { Tissue: "ligament", MirrorOf: "" } && tables.PathsOf(part.Id) != "")];
        build.InParallel("Laying ligaments", ligaments, part =>
        {
            (string bedKey, Func<Bed> bed) = skeleton.BedOf(shapes[part.Id]);
            string key = BuildCache.Hash($"{shapes[part.Id].Key} on {bedKey}");
            shapes[part.Id] = new Shape(part, Cached(key, () => ShapeRecipe.Of(part, tables).Build(bed())), key);
        });
    }

    private void LayMuscles(BodyPart[] leaves, BuildContext build)
    {
        var layering = new Layering(tables, new Dictionary<string, Shape>(shapes), MesherSource, Cached);
        build.InParallel("Laying muscles", Array.FindAll(leaves, part => tables.Muscles.Has(part.Id)), part =>
            Blaming($"muscles.tsv: {part.ObjectName}", () => shapes[part.Id] = layering.Of(part)));
    }

    private void ShapeSkin(SkinRecipe skin)
    {
        string key = BuildCache.Hash(MesherSource + skin);
        var regions = new Lazy<Dictionary<string, Surface>>(() => skin.Cut(Cached(key, skin.Build)));
        foreach (string id in skin.LeafIds)
        {
            BodyPart part = tables.ById.GetValueOrDefault(id) ?? throw new FormatException($"There is no leaf {id}.");
            FibrePlan? fibres = tables.FibresOf(part);
            string regionKey = BuildCache.Hash($"{key} {skin.RegionText} {id} {fibres}");
            shapes[id] = new Shape(part, Cached(regionKey, Region), regionKey, IsOpen: true);

            Surface Region()
            {
                Surface region = regions.Value.GetValueOrDefault(id) ?? throw new FormatException($"The region of {id} holds no skin.");
                fibres?.Apply(region);
                return region;
            }
        }
    }

    private Shape Mirror(BodyPart part) => shapes.TryGetValue(part.MirrorOf, out Shape? original)
        ? original.MirroredAs(part)
        : throw new FormatException($"{part.Where}: {part.MirrorOf} has no shape of its own to mirror.");

    private Surface Cached(string key, Func<Surface> build) => Surface.FromBytes(cache.Get(key, () => build().ToBytes()));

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

    private static string ReadMesherSource()
    {
        var assembly = typeof(Shaper).Assembly;
        return BuildCache.Hash(string.Concat(assembly.GetManifestResourceNames()
            .Where(name => name.StartsWith("mesher/", StringComparison.Ordinal))
            .Order(StringComparer.Ordinal)
            .Select(name => new StreamReader(assembly.GetManifestResourceStream(name)!).ReadToEnd())));
    }
}
