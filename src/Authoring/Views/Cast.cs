using System.IO.Enumeration;

namespace Authoring.Views;

/// <summary>The structures of one model, as an author calls them.</summary>
internal sealed class Cast
{
    private readonly FinishedModel model;
    private readonly ILookup<string, string> twins;
    private readonly ILookup<string, TableRow> children;
    private readonly Dictionary<string, TableRow> byId;
    private readonly Dictionary<string, string> sexes = [];

    public Cast(FinishedModel model, ILookup<string, string> twins)
    {
        (this.model, this.twins) = (model, twins);
        byId = model.Tree.Rows.ToDictionary(row => row["id"]);
        children = model.Tree.Rows.ToLookup(row => row["parent"]);
        foreach (TableRow row in model.Tree.Rows)
            sexes[row["id"]] = row["name"].Contains("#female") ? "female" : row["name"].Contains("#male")
                ? "male"
                : sexes.GetValueOrDefault(row["parent"], "");
        if (children[""].First().List("place", ',') is [_, _, _, _] place)
            Place = new Vector4(Array.ConvertAll(place, Numbers.Single));
    }

    /// <summary>Position and scale of the model's root.</summary>
    public Vector4 Place { get; } = Vector4.UnitW;

    public IEnumerable<string> Roots => children[""].Select(row => row["id"]);

    /// <summary>
    /// The ids that a line names, in its order. A label without a side means both; in a view for either sex a structure
    /// brings its twin.
    /// </summary>
    public string[] Named(BlockLine line, string sex) => [.. line.Items().SelectMany(item =>
    {
        string[] ids = [.. Called(item, sex)];
        return ids.Length > 0 ? ids : throw line.Fault($"names \"{item}\", and nothing{(sex == "" ? "" : " " + sex)} is called so{Nearest(item, sex)}");
    }).Distinct()];

    /// <summary>None, if nothing is called so.</summary>
    public IEnumerable<string> Called(string item, string sex)
    {
        string[] ids = [.. byId.Values.Where(row => Matches(row, item)).Select(row => row["id"])];
        return ids.Concat(ids.SelectMany(id => twins[id])).Where(id => IsOf(id, sex));
    }

    /// <summary>"" for a structure of both sexes.</summary>
    public string SexOf(string id) => sexes[id];

    /// <summary>"L" or "R"; "" for a structure whose label names no side.</summary>
    public string SideOf(string id) => byId[id]["label"] is [.., ',', ' ', 'L' or 'R'] label ? label[^1..] : "";

    public IEnumerable<string> LeavesOf(string id, string sex) => !IsOf(id, sex) ? []
        : children.Contains(id) ? children[id].SelectMany(child => LeavesOf(child["id"], sex))
        : [id];

    /// <summary>The fewest groups and leaves that hold just these leaves, in the order of the tree.</summary>
    public IEnumerable<string> Cover(HashSet<string> leaves, string sex) => Roots.SelectMany(root => Cover(root, leaves, sex));

    /// <summary>
    /// What the program would show besides these, since it brings the twin of all that a view for either sex names. What has
    /// a twin itself is no such thing: hidden, it would take that along.
    /// </summary>
    public IEnumerable<string> BroughtBesides(HashSet<string> leaves, string sex) => sex != "" ? [] : Cover(leaves, sex)
        .SelectMany(id => twins[id]).SelectMany(id => LeavesOf(id, sex)).Distinct().Where(id => !leaves.Contains(id) && !twins.Contains(id));

    /// <summary>The meshes as they stand in one sex, or in both builds for a view that serves either.</summary>
    public IEnumerable<Mesh> MeshesOf(IReadOnlyCollection<string> leaves, string sex) =>
        leaves.Where(leaf => sex != "female" && IsOf(leaf, "male")).SelectMany(model.MeshesOf)
            .Concat(leaves.Where(leaf => sex != "male" && IsOf(leaf, "female")).SelectMany(model.MeshesOf).Select(model.Woman.Value.Of))
            .Distinct();

    /// <summary>Changes whenever one of these leaves may look different.</summary>
    public string MarkOf(IEnumerable<string> leaves) => model.MarkOf(leaves);

    private IEnumerable<string> Cover(string id, HashSet<string> leaves, string sex) =>
        !LeavesOf(id, sex).Any(leaves.Contains) ? []
        : LeavesOf(id, sex).All(leaves.Contains) && byId[id]["name"].Contains('#') ? [id]
        : children[id].SelectMany(child => Cover(child["id"], leaves, sex));

    private bool IsOf(string id, string sex) => sex == "" || sexes[id] == "" || sexes[id] == sex;

    private string Nearest(string item, string sex)
    {
        string[] labels = [.. byId.Values.Where(row => IsOf(row["id"], sex)).Select(row => row["label"].TrimStart('^')).Distinct()];
        return Spelling.Nearest(item, labels) is [_, ..] near ? $". The nearest are: {string.Join("; ", near)}" : "";
    }

    private static bool Matches(TableRow row, string item)
    {
        string label = row["label"].TrimStart('^');
        string sideless = label.EndsWith(", L", StringComparison.Ordinal) || label.EndsWith(", R", StringComparison.Ordinal)
            ? label[..^3]
            : label;
        return row["id"] == item || FileSystemName.MatchesSimpleExpression(item, label)
            || FileSystemName.MatchesSimpleExpression(item, sideless);
    }
}
