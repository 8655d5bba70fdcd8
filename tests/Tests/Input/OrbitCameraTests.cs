/*
 * Checks how the orbit camera answers mouse, touch, keys and direct calls, by building a fresh rig
 * for each test case and stepping the world frame by frame. Hands turns a gesture string into
 * input events and steps at least one frame per part, so the pose read afterwards is what those
 * frames led to. Tests that need something to look at first open the culling mask and place
 * spheres, then gesture, then measure the eye, the pivot or a projected point. The animator moves
 * the same camera, so its tests read their results from the orbit pose.
 */
namespace Tests.Input;

public sealed class OrbitCameraTests : WorldTest
{
    private readonly Hands hands = new();
    private readonly ObjectInspectionCamera orbit;
    private readonly CameraFunctions animator;

    /// <summary>
    /// The rig must be built before its two components are fetched. The pointer then goes to the
    /// middle of the picture, so gestures without a place of their own begin there, and "*2" lets
    /// two empty frames pass.
    /// </summary>
    public OrbitCameraTests()
    {
        CameraRig.Build();
        (orbit, animator) = (ObjectInspectionCamera.Required, CameraFunctions.Required);
        hands.Do("@640,400;*2");
    }

    [Fact]
    public void ItStartsInFrontOfTheBody() => Assert.Equal("{0|1|cameraMove|0|0|0|0|0|50.704}", orbit.GetCameraString());

    /// <summary>
    /// Dragging turns half a degree per pixel: 30 + 20 pixels give 25. The last number of a pose
    /// fits 4.56 × distance + 0.544, so the initial distance 11 reads 50.704, and one notch, to
    /// 9.875, reads 45.574. The pinch takes the fingers from 80 to 140 pixels apart and the
    /// distance down by 1.875. With the pointer off the picture at x = -1 the wheel does nothing.
    /// </summary>
    [Theory]
    [InlineData("+Left;*10;-Left", "0|0|0|-25|0|50.704")]
    [InlineData("+Up;*150;-Up", "0|0|0|0|-15|50.704")]
    [InlineData("+left;30,0;20,-10;*9;-left", "0|0|0|25|5|50.704")]
    [InlineData("1@100,100;1>30,0;1>20,-10;*9;1^", "0|0|0|25|5|50.704")]
    [InlineData("~1", "0|0|0|0|0|45.574")]
    [InlineData("~-5", "0|0|0|0|0|57.544")]
    [InlineData("~5*40", "0|0|0|0|0|-6.296")]
    [InlineData("@-1,400;~1", "0|0|0|0|0|50.704")]
    [InlineData("+Minus;*20;-Minus", "0|0|0|0|0|52.072")]
    [InlineData("1@600,400 2@680,400;1>-10,0 2>10,0*3;1^ 2^", "0|0|0|0|0|42.154")]
    public void GesturesMoveItByTheirAmountAndThenItRests(string gesture, string pose)
    {
        hands.Do(gesture);
        // A second without input shows that nothing drifts on after the gesture.
        Seconds(1);
        Assert.Equal("{0|1|cameraMove|" + pose + "}", orbit.GetCameraString());
    }

    [Theory]
    [InlineData("~1")]
    [InlineData("@900,400;~1")]
    [InlineData("+EqualsSign;*60;-EqualsSign")]
    [InlineData("1@600,400 2@680,400;1>-10,0 2>10,0*4;1^ 2^;*20")]
    public void ZoomingInComesEverCloserToWhatIsShownAndNeverGoesThrough(string gesture)
    {
        orbit.MainCamera.CullingMask = ~0;
        // The eye starts on the negative Z side, so the ball at depth 1 is hidden behind the one
        // at 0. It would still fill the picture if the eye went through the first.
        foreach (float depth in (float[])[0, 1])
            new SceneObject("Ball") { Position = new(0, 0, depth) }.Add(new Renderer { Mesh = Shapes.Sphere(0.3f) });
        for (int i = 0; i < 80; i++) hands.Do(gesture);
        // The lower bound is the ball's radius, so an eye inside it fails; the upper one demands
        // that zooming gets within 0.1 of the surface.
        Assert.InRange(Vector3.Distance(orbit.Object.Position, Vector3.Zero), 0.3f, 0.4f);
        Assert.NotNull(orbit.MainCamera.FindSurface(new(640, 400)));
    }

