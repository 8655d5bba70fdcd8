/*
 * Checks the notes and pen strokes made over the body: when leaving asks about them, which input
 * they keep from the view, and where they stand when notes, bars or the window change. A test
 * starts the program with StartOn or Annotate, acts through inherited helpers such as Use, Click
 * and Send, and reads the outcome from the managers through the properties at the top. Seconds and
 * Frames let the program run on between an action and the assertion that depends on it.
 */
using Tests.Toolbar;

namespace Tests.Annotation;

public sealed class NoteTests : BarTest
{
    private static AnnotateMode Mode => AnnotateMode.Required;
    private static TextboxManager Notes => TextboxManager.Required;
    /// <summary>
    /// The last note in the list, looked up on each use, so it means another note once one is
    /// added. Throws while there are no notes.
    /// </summary>
    private static Textbox Note => Notes.GetTextboxes()[^1];
    private static IReadOnlyList<Polyline> Strokes => LineDrawer.Required.Strokes;
    private static bool IsAsked => PopupManager.Required.IsOpen(PopupID.AnnotateWarning);
    /// <summary>
    /// Joins the timeline and the camera's position in one string, so a single comparison shows
    /// whether either has changed.
    /// </summary>
    private static string View => HistoryManager.Required.GetCurrentTimeline() + ObjectInspectionCamera.Required.MainCamera.Object.Position;

    [Fact]
    public void TheKeptQuestionAboutNotesStaysOnCancelAndBackAsksForANameOnYesAndLeavesOnNo()
    {
        StartOn();
        Use("bar_notes", "add_note");
        var screen = Templates.Instantiate(AnnotateWarningUIScreen.Path, UniversalAppMaster.Required.GetCanvasObject())!
            .Get<AnnotateWarningUIScreen>()!;
        (Action Answer, bool Stays, bool AsksForName)[] cases =
            [(() => Use("cancel"), true, false), (Escape, true, false), (() => Use("yes"), true, true), (() => Use("no"), false, false)];
        // The cases share one session, so their order counts: "no" leaves the mode and has to come
        // last.
        foreach (var (answer, stays, asksForName) in cases)
        {
            screen.Open();
            Seconds(0.8f);
            answer();
            Assert.Equal((false, stays, asksForName), (screen.IsOpen(), Mode.IsOn, PopupManager.Required.HasActiveWindow()));
            // "yes" leaves the window that asks for a name open; it is closed so that the next
            // case starts without one.
            if (asksForName) Use("cancel");
        }
    }

    [Fact]
    public void AnotherToolClearsTheNotesAndTheFullScreenOnlyWhileThePenIsOut()
    {
        StartOn();
        Use("bar_notes");
        var menu = guiMenu.Required;
        (Action Open, bool Drew, int NotesLeft, bool Draws)[] cases =
        [
            (() => menu.toggleButtons("draw"), true, 1, true),
            (() => menu.helpButton(), true, 0, true),
            (() => menu.searchButton(), false, 0, false),
            (() => menu.maxMinButton(), false, 1, false),
            (() => menu.maxMinButton(), true, 1, true),
            (() => menu.maxMinButton(), true, 0, false),
        ];
        // The cases build on each other. The same maxMinButton call with the pen out keeps the
        // note the second time and clears it the third, as the calls before it have changed the
        // full screen.
        foreach (var (open, drew, notesLeft, draws) in cases)
        {
            // Adds a note only when the last case cleared them, so every case starts with exactly
            // one.
            if (Notes.GetTextboxCount() == 0) Mode.AddNote();
            menu.ActivateDrawButton(drew);
            open();
            Frames(2);
            Assert.Equal((notesLeft, draws), (Notes.GetTextboxCount(), AnnotateMode.IsDrawing));
        }
    }

