namespace Authoring.Views;

/// <summary>Turns the lines in which an author says what a view shows into a view. The step that uses it needs the models' steps.</summary>
public sealed class ViewReader(BuildContext build)
{
    public const string TwinsTable = "body/twins.tsv";

    public static readonly string[] Settings = ["scene", "sex", "show", "hide", "fade", "select", "frame", "from", "zoom", "table"];

    /// <summary>As a scene, for a stop that leaves the close-up of its tour.</summary>
    private const string TheBody = "body";

    private static readonly Dictionary<string, Vector2> Sides = new()
    {
        ["front"] = new(0, 0),
        ["back"] = new(180, 0),
        ["left"] = new(90, 0),
        ["right"] = new(-90, 0),
        ["top"] = new(0, 89),
        ["bottom"] = new(0, -89),
    };

    private readonly Dictionary<string, Cast> casts = [];

    internal Cast Body => CastOf(null);

    /// <summary>The ids of the body's structures that the lines of a setting name.</summary>
    public string[] InBody(Block block, string setting) => [.. block.Lines(setting).SelectMany(line => Body.Named(line, "")).Distinct()];

    /// <param name="alone">The setting that names what is shown in place of all the rest.</param>
    public StagedView Read(Block block, string? alone = null)
    {
        string scene = block["scene"] == TheBody ? "" : block["scene"], sex = block.Choice("sex", "", "male", "female");
        Cast cast = CastOf(scene == "" ? null : block.Line("scene"));
        string[] Named(string setting) => [.. block.Lines(setting).SelectMany(line => cast.Named(line, sex))];
        HashSet<string> Leaves(IEnumerable<string> ids) => [.. ids.SelectMany(id => cast.LeavesOf(id, sex))];

        // A close-up is shown whole unless the author says otherwise. What is selected is never hidden with its group.
        string[] selected = Named("select"), framed = alone == null ? Named("frame") : [];
        string[] named = Named(alone ?? "show"), shown = named is [] && scene != "" ? [.. cast.Roots] : named;
        HashSet<string> visible = Leaves([.. shown, .. Named("fade")]);
        visible.ExceptWith(Leaves(Named("hide")));
        visible.UnionWith(Leaves(selected.Where(id => !Leaves([id]).Overlaps(visible))));
        if (visible.Count == 0)
            throw block.Fault("shows nothing");

        HashSet<string> faded = Leaves(Named("fade")), inFrame = framed.Length > 0 ? Leaves(framed) : visible;
        faded.IntersectWith(visible);
        faded.ExceptWith(Leaves(selected));
        return new StagedView(cast, visible, inFrame.Overlaps(visible) ? [.. inFrame.Where(visible.Contains)] : inFrame, sex)
        {
            Scene = scene,
            Faded = faded,
            Selected = selected,
            Subjects = selected.Length > 0 ? selected : framed.Length > 0 ? framed : shown,
            From = From(block),
            Zoom = Zoom(block),
            IsFaceUp = block.Line("table") is null ? null : block.Choice("table", "face up", "face down") == "face up",
        };
    }

    internal static Vector2 From(Block block) => block.Line("from") is { } from ? Side(from) : default;

    internal static float Zoom(Block block) => block.Line("zoom") is { } zoom ? Zoom(zoom) : 1;

    private static Vector2 Side(BlockLine line) => Sides.TryGetValue(line.Value, out Vector2 side) ? side
        : line.Items(',') is [string yaw, string pitch] && float.TryParse(yaw, out side.X) && float.TryParse(pitch, out side.Y) ? side
        : throw line.Fault($"must be {string.Join(", ", Sides.Keys)}, or yaw,pitch in degrees");

    private static float Zoom(BlockLine line) =>
        float.TryParse(line.Value, out float zoom) && zoom > 0 ? zoom : throw line.Fault("must be a number above 0");

    private Cast CastOf(BlockLine? scene)
    {
        string name = scene?.Value ?? FinishedModel.Body;
        if (scene is not null && !CloseUpStep.NamesIn(build.Content(".")).Contains(name))
            throw scene.Fault("names no folder of content/models");
        if (!casts.TryGetValue(name, out Cast? cast))
            cast = casts[name] = new Cast(new FinishedModel(build, name), Twins());
        return cast;
    }

    private ILookup<string, string> Twins() => (
        from row in build.Files(TwinsTable).SelectMany(file => Table.Read(file).Rows)
        from male in row.List("male", ' ')
        from female in row.List("female", ' ')
        from pair in new[] { (From: male, To: female), (From: female, To: male) }
        select pair).ToLookup(pair => pair.From, pair => pair.To);
}
