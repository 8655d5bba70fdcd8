/*
 * Checks the bar on a larger screen: which buttons a mode greys, how panels, full screen and split
 * screen affect each other, and in what order Escape undoes things. Each test starts on the laptop
 * screen and mostly acts through Use, which waits until movement has ended. PretendMode stands in
 * for content with given traits, entered and left by the test. Results are read from the buttons,
 * the open panels, the room taken on screen and the logged hits.
 */
namespace Tests.Toolbar;

public sealed class TabletBarTests : BarTest
{
    /// <summary>
    /// The order matters: the greyed names are joined in this order and compared with the strings
    /// of the theory below.
    /// </summary>
    private static readonly string[] Own = ["systems", "search", "history", "multi_select", "dissect", "sex", "full_screen"];

    public TabletBarTests() => StartOn();

    [Theory]
    [InlineData(ModeTraits.None, "")]
    [InlineData(ModeTraits.OwnView, "systems search dissect")]
    [InlineData(ModeTraits.Annotates, "systems search history dissect sex")]
    [InlineData(ModeTraits.NoHistory | ModeTraits.NoSexChange, "history sex")]
    [InlineData(ModeTraits.NoMultiSelect | ModeTraits.NoFullScreen, "multi_select dissect full_screen")]
    public void AModeGreysWhatItDoesNotAllowAndClosesWhatBelongsToThat(ModeTraits traits, string greyed)
    {
        // Tray, history and dissecting are all on beforehand, so the test can see which of them
        // the mode ends.
        Use("systems", "history", "dissect");
        var mode = new PretendMode { Traits = traits }.Enter();
        Seconds(0.5f);

        Assert.Equal(greyed, string.Join(' ', Own.Where(name => !ButtonNamed(name).IsActive())));
        // What belongs to a greyed button closes and the rest stays: OwnView greys "systems" and
        // "dissect", so the tray and dissecting end while the history remains open.
        Assert.Equal(!greyed.Contains("systems"), Tray.IsOpen());
        Assert.Equal(!greyed.Contains("history"), HistoryArea.Required.IsOpen());
        Assert.Equal(!greyed.Contains("dissect"), Main_QX.Required.MultiHideMode);

        mode.Leave(replay: false);
        Frames(2);
        Assert.All(Own, name => Assert.True(ButtonNamed(name).IsActive()));
    }

    [Fact]
    public void ContentThatFillsTheScreenTakesTheBarAndItsRoom()
    {
        var mode = new PretendMode { Traits = ModeTraits.NoToolBar }.Enter();
        Frames(2);
        Assert.Equal((false, 0), (Shows("history"), ScreenRoom.Taken.Bottom));
        mode.Leave(replay: false);
        Frames(2);
        Assert.Equal((true, Bar.rect.Height), (Shows("history"), ScreenRoom.Taken.Bottom));
    }

    [Fact]
    public void ADoubleClickSwitchesTheSexOnceAndUndoTakesThatBack()
    {
        string? Marked() => ((Image)ButtonNamed("sex").image!).Sprite?.Name;

        // Without a wait after it, this click is followed at once by the second, which must
        // neither switch the sex back nor log a hit.
        Click("Sex");
        Use("sex");
        Assert.Equal((true, "sex_male"), (Gender.IsGenderMale(), Marked()));
        Assert.Equal(["Top bar | Gender Toggle | To Male"], Hits);

        Use("history", "undo");
        Assert.Equal((false, "sex_female"), (Gender.IsGenderMale(), Marked()));
    }

    [Fact]
    public void MultiSelectAndDissectEndEachOther()
    {
        Use("multi_select");
        Tap(TibiaLeft);
        Tap(TibiaRight);
        // One tap can select several leaves, so the count is that of the leaves and not 2.
        Assert.Equal(LeavesOf(TibiaLeft, TibiaRight).Length, Selecting.SelectedObjects.Count);

        Use("dissect");
        Tap(FibulaLeft);
        Assert.True(Looks.IsHidden(Structure(FibulaLeft)));
        Assert.Equal((false, true), (ButtonNamed("multi_select").IsOn(), ButtonNamed("dissect").IsOn()));

        Use("multi_select");
        Assert.Equal((true, false), (Selecting.ForceMultiSelect, Main_QX.Required.MultiHideMode));
        // Cutting off the category leaves name and state. Being ended by the other tool logs no
        // "Off" of its own.
        Assert.Equal(["Multi Select | On", "Dissect | On", "Multi Select | On"], Hits.Select(hit => hit.Split(" | ", 2)[1]));
    }

