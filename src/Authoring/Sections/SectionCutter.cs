/*
 * Turns a recipe into five files: two large pictures, a thumbnail, a pack of meshes and a table of
 * labels. Ship asks the cache twice, first for a key that hashes what the plane cuts from the
 * body, then for each file under that key, so a body that changed elsewhere costs a new cut but no
 * new painting. The constructor fingerprints the tables and the body once for all calls, and Make
 * runs only when a file is missing. Sweep comes last, after the calls of Ship.
 */
using System.Globalization;
using System.Runtime.InteropServices;
using System.Security.Cryptography;
using System.Text;
using Authoring.Views;

namespace Authoring.Sections;

/// <summary>Ships the files of one section after another, from the cache where the body has not changed in that plane.</summary>
internal sealed class SectionCutter
{
    public const string Folder = "xsection/slices/";

    /// <summary>Of a smaller speck nothing could be tapped.</summary>
    private const int LeastPixels = 14;

    private const int Quality = 88;

    /// <summary>
    /// The constructor picks them by position: TissueTable takes matter first and tissues second.
    /// </summary>
    private static readonly string[] Tables = ["sections/matter.tsv", "sections/tissues.tsv"];
    /// <summary>
    /// In the order of the array that Make returns. Ship pairs the two by index alone, so they must
    /// change together.
    /// </summary>
    private static readonly string[] Endings = ["_scan.jpg", "_cadaver.jpg", "_thumbnail.jpg", "_meshes.bin", ".tsv"];

    private readonly BuildContext build;
    private readonly BuildCache cache;
    private readonly TissueTable tissues;
    private readonly string tablesKey, bodyKey;

    public SectionCutter(BuildContext build, Cast cast)
    {
        (this.build, cache) = (build, build.Cache("sections", typeof(SectionCutter)));
        tissues = new TissueTable(build.ReadTable(Tables[0]), build.ReadTable(Tables[1]));

        var lumens = new Lumens(build);
        // The whole text counts, so an edit to either table remakes a section even if its plane
        // meets nothing that the edit concerns.
        tablesKey = BuildCache.Hash(string.Concat(Tables.Select(table => File.ReadAllText(build.Content(table)))) + lumens.Text);
        // The body must have shipped these before a cutter is built. Their hash enters only the
        // first lookup in Ship, not the keys of the files.
        bodyKey = string.Concat(((string[])["near.bin", "tree.tsv", "woman.tsv"])
            .Select(file => StepStamp.Hash(build.ReadShipped($"Models/{FinishedModel.Body}_{file}"))));
        var model = new FinishedModel(build);
        (Man, Woman) = (new BodyToCut(model, cast, tissues, lumens, "male"), new BodyToCut(model, cast, tissues, lumens, "female"));
    }

    public BodyToCut Man { get; }
    public BodyToCut Woman { get; }

    /// <summary>Answers a key that changes whenever the section does.</summary>
    /// <param name="thumbnail">Where its small picture ships; null for none.</param>
    public string Ship(SectionRecipe recipe, Matrix4x4 worldToScene, string? thumbnail)
    {
        // The matrix belongs here because Slab works it into the vertices. The recipe's name is
        // left out: it only decides paths, so a renamed slice keeps its cached files.
        string order = $"{tablesKey} {recipe.Key} {worldToScene}";
        var cuts = new Lazy<Cut[]>(() => recipe.Body.CutBy(recipe.Plane));

        // Finding out whether this plane has changed means cutting it, which is itself worth keeping.
        string key = Encoding.UTF8.GetString(cache.Get($"{bodyKey} {order}", () =>
            Encoding.UTF8.GetBytes($"{HashOf(cuts.Value)} {order}")));
        // One missing ending makes all five, but several missing ones share the work. The cuts are
        // shared with the key above in the same way, and if everything is cached nothing is cut at
        // all.
        var files = new Lazy<byte[][]>(() => Make(recipe, cuts.Value, worldToScene));
        foreach ((int index, string ending) in Endings.Index())
        {
            // The thumbnail is fetched even if it ships nowhere; a null path skips only the
            // writing.
            byte[] file = cache.Get($"{key} {ending}", () => files.Value[index]);
            if ((ending == "_thumbnail.jpg" ? thumbnail : Folder + recipe.Name + ending) is { } path)
                build.Write(path, file);
        }
        return BuildCache.Hash(key);
    }

