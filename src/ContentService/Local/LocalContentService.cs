/*
 * Stands in for the network below an HttpClient. SendAsync reads the body, locks and refreshes the
 * space, and lets Route choose the answer: Media for files, EntryQuery for entries and assets,
 * ContentTypes for the types, Create and Change for writing. The token decides whether a request
 * may write and whether it sees current or published fields. Refusals come back as status codes,
 * whereas faults of format or disk are thrown as HttpRequestException.
 */
using System.Collections.Specialized;
using System.Globalization;
using System.Net;
using System.Text;
using System.Web;

namespace ContentService.Local;

/// <summary>
/// Answers the delivery and the management requests of a content service in process, from a <see cref="ContentSpace"/>.
/// As there, the token tells which of the two a request is meant for.
/// </summary>
public sealed class LocalContentService(ContentSpace space) : HttpMessageHandler
{
    public const string MediaHost = "media.content.invalid";

    private const string VersionHeader = "X-Contentful-Version", TypeHeader = "X-Contentful-Content-Type";

    /// <summary>Names that lead nowhere on a network, and tokens that guard nothing.</summary>
    public static ServiceSettings Settings { get; } = new()
    {
        DeliveryAddress = "https://delivery.content.invalid/",
        ManagementAddress = "https://management.content.invalid/",
        SpaceID = "localcontent",
        DeliveryToken = "local-delivery",
        ManagementToken = "local-management",
    };

    /// <summary>The space and the tokens that it answers to.</summary>
    public ServiceSettings Accepted { get; init; } = Settings;

    /// <summary>Larger pages are refused.</summary>
    public int LargestPage { get; init; } = 1000;

    protected override async Task<HttpResponseMessage> SendAsync(HttpRequestMessage request, CancellationToken cancellationToken)
    {
        // The body is read before the lock, since nothing can be awaited inside one. A body that
        // cannot be parsed counts as none, and HoldsFields then refuses it where fields are
        // needed.
        Json body = request.Content == null
            ? Json.None
            : Json.Parse(await request.Content.ReadAsByteArrayAsync(cancellationToken)) ?? Json.None;
        try
        {
            // Requests to the same space run one after another, even through several handlers.
            // Without this, another request could save between the version check in Change and its
            // own Save.
            lock (space)
            {
                space.Refresh();
                return Route(request, body);
            }
        }
        catch (Exception fault) when (fault is FormatException || SafeFile.IsDiskFault(fault))
        {
            // ServiceConnection.Send catches this type and turns it into an error answer; a
            // FormatException would pass through it to the caller.
            throw new HttpRequestException(fault.Message, fault);
        }
    }

    /// <summary>
    /// A missing header gives "", which Create refuses as a bad request and Change as a conflict,
    /// because no version is written that way.
    /// </summary>
    private static string Header(HttpRequestMessage request, string name) =>
        request.Headers.TryGetValues(name, out var values) ? values.First() : "";

    private static HttpResponseMessage Answer(Json body, HttpStatusCode status = HttpStatusCode.OK) =>
        new(status) { Content = new StringContent(body.ToString(), Encoding.UTF8, "application/json") };

    private static HttpResponseMessage Refusal(HttpStatusCode status) =>
        Answer(Json.Object(("sys", Json.Object(("type", "Error"), ("id", status.ToString())))), status);

    private static HttpResponseMessage Found(Json? body) => body == null ? Refusal(HttpStatusCode.NotFound) : Answer(body);

    /// <summary>
    /// Each field must map locales to values, so {"name": "x"} is refused. An empty set of fields
    /// passes.
    /// </summary>
    private static bool HoldsFields(Json body) =>
        body["fields"].Kind == JsonKind.Object && body["fields"].Members.All(field => field.Value.Kind == JsonKind.Object);

