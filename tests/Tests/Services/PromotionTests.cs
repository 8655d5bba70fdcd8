/*
 * Checks how the program asks for a rating and how it offers other apps, from a shipped list or
 * from one on the web. The rating tests raise the use counter through CountUses and shift its
 * timer by a preference instead of waiting for days. The list tests put their own file or server
 * in place before Restart, then open the store page through the settings. What counts is which
 * addresses reach the desktop and which hits are reported.
 */
using System.Text;

namespace Tests.Services;

public sealed class PromotionTests : ServicesTest
{
    private static bool IsAsking => AndroidRateUsPrompt.instance!.IsOpen();

    /// <summary>
    /// Null stands for leaving with Escape, which has the same effect as asking to be reminded: it
    /// is reported as "Remind" and the question returns.
    /// </summary>
    [Theory]
    [InlineData("rate_it", "Rate: Rate", false)]
    [InlineData("rate_no", "Rate: Ignore", false)]
    [InlineData("remind_me", "Rate: Remind", true)]
    [InlineData(null, "Rate: Remind", true)]
    public void ARatingIsAskedForAfterThreeDaysAndTwentyFiveUsesIfThereIsAStore(string? answer, string reported, bool asksAgain)
    {
        Restart(asUser: false);
        // Enough uses and enough time, but no review page is set, so there is nothing to ask for.
        CountUses(25, daysHavePassed: true);
        Assert.False(IsAsking);

        Set(DialogManager.ReviewPageSetting, "https://example.org/review");
        RateRegisterDialogBox.ResetRateCounter();
        // Neither condition suffices alone: 30 uses without the time fail, and so do 24 uses with
        // it. One more makes 25 and brings the question. The resets keep the uses of one attempt
        // out of the next.
        CountUses(30, daysHavePassed: false);
        RateRegisterDialogBox.ResetRateCounter();
        CountUses(24, daysHavePassed: true);
        Assert.False(IsAsking);
        CountUses(1, daysHavePassed: true);
        Assert.True(IsAsking);

        if (answer == null) Escape();
        else Use(answer);
        Assert.Equal($"Rate Us pop-up | {reported} |", Assert.Single(Hits));
        Assert.Equal(answer == "rate_it" ? 1 : 0, Desktop.Opened.Count);
        // After the answer, 25 more uses do not ask again until the time has passed as well, and
        // then just for those who did not decide.
        CountUses(25, daysHavePassed: false);
        Assert.False(IsAsking);
        CountUses(1, daysHavePassed: true);
        Assert.Equal(asksAgain, IsAsking);
    }

    [Fact]
    public void AShippedListOpensOnlyWebAddressesWithTheCampaignInThem()
    {
        // Replaces the English list in the test's copy. In the first link {0} takes the campaign
        // "spring" while {x} must stay as it is, which a general formatting call would not allow.
        // The second link is a file address, so pressing "Trap" must open nothing.
        File.WriteAllText(Path.Combine(ShipOwn("promotedApps"), "promotedApps_en.txt"), """
            {"fields":{"promotedApps":[
              {"fields":{"name":"Cards","description":"Learn.","buttonLinkAndroid":"https://example.org/a?c={0}&d={x}",
                "appStoreLinkAndroid":"https://example.org/store","image":"cards.app.png"}},
              {"fields":{"name":"Trap","buttonLinkAndroid":"file:///bin/sh"}}]}}
            """);
        Resources.Open(Scratch);
        Set(OutsideLinks.CampaignSetting, "spring");
        Restart(asUser: false);
        Use("settings", "more_apps", "Cards", "Trap", "store_get");
        Assert.Equal(["https://example.org/a?c=spring&d={x}", "https://example.org/store"],
            Desktop.Opened.Select(uri => uri.OriginalString));

        Escape();
        Assert.Equal(["screen | Settings", "Store | Cancel |"], Hits[^2..]);
    }

    [Theory]
    [InlineData("", true)]
    [InlineData("<!DOCTYPE x [<!ENTITY e SYSTEM \"file:///etc/passwd\">]>", false)]
    public void AListFromTheWebIsShownWithItsPicturesUnlessItHasADocumentType(string prologue, bool shown)
    {
        // The served list contains the server's own address, which is known after Serve returns.
        // The lambda captures the variable and reads it at the first request, when it has been
        // filled.
        string address = "";
        address = Serve(path => path == "/a.png" ? new Picture(8, 8).EncodePng() : Encoding.UTF8.GetBytes($"""
            {prologue}<OtherAppsCollection><data><app imagePath="{address}a.png" buttonLink="https://example.org/a" appStoreLink="">
            <title>Cards</title><description>{string.Concat(Enumerable.Repeat("A long description. ", 40))}</description></app></data>
            </OtherAppsCollection>
            """));
        Set(OutsideLinks.OtherAppsSetting, address + "list");
        Restart(asUser: false);
        Use("settings", "more_apps");
        // Either outcome ends the wait, so a refused list does not have to run into a timeout.
        Await(() => Shows("Cards") || Shows("The list could not be fetched."));
        Frames(2);

        // The width of 8 marks the picture that the test served, as opposed to any that ships with
        // the program.
        Assert.Equal(shown,
            StoreScreen.Required.elements.SelectMany(element => element.contents).Any(tile => tile.image.Picture?.Width == 8));
        // The description is 40 times 20 characters long, 800 in all, to show that the layout
        // holds a long text.
        Assert.Empty(Gallery.Ui.LayoutCheck.Faults(StoreScreen.Required.Object.AsUi()));
    }

    /// <summary>
    /// Writes the present moment as the due time if the days are to have passed; otherwise the
    /// timer stays as it was. The pause lets a prompt that was triggered finish opening.
    /// </summary>
    private static void CountUses(int uses, bool daysHavePassed)
    {
        if (daysHavePassed) Preferences.SetInt(RateRegisterDialogBox.rateTimerKey, OnboardingManager.SecondsIn(0));
        for (int use = 0; use < uses; use++) guiMenu.Required.IncrementRatePopup();
        Seconds(0.7f);
    }
}