    [Fact]
    public void ZoomingInPastAnEdgeStopsBeforeTheNearPlaneCutsIt()
    {
        const float radius = 0.1f;
        orbit.MainCamera.CullingMask = ~0;
        // The small ball's centre is 0.101 above the line of sight and its radius is 0.1. The
        // middle of the picture therefore misses it by 0.001 and meets the ball behind, and only
        // the upper part of the near plane can run into it.
        Vector3 towardsEye = Vector3.Normalize(orbit.Object.Position), edge = towardsEye * 0.6f + Vector3.UnitY * (radius + 0.001f);
        new SceneObject("Behind").Add(new Renderer { Mesh = Shapes.Sphere(0.3f) });
        new SceneObject("Edge") { Position = edge }.Add(new Renderer { Mesh = Shapes.Sphere(radius) });
        hands.Do("~1*80");
        // This is the middle of the near plane's top border. Nearer to the centre than one radius
        // it would cut the ball; farther than two, the camera would have stopped too early.
        Vector3 top = orbit.MainCamera.ScreenToWorld(new(640, 800, orbit.MainCamera.NearClip));
        Assert.InRange(Vector3.Distance(top, edge), radius, 2 * radius);
    }

    [Theory]
    [InlineData("60,0")]
    [InlineData("-40,30")]
    public void TurningCloseUpGoesRoundWhatIsShownAndNeverThroughIt(string way)
    {
        const float radius = 0.4f;
        orbit.MainCamera.CullingMask = ~0;
        Vector3 middle = new(0, 1, -0.5f);
        new SceneObject("Ball") { Position = middle }.Add(new Renderer { Mesh = Shapes.Sphere(radius) });
        var place = orbit.MainCamera.WorldToScreen(middle);
        // Pointing at the ball while zooming brings the camera to it, although it lies off the
        // initial line of sight.
        hands.Do($"@{place.X},{place.Y};~1*30");
        CameraPose before = orbit.Pose;
        Vector3 eye = orbit.Object.Position, shown = Middle();

        hands.Do($"+left;{way}*3");
        Assert.Equal(0, Vector3.Distance(shown, Middle()), 0.01);
        for (int i = 0; i < 400; i++)
        {
            hands.Do(way);
            Assert.True(Vector3.Distance(orbit.Object.Position, middle) > radius && orbit.DistanceFromPivot > 0, orbit.Pose.ToString());
            // Called for its check alone: it throws once there is no surface in the middle of the
            // picture.
            Middle();
        }
        // Undoes the 3 + 400 frames dragged so far with the button still down: "-40,30" becomes
        // "40,-30", 403 times. Eye and angle must come back, so errors may not pile up on the way.
        hands.Do($"{string.Join(',', way.Split(',').Select(number => -int.Parse(number)))}*403;-left");
        Assert.Equal(0, Vector3.Distance(eye, orbit.Object.Position), 0.01);
        Assert.Equal(before.X, orbit.X, 0.1);

        Vector3 Middle() => orbit.MainCamera.ScreenToWorld(orbit.MainCamera.FindSurface(orbit.MainCamera.AxisPoint)!.Value);
    }

    [Theory]
    [InlineData(0, 0, "40,0")]
    [InlineData(0.3f, 0, "40,0")]
    [InlineData(0, 0.3f, "0,40")]
    public void TurnedAllTheWayRoundCloseUpSomethingThinStaysInTheMiddleOfThePicture(float x, float y, string way)
    {
        orbit.MainCamera.CullingMask = ~0;
        // Scaling makes the sphere 0.05 thick and 1 wide, so seen from its edge it offers very
        // little to hold on to.
        new SceneObject("Blade") { LocalScale = new(1, 1, 0.05f) }.Add(new Renderer { Mesh = Shapes.Sphere(0.5f) });
        var place = orbit.MainCamera.WorldToScreen(new(x, y, 0));
        hands.Do($"@{place.X},{place.Y};~1*30;@640,400;+left");
        for (int i = 0; i < 300; i++)
        {
            hands.Do(way);
            // Where nothing is hit the right side is null, which fails as well, so the blade may
            // not leave the middle for a single frame.
            Assert.Equal(orbit.MainCamera.AxisPoint, orbit.MainCamera.FindSurface(orbit.MainCamera.AxisPoint)?.AsVector2());
        }
    }

