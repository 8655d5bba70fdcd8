namespace Veltis.Menu;

/// <summary>
/// Holds the groups and tiles of a screen while its contents are replaced, for the new contents to take over. One more letter of a
/// query leaves most hits as they were, and their tiles then need not be made again, nor their pictures fade in again.
/// </summary>
internal sealed class SpareTiles : IDisposable
{
    private readonly Dictionary<(Type, Type, string, string, ContentfulContent?), AssetContainerContentElement> tiles = [];
    private readonly Dictionary<(Type, string), AssetContainerElement> groups = [];
    private readonly UiRect holder;

    public SpareTiles(UiRect parent, IEnumerable<AssetContainerElement> stack)
    {
        holder = parent.AddChild("Spare Tiles");
        foreach (var group in stack)
        {
            groups.TryAdd(KeyOf(group.container), group);
            group.Object.SetParent(holder.Object);
            foreach (var tile in group.contents)
            {
                tiles.TryAdd(KeyOf(group.container, tile.content!), tile);
                tile.Object.SetParent(holder.Object);
            }
        }
    }

    /// <summary>The group of that kind and heading, if there was one.</summary>
    public AssetContainerElement? Take(AssetContainer container) => groups.Remove(KeyOf(container), out var group) ? group : null;

    /// <summary>The tile that showed the same, if there was one.</summary>
    public AssetContainerContentElement? Take(AssetContainer container, AssetContainerContent content) =>
        tiles.Remove(KeyOf(container, content), out var tile) ? tile : null;

    public void Dispose() => holder.Object.DestroyNow();

    internal static (Type, string) KeyOf(AssetContainer container) => (container.GetType(), container.titleID);

    internal static (Type, Type, string, string, ContentfulContent?) KeyOf(AssetContainer container, AssetContainerContent content) =>
        (container.GetType(), content.GetType(), content.system, content.id, content.data);
}
