/*
 * Plays the onboarding of the program as a user meets it: the slides at the start, the newsletter
 * offer with its reminder, and the help with its badges. A test writes preferences, environment
 * settings or content files first and then calls Restart, because the program reads them as it
 * comes up. Preferences outlast a Restart, which is how a second start can be told from a first.
 * After that the tests press, tap and type, and compare the slides, pop-ups, reported hits and web
 * requests with what is expected. EverySlideAndPage feeds the layout check with the screens one
 * after another.
 */
namespace Tests.Services;

public sealed class OnboardingTests : ServicesTest
{
    /// <summary>
    /// A key that is absent and a key that holds int.MaxValue both read as int.MaxValue, so both
    /// mean that no reminder is pending.
    /// </summary>
    private static bool Reminds => Preferences.GetInt(OnboardingManager.ReminderKey, int.MaxValue) < int.MaxValue;

    private static OnboardingHelpMenu Help => OnboardingHelpMenu.Required;

    /// <summary>
    /// The cases follow from two preferences. Without a stored first run the startup topic is due;
    /// with 0 stored, a last version of "0.9.9" brings the update topic, while "99" brings none,
    /// and the startup pop-up opens instead.
    /// </summary>
    [Theory]
    [InlineData(null, "99", OnboardingManager.StartupTopicID)]
    [InlineData(0, "0.9.9", OnboardingManager.UpdateTopicID)]
    [InlineData(0, "99", "")]
    public void TheStartShowsWhatIsDueOnce(int? firstRun, string lastVersion, string topic)
    {
        // Null leaves the preference unwritten, which is not the same as storing 0: it makes this
        // the first run.
        if (firstRun is { } stored) Preferences.SetInt(Constants.FirstTimeRunningAppPlayerPref, stored);
        Preferences.SetString(Constants.LastLaunchedVersionNumber, lastVersion);
        Restart();
        Assert.Equal(topic, Slides.topicName);
        Assert.Equal(firstRun == 0 && topic == "", PopupManager.Required.IsOpen(PopupID.Startup));
        // Turns to the end through "Next" until "Got it" takes its place. The limit of three turns
        // keeps slides that refuse to close from looping forever, and with no topic due the body
        // is skipped.
        for (int slide = 0; slide < 3 && Slides.IsOpen(); slide++) Use(Shows("Next") ? "Next" : "Got it");

        Assert.False(Slides.IsOpen() || Arrival.IsGreeting);
        Assert.False(PopupManager.Required.IsOpen(PopupID.Registration));
        // Nothing is written between the two starts, so what the first one stored must be enough
        // to keep the slides away.
        Restart();
        Assert.False(Slides.IsOpen());
    }

    [Fact]
    public void TheFirstSlidesAreTurnedInAnyWayButLeftOnlyAtTheirEnd()
    {
        Restart();
        Assert.False(Shows("close"));
        Escape();
        Assert.True(PopupManager.Required.IsOpen(PopupID.QuitAppWarning));
        Press(Key.Right);
        Escape();
        Assert.Equal(0, Slides.currentSlide);

        // One finger swipes left from x = 900 to 500 in steps of 100 at a constant height. The
        // pause lets the turn finish before the right key asks for another, which together lead
        // from slide 0 to slide 2.
        Send(new TouchEvent(1, TouchPhase.Began, new(900, 400)));
        for (int x = 800; x >= 500; x -= 100) Send(new TouchEvent(1, TouchPhase.Moved, new(x, 400)));
        Send(new TouchEvent(1, TouchPhase.Ended, new(500, 400)));
        Seconds(0.6f);
        Press(Key.Right);
        // The change to an upright window comes right after the turn, so the new layout must
        // settle on the last slide without a neighbour in view.
        Screen.Set(900, 1200);
        Seconds(0.6f);
        Assert.True(Shows("Ask any structure") && !Shows("See it from every side"));

        // The button was absent on the first slide and exists here, at the end. Leaving must
        // uncover the main menu with no loading screen left behind.
        Use("close");
        Assert.True(Shows("3D Body") && LoadingScreen.instance == null);
    }

    [Fact]
    public void TheMenuTakesNoPressWhileTheSlidesLeave()
    {
        Restart();
        Use("Next", "Next");
        Click("Got it");
        // After 0.3 seconds the slides are still on their way out. The click lands where the
        // settings button lies beneath them and must be lost, not kept until the menu is free.
        Seconds(0.3f);
        Click(UiFinder.Find("settings")!.Value.Center);
        Seconds(0.7f);
        Assert.False(Slides.IsOpen() || SettingsScreen.Required.isOpen);
    }

