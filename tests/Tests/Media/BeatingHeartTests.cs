/*
 * Drives the beating heart through a tour stop as a user would, and checks that picture, sound,
 * rate dial, scrubbers and health readings agree. Open copies a shipped stop, lets the test change
 * the copy, loads it and waits until the heart has settled; the test then presses controls, sends
 * input or steps the world and reads the controllers. Those are singletons which the static
 * properties look up again at each use. The picture runs through three beats of 84 frames, 252 in
 * total, and many expected numbers follow from that.
 */
using Engine.Audio;
using Tests.Toolbar;

namespace Tests.Media;

public sealed class BeatingHeartTests : BarTest
{
    private static ModelTourManager Tour => ModelTourManager.Required;
    private static BeatingHeartController Panel => BeatingHeartController.Required;
    private static PlayableSceneController Heart => PlayableSceneController.instance!;
    private static HealthDataManager Health => HealthDataManager.Required;
    private static SoundPlayer Voice => Heart.Get<SoundPlayer>()!;

    /// <summary>
    /// Parts are split at the bar, merged, sorted and freed of duplicates, so "60|58-61" names 60
    /// once. A range without a start begins at 1, which makes "-3" read as 1 2 3. Reversed ranges,
    /// zero, unreadable numbers, a step of zero and a step without a range give nothing, and the
    /// rest of the text still counts. Rates end at 400, so the huge range yields two values instead
    /// of two billion.
    /// </summary>
    [Theory]
    [InlineData("16|40-52:4", "16 40 44 48 52")]
    [InlineData("60|58-61", "58 59 60 61")]
    [InlineData("100-50|-3|x|0", "1 2 3")]
    [InlineData("40-100:0|40-100:x|70", "70")]
    [InlineData("399-2000000000|5:2", "399 400")]
    [InlineData("", "")]
    public void TheDialReadsItsRange(string range, string rates) => Assert.Equal(rates, string.Join(' ', BPMDial.ParseRange(range)));

    [Fact]
    public void AtAnyFrameRateTheHeartBeatsAsOftenAsTheDialSays()
    {
        // With a range of one beat, 84 frames, the frame number falls back once a beat, and that
        // fall is what the loop counts.
        Open(stop => (stop.BPM, stop.EndFrame, stop.HeartSoundsEnabled) = (180, 84, false));
        foreach (int framesASecond in (int[])[144, 60, 13])
        {
            int beats = 0;
            // Starting in the middle of a beat keeps the end of the ten seconds half a beat away
            // from the next wrap, so rounding can't add or lose one: 180 / 60 * 10 = 30.
            Heart.SetFrame(42);
            for (int frame = 0, before = 42; frame < 10 * framesASecond; frame++, before = Heart.GetCurrentFrame())
            {
                // At 13 frames a second a step covers about 19 of the 84 picture frames, still far
                // less than a beat, so no wrap is skipped unseen.
                World.Step(1f / framesASecond);
                if (Heart.GetCurrentFrame() < before) beats++;
            }
            Assert.Equal(30, beats);
        }
    }

    [Fact]
    public void OnAMachineThatDropsFramesThePictureStaysWithTheSound()
    {
        PretendVoice device = null!;
        // The pretend voice has to be in place before Open, since the heart opens its voice while
        // the stop loads.
        SoundPlayer.OpenVoice = sound => device = new(sound);
        Open(stop => (stop.BPM, stop.HeartSoundsOn) = (180, true));
        // The seeks made while starting are noted here, so that the last assertion sees just those
        // made during playback. The fixed seed repeats the same steps in each run.
        var (chance, seeks, heard) = (new Random(5), device.Seeks, 0f);
        for (int i = 0; i < 300; i++)
        {
            // The program's clock takes no step longer than a tenth of a second.
            float seconds = i % 7 == 0 ? 0.1f + 0.2f * chance.NextSingle() : 0.05f * chance.NextSingle();
            // The voice plays the full time while the world is stepped by a tenth of a second at
            // most. After a hitch of 0.25 seconds the picture is thus 0.15 behind unless it
            // follows the sound.
            device.Play(seconds);
            heard += seconds;
            World.Step(MathF.Min(seconds, 0.1f));
            // At 180 bpm a beat lasts a third of a second, and IEEERemainder gives the signed
            // distance to the nearest whole beat. Being a whole beat apart counts as agreement, as
            // both look and sound the same.
            Assert.InRange(MathF.IEEERemainder(heard - Heart.currentTime, 1f / 3), -0.032f, 0.032f);
        }
        // The sound must not have been moved to meet the picture; the picture does the catching
        // up.
        Assert.Equal(seeks, device.Seeks);
    }

