namespace Veltis.Toolbar;

/// <summary>
/// Slides the picture, and on a small screen shrinks it, just so far that a standing body, seen whole, is clear of the notches, the
/// bar and the tray. The camera's pose, and with it the history and every saved view, stays as it is.
/// </summary>
internal sealed class BodyClearance : Component
{
    private const float Seconds = 0.3f;

    private readonly Clip change;
    private Vector2 screenSize;
    private (Vector2 Shift, float Zoom) target = (Vector2.Zero, 1);

    public BodyClearance() => change = new(this);

    protected override void LateStep()
    {
        if (InfoBoxPositioner.instance is not { } picture) return;
        if (Wanted() is var wanted && wanted != target) GoTo(picture, target = wanted);
        screenSize = Screen.Size;
    }

    private static (Vector2 Shift, float Zoom) Wanted()
    {
        Vector2 screen = ScalingManager.ScaledScreenSize;
        var taken = ScreenRoom.Taken;
        Vector2 near = new(Math.Max(taken.Left, SystemsTray.Required.GetSystemTrayRightmostEdgePosition()), taken.Bottom);
        Vector2 far = new(taken.Right, taken.Top), gap = new(0, UniversalAppMaster.IsIPhone() ? Space.S : 0);

        var reach = new Vector2(CameraRig.BodyHalfWidth, CameraRig.BodyHalfHeight) * screen.Y;
        var fits = ((screen - near - far) / 2 - gap) / reach;
        float zoom = Math.Clamp(Math.Min(fits.X, fits.Y), 0.5f, 1);
        var step = Vector2.Max(Vector2.Zero, near + gap + zoom * reach - screen / 2);
        return (2 * step / screen, zoom);
    }

    private void GoTo(InfoBoxPositioner picture, (Vector2 Shift, float Zoom) wanted)
    {
        change.Clear()
            .Add(picture.RestingShift, wanted.Shift, Seconds, shift => picture.RestingShift = shift)
            .Add(picture.RestingZoom, wanted.Zoom, Seconds, zoom => picture.RestingZoom = zoom)
            .Play();
        // A new window has no earlier place to slide from.
        if (screenSize != Screen.Size) change.Finish();
    }
}
