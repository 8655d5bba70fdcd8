namespace Veltis.Ui;

/// <summary>Hands the pointer events of its object to listeners.</summary>
public sealed class InputDetector : UiComponent, IPointerClick, IPointerDown, IPointerUp, IDragHandler
{
    public event Action<PointerEvent>? OnPointerClickEvent, OnPointerUpEvent, OnPointerDownEvent, OnBeginDragEvent, OnEndDragEvent;

    /// <summary>Beside a scroll view it only listens, and leaves the choice to the view.</summary>
    public bool WantsDrag(PointerEvent pointer) => Get<ScrollView>() == null;

    public void OnPointerClick(PointerEvent pointer) => OnPointerClickEvent?.Invoke(pointer);

    public void OnPointerUp(PointerEvent pointer) => OnPointerUpEvent?.Invoke(pointer);

    public void OnPointerDown(PointerEvent pointer) => OnPointerDownEvent?.Invoke(pointer);

    public void OnBeginDrag(PointerEvent pointer) => OnBeginDragEvent?.Invoke(pointer);

    public void OnEndDrag(PointerEvent pointer) => OnEndDragEvent?.Invoke(pointer);
}
