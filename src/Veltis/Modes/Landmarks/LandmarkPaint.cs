namespace Veltis.Modes;

/// <summary>
/// The landmarks on some structures, for as long as a view is open. Each structure wears a mesh that is cut along their borders, and
/// whose faces point at the texels of a rainbow map, one row high. What is seen is a second such map, tinted and highlighted.
/// </summary>
public sealed class LandmarkPaint
{
    public const string Rainbow = "Models/landmark_rainbow";

    /// <summary>How much of the tissue a region's colour covers: at rest, and beside a highlight.</summary>
    private const float Cover = 0.8f, CoverBesideHighlight = 0.62f;

    private readonly List<Renderer> renderers = [];
    private readonly Picture map;
    private readonly Dictionary<int, Color> tints;

    /// <summary>The region that was highlighted before the present one.</summary>
    private Color former = Color.Black;

    public LandmarkPaint(IEnumerable<SceneObject> structures, Picture map, string subview)
    {
        this.map = map;
        var meshes = new MeshShelf("Models/landmark_meshes");
        foreach (Renderer leaf in structures.SelectMany(structure => structure.SelfAndDescendants()).Select(obj => obj.Get<Renderer>())
            .OfType<Renderer>().Where(leaf => leaf.Visible))
        {
            string id = UtilityFunctions.getID(leaf.Object);
            if ((meshes.Take($"{id}@{subview}") ?? meshes.Take(id)) is not { } mesh) continue;
            (leaf.Substitute, leaf.Map, leaf.ShowsMap) = (mesh, map, true);
            renderers.Add(leaf);
        }
        tints = LandmarkTints.Of(renderers.ConvertAll(leaf => leaf.Substitute!), map);
        Show(Color.Black, progress: 1);
    }

    public IReadOnlyList<Renderer> Renderers => renderers;

    public bool IsEmpty => renderers.Count == 0;

    /// <summary>The rainbow colour of the region that is highlighted, or still fading out; black for none.</summary>
    public Color TargetSelectionColor { get; private set; } = Color.Black;

    /// <summary>Rises from black to the target, and falls back.</summary>
    public Color CurrentSelectionColor { get; private set; } = Color.Black;

    /// <summary>How far the former region had risen when the selection changed.</summary>
    public Color LastSelectionColor { get; private set; } = Color.Black;

    /// <summary>The highlight starts anew on a region, while the one before fades.</summary>
    public void Aim(Color target) =>
        (former, TargetSelectionColor, LastSelectionColor, CurrentSelectionColor) =
        (TargetSelectionColor, target, CurrentSelectionColor, Color.Black);

    public void ForgetLast() => LastSelectionColor = Color.Black;

    /// <summary>One step of the highlight; <paramref name="progress"/> runs from 0 to 1.</summary>
    public void Show(Color current, float progress)
    {
        CurrentSelectionColor = current;
        if (progress >= 1 && current == Color.Black) (TargetSelectionColor, LastSelectionColor) = (Color.Black, Color.Black);
        float rising = Share(current, TargetSelectionColor), falling = Share(LastSelectionColor, former) * (1 - progress);
        float cover = float.Lerp(Cover, CoverBesideHighlight, MathF.Min(1, rising + falling));
        var shown = new Picture(map.Width, 1);
        foreach (var (texel, tint) in tints)
        {
            float glow = map[texel, 0] == TargetSelectionColor ? rising : map[texel, 0] == former ? falling : 0;
            Color resting = tint.WithAlpha(cover);
            shown[texel, 0] = glow == 0 ? resting : Color.Lerp(resting, BodyHighlightManager.Required.selectionColor, glow);
        }
        foreach (Renderer leaf in renderers) leaf.MapColors = shown;
    }

    /// <summary>The parts of the structures whose colour on the map is one of these.</summary>
    public Sight.Placed[] Faces(Func<Color, bool> isWanted) =>
    [
        .. from leaf in renderers
           let part = leaf.Substitute!.Part(vertex => isWanted(map[(int)(vertex.Uv.X * map.Width), 0]))
           where part != null
           select Sight.Placed.Of(leaf) with { Mesh = part },
    ];

    /// <summary>Gives every structure its own look again.</summary>
    public void Remove()
    {
        foreach (Renderer leaf in renderers.Where(leaf => leaf.Alive())) leaf.Get<BodyAppearanceController>()?.ResetShader();
    }

    private static float Share(Color part, Color whole) => whole.Rgb == Vector3.Zero ? 0 : part.Rgb.Length() / whole.Rgb.Length();
}
