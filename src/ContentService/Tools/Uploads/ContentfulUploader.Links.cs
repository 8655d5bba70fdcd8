/*
 * Brings existing entries up to date from CSV rows, or in one case from the pronunciation entries.
 * The tools share one path: read a row, find the target by its ID, set values or links on it, and
 * save. LinksTo builds lists of links and FindStructure looks up a structure and reports a missing
 * one. When a lookup yields null, the target is left unsaved and the loop goes on.
 */
using System.Globalization;

namespace ContentService.Tools.Uploads;

// Tools that set values and links on entries that exist.
public sealed partial class ContentfulUploader
{
    public Task UpdateGenericLandmarkDataButton() => Run(UpdateGenericLandmarkData);

    public Task UpdateQuickviewAssociatedWordsAndStructuresButton() => Run(UpdateQuickviewAssociatedWordsAndStructures);

    public Task UpdateChineseJapaneseSortButton() => Run(UpdateChineseJapaneseSort);

    public Task LinkStructuresToRelatedContentButton() => Run(LinkStructuresToRelatedContent);

    public Task UpdateGenericLandmarkData() =>
        Logged("UpdateGenericLandmarkData", () => Logged("UpdateGenericLandmark Definitions", async () =>
    {
        // Only the column names are used here; the fields they map to are not read.
        ColumnMap names = new ColumnMap().Each("name_", "name");
        foreach (SimpleRow row in Counted(ParseCSV("generic_landmarks_definitions", trim: true, ["generic_landmark_ID", .. names.Keys])))
            foreach (string id in Parts(row["generic_landmark_ID"]))
            {
                // The definition is found by the row's index, not by a cell: the row with index 7
                // belongs to "genericLandmark_def_7". Adding, removing or sorting rows in the file
                // therefore changes which definition a landmark gets. A row may name several
                // landmarks, and they all get its names and definition.
                if (await FindByID("genericLandmark", id) is not { } landmark
                    || await FindByID("definition", $"genericLandmark_def_{row.Index}") is not { } definition)
                    continue;
                // The pairs are right because Each added one column per locale, in the order of
                // Entry.Locales, and the map keeps that order.
                foreach ((string column, string language) in names.Keys.Zip(Entry.Locales))
                    landmark.Set("name", language, row[column]);
                Say("Found definition: " + definition);
                await SaveEntry(landmark.Set("definition", MakeEntryLink(definition)));
            }
    }));

    public Task UpdateQuickviewAssociatedWordsAndStructures() => Logged("UpdateQuickviewAssociatedWordsAndStructures", async () =>
    {
        foreach (SimpleRow row in Counted(ParseCSV("update_quickviews", trim: true, ["id", .. Entry.Locales, "structureIDs"])))
        {
            // Splits the parts in two: true holds those with no ID in them, which are only
            // reported, and false those to be linked.
            ILookup<bool, string> isMalformed = Parts(row["structureIDs"]).ToLookup(part => StructureID(part) == "");
            foreach (string part in isMalformed[true])
                Error($"Somethin's wrong with this ID: {row["id"]} and this structure: {part}");
            // Null means a failed request, and the quickview then keeps its old links. IDs that
            // are merely missing shorten the list, and even an empty list replaces the stored one.
            if (await LinksTo("structure", "objectId", isMalformed[false].Select(StructureID), "Structure missing: ") is not { } links
                || await FindByID("quickview", row["id"]) is not { } view)
                continue;
            foreach (string language in Entry.Locales)
                view.Set("associatedWords", language, row[language]);
            await SaveEntry(view.Set("associatedStructures", links));
        }

        // Takes what follows the first '~': "knee~12" gives "12". Without a '~', IndexOf answers
        // -1 and the slice starts at 0, so the whole part is the ID. "knee~" gives an empty ID,
        // which counts as malformed.
        static string StructureID(string part) => part[(part.IndexOf('~') + 1)..].Trim();
    });

    public Task UpdateChineseJapaneseSort() => UpdateSort("japanese_sort", "ja");

    public Task UpdateSort(string fileName, string lang) => Logged($"UpdateSort({fileName})", async () =>
    {
        foreach (SimpleRow row in Counted(ParseCSV(fileName, trim: true, "id", "string", "index")))
        {
            Say("Meep: " + row["index"]);
            // Whole numbers only: "12" passes, "12.0" and an empty cell do not. The check comes
            // before the lookup, so a bad row costs no request.
            if (!int.TryParse(row["index"], CultureInfo.InvariantCulture, out int index))
                Error($"{row.Where}: \"{row["index"]}\" is no whole number; the row is skipped.");
            else if (await FindStructure(row["id"]) is { } structure)
                await SaveEntry(structure.Set("alphabeticalSortIndex", lang, index).Set("alphabeticalString", lang, row["string"]));
        }
    });

    public Task LinkPronunciationsToLandmarks() => Logged("LinkPronunciationsToLandmarks", async () =>
    {
        // A sound may name several structures, and the landmark of each is sought under a prefixed
        // ID: "12" becomes "landmark_12". A structure without such a landmark is counted as
        // skipped and not reported as an error.
        foreach (Json sound in Counted(await GetAllEntriesWithContentType("pronunciationFile") ?? []))
            foreach (string id in Parts(sound.Field("structureIDs").Text))
                if (await Find("bonyLandmark", "id", "landmark_" + id.Trim(), () => Tally.Skipped++) is { } landmark)
                    await SaveEntry(landmark.Set("pronunciation", MakeEntryLink(sound)));
    });

    public Task LinkStructuresToRelatedContent() => Logged("LinkStructuresToRelatedContent", async () =>
    {
        // The structure is sought first, so quickviews are not queried for a row whose structure
        // is missing.
        foreach (SimpleRow row in Counted(ParseCSV("related_content", trim: true, "objectId", "ids")))
            if (await FindStructure(row["objectId"]) is { } structure
                && await LinksTo("quickview", "id", Parts(row["ids"]), "Couldn't find quickview: ") is { } views)
                await SaveEntry(structure.Set("relatedContent", views));
    });

    /// <summary>
    /// Reports a missing structure itself, so callers need only test for null.
    /// </summary>
    private Task<Json?> FindStructure(string objectID) =>
        Find("structure", "objectId", objectID, () => Error("Couldn't find structure: " + objectID));

    /// <summary>Links to those that exist. Null when a request failed, since a list with a gap must not replace a good one.</summary>
    private async Task<Json?> LinksTo(string contentType, string field, IEnumerable<string> ids, string missingPrefix)
    {
        var links = Json.Array();
        foreach (string id in ids)
        {
            // Two outcomes are kept apart: null is a failed request and ends the whole list, while
            // an entry that does not exist is reported and left out.
            if (await QueryEntriesWithValue(contentType, field, id) is not { } found)
                return null;
            if (found.Exists)
                links.Add(MakeEntryLink(found));
            else
                Error(missingPrefix + id);
        }
        return links;
    }
}
