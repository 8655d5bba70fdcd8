namespace Veltis.Services;

/// <summary>The sign-up for news by e-mail. Its addresses come from the environment; without them nothing is sent or opened.</summary>
public static class Newsletter
{
    /// <summary>The environment variable with the https address that takes the sign-up form.</summary>
    public const string FormSetting = "VELTIS_NEWSLETTER_FORM";

    /// <summary>The environment variable with the privacy site's base address.</summary>
    public const string PrivacySiteSetting = "VELTIS_PRIVACY_SITE";

    // A redirect could lead the user's address to a plain connection or another host.
    internal static HttpClient Client { get => field ??= new(new HttpClientHandler { AllowAutoRedirect = false }); set; }

    private static (string Name, string Folder) Language => LocalizationManager.Required.currentLanguage switch
    {
        "es" => ("Spanish", "es/"),
        "de" => ("German", "de/"),
        "fr" => ("French", "fr/"),
        "it" => ("Italian", "it/"),
        "ja" => ("Japanese", "ja/"),
        "zh-Hans" => ("Simplified Chinese", "zh/"),
        _ => ("English", ""),
    };

    /// <summary>Nobody is asked for an address that would go nowhere, or without a privacy policy to read.</summary>
    public static bool IsOffered => Form != null && OutsideLinks.Find(PrivacySiteSetting) != null;

    /// <summary>An address leaves this machine only encrypted.</summary>
    private static Uri? Form =>
        OutsideLinks.Find(FormSetting) is { } form && (form.Scheme == Uri.UriSchemeHttps || form.IsLoopback) ? form : null;

    /// <summary>Posts the form. The task tells whether it has arrived, and never fails.</summary>
    public static async Task<bool> Subscribe(string email, string productField = "veltis_android")
    {
        if (Form is not { } form) return false;
        using var fields = new FormUrlEncodedContent(
        [
            new("email", email), new("serial_number", "0"), new("opt_in", "Yes"), new(productField, "True"),
            new("languagepreference", Language.Name),
        ]);
        try
        {
            using var answer = await Client.PostAsync(form, fields).ConfigureAwait(false);
            // Such forms answer with a redirect to a page of thanks.
            return answer.IsSuccessStatusCode || answer.Headers.Location != null;
        }
        catch (Exception fault) when (fault is HttpRequestException or TaskCanceledException)
        {
            return false;
        }
    }

    public static void OpenPrivacyPolicy()
    {
        if (Environment.GetEnvironmentVariable(PrivacySiteSetting) is { Length: > 0 } site)
            Host.OpenAddress($"{site.TrimEnd('/')}/{Language.Folder}privacy");
    }
}
