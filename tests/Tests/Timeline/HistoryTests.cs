/*
 * Checks undo, redo and refresh against pictures of the screen and poses of the camera taken along
 * the way. Commands and Visibility change the picture, and RecordEvent makes a step of it
 * afterwards, so tests that call them directly have to do both in that order. Tap needs no such
 * call. Camera poses are read through After, which first lets the travel end.
 */
namespace Tests.Timeline;

public sealed class HistoryTests : TimelineTest
{
    [Theory]
    [InlineData(1, "{0||e|~000755}")]
    [InlineData(2, "{0||e|~000651}{0||e|~001245}{0||e|~001363}{0||t|~001245}")]
    [InlineData(3, "{0||e|~002093}{0||e|~001547}{0||t|~001160}{0||s|~002095}")]
    [InlineData(4, "{0||disableRender|~1000276}")]
    public void AnyRunOfDeedsIsUndoneAndRedoneStepByStep(int seed, string view)
    {
        var random = new Random(seed);
        Open(Front + view);
        // The entry at index n is the picture after n steps, and entry 0 is the view as opened.
        List<(string Deed, string[] Picture)> steps = [("open", OnScreen())];
        for (int round = 0; round < 3; round++)
        {
            while (steps.Count < 25)
            {
                string deed = DoSomething(random);
                // currentAction numbers the first deed 0, while entry 0 here is the opening. With
                // 3 entries, a deed that was recorded makes it 2; one that was not leaves it at 1,
                // and then the picture must not have changed.
                if (History.currentHistory!.currentAction == steps.Count - 1)
                    steps.Add((deed, OnScreen()));
                AssertOnScreen(steps[^1].Picture, $"{deed} changed the picture and left no step");
            }

            // Back to the start, forward to the end, and then back to the middle to branch off from there.
            int at = steps.Count - 1, middle = random.Next(steps.Count);
            foreach (int goal in (int[])[0, steps.Count - 1, middle])
            {
                // Moves a single step at a time, so that each picture on the way is compared and
                // not just the goal.
                while (at != goal)
                {
                    (goal < at ? (Action)History.Undo : History.Redo)();
                    at += Math.Sign(goal - at);
                    AssertOnScreen(steps[at].Picture, string.Join(", ", steps.Take(at + 1).Select(step => step.Deed)));
                }
            }
            // The next recorded deed discards the redo, so the entries after the middle go as
            // well. With 25 entries and a middle of 10, 14 are removed and 11 stay; a middle on
            // the last entry removes none.
            steps.RemoveRange(middle + 1, steps.Count - middle - 1);
        }
    }

    [Fact]
    public void TheScriptOfAStepNamesGroupsBeforeTheirMembers()
    {
        Open(Front + "{0||e|~000755}{0||l|-10|10|0|0}{0||s|~000925}");
        Assert.Equal("{0|0|c|0|0|0|0|0|57}{0||l|-10|10|0|0}{0||enableRender|~000755}{0||select|~000925}{0||select|~000925}",
            History.GetOriginalTimeline());

        Tap(TibiaLeft);
        Commands.hideSelectedObjects();
        // The same ID is given for two changes, yet the script below has only the hiding.
        History.RecordEvent(toSolid: TibiaLeft, toHide: TibiaLeft);
        const string start = "{0|1|cameraMove|0|0|0|0|0|57}{0||l|-10|10|0|0}{0||enableRender|~000755}";
        Assert.Equal(start + "{0||disableRender|~000923}{0||select|~000923}", History.GetCurrentTimeline());

        Visibility.transparentObjectByID(Skeleton);
        History.RecordEvent(toFade: Skeleton, toShow: Skeleton);
        // The script gives the net state and not the list of steps: once the whole skeleton is
        // faded and shown, the earlier hiding of its tibia is gone from it.
        Assert.Equal(start + "{0||transparent|~000755}", History.GetCurrentTimeline(shouldIgnoreSelection: true));
    }

