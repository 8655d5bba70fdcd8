/*
 * Downloads the onboarding list with its slideshows, and a list of promoted apps, for each locale,
 * and saves them as text files. A list is fetched by its id, its links are then followed one
 * request at a time, and the fetched entries take the places of the links inside their parent.
 * Slideshows are attempted separately, so one failure leaves the others to run, whereas the
 * promoted apps of a locale succeed or fail together.
 */
namespace ContentService.Downloads;

// The slideshows of the first start and the help, and the promoted apps. Their pictures are named, not fetched.
public sealed partial class ContentfulDownloader
{
    public Task<bool> DownloadOnboardingButton() => DownloadOnboardingList();

    public Task<bool> DownloadOnboardingList() => ForAllLocales(DownloadOnboardingListForLocale);

    public Task<bool> DownloadOnboardingListForLocale(string locale) => Logged($"DownloadOnboardingListForLocale: {locale}", async () =>
    {
        Json list = await RequiredList("onboardingList", appName + "_android_onboarding_list", locale);
        Say(list.ToString());
        SaveFinalized("onboarding/onboardingList.txt", list);
        // appUpdateSlideshow is optional: when the list has none, the filter drops it and nothing
        // counts as failed.
        var slideshows = list["fields"]["slideshows"].Items.Append(list["fields"]["appUpdateSlideshow"]).Where(link => link.Exists);
        return await Each(slideshows, link => ParseOnboardingSlideshow(link, locale));
    });

    /// <summary>Completes and saves the slideshow that a link names.</summary>
    public Task<bool> ParseOnboardingSlideshow(Json slideshow, string locale) => Attempt("ParseOnboardingSlideshow", async () =>
    {
        Json entry = await RequiredEntry(slideshow, locale, Typed);
        await LinkTextId(entry, "helpTitleLink", "helpTitle", locale, Typed);
        await LinkWithoutSys(entry, "slides", locale, slide => LinkWithoutSys(slide, "bullets", locale, async bullet =>
        {
            if (bullet["fields"]["icon"].Exists)
                bullet["fields"]["icon"] = await RequiredFileName(bullet, "icon");
        }));
        // The path needs the sys id, so it is built before sys is removed; the locale in it keeps
        // the languages apart.
        string path = $"onboarding/{PlainName(IdOf(entry))}_{locale}.txt";
        entry.Remove("sys");
        Save(path, entry.ToString(), saveToDataPath: true);
        return true;
    });

    public Task<bool> DownloadPromotedAppListButton() => DownloadPromotedAppList();

    public Task<bool> DownloadPromotedAppList() => ForAllLocales(DownloadPromotedAppListForLocale);

    public Task<bool> DownloadPromotedAppListForLocale(string locale) =>
        LoggedList($"DownloadPromotedAppListForLocale: {locale}", $"promotedApps/promotedApps_{locale}.txt", async () =>
        {
            Json list = await RequiredList("promotedAppList", appName + "_ios_promoted_app_list", locale);
            Json apps = list["fields"]["promotedApps"];
            for (int i = 0; i < apps.Items.Count; i++)
            {
                // Stricter than LinkWithoutSys: an app that the service does not have throws here,
                // so no file is written for this locale.
                Json app = await RequiredEntry(apps[i], locale, Typed);
                string image = await RequiredFileName(app, "image");
                app["fields"]["image"] = image;
                app.Remove("sys");
                LinkJSON(list, app, "promotedApps", i);
            }
            if (apps.Exists)
                list.Remove("sys");
            return list;
        });

    /// <summary>A link to an entry that the service does not have stays; a request that fails ends the download.</summary>
    private async Task LinkWithoutSys(Json owner, string field, string locale, Func<Json, Task> complete)
    {
        Json links = owner["fields"][field];
        for (int i = 0; i < links.Items.Count; i++)
        {
            // Null means a failed request or a link without a sys id, and ends the whole
            // slideshow; an absent entry passes on and skips the completion below.
            Json entry = await GetEntryJSONFromContentful(links[i], locale, Typed)
                ?? throw new DownloadFailure($"The entry \"{IdOf(links[i])}\" could not be fetched.");
            if (entry.Exists)
            {
                await complete(entry);
                entry.Remove("sys");
            }
            LinkJSON(owner, entry, field, i);
        }
    }
}