    [Fact]
    public void ARateKeepsTheFrameAndTakesTheNearestSound()
    {
        // A saved start frame may have a fraction, which is cut off and not rounded: 103.7 shows
        // frame 103.
        Open(stop => (stop.PlayOnStart, stop.SavedStartFrame) = (false, 103.7f));
        Assert.Equal((103, false), (Panel.CurrentFrame, Panel.IsPlaying));
        Panel.UpdateCurrentBPM(110, animate: false, showHeartIcon: false);
        Assert.Equal(103, Panel.CurrentFrame);
        // A sound of 0.5 seconds is one beat at 120 bpm, played at 110 / 120 of its speed to give
        // 110. Frame 103 is 103 - 84 = 19 frames into the second beat, so the voice must stand at
        // 19 / 84 of that sound.
        Assert.Equal(0.5, Voice.Sound!.Seconds, tolerance: 0.001);
        Assert.Equal(110 / 120f, Voice.Rate, tolerance: 0.001f);
        Assert.Equal(0.5 * 19 / 84, Voice.Position, tolerance: 0.001);
        Assert.Contains("Beating Heart Controls | Set BPM | 110", Hits);
    }

    [Fact]
    public void ARangeThatDoesNotLoopStopsAtItsEndAndStartsOver()
    {
        // The saved frame 70 lies outside 20 to 50, so playback begins at the start of the range.
        Open(stop => (stop.StartFrame, stop.EndFrame, stop.LoopWhenDone, stop.SavedStartFrame) = (20, 50, false, 70));
        Assert.InRange(Panel.CurrentFrame, 20, 25);
        Seconds(1);
        // The scrubber's value is a share of the whole 252 frames, not of the chosen range.
        // Rounding to a whole frame takes out the float error before the comparison.
        Assert.Equal((50, false, 50f / 252), (Panel.CurrentFrame, Panel.IsPlaying, MathF.Round(Panel.scrubber.Value * 252) / 252));
        Click("Play Pause");
        Assert.True(Panel is { IsPlaying: true, CurrentFrame: < 26 });
    }

    [Fact]
    public void AScrubberHoldsTheHeartWithinItsRangeAndLetsItGoOn()
    {
        Open(stop => (stop.StartFrame, stop.EndFrame) = (84, 168));
        Rect track = Panel.scrubber.Rect.ScreenArea;
        Send(new MouseMoveEvent(track.Center), new MouseButtonEvent(MouseButton.Left, true));
        Seconds(0.3f);
        // The track stands for 252 frames, so its centre is frame 126. The heart pauses while the
        // button is held.
        Assert.True(Panel is { IsPlaying: false, CurrentFrame: > 115 and < 137 });
        Send(new MouseMoveEvent(track.Center with { X = track.Min.X }));
        // The left end of the track means frame 0, which is held at the range's start, 84. Both
        // scrubbers must show the held value and not the pointer's place.
        Assert.Equal((84, Panel.ekgScrubber.Value), (Panel.CurrentFrame, Panel.scrubber.Value));
        Release();
        Assert.True(Panel.IsPlaying);
        // One drag is reported once, however many moves it has.
        Assert.Single(Hits, hit => hit.StartsWith("Beating Heart Controls | Seek"));
    }

    [Fact]
    public void TheSwitchesShowAndHideAndAnArrowWaitsForItsPhaseInEveryBeat()
    {
        // The heart stands still, so that a frame set by hand is still there when the world has
        // been stepped.
        Open(stop => stop.PlayOnStart = false);
        static Renderer Leaf(string id) => Structure(id).Get<Renderer>()!;
        string Arrows(int frame)
        {
            Heart.SetFrame(frame);
            Frames();
            return $"{Leaf("699027").Visibility}{Leaf("699028").Visibility}";
        }

        // Phases count within a beat of 84 frames: 84 + 70 shows the first arrow in the second
        // beat, 168 + 35 the second arrow in the third, and at 54 neither is seen.
        Assert.Equal(["10", "01", "10", "01", "00"], ((int[])[10, 35, 84 + 70, 168 + 35, 168 + 54]).Select(Arrows));
        Use("heart_blood", "heart_arrows", "heart_conduction");
        Seconds(0.4f);
        // Frame 35 would show the second arrow, so "00" there proves the switch and not the phase.
        // The wait before it lets the fades finish.
        Assert.Equal((0, "00", 0.8f, true),
            (Leaf("699012").Visibility, Arrows(35), Leaf("440026_beat").Visibility, Leaf("699002").ShowsMap));
        Use("heart_conduction");
        Assert.False(Leaf("699002").ShowsMap);
        Assert.Contains("Beating Heart Controls | Blood Toggle | Off", Hits);
    }

