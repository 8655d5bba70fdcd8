namespace Veltis.Menu;

/// <summary>A titled group of tiles and the arithmetic of its grid. Tiles widen, picture and all, until a row fills the width.</summary>
public class AssetContainer(List<AssetContainerContent> assets, string title)
{
    /// <summary>"" for a group without a heading.</summary>
    public string titleID = title;

    public List<AssetContainerContent> contents = assets;
    public AssetContainerElement? element;

    public float topPadding, verticalSpacing;

    /// <summary>The least size of a tile. A width of 0 makes a list of lines.</summary>
    public float contentWidth, contentHeight;

    /// <summary>A factor on the least size, for tiles that would be too small on a desktop, where a unit is half a pixel.</summary>
    protected float enlargement = 1;

    /// <summary>The page says what kind its tiles are, so they need no badges.</summary>
    public bool IsOfOneKind { get; init; }

    public float LeastTileWidth => contentWidth * enlargement;

    public virtual AssetContainerElement NewElement() => new();

    public virtual AssetContainerContentElement NewTile() => new();

    public virtual int GetMaxPerRow(float drawWidth) => contentWidth == 0 ? 1 : Math.Max(1, (int)(drawWidth / LeastTileWidth));

    public virtual Vector2 GetTileSize(float drawWidth) => SizeAt(drawWidth / GetMaxPerRow(drawWidth));

    /// <summary>From one row to the next.</summary>
    public virtual float GetIndividualHeight(float drawWidth) => GetTileSize(drawWidth).Y + verticalSpacing;

    public virtual int GetMaxToShow(bool expanded, float drawWidth) =>
        expanded ? contents.Count : Math.Min(contents.Count, CollapsedRows * GetMaxPerRow(drawWidth));

    public virtual float GetTotalHeight(bool expanded, float drawWidth)
    {
        int perRow = GetMaxPerRow(drawWidth), rows = (GetMaxToShow(expanded, drawWidth) + perRow - 1) / perRow;
        return rows == 0 ? 0 : topPadding + rows * GetIndividualHeight(drawWidth) - verticalSpacing;
    }

    public virtual bool WithinBounds(float topPos, float bottomPos, float currPos, float elementHeight) =>
        currPos + elementHeight >= topPos && currPos <= bottomPos;

    protected virtual int CollapsedRows => 1;

    /// <summary>The picture keeps its shape, and the title its height.</summary>
    protected Vector2 SizeAt(float width)
    {
        const float caption = AssetContainerContentElement.CaptionHeight - AssetContainerContentElement.Inset;
        return new(width, contentWidth == 0 ? contentHeight : caption + (contentHeight - caption) * width / contentWidth);
    }
}

public class ThumbGridAssetContainer : AssetContainer
{
    public ThumbGridAssetContainer(List<AssetContainerContent> contents, string titleID) : base(contents, titleID) =>
        (contentWidth, contentHeight) = UniversalAppMaster.IsIPad() ? (380, 340) : (200, 260);
}

/// <summary>A group of the main menu: square pictures, two rows of them until it is expanded.</summary>
public class MainThumbGridAssetContainer : ThumbGridAssetContainer
{
    public MainThumbGridAssetContainer(List<AssetContainerContent> contents, string titleID) : base(contents, titleID) =>
        (contentWidth, contentHeight, enlargement) = UniversalAppMaster.IsIPad() ? (256, 364, 1.25f) : (216, 316, 1);

    public MainThumbGridAssetContainer(List<AssetContainerContent> contents, ContentBucket bucket) : this(contents, bucket.TitleID ?? "") =>
        ContentBucket = bucket;

    public ContentBucket? ContentBucket { get; }

    protected override int CollapsedRows => 2;
}

/// <summary>The same tiles in one row that scrolls sideways.</summary>
public sealed class MainThumbRowAssetContainer(List<AssetContainerContent> assets, string title)
    : MainThumbGridAssetContainer(assets, title)
{
    /// <summary>So much of the first tile beyond the edge shows that there are more.</summary>
    private const float Glimpse = 0.3f;

    public override AssetContainerElement NewElement() => new SingleRowAssetContainerElement();

    public override Vector2 GetTileSize(float drawWidth) => SizeAt(drawWidth / (GetMaxPerRow(drawWidth) + Glimpse));

    public override int GetMaxToShow(bool expanded, float drawWidth) => contents.Count;

    public override float GetTotalHeight(bool expanded, float drawWidth) => GetTileSize(drawWidth).Y;

    public float GetTotalWidth(float drawWidth) => contents.Count * GetTileSize(drawWidth).X;
}
