namespace Engine.Rendering.Gl;

/// <summary>
/// Keeps the whole UI in a layer of its own, redraws only the part that changed, and lays over the scene only the tiles
/// that hold something. While the body turns under a still UI, that last step is all there is.
/// A page that scrolls or a film, which hide the scene and change all over, go past the layer straight into the window.
/// </summary>
internal sealed class CanvasPass : IOverlayPass
{
    private readonly CanvasFrame frame = new();
    private readonly TileCover cover = new();
    private QuadPainter? painter;
    private GlProgram? overlay;
    private GlTarget? layer;
    private bool isLayerStale;

    public bool HasChanged
    {
        get
        {
            frame.Refresh();
            return !frame.Damage.IsEmpty;
        }
    }

    public bool HidesAll(int width, int height) => Quad.LastHiding(frame.Quads, new(0, 0, width, height)) >= 0;

    public void Draw(GlDevice device, int width, int height)
    {
        painter ??= new QuadPainter(device);
        Rect whole = new(0, 0, width, height);
        if (frame.Damage.Size.X * frame.Damage.Size.Y > width * height / 2 && HidesAll(width, height))
        {
            painter.Draw(frame.Quads, whole, whole.Size);
            (frame.Damage, isLayerStale) = (default, true);
            return;
        }

        var before = layer;
        layer = GlTarget.Fit(ref layer, device, width, height);
        if (layer != before || isLayerStale) (frame.Damage, isLayerStale) = (whole, false);
        if (!frame.Damage.IsEmpty) Redraw(device, layer, width, height);

        overlay ??= new GlProgram(device, "screen.vert", "canvas_layer.frag");
        overlay.Use();
        overlay.Set("layer", layer.Color, 0);
        foreach (var box in cover.Boxes)
        {
            device.Apply(new DrawState(BlendMode.Premultiplied, Scissor: box));
            device.DrawFullScreen();
        }
    }

    public void ReleaseUnused() => painter?.ReleaseUnused(frame.Quads);

    public void Dispose()
    {
        painter?.Dispose();
        overlay?.Dispose();
        layer?.Dispose();
    }

    private void Redraw(GlDevice device, GlTarget target, int width, int height)
    {
        uint screen = (uint)device.Gl.GetInteger(Silk.NET.OpenGL.GetPName.DrawFramebufferBinding);
        target.Bind();
        painter!.Draw(frame.Quads, frame.Damage, new(width, height));
        device.Gl.BindFramebuffer(Silk.NET.OpenGL.FramebufferTarget.Framebuffer, screen);
        cover.Find(frame.Quads, width, height);
        frame.Damage = default;
    }
}