    [Theory]
    [InlineData(3)]
    [InlineData(1)]
    [InlineData(0.3f)]
    public void SeenThroughAGapBetweenFingersWhatIsBehindThemIsNotWhatOneTurnsAbout(float distance)
    {
        Screen.Set(820, 1180);
        orbit.MainCamera.CullingMask = ~0;
        new SceneObject("Thigh") { Position = new(0, 0, 1) }.Add(new Renderer { Mesh = Shapes.Sphere(0.5f) });
        // The centres are distance / 20 apart and each finger is distance / 30 wide, which leaves
        // a gap of distance / 60 around the line of sight. At distance 3 it runs from x = -0.025
        // to 0.025.
        for (int finger = -2; finger <= 1; finger++)
        {
            new SceneObject("Finger") { Position = new((finger + 0.5f) * distance / 20, 0, 0), LocalScale = new(distance / 60, distance / 6, distance / 60) }
                .Add(new Renderer { Mesh = Shapes.Sphere(1) });
        }
        // Puts the eye exactly the given distance from the fingers, so they look equally large in
        // each case, while the pivot lies 0.6 behind them, inside the thigh.
        orbit.UpdateCamera(distance + 0.6f, new(0, 0, 0.6f), 0, 0);
        hands.Do("*2;@410,590;+right;1,0;-1,0;-right;+left");
        for (int i = 0; i < 80; i++)
        {
            hands.Do("40,0");
            Vector3 seen = orbit.MainCamera.WorldToScreen(default);
            // The fingers stand at the origin. Turning about the thigh instead would swing them
            // out of the middle or behind the eye, where Z is not positive.
            Assert.True(seen.Z > 0 && MathF.Abs(seen.X - 410) < 300, $"{orbit.Pose}: {seen}");
        }
    }

    [Theory]
    [InlineData(12, 60, 180)]
    [InlineData(4, 60, 180)]
    [InlineData(1.5f, 60, 180)]
    [InlineData(2, 180, 60)]
    public void WhatLiesBetweenTheFingersGrowsAndShrinksWithTheirDistance(float distance, int from, int to)
    {
        const float radius = 0.05f;
        orbit.MainCamera.CullingMask = ~0;
        Vector3 place = new(0.1f, 0.1f, 0);
        new SceneObject("Pea") { Position = place }.Add(new Renderer { Mesh = Shapes.Sphere(radius) });
        orbit.UpdateCamera(distance, Vector3.Zero, 0, 0);
        hands.Do("*2");
        Vector2 seen = orbit.MainCamera.WorldToScreen(place).AsVector2();
        // Both fingers move by this much in each of 20 frames, so their distance changes by 40
        // steps: from 60 to 180 a step is 3.
        float before = Vector3.Distance(orbit.Object.Position, place), step = (to - from) / 40f;
        hands.Do(FormattableString.Invariant(
            $"1@{seen.X - from / 2},{seen.Y} 2@{seen.X + from / 2},{seen.Y};1>{-step},0 2>{step},0*20;1^ 2^"));
        // How much nearer the eye came, divided by how much the fingers spread, should be about 1.
        // The product starts with a float, so the two integers are not divided as integers.
        Assert.InRange(before / Vector3.Distance(orbit.Object.Position, place) * from / to, 0.75f, 1.25f);
        Assert.Equal(0, Vector2.Distance(seen, orbit.MainCamera.WorldToScreen(place).AsVector2()), 15.0);
    }

