namespace Engine.Canvas;

/// <summary>
/// Lifts an object and all below it into a fixed drawing layer, whatever its place in the tree and whatever masks lie above it.
/// Higher layers cover lower ones and take the pointer first; everything else is in layer 0.
/// </summary>
public sealed class DrawLayer : UiComponent
{
    public int Order { get; set => SetLook(ref field, value); }
}
