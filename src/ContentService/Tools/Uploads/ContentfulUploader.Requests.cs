/*
 * Sends requests to Contentful's management and delivery interfaces and turns the answers into
 * Json nodes. Taken and Result judge the answers to single requests: they log and count a failure
 * and leave the outcome in currentJSON. An entry is changed in a fixed order: read it with its
 * version, save it under that version, then publish the version that the save returned. Find and
 * Fetch look entries up by a field, and FindOrCreate makes one if the lookup finds none.
 * currentJSON and currentJSONList are overwritten by later requests, so a caller should hold on to
 * the returned value.
 */
using System.Net.Http.Headers;
using System.Text;

namespace ContentService.Tools.Uploads;

// A request answers null when it has failed, which it has logged and counted, and an absent node when the service has no such entry.
public sealed partial class ContentfulUploader
{
    private const string BodyType = "application/vnd.contentful.management.v1+json";
    private const int Tries = 6, LargestPage = 1000;

    /// <summary>Entries that this run has made; saving them is no further change.</summary>
    private readonly HashSet<string> made = [];

    public string baseServer => connection.Settings.ManagementAddress;
    public string baseServerCDN => connection.Settings.DeliveryAddress;
    public string spaceID => connection.Settings.SpaceID;
    /// <summary>
    /// ManagementAddress must end in a slash, because "spaces/" follows it directly;
    /// GetEntryByFieldID needs the same of DeliveryAddress.
    /// </summary>
    public string baseServerPath => $"{baseServer}spaces/{Escaped(spaceID)}/";

    /// <summary>
    /// The outcome of the latest single request or merged listing; an absent node after a failure.
    /// </summary>
    public Json currentJSON { get; private set; } = "";
    public IReadOnlyList<Json> currentJSONList { get; private set; } = [];

    private string managementToken => connection.Settings.ManagementToken;
    private string deliveryToken => connection.Settings.DeliveryToken;
    /// <summary>
    /// Opens the query string with "?", so whatever is added after it must begin with "&amp;".
    /// </summary>
    private string accessToken => $"?access_token={Escaped(managementToken)}";

    public async Task<Json?> GetContentType(string contentTypeID) =>
        Taken(await connection.Get($"{baseServerPath}content_types/{Escaped(contentTypeID)}{accessToken}"), "GetContentType - Failed: ");

    public async Task<Json?> GetAllContentTypes() => Taken(await connection.Get($"{baseServerPath}content_types{accessToken}"), "");

    /// <summary>
    /// Tries up to six times, with a pause after each failed try. Each failure is logged, but just
    /// that of the last try, attempt 5, is added to the tally, so an entry that comes at the third
    /// try counts as no failure.
    /// </summary>
    public async Task<Json?> GetEntry(string entryID)
    {
        string path = $"{baseServerPath}entries/{Escaped(entryID)}";
        for (int attempt = 0; attempt < Tries; attempt++)
        {
            Say("Path: " + path);
            if (Taken(await connection.Get(path + accessToken), "GetEntry - Failed: ", counts: attempt == Tries - 1) is { } entry)
                return entry;
            Say("Waiting before another attempt...");
            await Task.Delay(connection.Pause);
            Say("Trying again");
        }
        return null;
    }

    /// <summary>Asks the delivery interface, which knows only what is published.</summary>
    public async Task<Json?> GetEntryByFieldID(string contentType, string idFieldName, string entryID, string locale, string selectString)
    {
        (Json page, string? error) = await connection.GetPage(
            $"{baseServerCDN}spaces/{Escaped(spaceID)}/entries/?fields.{Escaped(idFieldName)}={Escaped(entryID)}&include=0"
            + (selectString == "" ? "" : $"&select={selectString}") + Optional("content_type", contentType)
            + $"&access_token={Escaped(deliveryToken)}&locale={Escaped(locale)}");
        // The first match is taken even if there are several, unlike in QueryEntriesWithValue.
        return Result(page["items"][0], error, "WWW failed: ");
    }

