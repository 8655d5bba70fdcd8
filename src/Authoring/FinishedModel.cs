using System.Text;

namespace Authoring;

/// <summary>A model as it ships, in the world's frame, for a step that needs the one that made it.</summary>
public sealed class FinishedModel
{
    public const string Body = "full_body";

    private readonly Lazy<OrderedDictionary<string, Mesh>> meshes;
    private readonly ILookup<string, string> children;

    public FinishedModel(BuildContext build, string name = Body)
    {
        Tree = new Table(Encoding.UTF8.GetString(build.ReadShipped($"Models/{name}_tree.tsv")), $"{name}_tree");
        children = Tree.Rows.ToLookup(row => row["parent"], row => row["id"]);
        Woman = name == Body ? new(() => Warp.Read(new Table(Encoding.UTF8.GetString(build.ReadShipped($"Models/{name}_woman.tsv"))))) : new(new Warp([]));
        meshes = new(() => MeshPack.Decode(build.ReadShipped($"Models/{name}_meshes.bin"))!);
        NearMeshes = new(() => MeshPack.Decode(build.ReadShipped($"Models/{name}_near.bin"))!);
    }

    /// <summary>A row for every group and leaf, parents before their children.</summary>
    public Table Tree { get; }

    /// <summary>What the meshes pass through while the woman is shown.</summary>
    public Lazy<Warp> Woman { get; }

    /// <summary>By leaf, those that are drawn from near.</summary>
    public Lazy<OrderedDictionary<string, Mesh>> NearMeshes { get; }

    /// <summary>The mesh of a leaf, or those of all leaves below a group.</summary>
    public IEnumerable<Mesh> MeshesOf(string id) =>
        meshes.Value.TryGetValue(id, out Mesh? mesh) ? [mesh] : children[id].SelectMany(MeshesOf);
}
