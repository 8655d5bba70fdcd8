/*
 * Looks over a whole Contentful space and tries out writing to it. One tool dumps entries into
 * JSON files, going from content types to listed ids to single entries; another reports which
 * types have localized fields. StartFuntimes makes two linked test entries, and Testthing copies
 * interface texts into the names of slices. The request methods log and count their own failures,
 * so a failed listing just leaves nothing to loop over.
 */
namespace ContentService.Tools.Uploads;

// Tools that look at the whole space, or try it out.
public sealed partial class ContentfulUploader
{
    private const int ListingDepth = 10, ListingPage = 100;

    public Task DownloadAllContentFromContentful() => Run(StartDownloadAllContentFromContentful);

    public Task CheckAllContentTypesForLocalizedFields() => Run(StartCheckAllContentTypesForLocalizedFields);

    /// <summary>
    /// This changes live content: Testthing saves and publishes the slices it finds a text for.
    /// </summary>
    public Task UploadTest() => Run(Testthing);

    /// <summary>Writes every entry, in all its languages, into a file of its own.</summary>
    public async Task StartDownloadAllContentFromContentful()
    {
        foreach (string type in (await GetAllContentTypes())?["items"].Items.Select(item => item.SysID()) ?? [])
        {
            Say("BEGIN GetAllEntriesWithContentType - " + type);
            // The listing selects just "sys.id", as GetEntry below brings the fields. If it fails,
            // the next type still gets its turn.
            IReadOnlyList<Json> items = (await GetAllEntriesOfType(type, "", "", "", "sys.id", ListingDepth, ListingPage))?["items"].Items
                ?? [];
            Say($"{items.Count}");
            foreach (string id in Counted(items).Select(item => item.SysID()))
            {
                // Both names become parts of a path, so an entry with an unfit one is reported and
                // not written.
                if (!ContentFolder.IsPlainName(type) || !ContentFolder.IsPlainName(id))
                {
                    Error($"\"{type}\" and \"{id}\" cannot name a file.");
                }
                else if (await GetEntry(id) is { } entry)
                {
                    // With "sys" cut down to the id, a new version number alone makes no
                    // difference between two dumps.
                    entry.Remove("sys");
                    entry["sys"] = Json.Object(("id", id));
                    WriteOutput($"Contentful/contentful_dump/content/{type}/{id}.json", entry.ToString(indented: true));
                }
            }
            Say("END GetAllEntriesWithContentType - " + type);
        }
    }

    public async Task StartCheckAllContentTypesForLocalizedFields()
    {
        if (await GetAllContentTypes() is not { } types)
            return;
        Say(types.ToString(indented: true));
        // One localized field is enough to list a type.
        Say(string.Join('\n', types["items"].Items
            .Where(type => type["fields"].Items.Any(field => field["localized"].Bool))
            .Select(type => type.SysID()).Order(StringComparer.InvariantCulture)));
    }

    /// <summary>Makes a structure with a definition, to try a space's write access.</summary>
    public async Task StartFuntimes()
    {
        const string ID = "301690@", Name = "new pathology structure";
        static Json Body(string idField, string id, string field, string text) =>
            EntryFields.Body().Set(idField, id).Set(idField, "de", id).Set(field, text).Set(field, "de", text + " germany");

        // The definition gets the id "D301690@" and is not tried if the structure could not be
        // made; the link needs both.
        if (await CreateEntry("structure", Body("objectId", ID, "name", Name)) is { } structure
            && await CreateEntry("definition", Body("id", "D" + ID, "text", Name + " definition")) is { } definition)
            await SaveEntry(structure.Set("definition", MakeEntryLink(definition)));
    }

    /// <summary>Names each slice of a cross section after the interface text of the same id.</summary>
    public async Task Testthing()
    {
        foreach (Json slice in Counted(await GetAllEntriesWithContentType("crossSectionSlice") ?? []))
        {
            if (await FindByID("uiText", slice.ContentID()) is not { } text)
                continue;
            // The whole field is taken over with the languages it holds, so a language that the
            // old name had and the text lacks is lost.
            slice["fields"]["name"] = text["fields"]["text"];
            // Logged before the save, because SaveEntry takes "sys" out of this node.
            Say("Slice:\n" + slice);
            await SaveEntry(slice);
        }
        Say("Done!");
    }

    private void WriteOutput(string path, string text)
    {
        SafeFile.Write(Path.Combine(OutputFolder, path), text);
        // For the dump, Made counts files and not entries.
        Tally.Made++;
    }
}
