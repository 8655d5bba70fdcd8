namespace Authoring.Body;

/// <summary>The surface of a leaf. <c>Key</c> changes whenever the surface does; an open one is a region of a skin, all others are closed.</summary>
public sealed record Shape(BodyPart Part, Surface Surface, string Key, bool IsOpen = false)
{
    public Bounds Extent { get; } = Surface.Extent();

    /// <summary><paramref name="recipe"/> must spell out all that <paramref name="build"/> reads, the mesher's own code aside.</summary>
    public static Shape Cached(BuildCache cache, BodyPart part, string recipe, Func<Surface> build, bool isOpen = false) =>
        new(part, Surface.FromBytes(cache.Get(recipe, () => (isOpen ? build() : Holes.Close(build())).ToBytes())), BuildCache.Hash(recipe), isOpen);

    public Shape MirroredAs(BodyPart image) => new(image, Surface.Mirror(image.MirrorSum), $"{Key} mirrored at {image.MirrorSum}");
}