    private HttpResponseMessage Route(HttpRequestMessage request, Json body)
    {
        Uri address = request.RequestUri!;
        // Splitting comes before unescaping, so an escaped slash stays within its segment: "a%2Fb"
        // is one segment, "a/b".
        string[] path = [.. address.AbsolutePath.Split('/', StringSplitOptions.RemoveEmptyEntries).Select(Uri.UnescapeDataString)];
        // Media is settled by host and last segment, before token and space are looked at.
        if (address.Host == MediaHost)
            return Media(path.LastOrDefault(""));

        NameValueCollection parameters = HttpUtility.ParseQueryString(address.Query);
        string? token = request.Headers.Authorization?.Parameter ?? parameters["access_token"];
        // The management token may be empty in the settings, and an empty token in a request must
        // not match it.
        bool manages = token != "" && token == Accepted.ManagementToken;
        // The delivery token serves GET only; any other method needs the management token.
        if (!manages && (token != Accepted.DeliveryToken || request.Method != HttpMethod.Get))
            return Refusal(HttpStatusCode.Unauthorized);
        if (path is not ["spaces", string spaceID, .. string[] rest] || spaceID != Accepted.SpaceID)
            return Refusal(HttpStatusCode.NotFound);

        var query = new EntryQuery(space, parameters, manages);
        // The order of the arms matters. The first guards every GET below it, and the check of the
        // fields stands before Create and Change. A page above LargestPage gets status 400, on
        // which ServiceConnection.ListMerged retries with a smaller one: at the default of 1000, a
        // size of 1003 is refused and 998 is accepted. Publishing needs no body. A single entry
        // asked for with the delivery token falls through to "not found".
        return (request.Method.Method, rest) switch
        {
            ("GET", _) when !query.IsValid || query.Limit > LargestPage => Refusal(HttpStatusCode.BadRequest),
            ("GET", ["entries" or "assets"]) => Answer(query.Page(ofAssets: rest[0] == "assets")),
            ("GET", ["entries", string id]) when manages => Found(space.Find(id) is { IsAsset: false } entry ? query.Show(entry) : null),
            ("GET", ["content_types"]) => Answer(Json.Object(("items", Json.Array(ContentTypes.Of(space))))),
            ("GET", ["content_types", string id]) => Found(ContentTypes.Of(space).FirstOrDefault(type => type["sys"]["id"].Text == id)),
            ("POST" or "PUT", ["entries"] or ["entries", _]) when !HoldsFields(body) => Refusal(HttpStatusCode.UnprocessableEntity),
            ("POST", ["entries"]) => Create(Header(request, TypeHeader), body["fields"], query),
            ("PUT", ["entries", string id]) => Change(id, request, query, entry => entry.Changed(body["fields"])),
            ("PUT", ["entries", string id, "published"]) => Change(id, request, query, entry => entry.Published()),
            _ => Refusal(HttpStatusCode.NotFound),
        };
    }

    private HttpResponseMessage Media(string fileName) =>
        space.FindMedia(fileName) is { } bytes
            ? new(HttpStatusCode.OK) { Content = new ByteArrayContent(bytes) }
            : Refusal(HttpStatusCode.NotFound);

    private HttpResponseMessage Create(string contentType, Json fields, EntryQuery query)
    {
        if (contentType == "")
            return Refusal(HttpStatusCode.BadRequest);
        // The id is made here, as 32 hexadecimal digits without hyphens; the client learns it from
        // the answer.
        var entry = Entry.Draft(contentType, Guid.CreateVersion7().ToString("N"), fields);
        space.Save(entry);
        return Answer(query.Show(entry), HttpStatusCode.Created);
    }

    /// <summary>
    /// The client must name the version that it last saw. If the entry is at 4 and the header says
    /// 3, the answer is a conflict and nothing is saved. The answer shows the changed entry, whose
    /// version the next change has to name.
    /// </summary>
    private HttpResponseMessage Change(string id, HttpRequestMessage request, EntryQuery query, Func<Entry, Entry> change)
    {
        if (space.Find(id) is not { } entry)
            return Refusal(HttpStatusCode.NotFound);
        if (Header(request, VersionHeader) != entry.Version.ToString(CultureInfo.InvariantCulture))
            return Refusal(HttpStatusCode.Conflict);
        Entry changed = change(entry);
        space.Save(changed);
        return Answer(query.Show(changed));
    }
}
