/*
 * Checks the phone's bottom bar, which shows one set of buttons at a time and moves between sets
 * in an animation, and how the tray and info box share the small screen. Use waits for a change to
 * end, while a bare Click with a shorter wait puts the next input in the middle of it. The state,
 * the back button stack and the logged hits then show which presses counted.
 */
namespace Tests.Toolbar;

public sealed class PhoneBarTests : BarTest
{
    public PhoneBarTests() => StartOn("small phone");

    private static BottomBarIPhone Phone => BottomBarIPhone.Required;

    [Fact]
    public void ASetUnfoldsFromItsOriginAndTakesNoPressMeanwhile()
    {
        float slot = Phone.GetButtonSpacing();
        Click("tools");
        Seconds(0.2f);
        var back = ButtonNamed("back").Rect;
        // The button "back" travels from the fourth slot, where "tools" stands, to the first:
        // still near 3 slots after 0.2 s, between 1 and 2 after 0.45 s, and at 0 after 0.8 s.
        Assert.InRange(back.X, 3 * slot, 3.1f * slot);
        // This press falls into the change and must be lost; the state and the single hit at the
        // end prove it.
        Click("more");

        Seconds(0.25f);
        Assert.InRange(back.X, slot, 2 * slot);
        Assert.Equal(BarState.Main, Phone.GetState());
        Seconds(0.35f);
        Assert.InRange(back.X, 0, 0.1f * slot);
        Assert.Equal((BarState.Tools, false), (Phone.GetState(), Shows("more")));
        Assert.Equal(["Anatomy screen Buttons | Tools |"], Hits);
    }

    [Theory]
    [InlineData(BarState.Main, "more")]
    [InlineData(BarState.More, "more", "history")]
    public void AFingerThatLiesOnBackAsTheSetSettlesPressesIt(BarState reached, params string[] way)
    {
        Use(way);
        Vector2 back = ButtonNamed("back").Rect.ScreenArea.Center;
        Use("back");
        // The last button of the way opens its set a second time. The finger comes down after 0.68
        // s and lifts 0.15 s later, so the change may end beneath it, and the press must still
        // count: from History it leads to More.
        Click(way[^1]);
        Seconds(0.68f);
        PressAndMove(back, back, steps: 1);
        Seconds(0.15f);
        Release();
        Seconds(0.8f);
        Assert.Equal(reached, Phone.GetState());
    }

    [Fact]
    public void TurningThePhoneDuringAChangeFinishesIt()
    {
        Click("more");
        Seconds(0.3f);
        Screen.Set(844, 390);
        Frames(3);

        Assert.Equal((BarState.More, false), (Phone.GetState(), Shows("tools")));
        // Turned sideways, the bar takes its room at the left edge.
        Assert.Equal(Phone.GetOriginalSmallestDimension(), ScreenRoom.Taken.Left, 0.01f);
        Use("history");
        Assert.Equal(BarState.History, Phone.GetState());
    }

    [Fact]
    public void EscapeClimbsOneSetAtATimeAndAPressDuringAChangeIsNotItsLast()
    {
        Use("more", "history");
        Press(Key.Escape);
        // Too short for the change to end, so the second Escape arrives during it and must not
        // climb on from More to Main.
        Seconds(0.2f);
        Escape();
        Assert.Equal(BarState.More, Phone.GetState());

        Use("full_screen");
        Escape();
        Assert.Equal((BarState.More, false), (Phone.GetState(), Phone.isInFullScreenMode()));
        Escape();
        Assert.Equal(BarState.Main, Phone.GetState());
        Assert.Empty(AndroidBackButtonStack.Instance.IDs);
    }

    [Fact]
    public void ContentThatOpensLeavesNoStepBackBehind()
    {
        Use("more", "history");
        ContentLauncher.Required.Open(new(() => { }));
        Seconds(1);
        Assert.Equal(BarState.Main, Phone.GetState());
        Assert.Empty(AndroidBackButtonStack.Instance.IDs);
    }

    [Fact]
    public void HidingByTapEndsWithItsSetAndMultiSelectIsOfferedOnlyWhereAModeAsks()
    {
        Use("tools", "dissect");
        Assert.True(Main_QX.Required.MultiHideMode && !Shows("multi_select"));
        Use("back");
        Assert.False(Main_QX.Required.MultiHideMode || Selecting.MultiSelect);

        new PretendMode { Traits = ModeTraits.MultiSelectOnPhone }.Enter();
        // Multi-select outlives the step back to the main set and ends only when "menu" is
        // pressed.
        Use("tools", "multi_select", "back");
        Assert.True(Selecting.MultiSelect);
        Use("menu");
        Assert.False(Selecting.MultiSelect);
    }

    [Fact]
    public void WhoeverDissectsOneLayerTooManyGetsThatAloneBack()
    {
        Tap(TibiaLeft);
        Use("tools", "dissect");
        Tap(TibiaRight);
        Tap(FibulaLeft);
        // In this mode the call brings back the structure hidden last: FibulaLeft returns and
        // TibiaRight stays hidden. TibiaLeft was tapped before dissecting began, so it was not
        // hidden at all.
        VisibilityButtonsControl.Required.HideButton();
        Assert.Equal((true, false, true),
            (Looks.IsShown(Structure(TibiaLeft)), Looks.IsShown(Structure(TibiaRight)), Looks.IsShown(Structure(FibulaLeft))));
    }

    [Fact]
    public void UprightABoxThatContentOpensSendsTheTrayAway()
    {
        Use("systems");
        InfoBoxPositioner.Required.Open();
        Seconds(0.6f);
        Assert.True(InfoBoxPositioner.Required.IsInSight && !Tray.IsOpen());
    }

    [Fact]
    public void TheArrowsGoRoundTheRegions()
    {
        Use("systems", "region/chevron_left");
        Assert.True(Shows("Left Leg"));
        Use("region/chevron_right");
        // The first hit comes from opening the tray. Left from the whole body wraps round to
        // "leg_l", and right returns to "full_body".
        Assert.Equal(["leg_l", "full_body"], Hits.Skip(1).Select(hit => hit.Replace("Systems tray | Region Button (iPhone) | ", "")));
    }

    [Fact]
    public void UprightTheTrayTakesThePlaceOfTheInfoBoxAndSidewaysStandsBesideIt()
    {
        var box = InfoBoxPositioner.Required;
        Tap(TibiaLeft);
        Use("systems");
        Assert.False(box.IsInSight);

        // Sideways there is width for both, so the box returns beside the tray without overlapping
        // it.
        Screen.Set(844, 390);
        Seconds(0.8f);
        Assert.True(Tray.IsOpen() && box.IsInSight);
        Assert.False(Tray.Rect.ScreenArea.Overlaps(InfoBox.Required.Rect.ScreenArea));

        Screen.Set(390, 844);
        Seconds(0.8f);
        Click(new Vector2(370, 200));
        Tap(TibiaRight);
        Seconds(0.8f);
        Assert.True(!Tray.IsOpen() && box.IsInSight);
    }
}
