namespace Veltis.Media;

/// <summary>Slides a mesh's fine pattern sideways once in each cycle of a sequencer. The other direction stays as it starts.</summary>
/// <param name="curve">The share of the way, for a progress from 0 to 1.</param>
public sealed class AnimatedOffset(
    ISequencer playableDirector, Renderer skinMeshRenderer, Curve curve, Vector2 startOffset, Vector2 endOffset) : Component
{
    protected override void Step()
    {
        if (playableDirector.Progress is { } progress)
            skinMeshRenderer.DetailOffset = startOffset with { X = float.Lerp(startOffset.X, endOffset.X, curve.At(progress)) };
    }
}
