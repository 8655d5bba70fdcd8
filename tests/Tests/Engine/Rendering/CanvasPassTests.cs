/*
 * Checks that the drawn canvas follows each change to a full page and a small dot on it. Colours
 * are read between the edits, so that each step starts from a picture already drawn, and disabling
 * the page must bring the backdrop back.
 */
namespace Tests.Engine.Rendering;

public sealed class CanvasPassTests : GraphicsTest
{
    [Fact]
    public void APageThatChangesAllOverThenInPartThenGoesLeavesNothingBehind()
    {
        var canvas = new SceneObject("Canvas").Add<UiCanvas>();
        var dot = canvas.AddBox("Dot", Color.White).At(Align.BottomLeft).Sized(10);
        AssertMostly(Backdrop, Seen(Middle));

        var page = canvas.AddBox("Page", Red).Stretch();
        dot.Object.SetParent(page.Object);
        AssertMostly(Red, Seen(Middle));

        dot.Color = Green;
        AssertMostly(Red, Seen(Middle));
        AssertMostly(Green, Seen(new(5, 5)));

        page.Color = Green;
        AssertMostly(Green, Seen(Middle));
        page.Enabled = false;
        AssertMostly(Backdrop, Seen(Middle));
    }
}
