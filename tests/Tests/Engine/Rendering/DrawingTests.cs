/*
 * Draws small scenes of coloured squares and checks single pixels or whole pictures, covering
 * redraw on change, edge smoothing, transparency, depth, several cameras, render targets and
 * shading. Square places a renderer, Over turns a scene position into a picture position, and Seen
 * reads the colour there; Graphics.Capture gives the whole picture, 200 by 100. DrawFrame tells by
 * its result whether it drew, which the tests on still pictures rest on. The camera looks along
 * +z, so a smaller z is nearer.
 */
namespace Tests.Engine.Rendering;

public class DrawingTests : GraphicsTest
{
    /// <summary>
    /// Each entry makes one change to the square or the camera that must both wake a resting
    /// picture and alter its pixels. A new entry becomes a test case by itself, because ChangeNames
    /// lists the keys.
    /// </summary>
    private static readonly Dictionary<string, Action<Renderer, Camera>> Changes = new()
    {
        ["tint"] = (square, _) => square.Tint = Green,
        ["alpha"] = (square, _) => square.Tint = Color.White.WithAlpha(0.5f),
        ["look"] = (square, _) => square.Look = Look.Plain,
        ["mesh"] = (square, _) => square.Mesh = Shapes.Sphere(),
        ["hidden"] = (square, _) => square.Visible = false,
        ["inactive"] = (square, _) => square.Object.SetActive(false),
        ["destroyed"] = (square, _) => square.Object.DestroyNow(),
        ["parent turned"] = (square, _) => square.Object.SetParent(new SceneObject("Root") { Euler = new Vector3(0, 0, 30) }),
        ["light that skips it"] = (_, camera) => camera.Object.Add(new Light { CullingMask = 2 }),
        ["camera moved"] = (_, camera) => camera.Object.Position += Vector3.UnitX,
        ["camera off"] = (_, camera) => camera.Enabled = false,
        ["mask"] = (_, camera) => camera.CullingMask = 2,
        ["background"] = (_, camera) => camera.Background = Color.White,
        ["view rectangle"] = (_, camera) => camera.ViewRect = new Rect(0.5f, 0, 0.5f, 1),
        ["bloom"] = (_, camera) => (camera.Bloom.Enabled, camera.Bloom.Threshold) = (true, 0.2f),
    };

    public static TheoryData<string> ChangeNames => [.. Changes.Keys];

    [Theory]
    [InlineData(1, false, 0)]
    [InlineData(-1, false, 0)]
    [InlineData(1, true, 0)]
    [InlineData(1, true, -4.6f)]
    public void LeavingOutTheTrianglesThatCoverNoPixelChangesNone(float mirror, bool twoSided, float z)
    {
        Graphics.FixedQuality = DrawQuality.Draft;
        // The yaw spans 5.5 radians, less than a full turn of about 6.28, so a gap stays open
        // through which the inside can show.
        Mesh ball = Shapes.Grid("Open ball", 200, 100, (u, v) =>
        {
            var point = Vector3.Transform(-Vector3.UnitY, Quaternion.CreateFromYawPitchRoll(-5.5f * u, MathF.PI * v, 0));
            return new Vertex(point, point);
        });
        Picture Drawn(Deformation? deformation)
        {
            var holder = new SceneObject("Ball") { Position = new Vector3(0, 0, z), LocalScale = new Vector3(mirror, 1, 1) };
            holder.Add(new Renderer { Mesh = ball, TwoSided = twoSided, Deformation = deformation });
            Picture picture = Graphics.Capture();
            holder.DestroyNow();
            return picture;
        }

        // What can be bent is drawn whole.
        Picture sifted = Drawn(null);
        Assert.Equal(Drawn(PointCache.Decode(PoseOf(ball))!.Of(ball)).Pixels, sifted.Pixels);
        // Without this, two pictures with no ball in them would pass as equal.
        Assert.NotEqual(Graphics.Capture().Pixels, sifted.Pixels);
    }

    [Theory, MemberData(nameof(ChangeNames))]
    public void AChangeReachesThePictureThatStoodStill(string change)
    {
        Renderer square = Square(Red);
        Picture before = Graphics.Capture();
        Graphics.DrawFrame();
        // The picture must have come to rest here, or the true returned after the change would
        // prove nothing.
        Assert.False(Graphics.DrawFrame());

        Changes[change](square, Camera);
        Assert.True(Graphics.DrawFrame());
        Assert.NotEqual(before.Pixels, Graphics.Capture().Pixels);
    }

    [Fact]
    public void APictureAtRestIsRefinedAndThenCostsNothing()
    {
        Square(Red);
        // One frame draws the picture and Fine.Rounds more refine it; the rest of the 60 return
        // false.
        Assert.Equal(1 + DrawQuality.Fine.Rounds, Enumerable.Range(0, 60).Count(_ => Graphics.DrawFrame()));

        int views = Graphics.ViewsDrawn;
        AllocatesNothing(() =>
        {
            for (int frame = 0; frame < 10; frame++) Graphics.DrawFrame();
        });
        // A forced frame is drawn without rendering the views again, so their count stands still.
        Assert.True(Graphics.DrawFrame(force: true));
        Assert.Equal(views, Graphics.ViewsDrawn);
    }

