/*
 * Carries the picture, caption and labels of one slide between stored JSON and the viewer. It is
 * built either from JSON or from values that the loader has already read, and GenerateJSON writes
 * the entry back. The slideshow is written only as an id and the picture only as a file name, so
 * the JSON constructor leaves both links null until LinkSlideshow and LinkIllustration are called.
 */
namespace Veltis.Media;

/// <summary>One picture of a slideshow, with its caption and labels.</summary>
public sealed class IllustrationSlideData : ContentfulContent
{
    public const string Type = "illustrationSlide";

    /// <summary>Reads what <see cref="GenerateJSON"/> wrote. The caller links the slideshow and the illustration.</summary>
    public IllustrationSlideData(Json illustrationSlideDataJSON) : base(illustrationSlideDataJSON)
    {
        var fields = illustrationSlideDataJSON["fields"];
        Caption = fields["caption"].TextOrNull ?? Absent;
        // A stored 0 is a real place, that of the first slide, so a missing number becomes -1
        // instead.
        SlideIndex = fields["slideIndex"].Exists ? fields["slideIndex"].Int : -1;
        Labels = [.. fields["labels"].Items.Select(label => new IllustrationSlideLabel(label))];
    }

    public IllustrationSlideData(
        string? sysId, string? id, string? title, string? category, string? associatedWords, string? caption, int slideIndex,
        ISlideshow? slideshow, Sprite? illustration)
        : base(Type, sysId, id, title, category, associatedWords, null)
    {
        Caption = string.IsNullOrEmpty(caption) ? Absent : caption;
        (SlideIndex, Slideshow, Illustration) = (slideIndex, slideshow, illustration);
    }

    public string Caption { get; set; }

    /// <summary>Its place in the slideshow that it was authored in; -1 when that is not known.</summary>
    public int SlideIndex { get; set; }

    public ISlideshow? Slideshow { get; set; }
    public Sprite? Illustration { get; set; }
    public List<IllustrationSlideLabel> Labels { get; set; } = [];

    public void AddLabel(IllustrationSlideLabel label) => Labels.Add(label);

    public void LinkSlideshow(ISlideshow? slideshow) => Slideshow = slideshow;

    public void LinkIllustration(Sprite? illustration) => Illustration = illustration;

    public override Json GenerateJSON()
    {
        var entry = base.GenerateJSON();
        var fields = entry["fields"];
        fields["caption"] = Caption;
        fields["slideIndex"] = SlideIndex;
        if (Slideshow is IllustrationSlideshow slideshow) fields["slideshowReferenceId"] = slideshow.Id;
        // Only the sprite's name is stored, so the picture must be found again by that name after
        // reading.
        if (Illustration != null)
            fields["illustration"] = Json.Object(("fields", Json.Object(("file", Json.Object(("fileName", Illustration.Name))))));
        if (Labels.Count > 0) fields["labels"] = Json.Array(Labels.Select(label => label.GenerateJSON()));
        return entry;
    }

    public override void UpdateContent(ContentfulContent? updatedContent)
    {
        if (updatedContent == null) return;
        // The labels are taken as the same list, not as a copy, so a later AddLabel on either
        // slide shows in both. Index, slideshow and picture are left alone here.
        if (updatedContent is IllustrationSlideData slide) (Caption, Labels) = (slide.Caption, slide.Labels);
        base.UpdateContent(updatedContent);
    }
}
