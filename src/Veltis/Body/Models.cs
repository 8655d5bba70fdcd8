namespace Veltis.Body;

/// <summary>Turns a model that the content build has shipped into scene objects.</summary>
public static class Models
{
    /// <summary>A faded skin is drawn after all the faded things inside it.</summary>
    private const int SkinQueue = Renderer.DefaultQueue + 10;

    /// <summary>Creates the model's groups and leaves below <paramref name="root"/>. Only leaves have a renderer.</summary>
    public static void Load(string model, SceneObject root)
    {
        var meshes = Resources.Load($"Models/{model}_meshes", MeshPack.Decode) ?? [];
        var objects = new Dictionary<string, SceneObject>();
        var tree = Resources.LoadTable($"Models/{model}_tree", "id", "name", "parent", "tissue", "label", "sides");
        foreach (TableRow row in tree?.Rows ?? [])
        {
            var part = objects[row["id"]] = new SceneObject(row["name"], objects.GetValueOrDefault(row["parent"], root));
            if (meshes.TryGetValue(row["id"], out Mesh? mesh))
                part.Add(RendererFor(row, mesh));
        }
    }

    private static Renderer RendererFor(TableRow row, Mesh mesh)
    {
        bool isSkin = row["sides"] == "2";
        return new Renderer
        {
            Mesh = mesh,
            Look = TissueLooks.For(row["tissue"], row["label"]),
            TwoSided = isSkin,
            Queue = isSkin ? SkinQueue : Renderer.DefaultQueue,
        };
    }
}
