namespace Veltis.Content;

/// <summary>A titled list of items, which the menu shows as one grid of thumbnails.</summary>
public sealed class ContentBucket(string sysId, string? id, string? titleID, List<PemrodAsset> assets)
{
    public Signal onContentBucketUpdated { get; } = new();

    public string SysId { get; set; } = sysId;
    public string? Id { get; set; } = id;

    /// <summary>The text id of the heading.</summary>
    public string? TitleID { get; set; } = titleID;

    public List<PemrodAsset> Assets { get; set; } = assets;

    /// <summary>Points the items at newer records of the same content ids. None is added or removed.</summary>
    public void UpdateContent(IEnumerable<ContentfulContent> updatedContent)
    {
        foreach (var content in updatedContent)
        {
            foreach (var asset in Assets.Where(asset => asset.data?.Id == content.Id)) asset.data = content;
        }
        onContentBucketUpdated.Raise();
    }
}
