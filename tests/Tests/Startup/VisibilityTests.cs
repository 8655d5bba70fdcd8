/*
 * These tests show, hide, fade and frame structures by id and check which leaves of the body
 * change as a result. Several rules make one id affect more than itself: exception groups,
 * exception lists, copies in two systems, and twins of the other sex. Tests on extra scenes and on
 * the camera build a small scene of their own, which they must register before acting on it.
 */
namespace Tests.Startup;

public sealed class VisibilityTests : ProgramTest
{
    private const string Respiratory = "001363", Digestive = "001245", OneOropharynx = "001255", OtherOropharynx = "001376";

    [Fact]
    public void HidingOneStructureOfAnExceptionGroupHidesItsGroupAndNothingElse()
    {
        // Those inside another group go with that one, or not, by the order of the table.
        var groups = SystemLoader.Required.ExceptionStructures;
        foreach (var group in groups.Where(group => !groups.Contains(group.Parent!)))
        {
            // The check below looks at all hidden leaves, so those hidden for the previous group
            // have to come back first.
            ShowEverything();
            var expected = LeavesOf(UtilityFunctions.getID(group));
            // Just the first child is named, and the rest of the group has to follow it.
            Visibility.hideObjectByID(UtilityFunctions.getID(group.Children[0]));

            Assert.Equal(expected, Leaves.Where(Looks.IsHidden));
        }
    }

    [Fact]
    public void AMemberOfAnExceptionListBringsAllOthers()
    {
        string[] longusColli = ["1000643", "1000644", "1000645"];
        Visibility.hideAllSystems();

        // The part before the bar is dropped when showing and when fading, and the id after it is
        // used.
        Visibility.showObjectByID("search|1000644");
        Assert.Equal(LeavesOf(longusColli), Leaves.Where(Looks.IsShown));
        // The first set must be contained in the second, so further keys in addedObjects are
        // allowed.
        Assert.Superset(longusColli.ToHashSet(), Visibility.addedObjects.Keys.ToHashSet());

        Visibility.transparentObjectByID("kelvo|1000645");
        Assert.Equal(LeavesOf(longusColli), Leaves.Where(Looks.IsFaded));
    }

    [Fact]
    public void AStructureInTwoSystemsIsOnScreenOnceAndAnswersToBothIds()
    {
        SceneObject[] copies = [Structure(OneOropharynx), Structure(OtherOropharynx)];
        Visibility.showObjectByID(Respiratory);
        Visibility.showObjectByID(Digestive);
        // Single fails when neither copy or both are visible, and returns the visible one. Which
        // of the two it is does not matter here.
        var shown = Assert.Single(copies, Looks.IsVisible);

        foreach (var copy in copies)
        {
            // The round before has hidden both copies, so the structure is shown again before it
            // is hidden through the id of the next copy.
            Visibility.showObjectByID(UtilityFunctions.getID(shown));
            Assert.Equal(UtilityFunctions.Shown, UtilityFunctions.findSystemObjectVisibility(copy));
            Visibility.hideObjectByID(UtilityFunctions.getID(copy));
            Assert.All(copies, each => Assert.True(Looks.IsHidden(each)));
        }
    }

    [Fact]
    public void TwinsFollowButNotTheTwinsOfTwins()
    {
        const string femaleIlium = "301818", maleHipBone = "400497";
        Visibility.hideObjectByID(femaleIlium);

        // Hiding the ilium takes the male hip bone with it, but the chain ends there: a further
        // twin of the hip bone would appear as an extra leaf.
        Assert.Equal(LeavesOf(femaleIlium, maleHipBone), LeavesOf(Skeleton).Where(Looks.IsHidden));
        Assert.False(Visibility.IsObjectVisible(Structure(Skeleton)));
    }

