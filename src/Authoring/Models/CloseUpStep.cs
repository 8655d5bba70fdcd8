using Authoring.Heart;

namespace Authoring.Models;

/// <summary>Ships one folder of content/models, centred and enlarged to fill the stage, with the looks of its own tissues.</summary>
public class CloseUpStep(string name, Lazy<SculptTable> bodyWorks, string contentFolder) : ModelStep($"{Folder}/{name}", name)
{
    public const string Folder = "models";

    /// <summary>In world units, along the model's longest side.</summary>
    private const float StageSize = 4;

    /// <summary>In the tables' millimetres: how far a swept face may lie from its curve.</summary>
    private const float SweptFault = 0.2f;

    public override IEnumerable<string> Inputs => base.Inputs.Append(Looks);

    public override string Circumstances =>
        base.Circumstances + SculptTable.Read(Path.Combine(contentFolder, Folder, Name, "sculpt"), bodyWorks.Value).BorrowedText;

    private string Looks => $"{Folder}/{Name}/looks.tsv";

    public static IEnumerable<string> NamesIn(string contentFolder) =>
        Path.Combine(contentFolder, Folder) is var folder && Directory.Exists(folder)
        ? Directory.GetDirectories(folder).Where(model => File.Exists(Path.Combine(model, "body.tsv")))
        .Select(model => Path.GetFileName(model)).Order(StringComparer.Ordinal)
        : [];

    protected override void ShipMore(
        BuildContext build, BodyTables tables, Shaper shaper, Shading shading, IReadOnlyList<Shape> shaded) => ShipLooks(build);

    protected void ShipLooks(BuildContext build)
    {
        foreach (string file in build.Files(Looks))
            build.Write($"Models/{Name}_looks.tsv", File.ReadAllBytes(file));
    }

    protected override BodyTables ReadTables(string path) => new(path, bodyWorks.Value);

    /// <summary>
    /// Tubes have flat sides, and fibres are laid as coarsely as the whole body needs them; what is cast has the triangles that it asks for.
    /// </summary>
    protected override Mesh MeshOf(Shape shape, BodyTables tables) =>
        tables.ById.GetValueOrDefault(shape.Part.MirrorOf, shape.Part).Id is var id && (tables.PathsOf(id) != "" || tables.Muscles.Has(id))
            ? NearMeshes.Rounded(shape, SweptFault)
            : WorldFrame.ToMesh(shape);

    protected override string PlaceOfRoots(Bounds extent)
    {
        float scale = StageSize / MathF.Max(extent.Size.X, MathF.Max(extent.Size.Y, extent.Size.Z));
        Vector3 position = -extent.Center * scale;
        return string.Join(',', position.X, position.Y, position.Z, scale);
    }
}

public sealed class CloseUpSteps : IStepFamily
{
    public IEnumerable<IBuildStep> Steps(string contentFolder)
    {
        var bodyWorks = new Lazy<SculptTable>(() => SculptTable.Read(Path.Combine(contentFolder, "body", "sculpt")));
        return CloseUpStep.NamesIn(contentFolder).Select(name =>
            name == HeartStep.Scene ? new HeartStep(bodyWorks, contentFolder) : new CloseUpStep(name, bodyWorks, contentFolder));
    }
}
