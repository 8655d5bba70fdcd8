/*
 * Checks which usage hits are recorded and which are posted, across launches, pauses, network
 * failures and opting out. Hits are collected from the client's static log, while Service stands
 * in for the network and keeps each posted form. The two can differ, since a hit may be logged
 * without reaching a service. State that outlives a launch, such as the client id and the crash
 * flag, lies in Preferences, which tests set before they launch.
 */
using System.Net;

namespace Tests.Core;

public class AnalyticsTests : WorldTest
{
    private const string Address = "https://stats.example.org/hit";

    private readonly Service service = new();
    private readonly List<SentHit> hits = [];

    public AnalyticsTests() => AnalyticsClient.Logged.Add(hits.Add);

    public override void Dispose()
    {
        // The log is static, so without this the list would go on collecting hits from later
        // tests. The new delegate equals the one added, because it has the same target and method.
        AnalyticsClient.Logged.Remove(hits.Add);
        base.Dispose();
    }

    /// <summary>
    /// One post needs all three: an https address, a property, and a user who has not opted out.
    /// </summary>
    [Theory]
    [InlineData(Address, "P1", false, 1)]
    [InlineData(Address, "P1", true, 0)]
    [InlineData(Address, null, false, 0)]
    [InlineData("http://stats.example.org/hit", "P1", false, 0)]
    [InlineData(null, "P1", false, 0)]
    public async Task AHitLeavesOnlyForASecureServiceThatWasSetAndNeverAfterOptingOut(string? address, string? property,
        bool optedOut, int posts)
    {
        // Eight characters are enough for the id to be kept, so it can be expected in the form.
        Preferences.SetString(AssetStoreAnalytics.clientIdPrefKey, "12345678");
        AssetStoreAnalytics.setPlayerPref_disableAnalyticsByUserOptOut(optedOut);
        Launch(new AnalyticsClient(address, property, service));

        PemrodAnalyticsWrapper.doEventHit("Content Box", "Fade & hide", "");
        await AssetStoreAnalytics.ga.Sending;

        // The empty label is left out, and spaces and the ampersand are encoded as in a web form.
        string form = $"property=P1&client=12345678&version={AssetStoreAnalytics.appVersion}&category=Content+Box&action=Fade+%26+hide";
        Assert.Equal(Enumerable.Repeat(form, posts), service.Forms);
    }

    [Fact]
    public async Task AServiceThatHangsHoldsNoFrameAndOneThatIsDownHoldsTheQueue()
    {
        var answer = new TaskCompletionSource();
        service.Answer = answer.Task;
        Launch(new AnalyticsClient(Address, "P1", service));
        Frames(3);
        // Three frames log three hits although the first post is still unanswered, so sending does
        // not block the frames.
        Assert.Equal(3, hits.Count);

        answer.SetException(new HttpRequestException("No network."));
        await AssetStoreAnalytics.ga.Sending;
        Frames(10);
        // After the failure, ten more frames neither log another hit nor try another post.
        Assert.Equal(3, hits.Count);
        Assert.Single(service.Forms);
    }

    [Fact]
    public async Task WhatCouldNotBeSentGoesOutAtTheNextStart()
    {
        service.Answer = Task.FromException(new HttpRequestException("No network."));
        new SceneObject("Analytics").Add(new AssetStoreAnalytics { googleAnalytics = new(Address, "P1", service) });
        await AssetStoreAnalytics.ga.Sending;
        PemrodAnalyticsWrapper.doEventHit("Tours", "Tour Created");
        // The pause comes before the reset, so that unsent hits can outlast this launch.
        Host.Paused.Raise(true);
        // Taken before the restart, so that hits logged by the second launch do not count.
        string[] reported = [.. hits.Select(hit => hit.ToString())];
        World.Reset();

        service.Answer = Task.CompletedTask;
        // Failed posts are in the list too and would spoil the count.
        service.Forms.Clear();
        Launch(new AnalyticsClient(Address, "P1", service));
        await AssetStoreAnalytics.ga.Sending;
        Assert.Equal(reported.Length, service.Forms.Count);
        Assert.Contains("action=ScreenResolution", service.Forms[0]);
        Assert.Contains(service.Forms, form => form.EndsWith("category=Tours&action=Tour+Created"));
    }