    public async Task<IReadOnlyList<Json>?> GetAllEntriesWithContentType(string contentType, int limit = LargestPage)
    {
        string Address(int skip) => $"{baseServerPath}entries{accessToken}&content_type={Escaped(contentType)}&limit={limit}&skip={skip}";

        // A page that comes at the second try is no failure.
        List<Json>? entries = await connection.ListAll(Address, limit, text => Write(LogLevel.Error, text));
        // The listing logs through Write, which leaves the tally alone, so a listing that fails
        // for good is counted here, once.
        Tally.Failed += entries == null ? 1 : 0;
        currentJSONList = entries ?? [];
        return entries;
    }

    public async Task<Json?> GetAllEntriesOfType(
        string contentType, string field, string value, string locale, string selectString, int includes, int limit)
    {
        // An empty field or an empty value drops the filter, and the whole type is listed. Field
        // "id" with value "a b" gives "&fields.id=a%20b".
        string filter = field == "" ? "" : Optional($"fields.{Escaped(field)}", value);
        string Address(int skip, int size) =>
            $"{baseServerPath}entries/{accessToken}&select={selectString}&content_type={Escaped(contentType)}"
            + $"&include={includes}&skip={skip}{filter}{Optional("locale", locale)}&limit={size}";

        Json? merged = await connection.ListMerged(Address, limit, Error);
        currentJSON = merged ?? Json.None;
        return merged;
    }

    /// <summary>Several matches go into <see cref="currentJSONList"/> and read as none.</summary>
    public async Task<Json?> QueryEntriesWithValue(string contentType, string fieldName, string value, bool valueIsSubstring = false)
    {
        string filter = $"fields.{Escaped(fieldName)}{(valueIsSubstring ? "[match]" : "")}={Escaped(value)}";
        (Json page, string? error) =
            await connection.GetPage($"{baseServerPath}entries{accessToken}&content_type={Escaped(contentType)}&{filter}");
        IReadOnlyList<Json> items = page["items"].Items;
        // No match and several matches both come back as an absent node; this list tells them
        // apart, as it is empty unless there are several.
        currentJSONList = items.Count > 1 ? items : [];
        return Result(items.Count == 1 ? items[0] : Json.None, error, "QueryEntriesWithValue - Failed: ");
    }

    /// <summary>The new entry is not published.</summary>
    public async Task<Json?> CreateEntry(string contentType, Json entry)
    {
        ServiceAnswer answer = await Send(HttpMethod.Post, "entries", entry, contentType, version: null);
        if (Taken(answer.Error == null ? answer : answer with { Error = $"{answer.Error}: {answer.Text}" },
            "CreateEntry - Failed: ") is { } created)
        {
            // The service chooses the sys id of a posted entry, so it is taken from the answer.
            // SaveEntry checks it against this set, so that a new entry is counted as made and not
            // also as changed.
            made.Add(created.SysID());
            Tally.Made++;
            return created;
        }
        Say("ContentType: " + contentType);
        Say("Entry:\n" + entry);
        return null;
    }

    /// <summary>Saves and publishes. The caller's node loses its "sys".</summary>
    public async Task<Json?> SaveEntry(Json entry)
    {
        (string id, string type, string version) = (entry.SysID(), entry["sys"]["contentType"].SysID(), entry["sys"]["version"].Text);
        string path = $"entries/{Escaped(id)}";
        Say("path: " + baseServerPath + path);
        // The id, type and version had to be taken first, because they are gone from the node
        // after this. To save the same entry again, use the returned node or read it anew.
        entry.Remove("sys");
        if (Taken(await Send(HttpMethod.Put, path, entry, type, version), "SaveEntry - Failed: ") is not { } saved)
            return null;

        Say("SaveEntry - Completed Successfully");
        // Saving raises the version, so it is the saved node that must be published, not the
        // caller's. If publishing fails the result is null, although the saved fields stay in the
        // service as a draft.
        Json? published = await PublishEntry(saved);
        Tally.Changed += published == null || made.Contains(id) ? 0 : 1;
        return published;
    }

    /// <summary>
    /// Needs a node with its "sys", for the id and the version; the service refuses a version that
    /// is not the latest.
    /// </summary>
    public async Task<Json?> PublishEntry(Json entry) => Taken(
        await Send(HttpMethod.Put, $"entries/{Escaped(entry.SysID())}/published", null, null, entry["sys"]["version"].Text),
        "PublishEntry - Failed: ");

