namespace Veltis.Toolbar;

/// <summary>
/// Slides the picture just so far that a standing body, seen whole, is clear of the bar and the tray. The camera's pose stays as it is.
/// </summary>
internal sealed class BodyClearance : Component
{
    private const float Seconds = 0.3f;

    private readonly Clip slide;
    private Vector2 target, screenSize;

    public BodyClearance() => slide = new(this);

    protected override void LateStep()
    {
        if (InfoBoxPositioner.instance is { } picture && Wanted() is var wanted && wanted != target) Shift(picture, wanted);
    }

    private void Shift(InfoBoxPositioner picture, Vector2 wanted)
    {
        // A new window has no earlier place to slide from.
        slide.Clear();
        if (screenSize != Screen.Size) picture.RestingShift = wanted;
        else slide.Add(picture.RestingShift, wanted, Seconds, shift => picture.RestingShift = shift).Play();
        (target, screenSize) = (wanted, Screen.Size);
    }

    private static Vector2 Wanted()
    {
        Vector2 screen = new(ScalingManager.ScaledScreenWidth(), ScalingManager.ScaledScreenHeight());
        var taken = ScreenRoom.Taken;
        float left = Math.Max(taken.Left, SystemsTray.Required.GetSystemTrayRightmostEdgePosition());
        return 2 * new Vector2(
            Step(screen.X, CameraRig.BodyHalfWidth * screen.Y, left, taken.Right),
            Step(screen.Y, CameraRig.BodyHalfHeight * screen.Y, taken.Bottom, taken.Top)) / screen;
    }

    /// <summary>Away from the near edge, but never past the middle of the room that is left.</summary>
    private static float Step(float length, float reach, float near, float far) =>
        Math.Max(0, Math.Min(near + (UniversalAppMaster.IsIPhone() ? Space.M : 0) + reach - length / 2, (near - far) / 2));
}
