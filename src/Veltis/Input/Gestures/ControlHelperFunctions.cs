namespace Veltis.Input.Gestures;

public static class ControlHelperFunctions
{
    /// <summary>The direction in which <paramref name="start"/> lies from <paramref name="end"/>: pass the newer position first.</summary>
    public static SwipeDirection DetermineSwipeDirection(Vector2 start, Vector2 end)
    {
        Vector2 d = Direction(end - start);
        if (d == Vector2.Zero)
            return SwipeDirection.None;
        if (MathF.Abs(d.X) > MathF.Abs(d.Y))
            return d.X > 0 ? SwipeDirection.Left : SwipeDirection.Right;
        return d.Y > 0 ? SwipeDirection.Down : SwipeDirection.Up;
    }

    /// <summary>The unit vector, or zero for a movement too short to have a direction.</summary>
    internal static Vector2 Direction(Vector2 movement) => movement.Length() > 1e-5f ? Vector2.Normalize(movement) : Vector2.Zero;
}
