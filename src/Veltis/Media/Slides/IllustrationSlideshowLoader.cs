/*
 * Turns the JSON of a slideshow entry into linked objects and makes slideshows and single slides
 * findable by id. ParseJSON builds the slideshow first, then ParseSlide makes each slide with its
 * picture, place and labels, and PartsOf hands the slides to the base class. A missing picture or
 * an unusable label is reported and the rest is still loaded.
 */
namespace Veltis.Media;

/// <summary>The registry of the slideshows, and of every slide in them.</summary>
[MainScenePart]
public sealed class IllustrationSlideshowLoader()
    : PartedContentLoader<IllustrationSlideshow, IllustrationSlideData>(IllustrationSlideshow.Type, searchOrder: 20)
{
    private const string ThumbnailFolder = "Contentful/illustrationSlideshows/thumbnails/";
    private const string ImageFolder = "Contentful/illustrationSlideshows/images/";

    public static new IllustrationSlideshowLoader? instance => (IllustrationSlideshowLoader?)ContentLoader<IllustrationSlideshow>.instance;

    /// <summary>Raised with the registered slide, once it has taken the texts of a newer one.</summary>
    public Signal<IllustrationSlideData> onSlideUpdated => PartUpdated;

    public Sprite? GetAndLoadIllustrationByName(string name) => Sprite.Find(ImageFolder + name);

    public IllustrationSlideData? GetSlideWithID(string? id) => PartWithID(id);

    public override IllustrationSlideshow? ParseJSON(string json)
    {
        if (ParseEntry(json, "illustration slideshows") is not { } entry) return null;
        var fields = entry["fields"];
        var slideshow = new IllustrationSlideshow(
            entry["sys"]["id"].Text, fields["id"].Text, fields["title"].Text, fields["category"].Text, fields["associatedWords"].Text,
            FindThumbnail(entry, ThumbnailFolder, fields["title"].Text, "illustration slideshow"));
        // The slide is parsed before it is added, so Slides.Count inside ParseSlide is its
        // zero-based place: 0 for the first, 1 for the second.
        foreach (var slide in fields["slides"].Items) slideshow.AddSlide(ParseSlide(slide, slideshow, fields["name"].Text));
        return slideshow;
    }

    protected override IEnumerable<IllustrationSlideData> PartsOf(IllustrationSlideshow content) => content.Slides;

    private IllustrationSlideData ParseSlide(Json entry, IllustrationSlideshow slideshow, string slideshowName)
    {
        string file = FileName(entry, "illustration");
        // The name is cut at the first dot: "heart.png" is sought as "heart".
        var illustration = GetAndLoadIllustrationByName(file.Split('.')[0]);
        // The slide is kept without a picture, so the places of the later ones do not shift.
        if (illustration == null)
            Resources.ReportLack($"Unable to load slide image for \"{slideshowName}\" illustration slideshow.\nIllustration name : {file}");

        var fields = entry["fields"];
        var slide = new IllustrationSlideData(
            entry["sys"]["id"].Text, fields["id"].Text, fields["title"].Text, fields["category"].Text, fields["associatedWords"].Text,
            fields["caption"].Text, slideshow.Slides.Count, slideshow, illustration);
        foreach (var label in fields["labels"].Items)
        {
            // A missing layout becomes an empty object, so the label passes the test below and is
            // kept with HasData false. A layout that is an array, say, drops the label with a
            // warning.
            var data = label["fields"]["data"].Exists ? label["fields"]["data"] : Json.Object();
            if (label["fields"].Exists && data.Kind == JsonKind.Object)
                slide.AddLabel(new(label["sys"]["id"].Text, label["fields"]["id"].Text, label["fields"]["text"].Text, data));
            else
                Log.Warning($"Unable to parse illustration label.\nIt has no fields, or its layout is no JSON object.\n{slide.Id}");
        }
        return slide;
    }
}
