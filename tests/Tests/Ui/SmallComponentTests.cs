/*
 * Gathers checks of small unrelated components: an off-centre camera projection, a letter label,
 * the fade of a player's controls and a heart switch. Each test builds its component on the empty
 * canvas or scene, steps frames and reads the result.
 */
namespace Tests.Ui;

public sealed class SmallComponentTests : CanvasTest
{
    [Theory]
    [InlineData(-0.2f, 0.2f, -0.2f, 0.2f, 1)]
    [InlineData(0, 0.4f, -0.3f, -0.1f, 1)]
    [InlineData(-0.1f, 0.5f, -0.2f, 0.1f, 2)]
    public void TheEdgesOfAnOffCentreViewLieOnThoseOfTheWindow(float left, float right, float bottom, float top, float factor)
    {
        var camera = new SceneObject("Camera").Add<Camera>();
        var view = camera.Object.Add(new ProjectionExperiment { thisCam = camera, multiplierFactor = factor });
        (view.left, view.right, view.bottom, view.top) = (left, right, bottom, top);
        Frames(2);
        // Projects a point of the near plane to whole pixels. The edges are scaled by the factor
        // first, so with factor 2 a right edge of 0.5 is looked up at 1. Rounding may yield -0,
        // which adding zero turns into plain 0.
        Vector2 Seen(float x, float y) =>
            Vector2.Round(camera.WorldToScreen(new(factor * x, factor * y, camera.NearClip)).AsVector2()) + Vector2.Zero;
        Assert.Equal((Vector2.Zero, Screen.Size), (Seen(left, bottom), Seen(right, top)));
    }

    [Fact]
    public void ALetterTakesTheNameOfItsParentOnce()
    {
        var label = Canvas.AddChild("B").AddChild<Label>("Letter");
        label.Object.Add<AlphabetButton>();
        // The rename comes after the component is added but before any frame. "B" therefore shows
        // that the name was taken on adding, and the missing component that it does not stay to
        // follow later names.
        label.Object.Parent!.Name = "C";
        Frames(2);
        Assert.Equal(("B", null), (label.Text, label.Get<AlphabetButton>()));
    }

    [Fact]
    public void PicturesOutsideThePlayersControlsFadeWithThemAndKeepTheirColour()
    {
        var fade = Canvas.AddChild("Controls").Object.Add<MoviePlayerFadeAnimation>();
        var picture = Canvas.AddBox("Outside", new(1, 0, 0, 1));
        fade.images.Add(picture);
        // Halfway through the second the alpha is near 0.5, with room for a few frames either way.
        // At 1.1 seconds it is exactly 0 and the red is untouched.
        fade.Hide(1, 0, 1);
        Seconds(0.5f);
        Assert.Equal(0.5, picture.Color.A, 0.06);
        Seconds(0.6f);
        Assert.Equal(new(1, 0, 0, 0), picture.Color);
    }

    [Fact]
    public void AHeartSwitchGrowsAndShrinksAndSetsEachBorderThatItHas()
    {
        // There is no line for the right side: the controller gets null there, and SetRightBorder
        // must then do nothing instead of failing.
        UiRect[] lines = [Canvas.AddChild("Top"), Canvas.AddChild("Bottom"), Canvas.AddChild("Left")];
        var size = Canvas.AddChild("Switch").Object.Add(new SizeDeltaAnimation { start = new(10), end = new(40) });
        var button = new HeartControlButton(Canvas.AddPlainButton("Button", null))
        {
            CustomAnimation = size,
            borderController = new(lines[0], lines[1], lines[2], null),
        };
        (Action<bool> Set, string Off)[] sides =
            [(button.SetTopBorder, "Top"), (button.SetBottomBorder, "Bottom"), (button.SetLeftBorder, "Left"), (button.SetRightBorder, "")];
        // Hiding one side must leave exactly that line inactive. It is shown again before the next
        // side, or the joined names would pile up.
        foreach (var (set, off) in sides)
        {
            set(false);
            Assert.Equal(off, string.Concat(lines.Where(line => !line.Object.ActiveSelf).Select(line => line.Object.Name)));
            set(true);
        }
        // Forward ends at the size of 40 and backward at 10, each within 0.3 seconds.
        foreach (var (forward, side) in new[] { (true, 40f), (false, 10f) })
        {
            button.PlayAnimation(forward);
            Seconds(0.3f);
            Assert.Equal(side, size.Rect.SizeDelta.X);
        }
    }
}
