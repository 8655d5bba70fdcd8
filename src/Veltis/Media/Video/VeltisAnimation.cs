namespace Veltis.Media;

/// <summary>A narrated film. Its title is a text id.</summary>
public sealed class VeltisAnimation(
    string? sysId, string? id, string? title, string? category, string? associatedWords, string filename, string subtitleFilename,
    Sprite? thumbnail)
    : ContentfulContent(Type, sysId, id, title, category, associatedWords, thumbnail)
{
    public const string Type = "animation";

    public string Filename { get; set; } = filename;

    /// <summary>That of one language.</summary>
    public string SubtitleFilename { get; set; } = subtitleFilename;

    public override bool SearchAgainstValue(string searchValue) => Match(LocalizationManager.Text(Title), searchValue);
}
