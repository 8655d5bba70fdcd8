using Authoring.Views;

namespace Authoring.Sections;

/// <summary>The body of one sex, ready to be measured and, in its finer meshes, cut.</summary>
internal sealed class BodyToCut
{
    /// <summary>Where a section down the midline passes the hemispheres, and where the rest of the brain.</summary>
    private const float BesideCleft = 6 * WorldFrame.UnitsPerMillimetre, InMidline = 0.7f * WorldFrame.UnitsPerMillimetre;

    private readonly FinishedModel model;
    private readonly Cast cast;
    private readonly TissueTable tissues;
    private readonly Warp build;
    private readonly Dictionary<string, TableRow> rows;
    private readonly Lazy<(Leaf Leaf, Mesh Mesh)[]> leaves;

    public BodyToCut(FinishedModel model, Cast cast, TissueTable tissues, Lumens lumens, string sex)
    {
        (this.model, this.cast, this.tissues, Sex) = (model, cast, tissues, sex);
        build = sex == "female" ? model.Woman.Value : new Warp([]);
        rows = model.Tree.Rows.ToDictionary(row => row["id"]);
        string[] own = [.. cast.Roots.SelectMany(root => cast.LeavesOf(root, sex))];
        leaves = new(() =>
        [
            .. own.Where(model.NearMeshes.Value.ContainsKey).Select(id => WithLeaf(id, build.Of(model.NearMeshes.Value[id]))),
            .. lumens.Meshes.Value.Select(each => (each.Leaf, build.Of(each.Mesh))),
        ]);
        Skin = [.. own.Where(id => rows[id]["sides"] == "2").SelectMany(model.MeshesOf).Select(build.Of)];
    }

    public string Sex { get; }

    /// <summary>The regions of the skin as they are seen from afar.</summary>
    public Mesh[] Skin { get; }

    /// <summary>The ids of the leaves that a line names, an array for each of its items. An item of the other sex has none.</summary>
    public IEnumerable<string[]> Named(BlockLine line) => line.Items().Select(item =>
        LeavesOf(line with { Value = item }).Select(id => LeafOf(id, Bounds.Empty).Id).Distinct().ToArray());

    public Bounds Extent(BlockLine line) =>
        LeavesOf(line).SelectMany(model.MeshesOf).Aggregate(Bounds.Empty, (box, mesh) => box.Including(build.Of(mesh).Bounds))
            is { IsEmpty: false } all ? all : throw line.Fault($"names nothing {Sex}");

    public Cut[] CutBy(SectionPlane plane)
    {
        // A scan has a thickness, so one down the midline shows the inner face of a hemisphere and not the empty cleft, and the thin aqueduct.
        bool isMedian = plane.Orientation.Away.X != 0 && MathF.Abs(plane.Centre.X) < BesideCleft;
        SectionPlane PlaneOf(TissueRule rule) => !isMedian || rule.Tissue != "brain" ? plane
            : plane with { Centre = plane.Centre with { X = rule.IsGyrus ? BesideCleft : InMidline } };
        return
        [
            .. from each in leaves.Value
               let rule = tissues.For(each.Leaf)
               let own = PlaneOf(rule)
               where rule.Treatment != Treatment.Omit && own.ToPixels(each.Mesh.Bounds.Min).Z * own.ToPixels(each.Mesh.Bounds.Max).Z < 0
               let cut = Cut.Through(each.Leaf, each.Mesh, own)
               where cut.Rim().Any() || rule.IsSkin
               select cut,
        ];
    }

    private IEnumerable<string> LeavesOf(BlockLine line) => cast.Named(line, "").SelectMany(id => cast.LeavesOf(id, Sex));

    private TableRow TapTarget(string id) => rows[id]["label"].StartsWith('^') ? TapTarget(rows[id]["parent"]) : rows[id];

    private IEnumerable<TableRow> Lineage(string id) => id == "" ? [] : Lineage(rows[id]["parent"]).Append(rows[id]);

    private Leaf LeafOf(string id, Bounds bounds)
    {
        var leaf = new Leaf(TapTarget(id)["id"], TapTarget(id)["label"], rows[id]["tissue"], bounds);
        string[] goesBy = tissues.For(leaf).GoesBy;
        return Lineage(id).FirstOrDefault(row => goesBy.Any(row["label"].Contains)) is { } organ
            ? leaf with { Id = organ["id"], Name = organ["label"] }
            : leaf;
    }

    private (Leaf, Mesh) WithLeaf(string id, Mesh mesh) => (LeafOf(id, mesh.Bounds), mesh);
}
