/*
 * Checks that a dragged box stops at its margins and keeps its share of the free range when the
 * window changes size, for a box anchored at the left and one at the right.
 */
using Gallery.Ui;

namespace Tests.Annotation;

public sealed class DragManagerTests : WorldTest
{
    [Theory, InlineData(false), InlineData(true)]
    public void ADraggedThingKeepsItsMarginsAndFindsItsShareOfAnotherWindow(bool rightBased)
    {
        var box = UiStage.Create().AddFill("Box", "accent").Sized(100, 50).At(rightBased ? Align.BottomRight : Align.BottomLeft)
            .Pivoted(rightBased ? Align.TopRight : Align.TopLeft);
        var drag = box.Object.Add(new DragManager
        {
            rightBased = rightBased,
            minXPoint = 10,
            maxXPoint = 30,
            minYPoint = 10,
            maxYPoint = 50,
        });
        Frames(2);
        // What is left free at the left, at the right, below and above.
        float[] Margins()
        {
            var (area, scale) = (box.Rect.ScreenArea, ScalingManager.ScaleFactor());
            float[] pixels = [area.Min.X, Screen.Width - area.Max.X, area.Min.Y, Screen.Height - area.Max.Y];
            // Dividing by the scale turns screen pixels into the canvas units in which the margins
            // are set.
            return Array.ConvertAll(pixels, margin => MathF.Round(margin / scale));
        }

        // Far beyond the right and lower edges, so the box has to stop at the margins of 30 and
        // 10.
        drag.UpdatePosition(9000, -9000);
        Assert.Equal([30, 10], Margins()[1..3]);
        drag.UpdatePosition(-9000, 9000);
        Assert.Equal((10, 50), (Margins()[0], Margins()[3]));

        drag.CorrectPosition((drag.GetMinX() + drag.GetMaxX()) / 2, (drag.GetMinY() + drag.GetMaxY()) / 2);
        Screen.Set(900, 1100);
        Frames(2);
        drag.CorrectPosition(drag.GetXPositionFromNormalizedValue(), drag.GetYPositionFromNormalizedValue());
        float[] margins = Margins();
        // Midway between the limits, the free space at two opposite sides differs by what their
        // margins differ by: 30 - 10 = 20 across and 50 - 10 = 40 upright.
        Assert.Equal((20, 40), (margins[1] - margins[0], margins[3] - margins[2]));
    }
}
