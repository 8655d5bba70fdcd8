/*
 * Turns the JSON of the promoted programs into typed, read-only objects. LoadDefault picks the
 * file by language and wraps it in a PromotedAppListJSON, whose fields hold one PromotedAppJSON
 * for each program, each with its own fields. All values are read during construction, so a later
 * change of language needs a new call of LoadDefault.
 */
namespace Veltis.Services;

/// <summary>The file of the promoted programs in one language.</summary>
public sealed class PromotedAppListJSON(Json entry) : ContentfulEntryJSON(entry)
{
    public const string Folder = "Contentful/promotedApps/";

    public PromotedAppListJSONFields fields { get; } = new(entry["fields"]);

    public static PromotedAppListJSON? CreateFromJSON(string? jsonString) => Json.Parse(jsonString ?? "") is { } entry ? new(entry) : null;

    /// <summary>That of the current language; null when none ships.</summary>
    public static PromotedAppListJSON? LoadDefault()
    {
        // If getLanguage gives "de", the path is "Contentful/promotedApps/promotedApps_de".
        string path = $"{Folder}promotedApps_{LocalizationManager.Required.getLanguage()}";
        // A missing file and one that does not count as existing both give null, so callers must
        // check.
        return Resources.LoadJsonIfAny(path) is { Exists: true } file ? new(file) : null;
    }
}

public sealed class PromotedAppListJSONFields(Json json)
{
    public string id { get; } = json["id"].Text;

    /// <summary>
    /// Entries without fields are skipped, so the array can be shorter than the list in the file.
    /// </summary>
    public PromotedAppJSON[] promotedApps { get; } =
        [.. from app in json["promotedApps"].Items where app["fields"].Exists select new PromotedAppJSON(app)];
}

public sealed class PromotedAppJSON(Json entry) : ContentfulEntryJSON(entry)
{
    public PromotedAppJSONFields fields { get; } = new(entry["fields"]);

    public static PromotedAppJSON? CreateFromJSON(string jsonString) => Json.Parse(jsonString) is { } entry ? new(entry) : null;
}

/// <summary>In its links "{0}" stands for the campaign.</summary>
public sealed class PromotedAppJSONFields(Json json)
{
    public string id { get; } = json["id"].Text;
    public string name { get; } = json["name"].Text;
    public string description { get; } = json["description"].Text;
    public string buttonLinkAndroid { get; } = json["buttonLinkAndroid"].Text;
    public string appStoreLinkAndroid { get; } = json["appStoreLinkAndroid"].Text;
    public string image { get; } = json["image"].Text;
}