    [Theory]
    [InlineData(1, 0, false)]
    [InlineData(1, 4, true)]
    [InlineData(2, 0, true)]
    public void EveryQualityShowsTheSceneAndTheFinerOnesSmoothItsEdges(int scale, int samples, bool smooth)
    {
        Graphics.FixedQuality = new DrawQuality(scale, samples, Effects: smooth, DetailLayers: 1);
        Square(Red).Object.Euler = new Vector3(0, 0, 20);

        Picture picture = Graphics.Capture();
        Color inside = picture[100, 50];
        AssertMostly(Red, inside);
        Assert.Equal(Backdrop, picture[5, 5]);
        // The square is turned by 20 degrees so that its edges cut through pixels. A red value
        // between 0.3 and 0.7 of the inside marks a partly covered pixel, which must appear only
        // with extra samples or the larger scale.
        int halfCovered = Enumerable.Range(0, 200 * 100).Count(i => picture[i % 200, i / 200].R / inside.R is > 0.3f and < 0.7f);
        Assert.Equal(smooth, halfCovered > 0);
    }

    [Fact]
    public void GlassIsLayeredByQueueAndThenFromFarToNear()
    {
        Renderer near = Square(Red.WithAlpha(0.9f), z: -1), far = Square(Green.WithAlpha(0.9f), z: 1);
        AssertMostly(Red, Seen(Middle));

        // A higher queue is drawn later, so the farther green now lies over the nearer red.
        far.Queue = near.Queue + 1;
        AssertMostly(Green, Seen(Middle));
    }

    [Fact]
    public void AFadedSurfaceShowsWhatIsBehindItAndHidesBehindWhatIsSolid()
    {
        Renderer faded = Square(Red, z: -1);
        faded.Tint = Color.White.WithAlpha(0.5f);
        Square(Green);
        Color through = Seen(Middle);
        Assert.True(through.G > 0.5f && through.R > 0.08f, through.ToString());

        faded.Object.Position = Vector3.UnitZ;
        Assert.Equal(0, Seen(Middle).R);
    }

    [Fact]
    public void WhatHasACoverIsSeenOnlyWhileThatIsHiddenOrFadedOrOnALayerThatIsNotDrawn()
    {
        Renderer cover = Square(Red, z: 1), inner = Square(Green, z: -1);
        // The inner square is the nearer one, so depth alone would show it; that red wins at first
        // is the work of Covers.
        inner.Covers = [cover];
        AssertMostly(Red, Seen(Middle));

        cover.Tint = Color.White.WithAlpha(0.5f);
        AssertMostly(Green, Seen(Middle));

        (cover.Tint, cover.Visible) = (Color.White, false);
        AssertMostly(Green, Seen(Middle));

        (cover.Visible, cover.Object.Layer, Camera.CullingMask) = (true, 2, ~(1 << 2));
        AssertMostly(Green, Seen(Middle));
    }

    [Fact]
    public void ATintOfTheOppositeColourLightsASurfaceUpAndKeepsItsShading()
    {
        Renderer ball = Square(Red);
        (ball.Mesh, ball.Tint) = (Shapes.Sphere(1), new Color(0, 0.88f, 1));

        Color lit = Seen(Over(-0.4f, 0.4f)), shaded = Seen(Over(0.5f, -0.5f));
        Assert.True(lit.B > 0.8f && lit.R < 0.4f, lit.ToString());
        Assert.InRange(shaded.B, 0.2f, lit.B - 0.25f);
    }

    [Fact]
    public void PaintCoversTheLookOfOneMeshAmongPlainOnes()
    {
        Renderer plain = Square(Red, x: -1), painted = Square(Red, x: 1);
        painted.Look = plain.Look;
        painted.Mesh = Shapes.Grid("Painted", 1, 1, (u, v) => new Vertex(new Vector3(u - 0.5f, v - 0.5f, 0), -Vector3.UnitZ) { Paint = Green });
        Square(Red).Look = plain.Look;

        AssertMostly(Red, Seen(Over(-1)));
        AssertMostly(Green, Seen(Over(1)));
    }

    [Fact]
    public void SurfacesAHairApartStayApartWithTheNearPlaneAtItsClosest()
    {
        (Camera.NearClip, Camera.FieldOfView, Camera.Object.Position) = (0.01f, 2, new Vector3(0, 0, -12.5f));
        // Red lies 0.0001 in front and both are turned alike, so they stay parallel; a clearly
        // green pixel means that depth could not tell them apart.
        Square(Red, z: -0.0001f).Object.Euler = Square(Green).Object.Euler = new Vector3(20, 30, 0);

        Picture picture = Graphics.Capture();
        Assert.DoesNotContain(Enumerable.Range(0, 200 * 100), i => picture[i % 200, i / 200].G > 0.2f);
    }

