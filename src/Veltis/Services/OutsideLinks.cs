namespace Veltis.Services;

/// <summary>The addresses that whoever hands out the program may set in its environment. What would lead nowhere is not offered.</summary>
public static class OutsideLinks
{
    public const string SupportSiteSetting = "VELTIS_SUPPORT_SITE", VideosSetting = "VELTIS_VIDEOS_URL";
    public const string OtherAppsSetting = "VELTIS_OTHER_APPS_URL", CampaignSetting = "VELTIS_STORE_CAMPAIGN";
    public const string LabActivitiesSetting = "VELTIS_LAB_ACTIVITIES_URL";

    public const string RequestFormPath = "/hc/en-us/requests/new";

    public static bool HasSupportSite => Find(SupportSiteSetting) != null;

    /// <summary>Null unless the setting holds a web address.</summary>
    public static Uri? Find(string setting) => AsWebAddress(Environment.GetEnvironmentVariable(setting));

    public static Uri? AsWebAddress(string? text) =>
        Uri.TryCreate(text, UriKind.Absolute, out var address) && address.Scheme is "https" or "http" ? address : null;

    /// <param name="path">Begins with "/".</param>
    public static void OpenSupportPage(string path)
    {
        if (Find(SupportSiteSetting) is { } site) Host.OpenAddress(site.AbsoluteUri.TrimEnd('/') + path);
    }
}
