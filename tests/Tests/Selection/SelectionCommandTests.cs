/*
 * Checks the commands that act on the selection, on everything but the selection, or on a
 * structure named by its id. Each test sets the scene with visibility calls and taps, runs
 * commands and compares the affected leaves with LeavesOf, in the same order. The scene starts
 * with the skeleton shown. A tap on one lobe of the lung puts only that lobe in the selection
 * list, yet the commands reach the whole lung as its companions.
 */
namespace Tests.Selection;

public sealed class SelectionCommandTests : ProgramTest
{
    private const string RightLung = "001396", UpperLobe = "482046";

    private static GUIFunctions Commands => GUIFunctions.Required;

    [Fact]
    public void SelectOthersTakesAllThatCanBeSeenButTheSelectionAndItsCompanions()
    {
        Visibility.showObjectByID(RightLung);
        Visibility.hideObjectByID(TibiaLeft);
        Visibility.transparentObjectByID(TibiaRight);
        Tap(UpperLobe);

        Selecting.SelectOthers();

        // The left tibia is hidden and drops out, while the faded right tibia counts as seen and
        // stays. Bones of the male layer are left out, and so is the whole right lung, although
        // only one lobe was tapped.
        var expected = LeavesOf(Skeleton).Where(bone => bone.Layer != BodyLayers.Male && bone != Structure(TibiaLeft));
        Assert.Equal(expected, Leaves.Where(Looks.IsSelected));
        Assert.Same(Selecting.SelectedObjects[^1], Selecting.LastSelectedObject);
    }

    [Fact]
    public void NarrowedToSystemAndRegionItAddsAndSaysWhenNothingIsLeft()
    {
        int alerts = 0;
        Selecting.noOthersFound.Add(() => alerts++);
        Tap(TibiaLeft);

        // Both limits hold together: the other bones of the left leg join, but the right tibia, of
        // the same system, does not.
        Selecting.SelectOthers(sameSystemOnly: true, sameRegionOnly: true);
        string[] widened = Ids(Selecting.SelectedObjects);
        Assert.Superset(new HashSet<string> { TibiaLeft, FibulaLeft, FemurFemale }, widened.ToHashSet());
        Assert.Empty(widened.Intersect([TibiaRight, FemurMale, "002307"]));

        // Without the region limit the first call takes in the rest of the system, the right tibia
        // included. The second finds nothing to add, raises the one alert and keeps the selection.
        Selecting.SelectOthers(sameSystemOnly: true);
        Selecting.SelectOthers(sameSystemOnly: true);
        Assert.Equal(1, alerts);
        Assert.Contains(Structure(TibiaRight), Selecting.SelectedObjects);
    }

    [Fact]
    public void WithNoOthersTheSelectionIsCleared()
    {
        // With the whole visible skeleton selected there are no others, and here the selection is
        // emptied, unlike in the narrowed search.
        Selecting.selectObjectByID(Skeleton);
        Selecting.SelectOthers();

        Assert.Empty(Selecting.SelectedObjects);
        Assert.Contains(Log.Recent, line => line.Text == "No new objects are being selected!");
    }

    [Fact]
    public void CommandsOnTheSelectionReachItsCompanions()
    {
        Visibility.showObjectByID(RightLung);
        Tap(UpperLobe);

        Commands.transparentSelectedObjects();
        Assert.Equal(LeavesOf(RightLung), Leaves.Where(Looks.IsFaded));
        // The faded level, 1, is recorded under the id of the tapped lobe.
        Assert.Equal(1, TimelineManagerFunctions.Required.visibilityHash[UpperLobe]);

        Commands.hideOthers();
        Assert.Equal(LeavesOf(RightLung), Leaves.Where(Looks.IsShown));

        Commands.hideSelectedObjects();
        Assert.DoesNotContain(Leaves, Looks.IsVisible);

        // Hiding has not ended the selection, so the lung can be brought back through it. Fading
        // the others then also reaches what was hidden before.
        Commands.solidSelectedObjects();
        Commands.transparentOthers();
        Assert.Equal(LeavesOf(RightLung), Leaves.Where(leaf => LevelOf(leaf) != UtilityFunctions.Faded));

        Commands.showOthers();
        Assert.DoesNotContain(Leaves, leaf => LevelOf(leaf) != UtilityFunctions.Shown);
        Assert.Equal([UpperLobe], Ids(Selecting.SelectedObjects));
    }

