/*
 * Checks two parts of the menu on their own: how a state remembers its current and previous place,
 * and how the long bar rolls between three screens. Both tests run their steps in order on one
 * object, so a step starts where the last one ended.
 */
namespace Tests.Menu;

public sealed class MenuStateTests : CanvasTest
{
    [Fact]
    public void AStateRemembersWhereItWasBeforeAndAnUnknownPlaceChangesNothing()
    {
        var state = new MenuState("units");
        foreach (string id in (string[])["a", "b", "c"]) state.AddSubstate(new(id));
        (Action Choose, string Places)[] cases =
        [
            (() => state.SetSubstate(0), " a"), (() => state.SetSubstate(1), "a b"), (() => state.SetSubstate("c"), "b c"),
            (() => state.SetSubstate(2), "b c"), (() => state.SetSubstate(3), "b c"), (() => state.SetSubstate(-1), "b c"),
            (() => state.SetSubstate("d"), "b c"), (() => state.SetSubstate("c"), "c c"),
        ];
        // The places read as previous, then current. At c, index 2 or an unknown place changes
        // nothing, but choosing c by its name moves it into both, so "b c" becomes "c c".
        foreach (var (choose, places) in cases)
        {
            choose();
            Assert.Equal(places, $"{state.GetPreviousSubstate()?.ID} {state.GetCurrentSubstate()?.ID}");
        }
    }

    [Theory]
    [InlineData(true, 0, 0, -1, -2)]
    [InlineData(false, 1, 1, 2, 3)]
    public void TheLongBarRollsByScreensAlongItsOwnAxis(bool portrait, int axis, params int[] screens)
    {
        var bar = Block("Bar", 0, 0, 100, 100).Object.Add(new SubBarControl { isPortraitOrientation = portrait });
        Frames();
        // The bar's length comes from the screen, not from its parent of 100 by 100. In portrait
        // it rolls from 0 to -2 sides along x, otherwise from 1 to 3 along y.
        float side = ScalingManager.ScaledSmallDimension();
        Assert.Equal(3 * side, bar.Rect.Size[axis]);
        Action<float>[] rolls = [bar.rollSubBarToHistory, bar.rollSubBarToNotes, bar.rollSubBarToMore];
        foreach (var (roll, screen) in rolls.Zip(screens))
        {
            roll(0.2f);
            Seconds(0.3f);
            Assert.Equal((screen * side, 0), (bar.Rect.AnchoredPosition[axis], bar.Rect.AnchoredPosition[1 - axis]));
        }
        // A roll of zero seconds leaves the bar where it is.
        bar.rollSubBarToHistory(0);
        Seconds(0.3f);
        Assert.Equal(screens[^1] * side, bar.Rect.AnchoredPosition[axis]);
    }
}
