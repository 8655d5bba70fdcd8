namespace Veltis.Ui;

// Other ways in than the usual one. A place is that of the alert's lower right corner, from the lower left one of the screen.
public sealed partial class SlidingAlert
{
    private (Vector2 Begin, Vector2 End)? portraitWay, landscapeWay;

    private static Vector2 ScreenSize => ScalingManager.ScaledScreenSize;

    public void UpdatePositionsPort(Vector2 begin, Vector2 end) => portraitWay = (begin, end);

    public void UpdatePositionsLand(Vector2 begin, Vector2 end) => landscapeWay = (begin, end);

    public void InFromLeftPort(float initialY) => UpdatePositionsPort(new(0, initialY), new(Rect.Width + Gap, initialY));

    public void InFromLeftLand(float initialY) => UpdatePositionsLand(new(0, initialY), new(Rect.Width + Gap, initialY));

    public void InFromRightPort(float initialY) => UpdatePositionsPort(
        new(ScreenSize.X + Rect.Width, initialY), new(ScreenSize.X - ScreenRoom.Taken.Right, initialY));

    public void InFromRightLand(float initialY) => UpdatePositionsLand(
        new(ScreenSize.X + Rect.Width, initialY), new(ScreenSize.X - ScreenRoom.Taken.Right, initialY));

    /// <summary>On an upright screen it stands below that height, and gives way if a card grows down to it.</summary>
    public void StandBelow(float top)
    {
        raisedTo = top - Math.Max(Rect.Height, StripHeight);
        Place(away);
    }

    public void InFromRightCentered() => InFromRightBottomCentered(
        (ScalingManager.ScaledBigDimension() - Rect.Height) / 2, (ScalingManager.ScaledSmallDimension() - Rect.Height) / 2);

    /// <summary>For a place over buttons: they can be pressed as if it were not there.</summary>
    public void LetTapsThrough() => Rect.Object.Child("Banner")!.Get<Graphic>()!.Passive();

    /// <summary>In the middle of what a bar at the right leaves free.</summary>
    public void InFromRightBottomCentered(float portY, float landY)
    {
        float narrow = ScalingManager.ScaledSmallDimension(), wide = ScalingManager.ScaledBigDimension();
        float bar = ScreenRoom.BarsAt(ScreenEdge.Right), half = (Rect.Width + Gap) / 2;
        UpdatePositionsPort(new(narrow + Rect.Width, portY), new(narrow / 2 + half, portY));
        UpdatePositionsLand(new(wide + Rect.Width, landY), new((wide - bar) / 2 + half, landY));
    }
}
