/*
 * Turns a disease file into a row of a structure's disease list. StructureTexts follows a
 * structure's link through CreateFromLink, which loads the file for the current language, then
 * asks HasStructure whether a group's disease reaches its members and takes the row from
 * CreateNIHItem. The fields are read once, at construction, so a record keeps its language after a
 * switch.
 */
namespace Veltis.Body;

/// <summary>A disease in one language.</summary>
public sealed class NIHDiseaseJSON(Json entry) : ContentfulEntryJSON(entry)
{
    public NIHDiseaseJSONFields fields { get; } = new(entry["fields"]);

    public static NIHDiseaseJSON CreateFromJSON(string text) => new(Json.Parse(text) ?? Json.None);

    /// <summary>In the current language; null when there is no such file.</summary>
    public static NIHDiseaseJSON? CreateFromLink(ContentfulReferenceLinkJSON link) =>
        Resources.LoadJson($"Contentful/nih/{link.getLinkEntryID()}_{LocalizationManager.Required.currentLanguage}") is { } file
            ? new(file)
            : null;

    /// <summary>
    /// The flag picks one list and leaves the other unsearched: true looks only among the
    /// structures that pass the disease down, false only among those named specifically.
    /// </summary>
    public bool HasStructure(string? structureEntryID, bool checkForAppliesToAllChildren) =>
        (checkForAppliesToAllChildren ? fields.structuresThatApplyToAllChildren : fields.structuresThatAreSpecific)
            .Any(link => link.getLinkEntryID() == structureEntryID);

    /// <summary>
    /// The structure affects only the row's last flag but one, which tells whether the disease also
    /// holds for everything below it.
    /// </summary>
    public NIHItem CreateNIHItem(string? structureEntryID) =>
        new(fields.id, fields.text, fields.name, fields.gender, HasStructure(structureEntryID, true), fields.sort);
}

public sealed class NIHDiseaseJSONFields(Json json)
{
    public string id { get; } = json["id"].Text;
    public string gender { get; } = json["gender"].Text;
    public string name { get; } = json["name"].Text;
    public string text { get; } = json["text"].Text;
    public int sort { get; } = json["sort"].Int;
    public string hiraganaText { get; } = json["hiraganaText"].Text;

    public ContentfulReferenceLinkJSON[] structuresThatApplyToAllChildren { get; } =
        ContentfulReferenceLinkJSON.ReadAll(json["structuresThatApplyToAllChildren"]);

    public ContentfulReferenceLinkJSON[] structuresThatAreSpecific { get; } =
        ContentfulReferenceLinkJSON.ReadAll(json["structuresThatAreSpecific"]);
}