    [Fact]
    public void FromAnEmptyPictureOneComesNoCloserAndZoomingOutBringsTheBodyBack()
    {
        orbit.MainCamera.CullingMask = ~0;
        new SceneObject("Ball").Add(new Renderer { Mesh = Shapes.Sphere(0.5f) });
        // Looks 8 units past the ball, so that no surface is in view to zoom towards.
        CameraPose aside = new(new(8, 0, 0), 0, 0, 12.5f);
        orbit.UpdateCamera(aside);
        hands.Do("*2;~1*5");
        Assert.Equal(aside, orbit.Pose);

        hands.Do("~-1*10");
        Assert.InRange(MathF.Abs(orbit.PivotPosition.X), 0, 0.5f);
    }

    [Fact]
    public void MovingCloseUpLeadsRoundWhatIsInTheWay()
    {
        const float radius = 0.4f;
        orbit.MainCamera.CullingMask = ~0;
        new SceneObject("Ball").Add(new Renderer { Mesh = Shapes.Sphere(radius) });
        orbit.UpdateCamera(0.1f, Vector3.UnitX * 0.6f, 0, 0);
        hands.Do("*2;+right");
        // Relies on each pan making headway: the loop ends when the pivot has gone from x = 0.6 to
        // 0 or beyond, which a straight path through the ball would also do but for the check on
        // the eye.
        while (orbit.PivotPosition.X > 0)
        {
            hands.Do("100,0");
            Assert.InRange(orbit.Object.Position.Length(), radius, 1);
        }
    }

    [Fact]
    public void TurningWhatIsSeenWholeLeavesPivotAndDistanceAlone()
    {
        orbit.MainCamera.CullingMask = ~0;
        new SceneObject("Ball").Add(new Renderer { Mesh = Shapes.Sphere(0.5f) });
        new SceneObject("Beside") { Position = new(0.8f, 0, 0) }.Add(new Renderer { Mesh = Shapes.Sphere(0.1f) });
        orbit.UpdateCamera(2, Vector3.Zero, 0, 0);
        hands.Do("+left;60,10*40;-left");
        // The comparison is exact: 2400 pixels of dragging may not shift either value even by
        // rounding.
        Assert.Equal((Vector3.Zero, 2), (orbit.PivotPosition, orbit.DistanceFromPivot));
    }

    [Theory]
    [InlineData("", 640, 90)]
    [InlineData("", 660, 700)]
    [InlineData("+left;40,0*20;-left;+right;5,0*10;-right;", 660, 700)]
    public void FromCloseUpAnywhereZoomingOutBringsAllBackIntoTheMiddleWithoutAJump(string closeUp, float x, float y)
    {
        orbit.MainCamera.CullingMask = ~0;
        Vector3 top = new(0, 3, 0);
        foreach (Vector3 place in (Vector3[])[top, Vector3.Zero, -top])
            new SceneObject("Ball") { Position = place }.Add(new Renderer { Mesh = Shapes.Sphere(0.3f) });
        orbit.UpdateCamera(12.5f);
        hands.Do($"@{x},{y};~1*40;{closeUp}@640,400");
        Assert.InRange(orbit.DistanceFromPivot, 0, 1);
        Assert.InRange(MathF.Abs(orbit.PivotPosition.Y), 2.5f, 3.5f);

        // Zooms out by 80 notches in fifths, so that a jump of the eye shows up within a single
        // frame.
        for (int i = 0; i < 400; i++)
        {
            Vector3 eye = orbit.Object.Position;
            hands.Do("~-0.2");
            Assert.InRange(Vector3.Distance(eye, orbit.Object.Position), 0, 0.35f);
        }
        Assert.Equal(orbit.MaxDistanceFromPivot, orbit.DistanceFromPivot);
        // The top edge is 400 pixels from the middle, so 330 keeps both outer balls well inside
        // the picture.
        foreach (Vector3 end in (Vector3[])[top, -top])
            Assert.InRange(Vector2.Distance(new(640, 400), orbit.MainCamera.WorldToScreen(end).AsVector2()), 0, 330);
    }