    /// <summary>
    /// A null text deletes the files, any other text replaces their content. "{\"fields\":" is JSON
    /// that breaks off, and "[1]" is valid JSON of the wrong shape. With just the German file gone,
    /// the English slides step in; in the other cases no welcome appears.
    /// </summary>
    [Theory]
    [InlineData("onboardingList.txt", null, false)]
    [InlineData("onboardingList.txt", "{\"fields\":", false)]
    [InlineData("veltis_ob_startup_android_*", "[1]", false)]
    [InlineData("veltis_ob_startup_android_de.txt", null, true)]
    public void MissingOrDamagedSlidesNeverHoldUpTheStart(string files, string? text, bool showsEnglish)
    {
        // The changes hit the test's own copy of the folder, not the shipped one. The pattern
        // ending in * takes the topic in every language, which leaves no English file to fall back
        // on.
        foreach (string file in Directory.GetFiles(ShipOwn("onboarding"), files))
        {
            if (text == null) File.Delete(file);
            else File.WriteAllText(file, text);
        }
        Resources.Open(Scratch);
        Host.Options = new() { Language = "de" };
        Restart();

        Assert.Equal(showsEnglish, Shows("Welcome to Veltis"));
        if (showsEnglish) return;
        // A message about the damage may lie over the menu. It is confirmed if it is there, since
        // the point is that the help can be reached afterwards.
        if (Shows("OK")) Use("OK");
        Use("help");
        Assert.True(Shows("acknowledgements") && LoadingScreen.instance == null);
    }

    [Theory]
    [InlineData("newsletter_popup")]
    [InlineData("end_if_not_startup")]
    [InlineData("unheard_of")]
    public void AnyCallbackOnTheLastSlideEndsTheTopic(string callback)
    {
        Restart();
        // A topic with a single slide opens on its last one, so "Got it" runs the callback at
        // once.
        Slides.OpenWithTopic(new("made up", [new("only", "Title", callback, [])]), skippable: false);
        Use("Got it");
        Assert.False(Slides.IsOpen());
    }

    [Fact]
    public void ASlideWaitsForThePlatformsAnswerAndThenMovesOnOnce()
    {
        Restart();
        // While the wait lasts, the right key has no effect, even after a second. A 1 under
        // AdvanceKey then moves on by exactly one slide and is set back to 0, so it can't count
        // twice; the left key working again shows that the wait is over.
        Slides.StartWaitingForICloudCallback();
        Press(Key.Right);
        Seconds(1);
        Assert.Equal(0, Slides.currentSlide);
        Preferences.SetInt(OnboardingScreenController.AdvanceKey, 1);
        Seconds(1);
        Assert.Equal((1, 0), (Slides.currentSlide, Preferences.GetInt(OnboardingScreenController.AdvanceKey)));
        Press(Key.Left);
        Assert.Equal(0, Slides.currentSlide);
    }

    /// <summary>
    /// The reminder ends when an address has arrived, not when a button is pressed. Refusing ends
    /// it too. Registering with an empty address reports nothing and keeps it, and registering
    /// offline is reported but keeps it as well.
    /// </summary>
    [Theory]
    [InlineData("No, thanks", "", true, "Ignore", false)]
    [InlineData("Register", "", true, "", true)]
    [InlineData("Register", "a@b.org", true, "Register", false)]
    [InlineData("Register", "a@b.org", false, "Register", true)]
    public void ThePlainDialogsOfTheNewsletterPostAnAddressAndRemindUntilOneHasArrived(
        string answer, string address, bool online, string reported, bool reminds)
    {
        Newsletter.Client = new();
        // The server answers with an empty body, which is enough for success. The other address is
        // a local port where the test serves nothing, so the post fails.
        Set(Newsletter.FormSetting, online ? Serve(_ => []) + "form" : "http://127.0.0.1:9/form");
        Set(Newsletter.PrivacySiteSetting, "https://example.org/");
        Restart(asUser: false);
        string pressed = "";
        RateRegisterDialogBox.LaunchRegisterDialog(button => pressed = button);
        Seconds(0.8f);
        Use(answer);
        // "Register" leads to a second dialog that takes the address, while the other answer ends
        // the matter.
        if (answer == "Register")
        {
            Seconds(0.8f);
            Send(new TextEvent(address));
            Press(Key.Enter);
            Seconds(0.8f);
        }
        Assert.Equal(answer, pressed);
        Assert.Equal(reported == "" ? [] : [$"Register pop-up | Register: {reported} |"], Hits.Where(hit => hit.StartsWith("Register")));
        Await(() => Reminds == reminds);
        // Offline the awaited state can hold before the post has failed. The extra time and the
        // two frames let a late result come through, so the second look at the reminder would
        // notice a wrong change.
        if (!online) Thread.Sleep(200);
        Frames(2);
        Assert.Equal(reminds, Reminds);
        // The form encodes @ as %40, and Assert.Single makes sure that the address is posted once.
        if (online && address != "") Assert.Contains("email=a%40b.org&", Assert.Single(Requests));
    }