    [Fact]
    public void TheDialClosesWithTheEcgOnlyWhenThatOpenedIt()
    {
        Open();
        Use("heart_ecg");
        Assert.True(Panel.Dial.IsExpanded);
        Use("heart_ecg");
        Assert.False(Panel.Dial.IsExpanded);
        // Here the dial is open before the trace appears, so hiding the trace must leave it open.
        Use("Rate", "heart_ecg", "heart_ecg");
        Assert.True(Panel.Dial.IsExpanded);
    }

    [Fact]
    public void TheKeyboardTurnsTheOpenDial()
    {
        Open();
        Use("Rate");
        int before = Heart.BPM;
        TabTo("Chosen Rate");
        foreach (var key in (Key[])[Key.Down, Key.Down, Key.Down, Key.Up]) Press(key);
        // Three steps down and one up make two down, and 8 / 2 = 4 bpm a step. The rate takes
        // effect while turning; Enter just closes the dial.
        Assert.Equal(before + 8, Heart.BPM);
        Press(Key.Enter);
        Assert.Equal((before + 8, false), (Heart.BPM, Panel.Dial.IsExpanded));
    }

    [Fact]
    public void WhoOpensTheDialBesideTheEcgByKeysTurnsItAtOnce()
    {
        Open();
        Use("heart_ecg");
        int before = Heart.BPM;
        TabTo("Rate");
        // The trace has already opened the dial, so the first Enter closes it and the second opens
        // it again. That opening must bring the keys to the dial, because Down follows without
        // another TabTo.
        for (int i = 0; i < 2; i++)
        {
            Press(Key.Enter);
            Seconds(1);
        }
        Press(Key.Down);
        Assert.True(Heart.BPM > before, $"{before} {Heart.BPM}");
    }

    [Fact]
    public void AFlungDialComesToRestOnOneRateAndReportsThatAlone()
    {
        Open(stop => stop.EKGOn = true);
        Seconds(0.5f);
        // Loading the stop and opening the trace leave reports of their own, which would spoil the
        // count of one below.
        Hits.Clear();
        Vector2 middle = Panel.Dial.Rect.ScreenArea.Center;
        Send(new MouseMoveEvent(middle), new MouseButtonEvent(MouseButton.Left, true));
        // Eight moves of 5 add up to a drag of 40, and the release lets the dial run on by itself
        // for the three seconds that follow.
        for (int step = 1; step <= 8; step++) Send(new MouseMoveEvent(middle + new Vector2(0, 5 * step)));
        Release();
        Seconds(3);

        Assert.InRange(Heart.BPM, 68, 120);
        // Rates passed on the way are not reported, just the one where the dial rests, and its
        // option has to stand in the middle within one unit.
        Assert.Equal($"Beating Heart Controls | Set BPM | {Heart.BPM}", Assert.Single(Hits));
        Assert.Equal(middle.Y, Panel.Dial.Options.Single(option => option.BPM == Heart.BPM).Rect.ScreenArea.Center.Y, tolerance: 1);
    }

    [Fact]
    public void TheMenuSilencesTheHeartAndNotesStopIt()
    {
        Open();
        Assert.True(Voice is { IsPlaying: true, Mute: false });
        MainMenuScreen.Required.Open();
        Frames();
        // The menu mutes the voice and leaves it running, so closing the menu needs no restart. A
        // mode that annotates stops both picture and voice.
        Assert.True(Voice.Mute);
        MainMenuScreen.Required.Close();
        Frames();
        Assert.False(Voice.Mute);
        new PretendMode { Rank = ModeRank.Overlay, Traits = ModeTraits.Annotates }.Enter();
        Frames();
        Assert.False(Panel.IsPlaying || Voice.IsPlaying);
    }

