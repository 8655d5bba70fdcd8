using Authoring.Body;
using Authoring.Body.Sculpting;

namespace Authoring.Sections;

/// <summary>The room within organs whose walls lie open in the model: in a section they may not close around it.</summary>
public sealed class Lumens
{
    public const string Source = "sections/lumens.tsv", Works = "body/sculpt";

    /// <summary>The tissue by which tissues.tsv knows them.</summary>
    private const string Tissue = "lumen";

    private const float CellMm = 0.8f;
    private const int Triangles = 12000;

    public Lumens(BuildContext build)
    {
        TableRow[] rows = [.. build.ReadTable(Source).Rows];
        var works = new SculptTable(rows, SculptTable.Read(build.Content(Works)));
        string[] names = [.. rows.Select(row => row["work"]).Distinct()];
        Text = string.Concat(names.Select(name => name + works.TextOf(name)));
        Meshes = new(() => Array.ConvertAll(names, name => Cast(name, works[name])));
    }

    /// <summary>All that decides them.</summary>
    public string Text { get; }

    internal Lazy<(Leaf Leaf, Mesh Mesh)[]> Meshes { get; }

    private static (Leaf, Mesh) Cast(string name, Sculpture work)
    {
        Surface surface = new Casting(work, CellMm, Magnifier.None).Cast(work.WholeExtent.Grown(2 * CellMm), Triangles);
        Mesh mesh = WorldFrame.ToMesh(name, surface);
        return (new Leaf("", name, Tissue, mesh.Bounds), mesh);
    }
}
