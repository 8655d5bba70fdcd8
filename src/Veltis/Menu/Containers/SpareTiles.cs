namespace Veltis.Menu;

/// <summary>
/// Holds the tiles of a screen while its groups are replaced, for the new groups to take over. One more letter of a query leaves most
/// hits as they were, and their tiles then need not be made again, nor their pictures fade in again.
/// </summary>
internal sealed class SpareTiles : IDisposable
{
    private readonly Dictionary<(Type, Type, string, string, ContentfulContent?), AssetContainerContentElement> tiles = [];
    private readonly UiRect holder;

    public SpareTiles(UiRect parent, IEnumerable<AssetContainerElement> groups)
    {
        holder = parent.AddChild("Spare Tiles");
        foreach (var group in groups)
        {
            foreach (var tile in group.contents)
            {
                if (tiles.TryAdd(KeyOf(group.container, tile.content!), tile)) tile.Object.SetParent(holder.Object, keepWorld: false);
            }
        }
    }

    /// <summary>The tile that showed the same, if there was one.</summary>
    public AssetContainerContentElement? Take(AssetContainer container, AssetContainerContent content) =>
        tiles.Remove(KeyOf(container, content), out var tile) ? tile : null;

    public void Dispose() => holder.Object.DestroyNow();

    private static (Type, Type, string, string, ContentfulContent?) KeyOf(AssetContainer container, AssetContainerContent content) =>
        (container.GetType(), content.GetType(), content.system, content.id, content.data);
}
