/*
 * Checks how films and illustration slideshows are read from JSON, registered, searched, refreshed
 * and written back. The constructor lays out a scratch content folder, opens Resources on it and
 * adds both loaders to one host, so a test starts with empty registries and known files. Some of
 * the files and fields are missing or damaged on purpose, and the tests compare the Complaints as
 * well as the records. Parsing alone registers nothing: a test that searches calls Register first.
 */
namespace Tests.Media;

public class MediaRegistryTests : WorldTest
{
    /// <summary>
    /// The name is a key of the interface texts, not a title to be shown, and there is no category.
    /// </summary>
    private const string Film = """
        {"sys":{"id":"e1"},"fields":{"id":"beat","name":"film_beat","associatedWords":"pulse",
            "thumbnail":{"fields":{"file":{"fileName":"heart.left.png"}}},
        "video":{"fields":{"file":{"fileName":"beat.mp4"}}},"subtitleData":{"fields":{"file":{"fileName":"beat_en.json"}}}}}
        """;

    /// <summary>
    /// Carries its gaps on purpose: the thumbnail and the second picture have no file, the second
    /// slide has no caption, one label's data is a string and another's is empty.
    /// </summary>
    private const string Slideshow = """
        {"sys":{"id":"e2"},"fields":{"id":"valves","title":"Valves","thumbnail":{"fields":{"file":{"fileName":"gone.png"}}},"slides":[
        {"fields":{"id":"mitral","title":"Mitral valve","caption":"Two leaflets.",
            "illustration":{"fields":{"file":{"fileName":"heart.left.png"}}},"labels":[
            {"fields":{"id":"l1","text":"Leaflet","data":{"fields":{"anchors":{"max":{"x":0.5}},"font":{"size":30},"color":{"r":1}}}}},
            {"fields":{"id":"l2","text":"Broken","data":"none"}},
            {"fields":{"id":"l3","text":"Hidden","data":{}}}]}},
        {"fields":{"id":"aortic","title":"Aortic cusps","illustration":{"fields":{"file":{"fileName":"aorta.png"}}}}}]}}
        """;

    private readonly AnimationLoader films;
    private readonly IllustrationSlideshowLoader slideshows;

    public MediaRegistryTests()
    {
        // The size of 3 by 2 lets a test recognise this picture.
        SafeFile.Write(Path.Combine(Scratch, "Contentful/animations/thumbnails/heart.left.png"), new Picture(3, 2).EncodePng());
        // The file exists but is no PNG, so finding it works and decoding it fails.
        SafeFile.Write(Path.Combine(Scratch, "Contentful/illustrationSlideshows/images/heart.png"), "cut short");
        // Gives the key film_beat its readable text, which the search has to use.
        SafeFile.Write(Path.Combine(Scratch, "Contentful/uiText/uiText_en.txt"), """{"fields":{"uiText":[{"fields":{"id":"film_beat","text":"The heartbeat"}}]}}""");
        // Resources must point to the scratch folder before the loaders are added, and the Frames
        // call then lets them start.
        Resources.Open(Scratch);
        var host = new SceneObject("host");
        host.Add<LocalizationManager>();
        (films, slideshows) = (host.Add<AnimationLoader>(), host.Add<IllustrationSlideshowLoader>());
        Frames();
    }

    [Fact]
    public void AFilmKeepsItsFileNamesAndIsFoundByTheTextOfItsTitle()
    {
        var film = films.ParseJSON(Film)!;
        AnimationLoader.instance!.Register(film);

        // A missing category reads as the text "NULL" and not as null, and file names keep their
        // endings.
        Assert.Equal(("film_beat", "NULL", "beat.mp4", "beat_en.json"), (film.Title, film.Category, film.Filename, film.SubtitleFilename));
        Assert.Equal(("heart.left", new Vector2(3, 2)), (film.Thumbnail!.Name, film.Thumbnail.Size));
        Assert.Equal(AppSearchPriority.AssetNameSomewhere, Assert.Single(films.Search("heart")).priority);
        // The key itself isn't searched, so a part of it finds nothing, while "heart" is found
        // within "The heartbeat".
        Assert.Empty(films.Search("film_"));
        Assert.Empty(Complaints);
    }

