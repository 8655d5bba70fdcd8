using System.Globalization;

namespace Veltis.Infobox;

// A structure that the camera is sent to should end up in the part of the screen that the box leaves free. The picture slides there,
// not the pivot, so that the structure still turns about its own middle.
public sealed partial class InfoBoxPositioner
{
    /// <summary>In screen heights. A box that leaves less is being read, and the structure need not shrink to a speck for it.</summary>
    private const float LeastRoom = 0.2f;

    // On their way to what the camera's framing says.
    private Vector2? framingShift;
    private float viewZoom = 1;

    private Clip Reframing => field ??= new(this);

    private Clip Refitting => field ??= new(this);

    private static CameraFunctions Camera => CameraFunctions.Required;

    private bool IsInTheWay => roomKept > 0 || (CurrentState is InfoBoxPositionerOpenedState && normalizedPosition < 0.5f);

    /// <summary>Slides the picture clear of the box. Gives the size that the camera must frame for the structure to fit there.</summary>
    public Vector3 MakeRoomFor(Vector3 size)
    {
        InfoBox.Required.UpdateAfterSelectionChange();
        Camera.Framing = Framing.None;
        Vector2 screen = ScalingManager.ScaledScreenSize, extent = new(size.X, size.Y);
        var free = FreeArea(screen, InfoBox.Required.TargetHeight);
        var framed = extent / Vector2.Clamp(free.Size / screen.Y, new(LeastRoom), Vector2.One);
        if (StandsAboveBody && IsInTheWay)
        {
            framed.Y *= ShrinkageOverAlert(free.Height);
            return new(framed * LensBelow(InfoBox.Required.TargetHeight).Z, size.Z);
        }
        var reach = Vector2.Min(extent * screen.Y / Math.Max(Math.Max(framed.X, framed.Y), float.Epsilon), free.Size) / 2;
        var middle = Vector2.Min(Vector2.Max(screen / 2, free.Min + reach), free.Max - reach);
        Camera.Framing = new(2 * middle / screen - Vector2.One);
        return new(framed, size.Z);
    }

    /// <summary>From where to where over the foot of the screen a structure will reach, once the body has made way below the box that names it.</summary>
    public (float Foot, float Top) SpanBelowBox(SceneObject structure)
    {
        InfoBox.Required.UpdateAfterSelectionChange();
        var camera = ObjectInspectionCamera.Required.MainCamera;
        var lens = LensBelow(InfoBox.Required.TargetHeight);
        Bounds box = VisibilityFunctions.BoundsOf(structure);
        (float Foot, float Top) span = (float.PositiveInfinity, float.NegativeInfinity);
        for (int corner = 0; corner < 8; corner++)
        {
            Vector3 share = new(corner & 1, corner >> 1 & 1, corner >> 2);
            float fromAxis = (2 * camera.WorldToScreen(box.Min + share * box.Size).Y / Screen.Height - 1 - camera.LensShift.Y) / camera.LensZoom;
            float height = (fromAxis * lens.Z * viewZoom + lens.Y + 1) / 2 * ScalingManager.ScaledScreenSize.Y;
            span = (Math.Min(span.Foot, height), Math.Max(span.Top, height));
        }
        return span;
    }

    /// <summary>How much smaller something high must be to end above the alert that names it. Its middle stays that of the room.</summary>
    private static float ShrinkageOverAlert(float room)
    {
        float alert = SlidingAlertManager.instance?.currentAlert?.TakenHeight ?? 0;
        return Math.Max(1, CameraFunctions.FilledShare / Math.Max(LeastRoom, 1 - 2 * alert / room));
    }

    /// <summary>Beside the card where there is room, else above or below it.</summary>
    private Rect FreeArea(Vector2 screen, float cardHeight) => FreeAreas(screen, cardHeight).Beside;

    /// <summary>The same, and the whole width above or below the card.</summary>
    private (Rect Beside, Rect Clear) FreeAreas(Vector2 screen, float cardHeight)
    {
        var bars = ScreenRoom.Taken;
        Rect all = new(bars.Left, bars.Bottom, screen.X - bars.Left - bars.Right, ScreenRoom.Height);
        if (!IsInTheWay) return (all, all);
        float taken = cardHeight + InfoBoxRoom.Margin;
        var clear = all with { Y = all.Y + (card.Pivot.Y == 0 ? taken : 0), Height = all.Height - taken };
        return (FreeShare > LeastShareBeside ? all with { Width = GetInfoBoxLeftmostEdgePosition() - bars.Left } : clear, clear);
    }

    private void FollowFraming()
    {
        var (shift, zoom) = (Camera.Framing.ShiftHere, Camera.Framing.ZoomHere);
        Reframing.Clear()
            .Add(viewZoom, zoom, Camera.defaultDuration, value => viewZoom = value)
            .Add(framingShift ?? RestingShift, shift ?? RestingShift, Camera.defaultDuration, value =>
            {
                framingShift = value;
                ShiftBody();
            })
            .Play(() =>
            {
                framingShift = shift;
                ShiftBody();
            });
    }
}
