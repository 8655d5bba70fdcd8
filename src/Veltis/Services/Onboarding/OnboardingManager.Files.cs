namespace Veltis.Services;

// Reads the slideshows of the first start and the help. What is missing or damaged is left out.
public sealed partial class OnboardingManager
{
    public const string Folder = "Contentful/onboarding/", IconFolder = Folder + "icons/", PictureFolder = Folder + "pictures/";

    private const string EnglishOnlyBullet = "veltis_heart_rate_lab", UnshownBullet = "veltis_apple watch_bullet";

    /// <summary>In the order of the help, the one for updates last. Read on first use.</summary>
    public IReadOnlyList<TopicIndex> topicFileList => field ??= loadTopicFileList();

    /// <summary>The one that was opened last.</summary>
    public OnboardTopic? currentTopic { get; private set; }

    private static string Language => LocalizationManager.Required.currentLanguage;

    /// <summary>Null when there is nothing to show.</summary>
    public static OnboardTopic? ReadTopic(string fileName) =>
        ReadSlideshow(fileName) is { } fields ? new(fields.id, [.. fields.slides.Select(slide => SlideOf(slide.fields))]) : null;

    /// <summary>False, and nothing opens, when its file cannot be read.</summary>
    public bool loadOnboardTopic(string fileName, bool skippable)
    {
        if (ReadTopic(fileName) is not { } topic) return false;
        currentTopic = topic;
        Slides.OpenWithTopic(topic, skippable);
        return true;
    }

    private static List<TopicIndex> loadTopicFileList()
    {
        if (Resources.LoadJsonIfAny(Folder + "onboardingList") is not { Exists: true } file) return [];
        var list = new OnboardingListJSON(file).fields;
        var entryIDs = list.slideshows.Append(list.appUpdateSlideshow).Select(link => link.getLinkEntryID()).OfType<string>();
        return [.. entryIDs.Select(CreateNewTopic).OfType<TopicIndex>()];
    }

    private static TopicIndex? CreateNewTopic(string slideshowEntryID) => ReadSlideshow(slideshowEntryID) is { } fields
        ? new(fields.id, fields.helpTitle, slideshowEntryID, fields.hiddenFromHelpMenu)
        : null;

    /// <summary>English where the current language has none.</summary>
    private static OnboardingSlideshowJSONFields? ReadSlideshow(string file) => ((string[])[Language, "en"]).Distinct()
        .Select(language => new OnboardingSlideshowJSON(Resources.LoadJsonIfAny($"{Folder}{file}_{language}")).fields)
        .FirstOrDefault(fields => fields.slides.Length > 0);

    private static OnboardSlide SlideOf(OnboardingSlideJSONFields slide) => new(slide.id, slide.title, slide.continueCallback,
    [
        .. from bullet in slide.bullets.Select(entry => entry.fields)
           where bullet.id != UnshownBullet && (bullet.id != EnglishOnlyBullet || Language == "en")
           let icon = bullet.icon.Replace(".png", "").Replace(".jpg", "").Replace(".svg", "")
           select new OnboardBullet(bullet.title, icon, bullet.description, bullet.ignoreChangingImageColor, bullet.onlyShowInEnglish),
    ]);
}
