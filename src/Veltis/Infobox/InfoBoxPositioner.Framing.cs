using System.Globalization;

namespace Veltis.Infobox;

// A structure that the camera is sent to should end up in the part of the screen that the box leaves free. The picture slides there,
// not the pivot, so that the structure still turns about its own middle.
public sealed partial class InfoBoxPositioner
{
    /// <summary>In screen heights. A box that leaves less is being read, and the structure need not shrink to a speck for it.</summary>
    private const float LeastRoom = 0.2f;

    private const float AspectTolerance = 0.2f;

    /// <summary>Where the middle of the picture lies while the box is open, as the camera counts it.</summary>
    private Vector2? framingShift;

    /// <summary>Below 1 while the open view is too wide for this screen even from as far away as the camera can go.</summary>
    private float viewZoom = 1;

    private Clip Reframing => field ??= new(this);

    /// <summary>
    /// How the picture is slid and shrunk beyond what the camera's pose says, as a saved view keeps it; null when it is not. It holds
    /// only for a screen of the shape that it was made on.
    /// </summary>
    public string? Framing
    {
        get
        {
            var (shift, zoom) = (framingShift ?? RestingShift, viewZoom);
            return framingShift == null && zoom == 1 ? null : FormattableString.Invariant($"{Aspect} {shift.X} {shift.Y} {zoom}");
        }
        set
        {
            float[] numbers = [.. (value ?? "").Split(' ')
                .Select(word => float.TryParse(word, CultureInfo.InvariantCulture, out float number) ? number : float.NaN)];
            if (numbers is not [var aspect, > -1 and < 1 and var x, > -1 and < 1 and var y, > 0.1f and <= 1 and var zoom]) return;
            if (!(Math.Abs(aspect / Aspect - 1) < AspectTolerance)) return;
            (framingShift, viewZoom) = (new(x, y), zoom);
            ShiftBody();
        }
    }

    private bool IsInTheWay => CurrentState is InfoBoxPositionerOpenedState && normalizedPosition < 0.5f;

    private static float Aspect => (float)Screen.Width / Screen.Height;

    /// <summary>Slides the picture clear of the box. Gives the size that the camera must frame for the structure to fit there.</summary>
    public Vector3 MakeRoomFor(Vector3 size, float seconds)
    {
        InfoBox.Required.UpdateAfterSelectionChange();
        viewZoom = 1;
        Vector2 screen = ScalingManager.ScaledScreenSize, extent = new(size.X, size.Y);
        var free = FreeArea(screen, InfoBox.Required.TargetHeight);
        var framed = extent / Vector2.Clamp(free.Size / screen.Y, new(LeastRoom), Vector2.One);
        if (StandsAboveBody && IsInTheWay) return new(framed * LensBelow(InfoBox.Required.TargetHeight).Z, size.Z);
        var reach = Vector2.Min(extent * screen.Y / Math.Max(Math.Max(framed.X, framed.Y), float.Epsilon), free.Size) / 2;
        var middle = Vector2.Min(Vector2.Max(screen / 2, free.Min + reach), free.Max - reach);
        Reframing.Clear().Add(framingShift ?? RestingShift, 2 * middle / screen - Vector2.One, seconds, shift =>
        {
            framingShift = shift;
            ShiftBody();
        }).Play();
        return new(framed, size.Z);
    }

    /// <summary>Beside the card where there is room, else above or below it.</summary>
    private Rect FreeArea(Vector2 screen, float cardHeight)
    {
        var bars = ScreenRoom.Taken;
        if (!IsInTheWay) return new(bars.Left, bars.Bottom, screen.X - bars.Left - bars.Right, ScreenRoom.Height);
        if (FreeShare > LeastShareBeside)
            return new(bars.Left, bars.Bottom, GetInfoBoxLeftmostEdgePosition() - bars.Left, ScreenRoom.Height);
        float taken = cardHeight + InfoBoxRoom.Margin;
        return new(0, bars.Bottom + (card.Pivot.Y == 0 ? taken : 0), screen.X, ScreenRoom.Height - taken);
    }

    // The box may stay open from one view to the next, whose subject lies elsewhere.
    private void FrameEachViewAnew()
    {
        ContentLauncher.Required.Opening.Add(this, () =>
        {
            ForgetFraming();
            viewZoom = 1;
        });
        guiMenu.Required.viewFitted.Add(this, zoom => viewZoom = zoom);
        ContentLauncher.Required.Opened.Add(this, ShiftBody);
    }

    private void ForgetFraming()
    {
        Reframing.Stop();
        framingShift = null;
    }
}
