/*
 * Turns the JSON of muscle actions and muscle details into read-only records. A record builds its
 * fields when it is constructed, so a list creates all its actions at once. For details, EntryIDOf
 * goes from a structure id through that structure's link to a shipped file, and Of loads the file
 * and wraps it. Timelines stay plain text here and are parsed where they are run.
 */
namespace Veltis.Modes;

/// <summary>The file of all muscle actions of one language.</summary>
public sealed class MuscleActionListJSON(Json entry) : ContentfulEntryJSON(entry)
{
    public MuscleActionListJSONFields fields { get; } = new(entry["fields"]);

    /// <summary>
    /// Text that parses to null becomes Json.None, so the caller gets a record and not null.
    /// </summary>
    public static MuscleActionListJSON CreateFromJSON(string text) => new(Json.Parse(text) ?? Json.None);
}

public sealed class MuscleActionListJSONFields(Json json)
{
    public string id { get; } = json["id"].Text;
    /// <summary>
    /// Keeps the order of the file and wraps entries without checking them.
    /// </summary>
    public MuscleActionJSON[] muscleActions { get; } = [.. json["muscleActions"].Items.Select(entry => new MuscleActionJSON(entry))];
}

public sealed class MuscleActionJSON(Json entry) : ContentfulEntryJSON(entry)
{
    public MuscleActionJSONFields fields { get; } = new(entry["fields"]);

    public static MuscleActionJSON CreateFromJSON(string text) => new(Json.Parse(text) ?? Json.None);
}

public sealed class MuscleActionJSONFields(Json json) : FindableJSONFields(json)
{
    public string fbxFileName { get; } = json["fbxFileName"].Text;
    /// <summary>
    /// Unparsed script text; a bad script does not show up until something tries to run it.
    /// </summary>
    public string timeline { get; } = json["timeline"].Text;
    public string info { get; } = json["info"].Text;
    public string pointCache { get; } = json["pointCache"].Text;
    public float dropShadowScaleX { get; } = json["dropShadowScaleX"].Float;
    public float dropShadowScaleY { get; } = json["dropShadowScaleY"].Float;
    public float dropShadowPositionX { get; } = json["dropShadowPositionX"].Float;
    public float dropShadowPositionY { get; } = json["dropShadowPositionY"].Float;
    public float dropShadowPositionZ { get; } = json["dropShadowPositionZ"].Float;

    /// <summary>Shipped as an object, and stored as its text.</summary>
    public Json? customData { get; } = json["customData"] is { Kind: JsonKind.Object } data ? data
        : json["customData"].Text is { Length: > 0 } text ? Json.Parse(text)
        : null;
}

/// <summary>The four views of one muscle, and the actions that it takes part in.</summary>
public sealed class MuscleDetailsJSON(Json entry) : ContentfulEntryJSON(entry)
{
    /// <summary>
    /// Must end with the slash, because the entry id is appended to it directly, both to test for
    /// the file and to load it.
    /// </summary>
    private const string Folder = "Contentful/muscleDetailsViews/";

    public MuscleDetailsJSONFields fields { get; } = new(entry["fields"]);

    public static MuscleDetailsJSON CreateFromJSON(string text) => new(Json.Parse(text) ?? Json.None);

    /// <summary>The entry that a structure's record links to, if its file is shipped.</summary>
    public static string? EntryIDOf(string structureID) =>
        StructureManager.structureList.GetValueOrDefault(structureID)?.fields.muscleDetailsView?.getLinkEntryID() is { } entryID
        && Resources.Exists(Folder + entryID)
            ? entryID
            : null;

    /// <summary>
    /// Null when the structure is unknown, has no link, or its file is missing or cannot be loaded.
    /// Each successful call makes a new record, so use EntryIDOf where it is enough to know that
    /// details exist or to compare two structures.
    /// </summary>
    public static MuscleDetailsJSON? Of(string structureID) =>
        EntryIDOf(structureID) is { } entryID && Resources.LoadJson(Folder + entryID) is { } file ? new(file) : null;
}

public sealed class MuscleDetailsJSONFields(Json json)
{
    public string id { get; } = json["id"].Text;
    /// <summary>
    /// The four timelines are the scripts of the four subviews. ExecuteSubview refuses one that
    /// does not parse, and the muscle view then stays on its former subview.
    /// </summary>
    public string attachmentsTimeline { get; } = json["attachmentsTimeline"].Text;
    public string bloodSupplyTimeline { get; } = json["bloodSupplyTimeline"].Text;
    public string innervationTimeline { get; } = json["innervationTimeline"].Text;
    public string detailsTimeline { get; } = json["detailsTimeline"].Text;
    /// <summary>
    /// Links to entries, not action ids. GetMuscleIDToActions translates them and drops those that
    /// lead to no known action.
    /// </summary>
    public ContentfulReferenceLinkJSON[] relatedMuscleActions { get; } = ContentfulReferenceLinkJSON.ReadAll(json["relatedMuscleActions"]);
    /// <summary>
    /// Read from customData, and taken over by the manager on entering the muscle view.
    /// </summary>
    public Vector2 Stage { get; } = StageData.Read(json["customData"]);
}