    [Fact]
    public void FullScreenFillsTheMonitorAndItsButtonF11AndEscapeLeadBack()
    {
        (bool Bars, bool Window) Filled() => (Bar.isInFullScreenMode(), Desktop.FillsMonitor);
        Action button = () => Use("full_screen"), key = () =>
        {
            Press(Key.F11);
            Seconds(0.8f);
        };
        // Pairs each way in with a way out, so that F11 and the button can undo each other as well
        // as themselves.
        foreach (var (enter, leave) in ((Action, Action)[])[(button, Escape), (key, key), (button, key), (key, () => Use("leave_full_screen"))])
        {
            enter();
            Assert.Equal((true, true), Filled());
            leave();
            Assert.Equal((false, false), Filled());
        }

        MainMenuScreen.Required.MenuButton();
        Seconds(1);
        key();
        // On the main menu F11 fills the monitor but does not put the bar into its full screen
        // mode, and Escape must undo just that without closing the menu.
        Assert.Equal((false, true), Filled());
        Escape();
        Assert.Equal((false, false), Filled());
        Assert.True(MainMenuScreen.Required.IsOpen());
    }

    [Fact]
    public void EscapeGoesOneStepBackAndAsksToQuitOnlyAtTheEnd()
    {
        Use("history", "systems", "dissect", "region");
        // Listed in the order in which Escape has to close them, the reverse of the order in which
        // they were opened.
        Func<bool>[] open =
            [RegionTray.Required.IsOpen, () => Main_QX.Required.MultiHideMode, Tray.IsOpen, HistoryArea.Required.IsOpen];
        for (int closed = 1; closed <= open.Length; closed++)
        {
            Escape();
            // After n presses the first n entries are closed and the rest open: for closed = 2
            // that is false, false, true, true.
            Assert.Equal(open.Select((_, i) => i >= closed), open.Select(isOpen => isOpen()));
            Assert.Null(Modals.Front);
        }
        Escape();
        Assert.True(PopupManager.Required.IsOpen(PopupID.QuitAppWarning));
    }

    [Fact]
    public void FullScreenLeavesOneButtonAndBringsAllBack()
    {
        Tap(TibiaLeft);
        Use("systems", "history", "full_screen");
        Assert.Empty(UiFinder.VisibleTexts());
        Assert.Equal(default, ScreenRoom.Taken);

        Use("leave_full_screen");
        Assert.True(Shows("Skeletal") && Shows("Undo") && InfoBoxPositioner.Required.IsInSight && !Shows("leave_full_screen"));
        Assert.False(ButtonNamed("full_screen").IsOn());
        // Opening the panels has logged hits too; this overload asks for exactly one that equals
        // the text.
        Assert.Single(Hits, "Top bar | Hide Menus |");

        // Leaving full screen by its button must also remove its step back, so this Escape already
        // closes the history, the panel opened last.
        Escape();
        Assert.True(Tray.IsOpen() && !HistoryArea.Required.IsOpen() && !Bar.isInFullScreenMode());
    }

    [Fact]
    public void ACaptureShowsNoBarMovesNothingAndEndsAlsoWhenItsTaskIsStopped()
    {
        static IEnumerator<Wait> Capture()
        {
            // The bars come back when this is disposed, so stopping the task must dispose the
            // iterator; the wait of 60 seconds is never reached.
            using var hidden = Bar.HideForCapture();
            yield return Wait.Seconds(60);
        }

        Tap(TibiaLeft);
        Use("systems", "history");
        var (texts, room) = (UiFinder.VisibleTexts(), ScreenRoom.Taken);

        var task = Selecting.StartTask(Capture());
        Seconds(0.5f);
        Assert.Empty(UiFinder.VisibleTexts());
        // The room stays reserved although no bar is visible, so nothing moves in the captured
        // picture.
        Assert.Equal(room, ScreenRoom.Taken);

        task!.Stop();
        Frames();
        Assert.Equal(texts, UiFinder.VisibleTexts());
    }

