/*
 * Ties a film's record to a menu tile: a click looks the film up by the record's id and hands the
 * movie player two callbacks, one to load it, one to report it.
 */
namespace Veltis.Media;

/// <summary>The tile of a film. A change of language updates its record in place, and the menu asks for the title again.</summary>
[TileKind(VeltisAnimation.Type)]
public sealed class VeltisAnimationContent(string system = "", string id = "", ContentfulContent? data = null)
    : AssetContainerContent(system, id, data)
{
    /// <summary>
    /// Looked up anew at each access; null without a loader instance.
    /// </summary>
    public VeltisAnimation? Animation => AnimationLoader.instance?.GetContentWithID(data?.Id);

    public override string Title => data == null ? "" : LocalizationManager.Text(data.Title);

    public override TileBadge Badge => TileBadge.Animation;

    public override void OnClick()
    {
        // Without a film the click ends here, before anything is launched or reported.
        if (Animation is not { } film) return;
        Log.Message("Animation: " + film.Id);
        MoviePlayer.Launch(() =>
        {
            MoviePlayer.Required.Load(film);
            // Read after Load, so the menu notes the player's state once it has the film.
            MainMenuScreen.Required.LastAssetIsAnimation = MoviePlayer.Required.IsActive;
        }, report: () =>
        {
            AssetStoreAnalytics.changeScreen(MoviePlayer.ScreenView);
            PemrodAnalyticsWrapper.doEventHit("Media via Menu", Title);
            ReportSearchHit("Search: Animations");
            PemrodAnalyticsWrapper.doEventHit("Assets via Menu", "Animation: " + film.Id, film.Title);
        });
    }

    [LibraryPage(Order = 20)]
    private static MenuState Page() => new(VeltisAnimation.Type, "storeanimations") { Icon = TileBadge.Animation.Icon };
}
