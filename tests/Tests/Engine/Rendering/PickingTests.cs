/*
 * Compares what the camera picks at a pixel with what is drawn there. Squares carry their own
 * colour as picking colour, so an answer names the thing that was hit, and white means nothing
 * was. The later tests add and remove renderers between frames, to check that the others keep
 * their geometry and their colours.
 */
namespace Tests.Engine.Rendering;

public class PickingTests : GraphicsTest
{
    [Fact]
    public void APickAnswersTheExactColourOfTheNearestThingThatCanBeHit()
    {
        // The squares stand behind one another, the first nearest. The first three are each ruled
        // out for a different reason, so the fourth must answer, with 4, 250 - 4 and 5 * 4.
        Renderer[] row = [.. Enumerable.Range(1, 5).Select(i => Square(Color.FromBytes(i, 250 - i, 5 * i), z: i))];
        row[0].Visible = false;
        row[1].PickColor = null;
        (row[2].Object.Layer, Camera.CullingMask) = (11, 1);
        // Half transparent and tinted, it still answers its unchanged picking colour.
        row[3].Tint = new Color(0, 0.88f, 1, 0.5f);

        Assert.Equal(new Rgb(4, 246, 20), Camera.Pick(Middle));
        Assert.Equal(Rgb.White, Camera.Pick(new Vector2(5, 5)));
    }

    [Theory]
    [InlineData(0, 0)]
    [InlineData(-0.4f, 0.1f)]
    public void EveryPixelPicksWhatIsDrawnOnItAlsoInAViewRectangle(float shiftX, float shiftY)
    {
        Camera.LensShift = new Vector2(shiftX, shiftY);
        Graphics.FixedQuality = DrawQuality.Draft;
        Camera.ViewRect = new Rect(0.3f, 0.1f, 0.7f, 0.8f);
        Square(Red, x: 0.7f, y: 0.4f).Object.Euler = new Vector3(10, 20, 0);

        Picture picture = Graphics.Capture();
        Vector2 center = Over(0.7f, 0.4f);
        AssertMostly(Red, Seen(center));
        // Walks the whole row and the whole column through the square's centre. Captured rows
        // count from the bottom and screen points from the top, hence 99 - y.
        foreach ((int x, int y) in Enumerable.Range(0, 200).SelectMany(i => new[] { (i, (int)center.Y), ((int)center.X, i / 2) }))
            Assert.Equal(picture[x, 99 - y].R > 0.3f ? Rgb.From(Red) : Rgb.White, Camera.Pick(new Vector2(x, y)));
    }

    /// <summary>
    /// A scale of -1 reverses the winding of the triangles, which must not turn the front into a
    /// back.
    /// </summary>
    [Theory]
    [InlineData(180, 1, false, false)]
    [InlineData(180, 1, true, true)]
    [InlineData(0, -1, false, true)]
    public void TheBackOfASurfaceCountsOnlyIfItIsTwoSidedAndAMirrorImageKeepsItsFront(float turn, float mirror, bool twoSided, bool hit)
    {
        Renderer square = Square(Red);
        (square.Object.Euler, square.Object.LocalScale, square.TwoSided) = (new Vector3(0, turn, 0), new Vector3(mirror, 1, 1), twoSided);

        Assert.Equal(hit, Camera.Pick(Middle) != Rgb.White);
        Assert.Equal(hit, Seen(Middle).R > 0.5f);
    }

    [Fact]
    public void AMapPickAnswersWholeTexelsAndBlackForAllElse()
    {
        Square(Red).Map = new Picture(2, 2, [1, 2, 3, 255, 201, 102, 53, 255, 7, 8, 9, 255, 250, 251, 252, 255]);
        Square(Green, x: 0.75f, y: -0.75f, z: -0.01f);
        Rgb At(float x, float y) => Camera.Pick(Over(x, y), PickMode.Map);

        // The points lie just 0.03 from where the four texels meet, so any blending between them
        // would show.
        Assert.Equal([new(1, 2, 3), new(201, 102, 53), new(7, 8, 9), new Rgb(250, 251, 252)],
            [At(-0.03f, 0.03f), At(0.03f, 0.03f), At(-0.03f, -0.03f), At(0.03f, -0.03f)]);
        // The green square, slightly nearer, covers the first point but has no map; the second
        // point hits nothing.
        Assert.Equal([Rgb.Black, Rgb.Black], [At(0.4f, -0.4f), At(-2, 0)]);
        AssertMostly(Red, Seen(Middle));
    }

    [Fact]
    public void MeshesThatComeAndGoLeaveTheOthersWhole()
    {
        var random = new Random(3);
        var slots = new Renderer?[5];
        for (int round = 0; round < 60; round++)
        {
            int slot = random.Next(slots.Length);
            slots[slot]?.Object.DestroyNow();
            slots[slot] = Square(Color.FromBytes(round, slot, 7), x: slot - 2);
            // Sides vary from 6 to 44, so a new mesh rarely fits exactly where the old one was.
            slots[slot]!.Mesh = Shapes.Sphere(0.4f, sides: 6 + 2 * random.Next(20));

            Graphics.DrawFrame();
            for (int i = 0; i < slots.Length; i++)
                Assert.Equal(slots[i]?.PickColor ?? Rgb.White, Camera.Pick(Over(i - 2)));
        }
    }

    [Fact]
    public void ThousandsOfRenderersEachKeepTheirOwnRow()
    {
        // Too small to cover either of the points picked below.
        Mesh speck = Shapes.Quad(0.001f, 0.001f);
        Square(Red, x: -1);
        // Red is drawn before the 5000 specks arrive and green is added after them, so both old
        // and new rows are tested against the growth.
        Graphics.DrawFrame();
        for (int i = 0; i < 5000; i++)
            new SceneObject("Speck").Add(new Renderer { Mesh = speck });
        Graphics.DrawFrame();
        Square(Green, x: 1);

        Assert.Equal([Rgb.From(Red), Rgb.From(Green)], [Camera.Pick(Over(-1)), Camera.Pick(Over(1))]);
    }
}
