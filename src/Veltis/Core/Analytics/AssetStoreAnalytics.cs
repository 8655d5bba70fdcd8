/*
 * Reports usage to an analytics client: static methods wrap a screen name or an event in a hit and
 * send it through one shared client. Waking makes sure of a client id before it starts the
 * session, then replaces the queue and sends the device facts if this version has no mark yet.
 * Each step may report a pen and then works the queue, which also hears of pauses and returns.
 * Preferences carry the id, opt-out and marks between runs.
 */
namespace Veltis.Core;

/// <summary>Starts the analytics session, reports the device once a version, and lets one queued hit go in each frame.</summary>
[MainScenePart]
public sealed class AssetStoreAnalytics : Singleton<AssetStoreAnalytics>
{
    public const string clientIdPrefKey = "GoogleUniversalAnalytics_clientID";
    public const string systemInfoCategory = "SystemInfo_since_v";
    public const string disableAnalyticsByUserOptOutPrefKey = "GoogleUniversalAnalytics_optOut";

    private const string KeyPrefix = "GoogleUniversalAnalytics_", StylusCheckedKey = "AlreadyCheckedStylus";
    private const int ShortestClientId = 8;

    private static readonly AnalyticsClient NoService = new(null, null);

    public static AssetStoreAnalytics? Instance => instance;

    /// <summary>
    /// While no component exists, this gives a client with neither address nor property, so callers
    /// need no null check.
    /// </summary>
    public static AnalyticsClient ga => instance?.googleAnalytics ?? NoService;

    public static AnalyticsHitQueue queue { get; private set; } = new();

    public static string appVersion { get; } = typeof(AssetStoreAnalytics).Assembly.GetName().Version!.ToString(fieldCount: 3);

    public string? trackingID { get; } = Environment.GetEnvironmentVariable(AnalyticsClient.PropertySetting);

    public AnalyticsClient googleAnalytics
    {
        get => field ??= new(Environment.GetEnvironmentVariable(AnalyticsClient.AddressSetting), trackingID);
        init;
    }

    public bool useOfflineCache { get; init; } = true;
    public bool sendSystemInfo { get; init; } = true;
    public bool sendExceptions { get; init; } = true;

    /// <summary>The last error in the log. It is kept and never sent.</summary>
    internal string LastError { get; private set; } = "";

    internal static string SystemInfoCategory => systemInfoCategory + appVersion;

    internal static string ClientId => Preferences.GetString(clientIdPrefKey);

    public static void changeScreen(string newScreenName) => ga.Send(new SentHit(newScreenName));

    /// <summary>
    /// A negative value, such as EventHit.NoValue, goes out as null; 0 is kept, since it is a real
    /// answer.
    /// </summary>
    public static void sendSystemInfoEvent(string eventCategory, string eventAction, string? eventLabel, int eventValue) =>
        ga.Send(new SentHit(null, eventCategory, eventAction, eventLabel, eventValue < 0 ? null : eventValue));

    public static int getPOSIXTime() => (int)DateTimeOffset.UtcNow.ToUnixTimeSeconds();

    /// <summary>
    /// The choice is flushed before unsent hits are dropped; opting in again drops nothing.
    /// </summary>
    public static void setPlayerPref_disableAnalyticsByUserOptOut(bool analyticsDisabled)
    {
        Preferences.SetInt(disableAnalyticsByUserOptOutPrefKey, analyticsDisabled ? 1 : 0);
        Preferences.Flush();
        if (analyticsDisabled)
            ga.ForgetUnsent();
    }

    protected override void Wake()
    {
        // Time, random number and device hash give eight hex digits each, 24 in all. A stored id
        // of eight or more characters is kept across launches.
        if (ClientId.Length < ShortestClientId)
            Preferences.SetString(clientIdPrefKey, $"{getPOSIXTime():X8}{Random.Shared.Next():x8}{DeviceFacts.Hash():X8}");
        ga.StartSession(ClientId);
        queue = new AnalyticsHitQueue();
        if (sendSystemInfo && useOfflineCache && !Preferences.Has(KeyPrefix + SystemInfoCategory))
        {
            foreach ((string action, string label, int value) in DeviceFacts.All())
                sendSystemInfoEvent(SystemInfoCategory, action, label, value);
            ga.KeepUnsent();
            // Marked only after the facts are handed over: if that throws, the next launch tries
            // again.
            Preferences.SetInt(KeyPrefix + SystemInfoCategory, getPOSIXTime());
        }
        if (sendExceptions)
            Log.Written.Add(this, line => LastError = line.Level == LogLevel.Error ? line.Text : LastError);
        Host.Paused.Add(this, OnPaused);
    }

    /// <summary>The launch counts as a return from a pause.</summary>
    protected override void Begin() => OnPaused(false);

    protected override void Step()
    {
        if (Preferences.GetInt(Constants.UsingStylusPlayerPref) == 1 && Preferences.GetInt(StylusCheckedKey) == 0)
        {
            // Set before sending, this limits the pen report to one until OnPaused(false) clears
            // it.
            Preferences.SetInt(StylusCheckedKey, 1);
            sendSystemInfoEvent(SystemInfoCategory, "Using Pencil", "yes", 1);
        }
        queue.dequeueAndSend();
    }

    private static void OnPaused(bool paused)
    {
        if (paused)
        {
            queue.OnAppSleep();
            return;
        }
        Preferences.SetInt(StylusCheckedKey, 0);
        queue.OnAppWakeup();
    }
}
