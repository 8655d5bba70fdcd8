/*
 * Tests how TimelineManagerFunctions plays a script on the body, and how opening views, undo and
 * showing all build on that. Structures are in their final state when initTimeline returns, while
 * the ready events come a frame later and a camera flight may still be running. Some tests call
 * the player directly; others go through Open or executeView, which also start a new history.
 */
using static Veltis.Selection.BodyAppearanceAlphaState;

namespace Tests.Timeline;

public sealed class TimelinePlayerTests : TimelineTest
{
    /// <summary>
    /// A script that only hides starts from the whole body, so the right tibia stays shown, while
    /// one that shows or fades starts from nothing. Hiding wins over fading in either order, but a
    /// later e takes the hiding back. Before "#~" a name may hold commas and brackets, and a name
    /// that nobody has is passed over without a complaint.
    /// </summary>
    [Theory]
    [InlineData("", Hidden, false, Hidden)]
    [InlineData("{0||e|~000923}{0||s|~000923}", Shown, true, Hidden)]
    [InlineData("{0||disableRender|~000923}", Hidden, false, Shown)]
    [InlineData("{0||enableForShowAll|~000923}{0||disableRender|~000922}", Shown, false, Shown)]
    [InlineData("{0||t|~000923}", Faded, false, Hidden)]
    [InlineData("{0||e|~000755}{0||t|~000923}{0||disableRender|~000923}", Hidden, false, Shown)]
    [InlineData("{0||e|~000755}{0||disableRender|~000923}{0||t|~000923}", Hidden, false, Shown)]
    [InlineData("{0||disableRender|~000923}{0||e|~000923}{0||t|~000923}", Faded, false, Hidden)]
    [InlineData("{0||t|~000755}{0||s|~000755}{0||solid|~000923}", Shown, false, Faded)]
    [InlineData("{0.0||e|~000923}{2||e|~000925}{0||wave}", Shown, false, Hidden)]
    [InlineData("{0||e|component}{0||t|~000923}", Faded, false, Shown)]
    [InlineData("{0||e|Tibia (leg), L#~000923}{0||e|nobody}", Shown, false, Hidden)]
    public void AScriptIsInPlaceWhenTheCallReturns(string actions, BodyAppearanceAlphaState left, bool isSelected,
        BodyAppearanceAlphaState right)
    {
        // The tap selects the left tibia beforehand, so the rows that expect no selection also
        // prove that the script clears the old one.
        Tap(TibiaLeft);
        Assert.True(Player.initTimeline(actions));
        Assert.Equal((left, isSelected, right),
            (Looks.AlphaState(Structure(TibiaLeft)), Looks.IsSelected(Structure(TibiaLeft)), Looks.AlphaState(Structure(TibiaRight))));
        Assert.False(CameraFunctions.Required.animating);
        Assert.Empty(Complaints);
    }

    [Fact]
    public void NoCameraActionKeepsInputAwayForLong()
    {
        Assert.True(Player.initTimeline("{0|1000000000|c|0|0|0|90|0|20}{0||e|~000755}"));
        // The second field is the length of the flight. However large it is, input has to be back
        // within 11 seconds, with the camera at its goal of 90 and not stopped on the way.
        Until(Main_QX.SafeToHandleInput, mostSeconds: 11);
        Assert.Equal(90, Orbit.X);
    }

    [Fact]
    public void AViewOfTheWholeBodyByItsNameCanBeUndone()
    {
        Open(Front + "{0||e|component}");
        string[] opened = OnScreen();
        Tap(TibiaLeft);
        Tap(FibulaLeft);
        // Two taps are two steps, so two undos lead back to the opened view itself.
        History.Undo();
        History.Undo();
        AssertOnScreen(opened, "undone");
        Assert.Empty(Complaints);
    }

    [Fact]
    public void AStructureThatIsGoneCostsOnlyItsOwnAction()
    {
        Player.initTimeline("{0||e|~999999}{0||e|~000923}");
        Assert.Equal(["We are referencing an Object ID that no longer exists: 999999"], Complaints);
        Assert.Equal([TibiaLeft], Visible);
    }

