namespace Veltis.Body;

/// <summary>The record of one structure in one language.</summary>
public sealed class StructureJSON(Json entry) : ContentfulEntryJSON(entry)
{
    public StructureJSONFields fields { get; } = new(entry["fields"]);

    public static StructureJSON CreateFromJSON(string text) => new(Json.Parse(text) ?? Json.None);

    public bool HasGenderData() => fields.relatedGenderObjects.Length > 0;

    public bool UniqueToGender() => fields.isUniqueToGender;

    public List<string> GetRelatedGenderEntryIDs() => ContentfulReferenceLinkJSON.EntryIds(fields.relatedGenderObjects);

    /// <summary>The structure ids of its counterparts in the other sex.</summary>
    public List<string> GetRelatedGenderObjectIDs() =>
        [.. GetRelatedGenderEntryIDs().Select(StructureManager.getStructureJSONByEntryID)
            .OfType<StructureJSON>().Select(twin => twin.fields.objectId)];

    /// <summary>Null, not empty, when there are none.</summary>
    public List<string>? GetSystems() => fields.systems is { Length: > 0 } systems ? [.. systems] : null;

    public List<string>? GetRegions() => fields.region is { Length: > 0 } regions ? [.. regions] : null;

    /// <summary>The further words by which the search finds it.</summary>
    public string[] GetSearchWords() => FindableJSONFields.SplitWords(fields.associatedWords);
}

/// <summary>A text that is absent reads as "", a list of links as empty.</summary>
public sealed class StructureJSONFields(Json json)
{
    public string objectId { get; } = json["objectId"].Text;
    public string name { get; } = json["name"].Text;

    /// <summary>The extra scene that holds the structure; "" for the body.</summary>
    public string scene { get; } = json["scene"].Text is var text and not "none" ? text : "";

    public string[]? systems { get; } = Keys(json["systems"]);
    public string[]? region { get; } = Keys(json["region"]);
    public ContentfulReferenceLinkJSON[] relatedGenderObjects { get; } = ContentfulReferenceLinkJSON.ReadAll(json["relatedGenderObjects"]);
    public bool isUniqueToGender { get; } = json["isUniqueToGender"].Bool;
    public string latinName { get; } = json["latinName"].Text;
    public ContentfulReferenceLinkJSON? landmarkView { get; } = ContentfulReferenceLinkJSON.Read(json["landmarkView"]);
    public ContentfulReferenceLinkJSON? dentalLandmarkView { get; } = ContentfulReferenceLinkJSON.Read(json["dentalLandmarkView"]);
    public ContentfulReferenceLinkJSON? muscleDetailsView { get; } = ContentfulReferenceLinkJSON.Read(json["muscleDetailsView"]);
    public ContentfulReferenceLinkJSON? genericLandmark { get; } = ContentfulReferenceLinkJSON.Read(json["genericLandmark"]);
    public string pronunciation { get; } = json["pronunciation"].Text;
    public ContentfulReferenceLinkJSON? definition { get; } = ContentfulReferenceLinkJSON.Read(json["definition"]);
    public ContentfulReferenceLinkJSON[] nihDiseases { get; } = ContentfulReferenceLinkJSON.ReadAll(json["nihDiseases"]);
    public ContentfulReferenceLinkJSON[] relatedContent { get; } = ContentfulReferenceLinkJSON.ReadAll(json["relatedContent"]);
    public bool isLandmark { get; } = json["isLandmark"].Bool;

    /// <summary>A whole number: the structure's place in the order of a language without an alphabet.</summary>
    public string alphabeticalSortIndex { get; } = json["alphabeticalSortIndex"].Text;

    public string alphabeticalString { get; } = json["alphabeticalString"].Text;
    public string associatedWords { get; } = json["associatedWords"].Text;

    // Thousands of records repeat the same twenty keys.
    private static string[]? Keys(Json list) => list.Exists ? [.. list.Items.Select(item => string.Intern(item.Text))] : null;
}

/// <summary>The file of all structure records of one language.</summary>
public sealed class StructureListJSON(Json file) : ContentfulEntryJSON(file)
{
    public StructureJSON[] structures { get; } = [.. file["structures"].Items.Select(entry => new StructureJSON(entry))];

    public static StructureListJSON CreateFromJSON(string text) => new(Json.Parse(text) ?? Json.None);
}
