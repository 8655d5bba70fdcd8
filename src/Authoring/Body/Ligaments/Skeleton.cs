namespace Authoring.Body.Ligaments;

/// <summary>Finds the bed of each ligament among the shapes of a model.</summary>
public sealed class Skeleton(IEnumerable<Shape> shapes)
{
    private const float Reach = 12;

    private readonly (Shape Shape, Lazy<RayTree> Tree)[] solids = [.. shapes
        .Where(shape => shape.Part.Tissue is "bone" or "cartilage")
        .Select(shape => (shape, new Lazy<RayTree>(() => new RayTree(shape.Surface))))];

    /// <summary>A ligament that both sexes share lies on the man's bones. The key changes whenever one of those bones does.</summary>
    public (string Key, Func<Bed> Make) BedOf(Shape ligament)
    {
        Bounds near = ligament.Extent.Grown(Reach);
        string otherSex = ligament.Part.Sex == "female" ? "male" : "female";
        var chosen = Array.FindAll(solids, solid => solid.Shape.Extent.Overlaps(near) && solid.Shape.Part.Sex != otherSex);
        return (string.Concat(chosen.Select(solid => solid.Shape.Key)), () => new Bed(Array.ConvertAll(chosen, solid => solid.Tree.Value)));
    }
}
