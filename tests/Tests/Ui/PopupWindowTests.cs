/*
 * Tests how popup windows move, stack, take input and close. Most tests open popups through the
 * manager, let the slide end with Settle, act on what is visible and finish by checking that scene
 * input is back. Timing matters throughout: input that arrives during a slide is ignored, and the
 * scene stays without input until the last popup has gone. The theme test rebuilds the world for
 * each popup, so it must call Start again each time.
 */
using Gallery.Ui;

namespace Tests.Ui;

public class PopupWindowTests : PopupTest
{
    [Fact]
    public void A_popup_slides_in_from_the_right_and_out_to_the_left_and_ignores_a_close_meanwhile()
    {
        Popups.OpenQuitAppWarningPopupWindow();
        var window = Popups.MostRecentActiveWindow()!;
        float Centre() => MathF.Round(window.Card.windowObj.Rect.ScreenArea.Center.X);

        // On a stage 1280 wide the centre is 640. The card starts one width to the right, is
        // halfway at 1280 after 0.25 s and rests at 640 after 0.5 s. On its way out it passes 0 at
        // the halfway point.
        Assert.Equal(640 + 1280, Centre());
        Popups.CloseAll();
        Seconds(0.25f);
        Assert.Equal(640 + 640, Centre());
        Assert.False(Popups.HasFinishedAnimating(window, true, PopupID.QuitAppWarning));
        Seconds(0.25f);
        Assert.Equal(640, Centre());
        Assert.True(Popups.HasFinishedAnimating(window, true, PopupID.QuitAppWarning));

        Popups.CloseAll();
        Seconds(0.25f);
        Assert.Equal(0, Centre());
        Assert.False(Controls.AreControlsEnabled());
        Settle();
        AssertAllClosed();
    }

    [Fact]
    public void A_question_is_answered_once_however_fast_the_user_clicks()
    {
        Popups.OpenStartupPopupWindow(() => Heard.Add("resume"), () => { }, _ => Heard.Add("remember"));
        var yes = UiFinder.Find("Yes")!.Value.Center;
        Click("Remember my choice");
        Press(Key.Enter);
        Click(yes);
        // Nothing is heard from the toggle, Enter or the click, as all three came before the popup
        // was in place.
        Assert.Empty(Heard);

        for (int i = 0; i < 40; i++) Click(yes);
        Assert.Equal(["resume", "[Startup Continue: Yes]"], Heard);
    }

    [Fact]
    public void Escape_closes_the_front_popup_and_never_a_screen_behind_it()
    {
        Popups.OpenQuitAppWarningPopupWindow();
        Popups.OpenARIncompatiblePopupWindow();
        // Pushed last, yet it has to wait until both popups are closed.
        BackStack.PushCallback("main_menu", () => Heard.Add("menu"));
        Settle();

        // The second Escape comes while the first popup is sliding out and closes nothing, so the
        // other popup is still open.
        Do("Escape;Escape");
        Assert.Equal([PopupID.ARIncompatible], Popups.openPopupIDs);
        Assert.False(Controls.AreControlsEnabled());
        Do("Escape");
        Assert.Empty(Heard);
        Do("Escape");
        Assert.Equal(["menu"], Heard);
        AssertAllClosed();
    }

    [Fact]
    public void One_Enter_answers_one_of_two_popups()
    {
        Popups.OpenShareLinkDifferentVersionPopupWindow("incorrect_share_link_version_old");
        // This answer closes its popup without a slide, so the popup below is in front at once.
        // The same Enter must not answer that one too.
        var atOnce = new PopupAnswer("ok") { Highlighted = true, Ending = PopupEnding.Vanishes };
        Popups.Open(new(PopupID.ARSettings, "settings") { Buttons = [atOnce], Layer = UiLayers.PopupsOverOnboarding });
        Popups.OpenARIncompatiblePopupWindow();
        Settle();
        Do("Enter");
        Assert.Equal([PopupID.ShareLinkDifferentVersion, PopupID.ARIncompatible], Popups.openPopupIDs);
    }

    [Fact]
    public void A_view_is_saved_with_no_popup_on_screen_and_the_popup_can_open_again()
    {
        // The second pass proves that the popup can be opened again after a save.
        for (int time = 0; time < 2; time++)
        {
            // Records the screen from inside the callback: by then no text is visible, the layer
            // is closed and scene input is on.
            Popups.OpenCreateFavoritePopupWindow(name => Heard.Add(
                $"{name}, {UiFinder.VisibleTexts().Length} texts, layer {Popups.IsOpen()}, input {Controls.AreControlsEnabled()}"));
            Settle();
            Do("+ Knee ;Enter");
        }
        Assert.Equal(2, Heard.Count(line => line == "Knee, 0 texts, layer False, input True"));
    }