    [Fact]
    public void APressIsTheInterfacesOverABarAndWhileNotesAreMade()
    {
        static bool IsTaken(Vector2 place)
        {
            // Presses without moving and without letting go, so that checkTouch is asked while the
            // press is still held.
            PressAndMove(place, place, steps: 1);
            bool isTaken = guiMenu.Required.checkTouch();
            Release();
            Seconds(0.8f);
            return isTaken;
        }

        StartOn();
        Vector2 beside = new(1100, 400);
        // The elements are evaluated in order. The place beside the bar is free at first; the
        // press on bar_notes is taken and also starts the notes, after which the same place is
        // taken too.
        Assert.Equal([false, true, true], [IsTaken(beside), IsTaken(UiFinder.Find("bar_notes")!.Value.Center), IsTaken(beside)]);
        // With nothing pressed, there is no touch to take.
        Assert.False(guiMenu.Required.checkTouch());
        guiMenu.Required.maxMinButton();
        Assert.False(IsTaken(beside));
    }

    [Theory, InlineData("small phone"), InlineData("small phone, landscape")]
    public void ANewNoteDoesNotLieOnTheInfoBox(string screen)
    {
        StartOn(screen);
        Tap(TibiaLeft);
        // On a phone the notes button is reached through the tools, and the note has a button of
        // its own.
        Use("tools", "bar_notes", "phone_note");
        Assert.False(Note.Rect.ScreenArea.Overlaps(InfoBox.Required.Rect.ScreenArea));
    }

    [Fact]
    public void TypingReachesNoShortcutAndEscapeGoesOneStepBack()
    {
        StartOn();
        Tap(TibiaLeft);
        Use("bar_notes", "add_note");
        var (view, size) = (View, Note.Rect.Size);
        // Picks the keys with a name of one character, such as H or W, and three more that could
        // move the view or delete something.
        foreach (var key in Enum.GetValues<Key>().Where(key => key.ToString().Length == 1 || key is Key.Left or Key.Up or Key.Delete))
        {
            Send(new KeyEvent(key, true));
            Frames(3);
            Send(new KeyEvent(key, false));
        }
        Send(new TextEvent("90"));
        Seconds(1);
        // The key events carry no characters, so the title holds just the "90" sent as text, while
        // the view and the note's size are as before.
        Assert.Equal((view, size, "90"), (View, Note.Rect.Size, Note.titleArea.Text));

        // The first Escape takes the focus from the text, the second brings up the question and
        // the third closes that again with the note kept. The fourth asks once more, and "no" then
        // leaves and drops the note.
        Escape();
        Assert.Equal((false, false, true), (Inputs.TextFocus, IsAsked, Mode.IsOn));
        Escape();
        Assert.True(IsAsked);
        Escape();
        Assert.Equal((false, true, 1), (IsAsked, Mode.IsOn, Notes.GetTextboxCount()));
        Escape();
        Use("no");
        Assert.Equal((false, 0, false), (Mode.IsOn, Notes.GetTextboxCount(), Shows("add_note")));
    }

    [Theory]
    [InlineData("laptop", "button")]
    [InlineData("laptop", "content")]
    [InlineData("laptop", "exit")]
    [InlineData("laptop", "menu")]
    [InlineData("laptop", "window")]
    [InlineData("small phone", "button")]
    [InlineData("small phone", "content")]
    public void NoWayOutLosesANoteWithoutTheQuestion(string screen, string way)
    {
        bool opened = false;
        // Tries to leave by the way under test. Content and window are requests from outside the
        // notes, and they too have to wait for the answer.
        void Leave()
        {
            if (way == "button") Click(screen == "laptop" ? "bar_notes" : "back");
            else if (way == "menu") Click("Menu");
            else if (way == "exit") VisibilityButtonsControl.Required.ExitButton();
            else if (way == "window") Host.Close();
            else
            {
                Bar.EnterSpotlight();
                ContentLauncher.Required.Open(new(() => opened = true));
            }
            Seconds(0.8f);
        }

        Annotate(screen, screen == "laptop" ? "add_note" : "phone_note");
        Send(new TextEvent("keep me"));
        Leave();
        Use("cancel");
        // After "cancel" the note is intact and the request has not gone through: nothing was
        // opened and no quit was asked for.
        Assert.Equal((true, "keep me", false, false), (Mode.IsOn, Note.titleArea.Text, opened, Host.QuitRequested));

        Leave();
        Use("no");
        // After "no" the note is gone and the held request is carried out, so opened is true just
        // for "content" and QuitRequested just for "window".
        Assert.Equal((false, 0, way == "content", way == "window"), (Mode.IsOn, Notes.GetTextboxCount(), opened, Host.QuitRequested));
        Assert.False(Shows("draw"));
    }

