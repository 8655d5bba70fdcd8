/*
 * Builds the posable model of one action from a table and moves it to any share of its course.
 * Load reads the table and the optional point cache, and Build makes one object per row, with a
 * motion track where the row has keys and a renderer where it has a tissue. Show then drives both
 * the tracks and the bent meshes from the same share, so bones and muscles stay in step. A
 * FormatException anywhere in the build discards the whole model.
 */
using System.Globalization;

namespace Veltis.Modes;

/// <summary>
/// The bones and muscles of one action. They wear the body's own meshes; all that ships for an action is how its bones move, and
/// the point cache of what is bent.
/// </summary>
public sealed class ActionModel : Component
{
    public const string Folder = "muscle_features/ActionAnimations/", CacheFolder = "muscle_features/PointCaches/";

    /// <summary>
    /// Only leaves that the point cache deforms, each with its number of poses. Build fills the
    /// list and Show walks it.
    /// </summary>
    private readonly List<(Renderer Leaf, int Poses)> bent = [];
    private Motion motion = null!;

    /// <summary>Null, with a warning, when it is missing or damaged. Without its point cache the muscles keep their shape.</summary>
    public static ActionModel? Load(string fileName, string pointCache, SceneObject? parent)
    {
        // A missing table ends the load before any object exists, so there is nothing to clean up.
        if (Resources.LoadTable(Folder + fileName, "id", "parent", "name", "tissue", "label", "pivot", "keys") is not { } table)
            return null;
        var model = new SceneObject(fileName, parent).Add<ActionModel>();
        try
        {
            model.Build(table, pointCache == "" ? null : Resources.Load(CacheFolder + pointCache, PointCache.Decode));
            return model;
        }
        catch (FormatException fault)
        {
            Resources.ReportFault($"The action \"{fileName}\" is damaged: {fault.Message}");
            // Rows before the faulty one have already made objects under the parent, and these go
            // with the model.
            model.Object.DestroyNow();
            return null;
        }
    }

    /// <param name="share">From 0, where the action begins, to 1.</param>
    public void Show(float share)
    {
        motion.Show(share);
        foreach (var (leaf, poses) in bent)
        {
            // Poses count from 1. With 5 poses a share of 0.6 gives way 2.4 and from 2, so pose 3
            // blends into pose 4 by 0.4. At share 1 both ends are pose 5.
            float way = share * (poses - 1);
            int from = Math.Min((int)way, poses - 1);
            leaf.Pose = new Pose(from + 1, Math.Min(from + 2, poses), way - from);
        }
    }

    internal static float[] Numbers(string text, int count) => text.Split(',') is var parts && parts.Length == count
        ? Array.ConvertAll(parts, part => float.Parse(part, CultureInfo.InvariantCulture))
        : throw new FormatException($"\"{text}\" should be {count} numbers.");

    protected override void Removed() => bent.Clear();

    private static IEnumerable<MotionKey> KeysOf(TableRow row)
    {
        (string[] keys, var pivot) = (row.List("keys"), new Vector3(Numbers(row["pivot"], 3)));
        // Keys are spread evenly from 0 to 1, so 5 keys fall on 0, 0.25, 0.5, 0.75 and 1. Math.Max
        // keeps a single key at 0 instead of dividing by zero.
        return keys.Select(key => Numbers(key, 6))
            .Select((key, i) => new MotionKey((float)i / Math.Max(1, keys.Length - 1), new(key.AsSpan(3)), new(key), pivot));
    }

    private void Build(Table table, PointCache? cache)
    {
        string body = ModelFiles.Folder + BodyScene.Name;
        MeshShelf far = new(body + "_meshes"), near = new(body + "_near");
        var objects = new Dictionary<string, SceneObject>();
        motion = Object.Add<Motion>();
        foreach (TableRow row in table.Rows)
        {
            string id = row["id"];
            // A parent must stand above its children in the table, since a parent not yet met
            // leaves the part hanging from the model's root.
            var part = objects[id] = new SceneObject(row["name"], objects.GetValueOrDefault(row["parent"], Object));
            if (row["keys"] != "") motion.AddTrack(part, KeysOf(row));
            if (row["tissue"] == "") continue;

            // Only a part with poses in the cache takes its mesh from the near shelf.
            int poses = cache?.PosesOf(id) ?? 0;
            Mesh mesh = (poses > 0 ? near : far).Take(id) ?? throw new FormatException($"The body has no {id}.");
            var leaf = part.Add(new Renderer
            {
                Mesh = mesh,
                Near = near,
                Deformation = cache?.Of(mesh),
                Look = TissueLooks.For(row["tissue"], row["label"]),
            });
            if (leaf.Deformation != null) bent.Add((leaf, poses));
        }
        Show(0);
    }
}
