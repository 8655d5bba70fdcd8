/*
 * Reads the settings of a block into a plane through one body, with the scan, the posture and the
 * structures to be pinned. Read finds the place from the extents of the shapes named, so the plane
 * moves along when the body changes, and what it can't use it reports as a fault of the block or
 * line.
 */
namespace Authoring.Sections;

/// <summary>Where an author wants the body cut and how it is to be scanned. The place follows the shapes that the block names.</summary>
internal sealed record SectionRecipe(string Name, BodyToCut Body, SectionPlane Plane, Scan Scan, Posture Posture, string[][] Pinned)
{
    public static readonly string[] Settings = ["plane", "through", "at", "around", "field", "fat", "arms", "scan", "pins"];

    /// <summary>The settings that a stack gives to all of its slices.</summary>
    public static readonly string[] Shared = ["around", "field", "fat", "arms", "scan"];

    /// <summary>Spells out all that the author has said.</summary>
    public string Key => $"{Body.Sex} {Plane} {Scan.Name} {Posture} {string.Join(';', Pinned.Select(ids => string.Join(',', ids)))}";

    public static SectionRecipe Read(string name, Block block, BodyToCut body)
    {
        string planeName = block.Choice("plane", [.. Orientation.All.Select(each => each.Name)]);
        string scanName = block.Choice("scan", [.. Scan.All.Select(each => each.Name)]);
        Orientation orientation = Orientation.All.Single(each => each.Name == planeName);
        Scan scan = Scan.All.Single(each => each.Name == scanName);
        if (scan.IsMri != (name.Contains("sagittal") || name.Contains("axial")))
            throw block.Fault("must have \"axial\" or \"sagittal\" in its key if, and only if, it is an MRI: the viewer goes by that");

        BlockLine through = block.Line("through") ?? throw block.Fault("needs \"through:\"");
        Bounds cut = body.Extent(through);
        // A mask for the axis that the plane cuts across: Y for axial, Z for coronal, X for
        // sagittal. Abs is needed because the sagittal view looks along -X, which would turn the
        // sign of the position.
        Vector3 across = Vector3.Abs(orientation.Away);
        // If the shape reaches from 2 to 4 along that axis, "at" 0.25 gives 2.5. The other two
        // coordinates come from the centre of "around", or of "through" without it.
        Vector3 level = across * Vector3.Lerp(cut.Min, cut.Max, Number(block, "at", 0.5f));
        Vector3 middle = (Vector3.One - across) * body.Extent(block.Line("around") ?? through).Center;
        return new SectionRecipe(name, body, new SectionPlane(orientation, level + middle, Number(block, "field", 380)), scan,
            new Posture(Number(block, "fat", 0), block.Choice("arms", "down", "up") == "up"),
            [.. block.Lines("pins").SelectMany(body.Named).Where(leaves => leaves.Length > 0)]);
    }

    /// <summary>
    /// A missing line gives the default, while text that is no number, or reads as NaN or infinity,
    /// is a fault of that line.
    /// </summary>
    private static float Number(Block block, string setting, float without) => block.Line(setting) is not { } line ? without
        : float.TryParse(line.Value, out float number) && float.IsFinite(number) ? number
        : throw line.Fault("must be a number");
}