    /// <summary>
    /// Hiding 400003 leaves the suture in place because 400004 still holds it; hiding 400004 takes
    /// the suture along. With a single holder the first step already does so.
    /// </summary>
    [Theory]
    [InlineData("400060", "400003", "400004")] // a suture between two bones
    [InlineData("530006", "400818")] // the umbilical ring in the linea alba
    public void WhatIsFixedToOthersGoesAndComesWithTheLastOfThem(string fitting, params string[] holders)
    {
        Visibility.hideAllSystems();
        foreach (string id in holders.Prepend(fitting)) Visibility.showObjectByID(id);
        foreach (string holder in holders)
        {
            Assert.True(Looks.IsVisible(Structure(fitting)));
            Tap(holder);
            VisibilityButtonsControl.Required.HideButton();
        }
        Assert.DoesNotContain(Leaves, Looks.IsVisible);

        HistoryManager.Required.Undo();
        // One step back restores the last holder and the fitting together, so both were hidden in
        // a single history step.
        Assert.Equal(new[] { fitting, holders[^1] }.Order(), Ids(Leaves.Where(Looks.IsVisible)).Order());
        HistoryManager.Required.Redo();
        Assert.DoesNotContain(Leaves, Looks.IsVisible);

        // The last holder is still selected but hidden, so the same button now brings the fitting
        // back.
        VisibilityButtonsControl.Required.HideButton();
        Assert.True(Looks.IsVisible(Structure(fitting)));
    }

    /// <summary>
    /// The reverse of the rule for sutures: hiding any one holder is enough to take the islets
    /// away, and all five must be visible before they return.
    /// </summary>
    [Fact]
    public void TheIsletsGoWithTheFirstPartOfThePancreasAndComeBackWithTheLast()
    {
        const string Islets = "488019";
        string[] holders = ["480067", "480068", "480069", "480070", "480071"];
        Visibility.hideAllSystems();
        foreach (string id in holders.Prepend(Islets)) Visibility.showObjectByID(id);

        Selecting.selectObject(Structure(holders[0]));
        VisibilityButtonsControl.Required.HideButton();
        Assert.False(Looks.IsVisible(Structure(Islets)));

        Visibility.hideAllSystems();
        foreach (string holder in holders)
        {
            // Checked before each part is added, so the islets must stay hidden with none to four
            // of the five parts shown.
            Assert.False(Looks.IsVisible(Structure(Islets)));
            Visibility.showObjectByID(holder);
            Visibility.WithFittings(holder, hides: false);
        }
        Assert.True(Looks.IsVisible(Structure(Islets)));
    }

    [Fact]
    public void WithoutASelectionNothingIsHidden()
    {
        Commands.hideOthers();
        Assert.Equal(LeavesOf(Skeleton), Leaves.Where(Looks.IsShown));
    }

    [Fact]
    public void ShowAllKeepsHiddenWhatTheScriptHides()
    {
        // The doubled braces become single ones in the script, which shows the skeleton and takes
        // the left tibia out of it. The frames that follow let it run before the command.
        TimelineManagerFunctions.Required.initTimeline($"{{0|0|c|0|0|0|0|0|57}}{{0||e|~{Skeleton}}}{{0||disableRender|~{TibiaLeft}}}");
        Frames(2);

        Commands.ShowAllHandler();

        Assert.Equal([TibiaLeft], Ids(Leaves.Where(leaf => LevelOf(leaf) == UtilityFunctions.Hidden)));
    }

    [Fact]
    public void ShowAllActiveBringsBackTheViewAndWhatWasAddedAgainAndAgain()
    {
        Visibility.showObjectByID(RightLung);
        Tap(TibiaLeft);
        // The second round proves that bringing the view back does not use up what was remembered.
        for (int round = 0; round < 2; round++)
        {
            Commands.HideOthersHandler();
            Assert.Equal([TibiaLeft], Ids(Leaves.Where(Looks.IsVisible)));

            Commands.showAllActive();
            Assert.Equal(LeavesOf(Skeleton, RightLung), Leaves.Where(Looks.IsShown));
            Assert.Equal([TibiaLeft], Ids(Selecting.SelectedObjects));
        }
    }

