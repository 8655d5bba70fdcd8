namespace Engine.Rendering.Gl;

/// <summary>The small table on the graphics card that holds, in one row for each renderer, its tint, alpha and picking colour.</summary>
internal sealed class RendererTable(GlDevice device) : IDisposable
{
    private const int TexelsPerRow = 2, LineWidth = 256 * TexelsPerRow, FirstLines = 16;

    private uint[] texels = new uint[LineWidth * FirstLines];
    private GlTexture? texture;
    private bool isStale = true;

    /// <summary>The table with every change so far.</summary>
    public GlTexture Texture
    {
        get
        {
            if (texture?.Height != texels.Length / LineWidth)
            {
                texture?.Dispose();
                texture = new GlTexture(device, LineWidth, texels.Length / LineWidth, smooth: false);
            }
            if (isStale)
                texture.Upload<uint>(texels);
            isStale = false;
            return texture;
        }
    }

    public void Set(int row, Color tint, Rgb pickColor)
    {
        Set(row * TexelsPerRow, GlTexture.Texel(tint));
        Set(row * TexelsPerRow + 1, GlTexture.Texel(pickColor.ToColor()));
    }

    public void Dispose() => texture?.Dispose();

    private void Set(int index, uint texel)
    {
        while (index >= texels.Length)
        {
            Array.Resize(ref texels, texels.Length * 2);
            isStale = true;
        }
        isStale |= texels[index] != texel;
        texels[index] = texel;
    }
}
