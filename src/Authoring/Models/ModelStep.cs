using System.Collections.Concurrent;

namespace Authoring.Models;

/// <summary>Ships the model whose tables lie in a folder: its tree as "Models/name_tree", its meshes as "Models/name_meshes".</summary>
public abstract class ModelStep(string folder, string name) : IBuildStep
{
    private static readonly string[] Tables = ["body", "figures", "tubes", "skin", "fibres", "muscles"];

    public string Name => name;

    public virtual IEnumerable<string> Inputs => Tables.Select(table => $"{folder}/{table}.tsv").Append($"{folder}/sculpt");

    /// <summary>The engine packs the vertices.</summary>
    public virtual string Circumstances => typeof(Mesh).Module.ModuleVersionId.ToString();

    public virtual void Run(BuildContext build)
    {
        BodyTables tables = ReadTables(build.Content(folder));
        BuildCache cache = build.Cache("shapes");
        IReadOnlyList<Shape> shapes = new Shaper(tables, cache).ShapeAll(build);
        var shading = new Shading(shapes, cache);
        var thinning = new Thinning(shapes, tables.Works, cache);
        var meshes = new ConcurrentDictionary<string, Mesh>();
        build.InParallel("Finishing", shapes, shape => meshes[shape.Part.Id] = WorldFrame.ToMesh(thinning.Of(shading.Of(shape))));
        cache.Sweep();

        build.Write($"Models/{name}_meshes.bin", MeshPack.Encode([.. shapes.Select(shape => meshes[shape.Part.Id])]));

        HashSet<string> open = [.. shapes.Where(shape => shape.IsOpen).Select(shape => shape.Part.Id)];
        string rootPlace = PlaceOfRoots(meshes.Values.Aggregate(Bounds.Empty, (box, mesh) => box.Including(mesh.Bounds)));
        var rows = tables.Parts.Select(part => string.Join('\t',
            part.Id, part.ParentId, part.ObjectName, part.Tissue, part.Label, open.Contains(part.Id) ? 2 : 1, part.ParentId == "" ? rootPlace : ""));
        build.Write($"Models/{name}_tree.tsv", string.Join('\n', rows.Prepend("id\tparent\tname\ttissue\tlabel\tsides\tplace")));
    }

    protected virtual BodyTables ReadTables(string path) => new(path);

    /// <summary>"x,y,z,scale" for the topmost objects of a model of this extent; "" leaves them where they were drawn.</summary>
    protected virtual string PlaceOfRoots(Bounds extent) => "";
}

public sealed class BodyStep() : ModelStep("body", "full_body");

public sealed class LabTableStep() : ModelStep("props/lab_table", "lab_table");
