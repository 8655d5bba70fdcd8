/*
 * Walks through the program with keys and checks which control the focus ring marks after each
 * step. Keys are followed by a wait wherever something opens or closes, because the focus is
 * judged only once the change has settled. Several tests also go back with Escape and expect the
 * ring on the button that opened the panel.
 */
namespace Tests.Toolbar;

public sealed class KeyboardTests : BarTest
{
    /// <summary>
    /// The ring hangs beneath the control it marks, so its parent's name tells the focus; null
    /// means that no ring, or no parent, was found.
    /// </summary>
    private static string? Ringed => World.Find("Focus Ring")?.Parent?.Name;

    /// <summary>Each row opens something with Enter, and after the arrow stands where the keyboard is then; "Escape" leads back.</summary>
    [Theory]
    [InlineData("laptop", "systems", "region", "Escape", "systems")]
    [InlineData("laptop", "systems", "region", "Enter", "region_full_body", "Escape", "region", "Escape", "systems")]
    [InlineData("laptop", "history", "refresh", "Escape", "history")]
    [InlineData("laptop", "search", null, "Escape", "search")]
    [InlineData("small phone", "more", "back", "Tab", "settings", "Tab", "help", "Tab", "history", "Enter", "back", "Escape", "history", "Escape", "more")]
    public void TheKeyboardGoesIntoWhatAButtonOpensAndBackToIt(string screen, string button, params string?[] way)
    {
        StartOn(screen);
        TabTo(button);
        Press(Key.Enter);
        Seconds(1);
        Assert.Equal(way[0], Ringed);
        // Index 0 is the focus after Enter, then come pairs of key and expected focus: in the
        // second row i = 1 presses Enter and expects "region_full_body", i = 3 presses Escape and
        // expects "region". A row therefore needs an odd number of entries, or way[i + 1] runs
        // past the end.
        for (int i = 1; i < way.Length; i += 2)
        {
            Press(Enum.Parse<Key>(way[i]!));
            Seconds(1);
            Assert.Equal(way[i + 1], Ringed);
        }
    }

    [Fact]
    public void TheArrowsChooseInTheListOfRegionsAndLeaveTheBodyAlone()
    {
        // Keeps the key down for a while, so that a camera which also listened to the arrows would
        // have time to move.
        static void Hold(Key key)
        {
            Send(new KeyEvent(key, true));
            Seconds(0.3f);
            Send(new KeyEvent(key, false));
        }

        StartOn();
        TabTo("systems");
        foreach (string entered in (string[])["region", "region_full_body"])
        {
            Press(Key.Enter);
            Seconds(1);
            Assert.Equal(entered, Ringed);
        }
        var pose = ObjectInspectionCamera.Required.Pose;
        foreach (var key in (Key[])[Key.Down, Key.Down, Key.Up]) Hold(key);
        // Down twice and Up once come to one step below "region_full_body".
        Assert.Equal(("region_headneck", pose), (Ringed, ObjectInspectionCamera.Required.Pose));
        Press(Key.Enter);
        Seconds(1);
        Assert.Equal("headneck", RegionSelector.Required.GetRegion());
        // Choosing has closed the list; opening it again must put the focus on the chosen region,
        // not on the first.
        Press(Key.Enter);
        Seconds(1);
        Assert.Equal("region_headneck", Ringed);
        Press(Key.Escape);
        Seconds(1);

        // The counter-check: with the list closed the same key does move the camera, so the equal
        // pose above was no accident.
        Hold(Key.Down);
        Assert.NotEqual(pose, ObjectInspectionCamera.Required.Pose);
    }