    [Fact]
    public void ASlideshowLoadsAlsoWithoutItsPicturesOrALabel()
    {
        var slides = slideshows.ParseJSON(Slideshow)!.Slides;

        // An illustration's name ends at the first dot, so "heart.left.png" becomes "heart",
        // unlike the film's thumbnail, which stays "heart.left". A missing picture leaves null and
        // the slide is kept.
        Assert.Equal([(0, "Two leaflets.", "heart"), (1, "NULL", null)],
            slides.Select(slide => (slide.SlideIndex, slide.Caption, slide.Illustration?.Name)));
        // The label with unreadable data is dropped, while the one with empty data stays and says
        // that it has none.
        Assert.Equal([("Leaflet", true), ("Hidden", false)], slides[0].Labels.Select(label => (label.Text, label.HasData)));
        var leaflet = slides[0].Labels[0];
        // What a label leaves out is filled in: the anchor's missing y is 0, the pivot is the
        // middle, the alignment is 4 and the missing colour parts are 0.
        Assert.Equal((new Vector2(0.5f, 0), new Vector2(0.5f), 30, 4, new Color(1, 0, 0)),
            (leaflet.AnchorMax, leaflet.Pivot, leaflet.MaxFontSize, leaflet.Alignment, leaflet.Color));
        // The complaints come in the order of reading. The damaged heart.png isn't among them, as
        // nothing has asked for its pixels yet.
        Assert.Collection(Complaints,
            first => Assert.Equal("Unable to load thumbnail for \"Valves\" illustration slideshow.\nThumbnail name : gone", first),
            second => Assert.StartsWith("Unable to parse illustration label.\n", second),
            third => Assert.Equal("Unable to load slide image for \"\" illustration slideshow.\nIllustration name : aorta.png", third));
    }

    [Fact]
    public void APictureIsDecodedOnlyWhenItIsShownAndItsDamageIsReportedOnce()
    {
        var illustration = slideshows.GetAndLoadIllustrationByName("heart")!;
        Assert.Empty(Complaints);
        // The first read gives null, so the operator reads a second time. Two failed reads must
        // still leave a single complaint.
        Assert.Null(illustration.Picture ?? illustration.Picture);
        Assert.Single(Complaints);
    }

    [Fact]
    public void WhatIsNoEntryGivesNoRecord()
    {
        // "{" is broken JSON and "[]" is sound JSON without an entry; both give null and one
        // complaint.
        Assert.Null(films.ParseJSON("{"));
        Assert.Null(slideshows.ParseJSON("[]"));
        Assert.Equal(["Unable to parse JSON for animations.", "Unable to parse JSON for illustration slideshows."],
            Complaints.Select(text => text.Split('\n')[0]));
    }

    [Fact]
    public void SlidesAreRegisteredSearchedAndRefreshedOneByOne()
    {
        var first = slideshows.ParseJSON(Slideshow)!;
        slideshows.Register(first);
        // One search finds the slideshow by its title and the slide by its own.
        Assert.Equal(["valves", "mitral"], slideshows.Search("valve").Select(hit => hit.data!.Id));
        Assert.Equal(["aortic"], slideshows.Search("cusps").Select(hit => hit.data!.Id));

        var saved = new IllustrationSlideshow();
        // This slideshow is made from a written slide and never registered, as a user's saved one
        // would be, so its text can go stale.
        saved.AddSlide(new IllustrationSlideData(first.GenerateJSON()["fields"]["slides"][0]));
        var updated = new List<IllustrationSlideData>();
        slideshows.onSlideUpdated.Add(updated.Add);
        // The second version changes the first slide's caption and gives the second slide a new
        // id.
        slideshows.Register(slideshows.ParseJSON(Slideshow.Replace("Two leaflets.", "Zwei Segel.").Replace("\"aortic\"", "\"new\""))!);

        // The slide already known is updated in place and announced, so holders of the old object
        // see the new text. The slide with the new id can be found by itself, but the slideshow
        // registered first keeps its own list.
        Assert.Same(first.Slides[0], Assert.Single(updated));
        Assert.Equal(["mitral", "aortic"], slideshows.GetContentWithID("valves")!.Slides.Select(slide => slide.Id));
        Assert.NotNull(slideshows.GetSlideWithID("new"));
        // Refreshing returns the same object with its slide renewed from the registry.
        Assert.Same(saved, slideshows.GetUpdatedContent(saved));
        Assert.Equal(("Zwei Segel.", 0), (saved.Slides[0].Caption, saved.Slides[0].SlideIndex));
    }

    [Fact]
    public void ASlideshowIsReadBackFromWhatItWrites()
    {
        var written = slideshows.ParseJSON(Slideshow)!.GenerateJSON();
        // The reference to the slideshow isn't in the text that was read; writing adds it from the
        // owner's id.
        Assert.Equal("valves", written["fields"]["slides"][0]["fields"]["slideshowReferenceId"].Text);
        // Comparing the second writing with the first shows that reading loses nothing that was
        // written.
        Assert.Equal(written.ToString(), slideshows.ParseJSON(written.ToString())!.GenerateJSON().ToString());
        Assert.False(new IllustrationSlideshow().GenerateJSON()["fields"].Has("slides"));
    }
}
