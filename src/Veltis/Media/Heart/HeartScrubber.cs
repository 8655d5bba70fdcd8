namespace Veltis.Media;

/// <summary>A slider over the three beats, shaded outside the range that the stop plays. Its owner draws track and handle.</summary>
public sealed class HeartScrubber : Slider
{
    private UiRect highlight = null!, leftShade = null!, rightShade = null!;

    /// <summary>Call it after what the shades are to lie over has been added, and before the handle.</summary>
    public HeartScrubber Marking(UiComponent track, UiComponent range, string shadeColorID)
    {
        UiRect Shade(string name) => track.AddFill(name, shadeColorID).Stretch().Passive().Rect;
        (highlight, leftShade, rightShade) = (range.Rect, Shade("Left Shade"), Shade("Right Shade"));
        Tints = StateTints.None;
        return this;
    }

    public void SetHighlightSection(float start, float end)
    {
        highlight.Span(0, start, end);
        leftShade.Span(0, 0, start);
        rightShade.Span(0, end, 1);
    }
}
