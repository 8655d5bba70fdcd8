namespace Authoring.Body;

/// <summary>Finds what a structure lies on, among the shapes of some tissues.</summary>
public sealed class Bedding
{
    private readonly (Shape Shape, Lazy<RayTree> Tree)[] solids;

    public Bedding(IEnumerable<Shape> shapes, params string[] tissues) => solids = [.. shapes
        .Where(shape => tissues.Contains(shape.Part.Tissue))
        .Select(shape => (shape, new Lazy<RayTree>(() => new RayTree(shape.Surface))))];

    private Bedding(Bedding whole, string tissue) => solids = Array.FindAll(whole.solids, solid => solid.Shape.Part.Tissue == tissue);

    /// <summary>Those of one of its tissues.</summary>
    public Bedding Only(string tissue) => new(this, tissue);

    /// <summary>What both sexes share lies on the man's parts. The key changes whenever one within reach does.</summary>
    public (string Key, Func<Bed> Make) BedOf(Shape shape, float reach)
    {
        Bounds near = shape.Extent.Grown(reach);
        string otherSex = shape.Part.Sex == "female" ? "male" : "female";
        var chosen = Array.FindAll(solids, solid => solid.Shape.Extent.Overlaps(near) && solid.Shape.Part.Sex != otherSex && solid.Shape.Part != shape.Part);
        return (string.Concat(chosen.Select(solid => solid.Shape.Key)), () => new Bed(Array.ConvertAll(chosen, solid => solid.Tree.Value)));
    }
}
