namespace Engine.Canvas;

/// <summary>One of the nine places in a rectangle.</summary>
public enum Align { TopLeft, Top, TopRight, Left, Center, Right, BottomLeft, Bottom, BottomRight }

public static class AlignExtensions
{
    /// <summary>The place as an anchor: (0, 0) is bottom left, (1, 1) top right.</summary>
    public static Vector2 ToAnchor(this Align align) => new((int)align % 3 / 2f, 1 - (int)align / 3 / 2f);

    /// <summary>The share of spare room that comes first, counting from the left (axis 0) or from the top (axis 1).</summary>
    public static float Lead(this Align align, int axis) => (axis == 0 ? (int)align % 3 : (int)align / 3) / 2f;
}
