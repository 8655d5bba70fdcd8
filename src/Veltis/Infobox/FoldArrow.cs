namespace Veltis.Infobox;

/// <summary>The arrow on something that unfolds: down while it is closed, up while it is open.</summary>
public static class FoldArrow
{
    private const float Seconds = 0.25f;

    public static RotationAnimation AddFoldArrow(this UiComponent parent, string colorID = "ink_soft") =>
        parent.AddIcon("chevron_down", colorID, Metrics.SmallIcon).Object.Add(new RotationAnimation { end = 180 });

    public static void Turn(this RotationAnimation arrow, bool open, bool animate)
    {
        if (!animate || !arrow.IsRunning) arrow.Rect.Rotation = open ? arrow.end : arrow.start;
        else if (open) arrow.PlayForward(Seconds);
        else arrow.PlayReverse(Seconds);
    }
}
