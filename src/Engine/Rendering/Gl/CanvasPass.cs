namespace Engine.Rendering.Gl;

/// <summary>
/// Keeps the whole UI in a layer of its own, redraws only the part that changed, and lays over the scene only the tiles
/// that hold something. While the body turns under a still UI, that last step is all there is.
/// </summary>
internal sealed class CanvasPass : IOverlayPass
{
    readonly CanvasFrame frame = new();
    readonly TileCover cover = new();
    QuadPainter? painter;
    GlProgram? overlay;
    GlTarget? layer;

    public bool HasChanged
    {
        get
        {
            frame.Refresh();
            return !frame.Damage.IsEmpty;
        }
    }

    public void Draw(GlDevice device, int width, int height)
    {
        if (layer == null || layer.Color.Width != width || layer.Color.Height != height)
        {
            layer?.Dispose();
            layer = new GlTarget(device, width, height);
            frame.Damage = new(0, 0, width, height);
        }
        if (HasChanged) Redraw(device, layer, width, height);

        overlay ??= new GlProgram(device, "screen.vert", "canvas_layer.frag");
        overlay.Use();
        overlay.Set("layer", layer.Color, 0);
        foreach (var box in cover.Boxes)
        {
            device.Apply(new DrawState(BlendMode.Premultiplied, Scissor: box));
            device.DrawFullScreen();
        }
    }

    public void Dispose()
    {
        painter?.Dispose();
        overlay?.Dispose();
        layer?.Dispose();
    }

    void Redraw(GlDevice device, GlTarget target, int width, int height)
    {
        uint screen = (uint)device.Gl.GetInteger(Silk.NET.OpenGL.GetPName.DrawFramebufferBinding);
        target.Bind();
        painter ??= new QuadPainter(device);
        painter.Draw(frame.Quads, frame.Damage, new(width, height));
        device.Gl.BindFramebuffer(Silk.NET.OpenGL.FramebufferTarget.Framebuffer, screen);
        cover.Find(frame.Quads, width, height);
        frame.Damage = default;
    }
}