    [Theory]
    [InlineData(0, 1)]
    [InlineData(-70, 1)]
    [InlineData(int.MaxValue, 400)]
    public void ABadRateIsReportedAndTheTourGoesOn(int bpm, int played)
    {
        // The other settings are bad too: a start frame far past the end, a negative end and a
        // dial step of zero. Playback must still stay within the first beat.
        Open(stop => (stop.BPM, stop.StartFrame, stop.EndFrame, stop.BPMDialRange) = (bpm, 1e9f, -4, "1-2000000000:0"));
        Seconds(0.5f);
        // The heart runs at the nearest rate it can play, 1 or 400, while the panel's own rate
        // reads -1.
        Assert.Equal((played, -1), (Heart.BPM, Panel.BPM));
        Assert.InRange(Panel.CurrentFrame, 0, 84);
        Assert.Contains("cannot be played", Assert.Single(Complaints));
        Assert.NotNull(SlidingAlertManager.Required.currentAlert);
        Tour.GoNext();
        // The next stop has a rate of 8, so this proves that the tour went on and took its
        // settings.
        Until(() => Panel is { IsPlaying: true, BPM: 8 });
    }

    [Fact]
    public void ThePanelGoesWithItsHeart()
    {
        Open();
        float left = ScreenRoom.Taken.Left;
        var broken = Tour.CurrentTourStop!.Copy();
        // A timeline that can't be read leaves the stop without a heart, so the panel must go and
        // give back the room it took at the left.
        broken.Timeline = "{nonsense";
        Tour.LoadModelTour(Tour.CurrentModelTour, 0, broken);
        Seconds(1);
        Assert.False(Panel.IsActive || Shows("Play Pause"));
        Assert.True(left > 0 && ScreenRoom.Taken.Left == 0);
    }

    [Fact]
    public void ATypedRateSetsTheHeartIsKeptForItsKindAndGoesIntoNoReport()
    {
        Open(tour: "tour_your_heart_rate");
        Use("heart_pulse");
        Seconds(0.6f);
        PopupManager.Required.MostRecentActiveWindow()!.Card.initialInputField!.Text = "137";
        Use("set_bpm");
        Until(() => Heart.BPM == 137);
        Assert.True(Panel.Dial.IsExpanded && Shows("My heart rate: 137 bpm") && ContentModes.Has(ModeTraits.ShowsHealthData));
        // The dial's rates are five apart here, and the typed 137 is put in between them in order.
        Assert.Equal([135, 137, 140], Panel.Dial.Options.Select(option => option.BPM).Where(bpm => bpm is > 130 and < 145));

        Go(1);
        Assert.Equal((60, 0), (Heart.BPM, Health.CurrentHeight));
        Go(-1);
        Assert.Equal((137, HeartIconStyle.Full), (Heart.BPM, Panel.Dial.Options.Single(option => option.HeartIcon != null).HeartIcon));
        // A typed pulse is health data, so neither the reported hits nor the log may end in it,
        // although ordinary rate changes are reported.
        Assert.DoesNotContain(Hits.Concat(Log.Recent.Select(line => line.Text)), line => line.EndsWith(" 137"));
    }

    [Fact]
    public void ASavedStopKeepsItsSettingsAndItsOwnReading()
    {
        var workout =
            new HealthDataResults { success = true, date = 4_000_000_000, heartRate = 120, heartRateMin = 90, heartRateMax = 150 };
        workout.dataType = HealthDataType.WorkoutHeartRate;
        Preferences.SetString(Constants.LastSavedWorkoutDataPlayerPref, workout.ToJSON());
        Open(tour: "tour_your_heart_rate", index: 2);
        Use("heart_blood", "Play Pause");
        Heart.SetFrame(37);
        var saved = new ModelTourStopLibraryEntry("Mine", Tour.CurrentTourStop!.Timeline, "male", Tour.CurrentTourStop);
        // The stored workout is spoilt after the entry was made, so the reading shown on reopening
        // must come from the entry itself.
        Preferences.SetString(Constants.LastSavedWorkoutDataPlayerPref, "{ damaged");

        Assert.True(saved.Open());
        Seconds(2);
        Assert.Equal((150, 37, false, false), (Heart.BPM, Panel.CurrentFrame, Panel.IsPlaying, Panel.BloodOn));
        Assert.Equal("90 Empty, 120 Half, 150 Full",
            string.Join(", ",
                Panel.Dial.Options.Where(option => option.HeartIcon != null).Select(option => $"{option.BPM} {option.HeartIcon}")));
        Assert.Equal("Maximum: 150 bpm\nMinimum: 90 bpm\nAverage: 120 bpm", Health.additionalInformationText.Text);
        // 4,000,000,000 seconds of Unix time fall in a year ending in 96.
        Assert.Contains("96", Health.lastUpdatedText.Text);
        Assert.False(MainButtonsControl.Required.heartRateButton.IsActive());
    }

