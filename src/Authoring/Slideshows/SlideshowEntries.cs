/*
 * Turns blocks of slideshows, slides and views into entries, and hands on one SVG drawing for each
 * slide and one for each show's tile. Read pairs every show with its slides; ReadSlideshow then
 * loads each slide's drawing, links its images to views and adds the lines from labels to their
 * targets. The ModelPicture objects carry state between these steps: Bind and Leader add spots to
 * them, so Photo may be called only after both. What depends on where structures lie remains a
 * link in the drawing, which SlidePictures resolves later.
 */
using System.Text;
using System.Xml;
using System.Xml.Linq;
using Authoring.Lessons;
using Authoring.Views;

namespace Authoring.Slideshows;

/// <summary>The slideshows: their entries, and for <see cref="SlidePictures"/> each drawing with the lines to its labels.</summary>
public sealed class SlideshowEntries() : LessonEntries(Source)
{
    public const string Source = "slideshows", Drawings = "slides", ViewScheme = "view:",
        ViewFolder = "Contentful/illustrationSlideshows/views/";

    private const string Form = "title | caption | labels?";

    private static readonly XNamespace Svg = "http://www.w3.org/2000/svg";

    protected override int Rank => 35;

    protected override IEnumerable<Entry> Read(List<Block> blocks, LessonContext lessons)
    {
        // Views are found by key alone, whatever file they stand in, so Unique faults on a
        // repeated key before ToDictionary could throw. Grouped below accepts only shows and
        // slides, hence the filter.
        var views = Block.Unique(blocks.FindAll(block => block.Kind == "view")).ToDictionary(block => block.Key);
        return Block.Grouped(blocks.Where(block => block.Kind != "view"), "slideshow", "slide")
            .SelectMany(show => ReadSlideshow(show.Head, show.Members, views, lessons));
    }

    private static IEnumerable<Entry> ReadSlideshow(Block block, List<Block> slideBlocks,
        Dictionary<string, Block> views, LessonContext lessons)
    {
        block.Expect("slideshow", ["thumbnail", .. Buckets.Settings]);
        Entry show = Titled(lessons.EntryOf(block, "illustrationSlideshow", "slides_" + block.Key), block);
        Entry[] listings = lessons.Buckets.Listings(block, show);
        string category = lessons.Buckets.CategoryOf(block);
        string[] pictured = block.Line("thumbnail")?.Items(' ') ?? [];
        // Items cuts at blanks, so the square must be written without any: "x, y, side" would give
        // too many items.
        if (pictured.Length != 2 || !slideBlocks.Exists(slide => slide.Key == pictured[0]))
            throw block.Fault("needs \"thumbnail: slide x,y,side\": the square of one of its slides that its tile shows");

        var entries = new List<Entry>();
        foreach (Block own in slideBlocks)
        {
            own.Expect("slide", "label");
            Entry slide = lessons.EntryOf(own, "illustrationSlide", $"slide_{block.Key}_{own.Key}").With("category", category);
            SlideLabel[] labels = [.. own.Lines("label").Select(SlideLabel.Read)];
            entries.AddRange(WithTexts(slide, own, labels));

            XElement drawing = DrawingOf(own, $"{Source}/{block.Key}/{own.Key}.svg", lessons);
            // An array, because PictureIn rewrites each link: a second pass would find no "view:"
            // and fault. The spots must also gather in the same objects throughout.
            ModelPicture[] pictures = [.. drawing.Descendants(Svg + "image").Select(image => PictureIn(image, own, slide, views, lessons))];
            foreach (XElement group in drawing.Descendants().Where(element => element.Attribute(ModelPicture.At) != null))
                ModelPicture.Bind(pictures, group, own);
            // Copied after Bind, so that bound groups keep their places, and before the lines are
            // added, so that the tile shows none. The square "100,200,300" becomes the view box
            // "100 200 300 300".
            if (own.Key == pictured[0])
            {
                float[] square = Numbers.Group(pictured[1], 3);
                var part = new XElement(drawing);
                part.SetAttributeValue("viewBox", string.Join(' ', square[0], square[1], square[2], square[2]));
                HandOn(lessons, $"thumbnails/{show.Id}", part);
            }
            // Lazy: Leader runs, and adds its spots, only when the text is joined below. Joining
            // it twice would add each spot twice.
            var leaders = own.Lines("label").Zip(labels, (line, label) => string.Concat(
                label.Targets.Select(target => SlideLabel.Leader(label.Place, target))
                    .Concat(label.Named.Select(name => ModelPicture.Leader(pictures, label.Place, line with { Value = name })))));
            // Added last, so that the lines lie over the rest. The namespace makes them SVG
            // elements.
            drawing.Add(XElement.Parse($"<g xmlns=\"{Svg}\">{string.Concat(leaders)}</g>"));
            lessons.Photos.AddRange(pictures.Select(picture => picture.Photo()));
            HandOn(lessons, $"images/{slide.Id}", drawing);
        }

        Entry thumbnail = Entries.Asset(show.Id + ".jpg");
        show.With("name", show.Id).With("category", category).With("thumbnail", thumbnail.Link)
            .With("slides", entries.Where(entry => entry.ContentType == "illustrationSlide").Links());
        return [show, thumbnail, .. entries, .. listings];
    }