    [Fact]
    public void ASetHiddenByOneMemberAndShownByAnotherSurvivesAChangeOfSex()
    {
        const string midbrain = "002204", colliculus = "002210";
        Open(Front + "{0||e|~002093}");
        Visibility.hideObjectByID(midbrain);
        History.RecordEvent(toHide: midbrain);
        // The hiding is recorded under one ID and the showing under another. When the sex changes,
        // the earlier hiding must not win.
        Visibility.showObjectByID(colliculus);
        History.RecordEvent(toShow: colliculus);
        Gender.setGender("male");
        Assert.All(LeavesOf(midbrain, colliculus), leaf => Assert.True(Looks.IsShown(leaf)));
    }

    [Fact]
    public void AfterAChangeOfSexThatIsNoStepUndoShowsTheTwins()
    {
        Tap(FemurFemale);
        Tap(TibiaLeft);
        Gender.setGender("male");
        // Undo returns to the first tap, made on the female femur. The sex stays male, since its
        // change was no step, so the male twin is selected instead.
        History.Undo();
        Assert.Equal(("male", Structure(FemurMale)), (Gender.getGender(), Selecting.LastSelectedObject));
    }

    [Fact]
    public void StepsLeaveTheCameraAloneButForADoubleTapAndRefreshPutsItBack()
    {
        Tap(TibiaLeft);
        // Turns the camera without leaving a step, so undo has no record of this movement as such.
        Orbit.UpdateCamera(8, Vector3.Zero, 30, 0);
        CameraPose turned = Orbit.Pose;
        CameraFunctions.Required.CenterOnStructure(Structure(TibiaLeft));
        CameraPose close = After(() => { });
        Assert.True(close.Distance < 4);

        // The first undo takes back the centering and with it the camera's approach; the second
        // takes back the tap and must not move the camera. Redo goes through the same two in
        // reverse, so only its second call comes close again.
        Assert.True(After(History.Undo).IsAt(turned));
        Assert.True(After(History.Undo).IsAt(turned));
        Assert.True(After(History.Redo).IsAt(turned));
        Assert.True(After(History.Redo).IsAt(close));
        Assert.Equal(new CameraPose(Vector3.Zero, 0, 0, 12.5f), After(History.Refresh));
        Assert.False(History.ShouldUndoBeAvailable() || History.ShouldRedoBeAvailable());
    }

    [Fact]
    public void OnlyARealStepCostsTheRedo()
    {
        Tap(TibiaLeft);
        History.Undo();
        // An event without changes, a centering that is stopped and a plain camera move must all
        // leave the redo in place. Only the tap further down is a new step.
        History.RecordEvent();
        CameraFunctions.Required.CenterOnStructure(Structure(TibiaLeft));
        CameraFunctions.Required.CameraStop();
        After(() => CameraFunctions.Required.CameraMove("10|0|30|0.1"));
        Assert.True(History.ShouldRedoBeAvailable());
        Tap(TibiaRight);
        Assert.False(History.ShouldRedoBeAvailable());
    }

    [Fact]
    public void AHaltedHistoryNeitherListensNorMovesAndReturnsToWhereItWas()
    {
        Tap(TibiaLeft);
        var (picture, pose) = (OnScreen(), Orbit.Pose);
        // Has to come before the halt, while the picture and the camera are still those to return
        // to.
        History.SaveCurrentActionTimelineForEasyLoad();
        History.HaltHistory(true);
        Player.initTimeline("{0|0|c|0|1|0|90|0|20}{0||e|~000925}");
        Tap(TibiaRight);
        // The undo key, Refresh and Clear are all tried while halted. That the right tibia stays
        // selected shows that none of them moved anything.
        Press(Key.Z);
        History.Refresh();
        History.Clear();
        Assert.Equal(Structure(TibiaRight), Selecting.LastSelectedObject);

        History.HaltHistory(false);
        Assert.True(After(() => History.GoToCurrentAction()).IsAt(pose));
        AssertOnScreen(picture, "back");
    }