    [Fact]
    public void EmptyNotesGoWithoutAQuestionAndNoneHidesAnother()
    {
        Annotate("laptop", "add_note", "add_note");
        // The second note must not be placed exactly over the first, or it would hide it.
        Assert.NotEqual(Notes.GetTextboxes()[0].Rect.ScreenArea, Note.Rect.ScreenArea);
        Use("bar_notes");
        Assert.Equal((false, false, 0), (IsAsked, Mode.IsOn, Notes.GetTextboxCount()));
    }

    [Theory]
    [InlineData(-200, 0, Align.Left)]
    [InlineData(200, 100, Align.Right)]
    [InlineData(20, 200, Align.Top)]
    [InlineData(130, -220, Align.Bottom)]
    public void ALeaderLineKeepsItsEndWhileTheNoteMovesAndGoesWhenDroppedOnIt(float x, float y, Align side)
    {
        Annotate("laptop", "add_note");
        // Moves the note to a known place first, so that the ends on all four sides fall inside
        // the window.
        Drag(Note.textArea.Rect.ScreenArea.Center, new(500, 400));
        // The end is given from the note's centre with y pointing up, so (20, 200) lies above it
        // and is expected at Align.Top.
        var (leader, end) = (Note.leaderLine, Note.Rect.ScreenArea.Center + new Vector2(x, y));
        Drag(leader.baseRT.ScreenArea.Center, end);
        Assert.Equal((true, side), (leader.IsShown, leader.Side));

        var before = Note.Rect.ScreenArea.Center;
        // Moves the note down by 20. The line's end has to stay where it was dropped, within one
        // pixel, and not travel along.
        Drag(before, before + new Vector2(0, -20));
        Assert.Equal(before.Y - 20, Note.Rect.ScreenArea.Center.Y, 0.5f);
        Assert.True(Vector2.Distance(end, leader.target.ScreenPosition) < 1);

        // Dropping the end on the note itself removes the line, and the drag must not leave the
        // note marked as in use.
        Drag(end, Note.Rect.ScreenArea.Center);
        Assert.False(leader.IsShown || Notes.InteractingWithTextbox());
    }

    [Fact]
    public void ANoteStaysOffTheBarGrowsWithItsWordsAndTakesTheSizeOfGripAndFingers()
    {
        Annotate("laptop", "add_note");
        // Aims at the lower edge of the screen, where the bar is, so the note has to stop above
        // it.
        Drag(Note.textArea.Rect.ScreenArea.Center, new(600, 0));
        Assert.False(Note.Rect.ScreenArea.Overlaps(Bar.rect.ScreenArea));

        Click(Note.textArea.Rect.ScreenArea.Center);
        Send(new TextEvent(string.Join(' ', Enumerable.Repeat("ligament", 40))));
        Frames(2);
        // The height the text asks for has to fit in its area, with one unit allowed for rounding.
        Assert.True(Note.textArea.Measure(1).Preferred <= Note.textArea.Rect.Height + 1);
        Assert.False(Note.Rect.ScreenArea.Overlaps(Bar.rect.ScreenArea));

        // Drags the grip far up and to the left, so the note shrinks until its smallest size stops
        // it.
        Drag(UiFinder.Find("Grip")!.Value.Center, new(0, 800));
        Assert.Equal(new(Textbox.minWidth, Textbox.minHeight), Note.Rect.Size);

        var (middle, apart) = (Note.textArea.Rect.ScreenArea.Center, new Vector2(20, 0));
        // Places two fingers level with each other on either side of the note's middle, 40 pixels
        // apart for each step of spread.
        void Fingers(TouchPhase phase, int spread) =>
            Send(new TouchEvent(0, phase, middle - spread * apart), new TouchEvent(1, phase, middle + spread * apart));
        Fingers(TouchPhase.Began, 1);
        for (int spread = 2; spread <= 5; spread++) Fingers(TouchPhase.Moved, spread);
        Fingers(TouchPhase.Ended, 5);
        // The fingers go from 40 to 200 pixels apart along a level line, so the note grows in
        // width and keeps its height.
        Assert.Equal(new(Textbox.minWidth + 120, Textbox.minHeight), Note.Rect.Size);
        Assert.False(Notes.InteractingWithTextbox());
    }

