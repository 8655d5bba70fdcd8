/*
 * Raises Clicked on a pointer click, but only while AcceptsInput holds.
 */
namespace Engine.Canvas;

public class Button : Selectable, IPointerClick
{
    public Signal Clicked { get; } = new();

    public virtual void OnPointerClick(PointerEvent pointer)
    {
        if (AcceptsInput) Clicked.Raise();
    }
}
