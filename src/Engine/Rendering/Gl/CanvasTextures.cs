/*
 * Finds or makes the texture that shows a quad's source. For looks the source up by reference and
 * uploads its pixels again when the version has changed; render textures bypass this store,
 * because the device owns their targets. ReleaseUnused uses its own calls as the clock by which
 * copies age, so it needs the quads shown at each redraw. The textures that For returns stay owned
 * here, and a later ReleaseUnused may dispose them.
 */
namespace Engine.Rendering.Gl;

/// <summary>
/// The graphics card's copies of painted surfaces and pictures. A copy goes by itself once nothing has shown it for a while.
/// </summary>
internal sealed class CanvasTextures(GlDevice device) : IDisposable
{
    private const int RedrawsKept = 120;

    /// <summary>A larger copy goes at once: a slide takes as much room as a hundred thumbnails.</summary>
    private const int MostPixelsKept = 500_000;

    private readonly Dictionary<object, Copy> copies = new(ReferenceEqualityComparer.Instance);
    private int redraws;

    public GlTexture For(in Quad quad)
    {
        if (quad.Source is RenderTexture live) return device.TargetOf(live).Color;
        if (!copies.TryGetValue(quad.Source!, out var copy)) copies[quad.Source!] = copy = new();
        // A new copy has no texture yet, so it goes on to the upload even if its version of 0
        // equals the source's.
        if (copy.Texture != null && copy.Version == quad.SourceVersion) return copy.Texture;
        copy.Version = quad.SourceVersion;
        if (quad.Source is MovingPicture moving) return Upload(copy, moving.Width, moving.Height, moving.Pixels);
        return quad.Source is Picture picture ? Upload(copy, picture) : Upload(copy, ((PaintedSurface)quad.Source!).Pixels!);
    }

    /// <param name="atOnce">Keeps nothing in case that it comes back.</param>
    public void ReleaseUnused(List<Quad> shown, bool atOnce = false)
    {
        redraws++;
        foreach (var quad in shown)
            if (quad.Source != null && copies.TryGetValue(quad.Source, out var copy)) copy.LastShown = redraws;
        foreach (var (source, copy) in copies)
        {
            // With a patience of 1 a copy stays only if this very call marked it as shown: 0 < 1
            // holds, 1 < 1 does not. Without a texture the product is null, the comparison is
            // false and the longer patience applies.
            int patience = atOnce || copy.Texture?.Width * copy.Texture?.Height > MostPixelsKept ? 1 : RedrawsKept;
            // A painted surface that has lost its pixels gives up its copy even while it is shown.
            if (redraws - copy.LastShown < patience && source is not PaintedSurface { Pixels: null }) continue;
            copy.Texture?.Dispose();
            copies.Remove(source);
        }
    }

    public void Dispose()
    {
        foreach (var copy in copies.Values) copy.Texture?.Dispose();
    }

    private static byte[] Premultiplied(Picture picture)
    {
        // Works on a duplicate, so that the picture keeps its own values. Adding 127 rounds to the
        // nearest: 201 at alpha 128 gives (25728 + 127) / 255 = 101, where plain division would
        // give 100.
        byte[] texels = [.. picture.Pixels];
        for (int i = 0; i < texels.Length; i += 4)
            for (int channel = 0; channel < 3 && texels[i + 3] < 255; channel++)
                texels[i + channel] = (byte)((texels[i + channel] * texels[i + 3] + 127) / 255);
        return texels;
    }

    private GlTexture Upload(Copy copy, SkiaSharp.SKBitmap pixels) => Upload(copy, pixels.Width, pixels.Height, pixels.GetPixelSpan());

    private GlTexture Upload(Copy copy, Picture picture)
    {
        byte[] texels = picture.IsOpaque ? picture.Pixels : Premultiplied(picture);
        var texture = Upload(copy, picture.Width, picture.Height, texels, shrinks: true);
        texture.MakeSmallerCopies();
        return texture;
    }

    private GlTexture Upload(Copy copy, int width, int height, ReadOnlySpan<byte> texels, bool shrinks = false)
    {
        // An unchanged size keeps the texture, so a new film picture or a repainted surface costs
        // just the upload.
        if (copy.Texture == null || copy.Texture.Width != width || copy.Texture.Height != height)
        {
            copy.Texture?.Dispose();
            copy.Texture = new GlTexture(device, width, height, shrinks: shrinks);
        }
        copy.Texture.Upload(texels);
        return copy.Texture;
    }

    private sealed class Copy
    {
        public GlTexture? Texture;
        public int Version, LastShown;
    }
}
