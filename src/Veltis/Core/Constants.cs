namespace Veltis.Core;

/// <summary>The program's id, the preference keys that carry it, and a few values that several features share.</summary>
public static class Constants
{
    public const string AppName = "veltis";

    /// <summary>The program's emblem, which is also the icon of its window.</summary>
    public const string EmblemPath = "universal_assets/loading/icon";

    /// <summary>For a message of the system's own, in place of texts that cannot be shown.</summary>
    public const string InstallAgain = "Please copy or install Veltis again, whole.";

    /// <summary>Marks a line break in titles, names and definitions.</summary>
    public const string LINE_BREAK_CODE = "[br]";

    /// <summary>Marks a hyphen followed by a line break in titles.</summary>
    public const string LINE_BREAK_WITH_HYPHEN = "[hyphenbr]";

    /// <summary>Holds 1 while a pen touches the screen.</summary>
    public const string UsingStylusPlayerPref = "UsingStylus";

    public const int MIN_MANUAL_BPM_VALUE = 16, MAX_MANUAL_BPM_VALUE = 200;

    public static string FirstTimeRunningAppPlayerPref => ModifyPlayerPrefForApp("_firstTime_ob_startup");
    public static string ResumeLastSessionPlayerPref => ModifyPlayerPrefForApp("resume_last_session");
    public static string ResumeAskAtStartupPlayerPref => ModifyPlayerPrefForApp("resume_ask_at_startup");
    public static string ResumeStartNewSessionPlayerPref => ModifyPlayerPrefForApp("resume_start_new_session");
    public static string SavedMenuStatePlayerPref => ModifyPlayerPrefForApp("savedState_menuState");
    public static string SavedScrollPositionPlayerPref => ModifyPlayerPrefForApp("savedState_lastScrollPos");
    public static string SavedViewTypePlayerPref => ModifyPlayerPrefForApp("savedState_view_type");
    public static string SavedViewTimelinePlayerPref => ModifyPlayerPrefForApp("savedState_view_timeline");
    public static string SavedStopIndexPlayerPref => ModifyPlayerPrefForApp("savedState_stop_index");
    public static string SavedContentJSONPlayerPref => ModifyPlayerPrefForApp("savedState_content_json");
    public static string LastSavedHeartRateDataPlayerPref => ModifyPlayerPrefForApp("health_data_last_saved_heart_rate_data");
    public static string LastSavedRestingHeartRateDataPlayerPref =>
        ModifyPlayerPrefForApp("health_data_last_saved_resting_heart_rate_data");
    public static string LastSavedWorkoutDataPlayerPref => ModifyPlayerPrefForApp("health_data_last_saved_workout_data");
    public static string HasSeenAllowHealthDataAccessPopup => ModifyPlayerPrefForApp("allow_health_data_access_seen");
    public static string LastLaunchedVersionNumber => ModifyPlayerPrefForApp("last_launched_version_number");

    /// <summary>The ending is part of the stored keys, so it is the same on every platform.</summary>
    public static string ModifyPlayerPrefForApp(string playerPref) => $"{playerPref}_{AppName}_android";
}
