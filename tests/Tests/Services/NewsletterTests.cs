/*
 * Checks what the newsletter form sends and which privacy page is opened. Both addresses come from
 * environment variables, which With sets for one action and then removes. Server takes the place
 * of the network, notes each request and then fails it, so the failing path is run as well.
 */
using Gallery.Ui;

namespace Tests.Services;

public class NewsletterTests : WorldTest
{
    [Theory]
    [InlineData("https://forms.example.org/a", 1)]
    [InlineData("http://forms.example.org/a", 0)]
    [InlineData(null, 0)]
    public void The_address_goes_only_to_a_secure_form_that_was_set(string? form, int posts)
    {
        var server = new Server();
        Newsletter.Client = new(server);
        UiStage.Create(language: "zh-Hans");
        With(Newsletter.FormSetting, form, () => Newsletter.Subscribe("a&b@c.org"));

        const string Fields = "email=a%26b%40c.org&serial_number=0&opt_in=Yes&veltis_android=True&languagepreference=Simplified+Chinese";
        // The ampersand and the at sign in the address must be escaped, or the form would read a
        // further field. With posts at 0 the expected list is empty.
        Assert.Equal(Enumerable.Repeat($"POST {form} {Fields}", posts), server.Requests);
        // The address must not reach the log, not even through the failed request.
        Assert.DoesNotContain(Log.Recent, line => line.Text.Contains("c.org"));
    }

    [Theory]
    [InlineData("https://example.org/", "en", "https://example.org/privacy")]
    [InlineData("https://example.org", "zh-Hans", "https://example.org/zh/privacy")]
    [InlineData(null, "de", null)]
    public void The_privacy_policy_opens_in_the_language_of_the_program(string? site, string language, string? expected)
    {
        UiStage.Create(language: language);
        // The site may end in a slash or not, and the path still gets just one. English has no
        // language part, zh-Hans becomes zh, and without a site nothing opens.
        With(Newsletter.PrivacySiteSetting, site, Newsletter.OpenPrivacyPolicy);
        Assert.Equal(expected, Desktop.Opened.SingleOrDefault()?.ToString());
    }

    private static void With(string setting, string? value, Action action)
    {
        Environment.SetEnvironmentVariable(setting, value);
        action();
        Environment.SetEnvironmentVariable(setting, null);
    }

    private sealed class Server : HttpMessageHandler
    {
        public List<string> Requests { get; } = [];

        protected override async Task<HttpResponseMessage> SendAsync(HttpRequestMessage request, CancellationToken cancellation)
        {
            // Noted before the exception is thrown, so that a failed request still counts.
            Requests.Add($"{request.Method} {request.RequestUri} {await request.Content!.ReadAsStringAsync(cancellation)}");
            throw new HttpRequestException("No network.");
        }
    }
}