    [Theory]
    [InlineData(0, true)]
    [InlineData(1, false)]
    public void FingersBesideWhatIsSelectedKeepItInThePictureIfTheCameraLooksAtIt(float pivot, bool stays)
    {
        orbit.MainCamera.CullingMask = ~0;
        new SceneObject("Behind") { Position = new(0, 0, 2) }.Add(new Renderer { Mesh = Shapes.Sphere(1.5f) });
        var pea = new SceneObject("Pea");
        pea.Add(new Renderer { Mesh = Shapes.Sphere(0.02f) });
        new SceneObject("Selection").Add<SelectionFunctions>().LastSelectedObject = pea;
        orbit.UpdateCamera(4, new(0, pivot, 0), 0, 0);

        // The fingers are centred 70 pixels right of the selected pea and 20 above it, so pinching
        // about that point alone would push it out of the picture.
        Vector2 place = orbit.MainCamera.WorldToScreen(default).AsVector2() + new Vector2(70, 20);
        for (int i = 0; i < 30; i++) hands.Do($"1@{place.X - 40},{place.Y} 2@{place.X + 40},{place.Y};1>-10,0 2>10,0*4;1^ 2^;*20");
        Vector3 seen = orbit.MainCamera.WorldToScreen(default);
        // A point behind the eye can also project into the picture, hence the test of Z.
        Assert.Equal(stays, seen.Z > 0 && orbit.MainCamera.PixelRect.Contains(seen.AsVector2()));
    }

    [Fact]
    public void AHeldKeyMovesAsFarInSlowFrames()
    {
        hands.Do("+Left;+Minus");
        CameraPose before = orbit.Pose;
        // Steps the world directly to choose the frame length. Thirty frames of 1/30 make one
        // second, thus 150 degrees and 0.9 of distance.
        for (int i = 0; i < 30; i++) World.Step(1 / 30f);
        Assert.True(orbit.Pose.IsAt(before with { X = before.X - 150, Distance = before.Distance + 0.9f }), orbit.Pose.ToString());
    }

    [Fact]
    public void NearThePivotAndWithAStylusItTurnsMoreSlowly()
    {
        orbit.UpdateCamera(0);
        hands.Do("+left;40,0");
        // Forty pixels would normally turn 20 degrees; at distance 0 about a quarter of that is
        // left, 5.044.
        Assert.Equal(20 * 2 * 0.1261, orbit.X, 0.001);

        // The button is still down from the gesture above, so the next movement goes on dragging,
        // now from angle 0.
        orbit.resetCamera();
        Preferences.SetInt("UsingStylus", 1);
        hands.Do("40,0");
        Assert.Equal(10, orbit.X, 0.001);
    }

    [Theory]
    [InlineData(0, 0, 0)]
    [InlineData(0, 90, 268)]
    public void TheWheelZoomsTowardsThePointerAndTheKeysStraightAhead(float x, float y, float z)
    {
        orbit.SetParentRotation(new(x, y, z));
        orbit.UpdateCamera(9, new(0.3f, 1, 0), 40, 20);
        // Depth 9 equals the camera's distance, so this is the point under the pointer level with
        // the pivot.
        Vector3 underPointer = orbit.MainCamera.ScreenToWorld(new(800, 650, 9));
        hands.Do("@800,650;~1*4");
        Vector3 after = orbit.MainCamera.WorldToScreen(underPointer);
        Assert.True(after.Z < 6);
        Assert.Equal(0, Vector2.Distance(new(800, 650), after.AsVector2()), 0.05);

        Vector3 pivot = orbit.PivotPosition;
        hands.Do("+EqualsSign;*30");
        Assert.Equal(pivot, orbit.PivotPosition);
    }

    [Theory]
    [InlineData(0, 0, 0)]
    [InlineData(0, 270, 272)]
    public void APannedBodyStaysUnderThePointer(float x, float y, float z)
    {
        orbit.SetParentRotation(new(x, y, z));
        hands.Do("+right;10,-5*10;-right");
        // Ten moves of 10,-5 take the pointer from 640,400 to 740,350, and the origin must have
        // followed.
        Assert.Equal(0, Vector2.Distance(new(740, 350), orbit.MainCamera.WorldToScreen(Vector3.Zero).AsVector2()), 3.0);
    }

