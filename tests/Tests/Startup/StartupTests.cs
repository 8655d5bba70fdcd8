/*
 * These tests look at the program while it starts and just after. The base class is told not to
 * start it, so that a test can first set the screen, the start options or the stored preferences.
 * Some then call Start, while those that need to step in midway call Boot and wait for the moment
 * they want.
 */
namespace Tests.Startup;

public sealed class StartupTests() : ProgramTest(start: false)
{
    /// <summary>
    /// Pixels alone do not decide: 719 by 1280 gives the tablet layout at 100 dpi and the phone
    /// layout at 320. The last row forces the phone layout through the start option.
    /// </summary>
    [Theory]
    [InlineData(720, 1280, 160, null, "IPAD")]
    [InlineData(719, 1280, 100, null, "IPAD")]
    [InlineData(718, 2000, 100, null, "IPHONE")]
    [InlineData(719, 1280, 320, null, "IPHONE")]
    [InlineData(800, 1280, 213, null, "IPAD")]
    [InlineData(1280, 800, 96, "IPHONE", "IPHONE")]
    public void TheScreenOrTheStartOptionChoosesTheLayoutForTheWholeRun(int width, int height, float dpi, string? forced, string expected)
    {
        Screen.Set(width, height, dpi);
        Host.Options = new() { Device = forced };
        Veltis.Program.Boot();
        Until(() => CanvasInitializer.instance is { initialized: true });
        // The layout has been chosen by now, and this later change of size must not alter it.
        Screen.Set(300, 300);

        Assert.Equal(expected, UniversalAppMaster.Required.getActiveVersion());
        // The default of -1 matches neither 0 nor 1, so a preference that was not written fails
        // here.
        Assert.Equal(expected == "IPAD" ? 0 : 1, Preferences.GetInt("deviceType", -1));
        Assert.Equal(expected == "IPAD" ? "iPad Canvas(Clone)" : "iPhone Canvas(Clone)",
            UniversalAppMaster.Required.GetCanvasObject()!.Name);
    }

    [Fact]
    public void TheFirstViewShowsTheSkeletonAndNothingElse()
    {
        Start();

        Assert.Equal(LeavesOf(Skeleton), Leaves.Where(leaf => leaf.Get<Renderer>()!.Visible));
        Assert.Null(LoadingScreen.instance);
        Assert.True(Main_QX.SafeToHandleInput());
        Assert.Empty(Complaints);
    }

    [Fact]
    public void TheLoadingScreenIsUpBeforeTheBodyLoadsAndKeepsInputAwayUntilItMayGo()
    {
        Veltis.Program.Boot();
        Until(() => LoadingScreen.instance is { HasBegun: true });
        Assert.False(XMLFunctions.Required.doneLoading);
        bool restored = false;
        // The delegate reads the local variable each time it is called, so setting restored to
        // true further down is what lets the screen go.
        LoadingScreen.Required.MayGo = () => restored;

        Until(() => SystemLoader.Required.finishedLoading);
        // Loading is finished and five more frames have run, so what still blocks input is MayGo.
        Frames(5);
        Assert.False(Main_QX.SafeToHandleInput());

        restored = true;
        Frames(2);
        Assert.True(Main_QX.SafeToHandleInput());
    }

    [Fact]
    public void AskingForTheBodyAgainLoadsNothing()
    {
        Start();
        var tibia = Structure(TibiaLeft);
        foreach (int request in new[] { 0, -1, 7, 0 })
        {
            Preferences.SetInt("_load_content", request);
            Frames(3);
        }
        // Same compares references, so a tibia that was built anew would fail even if it looked
        // alike.
        Assert.Same(tibia, Structure(TibiaLeft));
    }

    /// <summary>
    /// The masks of the two sexes differ in one bit, 1024 for male and 2048 for female: 9217 is
    /// 8192 + 1024 + 1, and 10241 is 8192 + 2048 + 1. A stored value that is neither sex gives the
    /// female masks.
    /// </summary>
    [Theory]
    [InlineData("male", 9217, 1025)]
    [InlineData("female", 10241, 2049)]
    [InlineData("damaged", 10241, 2049)]
    public void TheStoredSexIsShownFromTheStart(string stored, int cameraMask, int lightMask)
    {
        Preferences.SetString("_qx_gender", stored);
        Start();

        var rig = ObjectInspectionCamera.Required;
        Assert.Equal((cameraMask, lightMask), (rig.MainCamera.CullingMask, rig.MainLight.CullingMask));
        Assert.DoesNotContain(Log.Recent, line => line.Text.StartsWith("switch gender"));
    }

    [Fact]
    public void AFrameInWhichNothingHappensAllocatesNothing()
    {
        Start();
        Tap(TibiaLeft);
        // The selection made by the tap gets time to settle, so that the 120 measured frames are
        // idle ones.
        Seconds(2);

        AllocatesNothing(() => Frames(120));
    }

    [Fact]
    public void AReasonMayBlockGesturesButNotTheWheel()
    {
        Start();
        InputGate.Close(Main_QX.Required, "store", InputKinds.Gestures);
        Assert.Equal((false, true), (Main_QX.SafeToHandleInput(), Main_QX.SafeToHandleScroll()));
    }

    [Fact]
    public void ASecondComponentSingletonTakesItsObjectAway()
    {
        var first = new SceneObject("First").Add<Only>();
        var second = new SceneObject("Second");
        second.Add<Only>();

        Assert.Same(first, Only.instance);
        Assert.False(second.Alive());
    }

    private sealed class Only : ComponentSingleton<Only>;
}
