namespace Veltis.Media;

/// <summary>A flip-book on a mesh: its pictures take equal shares of each cycle of a sequencer.</summary>
public sealed class AnimatedMaterial(ISequencer playableDirector, Renderer meshRenderer, IReadOnlyList<Picture> textures) : Component
{
    private int chosen = -1;

    protected override void Step()
    {
        if (textures.Count == 0 || playableDirector.Progress is not { } progress) return;
        int index = Math.Clamp((int)(progress * textures.Count), 0, textures.Count - 1);
        if (index == chosen) return;
        chosen = index;
        (meshRenderer.Map, meshRenderer.ShowsMap) = (textures[index], true);
    }

    protected override void OnDisabled() => (chosen, meshRenderer.ShowsMap) = (-1, false);
}
