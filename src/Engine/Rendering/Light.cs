namespace Engine.Rendering;

/// <summary>
/// A key light. Like the rest of the studio it travels with the camera; on the layers of its mask it adds the
/// highlights and the last of the brightness. A scene without any light is lit as if by one that reaches everything.
/// </summary>
public sealed class Light : Component
{
    private static readonly List<Light> all = [];

    /// <summary>One bit for each layer that it reaches.</summary>
    public int CullingMask { get; set; } = ~0;

    public float Intensity { get; set; } = 1;

    internal static void SumByLayer(Span<float> lighting)
    {
        lighting.Fill(all.Count == 0 ? 1 : 0);
        foreach (Light light in all)
        {
            for (int layer = 0; layer < lighting.Length && light.IsRunning; layer++)
                lighting[layer] += (light.CullingMask >> layer & 1) * light.Intensity;
        }
    }

    protected override void Wake() => all.Add(this);

    protected override void Removed() => all.Remove(this);
}
