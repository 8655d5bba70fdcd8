namespace Engine.Canvas;

/// <summary>A radius for each corner; a single number serves all four. No corner gets rounder than half the shorter side.</summary>
public readonly record struct Corners(float TopLeft, float TopRight, float BottomRight, float BottomLeft)
{
    /// <summary>Makes a circle of a square and a pill of anything longer.</summary>
    public const float Full = 100_000;

    public static implicit operator Corners(float all) => new(all, all, all, all);

    internal Vector4 InPixels(float scale, Vector2 size) =>
        Vector4.Min(new Vector4(TopLeft, TopRight, BottomRight, BottomLeft) * scale, new Vector4(Math.Min(size.X, size.Y) / 2));
}
