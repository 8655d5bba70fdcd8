/*
 * Counts how often content is used and opens the rating prompt when enough uses and enough time
 * have gathered for the running version. Wake starts the count, Begin ties IncrementRateCounter to
 * guiMenu's contentUsed, and CheckRateCounter opens AndroidRateUsPrompt. The prompt's buttons all
 * end in its Answer method, which calls back here to restart the count or end it for this version.
 * The state lies in three preferences, so it outlives the program's run. The newsletter dialog is
 * separate and keeps its reminder date in OnboardingManager.
 */
namespace Veltis.Services;

/// <summary>Counts the uses of content, and asks for a rating once a version when there is a page to give it on.</summary>
[MainScenePart]
public sealed class RateRegisterDialogBox : Component
{
    public const string rateCounterKey = "_RateCounter", rateTimerKey = "_RateTimer", rateCounterVersionKey = "_RateCounterVersion";
    public const int DAYS_TO_WAIT_UNTIL_REMINDING = 3;

    private const int UsesUntilAsking = 25;

    /// <summary>
    /// DisableRateCounter stores the current version under this key, so a final answer holds until
    /// appVersion changes.
    /// </summary>
    public static bool IsRateActive() => IsActive(rateCounterVersionKey);

    /// <summary>What is stored under the key is not this version.</summary>
    public static bool IsActive(string key) => Preferences.GetString(key) != AssetStoreAnalytics.appVersion;

    public static void ResetRateCounter()
    {
        Preferences.SetInt(rateCounterKey, 0);
        // A moment, not a length of time: CheckRateCounter compares it with SecondsIn(0).
        Preferences.SetInt(rateTimerKey, OnboardingManager.SecondsIn(DAYS_TO_WAIT_UNTIL_REMINDING));
    }

    public static void IncrementRateCounter()
    {
        Preferences.SetInt(rateCounterKey, Preferences.GetInt(rateCounterKey) + 1);
        CheckRateCounter();
    }

    public static void CheckRateCounter()
    {
        // The 24th use does nothing, the 25th may ask. A missing timer reads as int.MaxValue,
        // which keeps the prompt shut.
        bool isDue = IsRateActive() && Preferences.GetInt(rateCounterKey) >= UsesUntilAsking
            && OnboardingManager.SecondsIn(0) >= Preferences.GetInt(rateTimerKey, int.MaxValue);
        // Neither opening the prompt nor lacking a review page touches the count, so the next use
        // checks again until an answer is given.
        if (isDue && OutsideLinks.Find(DialogManager.ReviewPageSetting) != null) AndroidRateUsPrompt.instance?.Open();
    }

    public static void DisableRateCounter()
    {
        // With the version stored, IsRateActive turns false. The deleted timer is what lets Wake
        // start afresh under the next version.
        Preferences.SetString(rateCounterVersionKey, AssetStoreAnalytics.appVersion);
        Preferences.Delete(rateCounterKey);
        Preferences.Delete(rateTimerKey);
    }

    /// <param name="response">Above 0 for a rating, below for a refusal, 0 for a reminder.</param>
    public static void RateUsAnalytics(int response) =>
        PemrodAnalyticsWrapper.doEventHit("Rate Us pop-up", response > 0 ? "Rate: Rate" : response < 0 ? "Rate: Ignore" : "Rate: Remind");

    public static void StopRegisterCounting() => OnboardingManager.StopRegisterReminderDate();

    public static void ResetRegisterCounter() => OnboardingManager.SetRegisterReminderDate();

    /// <summary>The newsletter's sign-up as a pair of plain dialogs.</summary>
    /// <param name="buttonCallback">Is told the text of the button that was pressed.</param>
    public static void LaunchRegisterDialog(Action<string>? buttonCallback)
    {
        // Here buttonCallback is not called at all.
        if (!Newsletter.IsOffered) return;
        DialogManager.ShowRegisterDialog("", LocalizationManager.Text("register_email"), "", Register, (pressed, _, _, accept) =>
        {
            // Any button but the accepting one counts as a refusal and ends the reminders; the
            // accepting one is left to Register.
            if (pressed != accept)
            {
                StopRegisterCounting();
                Report("Ignore");
            }
            buttonCallback?.Invoke(pressed);
        });
    }

    protected override void Wake()
    {
        // Only without a timer: otherwise each start would clear the count and push the waiting
        // time back.
        if (IsRateActive() && !Preferences.Has(rateTimerKey)) ResetRateCounter();
    }

    protected override void Begin() => guiMenu.Required.contentUsed.Add(this, IncrementRateCounter);

    private static void Register(string email)
    {
        // The reminder is set again before the address is looked at, so an unusable entry still
        // leads to a later reminder. Only a real one goes on to StopRemindingAfter.
        ResetRegisterCounter();
        if (email is "" or "Email") return;
        Report("Register");
        OnboardingManager.Required.StopRemindingAfter(Newsletter.Subscribe(email, productField: "quarrow_2017_ios"));
    }

    private static void Report(string answer) => PemrodAnalyticsWrapper.doEventHit("Register pop-up", "Register: " + answer);
}

/// <summary>The request for a rating.</summary>
public sealed class AndroidRateUsPrompt : WarningUIScreen
{
    private const string Path = "universal_assets/prefabs/CanvasPrefabs/Shared/Rate Us Prompt", BackEntry = "rate_us";

    public static AndroidRateUsPrompt? instance { get => field.Alive() ? field : null; private set; }

    public override void Open()
    {
        // A prompt that is already up must not push a second back entry; one that is leaving may
        // be opened again.
        if (IsOpen() && !IsLeaving) return;
        base.Open();
        // Going back counts as "remind me". Answer removes the entry under the same name.
        AndroidBackButtonStack.Instance.PushCallback(BackEntry, RemindMeButtonPressed, () => !IsAnimating());
    }

    public void RateItButtonPressed()
    {
        guiMenu.Required.RateUsButton();
        Answer(1);
    }

    public void NoThanksButtonPressed() => Answer(-1);

    public void RemindMeButtonPressed() => Answer(0);

    /// <summary>Not while it slides in: the press that counted may have been the first half of a double click.</summary>
    public void OutsideSpacePressed()
    {
        if (!IsAnimating()) RemindMeButtonPressed();
    }

    protected override void Wake()
    {
        instance = this;
        Ask("rate_title", "rate_text", OutsideSpacePressed);
        Card.AddUpperRowBottomBarButton("remind_me", false, RemindMeButtonPressed);
        Card.AddBottomBarButton("rate_no", false, NoThanksButtonPressed);
        Card.AddBottomBarButton("rate_it", true, RateItButtonPressed);
    }

    [Template(Path), CanvasPart(Order = CanvasOrder.Overlays)]
    private static SceneObject Build() => Build<AndroidRateUsPrompt>("Rate Us Prompt");

    private void Answer(int response)
    {
        // A second press while the prompt slides out is dropped, so one opening gives one answer.
        if (IsLeaving) return;
        // 0 starts a new count and a new wait of three days; 1 and -1 both end the asking for this
        // version.
        if (response == 0) RateRegisterDialogBox.ResetRateCounter();
        else RateRegisterDialogBox.DisableRateCounter();
        RateRegisterDialogBox.RateUsAnalytics(response);
        AndroidBackButtonStack.Instance.Remove(BackEntry);
        Close();
    }
}