    [Theory, MemberData(nameof(LayoutWalk.Screens), MemberType = typeof(LayoutWalk))]
    public void ThePanelFits(string screen)
    {
        Open(stop => stop.EKGOn = true, screen: screen);
        Assert.Empty(LayoutWalk.Faults(() => Panel.Object.AsUi()));
    }

    [Fact]
    public void OnASidewaysPhoneTheHeartStaysLargeBetweenDialAndBoxAndTheStoryCanBeRead()
    {
        Open(stop => stop.EKGOn = true, "tour_your_heart_rate", screen: "small phone, landscape");
        Health.UpdateBasedOnHealthDataResults(new() { success = true, heartRate = 93, dataType = HealthDataType.HeartRate });
        Seconds(1);
        Assert.True(Shows("My heart rate: 93 bpm") && Shows("About this view"));
        Use("About this view");
        Seconds(1);
        Rect heart = Outline(Heart.Object), box = InfoBox.Required.Rect.ScreenArea, trace = Panel.ekgScrubber.Rect.ScreenArea;
        // Y grows upwards, so the heart stands right of the dial, left of the box and above the
        // trace.
        Assert.True(heart.X > Panel.Dial.Rect.ScreenArea.Max.X && heart.Max.X < box.X && heart.Y > trace.Max.Y, $"{heart}");
        Assert.True(heart.Height > 0.55f * Screen.Height && box.Y > trace.Max.Y, $"{heart} {box}");
        Assert.InRange(DefinitionsAndDiseasesControl.Required.Data.CurrentHeight - AboutThisViewButton.Height, 120, 400);
    }

    [Theory]
    [InlineData("tour_heartbeat")]
    [InlineData("tour_your_heart_rate")]
    [InlineData("tour_too_fast_too_slow")]
    public void TheWholeStoryIsReadBesideTheOpenEcg(string tour)
    {
        Open(stop => stop.EKGOn = true, tour);
        Screen.Set(1180, 820);
        Seconds(1);
        // Gathering the cases first lets one failure name them together. A text box that scrolls
        // vertically holds more than it can show.
        List<string> cut = [];
        for (int stop = 0; stop < Tour.CurrentModelTour!.Stops.Count; stop++, Go(1))
        {
            foreach (string language in LocalizationManager.supportedLanguages)
            {
                LocalizationManager.Required.ChangeLanguage(language);
                Seconds(0.5f);
                if (DefinitionsAndDiseasesControl.Required.scrollRect.Vertical) cut.Add($"{stop} {language}");
            }
        }
        Assert.Empty(cut);
        Assert.True(InfoBox.Required.Rect.ScreenArea.Y > ToolBar.Current.rect.ScreenArea.Max.Y);
    }

    [Theory]
    [InlineData("small phone")]
    [InlineData("small phone, landscape")]
    public void OnAPhoneADefinitionCanBeReadWhileTheEcgIsOpen(string screen)
    {
        Open(stop => stop.EKGOn = true, screen: screen);
        SelectionFunctions.Required.selectObjectByID("000706_beat", SelectionFunctions.FromSearch);
        Seconds(1);
        Use("Definition");
        Seconds(1);
        Assert.InRange(DefinitionsAndDiseasesControl.Required.Data.CurrentHeight, 60, 400);
        Assert.True(InfoBox.Required.Rect.ScreenArea.Y > Panel.ekgScrubber.Rect.ScreenArea.Max.Y);
        Use("Definition");
        Seconds(1);
        Assert.True(Shows("Fade"));
    }

    private static void Go(int direction)
    {
        Tour.Advance(direction);
        Seconds(1.5f);
    }

    /// <summary>
    /// The stop at the index must be a heart stop, or the cast throws. The change is made to a
    /// copy, so the shipped tour stays as it was for later tests.
    /// </summary>
    private void Open(Action<BeatingHeartTourStop>? change = null, string tour = "tour_heartbeat", int index = 0, string screen = "laptop")
    {
        StartOn(screen);
        var shipped = ModelTourLoader.Required.GetContentWithID(tour)!;
        var stop = (BeatingHeartTourStop)((ModelTourStop)shipped.Stops[index]).Copy();
        change?.Invoke(stop);
        Tour.LoadModelTour(shipped, index, stop);
        // A moving camera, a stop still changing or a heart about to start would shift frames and
        // areas under the test.
        Until(() => Panel.IsActive && !Tour.IsChangingStops && !CameraFunctions.Required.animating && !Heart.IsAboutToPlay);
    }
}
