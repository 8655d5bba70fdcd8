/*
 * Shows a warning card with the app's version, an OK button and, where a support site is set up, a
 * contact link. Wake fills the card once, while Open and Close keep the Android back button's
 * stack in step with it. SpotlightData is plain data that the popup does not use.
 */
namespace Veltis.Services;

/// <summary>One item of content as a platform's own search would list it.</summary>
public sealed record SpotlightData(string name, string type, string id);

/// <summary>Says that the online service cannot be reached, for a feature that needs one.</summary>
public sealed class GamesparksWarningPopup : WarningUIScreen
{
    private const string Path = "universal_assets/prefabs/CanvasPrefabs/Shared/Backend Warning", BackEntry = "backend_warning";

    /// <summary>
    /// Reads as null once the popup is no longer alive, so callers never get a dead one.
    /// </summary>
    public static GamesparksWarningPopup? instance { get => field.Alive() ? field : null; private set; }

    public static void OpenSupport() => OutsideLinks.OpenSupportPage(OutsideLinks.RequestFormPath);

    public override void Open()
    {
        base.Open();
        // Lets the back button close the card. Close removes the entry by the same key, so the two
        // must stay paired.
        AndroidBackButtonStack.Instance.PushCallback(BackEntry, Close);
    }

    public override void Close()
    {
        AndroidBackButtonStack.Instance.Remove(BackEntry);
        base.Close();
    }

    protected override void Wake()
    {
        instance = this;
        Ask("backend_warning_title", "backend_warning_text", Close);
        Card.AddLocalizedTextElement(() => $"{LocalizationManager.Text("version")} {AssetStoreAnalytics.appVersion}");
        if (OutsideLinks.HasSupportSite) Card.AddLinkTextElement("contact", OpenSupport);
        Card.AddBottomBarButton("ok", true, Close);
    }

    [Template(Path), CanvasPart(Order = CanvasOrder.Overlays)]
    private static SceneObject Build() => Build<GamesparksWarningPopup>("Backend Warning");
}
