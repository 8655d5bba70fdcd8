/*
 * Holds a muscle action as a content record and moves it between JSON, this class and the form in
 * which it is played. MuscleActionLoader.ParseJSON reads an entry into a MuscleAction,
 * GenerateJSON writes one back under the same field names, and ConvertToActionAnimationObject
 * hands it to the player. A new field therefore has to be added to the reading, the writing and,
 * if playback needs it, the conversion.
 */
namespace Veltis.Modes;

/// <summary>A short clip of some muscles moving a joint, as the units list it.</summary>
public sealed class MuscleAction(
    string? sysId, string? id, string? title, string? category, string fbxName, string timeline, string info,
    float dropShadowScaleX, float dropShadowScaleY, float dropShadowPositionX, float dropShadowPositionY, float dropShadowPositionZ,
    string pointCache, string? associatedWords, Sprite? thumbnail)
    : ContentfulContent(Type, sysId, id, title, category, associatedWords, thumbnail)
{
    public const string Type = "muscleAction";

    public string FBXName => fbxName;
    public string Timeline => timeline;
    public string Info => info;
    public string PointCache => pointCache;
    public float DropShadowScaleX => dropShadowScaleX;
    public float DropShadowScaleY => dropShadowScaleY;
    public float DropShadowPositionX => dropShadowPositionX;
    public float DropShadowPositionY => dropShadowPositionY;
    public float DropShadowPositionZ => dropShadowPositionZ;

    public override Json GenerateJSON()
    {
        // The base supplies the entry with the common fields, and only what is special to an
        // action is added below.
        var entry = base.GenerateJSON();
        (string Key, Json Value)[] own =
        [
            ("name", Title), ("fbxFileName", FBXName), ("timeline", Timeline), ("info", Info), ("pointCache", PointCache),
            ("dropShadowScaleX", DropShadowScaleX), ("dropShadowScaleY", DropShadowScaleY), ("dropShadowPositionX", DropShadowPositionX),
            ("dropShadowPositionY", DropShadowPositionY), ("dropShadowPositionZ", DropShadowPositionZ),
        ];
        // Assigning by key replaces a value that the base may have written under the same name.
        foreach (var (key, value) in own) entry["fields"][key] = value;
        return entry;
    }

    /// <summary>
    /// The result is a new object outside the catalogue's list, so its index is a plain 0 and
    /// GetActionIndex answers with the list's length. The timeline becomes a single subview: from
    /// "{0|1|c|5|6|7}" the text after "|c|" up to the brace, "5|6|7", is its camera position.
    /// </summary>
    public ActionAnimationObject ConvertToActionAnimationObject() =>
        new(Title, Id, FBXName, "", PointCache, 0,
            DropShadowScaleX, DropShadowScaleY, DropShadowPositionX, DropShadowPositionY, DropShadowPositionZ)
        {
            subviews = [ActionSubview.Of(Timeline)],
            Stage = StageData.Read(CustomData),
        };
}

/// <summary>The registry of the muscle actions.</summary>
[MainScenePart]
public sealed class MuscleActionLoader() : ContentLoader<MuscleAction>(MuscleAction.Type, searchOrder: 50)
{
    private const string ThumbnailFolder = "Contentful/muscleActions/thumbnails/";

    /// <summary>
    /// Narrows the base's instance to this type, and is null while there is none.
    /// </summary>
    public static new MuscleActionLoader? instance => (MuscleActionLoader?)ContentLoader<MuscleAction>.instance;

    public override MuscleAction? ParseJSON(string json)
    {
        // An entry that cannot be parsed yields null, and nothing further is read from it.
        if (ParseEntry(json, "muscle action") is not { } entry) return null;
        var fields = new MuscleActionJSONFields(entry["fields"]);

        // A record that the program wrote itself names its picture in another way.
        var thumbnail = entry["fields"]["thumbnailName"].Exists
            ? GetContentWithID(fields.id)?.Thumbnail
            : FindThumbnail(entry, ThumbnailFolder, fields.name, "muscle action");
        // The arguments go by position and many share a type, so two swapped floats or strings
        // would still compile.
        return new MuscleAction(
            entry["sys"]["id"].Text, fields.id, fields.name, entry["fields"]["category"].Text, fields.fbxFileName, fields.timeline,
            fields.info, fields.dropShadowScaleX, fields.dropShadowScaleY, fields.dropShadowPositionX, fields.dropShadowPositionY,
            fields.dropShadowPositionZ, fields.pointCache, fields.associatedWords, thumbnail)
        {
            CustomData = fields.customData,
        };
    }
}