    /// <summary>
    /// SlidePictures takes the size from the name's folder, a full page for "images" and a
    /// thumbnail otherwise, and names the JPEG after the rest, which must therefore match the
    /// asset's name.
    /// </summary>
    private static void HandOn(LessonContext lessons, string name, XElement drawing) =>
        lessons.Build.HandOn($"{Drawings}/{name}.svg", Encoding.UTF8.GetBytes(drawing.ToString(SaveOptions.DisableFormatting)));

    private static IEnumerable<Entry> WithTexts(Entry slide, Block block, SlideLabel[] labels)
    {
        // Words belong to label lines by position, so their counts must agree in each language. A
        // text without the labels part gives no words, which fits only a slide without labels.
        string[] WordsIn(Language language) =>
            block.Parts(language, Form)[2].Split(';', StringSplitOptions.TrimEntries | StringSplitOptions.RemoveEmptyEntries) is var words
            && words.Length == labels.Length ? words : throw block.Text(language).Fault($"has {words.Length} labels, not {labels.Length}");

        var texts = Language.All.ToDictionary(language => language, WordsIn);
        Entry illustration = Entries.Asset(slide.Id + ".jpg");
        Entry[] labelEntries = [.. labels.Select((label, index) => Entries.Named("illustrationLabel", $"{slide.Id}_label_{index + 1}")
            .WithEach("text", language => texts[language][index]).With("data", label.Layout()))];
        slide.WithEach("title", language => block.Parts(language, Form)[0]).WithEach("caption", language => block.Parts(language, Form)[1])
            .With("illustration", illustration.Link).With("labels", labelEntries.Links());
        return [slide, illustration, .. labelEntries];
    }

    /// <summary>The drawing with the parts that all share.</summary>
    private static XElement DrawingOf(Block slide, string file, LessonContext lessons)
    {
        XElement drawing = Load(slide, lessons.Build.Content(file));
        // Must come before Shade, which finds only the filters that are already in the drawing.
        drawing.AddFirst(Load(slide, lessons.Build.Content($"{Source}/parts.svg")).Elements());
        Shade(drawing);
        return drawing;
    }

    private static ModelPicture PictureIn(XElement image, Block block, Entry slide, Dictionary<string, Block> views, LessonContext lessons)
    {
        string link = (string?)image.Attribute("href") ?? "";
        if (!link.StartsWith(ViewScheme, StringComparison.Ordinal) || !views.TryGetValue(link[ViewScheme.Length..], out Block? view))
            throw block.Fault($"shows \"{link}\", which is not \"{ViewScheme}\" and the key of a view");
        view.Expect("view", ViewReader.Settings);
        // Must precede the constructor, which reads its path from this attribute. For the view
        // "skull" the file's name ends in "_skull.png".
        image.SetAttributeValue("href", $"{ViewFolder}{slide.Id}_{view.Key}.png");
        return new(image, lessons.Views.Read(view));
    }

    /// <summary>
    /// A class that is named after a filter applies it. Every shape gets a copy of its own, because the SVG library draws two shapes
    /// of the same bounds alike if they share one.
    /// </summary>
    private static void Shade(XElement drawing)
    {
        var filters = drawing.Descendants(Svg + "filter").ToDictionary(filter => (string?)filter.Attribute("id") ?? "");
        // The list is taken first, so that the walk does not meet the copies it adds. The index
        // keeps their ids apart: shape 7 of class "soft" gets "soft-7".
        foreach ((int index, XElement shape) in drawing.Descendants().ToList().Index())
        {
            if (((string?)shape.Attribute("class"))?.Split(' ').FirstOrDefault(filters.ContainsKey) is not { } name) continue;
            var copy = new XElement(filters[name]);
            copy.SetAttributeValue("id", $"{name}-{index}");
            filters[name].AddAfterSelf(copy);
            shape.SetAttributeValue("filter", $"url(#{name}-{index})");
        }
    }

    private static XElement Load(Block slide, string file)
    {
        try
        {
            return XElement.Load(file);
        }
        catch (Exception fault) when (fault is XmlException or IOException)
        {
            // Fault adds a period of its own.
            throw slide.Fault($"needs the drawing {file}: {fault.Message.TrimEnd('.')}");
        }
    }
}
