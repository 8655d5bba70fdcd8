/*
 * Drives the search screen as a user does, with typed text, keys and clicks, and checks what
 * becomes of the selection, the sex shown, the camera and the history. Most steps are animated or
 * take some frames, so the tests let time pass with Seconds or Frames before they look at the
 * result. AssertFramed holds the shared rule for a structure that the camera has gone to.
 */
namespace Tests.Search;

public sealed class AnatomySearchScreenTests : SearchScreenTest
{
    private const string Prostate = "001421";

    private static ObjectInspectionCamera Orbit => ObjectInspectionCamera.Required;

    [Theory]
    [InlineData("femur (thigh bone), l", "Femur (thigh bone), L", "female")]
    [InlineData("femoral artery, r", "Femoral artery, R", "female")]
    [InlineData("skull", "Skull", "female")]
    [InlineData("heart", "Heart", "female")]
    [InlineData("prostate", "Prostate", "male")]
    public void EnterSelectsShowsAndFramesTheFirstHit(string typed, string name, string sex)
    {
        // Something else is selected first, so that the check on SelectedObjects below also shows
        // that the old selection is gone.
        Tap(TibiaLeft);
        // Text and Enter go in one Send with no frame asked for between them, so Enter has to work
        // although the hits were not yet waited for.
        Send(new TextEvent(typed), new KeyEvent(Key.Enter, true), new KeyEvent(Key.Enter, false));
        Seconds(1.2f);

        var chosen = Selecting.LastSelectedObject!;
        Assert.Equal((name, sex), (StructureManager.GetStructureName(UtilityFunctions.getID(chosen)), Gender.getGender()));
        Assert.True(Visibility.IsObjectVisible(chosen));
        Assert.All(Selecting.SelectedObjects, selected => Assert.True(selected.IsWithin(chosen), selected.Name));
        AssertFramed(chosen);
        Assert.False(Panel.IsOpen());
        Assert.True(Controls.AreControlsEnabled());
    }

    [Fact]
    public void AWideStructureIsFramedWholeOnAnUprightScreen()
    {
        Screen.Set(600, 1200);
        Type("heart");
        Press(Key.Enter);
        Seconds(1.2f);
        // Half the width or height of such a screen belongs to the box.
        AssertFramed(Selecting.LastSelectedObject!, least: 0.3f);
    }

    [Fact]
    public void AClickAddsAHiddenStructureAndItsAlertLeadsThere()
    {
        var pose = Orbit.Pose;
        Type("femoral art");
        Click("Femoral artery, L");
        Seconds(1.2f);
        var artery = Selecting.LastSelectedObject!;
        // Adding shows and selects the artery but leaves the camera where it was; only the click
        // on the alert moves it.
        Assert.True(artery.Name.StartsWith("Femoral artery, L") && Looks.IsShown(artery) && Orbit.Pose.IsAt(pose));

        Click(UiFinder.VisibleTexts().Single(text => text.Contains("added to the view")));
        Seconds(1.2f);
        AssertFramed(artery);
    }

    [Fact]
    public void UndoTakesBackAChoiceOfTheOtherSexWithTheChangeOfSex()
    {
        Type("prostate");
        Click("Prostate");
        Seconds(1);
        Assert.Same(Structure(Prostate), Selecting.LastSelectedObject);

        HistoryManager.Required.Undo();
        Frames(2);
        // One undo has to take back three things together: the sex, the visibility and the
        // selection.
        Assert.Equal(("female", false, null),
            (Gender.getGender(), Visibility.IsObjectVisible(Structure(Prostate)), Selecting.LastSelectedObject));

        HistoryManager.Required.Redo();
        Frames(2);
        Assert.Equal(("male", true), (Gender.getGender(), Visibility.IsObjectVisible(Structure(Prostate))));
    }

    [Theory]
    [InlineData("female")]
    [InlineData("male")]
    public void EveryHitCanBeGoneTo(string sex)
    {
        Gender.setGender(sex);
        HistoryManager.Required.HaltHistory(true);
        // The query "[]" holds no word to match and so asks for the whole list. The condition runs
        // later, when ToArray reads the hits one by one. It sets the sex anew for each, because
        // going to a hit of the other sex changes it. A hit is missed if nothing got selected, if
        // its row still offers to add it, or if the camera has no way to go.
        var missed = AnatomySearch.Instance.PerformSearch("[]", null, out _).Where(hit =>
        {
            Gender.setGender(sex, skipGenderTimelineSwitch: true);
            AnatomySearchElement.GoToFunctionality(hit.id, hit.scene, hit.gender);
            Panel.PopulateResults([hit]);
            return Selecting.LastSelectedObject == null || Panel.list.Rows[0].OffersAdd || CameraFunctions.Required.aniDistance <= 0;
        });
        Assert.Empty(missed.Select(hit => $"{hit.name} {hit.id}").ToArray());
    }

