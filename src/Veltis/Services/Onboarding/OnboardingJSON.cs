/*
 * Turns the Contentful JSON of the onboarding into typed objects, from the list through slideshow
 * and slide to bullet. An entry class hands entry["fields"] to its fields class, which reads the
 * values during construction into get-only properties. OnboardingManager builds the list and the
 * slideshows from loaded resources, then copies slides and bullets into the objects that the
 * screen shows. The quoted keys must match the files exactly.
 */
namespace Veltis.Services;

/// <summary>The file that names every slideshow, one for all languages.</summary>
public sealed class OnboardingListJSON(Json entry) : ContentfulEntryJSON(entry)
{
    public OnboardingListJSONFields fields { get; } = new(entry["fields"]);

    public static OnboardingListJSON? CreateFromJSON(string? text) => Json.Parse(text ?? "") is { } entry ? new(entry) : null;
}

public sealed class OnboardingListJSONFields(Json json)
{
    public string id { get; } = json["id"].Text;
    /// <summary>
    /// Kept apart from slideshows because loadTopicFileList appends it after them, which puts the
    /// update's topic last.
    /// </summary>
    public ContentfulReferenceLinkJSON appUpdateSlideshow { get; } = new(json["appUpdateSlideshow"]);
    public ContentfulReferenceLinkJSON[] slideshows { get; } = ContentfulReferenceLinkJSON.ReadAll(json["slideshows"]);
}

/// <summary>The file of one slideshow in one language.</summary>
public sealed class OnboardingSlideshowJSON(Json entry) : ContentfulEntryJSON(entry)
{
    public OnboardingSlideshowJSONFields fields { get; } = new(entry["fields"]);

    public static OnboardingSlideshowJSON? CreateFromJSON(string? text) => Json.Parse(text ?? "") is { } entry ? new(entry) : null;
}

public sealed class OnboardingSlideshowJSONFields(Json json)
{
    /// <summary>
    /// activateOnboardingForTopic compares its topicID with this; the file itself is found by the
    /// link's entry ID.
    /// </summary>
    public string id { get; } = json["id"].Text;
    public string helpTitle { get; } = json["helpTitle"].Text;
    public bool hiddenFromHelpMenu { get; } = json["hiddenFromHelpMenu"].Bool;

    /// <summary>Without the links that the download could not follow, which have no fields.</summary>
    public OnboardingSlideJSON[] slides { get; } =
        [.. from slide in json["slides"].Items where slide["fields"].Exists select new OnboardingSlideJSON(slide)];
}

public sealed class OnboardingSlideJSON(Json entry) : ContentfulEntryJSON(entry)
{
    public OnboardingSlideJSONFields fields { get; } = new(entry["fields"]);

    public static OnboardingSlideJSON? CreateFromJSON(string text) => Json.Parse(text) is { } entry ? new(entry) : null;
}

public sealed class OnboardingSlideJSONFields(Json json)
{
    public string id { get; } = json["id"].Text;
    public string title { get; } = json["title"].Text;
    /// <summary>
    /// Empty means that the slide simply moves on; other values go to PerformSlideAction.
    /// </summary>
    public string continueCallback { get; } = json["continueCallback"].Text;

    /// <summary>
    /// ReadSlideshow counts only slides, so a slide may end up with no bullets at all.
    /// </summary>
    public OnboardingBulletJSON[] bullets { get; } =
        [.. from bullet in json["bullets"].Items where bullet["fields"].Exists select new OnboardingBulletJSON(bullet)];
}

public sealed class OnboardingBulletJSON(Json entry) : ContentfulEntryJSON(entry)
{
    public OnboardingBulletJSONFields fields { get; } = new(entry["fields"]);

    public static OnboardingBulletJSON? CreateFromJSON(string text) => Json.Parse(text) is { } entry ? new(entry) : null;
}

public sealed class OnboardingBulletJSONFields(Json json)
{
    public string id { get; } = json["id"].Text;
    public string title { get; } = json["title"].Text;
    public string description { get; } = json["description"].Text;
    /// <summary>
    /// May carry an extension: SlideOf turns "heart.png" into "heart" before the icon is looked up.
    /// </summary>
    public string icon { get; } = json["icon"].Text;
    public bool onlyShowInEnglish { get; } = json["onlyShowInEnglish"].Bool;
    public bool ignoreChangingImageColor { get; } = json["ignoreChangingImageColor"].Bool;
}
