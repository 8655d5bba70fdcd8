/*
 * Makes Contentful entries from simple files and links them into the structures and landmarks they
 * describe. An Import names the file, the content type, the id field and the field that each
 * column fills, and MakeEntriesFromCSV works from these. MakeAndLink then walks the returned rows,
 * finds the entry of each and has LinkInto save a link to it into the targets that the row names.
 * The order matters, since an entry must exist before it can be linked. UpdateStructures and
 * UpdateUIText stop after the making, while new brain structures may also get a link to a landmark
 * view.
 */
namespace ContentService.Tools.Uploads;

/// <summary>A simple file whose rows become entries of one content type.</summary>
public sealed record Import(string File, string ContentType, string IdField, ColumnMap Columns)
{
    /// <summary>
    /// Keys are column headers and values are fields; a dot sets off the language, so "text.fr" is
    /// the French value of the field text.
    /// </summary>
    public static readonly Import Definitions = new("definitions", "definition", "id", new()
    {
        ["Definition IDs"] = "id",
        ["Object IDs"] = "objectIds",
        ["English Definition"] = "text.en",
        ["French Definition"] = "text.fr",
        ["German Definition"] = "text.de",
        ["Chinese Definition"] = "text.zh-Hans",
        ["Japanese Definition"] = "text.ja",
        ["Spanish Definition"] = "text.es",
        ["Italian Definition"] = "text.it",
    });

    public static readonly Import Pronunciations =
        new("pronunciations", "pronunciationFile", "id", new() { ["Filename"] = "id", ["Object ID"] = "structureIDs" });

    /// <summary>
    /// The headers in this file are the bare language codes, so the column "de" fills "text.de".
    /// </summary>
    public static readonly Import UiTexts = new("new_ui_text", "uiText", "id",
        Entry.Locales.Aggregate(new ColumnMap { ["id"] = "id" }, (map, language) => map.With(language, "text." + language)));

    /// <summary>
    /// English names and associated words have headers of their own, "OBJECT NAME" and "ASSOCIATED
    /// WORDS", so Each must leave English out for them.
    /// </summary>
    public static readonly Import Structures = new("structures", "structure", "objectId", new ColumnMap
    {
        ["OBJECT ID"] = "objectId",
        ["SCENE"] = "scene",
        ["SYSTEM"] = "systems",
        ["Region"] = "region",
        ["Subregion"] = "subregionId",
        ["Layer"] = "layerNotes",
        ["Button Press Number by Subregion (1 is deepest)"] = "subregionButtonPress",
        ["LANDMARK"] = "isLandmark",
        ["FBX"] = "fbxName",
        ["NOTES"] = "otherNotes",
    }
        .Each("Lnotes_", "localizationNotes", withEnglish: false)
        .Each("sortIndex_", "alphabeticalSortIndex", withEnglish: false)
        .Each("alphaString_", "alphabeticalString", withEnglish: false)
        .With("ASSOCIATED WORDS", "associatedWords.en").Each("AssociatedWords_", "associatedWords", withEnglish: false)
        .With("OBJECT NAME", "name.en").Each("Name_", "name", withEnglish: false));

    public static readonly Import BrainStructures =
        new("cerebral_structure_list", "structure", "objectId", new ColumnMap { ["objectId"] = "objectId" }
        .Each("name_", "name").With("scene", "scene").With("systems", "systems").With("region", "region").With("genericLandmark", "NA"));

    public static readonly Import BrainDefinitions = new("cerebral_definitions", "definition", "id",
        new ColumnMap { ["objectId"] = "objectIds", ["Object Names for ref only"] = "NA1", ["Definition ID"] = "id" }.Each("definition_",
            "text"));

    /// <summary>
    /// AddNewBrainLatinTerms reads "objectId" from the row by its header to find the structures to
    /// link, so the column matters although it is mapped to "NA1".
    /// </summary>
    public static readonly Import BrainLatin = new("cerebral_latin", "latinName", "id",
        new() { ["objectId"] = "NA1", ["Latin ID"] = "id", ["Object Names for ref only"] = "NA2", ["Latin"] = "name" });

    public static readonly Import BrainPronunciations = new("cerebral_pronunciations", "pronunciationFile", "id", new()
    {
        ["objectId"] = "NA1",
        ["Object Names for ref only"] = "NA2",
        ["Pronunciation File Name"] = "id",
        ["Pronunciation File Dropbox Links"] = "NA3",
    });

    /// <summary>
    /// Reads the map backwards to find the header that fills the id field: "Definition IDs" for
    /// Definitions, "Filename" for Pronunciations. First throws if no column fills it, so each map
    /// must have one.
    /// </summary>
    public string IdColumn => Columns.First(column => column.Value == IdField).Key;
}

// Tools that make entries from a file and link them into what they describe.
public sealed partial class ContentfulUploader
{
    private const string Linking = " - Creation complete; linking...";

