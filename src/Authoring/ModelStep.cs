/*
 * Builds one model from its tables and writes two results, the packed meshes and a table of the
 * parts. Run shapes the parts, then shades, thins and converts each shape in parallel; shaping,
 * shading and thinning share one cache. The subclasses only choose the folder and the name.
 */
using System.Collections.Concurrent;

namespace Authoring;

/// <summary>Ships the model whose tables lie in a folder: its tree as "Models/name_tree", its meshes as "Models/name_meshes".</summary>
public abstract class ModelStep(string folder, string name) : IBuildStep
{
    private static readonly string[] Tables = ["body", "figures", "tubes", "skin", "fibres", "muscles"];

    public IEnumerable<string> Inputs => Tables.Select(table => $"{folder}/{table}.tsv").Append($"{folder}/sculpt");

    /// <summary>The engine packs the vertices.</summary>
    public string Circumstances => typeof(Mesh).Module.ModuleVersionId.ToString();

    public void Run(BuildContext build)
    {
        var tables = new BodyTables(build.Content(folder));
        BuildCache cache = build.Cache("shapes");
        IReadOnlyList<Shape> shapes = new Shaper(tables, cache).ShapeAll(build);
        var shading = new Shading(shapes, cache);
        var thinning = new Thinning(shapes, tables.Works, cache);
        var meshes = new ConcurrentDictionary<string, Mesh>();
        build.InParallel("Finishing", shapes, shape => meshes[shape.Part.Id] = WorldFrame.ToMesh(thinning.Of(shading.Of(shape))));
        // Stays after the parallel pass, since shading and thinning work with the same cache until
        // then.
        cache.Sweep();

        // The dictionary was filled in parallel, in no fixed order, so the meshes are picked in
        // the order of the shapes, which keeps the file independent of timing.
        build.Write($"Models/{name}_meshes.bin", MeshPack.Encode([.. shapes.Select(shape => meshes[shape.Part.Id])]));

        HashSet<string> open = [.. shapes.Where(shape => shape.IsOpen).Select(shape => shape.Part.Id)];
        // The last column is 2 for a part whose shape is open and 1 for the others, including a
        // part that has no shape.
        var rows = tables.Parts.Select(part => $"{part.Id}\t{part.ParentId}\t{part.ObjectName}\t{part.Tissue}\t{part.Label}\t{(open.Contains(part.Id) ? 2 : 1)}\n");
        build.Write($"Models/{name}_tree.tsv", string.Concat(rows.Prepend("id\tparent\tname\ttissue\tlabel\tsides\n")));
    }
}

public sealed class BodyStep() : ModelStep("body", "full_body");

public sealed class LabTableStep() : ModelStep("models/lab_table", "lab_table");