    [Fact]
    public void AFeaturesPanelOpensBesideTheOthersAndMayRefuseEscape()
    {
        int asked = 0;
        BarPanel panel = null!;
        // Tool and panel need each other: the lambdas read the variable only when called, and it
        // is assigned before the first frame runs.
        var tool = new BarTool("favorite", "bookmark", () => panel.Toggle()) { IsOn = () => panel.IsOpen() };
        var button = UIBarManager.Required.Add(TabletSlot.Menu, tool);
        panel = UIBarManager.Required.AddPanel("Made Up", tool, goBack: () => asked++);
        panel.AddRow(new("create_tour_error_veltis", "plus", () => { }));
        Frames();

        Use("systems", "history", "favorite");
        Assert.True(button.IsOn());
        Rect[] areas = [Tray.Rect.ScreenArea, panel.Rect.ScreenArea, HistoryArea.Required.Object.AsUi().ScreenArea];
        Assert.True(areas[0].Max.X < areas[1].X && areas[1].Max.X < areas[2].X);

        Escape();
        Escape();
        // With goBack given, Escape asks the feature instead of closing the panel. The panel keeps
        // its place in front, so the second Escape asks it again and does not reach the history.
        Assert.Equal(2, asked);

        ContentLauncher.Required.Open(new(() => { }));
        Seconds(0.5f);
        Assert.False(panel.IsOpen() || button.IsOn());
    }

    [Fact]
    public void OnASharedScreenNothingThatCapturesItIsOfferedAndNotesAndFullScreenEnd()
    {
        static bool[] Offers() => [Shows("bar_notes"), Shows("save_picture"), Shows("bar_save_view"), Shows("systems")];
        var bar = UIBarManager.Required;
        // Both beginnings must end the same way: sharing the screen stops notes or full screen and
        // withdraws the three capturing tools, while "systems" stays.
        foreach (Action begin in (Action[])[() => Click("bar_notes"), bar.FullScreenButton])
        {
            begin();
            Seconds(0.8f);
            bar.HandleSplitScreen(true);
            Seconds(0.8f);
            Assert.Equal((true, false, false), (bar.InSplitScreen(), AnnotateMode.Required.IsOn, bar.isInFullScreenMode()));
            Assert.Equal([false, false, false, true], Offers());
            bar.HandleSplitScreen(false);
            Seconds(0.8f);
            Assert.Equal([true, true, true, true], Offers());
        }
    }

    [Fact]
    public void ALinkClearsTheScreenButLeavesTheInfoBoxAway()
    {
        Tap(TibiaLeft);
        Use("systems", "history", "multi_select", "full_screen");
        Bar.EnterSpotlight();
        Seconds(0.6f);

        Assert.True(Shows("history"));
        Assert.False(Shows("Skeletal") || Shows("Undo") || Selecting.ForceMultiSelect || InfoBoxPositioner.Required.IsInSight);
        // No step back may remain for the things the link has closed, or a later Escape would be
        // spent on them.
        Assert.Empty(AndroidBackButtonStack.Instance.IDs);
    }

    [Theory]
    [InlineData("xsection", "screen | Cross Section View", false)]
    [InlineData("action", "screen | Actions View", true)]
    [InlineData("unknown", "", false)]
    public void TheExitModeNamesTheScreen(string mode, string hit, bool haltsHistory)
    {
        Bar.SetExitMode(mode);
        Bar.ActivateExitMode();
        // Joining the hits also catches a surplus one, and for the unknown mode it gives the empty
        // text that stands for none.
        Assert.Equal((hit, haltsHistory), (string.Concat(Hits), HistoryManager.Required.IsHistoryHalted()));
    }
}