    /// <summary>
    /// The first id has seven characters and is replaced by 24 hexadecimal digits in groups of
    /// eight, upper, lower and upper case. A flag still at 1 means that the last run did not end
    /// properly, and "App Opened" is then not logged.
    /// </summary>
    [Theory]
    [InlineData("1234567", 1, false, true)]
    [InlineData("12345678", 0, true, false)]
    public void ALaunchKeepsAGoodClientIdAndNoticesACrash(string id, int flag, bool keepsId, bool crashed)
    {
        Preferences.SetString(AssetStoreAnalytics.clientIdPrefKey, id);
        Preferences.SetInt("crashDetection", flag);
        Launch();
        Frames();

        Assert.Matches(keepsId ? id : "^[0-9A-F]{8}[0-9a-f]{8}[0-9A-F]{8}$", Preferences.GetString(AssetStoreAnalytics.clientIdPrefKey));
        Assert.Equal(crashed ? [] : ["screen | App Opened"], hits.Select(hit => hit.ToString()));
        Assert.Equal(1, Preferences.GetInt("crashDetection"));
    }

    [Fact]
    public void TheDeviceIsReportedOnceAVersion()
    {
        new SceneObject("First").Add<AssetStoreAnalytics>();
        new SceneObject("Second").Add<AssetStoreAnalytics>();

        // The second component adds nothing to the 30 hits of the first.
        Assert.Equal(30, hits.Count);
        Assert.Equal(new SentHit(null, "SystemInfo_since_v" + AssetStoreAnalytics.appVersion, "ViewportSize", "1280x800"), hits[1]);
        // A zero is reported as a value, not treated as missing.
        Assert.Equal(("0", 0), (hits[10].Label, hits[10].Value));
    }

    [Fact]
    public void APauseReportsTheTimeOfEveryRunningTimerWithoutItsBreaks()
    {
        Launch();
        Frames();
        AnalyticsHitQueue queue = AssetStoreAnalytics.queue;
        queue.startTimerWithKey("Quiz", setActive: true);
        Seconds(2);
        queue.pauseTimerWithKey("Quiz");
        Seconds(5);
        // Resumes the paused timer, which counts on even though setActive is false.
        queue.startTimerWithKey("Quiz", setActive: false);
        Seconds(1);

        Host.Paused.Raise(true);

        // Quiz ran for 2 and 1 seconds, without the 5 of its break. The total includes them: 2 + 5
        // + 1 = 8.
        Assert.Equal([("Quiz", 3), ("Total Time", 8)],
            hits.Where(hit => hit.Category == "Time per user (s)").Select(hit => (hit.Action, hit.Value ?? 0)).Order());
        // Pausing clears the flag, so being closed from here on does not look like a crash.
        Assert.Equal(0, Preferences.GetInt("crashDetection"));
    }

    /// <summary>
    /// The result is 1 if the second version is later and -1 if the first is. Parts are compared as
    /// numbers, so 1.10 is later than 1.9.9. A part that is no number gives 0.
    /// </summary>
    [Theory]
    [InlineData("1.2.0", "1.3", 1)]
    [InlineData("1.10", "1.9.9", -1)]
    [InlineData("1.2.0", "1.2", -1)]
    [InlineData("1.2", "1.2.1", 0)]
    [InlineData("1.a", "1.0", 0)]
    [InlineData("", "1", 1)]
    public void VersionsAreComparedPartByPart(string first, string second, int later) =>
        Assert.Equal(later, QXHelperFunctions.LaterVersionNumber(first, second));

    /// <summary>
    /// Without a client, hits are logged but have no service to go to. The device report is
    /// switched off to keep its hits out of the counts.
    /// </summary>
    private static void Launch(AnalyticsClient? client = null) =>
        new SceneObject("Analytics").Add(new AssetStoreAnalytics { googleAnalytics = client ?? new(null, null), sendSystemInfo = false });

    private sealed class Service : HttpMessageHandler
    {
        public List<string> Forms { get; } = [];

        public Task Answer { get; set; } = Task.CompletedTask;

        protected override async Task<HttpResponseMessage> SendAsync(HttpRequestMessage request, CancellationToken cancellation)
        {
            // Kept before the answer is awaited, so posts that hang or fail are recorded as well.
            Forms.Add(await request.Content!.ReadAsStringAsync(cancellation));
            await Answer;
            return new HttpResponseMessage(HttpStatusCode.OK);
        }
    }
}
