using System.Net;
using System.Text;

namespace ContentService;

/// <summary>
/// What came back for a request. The error text holds the status line and never a token; the body can be read either way.
/// </summary>
public sealed record ServiceAnswer(byte[] Body, string? Error)
{
    public string Text => Encoding.UTF8.GetString(Body);
}

/// <summary>The way to a content service, real or local, and the two kinds of paging that its clients share.</summary>
public sealed class ServiceConnection(ServiceSettings settings, HttpMessageHandler handler) : IDisposable
{
    /// <summary>Where the local service keeps its entries, if not in the folder that the content build fills.</summary>
    public const string FolderVariable = "VELTIS_CONTENT_FOLDER";

    private const int TriesForALaterPage = 5, PageShrinkage = 5;

    private readonly HttpClient client = new(handler);

    public ServiceSettings Settings => settings;

    public bool IsLocal => handler is LocalContentService;

    /// <summary>Between two tries of a request.</summary>
    public TimeSpan Pause { get; init; } = TimeSpan.FromSeconds(1);

    public static ServiceConnection To(ContentSpace space) => new(LocalContentService.Settings, new LocalContentService(space));

    /// <summary>The service that the environment names, else the local one.</summary>
    /// <exception cref="FormatException">The settings are incomplete.</exception>
    public static ServiceConnection FromEnvironment(Func<string, string?>? environment = null)
    {
        environment ??= Environment.GetEnvironmentVariable;
        if (ServiceSettings.Read(environment) is { } real)
            return new ServiceConnection(real, new SocketsHttpHandler { AutomaticDecompression = DecompressionMethods.All });
        return To(new ContentSpace(environment(FolderVariable) is { Length: > 0 } folder ? folder : ContentSpace.BuiltFolder));
    }

    public void Dispose() => client.Dispose();

    public Task<ServiceAnswer> Get(string address) => Uri.TryCreate(address, UriKind.Absolute, out Uri? uri)
        ? Send(new HttpRequestMessage(HttpMethod.Get, uri))
        : Task.FromResult(new ServiceAnswer([], "The address is not valid."));

    /// <summary>Never throws for what the network or the service does.</summary>
    public async Task<ServiceAnswer> Send(HttpRequestMessage request)
    {
        try
        {
            using HttpResponseMessage response = await client.SendAsync(request);
            byte[] body = await response.Content.ReadAsByteArrayAsync();
            return new ServiceAnswer(body, response.IsSuccessStatusCode ? null : StatusLine(response.StatusCode));
        }
        catch (Exception fault) when (fault is HttpRequestException or IOException or TaskCanceledException)
        {
            return new ServiceAnswer([], settings.WithoutTokens(fault.Message));
        }
        finally
        {
            request.Dispose();
        }
    }

    /// <summary>A collection answer. One without "items", such as a proxy's login page, is a failure and not an empty list.</summary>
    public async Task<(Json Page, string? Error)> GetPage(string address)
    {
        ServiceAnswer answer = await Get(address);
        return answer.Error != null ? (Json.None, answer.Error)
            : Json.Parse(answer.Body) is { } page && page["items"].Kind == JsonKind.Array ? (page, null)
            : (Json.None, "The answer is no list of records.");
    }

    /// <summary>The items of all pages, or null if one of them could not be had.</summary>
    public async Task<List<Json>?> ListAll(Func<int, string> addressAtSkip, int pageSize, Action<string> logError)
    {
        var items = new List<Json>();
        int skip = 0, total = 0, failures = 0;
        do
        {
            (Json page, string? error) = await GetPage(addressAtSkip(skip));
            if (error != null)
            {
                logError($"GetAllEntriesWithContentType - Failed: {error}");
                failures++;
                if (skip == 0 || failures == TriesForALaterPage)
                    return null;
                await Task.Delay(Pause);
                continue;
            }
            total = total == 0 ? page["total"].Int : total;
            items.AddRange(page["items"].Items);
            skip += pageSize;
            failures = 0;
        }
        while (skip < total);
        return items;
    }

    /// <summary>All pages merged into the first, in smaller pages where the service refuses large ones; null on failure.</summary>
    public async Task<Json?> ListMerged(Func<int, int, string> addressAtSkipAndSize, int pageSize, Action<string> logError)
    {
        ArgumentOutOfRangeException.ThrowIfNegativeOrZero(pageSize);
        Json? merged = null;
        int skip = 0;
        while (merged == null || skip < merged["total"].Int)
        {
            (Json page, string? error) = await GetPage(addressAtSkipAndSize(skip, pageSize));
            bool tooLarge = error?.Contains("400 Bad Request") == true;
            if (error == null)
            {
                merged = merged == null ? page : Merge(merged, page);
                skip += pageSize;
            }
            else if (tooLarge && pageSize > 1)
            {
                pageSize = Math.Max(pageSize - PageShrinkage, 1);
            }
            else
            {
                logError(tooLarge
                    ? "Pulling one entry is too much. Consider an alternate method. This is a HUGE red flag."
                    : $"WWW failed: {error}");
                return null;
            }
        }
        return merged;
    }

    // Servers word the reason as they like, and over HTTP/2 not at all.
    private static string StatusLine(HttpStatusCode status)
    {
        using var standard = new HttpResponseMessage(status);
        return $"{(int)status} {standard.ReasonPhrase}";
    }

    private static Json Merge(Json merged, Json page)
    {
        merged["items"] = Json.Array([.. merged["items"].Items, .. page["items"].Items]);
        if (page["includes"].Exists)
        {
            Json Joined(string kind) => Json.Array([.. merged["includes"][kind].Items, .. page["includes"][kind].Items]);
            merged["includes"] = Json.Object(("Entry", Joined("Entry")), ("Asset", Joined("Asset")));
        }
        return merged;
    }
}
