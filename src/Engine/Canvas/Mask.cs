namespace Engine.Canvas;

/// <summary>Cuts the pictures and the pointer area of everything below this object to its rectangle.</summary>
public sealed class Mask : UiComponent
{
    public Corners Radius { get; set => SetLook(ref field, value); }
}
