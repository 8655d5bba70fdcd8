/*
 * Collects usage hits in first-in, first-out order and measures in seconds how long named
 * activities last. The queueing methods only append; dequeueAndSend passes on one hit per call,
 * and OnAppSleep passes on the rest. A running timer has its start in one table, pausing moves the
 * elapsed time to the other, and stopping turns the sum into a hit. OnAppWakeup and OnAppSleep
 * form a pair around each active period. The collections have no locks, so calls must not overlap
 * on different threads.
 */
namespace Veltis.Core;

/// <summary>Hits that can wait, and the timers of the time spent in the program.</summary>
public sealed class AnalyticsHitQueue
{
    public const string totalTimeKey = "Total Time";

    private const string CrashKey = "crashDetection";

    private readonly Queue<IAnalyticsHit> queue = [];

    /// <summary>When each running timer was started, and how many seconds each paused one has gathered.</summary>
    private readonly Dictionary<string, double> timers = [], savedTimers = [];

    /// <summary>
    /// Kept out of the queue while its count of answers still grows; null when no quiz is under
    /// way.
    /// </summary>
    private EventHit? currentQuiz;

    /// <summary>
    /// The timer that OnAppWakeup starts again, or "" for none. It outlives OnAppSleep, which stops
    /// timers without clearing it.
    /// </summary>
    public string activeTimer { get; set; } = "";

    internal IEnumerable<IAnalyticsHit> Waiting => queue;

    public void dequeueAndSend()
    {
        if (queue.Count > 0 && AssetStoreAnalytics.ga.IsReachable)
            queue.Dequeue().send();
    }

    public void OnAppSleep()
    {
        // Timers stop before the queue is emptied, so that their hits go out too. Paused ones
        // aren't in this table and keep their seconds.
        foreach (string key in timers.Keys.ToArray())
            stopTimerWithKey(key, clearActive: false);
        while (queue.TryDequeue(out IAnalyticsHit? hit))
            hit.send();
        // Must follow the loop, since it stores only what the client already holds.
        AssetStoreAnalytics.ga.KeepUnsent();
        Preferences.SetInt(CrashKey, 0);
    }

    public void OnAppWakeup()
    {
        startTimerWithKey(totalTimeKey, setActive: false);
        if (activeTimer != "")
            startTimerWithKey(activeTimer, setActive: false);
        // Still 1 when no OnAppSleep followed the last wakeup, so this is read before the flag is
        // set again.
        if (Preferences.GetInt(CrashKey) == 1)
            queue.Enqueue(new ExceptionHit("Possible crash detected: app did not shut down properly", isFatal: true));
        Preferences.SetInt(CrashKey, 1);

        queue.Enqueue(new AppViewHit("App Opened"));
        Add("App opens per user", "App Opened", AssetStoreAnalytics.ClientId);
        string category = AssetStoreAnalytics.SystemInfoCategory;
        Add(category, "UI Version", Preferences.GetInt("deviceType") == 1 ? "IPHONE" : "IPAD");
        Add(category, "Device Model", DeviceFacts.Model);
        Add(category, "OS Version", DeviceFacts.OperatingSystem);
        Add(category, "Active Language", Preferences.GetString("_qx_lang"));
        Add(category, "System Language", DeviceFacts.SystemLanguage);
    }

    public void startTimerWithKey(string key, bool setActive)
    {
        // A key that already runs keeps its first start, and doesn't become the active one either.
        if (timers.TryAdd(key, Clock.Time) && setActive)
            activeTimer = key;
    }

    public void pauseTimerWithKey(string key)
    {
        // Run from 10 to 25 and again from 40 to 45, a timer has gathered 15 + 5 = 20 seconds. A
        // key that isn't running changes nothing.
        if (timers.Remove(key, out double start))
            savedTimers[key] = savedTimers.GetValueOrDefault(key) + Clock.Time - start;
    }

    public void stopTimerWithKey(string key, bool clearActive)
    {
        pauseTimerWithKey(key);
        // Finds nothing, and queues nothing, for a key that was neither running nor paused.
        if (savedTimers.Remove(key, out double seconds))
            queue.Enqueue(new EventHit("Time per user (s)", key, AssetStoreAnalytics.ClientId, (int)Math.Round(seconds)));
        if (clearActive)
            clearActiveTimer();
    }

    public void clearActiveTimer() => activeTimer = "";

    public void queueMajorSectionHit(string section) => queue.Enqueue(new AppViewHit(section));

    public void queueQuarrowToolHit(string tool) => Add("Quarrow tool used", tool);

    public void queueSystemButtonHit(string button, bool activated)
    {
        queueQuarrowToolHit("System button");
        Add("System button used", button, PemrodAnalyticsWrapper.OnOrOff(activated));
    }

    public void queueViewCreation() => Add("Views", "View created");

    public void queueViewDeletion() => Add("Views", "View deleted");

    public void queueTourCreation() => Add("Tours", "Tour created");

    public void queueTourDeletion() => Add("Tours", "Tour deleted");

    public void queueRateData(string selection) => Add("Rating popup selection", selection);

    public void queueQuickviewSelectHit(string viewName) => Add("Quickview selected", viewName);

    public void queueMuscleActionSelectHit(string actionName) => Add("Muscle Action selected", actionName);

    public void queueFavoriteSelectHit(string type) => Add("Favorite selected", type);

    public void queueAnimationSelectHit(string animName) => Add("Animation selected", animName);

    public void queueRadiusBlastHit() => Add("Radius Blast", "Radius Blast Hit");

    public void setupQuizSelectHit(string quizName) => currentQuiz = new EventHit("Quiz selected", quizName, "Questions answered", 0);

    public void updateQuizSelectHit(int updateBy) =>
        currentQuiz = currentQuiz is null ? null : currentQuiz with { value = currentQuiz.value + updateBy };

    public void queueQuizSelectHit()
    {
        // Taken once: a second call queues nothing until another quiz is set up.
        if (currentQuiz is not null)
            queue.Enqueue(currentQuiz);
        currentQuiz = null;
    }

    private void Add(string category, string action, string label = "") => queue.Enqueue(new EventHit(category, action, label));
}
