/*
 * Opens slideshows from menu tiles and from the slides a user has saved. A tile finds its
 * slideshow through Whole, whether its data is a slideshow or a single slide, and hands it to the
 * viewer. A saved slide is kept as JSON, from which CreateIllustrationSlide rebuilds it and links
 * it to what the registry finds; Open then wraps it in a slideshow of one.
 */
namespace Veltis.Media;

/// <summary>The tile of a slideshow or, among the hits of a search, of one of its slides.</summary>
[TileKind(IllustrationSlideshow.Type), TileKind(IllustrationSlideData.Type)]
public sealed class IllustrationContent(string s, string i, ContentfulContent? d) : AssetContainerContent(s, i, d)
{
    public override Sprite? Thumbnail => Whole?.Thumbnail;

    public override TileBadge Badge => TileBadge.Slideshow;

    /// <summary>
    /// Null when the data is of neither kind, or is a slide with no such slideshow linked; then
    /// there is no thumbnail and a click only logs an error.
    /// </summary>
    private IllustrationSlideshow? Whole =>
        data as IllustrationSlideshow ?? (data as IllustrationSlideData)?.Slideshow as IllustrationSlideshow;

    public override void OnClick()
    {
        if (Whole is not { } slideshow)
        {
            Log.Error($"Loading the wrong type ({data?.GetType().Name}) of data as IllustrationContent.");
            return;
        }
        // A slide opens its whole slideshow at its own place; a slideshow opens at slide 0.
        Slideshow.Required.Open(slideshow, (data as IllustrationSlideData)?.SlideIndex ?? 0,
            () => PemrodAnalyticsWrapper.doEventHit("Assets via Menu", "Slideshow: " + data!.Id, data.Title));
    }

    [LibraryPage(Order = 30)]
    private static MenuState Page() => new(IllustrationSlideshow.Type, "slideshows") { Icon = TileBadge.Slideshow.Icon };
}

/// <summary>One slide that the user saved. It opens as a slideshow of its own.</summary>
[LibraryKind(".slide")]
public sealed class SlideLibraryEntry : LibraryEntry
{
    public string slideJSON = "";

    public SlideLibraryEntry() { }

    public SlideLibraryEntry(string name, IllustrationSlideData slide) : base(name) => slideJSON = slide.GenerateJSON().ToString();

    public override TileBadge Badge => TileBadge.Slideshow;

    /// <summary>With today's texts if it still ships. Null when the file holds no slide.</summary>
    public IllustrationSlideData? CreateIllustrationSlide()
    {
        if (Json.Parse(slideJSON) is not { } entry || !entry["fields"]["id"].Exists) return null;
        // The registry has to exist by now, since the lookups below go through it.
        var (registry, slide) = (IllustrationSlideshowLoader.instance!, new IllustrationSlideData(entry));
        slide.UpdateContent(registry.GetSlideWithID(slide.Id));
        slide.LinkIllustration(registry.GetAndLoadIllustrationByName(entry["fields"]["illustration"]["fields"]["file"]["fileName"].Text));
        slide.LinkSlideshow(registry.GetContentWithID(entry["fields"]["slideshowReferenceId"].Text));
        return slide;
    }

    /// <summary>
    /// False, without opening the viewer, when the slide cannot be rebuilt.
    /// </summary>
    public override bool Open(Action? report = null) =>
        CreateIllustrationSlide() is { } slide && Slideshow.Required.Open(new() { Slides = [slide] }, report: report);
}
