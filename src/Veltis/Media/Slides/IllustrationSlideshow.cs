/*
 * Groups slides in showing order under one entry and writes them nested in its JSON. AddSlide only
 * appends: the slide's own index and its link back to the slideshow must be set by whoever creates
 * it.
 */
namespace Veltis.Media;

/// <summary>What a slide belongs to.</summary>
public interface ISlideshow
{
    List<IllustrationSlideData> Slides { get; }

    void AddSlide(IllustrationSlideData slide);
}

/// <summary>A series of labelled pictures with captions.</summary>
public sealed class IllustrationSlideshow(
    string? sysId, string? id, string? title, string? category, string? associatedWords, Sprite? thumbnail,
    List<IllustrationSlideData>? slides = null)
    : ContentfulContent(Type, sysId, id, title, category, associatedWords, thumbnail), ISlideshow
{
    public const string Type = "illustrationSlideshow";

    public IllustrationSlideshow() : this(null, null, null, null, null, null) { }

    public List<IllustrationSlideData> Slides { get; set; } = slides ?? [];

    public void AddSlide(IllustrationSlideData slide) => Slides.Add(slide);

    public override Json GenerateJSON()
    {
        var entry = base.GenerateJSON();
        // Each slide writes only the id of its slideshow, so the nesting ends here.
        if (Slides.Count > 0) entry["fields"]["slides"] = Json.Array(Slides.Select(slide => slide.GenerateJSON()));
        return entry;
    }
}