    [Fact]
    public void AStrokeLeavesTheBodyAloneEndsAtTheBarAndIsAskedAbout()
    {
        Annotate("laptop", "add_note", "draw");
        string view = View;
        // A plain press on a note must not lock the pen out.
        Click(Note.Rect.ScreenArea.Max - new Vector2(2, 50));
        // The first stroke runs free, the second goes down into the bar, and the third begins on
        // the note and so must not draw. That leaves two strokes.
        Drag(new(700, 500), new(900, 300));
        Drag(new(1000, 200), new(1000, 10));
        Drag(Note.textArea.Rect.ScreenArea.Center, new(300, 600));

        Assert.Equal((2, view), (Strokes.Count, View));
        // The points are local to the stroke, so they are turned into screen positions before they
        // are compared with the bar.
        Assert.All(Strokes[1].Points, point => Assert.False(Bar.rect.ScreenArea.Contains(Strokes[1].Rect.LocalToScreen(point))));
        Use("draw", "cancel");
        Assert.Equal(2, Strokes.Count);
        // "no" drops the strokes and puts the pen away but keeps the note, as the question was
        // about the drawing.
        Use("draw", "no");
        Assert.Equal((0, false, 1), (Strokes.Count, AnnotateMode.IsDrawing, Notes.GetTextboxCount()));

        // The pen is away, yet the mode is still on, so this drag must not turn the body. The same
        // drag does turn it once Escape has left the mode.
        Drag(new(700, 500), new(900, 300));
        Assert.Equal(view, View);
        Escape();
        Assert.False(Mode.IsOn);
        Drag(new(700, 500), new(900, 300));
        Assert.NotEqual(view, View);
    }

    [Theory, InlineData("add_note"), InlineData("draw")]
    public void WhatIsWrittenOnThePictureHoldsTheBodyStill(string tool)
    {
        StartOn();
        Tap(TibiaLeft);
        Press(Key.H);
        Use("bar_notes", tool);
        // A new note takes the text focus. It is given up here so that the keys below arrive as
        // shortcuts and not in the note.
        if (Inputs.TextFocus) Escape();
        string view = View;

        Vector2 place = new(640, 400), apart = new(40, 0);
        Send(new MouseMoveEvent(place), new WheelEvent(new(0, 3)));
        // Opens two fingers from 80 to 400 pixels apart, a pinch that must not reach the camera.
        for (int spread = 1; spread < 6; spread++)
        {
            var phase = spread == 1 ? TouchPhase.Began : TouchPhase.Moved;
            Send(new TouchEvent(1, phase, place - spread * apart), new TouchEvent(2, phase, place + spread * apart));
        }
        // Lifts the fingers where the last step of the loop left them, at a spread of 5.
        Send(new TouchEvent(1, TouchPhase.Ended, place - 5 * apart), new TouchEvent(2, TouchPhase.Ended, place + 5 * apart));
        foreach (var key in (Key[])[Key.Left, Key.W, Key.Z, Key.R]) Press(key);
        Seconds(1.2f);
        Assert.Equal(view, View);
    }

