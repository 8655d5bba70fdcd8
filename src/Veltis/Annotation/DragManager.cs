namespace Veltis.Annotation;

/// <summary>
/// Lets one pointer move its rectangle about the screen, less four margins. The rectangle is anchored at the screen's bottom left
/// and has its pivot at its own top left; with <see cref="rightBased"/>, both are on the right.
/// </summary>
public class DragManager : UiComponent, IDragHandler
{
    private const int NoFinger = -999;

    private int currFinger = NoFinger;
    private Vector2 lastPointer;

    public float minXPoint { get; set; }
    public float maxXPoint { get; set; }
    public float minYPoint { get; set; }
    public float maxYPoint { get; set; }
    public bool rightBased { get; init; }

    /// <summary>From 0 at the least x to 1 at the greatest.</summary>
    public float normalizedXPos { get; private set; }

    public float normalizedYPos { get; private set; }

    public bool IsDragging() => currFinger != NoFinger;

    public virtual void OnDragPossible(PointerEvent pointer) { }

    public virtual void OnBeginDrag(PointerEvent pointer)
    {
        if (IsDragging()) return;
        (currFinger, lastPointer) = (pointer.Id, pointer.PressPosition);
        SetDraggedPosition(pointer);
    }

    public virtual void OnDrag(PointerEvent pointer)
    {
        if (pointer.Id == currFinger) SetDraggedPosition(pointer);
    }

    public virtual void OnEndDrag(PointerEvent pointer)
    {
        if (pointer.Id == currFinger) currFinger = NoFinger;
    }

    /// <summary>In pixels.</summary>
    public void UpdatePosition(float xChange, float yChange) =>
        CorrectPosition(Rect.X + xChange / PixelsPerUnit, Rect.Y + yChange / PixelsPerUnit);

    public void CorrectPosition() => CorrectPosition(Rect.X, Rect.Y);

    public void CorrectPosition(float newX, float newY)
    {
        SetNormalizedPosition(newX, newY);
        Rect.AnchoredPosition = new(Within(newX, GetMinX(), GetMaxX()), Within(newY, GetMinY(), GetMaxY()));
    }

    /// <summary>Notes the place without going there.</summary>
    public void SetNormalizedPosition(float newX, float newY) =>
        (normalizedXPos, normalizedYPos) = (ShareOf(newX, GetMinX(), GetMaxX()), ShareOf(newY, GetMinY(), GetMaxY()));

    public float GetMinX() => rightBased ? minXPoint - ScalingManager.ScaledScreenWidth() + Rect.Width : minXPoint;

    public float GetMaxX() => rightBased ? -maxXPoint : ScalingManager.ScaledScreenWidth() - maxXPoint - Rect.Width;

    public float GetMinY() => minYPoint + Rect.Height;

    public float GetMaxY() => ScalingManager.ScaledScreenHeight() - maxYPoint;

    public static float GetPosFromNorm(float min, float max, float nor) => float.Lerp(min, max, Math.Clamp(nor, 0, 1));

    public float GetXPositionFromNormalizedValue() => GetPosFromNorm(GetMinX(), GetMaxX(), normalizedXPos);

    public float GetYPositionFromNormalizedValue() => GetPosFromNorm(GetMinY(), GetMaxY(), normalizedYPos);

    /// <summary>For a pointer that goes on dragging after it has served something else.</summary>
    protected void ResumeFrom(int finger, Vector2 position) => (currFinger, lastPointer) = (finger, position);

    protected override void Begin() => CorrectPosition();

    protected override void OnEnabled()
    {
        base.OnEnabled();
        if (HasBegun) CorrectPosition();
    }

    // The bounds cross when the rectangle is larger than its room.
    private static float Within(float value, float min, float max) => value < min ? min : Math.Min(value, max);

    private static float ShareOf(float value, float min, float max) => max == min ? 0 : (Within(value, min, max) - min) / (max - min);

    private void SetDraggedPosition(PointerEvent pointer)
    {
        var way = pointer.Position - lastPointer;
        lastPointer = pointer.Position;
        if (way != Vector2.Zero) UpdatePosition(way.X, way.Y);
    }
}

/// <summary>A small part of a note that has a drag of its own.</summary>
internal sealed class DragHandle : UiComponent, IDragHandler, IPointerDown, IPointerUp
{
    public Action? Pressed { get; init; }
    public Action? Began { get; init; }
    public Action<PointerEvent>? Moved { get; init; }

    /// <summary>Also after a press that never became a drag.</summary>
    public Action<PointerEvent>? Released { get; init; }

    public bool UsesDragThreshold => false;

    public void OnPointerDown(PointerEvent pointer) => Pressed?.Invoke();

    public void OnBeginDrag(PointerEvent pointer) => Began?.Invoke();

    public void OnDrag(PointerEvent pointer) => Moved?.Invoke(pointer);

    public void OnPointerUp(PointerEvent pointer) => Released?.Invoke(pointer);
}
