/*
 * Runs the augmented reality mode against a pretended room and checks where the body ends up in
 * it. Begin enters the room and switches the mode on; Place goes further, showing a floor and
 * clicking the middle of the screen so that the body stands there. The tests then use gestures,
 * bar buttons or scripts and compare points through InRoom, which turns body coordinates into room
 * coordinates. The room field is set by Begin, so a test has to call Begin or Place before it
 * touches the room.
 */
using Drive;
using Tests.Toolbar;

namespace Tests.Ar;

public sealed class ARTests : BarTest
{
    private const string View = "{0|1|c|0|0|0|0|0|40}{0||e|~000755}";

    private PretendedRoom room = null!;

    private static ARModeController Mode => ARModeController.Required;
    private static ObjectInspectionCamera Orbit => ObjectInspectionCamera.Required;
    private static Vector2 Middle => Screen.Size / 2;

    [Fact]
    public void TheBodyStandsLifeSizeOnTheSpotThatWasAimedAtAndFacesTheUser()
    {
        Place();
        // Feet and crown lie 6.4 units apart in the body and have to come out 1.719 apart in the
        // room. The height is taken out of toUser because the body turns towards the user but
        // stays upright.
        Vector3 feet = InRoom(new(0, -3.2f, 0)), crown = InRoom(new(0, 3.2f, 0)),
            toUser = (PretendedRoom.Held.Position - feet) with { Y = 0 };

        Assert.InRange(Vector2.Distance(Middle, Orbit.MainCamera.WorldToScreen(new(0, -3.2f, 0)).AsVector2()), 0, 1);
        Near(feet with { Y = 0 }, feet);
        Near(feet with { Y = 1.719f }, crown);
        Near(Vector3.Normalize(toUser), Vector3.Normalize(InRoom(new(0, -3.2f, -1)) - feet));
    }

    [Fact]
    public void GesturesScaleTurnAndMoveTheBodyAndLeaveTheOrbitAlone()
    {
        Place();
        var (feet, pose, point) = (InRoom(new(0, -3.2f, 0)), Orbit.Pose, Middle + new Vector2(0, -150));
        Controls.OnScrollZoom.Raise(Middle, -1);
        Assert.InRange(Share(Mode.GetScale().X), 0.7f, 0.9f);
        // A pinch this strong runs into the lower limit, a tenth of life size, and the opposite
        // one below into the upper limit, twice life size.
        Controls.OnPinchZoom.Raise(Middle, -100);
        Assert.Equal((0.1f, -0.95f), (Share(Mode.GetScale().X), Share(Mode.GetManualScale())));
        Assert.Equal(0.0125f, Mode.GetNearClipPlane(), tolerance: 1e-5f);
        Controls.OnPinchZoom.Raise(Middle, 100);
        Assert.Equal(2, Share(Mode.GetScale().X));

        // The front goes with the finger.
        Drag(MouseButton.Left, point, 60);
        // The point one unit in front of the feet shows which way the body faces: after a drag to
        // the right it has to appear right of the middle, while the feet keep their place.
        Assert.True(Orbit.MainCamera.WorldToScreen(new(0, -3.2f, -1)).X > Middle.X + 5);
        Near(feet, InRoom(new(0, -3.2f, 0)));

        Drag(MouseButton.Right, point, 100);
        Assert.InRange(Orbit.MainCamera.WorldToScreen(new(0, -3.2f, 0)).X - Middle.X, 70, 140);
        Assert.Equal(pose, Orbit.Pose);

        Vector3 moved = Mode.GetPosition();
        // While a new place is being sought the body must not follow a drag, so the position stays
        // what the last one made it.
        Mode.Reposition();
        Drag(MouseButton.Right, point, 100);
        Assert.Equal(moved, Mode.GetPosition());
    }

    [Fact]
    public void ATurnFromAnotherDeviceWaitsForNoPlaceOnlyWhenItIsForced()
    {
        Place();
        // Without a subject there is nothing that the second turn could go about.
        Mode.UpdateRotationClient(30, 10, force: false);
        Mode.Reposition();
        // Turns are added up, so the manual angle tells which calls were taken: 30 after the
        // first, still 30 and not 60 after this one, since the body has no place, and 0 once the
        // forced -30 arrives.
        Mode.UpdateRotationClient(30, 10, force: false);
        Assert.Equal((30, 0), (Mode.GetManualRotation().Y, Mode.GetSecondaryRotation().Y));
        Mode.UpdateRotationClient(-30, 0, force: true);
        Assert.Equal(0, Mode.GetManualRotation().Y);

        // What the placement has done to a point, as others are told.
        Vector3 crown = new(0, 3.2f, 0), turned = Vector3.Transform(crown * Mode.GetInitialScaleOffset(),
            Angles.FromEuler(Mode.GetInitialCameraRotationOffset()));
        Frames();
        Near(turned + Mode.GetInitialPositionOffset(), InRoom(crown));
    }