    [Fact]
    public void UndoAndRedoCrossAJumpAndRefreshGoesBackToTheViewAsItWasOpened()
    {
        string[] opened = OnScreen();
        Tap(TibiaLeft);
        string[] beforeJump = OnScreen();
        Player.initTimeline("{0||e|~000925}{0||s|~000925}");
        // Playing a script leaves no step by itself; this call records the jump, so that undo can
        // cross it.
        History.TrackHistoryFromGoTo(TibiaRight);
        string[] afterJump = OnScreen();

        History.Undo();
        AssertOnScreen(beforeJump, "undo");
        History.Redo();
        AssertOnScreen(afterJump, "redo");
        // Refresh goes back to the picture from before the first tap, not to the one the jump led
        // to.
        History.Refresh();
        AssertOnScreen(opened, "refresh");

        Tap(FibulaLeft);
        IsolateStructureManager.ActivateIsolateMode();
        Assert.Equal([FibulaLeft], Visible);
        Assert.False(History.ShouldRedoBeAvailable());
    }

    [Fact]
    public void IsolatingKeepsTheSelectionAsItLooksAndLeavingBringsBackWhatWasThere()
    {
        Tap(TibiaLeft);
        Commands.transparentSelectedObjects();
        History.RecordEvent(toFade: TibiaLeft);
        Selecting.ForceMultiSelect = true;
        Tap(FibulaLeft);
        string[] before = OnScreen();

        IsolateStructureManager.ToggleIsolateMode();
        // Lines that end in "False" belong to what is not selected. The rest, with the tibia still
        // faded, is what the isolation has to show.
        string[] isolated = [.. before.Where(line => !line.EndsWith("False"))];
        AssertOnScreen(isolated, "isolated");
        Commands.hideSelectedObjects();
        History.RecordEvent(toHide: TibiaLeft + "|" + FibulaLeft);
        // Only the hiding has been recorded since the isolation. The second undo therefore has
        // nothing left to take back and must not lead out of it.
        History.Undo();
        History.Undo();
        AssertOnScreen(isolated, "undo stops at the isolation");

        IsolateStructureManager.ToggleIsolateMode();
        // Leaving this way asks for confirmation first, so the dialog gets time to appear before
        // OK is clicked.
        Seconds(0.6f);
        Click("OK");
        AssertOnScreen(before, "left");
    }

    [Fact]
    public void AnIsolatedSulcusIsStillSeenThroughWhatWasFadedOfItsBrain()
    {
        const string calcarine = "302822", gyriOverIt = "302819";
        Visibility.showObjectByID(calcarine);
        Tap(calcarine);
        // These gyri are not selected, so isolating would be expected to hide them like the tibia.
        // Being faded and over the selected sulcus, they have to stay as they are.
        Looks.SetAlphaState(Structure(gyriOverIt), BodyAppearanceAlphaState.Faded, force: true);

        IsolateStructureManager.ActivateIsolateMode();

        Assert.True(Looks.IsFaded(Structure(gyriOverIt)));
        Assert.False(Looks.IsFaded(Structure(calcarine)));
        Assert.DoesNotContain(TibiaLeft, Visible);
    }

    [Fact]
    public void LeavingTheIsolationAlsoTakesBackAChangeOfSexMadeInIt()
    {
        Tap(FemurFemale);
        string[] before = OnScreen();
        IsolateStructureManager.ActivateIsolateMode();
        // The picture to restore has the female femur selected, so leaving must switch the sex
        // back as well.
        AnatomySearchElement.SwitchGenders();

        IsolateStructureManager.DeactivateIsolateMode(resetHistory: true);

        AssertOnScreen(before, "left");
    }

    /// <summary>
    /// Runs the deed and reads the pose only once the camera no longer animates; a pose taken on
    /// the way would depend on the moment. With an empty deed it just waits for a travel already
    /// begun.
    /// </summary>
    private static CameraPose After(Action deed)
    {
        deed();
        Until(() => !CameraFunctions.Required.animating);
        return Orbit.Pose;
    }
}