    [Fact]
    public void AnUnknownIdChangesNothingAndOnlyShowingCallsItAnError()
    {
        // The messages are compared as a complete list, so those from the start must go.
        Log.Clear();
        Visibility.transparentObjectByID("1");
        // Hiding does not drop the part before the bar as showing does, so this id is not found
        // and the tibia stays. Fading an unknown id, as above, leaves no message at all.
        Visibility.hideObjectByID($"search|{TibiaLeft}");
        Visibility.showObjectByID("3");

        Assert.True(Looks.IsShown(Structure(TibiaLeft)));
        Assert.Equal(
            [$"Game Object search|{TibiaLeft} not found", "Game Object 3 not found",
             "error: We are referencing an Object ID that no longer exists: 3"],
            Log.Recent.Select(line => line.ToString()));
    }

    [Fact]
    public void HidingAllSystemsTakesTheExtraSceneUnlessToldAndNeverItsScenery()
    {
        var scene = new ExtraScene();
        var (part, scenery) = (scene.Leaf("Part#~1"), scene.Leaf("Stand#~2"));
        scenery.Layer = BodyLayers.Scenery;
        scene.Register();

        // This argument spares the extra scene while the body goes. Without it the part goes too
        // and the scenery stays.
        Visibility.hideAllSystems("xsection_exception");
        Assert.Equal((true, false), (Looks.IsShown(part), Looks.IsShown(Structure(TibiaLeft))));
        Visibility.hideAllSystems();
        Assert.Equal((false, true), (Looks.IsShown(part), Looks.IsShown(scenery)));
        // Scenery is exempt from hiding but not from fading.
        Visibility.transparentChildren(scene.Root);
        Assert.True(Looks.IsFaded(scenery));
    }

    /// <summary>
    /// The narrow plates are seen from the side on which they lie, unless "left" in the name
    /// decides otherwise. The wide ones are seen from behind once they lie far enough back: 0.12 is
    /// enough at height 2 but 0.11 is not, while 0.03 is enough at height 3.1. "anterior" in the
    /// name keeps the front view even at 0.5.
    /// </summary>
    [Theory]
    [InlineData("Plate", 0.5f, 0, 0, 0.2f, -90)]
    [InlineData("Plate", -0.5f, 0, 0, 0.2f, 90)]
    [InlineData("Plate, left", 0.5f, 0, 0, 0.2f, 90)]
    [InlineData("Plate", 0, 2, 0.12f, 1.2f, 180)]
    [InlineData("Plate", 0, 2, 0.11f, 1.2f, 0)]
    [InlineData("Plate", 0, 3.1f, 0.03f, 1.2f, 180)]
    [InlineData("Plate, anterior", 0, 2, 0.5f, 1.2f, 0)]
    public void FramingLooksFromTheSideThatShowsAStructureBest(string label, float x, float y, float z, float width, float yaw)
    {
        var scene = new ExtraScene();
        scene.Block($"{label}#~1", new(x, y, z), new(width, 0.6f, 0.5f));
        scene.Register();

        Visibility.zoomObjectByID("1");
        // The camera flies to its goal, and the checks need it to have arrived.
        Seconds(1.2f);

        var camera = ObjectInspectionCamera.Required;
        Assert.Equal(yaw, camera.X, 0.001f);
        (float across, float deep) = Math.Abs(yaw) == 90 ? (0.5f, width) : (width, 0.5f);
        // From the side, depth and width change places. A plate 1.2 wide seen from behind gives
        // 12.5 * 1.2 / 6 + 0.25 = 2.75. One 0.2 wide seen from the side is 0.5 across, so the
        // height of 0.6 counts: 12.5 * 0.6 / 6 + 0.1 = 1.35.
        Assert.Equal(12.5f * Math.Max(across, 0.6f) / 6 + deep / 2, camera.DistanceFromPivot, 0.001f);
        Assert.Equal(0, Vector3.Distance(new(x, y, z), camera.PivotPosition), 0.001f);
    }

    [Fact]
    public void FramingAGroupWithoutStructuresLeavesTheCameraAlone()
    {
        var scene = new ExtraScene();
        scene.Group("Nothing#dummy~1");
        scene.Register();

        Visibility.zoomObjectByID("1");

        Assert.False(CameraFunctions.Required.animating);
    }

    private static void ShowEverything()
    {
        // This sets each leaf directly through Looks and not through Visibility, whose rules are
        // what is being tested.
        foreach (var leaf in Leaves) Looks.ShowObject(leaf, force: true);
    }
}