    [Fact]
    public void ADetailViewTurnsAboutItsSubjectAndLeavesTheBodyOnItsPlace()
    {
        Place();
        Matrix4x4 before = Mode.BodyPose;
        Selecting.selectObjectByID("000982");
        Seconds(1);
        Use("Details");
        Seconds(2);
        // The pivot of the detail view is the point that has to stay put in the room. The body's
        // pose changes around it, and leaving the view has to restore the earlier pose exactly.
        Vector3 subject = CameraFunctions.Required.Destination.Pivot, place = InRoom(subject);
        Drag(MouseButton.Left, new(300, 200), 80);
        Assert.NotEqual(before, Mode.BodyPose);
        Near(place, InRoom(subject));

        Use("Exit");
        Seconds(2);
        Assert.Equal(before, Mode.BodyPose);
    }

    [Fact]
    public void AMuscleActionBringsItsOwnPlacementAndShadow()
    {
        Place();
        var action = MuscleActionsControl.Required.GetActionByName("action_elbow_flexion")!;
        ViewLoader.Required.executeAction(action, "");
        Seconds(2);
        var config = Mode.GetTargetConfig();
        Assert.True(config.overrideValues);
        Assert.Equal(new Vector2(action.dropShadowXScale, action.dropShadowYScale), config.GetDropShadow(ownFits: false)?.Size);
    }

    [Fact]
    public void SwitchingOffPutsEverythingBack()
    {
        // Started here and not by Place, because the view has to be open and its state captured
        // before the mode comes on. Place is then told not to start again.
        StartOn();
        Assert.True(guiMenu.Required.OpenQuickview(ViewLoader.Required.viewsByID.Values.First(view => view.System == "cadaver").id));
        Seconds(2);
        // Everything the mode may touch, gathered in one value so that a single comparison covers
        // it: camera, culling masks, table, renderers, frame rate and timeline. Something new that
        // the mode alters belongs in here too.
        static object State() =>
            (Orbit.Object.WorldMatrix, Orbit.MainCamera.FieldOfView, Orbit.MainCamera.NearClip, Orbit.MainCamera.FarClip,
            Orbit.MainCamera.LensShift, Orbit.MainCamera.LensZoom, Orbit.MainCamera.CullingMask, Orbit.GlassBodyCamera.CullingMask,
            TableObject.Required.Object.ActiveSelf, Renderer.All.Count, Leaves.Min(leaf => leaf.Get<Renderer>()!.Brightness),
            Host.TargetFrameRate, TimelineLinkFunctions.Capture().ToString());
        object before = State();

        Place(start: false);
        room.Light = 0;
        Drag(MouseButton.Left, Middle, 80);
        Seconds(1.1f);
        Assert.False(TableObject.Required.Object.ActiveSelf);
        // Points three units above and below the centre come out at nearly the same height, so in
        // this view the body lies down.
        Assert.Equal(InRoom(new(0, 3, 0)).Y, InRoom(new(0, -3, 0)).Y, tolerance: 0.1f);
        // With the room's light at zero the leaves are dimmed to half and no further.
        Assert.All(Leaves, leaf => Assert.Equal(0.5f, leaf.Get<Renderer>()!.Brightness));

        Use("AR Mode");
        Seconds(0.6f);
        Use("augmented_reality");
        Seconds(1.5f);
        Assert.Equal(before, State());
        Assert.False(room.IsRunning);
        Assert.Contains(Hits, hit => hit.StartsWith("Augmented Reality | AR Mode Off"));
    }

    [Fact]
    public void AChangeOfSexWaitsBehindAHiddenBody()
    {
        Begin();
        Assert.False(BarRules.Sex);
        Gender.setGender(Gender.IsGenderMale() ? GenderController.Female : GenderController.Male);
        Frames(2);
        // Until the mode is switched off the camera draws the AR layer alone, so the exchanged
        // body stays unseen; afterwards the mask last set by the menu returns.
        Assert.Equal(1 << ARShapes.ARLayer, Orbit.MainCamera.CullingMask);
        Mode.TurnARModeOff();
        Assert.Equal(guiMenu.Required.getLastCullingMask(), Orbit.MainCamera.CullingMask);
    }

    [Fact]
    public void WithoutASurfaceAdviceComesButNotWhileTheOptionsAreOpen()
    {
        Begin();
        static bool Advises() => PopupManager.Required.IsOpen(PopupID.ARPlaneDetection);
        Use("AR Mode");
        // The same wait is made twice, with the options open and after cancelling them, so nothing
        // but the open options can account for the missing advice.
        Seconds(11);
        Assert.False(Advises());
        Use("cancel");
        Seconds(11);
        Assert.True(Advises());

        room.ShowFloor();
        Seconds(1.5f);
        // A floor alone ends the scanning, but the body stays hidden until a click gives it a
        // place.
        Assert.True(!Advises() && ARScanningImage.instance == null && Mode.IsRepositionModeOn() && Mode.IsBodyInvisible());
    }

