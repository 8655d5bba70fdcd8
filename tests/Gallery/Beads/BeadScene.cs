/*
 * Builds the extra scene of beads, one sphere per tissue, with ids that BeadViewer uses to select
 * them.
 */
namespace Gallery.Beads;

public static class BeadScene
{
    public const string Name = "beads";
    /// <summary>
    /// Must equal the length of Tissues, because BeadViewer wraps its steps at this number.
    /// </summary>
    public const int Count = 3;

    private static readonly string[] Tissues = ["bone", "muscle", "cartilage"];

    public static string IdOf(int bead) => $"bead{bead}";

    [ExtraScene(Name)]
    private static bool Build(SceneObject root)
    {
        var beads = new SceneObject("Beads#~beads", root);
        foreach (var (index, tissue) in Tissues.Index())
        {
            // Indices 0, 1 and 2 stand at heights 1.5, 0 and -1.5.
            var bead = new SceneObject($"Bead of {tissue}#~{IdOf(index)}", beads) { LocalPosition = new(0, 1.5f * (1 - index), 0) };
            bead.Add(new Renderer { Mesh = Shapes.Sphere(0.6f), Look = TissueLooks.For(tissue) });
        }
        return true;
    }
}
