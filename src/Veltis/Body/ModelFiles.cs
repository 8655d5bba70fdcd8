/*
 * Gathers the meshes, tree table, motion keys and optional poses of one model, so that Models.Load
 * finds damage before it makes any object. Read is the way in: it loads the files, builds the
 * instance and passes it through Checked, which fills Keys and throws FormatException at the first
 * inconsistency. Read turns that exception into a warning and null. Pictures and the finer meshes
 * are not part of this check and are fetched on request.
 */
using System.Globalization;

namespace Veltis.Body;

/// <summary>The shipped files of one model, read and checked before any object is made of them.</summary>
internal sealed class ModelFiles
{
    public const string Folder = "Models/", TreeEnding = "_tree";

    private ModelFiles(string name, Table tree, OrderedDictionary<string, Mesh> meshes, PointCache? poses) =>
        (Name, Tree, Meshes, Poses) = (name, tree, meshes, poses);

    public string Name { get; }
    public Table Tree { get; }
    public OrderedDictionary<string, Mesh> Meshes { get; }

    /// <summary>The keys of its motion, by the id of what moves.</summary>
    public ILookup<string, MotionKey> Keys { get; private set; } = null!;

    /// <summary>Null for a model in which nothing is bent.</summary>
    public PointCache? Poses { get; }

    /// <summary>
    /// Only the body has such a shelf, made at the first request and then kept; for other models
    /// this stays null.
    /// </summary>
    public MeshShelf? Near => field ??= Name == BodyScene.Name ? new MeshShelf(PathOf("_near")) : null;

    /// <summary>Null, with a warning, when something is missing or damaged.</summary>
    public static ModelFiles? Read(string name)
    {
        var meshes = MeshShelf.TakeAll($"{Folder}{name}_meshes");
        var tree = Resources.LoadTable(Folder + name + TreeEnding, "id", "name", "parent", "tissue", "label", "sides", "place", "covers", "whole");
        string bent = $"{Folder}{name}_poses";
        PointCache? poses = Resources.Exists(bent) ? Resources.Load(bent, PointCache.Decode) : null;
        // Poses may be absent, but a pose file that exists and yet gave null could not be read, so
        // the whole model is refused.
        if (meshes is null || tree is null || poses is null && Resources.Exists(bent)) return null;
        try
        {
            return new ModelFiles(name, tree, meshes, poses).Checked();
        }
        catch (FormatException fault)
        {
            Resources.ReportFault($"The model \"{name}\" is damaged: {fault.Message}");
            return null;
        }
    }

    /// <summary>Position and scale of an object that does not stand where it was modelled.</summary>
    public static Vector4? PlaceOf(TableRow row) => row["place"] == "" ? null : new Vector4(Numbers(row, "place", 4));

    public Picture? MapOf(string id) => PathOf($"_maps/{id}") is var path && Resources.Exists(path) ? Resources.LoadPicture(path) : null;

    /// <summary>
    /// The invariant culture reads "0.5" alike on systems that write a decimal comma. A wrong count
    /// throws, which Read reports.
    /// </summary>
    private static float[] Numbers(TableRow row, string column, int count) => row.List(column, ',') is var parts && parts.Length == count
        ? Array.ConvertAll(parts, part => float.Parse(part, CultureInfo.InvariantCulture))
        : throw new FormatException($"{row.Where}: {column} needs {count} numbers.");

    private static MotionKey KeyOf(TableRow row) => new(row.Float("seconds"),
        new Vector3(Numbers(row, "move", 3)), new Vector3(Numbers(row, "turn", 3)), new Vector3(Numbers(row, "pivot", 3)),
            row.Int("pose"), row.Int("eased") == 1);

    private ModelFiles Checked()
    {
        Table motion = Resources.LoadTableIfAny(PathOf("_motion"), "id", "seconds") ?? new Table("");
        // Rows are measured before their cells are read by column below.
        foreach (Table table in (Table[])[Tree, motion])
            if (table.Rows.FirstOrDefault(row => row.Cells.Count != table.Columns.Count) is { } cut)
                throw new FormatException($"{cut.Where} is cut short.");
        // ToLookup runs KeyOf on every row at once, so a malformed number throws here, within
        // Read's try.
        Keys = motion.Rows.ToLookup(row => row["id"], KeyOf);
        // Without a pose file the limit is 0, so keys of pose 0 still pass; a track that reaches
        // pose 3 where only 2 exist is refused.
        if (Keys.FirstOrDefault(track => track.Max(key => key.Pose) > (Poses?.PosesOf(track.Key) ?? 0)) is { } bent)
            throw new FormatException($"It lacks poses of {bent.Key}.");
        // The result is dropped: a bad place has to throw now, not when Models.Load has already
        // made half the objects.
        foreach (TableRow row in Tree.Rows)
            PlaceOf(row);
        TissueLooks.Check(Name);
        // Models.Load looks up a moving object by its track's id and gives meshes only to rows of
        // the tree, so each of these ids needs a row.
        IEnumerable<string> used = Meshes.Keys.Concat(Keys.Select(track => track.Key));
        return used.Except(Tree.Rows.Select(row => row["id"])).FirstOrDefault() is { } stray
            ? throw new FormatException($"Its tree lacks {stray}.")
            : this;
    }

    private string PathOf(string ending) => Folder + Name + ending;
}