    [Fact]
    public void ANoteComesBackToItsPlaceWithTheWindow()
    {
        Annotate("laptop", "add_note");
        Drag(Note.textArea.Rect.ScreenArea.Center, new(1100, 400));
        Rect before = Note.Rect.ScreenArea;
        // The array is filled before the loop starts, so its second entry holds the first size of
        // the window although the loop has narrowed it to 500 by then.
        foreach (var (width, height) in ((int, int)[])[(500, Screen.Height), (Screen.Width, Screen.Height)])
        {
            Screen.Set(width, height);
            Seconds(0.5f);
        }
        Assert.True(Vector2.Distance(before.Center, Note.Rect.ScreenArea.Center) < 1);
    }

    [Theory]
    [InlineData("small phone", 844, 390)]
    [InlineData("small phone, landscape", 390, 844)]
    [InlineData("laptop", 800, 1280)]
    public void AStrokeStaysOnItsPlaceOfTheBodyWhenTheDeviceIsTurned(string screen, int width, int height)
    {
        StartOn(screen);
        Tap(TibiaLeft);
        Seconds(1);
        if (UniversalAppMaster.IsIPhone()) Use("tools");
        Use("bar_notes", "draw");
        // The way from the fibula's centre to the stroke's first point, worked out anew on each
        // call, so after the turn it uses the new places of both.
        Vector2 FromFibula() => Strokes[0].Rect.LocalToScreen(Strokes[0].Points[0]) - Outline(Structure(FibulaLeft)).Center;
        // Begins and ends the stroke at the fibula's centre, so the distance starts out near zero
        // and what is measured later is drift.
        LineDrawer.Required.BeginDraw(Outline(Structure(FibulaLeft)).Center);
        LineDrawer.Required.EndDraw();

        Screen.Set(width, height);
        Seconds(1.5f);
        // Allows a drift of under three pixels and prints the distance when the test fails.
        Assert.True(FromFibula().Length() < 3, $"{FromFibula()}");
    }

    [Fact]
    public void TheInfoBoxThatMadeWayForANoteComesBackWhenThatIsGone()
    {
        StartOn("small phone");
        Tap(TibiaLeft);
        // Lets the info box come to rest, as its place is compared exactly further down.
        Seconds(0.8f);
        Rect before = InfoBox.Required.Rect.ScreenArea;
        Use("tools", "bar_notes", "phone_note");
        Assert.NotEqual(before, InfoBox.Required.Rect.ScreenArea);
        // Gives up the text focus first. The note is still empty, so "back" then leaves without a
        // question.
        if (Inputs.TextFocus) Escape();
        Use("back");
        Assert.Equal(before, InfoBox.Required.Rect.ScreenArea);
    }

    [Fact]
    public void AFlatPictureFillsTheScreenForAsLongAsItIsWrittenOn()
    {
        StartOn();
        // Enters a mode with the trait for flat pictures, which is what makes the notes switch to
        // full screen.
        new PretendMode { Traits = ModeTraits.ZoomsPicture }.Enter();
        Use("bar_notes", "add_note");
        Send(new TextEvent("x"));
        // The full screen is on, but the bar has to stay in view.
        Assert.Equal((true, false, false), (Bar.isInFullScreenMode(), Bar.IsOffScreen, Shows("draw")));
        Use("bar_notes");
        Assert.True(Shows("draw"));

        Use("leave_full_screen", "cancel");
        // "cancel" keeps both the full screen and the notes; after "no" further down, both have to
        // be gone.
        Assert.True(Bar.isInFullScreenMode() && Mode.IsOn);
        Escape();
        Use("no");
        Assert.False(Bar.isInFullScreenMode() || Mode.IsOn);
    }

    /// <summary>
    /// Starts on a screen, opens the notes and presses the given buttons in order. On a phone the
    /// tools have to be opened first to reach the notes button.
    /// </summary>
    private void Annotate(string screen, params string[] presses)
    {
        StartOn(screen);
        if (UniversalAppMaster.IsIPhone()) Use("tools");
        Use(["bar_notes", .. presses]);
    }

    private static void Drag(Vector2 from, Vector2 to)
    {
        // Waits half a second before the press and after the release, so that earlier movement is
        // over and the drop is dealt with before the caller measures.
        Seconds(0.5f);
        PressAndMove(from, to);
        Release();
        Seconds(0.5f);
    }
}
