/*
 * Turns the texts of the help folder into linked entries: a list links slideshows, these link
 * slides, slides link bullets, and bullets link icons. Read makes the slides with their bullets
 * first and keeps them by key, because ReadSlideshow then looks up the keys that a slideshow
 * names. On the way it copies the icons into the shipped files and collects the pictures that some
 * slides need, which are ordered together before the slideshows are read.
 */
using Authoring.Views;

namespace Authoring.Help;

/// <summary>The slideshows of the first start and the help. A slide is written once, and may stand in several.</summary>
public sealed class HelpEntries : EntryStep
{
    private const string Source = "help", Icons = "icons/ui", Shipped = "Contentful/onboarding/", UpdateEnding = "_update";
    private const int PictureSide = 720;

    public override IEnumerable<string> Inputs => [Source, Icons, ViewReader.TwinsTable];

    public override bool Needs(IBuildStep other) => other is ModelStep;

    protected override IEnumerable<Entry> Read(BuildContext build)
    {
        List<Block> blocks = Block.Read(build.Files(Source, "*.txt"));
        if (blocks.Count == 0)
            return [];

        var views = new ViewReader(build);
        List<Entry> entries = [];
        List<Photo> photos = [];
        var slides = new Dictionary<string, Entry>();
        foreach ((Block block, List<Block> bullets) in Block.Grouped(blocks.Where(block => block.Kind != "slideshow"), "slide", "bullet"))
        {
            block.Expect("slide", ["callback", .. ViewReader.Settings]);
            // The array makes ReadBullet run at once, so the icons' assets are in the entries
            // before the slide. The slide's key in front keeps bullets with the same key in
            // different slides apart.
            Entry[] own = [.. bullets.Select(bullet => ReadBullet(build, $"{block.Key}_{bullet.Key}", bullet, entries))];
            Entry slide = Entries.Named("onboardingSlide", "help_" + block.Key)
                .WithEach("title", language => block.Parts(language, "title")[0])
                .With("continueCallback", block.Choice("callback", "", "end", "end_if_not_startup", "newsletter_popup"))
                .With("bullets", own.Links());
            if (!slides.TryAdd(block.Key, slide))
                throw block.Fault("stands twice");
            entries.AddRange([slide, .. own]);
            // A slide that sets nothing about a view gets no picture.
            if (ViewReader.Settings.Any(setting => block.Lines(setting).Any()))
                photos.Add(views.Read(block).Photo($"{Shipped}pictures/{slide.Id}.png") with { Width = PictureSide, Height = PictureSide });
        }
        Photo.Order(build, Name, photos);

        Entry[] shows = [.. Block.Unique(blocks.FindAll(block => block.Kind == "slideshow")).Select(block => ReadSlideshow(block, slides))];
        // An id such as "news_update" keeps a slideshow out of the ordinary ones in the list. The
        // first of that group fills the update field, which is none without one.
        var isUpdate = shows.ToLookup(show => show.Id.EndsWith(UpdateEnding, StringComparison.Ordinal));
        Entry list = Entries.Named("onboardingList", Entries.AppName + "_android_onboarding_list")
            .With("slideshows", isUpdate[false].Links())
            .With("appUpdateSlideshow", isUpdate[true].FirstOrDefault()?.Link ?? Json.None);
        return [list, .. shows, .. entries.DistinctBy(entry => entry.Id)];
    }

    private static Entry ReadSlideshow(Block block, Dictionary<string, Entry> slides)
    {
        block.Expect("slideshow", "title", "slides");
        BlockLine line = block.Line("slides") ?? throw block.Fault("needs \"slides:\"");
        // A slideshow without a title is still made and listed, but the help menu must not show
        // it.
        return Entries.Named("onboardingSlideshow", block.Key)
            .With("helpTitleLink", block["title"] == "" ? Json.None : Entries.UiText(block["title"]).Link)
            .With("hiddenFromHelpMenu", block["title"] == "")
            .With("slides", line.Items().Select(key => slides.GetValueOrDefault(key) ?? throw line.Fault($"names no slide {key}")).Links());
    }

    private static Entry ReadBullet(BuildContext build, string key, Block block, List<Entry> assets)
    {
        block.Expect("bullet", "icon");
        string icon = block["icon"] + ".svg", file = build.Content($"{Icons}/{icon}");
        if (!File.Exists(file))
            throw block.Fault($"needs \"icon:\" with the name of a drawing in content/{Icons}");
        // The list is shared by all slides, so an icon of several bullets is written and added
        // once, while each bullet still links to it.
        if (!assets.Exists(asset => asset.Id == Entries.Asset(icon).Id))
        {
            build.Write($"{Shipped}icons/{icon}", File.ReadAllBytes(file));
            assets.Add(Entries.Asset(icon));
        }
        return Entries.Named("onboardingBullet", "help_" + key)
            .WithEach("title", language => block.Parts(language, "title | text")[0])
            .WithEach("description", language => block.Parts(language, "title | text")[1])
            .With("icon", Entries.Asset(icon).Link);
    }
}