    [Fact]
    public void AnArrowOpensItsViewWhereItStoodAndOnlyTheFirstExplainsTheGestures()
    {
        Place();
        // The arrows are copied first because opening a view removes the clicked arrow, and its
        // spot is read before the click for the same reason.
        foreach (var (i, arrow) in Mode.Arrows.Values.Take(2).ToArray().Index())
        {
            Vector3 spot = arrow.Object.LocalPosition;
            Click(arrow.OnScreen.AsVector2());
            Seconds(2);
            Assert.Equal((arrow.labActivityName, arrow.labActivityName), (ViewLoader.Required.quickviewsID, Mode.currentLabActivity));
            Assert.False(arrow.Alive() || Mode.IsBodyInvisible() || World.Find("CullingCube(Clone)") != null);
            Vector3 foot = InRoom(Mode.GetTargetConfig().GetBottomCenter());
            // The view's bottom centre has to rest on the floor, at height 0, and 0.1 away from
            // where the arrow stood.
            Assert.Equal((0, 0.1f), (MathF.Round(foot.Y, 3), MathF.Round(Vector3.Distance(foot, spot), 3)));
            Assert.Equal(i == 0, PopupManager.Required.IsOpen(PopupID.ARAdjustModel));
            // Closed so that the next round doesn't find the explanation left over from this one.
            PopupManager.Required.CloseAll();
            Seconds(0.6f);
        }
        Mode.OpenLabActivity("no_such_view", default);
        Assert.Contains("no_such_view", Assert.Single(Complaints));
    }

    [Fact]
    public void ACloseUpGetsATableSizeNotesHoldThePictureAndATourEndsIt()
    {
        Place();
        guiMenu.Required.ConvertAndRunCustomView(new("Eye", "{0|1|c|0|0|0|0|0|40}", 0, "", "eye"));
        Seconds(1.5f);
        // The eye's bounds are carried into the room by the body's pose: they have to rest on the
        // floor and be enlarged to between 0.15 and 0.46 in height.
        Bounds eye = VisibilityFunctions.BoundsOf(ExtraScenes.Required.Root!).Transformed(Mode.BodyPose);
        Assert.Equal(0, eye.Min.Y, tolerance: 0.001f);
        Assert.InRange(eye.Size.Y, 0.15f, 0.46f);

        // An overlay that annotates stops the session and freezes the camera, so moving the device
        // has no effect until the overlay is left.
        var notes = new PretendMode { Rank = ModeRank.Overlay, Traits = ModeTraits.Annotates }.Enter();
        Frames(2);
        var held = Orbit.Object.WorldMatrix;
        room.Device = PretendedRoom.Held with { Position = default };
        Frames(2);
        Assert.Equal((held, false), (Orbit.Object.WorldMatrix, room.IsRunning));
        notes.Leave(replay: true);
        Frames(2);
        Assert.NotEqual(held, Orbit.Object.WorldMatrix);

        ModelTourManager.Required.OpenTour("tour_heartbeat");
        Seconds(0.5f);
        Assert.False(ARModeController.IsARModeOn() || Shows("AR Mode") || Orbit.IsHeld);
    }

    [Fact]
    public void ALinkCannotShrinkTheRoomToNothing()
    {
        Place();
        // The last of the seven values is the scale. Zero is replaced by life size, as the
        // camera's position could otherwise cease to be finite.
        Open(View + "{0||arconfig|0|0|0|0|0|0|0}");
        Assert.Equal(ARPlacement.LifeSize, Mode.GetScale().X);
        Assert.True(float.IsFinite(Orbit.Object.Position.Length()));
    }

    /// <summary>
    /// Expresses a scale as a share of life size, so 1 is life size and 0.1 a tenth of it.
    /// </summary>
    private static float Share(float scale) => MathF.Round(scale / ARPlacement.LifeSize, 3);

    private static Vector3 InRoom(Vector3 point) => Mode.arRoot!.ToLocalPoint(point);

    private static void Near(Vector3 expected, Vector3 actual) => Assert.InRange(Vector3.Distance(expected, actual), 0, 0.002f);

    private static void Open(string script)
    {
        guiMenu.Required.ConvertAndRunCustomView(new("View", script, 0, "", ""));
        Seconds(1.5f);
    }

    private static void Drag(MouseButton button, Vector2 from, float right)
    {
        Seconds(0.4f);
        PressAndMove(from, from + new Vector2(right, 0), button: button);
        Release(button);
    }

    private void Begin(bool start = true)
    {
        if (start) StartOn();
        // The room has to be there before the button is used, since the bar shows no AR Mode
        // without a platform that offers a camera.
        room = PretendedRoom.Enter();
        Use("AR Mode");
        Until(ARModeController.IsARModeOn);
    }

    private void Place(bool start = true)
    {
        Begin(start);
        // The floor needs time to be found before the click, and the body needs time to settle
        // after it; the final assertion stops a test whose placement failed.
        room.ShowFloor();
        Seconds(1.2f);
        Click(Middle);
        Seconds(1);
        Assert.True(Mode.HasBodyBeenPlaced());
    }
}
