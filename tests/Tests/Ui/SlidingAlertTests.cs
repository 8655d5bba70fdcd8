/*
 * Follows sliding alerts through their life: where they come to rest, how long they stay, what a
 * tap or the close button does, and what removes them. Tests set the screen size before Start
 * where it matters, then let the slides finish with Settle or count seconds to stop between them.
 * The current alert is read from Alerts, and actions leave their marks in Heard.
 */
namespace Tests.Ui;

public class SlidingAlertTests() : PopupTest(start: false)
{
    /// <summary>
    /// Null means centred on that axis. The two InFromLeft calls store one height each, and the
    /// orientation picks: 300 in landscape, 200 in portrait.
    /// </summary>
    [Theory]
    [InlineData("left", 2048, 1536, 20, 300)]
    [InlineData("left", 1536, 2048, 20, 200)]
    [InlineData("middle", 2048, 1536, null, null)]
    [InlineData("middle", 1536, 2048, null, null)]
    [InlineData("foot", 2048, 1536, null, 0)]
    public void An_alert_can_be_sent_to_another_place(string place, int width, int height, int? left, int? bottom)
    {
        Screen.Set(width, height);
        Start();
        Alerts.ScreenshotSavedAlert();
        var alert = Alerts.currentAlert!;
        alert.InFromLeftPort(200);
        alert.InFromLeftLand(300);
        if (place == "middle") alert.InFromRightCentered();
        // `alert` was read before this call, so the assertions follow the banner that was shown
        // first.
        if (place == "foot") Alerts.ARScanningForPlanesRotate();
        Settle();
        var area = alert.Object.Child("Banner")!.AsUi().ScreenArea;
        Assert.Equal(left ?? (width - area.Width) / 2, area.X, 1.0);
        Assert.Equal(bottom ?? (height - area.Height) / 2, area.Y, 1.0);
    }

    [Fact]
    public void The_close_button_does_not_run_the_action()
    {
        // Only the close button is clicked, so an entry in Heard would mean that the click reached
        // the banner's action as well.
        Start();
        Alerts.Show(new("Words", "alert_blue") { HasCloseButton = true, OnScreenTime = 0, Action = () => Heard.Add("run") });
        Settle();
        Do("close");
        Assert.Equal((null, 0), (Alerts.currentAlert, Heard.Count));
    }

    [Fact]
    public void An_alert_stays_four_seconds_between_its_slides_and_a_new_one_takes_its_place()
    {
        Start();
        Alerts.ScreenshotSavedAlert();
        Seconds(3);
        Alerts.FavoriteSavedAlert("<color=#FF0000>Knee");
        // Asked for while the alert has only just appeared, this has no effect: the alert still
        // stands 4.3 seconds later.
        Alerts.currentAlert!.Close();
        // Time counts from the second alert, not from the one already 3 seconds old. It rests at
        // 4.3, slides at 4.6 and is gone by 4.8, which leaves four seconds between the slides.
        Seconds(4.3f);
        Assert.Equal(["<color=#FF0000>Knee saved"], UiFinder.VisibleTexts());
        Assert.False(Alerts.currentAlert.IsAnimating());
        Seconds(0.3f);
        Assert.True(Alerts.currentAlert.IsAnimating());
        Seconds(0.2f);
        Assert.Null(Alerts.currentAlert);
    }

    [Fact]
    public void A_tap_runs_the_action_once_also_over_a_popup_and_a_hint_ignores_it()
    {
        Start();
        Popups.OpenQuitAppWarningPopupWindow();
        Alerts.ARAwaitingPlaneSelection(() => Heard.Add("placed"));
        Seconds(10);
        // Two taps in a row must give one entry, so the second may not run the action again while
        // the alert leaves.
        Do("Banner;Banner");
        Assert.Equal(["placed"], Heard);
        Assert.Null(Alerts.currentAlert);

        Alerts.ARScanningForPlanes();
        Settle();
        Do("Banner");
        Assert.NotNull(Alerts.currentAlert);
        Assert.True(Popups.HasActiveWindow());
        // The text is built when the action runs, so "gone True" proves that the alert was cleared
        // before its action.
        Alerts.CloseCurrentAlertAndPerformAction(() => Heard.Add($"gone {Alerts.currentAlert == null}"));
        Settle();
        Assert.Equal("gone True", Heard[^1]);
    }

    [Fact]
    public void An_alert_follows_the_theme_and_goes_with_its_language_or_by_its_own_id()
    {
        Start();
        Alerts.ScreenshotSavedAlert();
        // Removes by id: the screenshot alert is another one and stays, as the colour check below
        // needs. At the end the same call does clear the health alert, without a frame in between.
        Alerts.RemoveNoValidHealthDataAlert();
        Settle();
        Theme.Current = Theme.Black;
        Assert.Equal(ColorManager.GetColor("button_active_2"), Alerts.Object.GetInChildren<Box>()!.Color);
        LocalizationManager.Required.ChangeLanguage("de");
        Assert.Empty(UiFinder.VisibleTexts());

        Alerts.DisplayNoValidHealthDataAlert();
        Alerts.RemoveNoValidHealthDataAlert();
        Assert.Null(Alerts.currentAlert);
    }

    /// <summary>
    /// The bar takes 100 units and the alert keeps 20 more below: 100 + 20 = 120. With the bar on
    /// the right, 1136 - 100 - 436 leaves a width of 600, the same as 640 - 40 on the upright
    /// phone.
    /// </summary>
    [Theory]
    [InlineData(false, 2048, 1536, 40, 0, 120)]
    [InlineData(true, 640, 1136, 40, 0, 120)]
    [InlineData(true, 1136, 640, 436, 100, 20)]
    public void An_alert_keeps_clear_of_the_tool_bar(bool phone, int width, int height, float left, float right, float bottom)
    {
        Screen.Set(width, height);
        Start(phone);
        var bar = Alerts.Object.AsUi().AddChild("Bar").Sized(100);
        ScreenRoom.Reserve(bar, right > 0 ? ScreenEdge.Right : ScreenEdge.Bottom);
        // Sixty words make the alert as wide as it may get, so its left edge shows the limit and
        // not the length of the text.
        Alerts.FavoriteSavedAlert(string.Concat(Enumerable.Repeat("long ", 60)));
        Settle();
        var area = Alerts.currentAlert!.Rect.ScreenArea;
        Assert.Equal((left, right, bottom), (area.X, width - area.Max.X, area.Y));
    }
}
