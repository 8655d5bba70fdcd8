using System.Globalization;

namespace Veltis.Library;

/// <summary>What a tile of the library stands for. It holds its entry, since the entry's place in the list changes.</summary>
/// <param name="i">That place when the tile is made.</param>
public abstract class LibraryContent(string s, string i) : AssetContainerContent(s, i)
{
    public LibraryEntry entry { get; } = FavoritesManager.Required.entryList[int.Parse(i, CultureInfo.InvariantCulture)];

    public override string Title => entry.name;

    public override TileBadge? Badge => entry.Badge;

    public override void UpdateDisplay(SceneObject tileObject)
    {
        base.UpdateDisplay(tileObject);
        myElement!.ShowPicture(entry.LoadThumbTex);
    }

    /// <summary>What the user typed is shown letter for letter; only a sample's title holds an author's marks.</summary>
    public override void UpdateText(SceneObject tileObject)
    {
        if (entry.sample) base.UpdateText(tileObject);
        else myElement!.title.Text = numberStr + Title;
    }

    public void Rename(string name)
    {
        var library = FavoritesManager.Required;
        if (!library.Rename(entry, name)) return;
        if (library.IsSortedByName) MainMenuScreen.Required.ShowLibraryAgain();
        else if (myElement.Alive()) myElement.ForceTextUpdate();
    }

    /// <param name="searchAction">What the usage statistics are told when the tile was found by the search.</param>
    protected void Open(string searchAction, Action report)
    {
        ReportSearchHit(searchAction);
        if (!entry.Open(report)) FavoritesManager.TellDamaged();
    }
}

[TileKind(FavoritesManager.FavoriteHit)]
public sealed class FavoriteContent(string s, string i) : LibraryContent(s, i)
{
    public override void OnClick() =>
        Open("Search: Favorites", () => PemrodAnalyticsWrapper.doEventHit("Favorites", "Favorites View", "via Menu"));
}

[TileKind(FavoritesManager.NotecardHit)]
public sealed class NotecardContent(string s, string i) : LibraryContent(s, i)
{
    public override void OnClick() => Open("Search: Notecards", () =>
    {
        PemrodAnalyticsWrapper.doEventHit("Notecards", "Notecard View", "via Menu");
        guiMenu.Required.IncrementRatePopup();
    });
}

[TileKind(FavoritesManager.TourHit)]
public sealed class TourContent(string s, string i) : LibraryContent(s, i)
{
    private static readonly TileBadge TourIcon = new("menu_tour", "tile_tour");

    public override TileBadge Badge => TourIcon;

    public override void OnClick() => Open("Search: Tours", () =>
    {
        PemrodAnalyticsWrapper.doEventHit("Tours", "Tour View", "via Menu");
        AssetStoreAnalytics.changeScreen("Tours View");
    });
}

[TileKind(FavoritesManager.TourCreationHit)]
public sealed class TourCreationContent(string s, string i) : LibraryContent(s, i)
{
    public override void OnClick() => MainMenuScreen.Required.UpdateTourList(entry);
}
