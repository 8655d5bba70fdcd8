namespace Veltis.Startup;

/// <summary>Decides how the program begins: with a link, afresh, where the user left, or with the question which of the two.</summary>
[MainScenePart]
public sealed class StartupScreen : Singleton<StartupScreen>
{
    private const string HitCategory = "Restore Session Popup";

    private bool isOpen = true, isFirstRun, remembersChoice;

    private static SaveStateManager Resume => SaveStateManager.Required;

    private static bool Asks => Preferences.GetInt(Constants.ResumeAskAtStartupPlayerPref, 1) == 1;

    /// <summary>Until the decision has been made.</summary>
    public bool IsOpen() => isOpen;

    public void Initialize()
    {
        Log.Message($"Startup Screen check variable: {Constants.FirstTimeRunningAppPlayerPref} | {(isFirstRun ? 1 : 0)}");
        if (!isFirstRun && Asks)
        {
            PopupManager.Required.OpenStartupPopupWindow(YesButton, NoButton, RememberMyChoiceToggle);
            return;
        }
        if (!isFirstRun && Preferences.GetInt(Constants.ResumeLastSessionPlayerPref) == 1) Resume.Load();
        else Resume.ResetAndLoad();
        Close();
    }

    public void YesButton()
    {
        KeepChoice(resumes: true);
        PemrodAnalyticsWrapper.doEventHit(HitCategory, "Yes button");
        Close();
        Resume.Load();
    }

    public void NoButton()
    {
        KeepChoice(resumes: false);
        PemrodAnalyticsWrapper.doEventHit(HitCategory, "No button");
        Close();
        Resume.ResetAndLoad();
    }

    /// <summary>It counts with the answer: whoever closes the program instead has chosen nothing.</summary>
    public void RememberMyChoiceToggle(bool val) => remembersChoice = val;

    public void Close()
    {
        isOpen = false;
        Preferences.SetInt(Constants.FirstTimeRunningAppPlayerPref, 0);
    }

    // Read before the first-run slides clear it.
    protected override void Wake() => isFirstRun = Preferences.GetInt(Constants.FirstTimeRunningAppPlayerPref, 1) == 1;

    protected override void Begin()
    {
        if (Arrival.AsUser) StartTask(Decide());
        else
        {
            isOpen = false;
            Resume.SkipLoad();
        }
    }

    private void KeepChoice(bool resumes)
    {
        Preferences.SetInt(Constants.ResumeAskAtStartupPlayerPref, remembersChoice ? 0 : 1);
        Preferences.SetInt(Constants.ResumeLastSessionPlayerPref, remembersChoice && resumes ? 1 : 0);
        Preferences.SetInt(Constants.ResumeStartNewSessionPlayerPref, remembersChoice && !resumes ? 1 : 0);
    }

    /// <summary>A link that opens nothing must not cost the user the last session: the decision follows its notice.</summary>
    private IEnumerator<Wait> Decide()
    {
        yield return Wait.Until(() => SystemLoader.Required.finishedLoading && ViewLoader.Required.doneLoading
            && FavoritesManager.Required.doneLoading && !Arrival.IsGreeting);
        while (isOpen)
        {
            if (!AndroidShareLinkHandler.HasPendingLink)
            {
                Initialize();
                yield return Wait.Until(() => !isOpen || AndroidShareLinkHandler.HasPendingLink);
                continue;
            }
            PopupManager.Required.CloseWindow(PopupID.Startup, forceClose: true);
            if (AndroidShareLinkHandler.Required.OpenPendingLink())
            {
                Resume.SkipLoad();
                Close();
            }
            else yield return Wait.Until(() => !PopupManager.Required.HasActiveWindow());
        }
    }
}
