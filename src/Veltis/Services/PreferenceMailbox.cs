namespace Veltis.Services;

/// <summary>
/// Reads the preferences through which the platform and other components hand news to the program, and shows when it is busy.
/// </summary>
public sealed class PreferenceMailbox : Component
{
    public const string PlayedMovieKey = "_playedMovie", RatingAnswerKey = "triggerAnalyticsHit";

    private const string Path = "universal_assets/prefabs/CanvasPrefabs/Shared/Busy Sign";

    /// <summary>What is over sooner shows no sign, and so the sign is in no picture that is captured meanwhile.</summary>
    private const float PatienceSeconds = 0.4f;

    private static readonly Dictionary<string, string> RatingLabels = new()
    {
        ["rate_ignore"] = "Register: Ignore",
        ["rate_accept"] = "Register: Rate",
        ["rate_remind"] = "Register: Remind",
    };

    private float busySeconds;

    public required SceneObject busySign { get; init; }

    protected override void Wake()
    {
        Preferences.KeepInMemory(PlayedMovieKey, RatingAnswerKey);
        Preferences.SetString(RatingAnswerKey, "");
    }

    protected override void Step()
    {
        if (Preferences.GetInt(PlayedMovieKey) == 1)
        {
            Preferences.SetInt(PlayedMovieKey, 0);
            SlidingScreens.ReportFront();
        }
        if (Preferences.GetString(RatingAnswerKey) is not "" and var answer)
        {
            Preferences.SetString(RatingAnswerKey, "");
            if (RatingLabels.TryGetValue(answer, out string? label)) PemrodAnalyticsWrapper.doEventHit("Onboarding behavior",
                "Register pop-up", label);
            else Log.Warning("Unknown analytics hit type");
        }
        busySeconds = BusySign.IsAskedFor && SystemLoader.Required.finishedLoading ? busySeconds + Clock.Delta : 0;
        busySign.SetActive(busySeconds > PatienceSeconds);
    }

    [Template(Path), CanvasPart(Order = CanvasOrder.Overlays)]
    private static SceneObject Build()
    {
        var root = new SceneObject("Preference Mailbox").AsUi().Stretch().InLayer(UiLayers.Alerts);
        var sign = root.AddPanel("Busy Sign").Sized(2 * Metrics.LargeIcon).Passive().Hidden();
        sign.AddSpinner();
        return root.Object.Add(new PreferenceMailbox { busySign = sign.Object }).Object;
    }
}
