/*
 * Checks the tray that switches body systems on and off, by region or for the whole body, and the
 * plain panel that does the same for whole systems. The constructor opens the tray, so its hit is
 * the first in Hits. Tests press buttons by name, then compare the status kept by
 * SystemAndRegionManager with the state object that each button shows.
 */
namespace Tests.Toolbar;

public sealed class SystemsTrayTests : BarTest
{
    public SystemsTrayTests()
    {
        StartOn();
        Use("systems");
    }

    private static SystemAndRegionManager Index => SystemAndRegionManager.Required;

    [Fact]
    public void APressSwitchesASystemInTheChosenRegionAlone()
    {
        Use("region", "Left Leg", "Muscular");
        Assert.Equal((SystemAndRegionManager.On, SystemAndRegionManager.Off),
            (Index.GetSystemStatus("muscular", "leg_l"), Index.GetSystemStatus("muscular", "headneck")));
        Assert.IsType<SystemButtonDisabledState>(StateOf("respiratory"));
        // One hit for each of the four presses, the first being the constructor's "systems".
        Assert.Equal(
        [
            "Anatomy screen Buttons | Systems |", "Systems tray | Region Toggle (iPad) | Opened", "Systems tray | Region Button | leg_l",
            "Systems tray | Systems tray: muscular | Region: leg_l",
        ], Hits);

        Use("region", "Regions/region_full_body");
        // Muscles are on in the left leg alone, so for the whole body the button is partly on.
        // Pressing it from there turns everything on, and only the next press turns everything
        // off.
        Assert.IsType<SystemButtonPartiallyOnNormalState>(StateOf("muscular"));
        Use("Muscular");
        Assert.Equal(SystemAndRegionManager.On, Index.GetSystemStatus("muscular", "headneck"));
        Use("Muscular");
        Assert.Equal(SystemAndRegionManager.Off, Index.GetSystemStatus("muscular", "full_body"));
    }

    [Fact]
    public void TheButtonsFollowWhatIsChangedElsewhere()
    {
        Tap(TibiaLeft);
        Seconds(0.8f);
        Use("Hide");
        Assert.IsType<SystemButtonPartiallyOnNormalState>(StateOf("skeletal"));
        // Undoes the hiding, and the button must follow although it was not pressed itself.
        Press(Key.Z);
        Seconds(1.2f);
        Assert.IsType<SystemButtonOnNormalState>(StateOf("skeletal"));

        Use("sex");
        Assert.Same(Index.GetSpriteForSystem("urogenital", GenderController.Male), ButtonOf("urogenital").mainImage.Sprite);
    }

    [Fact]
    public void TheHeartThatStaysForTheVeinsDoesNotKeepTheArteriesOn()
    {
        // Arteries on, veins on, arteries off again. The heart stays visible because the veins
        // need it, and must not make the arteries count as partly on.
        Use("Arteries", "Veins", "Arteries");
        Assert.IsType<SystemButtonOffNormalState>(StateOf("arteries"));
        Assert.IsType<SystemButtonOnNormalState>(StateOf("veins"));
    }

    [Fact]
    public void APressThatSlidesOffOrIsCancelledChangesNothing()
    {
        var place = UiFinder.Find("Skeletal")!.Value.Center;
        Send(new MouseMoveEvent(place), new MouseButtonEvent(MouseButton.Left, true));
        Assert.IsType<SystemButtonOnPressedState>(StateOf("skeletal"));
        // Letting go away from the button drops the press, as cancelling the touch does below;
        // neither may leave a step to undo.
        Send(new MouseMoveEvent(Screen.Size / 2), new MouseButtonEvent(MouseButton.Left, false));
        Send(new TouchEvent(1, TouchPhase.Began, place));
        Send(new TouchEvent(1, TouchPhase.Canceled, place));
        Frames(2);

        Assert.IsType<SystemButtonOnNormalState>(StateOf("skeletal"));
        Assert.False(HistoryManager.Required.ShouldUndoBeAvailable());
    }

    [Fact]
    public void NewContentStartsFromTheWholeBody()
    {
        Use("region", "Pelvis", "region");
        ContentLauncher.Required.Open(new(() => { }));
        Seconds(0.5f);
        // "Pelvis" would be visible as the chosen region or as a row of the open list, so its
        // absence shows that the choice was reset and the list closed.
        Assert.True(Shows("Full Body") && !Shows("Pelvis"));
    }

    [Fact]
    public void ThePlainPanelSwitchesWholeSystemsFromWhatIsShown()
    {
        Templates.Instantiate(SystemsTabManager.Path, Bar.Object);
        SystemsTabManager.Required.SystemsTabButton();
        Seconds(0.1f);
        // Index 9 hides the skeleton, which was shown, and index 0 turns on the circulation, which
        // was off; the last hit names the latter.
        SystemsTabManager.Required.toggleSystem(9);
        SystemsTabManager.Required.toggleSystem(0);

        Assert.True(Looks.IsHidden(Structure(TibiaLeft)));
        Assert.Equal(SystemAndRegionManager.On, Index.GetSystemStatus("arteries", "leg_l"));
        Assert.Equal("Systems tray | Systems tray: Circulatory |", Hits[^1]);
    }

    [Fact]
    public void ThePlainPanelComesBackFromASplitScreenUnlessItIsLockedOrHiding()
    {
        var panel = Templates.Instantiate(SystemsTabManager.Path, Bar.Object)!.Get<SystemsTabManager>()!;
        // Each case closes the panel for the split screen; only an unlocked one with hidingVal 0
        // opens again afterwards.
        foreach (var (locked, hiding, comesBack) in new[] { (false, 0, true), (true, 0, false), (false, 1, false) })
        {
            (panel.lockedVal, panel.hidingVal) = (locked, hiding);
            panel.SplitScreenToggle(true);
            Assert.False(panel.isOpen());
            panel.SplitScreenToggle(false);
            Assert.Equal(comesBack, panel.isOpen());
        }
    }

    /// <summary>
    /// Single throws unless exactly one button carries the system's name.
    /// </summary>
    private static SystemButton ButtonOf(string system) => Tray.buttons.Single(button => button.system == system);

    private static State? StateOf(string system) => ButtonOf(system).CurrentState;
}
