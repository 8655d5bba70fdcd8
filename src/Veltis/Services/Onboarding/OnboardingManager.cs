namespace Veltis.Services;

/// <summary>Greets the user at the first start and after an update, opens the help's topics, and keeps the newsletter's reminder.</summary>
[MainScenePart]
public sealed partial class OnboardingManager : Singleton<OnboardingManager>
{
    public const string StartupTopicID = Constants.AppName + "_" + StartupMark + "_android", UpdateTopicID = StartupTopicID + "_update";
    public const string ReminderKey = "register_reminder_time_seconds", RegisterAskedKey = "onboarding_called_register_popup";

    /// <summary>In days.</summary>
    public const int registerReminderLength = 15;

    private const string StartupMark = "ob_startup";
    private const int Never = int.MaxValue;

    private string chosenFlagID = "";
    private bool initialized, registrationFromOnboarding;

    private static OnboardingScreenController Slides => OnboardingScreenController.Required;

    public static void Report(string label) => PemrodAnalyticsWrapper.doEventHit("Onboarding", "Onboarding Screen", label);

    /// <summary>Whole seconds since 1970, as the preferences keep a time.</summary>
    public static int SecondsIn(int days) => (int)Math.Min(Never, DateTimeOffset.UtcNow.AddDays(days).ToUnixTimeSeconds());

    public static void SetRegisterReminderDate() => Preferences.SetInt(ReminderKey, SecondsIn(registerReminderLength));

    public static void StopRegisterReminderDate()
    {
        Log.Message("Stopping Register Reminder Date");
        Preferences.SetInt(ReminderKey, Never);
    }

    public static void CheckRegisterReminder()
    {
        Log.Message("Check for newsletter popup");
        int due = Preferences.GetInt(ReminderKey, Never);
        if (!Newsletter.IsOffered || due == Never || SecondsIn(0) < due) return;
        StopRegisterReminderDate();
        PopupManager.Required.OpenRegistrationPopupWindow(KeepAnswer);
    }

    public static void linkToHelpSite()
    {
        Report("Support Forum (Onboarding)");
        OutsideLinks.OpenSupportPage(OutsideLinks.RequestFormPath);
    }

    public static void linkToVideos()
    {
        Report("YouTube Tutorials (Onboarding)");
        Host.OpenAddress(OutsideLinks.Find(OutsideLinks.VideosSetting)?.AbsoluteUri);
    }

    public bool IsInitialized() => initialized;

    public string GetTopicID() => chosenFlagID;

    public bool IsShowingStartupPanel() => chosenFlagID.Contains(StartupMark) && Slides.IsOpen();

    /// <summary>False, and nothing opens, for a topic that is not there or cannot be read.</summary>
    public bool activateOnboardingForTopic(string topicID, bool skippable)
    {
        chosenFlagID = topicID;
        return topicFileList.FirstOrDefault(entry => entry.id == topicID) is { } listed && loadOnboardTopic(listed.file, skippable);
    }

    /// <summary>Until a sign-up has arrived, the reminder holds: nobody could tell the user that it was lost on the way.</summary>
    public void StopRemindingAfter(Task<bool> signUp)
    {
        IEnumerator<Wait> WaitForArrival()
        {
            yield return Wait.For(signUp);
            if (signUp.Result) StopRegisterReminderDate();
        }
        StartTask(WaitForArrival());
    }

    /// <summary>The user has moved past a slide that has a callback, or past the last.</summary>
    public void PerformSlideAction(string callback)
    {
        Log.Message("PerformSlideAction: " + callback);
        if (callback == "end" || (callback == "end_if_not_startup" && !chosenFlagID.Contains(StartupMark)))
        {
            Report("Got it (Onboarding)");
            Slides.Close();
        }
        else if (callback == "newsletter_popup" && Newsletter.IsOffered && Preferences.GetInt(RegisterAskedKey) == 0)
        {
            Log.Message("newletter popup");
            registrationFromOnboarding = true;
            PopupManager.Required.OpenRegistrationPopupWindow(KeepAnswer);
            Slides.StartWaitingForRegistrationCallback();
            Preferences.SetInt(RegisterAskedKey, 1);
        }
        // Also for a callback that is not known: the first start has no other way out.
        else Slides.GoToNextSlide(ignoreCallback: true);
    }

    /// <summary>A slide that opened the sign-up moves on.</summary>
    public void FinishFromRegistrationPopup()
    {
        if (registrationFromOnboarding) Slides.StopWaitingForRegistrationCallback();
    }

    /// <summary>The slides have been closed, or none were due.</summary>
    internal static void FinishGreeting()
    {
        Preferences.SetInt(Constants.FirstTimeRunningAppPlayerPref, 0);
        Preferences.SetString(Constants.LastLaunchedVersionNumber, AssetStoreAnalytics.appVersion);
        Arrival.IsGreeting = false;
    }

    protected override void Wake() => Arrival.IsGreeting = Arrival.AsUser;

    protected override void Begin()
    {
        if (Arrival.AsUser) StartTask(FinishStartup());
    }

    private static void KeepAnswer(bool remind)
    {
        if (remind) SetRegisterReminderDate();
        else StopRegisterReminderDate();
        Required.FinishFromRegistrationPopup();
    }

    /// <summary>After the menu has opened, so that the slides are in front of it.</summary>
    private IEnumerator<Wait> FinishStartup()
    {
        yield return Wait.Until(() => MainMenuScreen.instance?.IsOpen() == true);
        showStartupPanel();
        yield return Wait.Until(() => SystemLoader.Required.finishedLoading);
        CheckRegisterReminder();
    }

    private void showStartupPanel()
    {
        string lastVersion = Preferences.GetString(Constants.LastLaunchedVersionNumber, "1.0.00");
        int firstRun = Preferences.GetInt(Constants.FirstTimeRunningAppPlayerPref, 1);
        Log.Message($"Onboarding Manager check variable: {Constants.FirstTimeRunningAppPlayerPref} | {firstRun}");
        string? due = firstRun == 1 ? StartupTopicID
            : QXHelperFunctions.LaterVersionNumber(AssetStoreAnalytics.appVersion, lastVersion) == -1 ? UpdateTopicID : null;
        if (due == null || !activateOnboardingForTopic(due, skippable: false)) FinishGreeting();
        initialized = true;
    }
}
