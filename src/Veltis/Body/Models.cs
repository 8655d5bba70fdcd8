namespace Veltis.Body;

/// <summary>Turns a model that the content build has shipped into scene objects.</summary>
public static class Models
{
    /// <summary>A faded skin is drawn after all the faded things inside it.</summary>
    private const int SkinQueue = Renderer.DefaultQueue + 10;

    /// <summary>The models that can be shown in place of the body.</summary>
    public static IEnumerable<string> CloseUps => Resources.Under(ModelFiles.Folder)
        .Where(path => path.EndsWith(ModelFiles.TreeEnding, StringComparison.Ordinal))
        .Select(path => path[ModelFiles.Folder.Length..^ModelFiles.TreeEnding.Length])
        .Where(Has);

    /// <summary>Whether a close-up of this name is shipped. The body and the lab table are none.</summary>
    public static bool Has(string closeUp) =>
        closeUp is not (BodyScene.Name or TableObject.Model) && Resources.Exists(ModelFiles.Folder + closeUp + ModelFiles.TreeEnding);

    /// <summary>The ids of its groups and leaves; null for a scene that is built by code.</summary>
    public static HashSet<string>? IdsIn(string closeUp) =>
        Has(closeUp) && Resources.LoadTable(ModelFiles.Folder + closeUp + ModelFiles.TreeEnding) is { } tree
            ? [.. tree.Rows.Select(row => row["id"])]
            : null;

    /// <summary>
    /// Creates the model's groups and leaves below <paramref name="root"/>, which gets the <see cref="Motion"/> of a model that
    /// moves. Only leaves have a renderer. False, with a warning and nothing made, when the model is missing or damaged.
    /// </summary>
    public static bool Load(string model, SceneObject root)
    {
        if (ModelFiles.Read(model) is not { } files) return false;
        var objects = new Dictionary<string, SceneObject>();
        foreach (TableRow row in files.Tree.Rows)
        {
            var part = objects[row["id"]] = new SceneObject(row["name"], objects.GetValueOrDefault(row["parent"], root));
            if (ModelFiles.PlaceOf(row) is { } place)
                (part.LocalPosition, part.LocalScale) = (place.AsVector3(), new Vector3(place.W));
            if (files.Meshes.TryGetValue(row["id"], out Mesh? mesh))
                part.Add(RendererFor(row, mesh, files));
        }
        foreach (TableRow row in files.Tree.Rows.Where(row => row["covers"] != ""))
            objects[row["id"]].Get<Renderer>()!.Covers = [.. row.List("covers").Select(id => objects[id].Get<Renderer>()!)];

        if (files.Keys.Count == 0) return true;
        Motion motion = root.Add<Motion>();
        foreach (var track in files.Keys)
            motion.AddTrack(objects[track.Key], track);
        motion.Show(0);
        return true;
    }

    private static Renderer RendererFor(TableRow row, Mesh mesh, ModelFiles files)
    {
        bool isSkin = row["sides"] == "2";
        Picture? map = files.MapOf(mesh.Name);
        return new Renderer
        {
            Mesh = mesh,
            Near = files.Near,
            Whole = row["whole"] is { Length: > 0 } whole ? whole : null,
            Deformation = files.Poses?.Of(mesh),
            Map = map,
            ShowsMap = map is not null,
            Look = TissueLooks.For(row["tissue"], row["label"], files.Name),
            TwoSided = isSkin,
            Queue = isSkin ? SkinQueue : Renderer.DefaultQueue,
        };
    }
}
