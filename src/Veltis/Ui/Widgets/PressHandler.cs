namespace Veltis.Ui;

/// <summary>For what must happen when the pointer comes down, without waiting for the click.</summary>
public sealed class PressHandler : UiComponent, IPointerDown
{
    public Signal OnPress { get; } = new();

    public void OnPointerDown(PointerEvent pointer) => OnPress.Raise();
}
