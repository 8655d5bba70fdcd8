using System.Text;

namespace Authoring;

/// <summary>A model as it ships, in the world's frame, for a step that needs the one that made it.</summary>
public sealed class FinishedModel
{
    public const string Body = "full_body";

    private const string NearPack = $"Models/{Body}_near.bin";

    private readonly Lazy<OrderedDictionary<string, Mesh>> meshes;
    private readonly ILookup<string, string> children;
    private readonly Lazy<Func<string, string>> marks;

    public FinishedModel(BuildContext build, string name = Body)
    {
        Tree = new Table(Encoding.UTF8.GetString(build.ReadShipped($"Models/{name}_tree.tsv")), $"{name}_tree");
        children = Tree.Rows.ToLookup(row => row["parent"], row => row["id"]);
        Woman = name == Body ? new(() => Warp.Read(new Table(Encoding.UTF8.GetString(build.ReadShipped($"Models/{name}_woman.tsv"))))) : new(new Warp([]));
        meshes = new(() => MeshPack.Decode(build.ReadShipped($"Models/{name}_meshes.bin"))!);
        NearMeshes = new(() => MeshPack.Decode(build.ReadShipped($"Models/{name}_near.bin"))!);
        marks = new(() => name == Body ? MarksOfLeaves(build) : MarkOfWhole(build, name));
    }

    /// <summary>A row for every group and leaf, parents before their children.</summary>
    public Table Tree { get; }

    /// <summary>What the meshes pass through while the woman is shown.</summary>
    public Lazy<Warp> Woman { get; }

    /// <summary>By leaf, those that are drawn from near.</summary>
    public Lazy<OrderedDictionary<string, Mesh>> NearMeshes { get; }

    /// <summary>Changes whenever one of these leaves may look different. The body is large, so there each leaf counts by itself.</summary>
    public string MarkOf(IEnumerable<string> leaves) => BuildCache.Hash(string.Join('\n', leaves.Select(marks.Value).Distinct()));

    /// <summary>The mesh of a leaf, or those of all leaves below a group.</summary>
    public IEnumerable<Mesh> MeshesOf(string id) =>
        meshes.Value.TryGetValue(id, out Mesh? mesh) ? [mesh] : children[id].SelectMany(MeshesOf);

    private static Func<string, string> MarkOfWhole(BuildContext build, string name)
    {
        string mark = build.MarkOf($"Models/{name}_");
        return _ => mark;
    }

    private Func<string, string> MarksOfLeaves(BuildContext build)
    {
        Dictionary<string, string> near = build.HasShipped(NearPack) ? MarksIn(build.ReadShipped(NearPack)) : [];
        Dictionary<string, string> far = MarksIn(build.ReadShipped($"Models/{Body}_meshes.bin"));
        var rows = Tree.Rows.ToDictionary(row => row["id"], row => string.Join('\t', row.Cells));
        string woman = build.MarkOf($"Models/{Body}_woman");
        return leaf => $"{rows[leaf]} {near.GetValueOrDefault(leaf)} {far[leaf]} {woman}";
    }

    private static Dictionary<string, string> MarksIn(byte[] pack)
    {
        var entries = MeshPack.List(new MemoryStream(pack)).Select(entry => (Id: entry.Key, Start: (int)entry.Value.Offset)).ToList();
        return entries.Zip(entries.Skip(1).Select(next => next.Start).Append(pack.Length))
            .ToDictionary(entry => entry.First.Id, entry => StepStamp.Hash(pack.AsSpan(entry.First.Start..entry.Second)));
    }
}
