/*
 * Turns the JSON of one content entry into a VeltisAnimation, with its video, subtitle and
 * thumbnail resolved by helpers of the base class. MoviePlayer gets films from this registry by id
 * when it resumes, and listens for its updates.
 */
namespace Veltis.Media;

/// <summary>The registry of the films.</summary>
[MainScenePart]
public sealed class AnimationLoader() : ContentLoader<VeltisAnimation>(VeltisAnimation.Type, searchOrder: 30)
{
    private const string ThumbnailFolder = "Contentful/animations/thumbnails/";

    public static new AnimationLoader? instance => (AnimationLoader?)ContentLoader<VeltisAnimation>.instance;

    /// <summary>
    /// Null when ParseEntry yields no entry for "animations".
    /// </summary>
    public override VeltisAnimation? ParseJSON(string json)
    {
        if (ParseEntry(json, "animations") is not { } entry) return null;
        var fields = entry["fields"];
        return new VeltisAnimation(
            entry["sys"]["id"].Text, fields["id"].Text, fields["name"].Text, fields["category"].Text, fields["associatedWords"].Text,
            FileName(entry, "video"), FileName(entry, "subtitleData"),
            FindThumbnail(entry, ThumbnailFolder, fields["name"].Text, "animation"));
    }
}