    /// <summary>
    /// Makes a value fit for one part of an address: "301690@" becomes "301690%40", and a "/" or
    /// "&amp;" in it cannot split the path or the query.
    /// </summary>
    private static string Escaped(string value) => Uri.EscapeDataString(value);

    private static string Optional(string parameter, string value) => value == "" ? "" : $"&{parameter}={Escaped(value)}";

    /// <summary>
    /// A null contentType, as in publishing, or a null version, as for a new entry, leaves out the
    /// header that belongs to it.
    /// </summary>
    private Task<ServiceAnswer> Send(HttpMethod method, string path, Json? body, string? contentType, string? version)
    {
        var request = new HttpRequestMessage(method, baseServerPath + path);
        // ByteArrayContent sets no content type by itself, so the request carries just the one
        // given below, if any. A request without a body sends a single space.
        request.Content = new ByteArrayContent(Encoding.UTF8.GetBytes(body?.ToString() ?? " "));
        request.Headers.Authorization = new AuthenticationHeaderValue("Bearer", managementToken);
        if (contentType != null)
        {
            request.Content.Headers.ContentType = new MediaTypeHeaderValue(BodyType);
            request.Headers.Add("X-Contentful-Content-Type", contentType);
        }
        if (version != null)
            request.Headers.Add("X-Contentful-Version", version);
        return connection.Send(request);
    }

    /// <summary>An answer that is no JSON object, such as a proxy's login page, is a failure.</summary>
    private Json? Taken(ServiceAnswer answer, string errorPrefix, bool counts = true)
    {
        // A body that cannot be parsed becomes an absent node and so fails the check for an object
        // below; an error that the answer brings with it goes before that check.
        Json node = Json.Parse(answer.Body) ?? Json.None;
        return Result(node, answer.Error ?? (node.Kind == JsonKind.Object ? null : "The answer is no record."), errorPrefix, counts);
    }

    /// <summary>
    /// With counts set to false a failure is still logged and still clears currentJSON, but stays
    /// out of the tally; GetEntry uses this while it has tries left.
    /// </summary>
    private Json? Result(Json node, string? error, string errorPrefix, bool counts = true)
    {
        currentJSON = error == null ? node : Json.None;
        if (error == null)
            return node;
        Tally.Failed += counts ? 1 : 0;
        Write(LogLevel.Error, errorPrefix + error);
        return null;
    }

    /// <summary>The one entry whose field has the value, or null. <paramref name="missing"/> is told when the service has none.</summary>
    private async Task<Json?> Find(string contentType, string field, string value, Action missing)
    {
        // Several entries with the value also read as absent, so missing is called for them too.
        Json? found = await QueryEntriesWithValue(contentType, field, value);
        if (found is { Exists: false })
            missing();
        return found is { Exists: true } ? found : null;
    }

    /// <summary>The same for a published entry of the first of these types that has one.</summary>
    private async Task<Json?> Fetch(string[] contentTypes, string field, string value, Action? missing = null, string selection = "")
    {
        foreach (string type in contentTypes)
        {
            // This finds the entry, but the delivery answer is for one language and lacks the
            // version that SaveEntry needs, so GetEntry then reads the whole entry from the
            // management interface.
            Json? found = await GetEntryByFieldID(type, field, value, English, selection);
            // A failed request ends the search without calling missing, since the entry may be of
            // the very type that could not be asked. An absent one moves on to the next type.
            if (found is not { Exists: false })
                return found == null ? null : await GetEntry(found.SysID());
        }
        if (missing == null)
            Error("UNKNOWN CONTENT TYPE FOR ID : " + value);
        missing?.Invoke();
        return null;
    }

    /// <summary>A run that was broken off may have left the entry behind unpublished, and must not be followed by a second one.</summary>
    private async Task<Json?> FindOrCreate(string contentType, Json body) =>
        await QueryEntriesWithValue(contentType, "id", body.ContentID()) switch
        {
            null => null,
            { Exists: true } known => known,
            _ => await CreateEntry(contentType, body),
        };
}