    [Fact]
    public void AStructureIsShownAloneOrSelectedAndFramedByItsId()
    {
        Tap(TibiaLeft);
        Visibility.hideOthersByID(UpperLobe);
        Assert.Equal(LeavesOf(RightLung), Leaves.Where(Looks.IsVisible));

        var animator = CameraFunctions.Required;
        Visibility.dblClickByID(RightLung);
        // The camera must come to rest first, or its movement could still shift the pivot that is
        // read below.
        Until(() => !animator.animating);
        Assert.Equal(LeavesOf(RightLung), Leaves.Where(Looks.IsSelected));

        (animator.groupMin, animator.groupMax) = (new(100), new(-100));
        // The bounds were just set inside out, the minimum at 100 and the maximum at -100, so the
        // extent of the lung replaces both. The pivot must land midway between the new bounds.
        Visibility.calculateGroupCenter(Structure(RightLung));
        var pivot = ObjectInspectionCamera.Required.PivotPosition;
        Assert.True(pivot is { X: < 0, Y: > 1 });
        Assert.Equal(0, Vector3.Distance(pivot, (animator.groupMin + animator.groupMax) / 2), 0.001);
    }

    [Theory]
    [InlineData(TibiaLeft)]
    [InlineData(RightLung)]
    public void ACameraCommandBringsAStructureToTheMiddleOfTheScreenAlsoOnTheTable(string id)
    {
        var (animator, orbit) = (CameraFunctions.Required, ObjectInspectionCamera.Required);
        // The centre of the outline may miss that of the screen by a fiftieth of its height, for
        // example 16 pixels at a height of 800.
        void AssertCentred() => Assert.True(
            Vector2.Distance(Outline(Structure(id)).Center, new Vector2(Screen.Width, Screen.Height) / 2) < Screen.Height / 50f);
        animator.CameraOrbit("30|10|0.8|0");
        var before = orbit.Pose;

        animator.CameraPanTo(id + "|0.5|0");
        AssertCentred();
        // Panning changes only the pivot and the distance, which the factor 0.5 halves; the angles
        // of the orbit stay.
        Assert.Equal(before with { Pivot = orbit.PivotPosition, Distance = before.Distance / 2 }, orbit.Pose);

        orbit.SetParentRotation(ObjectInspectionCamera.LabFaceUp);
        animator.CameraFocusTo(id + "|0");
        AssertCentred();
        // Focusing, unlike panning, turns the orbit back to zero, and must still centre when the
        // parent is rotated.
        Assert.Equal((0, 0), (orbit.X, orbit.Y));

        before = orbit.Pose;
        // The first command lacks its last field and the second names an unknown structure. Each
        // must leave the pose alone and add one complaint.
        animator.CameraPanTo(id + "|1");
        animator.CameraFocusTo("nobody|0");
        Assert.Equal((before, 2), (orbit.Pose, Complaints.Length));
    }

    [Fact]
    public void AStructureGoesToTheLayerOfBothSexesOnlyFromThatOfTheCurrentOneAndFindsItsWayBack()
    {
        SceneObject[] bones = [Structure(TibiaLeft), Structure(FemurFemale), Structure(FemurMale)];
        Array.ForEach(bones, Selecting.setLayerToSelected);
        // The tibia goes from layer 0 to 13 and the female femur from 11 to 13, while the male
        // femur stays on 10. Resetting must therefore know which of the two layers each bone came
        // from.
        Assert.Equal([13, 13, 10], bones.Select(bone => bone.Layer));
        Array.ForEach(bones, Selecting.resetLayer);
        Assert.Equal([0, 11, 10], bones.Select(bone => bone.Layer));
    }

    // Of a structure in two systems only one copy is drawn; the level counts both.
    private static int LevelOf(SceneObject leaf) => UtilityFunctions.findSystemObjectVisibility(leaf);
}
