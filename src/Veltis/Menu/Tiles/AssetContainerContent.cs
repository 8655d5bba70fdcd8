namespace Veltis.Menu;

/// <summary>The mark on a tile's picture that tells one kind of content from another.</summary>
public sealed record TileBadge(string Icon, string TextID)
{
    public static readonly TileBadge Lesson = new("book", "tile_tour"), Animation = new("play", "tile_animation");
    public static readonly TileBadge Slideshow = new("picture", "tile_slideshow"), Slice = new("layers", "tile_slice");
    public static readonly TileBadge Action = new("menu_action", "tile_action"), Quiz = new("menu_quiz", "tile_quiz");
}

/// <summary>
/// What one tile stands for. It is light: nothing is looked up before its tile comes near the view. A kind of content derives from it,
/// carries a <see cref="TileKindAttribute"/> and opens itself through the <see cref="ContentLauncher"/>, which also closes the menus.
/// </summary>
public class AssetContainerContent(string s = "", string i = "", ContentfulContent? d = null)
{
    public string system = s, id = i;
    public ContentfulContent? data = d;

    /// <summary>Its number in its list, as "3. ".</summary>
    public string numberStr = "";

    public AssetContainerContentElement? myElement;

    private AssetContainerContentElement? followsSex;
    private bool hasBeenLoaded, needsUpdate;

    /// <summary>May hold the authors' marks for line breaks.</summary>
    public virtual string Title => data?.Title ?? "";

    public virtual Sprite? Thumbnail => Pictured?.GetThumbnail(GenderController.instance?.getGender(), healthKitAvailable: false);

    public virtual TileBadge? Badge => null;

    /// <summary>The record whose picture it shows: a stop shows that of its tour.</summary>
    protected virtual ContentfulContent? Pictured => data;

    public virtual void OnClick() { }

    /// <summary>Fills the tile when it first comes near the view.</summary>
    public virtual void UpdateDisplay(SceneObject tileObject)
    {
        var tile = tileObject.Get<AssetContainerContentElement>()!;
        tile.button.Clicked.Clear();
        tile.button.Clicked.Add(Press);
        tile.ShowBadge(tile.ShowsBadge ? Badge : null);
        tile.ShowPicture(Thumbnail);
        UpdateText(tileObject);
        if (tile == followsSex || Pictured is null or { MaleThumbnail: null, FemaleThumbnail: null }) return;
        GenderController.Required.genderChangeEvent.Add(followsSex = tile, GenderUpdateHandler);
    }

    public void GenderUpdateHandler(string newGender) => myElement?.ForceDisplayUpdate();

    public virtual void UpdateText(SceneObject tileObject) =>
        tileObject.Get<AssetContainerContentElement>()!.title.Text = numberStr.Replace(' ', '\u00a0')
            + Title.Replace(Constants.LINE_BREAK_CODE, "\n").Replace(Constants.LINE_BREAK_WITH_HYPHEN, "-\n");

    /// <summary>Positions count downward from the top of the scrolling content.</summary>
    public virtual bool WithinBounds(float topPos, float bottomPos, float currPos, float elementHeight) =>
        currPos + elementHeight >= topPos && currPos <= bottomPos;

    public bool HasBeenLoaded() => hasBeenLoaded;

    public void DoneLoading() => hasBeenLoaded = true;

    public bool NeedsUpdate() => needsUpdate;

    public void MarkExpired() => needsUpdate = true;

    public void MarkUpToDate() => needsUpdate = false;

    /// <summary>Tells the usage statistics when the tile was found by the search.</summary>
    protected static void ReportSearchHit(string action)
    {
        if (SearchScreen.instance is { IsClosing: false } screen && screen.IsOpen()) SearchScreen.Report(action);
    }

    // A tile that slides under the pointer was not aimed at.
    private void Press()
    {
        if (!SlidingScreens.AnyMoves) OnClick();
    }
}