    [Fact]
    public void WithAFormTheNewsletterIsOfferedOnceAndAgainWhenTheReminderIsDue()
    {
        Newsletter.Client = new();
        Set(Newsletter.FormSetting, Serve(_ => []) + "form");
        Set(Newsletter.PrivacySiteSetting, "https://example.org/");
        Restart();
        Use("Next", "Next");
        // The offer lies over the last slide. Putting it off must not turn the slide, hence the
        // index is still 2.
        Use("remind_me");
        Assert.Equal(2, Slides.currentSlide);
        // The tolerance of 60 covers the time that passes between the press and this second call
        // of SecondsIn.
        Assert.Equal(OnboardingManager.SecondsIn(15), Preferences.GetInt(OnboardingManager.ReminderKey), 60f);
        // Coming back to the last slide would bring the offer up again if the answer had not been
        // remembered.
        Use("Back", "Next");
        Assert.False(PopupManager.Required.HasActiveWindow());
        Use("Got it");

        // Moves the due time to the present, so that the next start has to make the offer without
        // any slides.
        Preferences.SetInt(OnboardingManager.ReminderKey, OnboardingManager.SecondsIn(0));
        Restart();
        Seconds(0.5f);
        Send(new TextEvent("a@b.org"));
        Use("subscribe");
        Await(() => !Reminds);
        // Requests holds the path, a space and the body, so one comparison covers where the
        // address went and how it was written.
        Assert.StartsWith("/form email=a%40b.org&", Assert.Single(Requests));
    }

    [Fact]
    public void ABadgeComesWithTheFirstMeetingAndGoesForGoodWhenItsTopicIsRead()
    {
        Restart();
        Slides.Close();
        Seconds(0.7f);
        Use("3D Body");
        // The two tibias share one topic as far as the badge goes: both taps and a name that the
        // help does not list add up to a count of 1.
        Tap(TibiaLeft);
        Tap(TibiaRight);
        Help.AddNotification("unlisted");
        Seconds(0.5f);
        Assert.True(Help.GetTotalNotifications() == 1 && Shows("Bubble"));

        Use("help");
        Assert.False(Shows("support"));
        Use("help_body");
        Assert.True(Shows("See it from every side"));
        Assert.Contains("Help Center | ob_contentbox |", Hits);
        Escape();
        // The same bone is tapped once more after its topic was read, and no bubble may return.
        // The empty InputGate shows that closing the help gave back every hold on the input.
        Tap(TibiaLeft);
        Assert.False(Shows("Bubble") || MainMenuScreen.Required.IsOpen());
        Assert.Empty(InputGate.Reasons);
    }

    [Fact]
    public void WithASupportSiteTheHelpLeadsThere()
    {
        Set(OutsideLinks.SupportSiteSetting, "https://example.org/");
        Restart(asUser: false);
        Use("help", "getting_started", "support", "contact");
        // The addresses come in the order of the presses. "help" just opens the screen, so four
        // presses give three addresses, and the site's own part is cut off before comparing.
        Assert.Equal(["/hc/articles/360038658233", "/hc/categories/360002305293-Veltis#id360005997733", "/hc/requests/new"],
            Desktop.Opened.Select(address => address.AbsoluteUri.Replace("https://example.org", "")));
    }

    [Theory]
    [InlineData("laptop")]
    [InlineData("small phone")]
    [InlineData("small phone, landscape")]
    public void EverySlideAndPageReadsWell(string screen)
    {
        LayoutWalk.Use(screen);
        Restart(asUser: false);
        Assert.Empty(LayoutWalk.FaultsOfEach(EverySlideAndPage));
        Assert.Empty(Complaints);
    }

    /// <summary>
    /// Each yield hands over a live screen that the next step replaces, so the caller has to
    /// examine one before it asks for another. Collecting them in a list first would leave earlier
    /// entries in a later state.
    /// </summary>
    private static IEnumerable<UiComponent> EverySlideAndPage()
    {
        var topics = OnboardingManager.Required.topicFileList.Select(entry => OnboardingManager.ReadTopic(entry.file)!);
        // Topics can share slides; by their id each is shown once, in a topic made for it alone.
        foreach (var slide in topics.SelectMany(topic => topic.slides).DistinctBy(slide => slide.id))
        {
            Slides.OpenWithTopic(new("", [slide]), skippable: false);
            Frames(2);
            yield return Slides.Object.AsUi();
        }
        var settings = SettingsScreen.Required;
        (SlidingScreen Screen, Action Turn)[] pages =
        [
            (settings, settings.NormalMode), (settings, settings.StartupMode), (settings, settings.ControlsMode),
            (Help, Help.LeaveAcknowledgementsMode), (Help, Help.EnterAcknowledgementsMode),
        ];
        // Other screens are closed first so that none overlaps. FinishSlide skips the movement,
        // the page is turned after that, and two frames let the layout follow.
        foreach (var (screen, turn) in pages)
        {
            SlidingScreens.CloseOthers(screen);
            screen.Open();
            screen.FinishSlide();
            turn();
            Frames(2);
            yield return screen.Object.AsUi();
        }
    }
}