    [Fact]
    public void ANoteIsWrittenSavedAndTakenUpAgainByKeysAlone()
    {
        StartOn();
        Use("bar_notes", "add_note");
        Send(new TextEvent("Femur"));
        Press(Key.Tab);
        Send(new TextEvent("The longest bone"));
        Press(Key.Tab);
        Assert.False(Inputs.TextFocus);
        TabTo("Title");
        Press(Key.Enter);
        // The expected title is "Thigh" and not "FemurThigh", so entering a field by key must let
        // typing replace its text.
        Send(new TextEvent("Thigh"));
        Press(Key.Tab);
        Press(Key.Tab);
        TabTo("save_note");
        Press(Key.Enter);
        Seconds(1);
        var note = TextboxManager.Required.GetTextboxes()[0];
        Assert.Equal(("Thigh", "The longest bone", true),
            (note.titleArea.Text, note.textArea.Text, PopupManager.Required.IsOpen(PopupID.CreateNotecard)));
    }

    [Fact]
    public void TheLanguageIsChangedByKeysAlone()
    {
        StartOn();
        TabTo("settings");
        // Each round opens what has the focus and goes to a row in it: "settings" leads to
        // "language", and that to "Deutsch", which the Enter after the loop chooses.
        foreach (string row in (string[])["language", "Deutsch"])
        {
            Press(Key.Enter);
            Seconds(1);
            Assert.NotNull(Ringed);
            TabTo(row);
        }
        Press(Key.Enter);
        Seconds(1);
        Assert.Equal("de", LocalizationManager.Required.currentLanguage);
        Press(Key.Escape);
        Seconds(1);
        Press(Key.Enter);
        Seconds(1);
        Assert.Equal("Deutsch", Ringed);
        foreach (string opener in (string[])["language", "settings"])
        {
            Press(Key.Escape);
            Seconds(1);
            Assert.Equal(opener, Ringed);
        }
    }

    [Fact]
    public void AfterAClickTabBeginsInWhatThatHasOpened()
    {
        StartOn();
        Tap(TibiaLeft);
        Seconds(1);
        Use("history");
        Press(Key.Tab);
        Assert.Equal("undo", Ringed);
        Press(Key.Escape);
        Seconds(1);
        Assert.Equal("history", Ringed);
    }

    [Fact]
    public void TabBeginsALessonInItsInfoBoxWhateverWasOpenBefore()
    {
        StartOn();
        Use("history");
        Use("history");
        // The second round starts with the focus left on the heart's panel by the first, so a new
        // lesson must draw the keyboard back to its info box.
        foreach (string lesson in (string[])["tour_your_heart_rate", "tour_heartbeat"])
        {
            ModelTourManager.Required.OpenTour(lesson, 0);
            Until(() => BeatingHeartController.Required.IsPlaying);
            Press(Key.Tab);
            Assert.True(World.Find("Focus Ring")!.IsWithin(InfoBox.Required.Object));

            // The heart's own panel comes next, and the bars after it.
            for (int i = 0; i < 10 && World.Find("Focus Ring")!.IsWithin(InfoBox.Required.Object); i++) Press(Key.Tab);
            Assert.Equal("Rate", Ringed);
            BeatingHeartController.Required.ExpandBPMDial();
            Seconds(1);
        }
    }

    [Fact]
    public void WhoHasSearchedForAStructureGoesOnInItsInfoBox()
    {
        StartOn();
        TabTo("search");
        Press(Key.Enter);
        Seconds(1);
        Send(new TextEvent("left tibia"));
        Seconds(0.5f);
        Press(Key.Enter);
        Seconds(2);
        Assert.True(World.Find("Focus Ring")!.IsWithin(InfoBox.Required.Object));
        Press(Key.Z);
        Seconds(1);
        Assert.Null(Ringed);
    }

    [Fact]
    public void TheEnterThatAnswersAQuestionDoesNotPressTheButtonThatAskedItAgain()
    {
        StartOn();
        TabTo("bar_save_view");
        Press(Key.Enter);
        Seconds(1);
        Send(new TextEvent("Bones"));
        Press(Key.Enter);
        Seconds(2);
        // The focus is back on the button that asked, so the same Enter reaching it would open the
        // question again and Modals.Front would not be null.
        Assert.Equal((null, "bar_save_view"), (Modals.Front, Ringed));
    }
}
