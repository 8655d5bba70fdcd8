namespace Authoring.Sections;

/// <summary>Irregularity that is the same in every build.</summary>
public static class Noise
{
    /// <summary>From 0 to 1, unrelated to its neighbours.</summary>
    public static float White(int x, int y)
    {
        uint hash = (uint)x * 0x9E3779B1 ^ (uint)y * 0x85EBCA77;
        hash = (hash ^ hash >> 15) * 0x2C1B3C6D;
        hash = (hash ^ hash >> 12) * 0x297A2D39;
        return (hash ^ hash >> 15) / (float)uint.MaxValue;
    }

    /// <summary>Gradient noise, about -1 to 1, with features of size 1.</summary>
    public static float Smooth(Vector2 place)
    {
        (int x, int y) = ((int)MathF.Floor(place.X), (int)MathF.Floor(place.Y));
        Vector2 within = place - new Vector2(x, y), eased = within * within * (new Vector2(3) - 2 * within);
        float Slope(int right, int down) => Vector2.Dot(2 * Jitter(x + right, y + down) - Vector2.One, within - new Vector2(right, down));
        return 2 * float.Lerp(float.Lerp(Slope(0, 0), Slope(1, 0), eased.X), float.Lerp(Slope(0, 1), Slope(1, 1), eased.X), eased.Y);
    }

    public static Vector2 Drift(Vector2 place) => new(Smooth(place), Smooth(place + new Vector2(31.7f, 17.3f)));

    /// <summary>Cellular noise: about twice the distance to the nearest wall between cells of size 1.</summary>
    public static float ToCellWall(Vector2 place)
    {
        float nearest = 9, second = 9;
        for (int y = (int)MathF.Floor(place.Y) - 1; y <= place.Y + 1; y++)
            for (int x = (int)MathF.Floor(place.X) - 1; x <= place.X + 1; x++)
            {
                float distance = Vector2.DistanceSquared(place, new Vector2(x, y) + Jitter(x, y));
                (nearest, second) = (MathF.Min(nearest, distance), Math.Clamp(distance, nearest, second));
            }
        return MathF.Sqrt(second) - MathF.Sqrt(nearest);
    }

    private static Vector2 Jitter(int x, int y) => new(White(x, y), White(y + 7919, x));
}
