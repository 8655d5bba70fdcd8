/*
 * Gives tests a downloader and a connection that work on an in-memory content space instead of a
 * network service. Each request passes through Wire, which records it and asks Fault for a status.
 * A status is returned at once as an empty response, while null lets the request go on to the
 * local service. Tests fill Space first, run a download, then read the saved files from the
 * scratch folder.
 */
using System.Net;
using ContentService;
using ContentService.Downloads;
using ContentService.Local;

namespace Tests.ContentService;

/// <summary>A downloader on a local service whose requests can be seen and made to fail.</summary>
public abstract class ServiceTest : WorldTest
{
    protected ServiceTest()
    {
        // Wire wraps the local service, so a fault hides it completely. The zero pause keeps
        // repeated attempts from slowing the tests.
        Connection =
            new(LocalContentService.Settings, new Wire(this) { InnerHandler = new LocalContentService(Space) }) { Pause = TimeSpan.Zero };
        Downloader =
            new(Connection) { DataFolder = new(Path.Combine(Scratch, "data")), StorageFolder = new(Path.Combine(Scratch, "storage")) };
    }

    protected ContentSpace Space { get; } = new();
    protected ServiceConnection Connection { get; }
    protected ContentfulDownloader Downloader { get; }

    /// <summary>Path and query of each request so far.</summary>
    protected List<string> Requests { get; } = [];

    /// <summary>Answers in the service's place where it gives a status.</summary>
    protected Func<string, HttpStatusCode?> Fault { get; set; } = _ => null;

    protected static string[] Messages => [.. Log.Recent.Where(line => line.Level == LogLevel.Message).Select(line => line.Text)];

    /// <summary>
    /// Sorted and with forward slashes, so that comparisons do not depend on the platform. A
    /// missing scratch folder counts as no files.
    /// </summary>
    protected string[] Files => Directory.Exists(Scratch)
        ? [.. Directory.GetFiles(Scratch, "*", SearchOption.AllDirectories)
            .Select(file => Path.GetRelativePath(Scratch, file).Replace('\\', '/')).Order()]
        : [];

    protected static Json Link(string id) => Entry.LinkTo(id);

    protected static Json Links(params string[] ids) => Entry.LinksTo(ids);

    /// <summary>An entry whose content id is its entry id.</summary>
    protected Entry Add(string type, string id, params (string Field, Json Value)[] fields) =>
        Space.Add(fields.Aggregate(new Entry(type, id).With("id", id), (entry, field) => entry.With(field.Field, field.Value)));

    /// <summary>An asset whose file holds its own name.</summary>
    protected Json Asset(string fileName)
    {
        Space.AddMedia(fileName, System.Text.Encoding.UTF8.GetBytes(fileName));
        return Space.Add(new Entry(Entry.AssetType, fileName).With("file", Entry.AssetFile(fileName))).Link;
    }

    /// <summary>
    /// Replaces any earlier fault, so only the last part given fails.
    /// </summary>
    protected void FailOn(string part) => Fault = request => request.Contains(part) ? HttpStatusCode.InternalServerError : null;

    protected string Saved(string path) => File.ReadAllText(Path.Combine(Scratch, "data", path));

    protected Json SavedFields(string path) => Json.Parse(Saved(path))!["fields"];

    private sealed class Wire(ServiceTest test) : DelegatingHandler
    {
        protected override Task<HttpResponseMessage> SendAsync(HttpRequestMessage request, CancellationToken cancellationToken)
        {
            // Recorded before Fault is asked, so failed requests are listed too and Fault can
            // count the current one.
            test.Requests.Add(request.RequestUri!.PathAndQuery);
            return test.Fault(test.Requests[^1]) is { } status
                ? Task.FromResult(new HttpResponseMessage(status))
                : base.SendAsync(request, cancellationToken);
        }
    }
}
