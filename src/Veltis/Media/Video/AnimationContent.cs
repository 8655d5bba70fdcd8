/*
 * Makes a menu tile for one film of the catalogue and plays the film on a click. The tile holds
 * its pack and place as text, and looks the film up in AnimationsLoader whenever its title is read
 * or it is clicked, so it follows a reload of the catalogue. A click goes through the extension
 * DoAnimationStuff to MoviePlayer.Launch.
 */
using System.Globalization;

namespace Veltis.Media;

/// <summary>The tile of a film of the catalogue, for a menu that lists packs. Its system is the pack, its id the place in it.</summary>
public sealed class AnimationContent(string system = "", string id = "") : AssetContainerContent(system, id)
{
    private const string NativePlayerKey = "_launchMovie";

    public override string Title => FindAnimationsObject()?.fullName ?? "";

    public override Sprite? Thumbnail => Sprite.Find($"universal_assets/thumbs/animation/media_{Number(system) + 1}_{Number(id) + 1}");

    public override TileBadge Badge => TileBadge.Animation;

    public AnimationsObject? FindAnimationsObject() =>
        AnimationsLoader.Required.animationsList.Find(item => item.pack == Number(system) && item.index == Number(id));

    public override void OnClick()
    {
        if (FindAnimationsObject() is not { } film) return;
        Log.Message("Animation: " + film.name);
        AssetStoreAnalytics.changeScreen(MoviePlayer.ScreenView);
        PemrodAnalyticsWrapper.doEventHit("Media via Menu", $"Pack: {film.pack + 1}, ID: {film.index + 1}", film.name);
        ReportSearchHit("Search: Animations");
        if (Preferences.GetInt(NativePlayerKey) != 1) guiMenu.Required.DoAnimationStuff(film);
    }

    /// <summary>
    /// Text that is no number becomes -1, which matches no film since packs and places count from
    /// 0; Title is then empty.
    /// </summary>
    private static int Number(string text) => int.TryParse(text, CultureInfo.InvariantCulture, out int number) ? number : -1;
}

public static class AnimationLauncher
{
    public static void DoAnimationStuff(this guiMenu _, AnimationsObject displayObj) =>
        MoviePlayer.Launch(() => MoviePlayer.Required.Load(displayObj));
}