    [Fact]
    public void OfTwoMeshesInOnePlaneOneWinsEverywhere()
    {
        Renderer coarse = Square(Red), fine = Square(Green);
        fine.Mesh = Shapes.Grid("Fine", 7, 5, (u, v) => new Vertex(new Vector3(u - 0.5f, v - 0.5f, 0), -Vector3.UnitZ));
        coarse.Object.Euler = fine.Object.Euler = new Vector3(20, 30, 0);

        Picture picture = Graphics.Capture().Cropped(92, 42, 16, 16);
        // Either square may win; the 256 pixels need only agree, though the two meshes cut the
        // plane into different triangles.
        Assert.Single(Enumerable.Range(0, 256).Select(i => picture[i % 16, i / 16].G > 0).Distinct());
    }

    [Fact]
    public void ALaterCameraDrawsOverAnEarlierOneAndClearsOnlyItsOwnRectangle()
    {
        Square(Red, z: -1).Object.Layer = 1;
        Square(Green, z: 1).Object.Layer = 2;
        (Camera.Depth, Camera.Clear, Camera.CullingMask) = (1, ClearMode.DepthOnly, 1 << 2);
        // This camera draws the nearer red first; the main one, at depth 1, then clears depth
        // alone, so the farther green lands on top.
        AddCamera().CullingMask = 1 << 1;
        Camera corner = AddCamera();
        (corner.Depth, corner.CullingMask, corner.Background, corner.ViewRect) = (2, 0, Color.White, new Rect(0, 0, 0.25f, 0.5f));

        AssertMostly(Green, Seen(Middle));
        AssertMostly(Red, Seen(Over(0.45f, 0, -1)));
        // A quarter of 200 and half of 100 make the corner 50 by 50, so pixel 49 is its last and
        // 50 lies outside.
        Assert.Equal([Color.White, Backdrop, Backdrop], [Seen(new Vector2(49, 49)), Seen(new Vector2(50, 49)), Seen(new Vector2(49, 50))]);
    }

    [Fact]
    public void ACameraWithATargetDrawsThereUprightAndLeavesTheWindowAlone()
    {
        Renderer square = Square(Red, y: 0.8f);
        using var texture = new RenderTexture(40, 40);
        Camera.Target = texture;

        Assert.Equal(Color.Black, Seen(Over(0, 0.8f)));
        // Row 8 of 40 is in the upper part, where a square at y 0.8 belongs if the picture is
        // upright.
        AssertMostly(Red, texture.Read()[20, 8]);
        Assert.Equal(Backdrop, texture.Read()[20, 32]);

        (Camera.Enabled, square.Visible) = (false, false);
        Graphics.DrawFrame();
        AssertMostly(Red, texture.Read()[20, 8]);
        // Render draws though the camera is disabled, which DrawFrame did not; with the square
        // hidden, the backdrop is left.
        Camera.Render();
        Assert.Equal(Backdrop, texture.Read()[20, 8]);
    }

    [Fact]
    public void TheInsideOfARoomIsDarkUntilAWallIsTakenAway()
    {
        Renderer wall = Square(Color.White), other = Square(Color.White, x: 9);
        foreach (Renderer each in (Renderer[])[wall, other])
            each.Mesh = Shapes.Grid($"Wall {each.Object.Position.X}", 2, 2, (u, v) => new Vertex(new Vector3(u - 0.5f, v - 0.5f, 0), -Vector3.UnitZ))
                .AsWall(vertex => vertex.Position.X < 0);
        (float inside, float outside) = (Seen(Over(-0.45f)).G, Seen(Over(0.45f)).G);
        Assert.True(inside < outside / 2);

        // The other wall stands apart at x 9, yet fading it lifts the darkness on this one.
        other.Tint = Color.White.WithAlpha(0.5f);
        Assert.Equal(outside, Seen(Over(-0.45f)).G, 0.05f);
        Assert.Equal(outside, Seen(Over(0.45f)).G, 0.05f);
    }

    [Fact]
    public void AFadedOrganHasNoWallsBetweenItsParts()
    {
        Renderer part = Square(Red);
        part.Mesh = Shapes.Grid("Cut", 1, 1, (u, v) => new Vertex(new Vector3(u - 0.5f, v - 0.5f, 0), -Vector3.UnitZ) { IsCut = true });
        AssertMostly(Red, Seen(Middle));

        // Surfaces marked IsCut show while the part is solid and vanish altogether once it is
        // faded.
        part.Tint = Color.White.WithAlpha(0.5f);
        Assert.Equal(Backdrop, Seen(Middle));
    }

    [Fact]
    public void ObscuranceShadesBesideANearerSurfaceButNotOnAPlane()
    {
        Square(Color.White).Mesh = Shapes.Quad(4, 4);
        Square(Red, x: -0.5f, z: -0.05f);
        Vector2 beside = Over(0.01f), open = Over(1);
        (Color shadowed, Color free) = (Seen(beside), Seen(open));

        // The first spot lies just past the red square's edge, on the plane 0.05 behind it.
        // Without obscurance it must brighten, while the open spot keeps exactly the same colour.
        Camera.AmbientObscurance = false;
        Assert.True(shadowed.G < Seen(beside).G - 0.05f);
        Assert.Equal(Seen(open), free);
    }
}
