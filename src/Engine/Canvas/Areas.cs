namespace Engine.Canvas;

/// <summary>What the canvas needs of upright boxes on the pixel grid.</summary>
internal static class Areas
{
    public static Rect OfSize(Vector2 size) => new(0, 0, size.X, size.Y);

    /// <summary>The box round a rectangle of the given size once it is transformed.</summary>
    public static Rect Around(Vector2 size, in Matrix3x2 matrix)
    {
        Vector2 across = new Vector2(matrix.M11, matrix.M12) * size.X, up = new Vector2(matrix.M21, matrix.M22) * size.Y;
        return Rect.Between(matrix.Translation + Vector2.Min(across, default) + Vector2.Min(up, default),
                            matrix.Translation + Vector2.Max(across, default) + Vector2.Max(up, default));
    }

    /// <summary>A union in which an empty box counts for nothing.</summary>
    public static Rect Including(this Rect area, Rect other) => area.IsEmpty ? other : other.IsEmpty ? area : area.Union(other);

    public static Rect Snapped(this Rect area) => Rect.Between(Snap(area.Min), Snap(area.Max));

    /// <summary>The nearest pixel corner. Halves always go up, so that a moving box keeps its size.</summary>
    public static Vector2 Snap(Vector2 point) => new(MathF.Floor(point.X + 0.501f), MathF.Floor(point.Y + 0.501f));
}