    [Fact]
    public void A_failing_action_does_not_hold_the_user_behind_the_backdrop()
    {
        // Lets the exception end up in Complaints, where it is checked below, instead of failing
        // the test at the throw.
        World.ThrowsFaults = false;
        Popups.OpenCreateTourPopupWindow(_ => throw new IOException("The disk is full."));
        Settle();
        Do("Enter");
        AssertAllClosed();
        Assert.Contains(Complaints, line => line.Contains("The disk is full."));
    }

    [Fact]
    public void Long_content_scrolls_in_a_card_of_the_greatest_height_and_Tab_brings_it_into_view()
    {
        Popups.Open(new(PopupID.ARSettings, "settings")
        {
            Elements = card =>
            {
                // The spacer alone is taller than the card may be, which pushes the toggle out of
                // view until Tab moves the focus to it.
                card.AddSpacerElement(3000);
                card.AddToggleElement(leftToggle: true, "dont_show_again", on => Heard.Add($"{on}"));
            },
            Buttons = [new("ok")],
        });
        Settle();
        Assert.Equal(PopupCard.maxHeight, Modals.Front!.Card.windowObj.Rect.Height, 0.1f);
        Assert.Null(UiFinder.Find("Don’t show again"));

        Do("Tab;Don’t show again");
        Assert.Equal(["True"], Heard);
    }

    [Fact]
    public void A_change_of_language_and_theme_shows_at_once_as_if_the_popups_had_been_opened_in_them()
    {
        // Describes every running graphic by name, colours and area, and labels by text and font
        // too, so that two screens can be compared line by line.
        string[] Looks() =>
        [
            .. World.Roots.SelectMany(root => root.GetAllInChildren<Graphic>()).Where(graphic => graphic.IsRunning)
                .Select(graphic => $"{graphic.Object.Name} {graphic.Color} {(graphic as Box)?.BorderColor} {graphic.Rect.ScreenArea}"
                    + (graphic is Label label ? $" {label.Text} {label.Font}" : "")),
        ];

        foreach (var open in PopupSamples.AllPopups.Values.Concat(PopupSamples.AllDialogs.Values))
        {
            // Each popup is opened twice: once in English and white and then switched, once in
            // Japanese and black from the start. Both must end up looking the same.
            var seen = new[] { ("en", Theme.White), ("ja", Theme.Black) }.Select(first =>
            {
                World.Reset();
                Start();
                Switch(first.Item1, first.Item2);
                open();
                Settle();
                UiFocus.Clear();
                Frames();
                Switch("ja", Theme.Black);
                // Only the layout is brought up to date. No frame runs after the switch, so a
                // change that needed one would show as a difference.
                UiCanvas.UpdateLayout();
                return Looks();
            }).ToArray();
            Assert.Equal(seen[1], seen[0]);
        }

        static void Switch(string language, string theme)
        {
            LocalizationManager.Required.ChangeLanguage(language);
            Theme.Current = theme;
        }
    }

    [Fact]
    public void An_open_popup_and_an_alert_allocate_nothing_while_nothing_happens()
    {
        Popups.OpenRegistrationPopupWindow(_ => { });
        Alerts.ARFirstPlaneFound();
        // Waits until the slides are over, so that the frames measured are idle ones.
        Seconds(2);
        AllocatesNothing(() => Frames(20));
    }

    [Fact]
    public void A_warning_screen_is_kept_and_takes_an_open_or_a_close_at_any_moment()
    {
        var screen = Popups.Object.Parent!.AsUi().AddChild<WarningUIScreen>("Warning");
        screen.Card.AddBottomBarButton("ok", highlighted: true, screen.Close);
        Frames();
        Assert.False(screen.Object.ActiveSelf);

        // Ten frames are too few for a slide to end, so each call meets the screen in motion.
        // Scene input stays off even after a close, and the last call wins.
        foreach (var act in new Action[] { screen.Open, screen.Close, screen.Close, screen.Open })
        {
            act();
            Frames(10);
            Assert.False(Controls.AreControlsEnabled());
        }
        Seconds(1);
        Assert.True(screen.IsOpen());
        Do("OK");
        Assert.False(screen.IsOpen());
        AssertAllClosed();
    }
}
