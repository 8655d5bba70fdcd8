using System.Collections.Concurrent;
using System.Globalization;

namespace Veltis.Core;

/// <summary>A hit as it goes to the service: a screen view, or else an event.</summary>
public sealed record SentHit(string? Screen, string? Category = null, string? Action = null, string? Label = null, int? Value = null)
{
    public override string ToString() => Screen is null ? $"{Category} | {Action} | {Label}".TrimEnd() : $"screen | {Screen}";
}

/// <summary>
/// Takes hits to the analytics service, off the main thread. Without an https address and a property id, which is how the program
/// ships, nothing leaves the machine; nor does anything while the user has opted out.
/// </summary>
public sealed class AnalyticsClient(string? address, string? trackingID, HttpMessageHandler? transport = null)
{
    public const string AddressSetting = "VELTIS_ANALYTICS_ADDRESS", PropertySetting = "VELTIS_ANALYTICS_PROPERTY";

    private const string UnsentKey = "GoogleUniversalAnalytics_unsent";
    private const int MostWaiting = 1000;

    private static readonly TimeSpan PauseAfterFailure = TimeSpan.FromSeconds(30);

    private readonly Uri? service =
        Uri.TryCreate(address, UriKind.Absolute, out Uri? uri) && uri.Scheme == Uri.UriSchemeHttps && !string.IsNullOrEmpty(trackingID)
            ? uri
            : null;

    private readonly ConcurrentQueue<SentHit> waiting = [];
    private string clientId = "";
    private long nextTry;

    /// <summary>Raised for every hit that is taken, also when there is no service to send it to.</summary>
    public static Signal<SentHit> Logged { get; } = new();

    /// <summary>False for a while after the service could not be reached.</summary>
    public bool IsReachable => Environment.TickCount64 >= Volatile.Read(ref nextTry);

    /// <summary>Ends when all that was dispatched so far has gone out or failed.</summary>
    internal Task Sending { get; private set; } = Task.CompletedTask;

    // A redirect could lead to a plain connection or another host.
    private HttpClient Http => field ??= new(transport ?? new HttpClientHandler { AllowAutoRedirect = false });

    /// <summary>What an earlier run could not send goes first.</summary>
    public void StartSession(string id)
    {
        clientId = id;
        foreach (Json hit in (Json.Parse(Preferences.GetString(UnsentKey)) ?? Json.None).Items)
            Dispatch(new SentHit(hit[0].TextOrNull, hit[1].TextOrNull, hit[2].TextOrNull, hit[3].TextOrNull, hit[4].Exists ? hit[4].Int : null));
    }

    /// <summary>Stores what has not gone out yet, for the next run: this one may be about to end.</summary>
    public void KeepUnsent()
    {
        if (waiting.IsEmpty)
            Preferences.Delete(UnsentKey);
        else
            Preferences.SetString(UnsentKey, Json.Array(waiting.Select(hit =>
                Json.Array((Json[])[hit.Screen, hit.Category, hit.Action, hit.Label, hit.Value is { } value ? value : Json.None]))).ToString());
    }

    /// <summary>Logs the hit and dispatches it.</summary>
    public void Send(SentHit hit)
    {
        if (Preferences.GetInt(AssetStoreAnalytics.disableAnalyticsByUserOptOutPrefKey) == 1)
            return;
        Logged.Raise(hit);
        Dispatch(hit);
    }

    public void ForgetUnsent()
    {
        waiting.Clear();
        Preferences.Delete(UnsentKey);
    }

    private void Dispatch(SentHit hit)
    {
        if (service is null)
            return;
        if (waiting.Count < MostWaiting)
            waiting.Enqueue(hit);
        Sending = Sending.ContinueWith(_ => SendWaiting(), TaskScheduler.Default).Unwrap();
    }

    private async Task SendWaiting()
    {
        try
        {
            // A hit stays in line until the service has answered, so it is tried again with a later one.
            while (IsReachable && waiting.TryPeek(out SentHit? hit))
            {
                using var form = new FormUrlEncodedContent(FieldsOf(hit).Where(field => field.Value is not null));
                (await Http.PostAsync(service, form).ConfigureAwait(false)).Dispose();
                waiting.TryDequeue(out _);
            }
        }
        catch (Exception fault) when (fault is HttpRequestException or TaskCanceledException)
        {
            Volatile.Write(ref nextTry, Environment.TickCount64 + (long)PauseAfterFailure.TotalMilliseconds);
        }
    }

    private IEnumerable<KeyValuePair<string?, string?>> FieldsOf(SentHit hit) =>
    [
        new("property", trackingID), new("client", clientId), new("version", AssetStoreAnalytics.appVersion), new("screen", hit.Screen),
        new("category", hit.Category), new("action", hit.Action), new("label", hit.Label),
            new("value", hit.Value?.ToString(CultureInfo.InvariantCulture)),
    ];
}