    [Fact]
    public void TheReadyEventsComeOneFrameLaterAndDoNotWaitForTheCamera()
    {
        List<string> heard = [];
        Player.initTimeline("{0|1|c|0|1|0|90|0|20}{0||e|~000755}", new() { OnCompletion = () => heard.Add("callback") });
        // Listeners added after the call still hear the events, because nothing is raised before
        // the next frame. The order is fixed: ready, then the caller's callback, then complete.
        Player.onInitTimeline.Once(() => heard.Add("ready"));
        Player.onTimelineInitComplete.Once(() => heard.Add("complete"));
        Assert.Empty(heard);
        Frames();
        Assert.Equal(["ready", "callback", "complete"], heard);
        Assert.True(CameraFunctions.Required.animating);
    }

    [Fact]
    public void TheRigAndTheLimitsLastForOneView()
    {
        int labScripts = 0;
        Player.onLabScript.Add(_ => labScripts++);
        Player.initTimeline(Front + "{0||r|0|90|268}{0||l|-10|10|0|0}");
        // The rig and the limits are written back as long as their view lasts. Front asks for a
        // flight of length 0, yet the generated script states 1.
        Assert.Equal("{0|1|c|0|0|0|0|0|57}{0||r|0|90|268}{0||l|-10|10|0|0}", TimelineLinkFunctions.GenerateTimeline());
        Player.initTimeline(Front);
        // The second view has neither rig nor limits, so both are gone from the script, and the
        // count shows that it raised no lab script event of its own.
        Assert.Equal(("{0|1|c|0|0|0|0|0|57}", 1), (TimelineLinkFunctions.GenerateTimeline(), labScripts));
    }

    [Fact]
    public void ADamagedViewChangesNeitherTheScreenNorTheHistory()
    {
        // The camera and rig actions are whole and only the last action is cut off, so a player
        // that ran actions while reading would already have moved the camera. The script must be
        // refused before anything is run.
        const string cut = "{0|0|c|1|1|1|40|0|20}{0||r|0|90|268}{0||e|~0011";
        Tap(TibiaLeft);
        string before = TimelineLinkFunctions.GenerateTimeline();
        Assert.False(Player.initTimeline(cut));
        Assert.False(ViewLoader.Required.executeView(new(cut, "qv_cut", "Cut")));
        Assert.False(ViewLoader.Required.executeCustomView(new("Cut", cut, 0, "male", "")));
        // Leaves time for a late effect of the three refused calls to appear before the script is
        // compared.
        Seconds(0.1f);
        Assert.Equal(before, TimelineLinkFunctions.GenerateTimeline());
        Assert.True(History.ShouldUndoBeAvailable());
    }

    [Fact]
    public void AViewIsRunForThePresentSexAndStartsANewHistory()
    {
        Tap(TibiaLeft);
        IsolateStructureManager.ActivateIsolateMode();
        ViewLoader.Required.quickviewsSelection = "skeletal";
        Open(Front + $"{{0||e|~{FemurMale}}}{{0||s|~{FemurMale}}}");
        // The script names the male femur, but the body is female, so its female counterpart is
        // the one shown and selected.
        Assert.Equal(Structure(FemurFemale), Selecting.LastSelectedObject);
        Assert.Equal(("qv_test", "skeletal"), (ViewLoader.Required.quickviewsID, ViewLoader.Required.lastQuickviewsSelection));
        Assert.False(History.ShouldUndoBeAvailable() || IsolateStructureManager.IsIsolateModeOn());
    }

    [Fact]
    public void ShowingAllOfAViewUnfadesItAndKeepsTheCameraTheSelectionAndWhatWasAdded()
    {
        Open(Front + "{0||e|~000923}{0||e|~000922}{0||t|~000922}");
        Visibility.showObjectByID(TibiaRight);
        Tap(TibiaLeft);
        Commands.hideSelectedObjects();
        Orbit.UpdateCamera(5, Vector3.Zero, 30, 0);
        ViewLoader.Required.showAllCurrentView();
        Seconds(1);
        // The left fibula was faded by the view and the left tibia was hidden afterwards; both
        // come back solid. The right tibia is not part of the view but was added to it, and stays.
        Assert.Equal([FibulaLeft, TibiaLeft, TibiaRight], Ids(Leaves.Where(Looks.IsShown)).Order());
        Assert.Equal((30, Structure(TibiaLeft)), (Orbit.X, Selecting.LastSelectedObject));
    }
}
