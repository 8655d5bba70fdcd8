/*
 * Writes a structure file for each locale and a table of Japanese and Chinese sort data. For the
 * files, the program's list of models is resolved once in English; each locale then fetches all
 * structures, replaces their links to Latin names and pronunciations by text, and keeps only the
 * structures that the models name. A linked text that is missing is logged and passed over, but a
 * failed request, a missing or repeated objectId or an empty result ends that locale before it
 * saves.
 */
using System.Globalization;

namespace ContentService.Downloads;

public sealed partial class ContentfulDownloader
{
    /// <summary>
    /// The columns must stay in the order in which SortRow joins its cells: the id, then name,
    /// index and string for each language.
    /// </summary>
    private const string SortHeader =
        "Object ID,Japanese Name,Japanese Sort Index,Japanese Sort String,Chinese Name,Chinese Sort Index,Chinese Sort String";

    public Task<bool> DownloadStructuresButton() => DownloadAllStructures();

    /// <summary>The records of the structures that the program's models hold, in the models' order.</summary>
    public Task<bool> DownloadAllStructures() => Logged("DownloadAllStructures", async () =>
    {
        var lists = await RequiredIndex("fbxStructureList", English);
        Json ours = await RequiredList("appFbxList", appName + "_fbx_list", English);
        // A link whose record is not in the index yields null, which OfType drops without logging.
        Json[] used = [.. ours["fields"]["fbxStructureLists"].Items.Select(link => lists.GetValueOrDefault(IdOf(link))).OfType<Json>()];
        return await Each(Entry.Locales, locale => DownloadAllStructuresForLocale(locale, used));
    });

    public Task<bool> DownloadAllStructuresForLocale(string locale, IEnumerable<Json> fbxStructureLists) =>
        Logged($"DownloadAllStructuresForLocale: {locale}", async () =>
        {
            IReadOnlyList<Json> structures = await RequiredListing("structure", locale);
            var latinNames = await RequiredIndex("latinName", English);
            var pronunciations = await RequiredIndex("pronunciationFile", English);
            foreach (Json structure in structures)
            {
                InlineText(structure, "latinName", latinNames, "name", id => Error($"Missing Latin ID: {id}"));
                // A pronunciationFile wins over the pronunciation link, and its name overwrites
                // that field. The link is looked up only when there is no file.
                if (structure["fields"]["pronunciationFile"].Exists)
                    structure["fields"]["pronunciation"] = await FetchPronunciation(structure, locale);
                else
                    InlineText(structure, "pronunciation", pronunciations, "id", id => Error($"Missing Pronunciation ID: {id}"));
            }
            var file = Json.Object(("structures", InModelOrder(structures, fbxStructureLists)));
            Save(StructuresPath(locale), FinalizeJSONString(file.ToString()), saveToDataPath: true);
            return true;
        });

    public Task<bool> DownloadStructureSortButton() => MakeStructureSortFile();

    /// <summary>A table of the Japanese and Chinese names with what they are sorted by, for translators to check.</summary>
    public Task<bool> MakeStructureSortFile() => Logged("MakeStructureSortFile", async () =>
    {
        // With all locales asked for, each field is an object keyed by language code, which is why
        // SortRow indexes by locale.
        IReadOnlyList<Json> structures = await RequiredListing(
            "structure", Entry.AllLocales, "fields.objectId,fields.name,fields.alphabeticalSortIndex,fields.alphabeticalString");
        string table = string.Join('\n', structures.Select(structure => SortRow(structure["fields"])).Prepend(SortHeader));
        Save("structureSort/structureSort.csv", table, saveToDataPath: true);
        Say($"Final String:\n{table}");
        return true;
    });

    private static string StructuresPath(string locale) => $"structures/structures_{locale}.txt";

    /// <summary>Where the entry has the link, one field of the linked entry takes its place.</summary>
    private static void InlineText(
        Json entry, string field, IReadOnlyDictionary<string, Json> linked, string linkedField, Action<string> whenMissing)
    {
        if (entry["fields"][field] is not { Exists: true } link)
            return;
        if (linked.TryGetValue(IdOf(link), out Json? target))
            entry["fields"][field] = target["fields"][linkedField].Text;
        else
            whenMissing(IdOf(link));
    }

    private static string SortRow(Json fields)
    {
        // A comma or line break inside a text would shift the columns or split the row, so each
        // becomes a mark.
        static string Cell(string text) => text.Replace(",", "[COM]").Replace("\n", "[NL]");
        // The objectId and the names are required, and one missing value ends the whole table; the
        // sort index and string are not checked.
        string Needed(string field, string locale) => Cell(fields[field][locale].TextOrNull
            ?? throw new DownloadFailure($"The structure \"{fields["objectId"][English].Text}\" has no {field} in {locale}."));
        string Cells(string locale) => string.Join(',',
            Needed("name", locale),
            fields["alphabeticalSortIndex"][locale].Int.ToString(CultureInfo.InvariantCulture),
            Cell(fields["alphabeticalString"][locale].Text));

        // Id S1 with Japanese "A,B", 3, "ab" and Chinese "C", 4, "c" gives the row
        // S1,A[COM]B,3,ab,C,4,c.
        return string.Join(',', Needed("objectId", English), Cells("ja"), Cells("zh-Hans"));
    }

    /// <summary>The name of the structure's sound, whose file is stored in the English run.</summary>
    private async Task<string> FetchPronunciation(Json structure, string locale)
    {
        Json asset = await GetAssetJSONFromContentful(structure, "pronunciationFile", English, Plain)
            ?? throw new DownloadFailure($"The pronunciationFile of \"{IdOf(structure)}\" could not be fetched.");
        if (locale == English)
            await DownloadAsset(asset, "pronunciations/", AssetType.Pronunciation);
        // Cuts at the first dot, not the last: heart.v2.mp3 gives heart.
        return FileNameOf(asset).Split('.')[0];
    }

    private Json InModelOrder(IReadOnlyList<Json> structures, IEnumerable<Json> lists)
    {
        var byObjectId = new Dictionary<string, Json>();
        // The models refer to structures by objectId, so one that is missing or already taken
        // throws instead of leaving a structure unreachable.
        foreach (Json structure in structures)
            if (structure["fields"]["objectId"].TextOrNull is not { } id || !byObjectId.TryAdd(id, structure))
                throw new DownloadFailure($"The structure \"{IdOf(structure)}\" has no objectId of its own.");

        var ordered = new OrderedDictionary<string, Json>();
        foreach (string id in lists.SelectMany(list => list["fields"]["structures"].Text.Split('|')))
        {
            // TryAdd keeps the first place of an id that several lists name: a|b and b|c give a,
            // b, c. An unknown id is logged and left out.
            if (byObjectId.TryGetValue(id, out Json? structure))
                ordered.TryAdd(id, structure);
            else
                Error($"The following structure entry is required by the FBX but isn't part of all structures: {id}");
        }

        // The program could name nothing any more.
        return ordered.Count > 0
            ? Json.Array(ordered.Values)
            : throw new DownloadFailure("The service has none of the models' structures.");
    }
}
