/*
 * Reads the cross section file into typed objects, from the list through its sections down to
 * their slices. Each entry passes its "fields" object to a fields class, which reads its values
 * once, on construction. The values stay text here; CrossSection and CrossSectionSlice build the
 * working model from them, and CrossSectionManager.LoadData starts the whole chain.
 */
namespace Veltis.Modes;

/// <summary>The file of all cross sections in one language.</summary>
public sealed class CrossSectionListJSON(Json entry) : ContentfulEntryJSON(entry)
{
    public CrossSectionListJSONFields fields { get; } = new(entry["fields"]);

    /// <summary>
    /// Null text is parsed as empty text. A null result reaches LoadData, which treats it like a
    /// file without sections.
    /// </summary>
    public static CrossSectionListJSON? CreateFromJSON(string? text) => Json.Parse(text ?? "") is { } entry ? new(entry) : null;
}

public sealed class CrossSectionListJSONFields(Json json)
{
    public CrossSectionJSON[] crossSections { get; } = [.. json["crossSections"].Items.Select(entry => new CrossSectionJSON(entry))];
}

public sealed class CrossSectionJSON(Json entry) : ContentfulEntryJSON(entry)
{
    public CrossSectionJSONFields fields { get; } = new(entry["fields"]);

    public static CrossSectionJSON? CreateFromJSON(string text) => Json.Parse(text) is { } entry ? new(entry) : null;
}

public sealed class CrossSectionJSONFields(Json json)
{
    public string id { get; } = json["id"].Text;
    public string name { get; } = json["name"].Text;
    public string timeline { get; } = json["timeline"].Text;
    public string gender { get; } = json["gender"].Text;
    public string axis { get; } = json["axis"].Text;
    public string bottomFlipName { get; } = json["bottomFlipName"].Text;
    public string topFlipName { get; } = json["topFlipName"].Text;
    /// <summary>
    /// Not carried over into CrossSection, so LoadData has to read it from here for the search.
    /// </summary>
    public string associatedWords { get; } = json["associatedWords"].Text;
    /// <summary>
    /// File order matters: LoadData pairs these with the model's slices by position.
    /// </summary>
    public CrossSectionSliceJSON[] slices { get; } = [.. json["slices"].Items.Select(entry => new CrossSectionSliceJSON(entry))];
}

public sealed class CrossSectionSliceJSON(Json entry) : ContentfulEntryJSON(entry)
{
    public CrossSectionSliceJSONFields fields { get; } = new(entry["fields"]);

    public static CrossSectionSliceJSON? CreateFromJSON(string text) => Json.Parse(text) is { } entry ? new(entry) : null;
}

public sealed class CrossSectionSliceJSONFields(Json json)
{
    public string id { get; } = json["id"].Text;
    public string name { get; } = json["name"].Text;
    public string bottomTimeline { get; } = json["bottomTimeline"].Text;
    public string topTimeline { get; } = json["topTimeline"].Text;
    public string gender { get; } = json["gender"].Text;
    /// <summary>
    /// Parsed in the CrossSectionSlice constructor: "12" gives 12, while "12a" throws a
    /// FormatException that fails the load of the whole list.
    /// </summary>
    public string sliceNumber { get; } = json["sliceNumber"].Text;
    public string associatedWords { get; } = json["associatedWords"].Text;
}
