namespace Veltis.Services;

/// <summary>A slideshow as the list of topics knows it.</summary>
/// <param name="name">Its title in the help: a text id, or a text.</param>
/// <param name="file">The entry id that its files are named after.</param>
public sealed record TopicIndex(string id, string name, string file, bool hidden);

/// <param name="icon">A resource below the icons' folder; "" for none.</param>
/// <param name="ignoreColor">The icon is shown in its own colours.</param>
public sealed record OnboardBullet(string subtitle, string icon, string text, bool ignoreColor, bool onlyInEnglish);

/// <param name="continue_callback">What happens when the user moves past it; "" for nothing but that.</param>
public sealed record OnboardSlide(string id, string title, string continue_callback, List<OnboardBullet> bullets);

public sealed record OnboardTopic(string id, List<OnboardSlide> slides);

/// <summary>Reads the slideshows of the first start and the help. What is missing or damaged is left out.</summary>
public static class OnboardingFiles
{
    public const string Folder = "Contentful/onboarding/", IconFolder = Folder + "icons/", PictureFolder = Folder + "pictures/";

    private const string EnglishOnlyBullet = "veltis_heart_rate_lab", UnshownBullet = "veltis_apple watch_bullet";

    private static string Language => LocalizationManager.Required.currentLanguage;

    /// <summary>In the order of the help, the one for updates last.</summary>
    public static List<TopicIndex> ReadList()
    {
        var list = Read("onboardingList")?["fields"] ?? Json.None;
        return
        [
            .. from link in list["slideshows"].Items.Append(list["appUpdateSlideshow"])
               let file = link["sys"]["id"].Text
               let fields = file == "" ? null : ReadSlideshow(file)
               where fields != null
               select new TopicIndex(fields["id"].Text, fields["helpTitle"].Text, file, fields["hiddenFromHelpMenu"].Bool),
        ];
    }

    /// <summary>Null when there is nothing to show.</summary>
    public static OnboardTopic? ReadTopic(string file) =>
        ReadSlideshow(file) is { } fields ? new(fields["id"].Text, [.. SlidesOf(fields).Select(ReadSlide)]) : null;

    private static Json? Read(string name) => Resources.Exists(Folder + name) ? Resources.LoadJson(Folder + name) : null;

    private static IEnumerable<Json> SlidesOf(Json slideshow) => FieldsOfEach(slideshow["slides"]);

    /// <summary>A link that the download could not follow has no fields.</summary>
    private static IEnumerable<Json> FieldsOfEach(Json entries) =>
        entries.Items.Select(entry => entry["fields"]).Where(each => each.Exists);

    /// <summary>English where the current language has none.</summary>
    private static Json? ReadSlideshow(string file) => ((string[])[Language, "en"]).Distinct()
        .Select(language => Read($"{file}_{language}")?["fields"]).FirstOrDefault(fields => fields != null && SlidesOf(fields).Any());

    private static OnboardSlide ReadSlide(Json slide) => new(slide["id"].Text, slide["title"].Text, slide["continueCallback"].Text,
    [
        .. from bullet in FieldsOfEach(slide["bullets"])
           where bullet["id"].Text != UnshownBullet && (bullet["id"].Text != EnglishOnlyBullet || Language == "en")
           select new OnboardBullet(
               bullet["title"].Text, bullet["icon"].Text.Replace(".png", "").Replace(".jpg", "").Replace(".svg", ""),
               bullet["description"].Text, bullet["ignoreChangingImageColor"].Bool, bullet["onlyShowInEnglish"].Bool),
    ]);
}
