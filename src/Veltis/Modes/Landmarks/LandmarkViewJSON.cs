/*
 * Turns the JSON of landmark views into typed objects, in parallel sets for bony, generic and
 * dental views. An entry wraps its `fields`; a view's fields hold `nodes`, and each node's fields
 * describe one landmark. The JSON is read while the objects are constructed, but the table rows
 * are made only when `Rows` is first read, by calling `ToRow` on each landmark. The shared view
 * code works through the abstract bases and needs no knowledge of the kind.
 */
namespace Veltis.Modes;

/// <summary>What the landmarks of all three kinds of view hold. A text that is absent reads as "".</summary>
public abstract class LandmarkJSONFields(Json json)
{
    public string id { get; } = json["id"].Text;
    public string name { get; } = json["name"].Text;
    public string latinName { get; } = json["latinName"].Text;
    public string text { get; } = json["text"].Text;
    public string pronunciation { get; } = json["pronunciation"].Text;
    /// <summary>
    /// Becomes the row's `Subview`, by which a pick is matched only among the rows of the subview
    /// on screen.
    /// </summary>
    public string type { get; } = json["type"].Text;
    public ContentfulReferenceLinkJSON? definition { get; } = ContentfulReferenceLinkJSON.Read(json["definition"]);
    public int red { get; } = json["red"].Int;
    public int green { get; } = json["green"].Int;
    public int blue { get; } = json["blue"].Int;

    /// <summary>
    /// The key by which a tap finds its row, so it has to agree with the region's colour on the map
    /// within `ColorTolerance`. Pure black or white can't be selected, since `PerformSelect` takes
    /// both as letting go.
    /// </summary>
    public Color GetColor() => Color.FromBytes(red, green, blue);

    internal virtual TableDataRecord ToRow() =>
        new(name, text, latinName, id, GetColor()) { pronunciation = pronunciation, definition = definition, Subview = type };
}

/// <summary>What the records of all three kinds of view hold.</summary>
public abstract class LandmarkViewJSONFields(Json json)
{
    /// <summary>
    /// Search hits for whole views are merged by this id, so structures whose views share it appear
    /// once in the list.
    /// </summary>
    public string id { get; } = json["id"].Text;
    /// <summary>
    /// Must not be empty: `ReadView` drops such a view and reports its file as damaged.
    /// </summary>
    public string timeline { get; } = json["timeline"].Text;

    /// <summary>The extra scene in which it is shown; "" for the body.</summary>
    public string scene { get; } = json["scene"].Text;

    /// <summary>The landmarks in the order in which they are matched.</summary>
    public IReadOnlyList<TableDataRecord> Rows => field ??= [.. Landmarks.Select(landmark => landmark.ToRow())];

    /// <summary>
    /// Has to keep the order of the file, because a row's index stands for the landmark in search
    /// hits and in the saved state: index 3 is the fourth node.
    /// </summary>
    protected abstract IEnumerable<LandmarkJSONFields> Landmarks { get; }
}

public abstract class LandmarkViewJSON(Json entry) : ContentfulEntryJSON(entry)
{
    /// <summary>
    /// Each kind overrides this with its own narrower type, so shared code reaches `Rows` and
    /// `timeline` while code that knows the kind also gets the rest.
    /// </summary>
    public abstract LandmarkViewJSONFields fields { get; }
}

public sealed class BonyLandmarkJSONFields(Json json) : LandmarkJSONFields(json);

public sealed class BonyLandmarkJSON(Json entry) : ContentfulEntryJSON(entry)
{
    public BonyLandmarkJSONFields fields { get; } = new(entry["fields"]);
}

public sealed class BonyLandmarkViewJSONFields(Json json) : LandmarkViewJSONFields(json)
{
    public BonyLandmarkJSON[] nodes { get; } = [.. json["nodes"].Items.Select(node => new BonyLandmarkJSON(node))];

    protected override IEnumerable<LandmarkJSONFields> Landmarks => nodes.Select(node => node.fields);
}

public sealed class BonyLandmarkViewJSON(Json entry) : LandmarkViewJSON(entry)
{
    public override BonyLandmarkViewJSONFields fields { get; } = new(entry["fields"]);
}

public sealed class GenericLandmarkJSONFields(Json json) : LandmarkJSONFields(json);

public sealed class GenericLandmarkJSON(Json entry) : ContentfulEntryJSON(entry)
{
    public GenericLandmarkJSONFields fields { get; } = new(entry["fields"]);
}

public sealed class GenericLandmarkViewJSONFields(Json json) : LandmarkViewJSONFields(json)
{
    public GenericLandmarkJSON[] nodes { get; } = [.. json["nodes"].Items.Select(node => new GenericLandmarkJSON(node))];
    public string[] tags { get; } = [.. json["tags"].Items.Select(tag => tag.Text)];
    public string gender { get; } = json["gender"].Text;
    public string[] rainbowMaps { get; } = [.. json["rainbowMaps"].Items.Select(map => map.Text)];
    public ContentfulReferenceLinkJSON[] objectsToReceiveMap { get; } = ContentfulReferenceLinkJSON.ReadAll(json["objectsToReceiveMap"]);

    protected override IEnumerable<LandmarkJSONFields> Landmarks => nodes.Select(node => node.fields);
}

public sealed class GenericLandmarkViewJSON(Json entry) : LandmarkViewJSON(entry)
{
    public override GenericLandmarkViewJSONFields fields { get; } = new(entry["fields"]);

    /// <summary>
    /// Compares exactly, including upper and lower case.
    /// </summary>
    public bool HasTag(string tag) => fields.tags.Contains(tag);

    /// <summary>The objects that carry the map. One that is not there is a warning.</summary>
    public IEnumerable<SceneObject> Receivers()
    {
        // Runs only while the caller enumerates, and each new pass looks the objects up and warns
        // again. Of three ids with one unknown, two objects come out.
        foreach (string entryID in ContentfulReferenceLinkJSON.EntryIds(fields.objectsToReceiveMap))
        {
            if (StructureManager.getStructureSceneObject(entryID) is { } receiver) yield return receiver;
            else Log.Warning($"Game Object with id: {entryID} not found");
        }
    }
}

public sealed class DentalLandmarkJSONFields(Json json) : LandmarkJSONFields(json)
{
    /// <summary>
    /// Passes "" in place of the record's own text, and hands `type` to the constructor.
    /// </summary>
    internal override TableDataRecord ToRow() =>
        new DentalTableDataRecord(name, "", latinName, id, GetColor(), type, pronunciation, definition);
}

public sealed class DentalLandmarkJSON(Json entry) : ContentfulEntryJSON(entry)
{
    public DentalLandmarkJSONFields fields { get; } = new(entry["fields"]);
}

public sealed class DentalLandmarkViewJSONFields(Json json) : LandmarkViewJSONFields(json)
{
    public DentalLandmarkJSON[] nodes { get; } = [.. json["nodes"].Items.Select(node => new DentalLandmarkJSON(node))];

    /// <summary>
    /// `Rows` calls the overridden `ToRow` on these, so its elements are `DentalTableDataRecord`
    /// behind the base type.
    /// </summary>
    protected override IEnumerable<LandmarkJSONFields> Landmarks => nodes.Select(node => node.fields);
}

public sealed class DentalLandmarkViewJSON(Json entry) : LandmarkViewJSON(entry)
{
    public override DentalLandmarkViewJSONFields fields { get; } = new(entry["fields"]);
}
