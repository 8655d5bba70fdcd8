using System.Globalization;

namespace Veltis.Body;

/// <summary>Turns a model that the content build has shipped into scene objects.</summary>
public static class Models
{
    private const string Folder = "Models/", TreeEnding = "_tree";

    /// <summary>A faded skin is drawn after all the faded things inside it.</summary>
    private const int SkinQueue = Renderer.DefaultQueue + 10;

    /// <summary>The models that can be shown in place of the body.</summary>
    public static IEnumerable<string> CloseUps => Resources.Under(Folder)
        .Where(path => path.EndsWith(TreeEnding, StringComparison.Ordinal))
        .Select(path => path[Folder.Length..^TreeEnding.Length])
        .Where(Has);

    /// <summary>Whether a close-up of this name is shipped. The body and the lab table are none.</summary>
    public static bool Has(string closeUp) => closeUp is not (BodyScene.Name or TableObject.Model) && Resources.Exists(Folder + closeUp + TreeEnding);

    /// <summary>
    /// Creates the model's groups and leaves below <paramref name="root"/>. Only leaves have a renderer.
    /// False, with a warning and nothing made, when it is missing or damaged.
    /// </summary>
    public static bool Load(string model, SceneObject root)
    {
        var meshes = Resources.Load($"{Folder}{model}_meshes", MeshPack.Decode);
        var tree = Resources.LoadTable(Folder + model + TreeEnding, "id", "name", "parent", "tissue", "label", "sides", "place");
        if (meshes is null || tree is null) return false;
        if (meshes.Keys.Except(tree.Rows.Select(row => row["id"])).Any())
        {
            Log.Warning($"The tree of the model \"{model}\" is damaged.");
            return false;
        }

        MeshShelf? near = Resources.Exists($"{Folder}{model}_near") ? new($"{Folder}{model}_near") : null;
        var objects = new Dictionary<string, SceneObject>();
        foreach (TableRow row in tree.Rows)
        {
            var part = objects[row["id"]] = new SceneObject(row["name"], objects.GetValueOrDefault(row["parent"], root));
            if (Array.ConvertAll(row.List("place", ','), Number) is [float x, float y, float z, float scale])
                (part.LocalPosition, part.LocalScale) = (new Vector3(x, y, z), new Vector3(scale));
            if (meshes.TryGetValue(row["id"], out Mesh? mesh))
                part.Add(RendererFor(row, mesh, model)).Near = near;
        }
        return true;
    }

    private static float Number(string text) => float.TryParse(text, CultureInfo.InvariantCulture, out float value) ? value : 0;

    private static Renderer RendererFor(TableRow row, Mesh mesh, string model)
    {
        bool isSkin = row["sides"] == "2";
        return new Renderer
        {
            Mesh = mesh,
            Look = TissueLooks.For(row["tissue"], row["label"], model),
            TwoSided = isSkin,
            Queue = isSkin ? SkinQueue : Renderer.DefaultQueue,
        };
    }
}