    [Fact]
    public void ArrowKeysMoveTheMarkThroughTheListAndLeaveCaretAndCameraAlone()
    {
        var pose = Orbit.Pose;
        Type("fem");
        // The mark already stands on the first hit and does not wrap round to the last.
        Press(Key.Up);
        Assert.Same(Panel.Hits[0], Panel.MarkedHit);
        // Thirty steps down and one up put the mark on index 29, and PageDown adds as many rows as
        // are in view. The query must therefore give more than 29 hits plus one page.
        for (int i = 0; i < 30; i++) Press(Key.Down);
        Press(Key.Up);
        Press(Key.PageDown);

        var marked = Assert.Single(Panel.list.Rows.Values, row => row.IsMarked);
        Assert.Same(Panel.Hits[29 + Panel.list.LinesInView], marked.searchResult);
        Assert.InRange(marked.Rect.ScreenArea.Y, -0.5f, 1);
        // The caret still stands behind the three letters of "fem", so Up and Down did not move
        // it.
        Assert.True(Panel.inputField.Caret == 3 && Orbit.Pose.IsAt(pose));
    }

    [Fact]
    public void UnfinishedInputIsSearchedAndItsKeysStayWithTheInputMethod()
    {
        LocalizationManager.Required.ChangeLanguage("ja");
        // Both drafts are unfinished spellings of だいたいこつ; the second ends in a Latin letter that
        // is not yet kana, and must find the same bone.
        foreach (string draft in new[] { "だいたいこ", "だいたいこt" })
        {
            Send(new CompositionEvent(draft, draft.Length));
            Frames();
            Assert.StartsWith("大腿骨", HitNames[0], StringComparison.Ordinal);
        }
        // During composition these keys choose among the input method's suggestions, so neither
        // the mark nor the selection may change.
        Press(Key.Down);
        Press(Key.Enter);
        Assert.Same(Panel.Hits[0], Panel.MarkedHit);
        Assert.Null(Selecting.LastSelectedObject);

        Type("心臓");
        Assert.Equal("心臓", HitNames[0]);
    }

    [Fact]
    public void AQueryEmptiedBeforeItsHitsArriveShowsNone()
    {
        // The query is empty again before a frame has passed, so a search begun for "f" must not
        // fill the list afterwards.
        Send(new TextEvent("f"), new KeyEvent(Key.Backspace, true));
        Frames(3);
        Assert.Empty(Panel.Hits);
        Assert.False(Panel.filter.IsRunning);
    }

    [Fact]
    public void APopupThatComesAndGoesLeavesTheControlsOffUnderTheSearch()
    {
        PopupManager.Required.OpenQuitAppWarningPopupWindow();
        Seconds(0.6f);
        Click("No");
        Seconds(0.6f);
        // The popup is gone but the search is still open, and it needs the controls off until
        // Escape closes it.
        Assert.Equal((null, false), (Modals.Front, Controls.AreControlsEnabled()));

        Press(Key.Escape);
        Seconds(0.6f);
        Assert.True(Controls.AreControlsEnabled());
    }

    [Fact]
    public void ReopenedWhileItLeavesItStaysAndTypingReplacesTheOldQuery()
    {
        Type("fem");
        Press(Key.Escape);
        Seconds(0.3f);
        // After 0.3 seconds the screen is still on its way out: it counts as open but has given up
        // the text focus.
        Assert.True(Panel.IsOpen() && !Inputs.TextFocus);
        Panel.Open();
        // Long enough for the closing to have ended, had Open not stopped it.
        Seconds(1);
        Assert.True(Panel.IsOpen() && !Controls.AreControlsEnabled());
        Assert.Contains("Femur (thigh bone), L", UiFinder.VisibleTexts());

        // The old query still shows its hits, but the first typing replaces it, giving "tibia" and
        // not "femtibia".
        Type("tibia");
        Assert.Equal("tibia", Panel.inputField.Text);
    }

    [Fact]
    public void AChangeOfLanguageSearchesAgain()
    {
        Type("femur");
        LocalizationManager.Required.ChangeLanguage("it");
        Frames(3);
        Assert.StartsWith("Femore", Panel.list.Rows[0].searchResult!.name);
        Assert.Contains("Mostra", UiFinder.VisibleTexts());
    }

    /// <summary>Whole on the screen, on the camera's axis, and large.</summary>
    private static void AssertFramed(SceneObject structure, float least = 0.33f)
    {
        var box = VisibilityFunctions.BoundsOf(structure);
        var middle = Orbit.MainCamera.WorldToScreen(box.Center);
        // LensShift counts in halves of the screen: at a width of 1000, a shift of 0.2 puts the
        // axis at 500 * 1.2 = 600.
        var axis = Screen.Size / 2 * (Vector2.One + Orbit.MainCamera.LensShift);
        Assert.True(Vector2.Distance(new(middle.X, middle.Y), axis) < 2, $"The middle is at {middle}.");

        // Something as small as the prostate is shown with its surroundings.
        Rect outline = Outline(structure);
        // The larger of the two shares of the screen decides, so a long thin bone passes by its
        // length alone. The upper limit of 1 means that it fits.
        Assert.InRange(Math.Max(outline.Width / Screen.Width, outline.Height / Screen.Height), box.Size.Length() < 0.34f ? 0.18f : least, 1);
    }
}