    public Task UpdateDefinitionsButton() => Run(UpdateDefinitions);

    public Task UpdatePronunciationsButton() => Run(UpdatePronunciations);

    public Task UpdateStructuresButton() => Run(UpdateStructures);

    public Task UpdateUITextButton() => Run(UpdateUIText);

    public Task UpdateDefinitions() =>
        Logged("UpdateDefinitions", () => MakeAndLink(Import.Definitions, "UpdateDefinitions", "Object IDs", "definition"));

    public Task UpdatePronunciations() => Logged("UpdatePronunciations", () =>
        MakeAndLink(Import.Pronunciations, "UpdatePronunciations", "Object ID", "pronunciation", toBonyLandmarks: true));

    public Task UpdateStructures() => Logged("UpdateStructures", () => Make(Import.Structures));

    /// <summary>
    /// Differs from the imports that go through Make: the texts are not trimmed, and an id that
    /// exists brings a warning.
    /// </summary>
    public Task UpdateUIText() => Logged("UpdateUIText", () =>
        MakeEntriesFromCSV(Import.UiTexts.File, Import.UiTexts.ContentType, Import.UiTexts.Columns, "id", warnIfExists: true, trim: false));

    public Task AddNewBrainDefinitions() => Run(() =>
        Logged("AddNewBrainDefinitions", () => MakeAndLink(Import.BrainDefinitions, "UpdateDefinitions", "objectId", "definition")));

    public Task AddNewBrainLatinTerms() => Run(() =>
        Logged("AddNewBrainLatinTerms", () => MakeAndLink(Import.BrainLatin, "UpdateLatin", "objectId", "latinName")));

    public Task AddNewBrainPronunciations() => Run(() =>
    {
        Say("AddNewBrainPronunciations - Begin");
        return MakeAndLink(Import.BrainPronunciations, "UpdatePronunciations", "objectId", "pronunciation");
    });

    public Task AddNewBrainStructures() => Run(() => Logged("AddNewBrainStructures", async () =>
    {
        foreach (SimpleRow row in Counted(await Make(Import.BrainStructures)))
        {
            // A file without this column reads as if the cell were empty, and the structure then
            // gets no link.
            string view = row.Cells.GetValueOrDefault("genericLandmark", "");
            if (view != "" && await FindByID("genericLandmarkView", view) is { } found)
                await LinkInto("structure", "objectId", row["objectId"], "genericLandmark", MakeEntryLink(found));
        }
    }));

    /// <summary>
    /// Searches the field "id", so it does not fit structures, which are found by "objectId".
    /// </summary>
    private Task<Json?> FindByID(string contentType, string id) => Find(contentType, "id", id, () => Error("Couldn't find: " + id));

    private Task<List<SimpleRow>> Make(Import import, params string[] required) =>
        MakeEntriesFromCSV(import.File, import.ContentType, import.Columns, import.IdField, warnIfExists: false, trim: true, required);

    /// <summary>
    /// The import must have "id" as its IdField, because FindByID looks there. The name is just for
    /// the log; targetsColumn is a header in the file, while field is the field of the target that
    /// receives the link.
    /// </summary>
    private async Task MakeAndLink(Import import, string name, string targetsColumn, string field, bool toBonyLandmarks = false)
    {
        List<SimpleRow> rows = await Make(import, targetsColumn);
        Say(name + Linking);
        foreach (SimpleRow row in Counted(rows))
        {
            string targets = row[targetsColumn];
            // A row without targets costs no request. If the entry itself is not found, FindByID
            // has logged that and the row is left out.
            if (targets == "" || await FindByID(import.ContentType, row[import.IdColumn]) is not { } source)
                continue;
            foreach (string id in Parts(targets))
            {
                // The dental test comes first because "dental_landmark" also contains "landmark".
                // An id such as "femur_landmark" leads to a bonyLandmark for the pronunciations of
                // UpdatePronunciations, but to a structure for definitions.
                Say((targets.Contains('|') ? "objectID: " : "objectIDs: ") + id);
                (string type, string idField) = id.Contains("dental_landmark") ? ("dentalLandmark", "id")
                    : toBonyLandmarks && id.Contains("landmark") ? ("bonyLandmark", "id")
                    : ("structure", "objectId");
                await LinkInto(type, idField, id, field, MakeEntryLink(source));
            }
        }
    }

    private async Task LinkInto(string contentType, string idField, string id, string field, Json link)
    {
        // The target is read anew for each link, so one that several rows name is saved under its
        // current version each time. A missing target is a skip with a warning, whereas a missing
        // source is an error.
        if (await Find(contentType, idField, id, () => Skip("Skipping: " + id, LogLevel.Warning)) is { } target)
            await SaveEntry(target.Set(field, link));
    }
}
