namespace Gallery.Body;

/// <summary>Lets a journey try a pick on every leaf of the running program's body.</summary>
public static class PickSurvey
{
    /// <summary>Shows each leaf alone, looks straight at the middle of its largest triangle and picks there.</summary>
    public static string Run()
    {
        foreach (SceneObject system in World.Find("component")!.Children) VisibilityFunctions.Required.showChildren(system);
        Renderer[] leaves = [.. Main_QX.Required.AllRenderers];
        var camera = new SceneObject("Survey Camera").Add(new Camera { NearClip = 0.01f });
        foreach (Renderer leaf in leaves) leaf.Visible = false;

        // Of a structure that stands in two systems only one copy is ever shown.
        bool IsSpare(Renderer leaf) => leaf.PickColor == null && SystemLoader.Required.DuplicateStructures.ContainsKey(UtilityFunctions.getID(leaf.Object));
        string[] missed = [.. leaves.Where(leaf => !IsSpare(leaf) && Pick(leaf, camera) != leaf.Object).Select(leaf => leaf.Object.Name)];
        return missed.Length == 0 && leaves.Length > 0 ? "all picked" : $"missed {missed.Length}: {string.Join(", ", missed.Take(20))}";
    }

    private static SceneObject? Pick(Renderer leaf, Camera camera)
    {
        Mesh mesh = leaf.Mesh!;
        Vector3[] corners = mesh.Triangles.ToArray().Select(index => mesh.Vertices[index].Position).Chunk(3).MaxBy(t => Facing(t).Length())!;
        Vector3 middle = (corners[0] + corners[1] + corners[2]) / 3;
        camera.Object.Position = middle + Vector3.Normalize(Facing(corners)) * 0.2f;
        camera.Object.LookAt(middle);

        leaf.Visible = true;
        Rgb colour = camera.Pick(new Vector2(Screen.Width, Screen.Height) / 2);
        leaf.Visible = false;
        return SelectionFunctions.Required.SecretColorToStructure.GetValueOrDefault(PickingColor.Quantise(colour));
    }

    private static Vector3 Facing(Vector3[] corners) => Vector3.Cross(corners[1] - corners[0], corners[2] - corners[0]);
}
