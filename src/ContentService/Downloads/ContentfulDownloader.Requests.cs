/*
 * Builds the addresses of the delivery interface and turns its answers into records. Listings are
 * read page by page through the connection, while a single entry or asset is asked for as a query,
 * of which GetFirst takes the first item. Requests also leave their result in currentJSON or
 * currentJSONList, where a later one overwrites it. The Required helpers turn a null into a
 * DownloadFailure, which Attempt catches, so that downloads can use the result without checking
 * it.
 */
namespace ContentService.Downloads;

// A request answers null when it has failed, and an absent node when the service has no such record.
public sealed partial class ContentfulDownloader
{
    private const int PageSize = 1000;

    private string SpacePath => $"{baseServer}spaces/{Escaped(spaceID)}";
    private string EntriesPath => $"{SpacePath}/entries/";
    /// <summary>
    /// Begins with an ampersand, so it can only follow an earlier query parameter; the same holds
    /// for OfType and In.
    /// </summary>
    private string Token => $"&access_token={Escaped(deliveryToken)}";

    public async Task<IReadOnlyList<Json>?> GetAllEntriesWithContentType(string contentType, string locale, string selectString)
    {
        string Address(int skip) =>
            $"{EntriesPath}?select={selectString}&include=0&limit={PageSize}&skip={skip}{OfType(contentType)}{Token}{In(locale)}";

        // Emptied before the first request, so the previous listing is gone while this one loads;
        // after a failure it stays empty although the method returns null.
        currentJSONList = [];
        List<Json>? entries = await connection.ListAll(Address, PageSize, Error);
        currentJSONList = entries ?? [];
        return entries;
    }

    public async Task<Json?> GetAllEntriesOfType(
        string contentType, string? field, string? value, string selectString, int includes, int limit)
    {
        // The filter needs both field and value, and is left out if either is missing. Field "id"
        // with value "a b" gives "&fields.id=a%20b".
        string filter = string.IsNullOrEmpty(field) || string.IsNullOrEmpty(value) ? "" : $"&fields.{Escaped(field)}={Escaped(value)}";
        string Address(int skip, int size) =>
            $"{EntriesPath}?select={selectString}{OfType(contentType)}{Token}&include={includes}&skip={skip}{filter}&limit={size}";

        Json? merged = await connection.ListMerged(Address, limit, Error);
        currentJSON = merged ?? Json.None;
        return merged;
    }

    public Task<Json?> GetEntry(string entryID, string locale, string selectString, string contentType = "", int includes = 0) => GetFirst(
        $"{EntriesPath}?sys.id={Escaped(entryID)}&include={includes}&select={selectString}{OfType(contentType)}{Token}{In(locale)}",
        "GetEntry - Failed: ");

    /// <summary><paramref name="entryID"/> is the value that the field must hold.</summary>
    public Task<Json?> GetEntryByFieldID(string contentType, string idFieldName, string entryID, string locale, string selectString)
    {
        string filter = $"fields.{Escaped(idFieldName)}={Escaped(entryID)}";
        return GetFirst($"{EntriesPath}?{filter}&include=0&select={selectString}{OfType(contentType)}{Token}{In(locale)}", "WWW failed: ");
    }

    public Task<Json?> GetAsset(string assetID, string locale, string selectString) =>
        GetFirst($"{SpacePath}/assets/?sys.id={Escaped(assetID)}&select={selectString}{Token}{In(locale)}", "GetAsset - Failed: ");

    /// <summary>Fetches the entry that a link names.</summary>
    public async Task<Json?> GetEntryJSONFromContentful(Json? entry, string locale, string selectString)
    {
        string? fault = entry is not { Exists: true } ? "JSON is null."
            : !entry["sys"].Exists ? "JSON missing sys field."
            : !entry["sys"]["id"].Exists ? "JSON missing sys id field."
            : null;
        // A faulty link costs no request. The fault is null only when the entry exists, which is
        // why entry! holds here.
        if (fault == null)
            return await GetEntry(IdOf(entry!), locale, selectString);
        Error($"GetEntryJSONFromContentful - Failed: {fault}");
        return null;
    }

    /// <summary>Fetches the asset that a field of an entry links.</summary>
    public async Task<Json?> GetAssetJSONFromContentful(Json? entry, string fieldID, string locale, string selectString)
    {
        // The null-conditional covers the whole chain, so a null entry gives Json.None here and is
        // reported as the fault below.
        Json link = entry?["fields"][fieldID] ?? Json.None;
        string? fault = entry is not { Exists: true } ? "JSON is null."
            : !entry["fields"].Exists ? "JSON missing \"fields\" field."
            : !link.Exists ? $"JSON missing \"{fieldID}\" field within \"fields\" field."
            : !link["sys"].Exists ? $"JSON missing sys field within \"{fieldID}\" field."
            : !link["sys"]["id"].Exists ? $"JSON missing sys id field within \"{fieldID}\" field."
            : null;
        if (fault == null)
            return await GetAsset(IdOf(link), locale, selectString);
        Error($"GetAssetJSONFromContentful - Failed: {fault}");
        return null;
    }

    /// <summary>Whether the service answers.</summary>
    public async Task<bool> DownloadTest()
    {
        Say("DownloadTest");
        // An empty listing still counts as an answer; only null, a failed request, gives false.
        return await GetAllEntriesWithContentType("structure", English, "sys.id") != null;
    }

    private static string Escaped(string value) => Uri.EscapeDataString(value);

    private static string OfType(string contentType) => contentType == "" ? "" : $"&content_type={Escaped(contentType)}";

    /// <summary>
    /// Escaping would turn the all-languages mark * into %2A, so it is passed as it stands.
    /// </summary>
    private static string In(string locale) => $"&locale={(locale == Entry.AllLocales ? locale : Escaped(locale))}";

    private async Task<Json?> GetFirst(string address, string errorPrefix)
    {
        (Json page, string? error) = await connection.GetPage(address);
        // Read before the error check, so currentJSON is replaced even when the request failed. An
        // empty items list gives an absent node, which callers must tell apart from null.
        Json first = page["items"][0];
        currentJSON = first;
        if (error == null)
            return first;
        Error(errorPrefix + error);
        return null;
    }

    private async Task<Json> RequiredList(string contentType, string contentID, string locale) =>
        Required(await GetEntryByFieldID(contentType, "id", contentID, locale, Plain), $"The {contentType} \"{contentID}\"");

    private async Task<Json> RequiredEntry(Json link, string locale, string selection) =>
        Required(await GetEntryJSONFromContentful(link, locale, selection), $"The entry \"{IdOf(link)}\"");

    /// <summary>
    /// Only null throws: an empty listing passes, unlike in RequiredList and RequiredEntry, which
    /// also reject an absent record.
    /// </summary>
    private async Task<IReadOnlyList<Json>> RequiredListing(string contentType, string locale, string selection = Plain) =>
        await GetAllEntriesWithContentType(contentType, locale, selection)
            ?? throw new DownloadFailure($"The {contentType} entries could not be fetched.");

    /// <summary>
    /// Keyed by sys id, so IdOf of a link finds its record without another request.
    /// </summary>
    private async Task<OrderedDictionary<string, Json>> RequiredIndex(string contentType, string locale) =>
        MakeSysIDDictionaryFromList(await RequiredListing(contentType, locale));
}