    [Theory]
    [InlineData(2.8f, 0.8f)]
    [InlineData(-3.1f, 0.05f)]
    [InlineData(1.5f, 2)]
    public void CloseUpFarFromTheMiddleItStaysUnderThePointerToo(float height, float distance)
    {
        orbit.UpdateCamera(distance, new(0.2f, height, 0), 30, 10);
        Vector3 lookedAt = orbit.PivotPosition;
        // The leading ";" makes an empty frame, so one step passes between setting the pose and
        // pressing the button.
        hands.Do(";+right;10,-5*10;-right");
        Assert.Equal(0, Vector2.Distance(new(740, 350), orbit.MainCamera.WorldToScreen(lookedAt).AsVector2()), 1.0);
    }

    [Theory]
    [InlineData(11, 0, -0.8475)]
    [InlineData(11, 1, -0.8506)]
    [InlineData(0, 0, -0.0197)]
    public void APanMovesThePivotBySoMuchAndNeverStandsStill(float distance, float height, float x)
    {
        orbit.UpdateCamera(distance, Vector3.UnitY * height);
        Frames();
        orbit.Pan(100, 0);
        Assert.Equal(x, orbit.PivotPosition.X, 0.0005);
    }

    /// <summary>
    /// Asking for -100 gets the nearest distance allowed. Straight ahead the limit is at z = 1.5: a
    /// pivot at z = 0 has room for 1.5, one at z = -1 for 2.5.
    /// </summary>
    [Theory]
    [InlineData(0, 0, 0, 0, 1.5)]
    [InlineData(0, 0, -1, 0, 2.5)]
    [InlineData(0, 4, 0, 0, 1.299)]
    [InlineData(0, 0, 0, 80, 4.591)]
    [InlineData(0, 0, 0, 90, 4.75)]
    [InlineData(3, 0, 0, 0, 12.135)]
    [InlineData(20, 0, 0, 0, 20)]
    public void ZoomingInStopsAtTheFarWallAndZoomingOutAlwaysComesBack(float x, float y, float z, float pitch, float room)
    {
        orbit.UpdateCamera(-100, new(x, y, z), 0, pitch);
        Assert.Equal(-room, orbit.DistanceFromPivot, 0.001);
        hands.Do("~-5*80");
        Assert.Equal(12.5f, orbit.DistanceFromPivot);
    }

    [Fact]
    public void LimitsHoldTheAnglesOfTheAxesThatHaveAny()
    {
        orbit.LimitRotation(true, -12.5f, 75, 0, 0);
        orbit.UpdateCamera(5, Vector3.Zero, 300, 200);
        // The first angle is cut from 300 to 75. The second has 0 for both limits, which counts as
        // no limit, so 200 stays.
        Assert.Equal((75, 200), (orbit.X, orbit.Y));
        Assert.Equal("{0||limitcamera|-12.5|75|0|0}", orbit.GetLimitRotationString());
    }

    /// <summary>
    /// Where the press lands decides, not where the drag leads: from x = 100 it stays with the
    /// panel even past the middle, and from 640 it turns the body even over the panel, 600 pixels
    /// giving -300. Moving and pressing within one frame must judge by the new place.
    /// </summary>
    [Theory]
    [InlineData("@100,400;+left;60,0*10;-left", 0)]
    [InlineData("@100,400 +left;60,0*10;-left", 0)]
    [InlineData("@100,400;+right;60,0*10;-right", 0)]
    [InlineData("@100,400;~3", 0)]
    [InlineData("1@100,400;1>60,0*10;1^", 0)]
    [InlineData("+left;-60,0*10;-left;30,0*5", -300)]
    [InlineData("1@640,400;1>-60,0*10;1^", -300)]
    [InlineData("1@100,400;1>60,0;1^;*20;1@640,400;1>40,0;1^", 20)]
    [InlineData("@100,400;1@640,400;1^;*20;@640,400 +left;40,0;-left", 20)]
    public void AGestureBelongsToThePanelOrTheBodyOnWhichItBegan(string gesture, float yaw)
    {
        new SceneObject("Canvas").Add<UiCanvas>().AddBox("Panel", Color.Black).Stretch().Span(0, 0, 0.25f);
        Frames(2);
        hands.Do(gesture);
        Assert.Equal(new CameraPose(Vector3.Zero, yaw, 0, 11), orbit.Pose);
    }

