using System.Collections.Concurrent;

namespace Authoring.Body;

/// <summary>
/// Decides who shades whom: only structures that are normally shown together, that is those of one system and one sex.
/// So the skeleton is not darkened by muscles that are hidden.
/// </summary>
public sealed class Shading(IReadOnlyList<Shape> shapes, SculptTable works, BuildCache cache)
{
    /// <summary>It goes on from what the shaper has kept, which an edit of the shading leaves as it was.</summary>
    public static readonly Type[] Makers = [.. Shaper.Makers, typeof(Shading)];

    /// <summary>Coverings, filled spaces and the like: seen through, or taken away to look at what lies below.</summary>
    private static readonly string[] Shadowless = ["dura", "fat", "eye", "mucosa", "membrane", "hair", "nail"];

    private readonly ConcurrentDictionary<(string Systems, string Sex), Lazy<Layer>> layers = [];
    private readonly ConcurrentDictionary<(string Whole, string Sex), Shares> organs = [];

    /// <summary>The shape with the shadow on each of its points.</summary>
    public Shape Of(Shape shape, bool fromNear = false)
    {
        if (WholeOf(shape) is { } whole)
            return AsShare(shape, whole, fromNear);
        Layer layer = layers.GetOrAdd((shape.Part.Systems, shape.Part.Sex), key => new(() => Gather(key.Systems, key.Sex))).Value;
        Bounds near = shape.Extent.Grown(Openness.Reach + Openness.Lift);
        string neighbours = string.Concat(layer.Members.Where(other => other.Extent.Overlaps(near)).Select(other => other.Key));

        string recipe = $"{shape.Key} among {neighbours}";

        // Regions of a skin must agree along their borders, so none is adjusted by itself.
        byte[] openness = cache.Get(recipe, () => shape.IsOpen
            ? Openness.Measure(shape.Surface, layer.Tree.Value, layer.Tree.Value, evenOut: false)
            : Openness.Measure(shape.Surface, new RayTree(shape.Surface), layer.Tree.Value, evenOut: true, goesOn: shape.Part.IsOfNetwork));
        return new Shape(shape.Part, Openness.Apply(shape.Surface, openness), BuildCache.Hash(recipe), shape.IsOpen);
    }

    /// <summary>The work that a shape is a share of, if any.</summary>
    public string? WholeOf(Shape shape) => works.WholeOf(WorkOf(shape));

    private static string WorkOf(Shape shape) => shape.Part.OriginalId;

    private Shape AsShare(Shape shape, string whole, bool fromNear)
    {
        Shape[] members = [.. shapes.Where(other => other.Part.Sex == shape.Part.Sex && WholeOf(other) == whole)];
        Shares organ = organs.GetOrAdd((whole, shape.Part.Sex), _ => new Shares(works[whole], members,
            members.Where(member => member.Part.MirrorOf == "").ToDictionary(member => member.Part.Id, member => works[member.Part.Id])));
        string recipe = $"{shape.Key} as one with {string.Concat(members.Select(member => member.Key))}, from near: {fromNear}";
        return Shape.Cached(cache, shape.Part, recipe, () => organ.Shade(shape, works.StaysWhole(WorkOf(shape)), fromNear));
    }

    private Layer Gather(string systems, string sex) => new([.. shapes.Where(shape =>
        shape.Part.Systems == systems
        && (shape.Part.Sex == sex || shape.Part.Sex == BodyPart.BothSexes)
        && (shape.IsOpen || !Shadowless.Contains(shape.Part.Tissue)))]);

    private sealed record Layer(Shape[] Members)
    {
        public Lazy<RayTree> Tree { get; } = new(() => new RayTree(Surface.Join(Members.Select(member => member.Surface))));
    }
}
