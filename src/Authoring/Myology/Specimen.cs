using System.Collections.Concurrent;
using Authoring.Views;

namespace Authoring.Myology;

/// <summary>The finished body, taken back into the tables' millimetres, in which attachments and joints are authored.</summary>
internal sealed class Specimen(BuildContext build, Cast cast)
{
    public const string Left = "L", Right = "R";

    private readonly FinishedModel model = new(build);
    private readonly ConcurrentDictionary<string, RayTree> trees = [];
    private readonly ConcurrentDictionary<string, Surface> surfaces = [];
    private readonly ConcurrentDictionary<(string Items, string Side, string Sex), string[]> named = [];

    public Cast Cast => cast;

    private Dictionary<string, TableRow> Rows => field ??= model.Tree.Rows.ToDictionary(row => row["id"]);

    public static Vector3 ToTable(Vector3 world) =>
        WorldFrame.Turn(world - WorldFrame.ToWorld(Vector3.Zero)) / WorldFrame.UnitsPerMillimetre;

    public static Vector3 OnSide(Vector3 left, string side) => side == Right ? left.Mirrored() : left;

    public static Surface ToSurface(Mesh mesh)
    {
        var surface = new Surface();
        foreach (PackedVertex vertex in mesh.Vertices)
            surface.Add(new SurfacePoint(ToTable(vertex.Position), WorldFrame.Turn(vertex.Normal), Tendon: vertex.Blend));
        for (int i = 0; i < mesh.Triangles.Length; i += 3)
            surface.Triangles.Add(new Triangle(mesh.Triangles[i], mesh.Triangles[i + 2], mesh.Triangles[i + 1]));
        return surface;
    }

    public TableRow RowOf(string id) => Rows[id];

    /// <summary>The groups and leaves that the lines name, on one side and in the middle; on both sides for "".</summary>
    public string[] Named(IEnumerable<BlockLine> lines, string side, string sex) =>
    [
        .. lines.SelectMany(line => named.GetOrAdd((line.Value, side, sex), _ => [.. cast.Named(line, sex).Where(id => IsOn(id, side))]))
            .Distinct(),
    ];

    public string[] Leaves(IEnumerable<BlockLine> lines, string side, string sex) =>
        [.. Named(lines, side, sex).SelectMany(id => cast.LeavesOf(id, sex)).Where(id => IsOn(id, side)).Distinct()];

    /// <summary>As <see cref="Leaves"/>, but skull, spine, chest and pelvis are whole: only the limbs keep to the side.</summary>
    /// <remarks>A group comes without its ligaments, which would cover what is to be seen.</remarks>
    public string[] Around(IEnumerable<BlockLine> lines, string side, string sex) =>
    [
        .. Leaves(lines, "", sex).Where(id => IsOn(id, side) || !Lineage(id).Any(IsLimbs))
            .Where(id => Rows[id]["tissue"] != "ligament" || Named(lines, side, sex).Contains(id)),
    ];

    public Mesh MeshOf(string leaf) => model.MeshesOf(leaf).Single();

    /// <summary>The mesh that is drawn from near. Only it has points enough to be bent.</summary>
    public Mesh FineMeshOf(string leaf) => model.NearMeshes.Value[leaf];

    public Surface SurfaceOf(string leaf) => surfaces.GetOrAdd(leaf, _ => ToSurface(MeshOf(leaf)));

    public RayTree TreeOf(string leaf) => trees.GetOrAdd(leaf, _ => new RayTree(SurfaceOf(leaf)));

    private static bool IsLimbs(TableRow group) => group["label"].EndsWith(" extremities", StringComparison.Ordinal);

    private IEnumerable<TableRow> Lineage(string id) => id == "" ? [] : Lineage(Rows[id]["parent"]).Prepend(Rows[id]);

    private bool IsOn(string id, string side) => side == "" || cast.SideOf(id) == "" || cast.SideOf(id) == side;
}
