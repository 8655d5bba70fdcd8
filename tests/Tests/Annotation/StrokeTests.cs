/*
 * Draws with the mouse, or straight through LineDrawer, and counts the strokes that result. The
 * constructor starts the program and picks the drawing tool, which both tests rely on.
 */
using Tests.Toolbar;

namespace Tests.Annotation;

public sealed class StrokeTests : BarTest
{
    public StrokeTests()
    {
        StartOn();
        Use("bar_notes", "draw");
    }

    private static IReadOnlyList<Polyline> Strokes => LineDrawer.Required.Strokes;

    [Fact]
    public void AStrokeEndsAtAForbiddenZoneUntilThatIsTakenAway()
    {
        var pen = TelestraterManager.Required;
        // The change runs before the count is taken, so only strokes from the press that follows
        // are counted.
        int StrokesAcross(Action change)
        {
            change();
            int before = Strokes.Count;
            Seconds(0.5f);
            PressAndMove(new(600, 500), new(900, 500));
            Release();
            return Strokes.Count - before;
        }

        // Pixels, y from the top.
        Rect zone = new(700, Screen.Height - 550, 100, 100), elsewhere = new(0, 0, 10, 10);
        Assert.Equal(2, StrokesAcross(() => pen.addOffLimitZone("box", zone)));
        // A second add under a known name leaves the first zone standing, so the stroke still
        // splits; only an update moves it.
        Assert.Equal(2, StrokesAcross(() => pen.addOffLimitZone("box", elsewhere)));
        Assert.Equal(1, StrokesAcross(() => pen.updateOffLimitZone("box", elsewhere)));
        Assert.Equal(2, StrokesAcross(() => pen.updateOffLimitZone("box", zone)));
        Assert.Equal(1, StrokesAcross(() => pen.removeOffLimitZone("box")));
        Assert.Equal(1, StrokesAcross(() => pen.updateOffLimitZone("box", zone)));
    }

    [Fact]
    public void ALongStrokeGoesOnAsANewOneAndJitterAddsNothing()
    {
        var pen = LineDrawer.Required;
        for (int i = 0; i <= 1001; i++)
        {
            pen.Draw(new(100 + i, 300 + 5 * (i % 2)));
            pen.Draw(new(100 + i, 301 + 5 * (i % 2)));
        }
        // 1002 rounds make 1001 stretches of five points: 1 + 5 × 1000, then 1 + 5 with the joint
        // repeated.
        Assert.Equal([5001, 6], Strokes.Select(stroke => stroke.Points.Count));
        Assert.True(Vector2.Distance(Strokes[0].Points[^1], Strokes[1].Points[0]) < 0.1f);
    }
}