    public void Sweep() => cache.Sweep();

    private static string HashOf(Cut[] cuts)
    {
        using var hash = IncrementalHash.CreateHash(HashAlgorithmName.MD5);
        foreach (Cut cut in cuts)
        {
            // Label and tissue choose the row of the tissue table and the name goes into the table
            // of labels, so they count even where the outlines stay the same.
            hash.AppendData(Encoding.UTF8.GetBytes($"{cut.Leaf.Id} {cut.Leaf.Label} {cut.Leaf.Name} {cut.Leaf.Tissue}"));
            // The raw bits are hashed, so the smallest shift of a point, or another order of the
            // segments, gives a new key.
            hash.AppendData(MemoryMarshal.AsBytes<Vector2>([.. cut.Segments.SelectMany(line => new[] { line.From, line.To, line.Sinew })]));
        }
        return Convert.ToHexString(hash.GetHashAndReset());
    }

    private byte[][] Make(SectionRecipe recipe, Cut[] cuts, Matrix4x4 worldToScene)
    {
        var map = new SectionMap(recipe.Plane, cuts, tissues, recipe.Posture);
        var painter = new SectionPainter(map);
        Picture scan = painter.Scanned(recipe.Scan);
        // With a field of 380 mm, 800 pixels make about 2.1 to the millimetre, so the least region
        // of 14 pixels covers some 3.2 square millimetres.
        Dictionary<string, List<int>> regions = Masks.Where(pixel => map.Owner[pixel] is not null)
            .GroupBy(pixel => map.Owner[pixel]!.Cut.Leaf.Id).Where(pixels => pixels.Count() >= LeastPixels)
            .ToDictionary(pixels => pixels.Key, pixels => pixels.ToList());
        // Pixels in the body that have no owner, and those of specks too small for a region. The
        // filling takes them in, or the slab would have holes there.
        List<int> between = Masks.Where(pixel => map.Inside[pixel] && !regions.ContainsKey(map.Owner[pixel]?.Cut.Leaf.Id ?? ""));

        // Neighbours overlap by a hair. Where they do, the smaller one is meant, and the first one is found.
        var slab = new Slab(map, worldToScene);
        Mesh[] prisms = [.. regions.OrderBy(region => region.Value.Count).Select(region => slab.Prism(region.Key, region.Value))
            .Where(prism => prism.TriangleCount > 0)];
        var pins = new Pins(map, regions, recipe.Pinned);
        // Invariant, so that decimals keep their point in any locale. Rows are made from the
        // prisms, whose names are leaf ids, so a region without triangles gets no row, and neither
        // does the filling.
        string Row(string id) => string.Create(CultureInfo.InvariantCulture,
            $"{id}\t{Array.Find(cuts, cut => cut.Leaf.Id == id)!.Leaf.Name}\t{pins.PlaceOf(id).X:0.####}\t{pins.PlaceOf(id).Y:0.####}")
            + (pins.IsShown(id) ? "\t1" : "\t0");
        return
        [
            scan.EncodeJpeg(Quality),
            painter.Cadaver().EncodeJpeg(Quality),
            scan.Scaled(Photo.ThumbnailSide, Photo.ThumbnailSide).EncodeJpeg(Quality),
            MeshPack.Encode([.. prisms, slab.Prism(Slab.Filling, between)]),
            Encoding.UTF8.GetBytes(string.Join('\n', prisms.Select(prism => Row(prism.Name)).Prepend("id\tlabel\tx\ty\tshown"))),
        ];
    }
}