    [Fact]
    public void AnAnimationRunsEvenlyShutsOutGesturesAndReportsItsEndOnce()
    {
        int ends = 0;
        animator.onAnimationComplete.Add(() => ends++);
        animator.CameraMove("0|2|0|100|-20|60|1");
        hands.Do("+Left;~1;*28");
        // Thirty frames are half the way, so each value is halfway too: distance 11.75 lies
        // between 11 and 12.5. The held key and the wheel add nothing.
        Assert.True(orbit.Pose.IsAt(new(Vector3.UnitY, 50, -10, 11.75f)), orbit.Pose.ToString());

        hands.Do("-Left;*40");
        Assert.Equal((new CameraPose(new(0, 2, 0), 100, -20, 12.5f), 1, false), (orbit.Pose, ends, animator.animating));
    }

    /// <summary>
    /// The expected distance is the larger extent across the view × 6.25 / 3, plus half the depth.
    /// With yaw 90 the 2 along Z lies across and 0.2 is depth: 4.167 + 0.1 = 4.267.
    /// </summary>
    [Theory]
    [InlineData(3, 1, 0, 0, 0, 6.25)]
    [InlineData(3, 1, 2, 0, 0, 7.25)]
    [InlineData(0.2, 0.1, 2, 90, 0, 4.267)]
    [InlineData(0.1, 1, 2, 180, -90, 4.667)]
    public void AStructureIsFramedByWhatItMeasuresAcrossTheView(float x, float y, float z, float yaw, float pitch, float distance)
    {
        orbit.UpdateCamera(8, Vector3.Zero, yaw, pitch);
        animator.CenterOnStructure(new(x, y, z), new(1, 2, 0));
        Until(() => !animator.animating);
        Assert.True(orbit.Pose.IsAt(new(new(1, 2, 0), yaw, pitch, distance)), orbit.Pose.ToString());
    }

    [Theory]
    [InlineData(0.004, 0.004)]
    [InlineData(0.001, 0.02)]
    [InlineData(0.01, 2)]
    public void WhatIsTinyOrPointsAtTheEyeKeepsItsFront(float width, float depth)
    {
        animator.CenterOnStructure(new(width, width, depth), Vector3.Zero);
        Until(() => !animator.animating);
        // Half the depth is how far the structure reaches towards the eye; its front must stay
        // beyond the near plane.
        Assert.True(orbit.DistanceFromPivot - depth / 2 > orbit.MainCamera.NearClip);
    }

    [Fact]
    public void AnOrbitIsRelativeAndOneThatCannotBeReadMovesNothing()
    {
        animator.CameraOrbit("350|0|0.5|0");
        animator.CameraOrbit("20|0|1|0");
        animator.CameraOrbit("20|0|1");
        animator.CameraOrbit("NaN|0|1|0");
        // Angles add up without wrapping, 350 + 20 = 370, and the third field multiplies the
        // distance, 11 × 0.5 = 5.5. The order with a missing field and the one with NaN each leave
        // only a complaint.
        Assert.Equal(new CameraPose(Vector3.Zero, 370, 0, 5.5f), orbit.Pose);
        Assert.Equal(2, Complaints.Length);
    }

    [Fact]
    public void TheRigTurnsInOneSecondAndEndsOnTheVeryNumbers()
    {
        orbit.AnimateParentRotation(ObjectInspectionCamera.LabFaceUp);
        Seconds(0.5f);
        Assert.Equal(45, orbit.GetParentRotation().Y, 2.0);
        Seconds(0.55f);
        // Compared exactly, so the last frame must set the target itself and not a rounded value
        // close to it.
        Assert.Equal(new Vector3(0, 90, 268), orbit.GetParentRotation());
    }

    [Fact]
    public void TheGlowFollowsTheTheme()
    {
        Assert.Equal(23, orbit.BloomComponent.Intensity);
        Theme.Current = Theme.Black;
        // No frame is stepped in between, so the new intensity must be there as soon as the theme
        // is set.
        Assert.Equal(58, orbit.BloomComponent.Intensity);
    }

    [Fact]
    public void AnIdleFrameAllocatesNothing()
    {
        // Lets work done only in the first frames pass before allocations are counted.
        Frames(5);
        AllocatesNothing(() => Frames(50));
    }
}
