/*
 * Sizes the tiles of the library pages and makes the headings and tiles that go with them. Each
 * container creates its own kind of element and tile, and the elements cast their tiles to that
 * kind, so the two must be changed together. The elements hold no state of their own about editing
 * or picked views: they ask the main menu, once as a tile is made and again for all tiles when
 * that state changes.
 */
namespace Veltis.Library;

/// <summary>The pictures of its tiles have the shape of the thumbnails, so that no head is cut off.</summary>
public abstract class LibraryAssetContainer : AssetContainer
{
    protected LibraryAssetContainer(List<AssetContainerContent> assets, string titleID) : base(assets, titleID)
    {
        const float inset = AssetContainerContentElement.Inset;
        var (width, height) = Thumbnails.Size;
        contentWidth = UniversalAppMaster.IsIPad() ? 380 : 216;
        // The picture's height follows from its width inside the insets: a square thumbnail makes
        // it as high as wide, one of 380 by 340 makes it 340/380 of the width. The caption's
        // height is added below.
        contentHeight = inset + (contentWidth - 2 * inset) * height / width + AssetContainerContentElement.CaptionHeight;
    }
}

public sealed class FavoriteAssetContainer(List<AssetContainerContent> assets, string title) : LibraryAssetContainer(assets, title)
{
    public override AssetContainerElement NewElement() => new FavoriteContainerElement();

    public override AssetContainerContentElement NewTile() => new LibraryContentElement();
}

/// <summary>The tiles of one library tab, under a heading with the buttons that sort and edit them.</summary>
public sealed class FavoriteContainerElement : AssetContainerElement
{
    private AnimatedButton editButton = null!, doneButton = null!;

    private static MainMenuScreen Menu => MainMenuScreen.Required;

    /// <summary>The button shows the order that holds, and changes to the other.</summary>
    public void SortButton()
    {
        var library = FavoritesManager.Required;
        Preferences.SetString(FavoritesManager.SortKey, library.IsSortedByName ? FavoritesManager.ByTime : FavoritesManager.ByName);
        Report(library.IsSortedByName ? "Sort by name" : "Sort by date");
        library.Sort();
        // The tab is already the current one, so the switch has to be forced.
        Menu.SwitchToTab(Menu.GetCurrentTab(), force: true);
    }

    /// <summary>
    /// Both the edit and the done button call this, so it toggles; only the start of editing is
    /// reported.
    /// </summary>
    public void EditButton()
    {
        Menu.SetEditingFavorites(!Menu.IsEditingFavorites());
        if (Menu.IsEditingFavorites()) Report("Edit");
    }

    public void ShowEditMode(bool on)
    {
        editButton.Object.SetActive(!on);
        doneButton.Object.SetActive(on);
        // Hands over from the button just hidden to the one that takes its place.
        Menu.Get<ScreenKeys>()!.PassOn(on ? editButton : doneButton, on ? doneButton : editButton);
        foreach (var tile in contents) TileMade(tile);
    }

    protected override void Build()
    {
        base.Build();
        // The label is chosen only while the heading is built, so a new order needs a new heading
        // to show.
        var sortButton = topArea.AddButton(FavoritesManager.Required.IsSortedByName ? "sorted_by_name" : "sorted_by_date", SortButton,
            ButtonStyle.Link, "sort");
        editButton = topArea.AddButton("edit", EditButton, ButtonStyle.Link);
        doneButton = topArea.AddButton("done", EditButton, ButtonStyle.Primary).Hidden();
        if (UniversalAppMaster.IsIPad()) return;
        foreach (var link in (AnimatedButton[])[sortButton, editButton]) link.Row(Space.XS, (Space.XS, 0), Align.Center);
        doneButton.Row(0, (Space.M, 0), Align.Center);
    }

    protected override void TileMade(AssetContainerContentElement tile) =>
        ((LibraryContentElement)tile).ToggleEditMode(Menu.IsEditingFavorites());

    private static void Report(string action)
    {
        string tab = Menu.GetCurrentTab().ToString();
        // The category keeps the tab's name and the action drops its final s: "Tours" gives "Tour:
        // Edit".
        PemrodAnalyticsWrapper.doEventHit(tab, $"{tab.TrimEnd('s')}: {action}");
    }
}

public sealed class TourCreationAssetContainer(List<AssetContainerContent> assets, string title) : LibraryAssetContainer(assets, title)
{
    public override AssetContainerElement NewElement() => new TourCreationContainerElement();

    public override AssetContainerContentElement NewTile() => new TourCreationContentElement();
}

public sealed class TourCreationContainerElement : AssetContainerElement
{
    protected override bool HidesHeading => UniversalAppMaster.IsSidewaysPhone();

    /// <summary>
    /// Goes through all tiles, since dropping one view from the tour can change the numbers of
    /// others.
    /// </summary>
    public void ShowNumbers()
    {
        foreach (var tile in contents) TileMade(tile);
    }

    /// <summary>
    /// A negative index hides the tile's frame and number; index 0 shows as 1.
    /// </summary>
    protected override void TileMade(AssetContainerContentElement tile) =>
        ((TourCreationContentElement)tile).SetTourIndex(MainMenuScreen.Required.TourIndexOf(((LibraryContent)tile.content!).entry));
}
