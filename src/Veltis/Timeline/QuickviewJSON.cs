/*
 * Turns the parsed JSON of a view list into typed get-only properties, all read during
 * construction: the list builds one entry per item of "quickviews", and each entry reads its own
 * nested "fields".
 */
namespace Veltis.Timeline;

/// <summary>The file of one list of views in one language.</summary>
public sealed class QuickviewListJSON(Json entry) : ContentfulEntryJSON(entry)
{
    public QuickviewListJSONFields fields { get; } = new(entry["fields"]);
}

public sealed class QuickviewListJSONFields(Json json)
{
    public QuickviewJSON[] quickviews { get; } = [.. json["quickviews"].Items.Select(entry => new QuickviewJSON(entry))];
}

public sealed class QuickviewJSON(Json entry) : ContentfulEntryJSON(entry)
{
    public QuickviewJSONFields fields { get; } = new(entry["fields"]);
}

public sealed class QuickviewJSONFields(Json json) : FindableJSONFields(json)
{
    public string system { get; } = json["system"].Text;
    /// <summary>
    /// "none" becomes "", the value that stands for the body in QuickviewObject.scene; any other
    /// text is kept as it is.
    /// </summary>
    public string scene { get; } = json["scene"].Text is "none" ? "" : json["scene"].Text;
    public string gender { get; } = json["gender"].Text;
    public string timeline { get; } = json["timeline"].Text;
}
