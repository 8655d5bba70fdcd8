namespace Engine.Canvas;

/// <summary>One mouse, finger or pen as the UI sees it. The object is reused: copy what you want to keep.</summary>
public sealed class PointerEvent
{
    public const int MouseId = -1;

    /// <summary><see cref="MouseId"/>, or the finger's id from 0 up.</summary>
    public int Id { get; init; } = MouseId;

    /// <summary>Screen pixels from the bottom left.</summary>
    public Vector2 Position { get; set; }
    public Vector2 PressPosition { get; set; }

    /// <summary>The movement since the last frame.</summary>
    public Vector2 Delta { get; set; }

    /// <summary>Wheel notches; up and right are positive.</summary>
    public Vector2 Scroll { get; set; }

    /// <summary>2 for the second press of a double click, and so on.</summary>
    public int ClickCount { get; set; }

    /// <summary>The frontmost object under the pointer.</summary>
    public UiRect? Target { get; set; }

    public bool IsDragging { get; set; }

    /// <summary>True at each press; a handler clears it when the press has served another purpose.</summary>
    public bool MayClick { get; set; } = true;

    /// <summary>False while a second finger is down anywhere: the two pinch, and drag nothing.</summary>
    public bool IsAlone => Id == MouseId || Inputs.Touches.Count == 1;

    /// <summary>Whether the way since the press runs more along this axis than across it; a tie counts for both.</summary>
    public bool RunsAlong(int axis)
    {
        var way = Vector2.Abs(Position - PressPosition);
        return way[axis] >= way[1 - axis];
    }
}
